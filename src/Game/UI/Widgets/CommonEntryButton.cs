namespace Vantry.Game;

/// <summary>How an entrance stands in a form.</summary>
public sealed record CommonEntryButtonParam(UINode Parent, GameFunctionType FunctionType, int Order)
{
    public bool UnShowRedPoint { get; init; }

    /// <summary>After the function's form has opened.</summary>
    public Action<GameFunctionType>? OnClick { get; init; }
}

/// <summary>The way into a function of the game. It follows the function's lock.</summary>
public sealed class CommonEntryButton : EntryButton
{
    private CommonEntryButtonParam? m_Param;

    protected internal override void OnOpen(object? userData)
    {
        m_Param = (CommonEntryButtonParam)userData!;
        var tables = GameEntry.ConfigTable.Tables;
        var type = m_Param.FunctionType;
        if (tables.DTEntranceList.GetByID(type) is not { } entrance || tables.DTFunctionUnlock.GetOrDefault(type) is not { } function)
        {
            Log.Error($"'{type}'功能没有入口");
            return;
        }
        Name = type.ToString();
        Show(m_Param.Parent, m_Param.Order, function.Icon, function.Name);
        if (!m_Param.UnShowRedPoint)
        {
            LoadRedDot([.. FunctionsBehind(type).Select(static function => function.ToString())]);
        }
        Refresh();
        if (entrance.UnlockShow)
        {
            WhileOpen.Subscribe<EntranceUpdateEventArgs>(_ => Refresh());
        }
    }

    protected override void OnClick()
    {
        if (EntranceMgr.Instance.OpenUIForm(m_Param!.FunctionType))
        {
            m_Param.OnClick?.Invoke(m_Param.FunctionType);
        }
    }

    // Some entrances lead to several functions, and show the marks of each.
    private static GameFunctionType[] FunctionsBehind(GameFunctionType type) => type switch
    {
        GameFunctionType.Order => [GameFunctionType.Restaurant, GameFunctionType.Feast, GameFunctionType.Train],
        GameFunctionType.MockDevelop => [GameFunctionType.CookBook, GameFunctionType.TechTree],
        _ => [type]
    };

    private void Refresh() => SetGray(!EntranceMgr.Instance.IsUnlockEntrance(m_Param!.FunctionType));
}
