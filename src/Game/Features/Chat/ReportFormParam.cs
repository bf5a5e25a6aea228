namespace Vantry.Game;

/// <summary>The player who is reported, and the reported message if there is one.</summary>
public sealed record ReportFormParam(int UID, string Name, string? ReportContent);
