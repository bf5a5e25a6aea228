namespace Vantry.Packing;

/// <summary>What is wrong with the content, each with its place: all of it is told at once.</summary>
internal sealed class Problems
{
    private readonly List<string> m_All = [];

    public int Count => m_All.Count;

    public void Add(string place, string message) => m_All.Add($"{place}: error: {message}");

    public void Print() => m_All.ForEach(Console.Error.WriteLine);
}
