namespace Vantry.Workbench;

/// <summary>What the workbench can do.</summary>
internal static class Commands
{
    public static readonly Dictionary<string, Func<string[], int>> All = new()
    {
        ["draw"] = DrawCommand.Run,
        ["show"] = ShowCommand.Run,
        ["drive"] = DriveCommand.Run,
        ["bench"] = BenchCommand.Run,
    };
}
