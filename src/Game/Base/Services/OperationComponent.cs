namespace Vantry.Game;

/// <summary>Stores what a request needs when its reply comes. The reply contains the request's operation code.</summary>
public sealed class OperationComponent : FrameworkComponent
{
    private readonly Dictionary<int, object> m_OperationDatas = [];
    private int m_OperationCode;

    public int GenerateOperationCode() => ++m_OperationCode;

    public void AddOperationData(int operationCode, object data)
    {
        if (!m_OperationDatas.TryAdd(operationCode, data))
        {
            Log.Error($"操作码 {operationCode} 已有对应数据: {m_OperationDatas[operationCode]}");
        }
    }

    /// <summary>Stores data under a new code.</summary>
    public int Store(object data)
    {
        int code = GenerateOperationCode();
        AddOperationData(code, data);
        return code;
    }

    public bool HasOperationData(int operationCode) => m_OperationDatas.ContainsKey(operationCode);

    public object? GetOperationData(int operationCode)
    {
        if (!m_OperationDatas.TryGetValue(operationCode, out object? data))
        {
            Log.Error($"操作码 {operationCode} 没有对应数据");
        }

        return data;
    }

    public void RemoveOperationData(int operationCode)
    {
        if (!m_OperationDatas.Remove(operationCode))
        {
            Log.Error($"操作码 {operationCode} 没有对应数据");
        }
    }

    /// <summary>Returns and removes the data for a code; null if there are none, or if their type is another one.</summary>
    public T? Take<T>(int? operationCode)
        where T : class => operationCode is { } code && m_OperationDatas.Remove(code, out object? data) ? data as T : null;
}
