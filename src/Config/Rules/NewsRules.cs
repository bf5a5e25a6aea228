namespace Vantry.Config;

/// <summary>The news columns to which players can subscribe. Each adds a letter to the notice board.</summary>
public static class NewsRules
{
    public static readonly string[] Columns = ["Sky", "Lost", "Soup"];
}
