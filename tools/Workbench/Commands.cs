namespace Vantry.Workbench;

internal static class Commands
{
    public static readonly Dictionary<string, Func<string[], int>> All = new()
    {
        ["draw"] = DrawCommand.Run,
        ["drive"] = DriveCommand.Run,
        ["bench"] = BenchCommand.Run,
    };
}
