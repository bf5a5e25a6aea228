namespace Vantry.Config;

/// <summary>So many of a thing, written [thing, number] in the server's files.</summary>
public sealed record Goods([Names("thing")] int ID, int Count = 1);
