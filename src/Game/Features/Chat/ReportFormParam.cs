namespace Vantry.Game;

/// <summary>Whom the player wants to report, and for which words, if for any.</summary>
public sealed record ReportFormParam(int UID, string Name, string? ReportContent);
