namespace Vantry.Engine;

/// <summary>Stores values by name, for parts of the program that must not know each other.</summary>
public sealed class DataNodeComponent : FrameworkComponent
{
    private readonly Dictionary<string, object?> m_Values = [];

    public void SetData(string path, object? value) => m_Values[path] = value;

    public T? GetData<T>(string path) => m_Values.GetValueOrDefault(path) is T value ? value : default;
}
