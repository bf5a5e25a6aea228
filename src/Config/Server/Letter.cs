namespace Vantry.Config;

/// <param name="Days">How many days the letter is kept; 0 for ever.</param>
[ServerFile("Letters")]
public sealed record Letter([Names("text", "Letters/{0}")] int ID, string When, int Count, int Days, List<Goods> Reward);
