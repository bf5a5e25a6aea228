namespace Vantry.Packing;

/// <summary>What is wrong with the content, each with its place, "file:row:column": all of it is told at once.</summary>
internal sealed class Problems
{
    private readonly List<string> m_All = [];

    public IReadOnlyList<string> All => m_All;

    public void Add(string place, string message) => m_All.Add($"{place}: {message}");
}
