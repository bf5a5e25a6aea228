namespace Vantry.Config;

/// <param name="Days">How long it waits; 0 is for ever.</param>
[ServerFile("Letters")]
public sealed record Letter([Names("text", "Letters/{0}")] int ID, string When, int Count, int Days, List<Goods> Reward);
