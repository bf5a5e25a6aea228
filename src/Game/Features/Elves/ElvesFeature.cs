namespace Vantry.Game;

internal sealed class ElvesFeature : Feature
{
    public ElvesFeature() => AtLogin(nameof(ElfListManager), static done => ElfListManager.Instance.Initialization(done));
}
