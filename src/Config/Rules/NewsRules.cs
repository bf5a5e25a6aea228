namespace Vantry.Config;

/// <summary>The columns of news that players may subscribe to. Each brings one more notice to the board.</summary>
public static class NewsRules
{
    public static readonly string[] Columns = ["Sky", "Lost", "Soup"];
}
