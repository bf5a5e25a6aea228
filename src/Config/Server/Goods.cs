namespace Vantry.Config;

/// <summary>A thing and its number, written [thing, number] in the server's files.</summary>
public sealed record Goods([Names("thing")] int ID, int Count = 1);
