namespace Vantry.Packing;

/// <summary>Collects the problems of the content, each with its place as "file:row:column", so that all are reported at once.</summary>
internal sealed class Problems
{
    private readonly List<string> m_All = [];

    public IReadOnlyList<string> All => m_All;

    public void Add(string place, string message) => m_All.Add($"{place}: {message}");
}
