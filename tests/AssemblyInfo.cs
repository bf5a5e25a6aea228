// The engine's services are the program's own, so tests run one after another.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
