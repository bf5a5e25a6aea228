namespace Vantry.Game;

/// <summary>Data for the button of an entrance.</summary>
public sealed record CommonEntryButtonParam(UINode Parent, GameFunctionType FunctionType, int Order)
{
    public float Scale { get; init; } = 1;

    /// <summary>Whether the button is over the map. It is smaller there, with a dark plate behind its name.</summary>
    public bool IsOverMap { get; init; }

    /// <summary>The node for the name; null to show it on the button.</summary>
    public UINode? TextParent { get; init; }
    public Vector2? TxtPosition { get; init; }
    public int? FontSize { get; init; }

    public bool UnShowRedPoint { get; init; }
    public Vector2? RedPointPosition { get; init; }

    /// <summary>Called when the function's form has opened.</summary>
    public Action<GameFunctionType>? OnClick { get; init; }

    /// <summary>Called instead of opening the function's form.</summary>
    public Action<GameFunctionType>? OnBtnClick { get; init; }
    public Action<CommonEntryButton>? OnOpen { get; init; }

    /// <summary>Whether the function was unlocked when the button was created. It may be locked again while the button is loading.</summary>
    internal bool WasUnlocked { get; } = EntranceMgr.Instance.IsUnlockEntrance(FunctionType);
}

/// <summary>The button of an entrance. It shows whether the function is unlocked.</summary>
public sealed class CommonEntryButton : EntryButton
{
    private static readonly (SKColor Text, SKColor Outline) s_Locked = (SKColors.White, new SKColor(107, 107, 107));
    private static readonly (SKColor Text, SKColor Outline) s_Unlocked = (new SKColor(255, 252, 231), Theme.Ink);

    private static readonly Vector2 s_RedDotPlace = new(-10, -4);
    private CommonEntryButtonParam m_EntryButtonParam = null!;
    private bool m_IsUnlock;

    public GameFunctionType FunctionType { get; private set; }
    public DREntranceList? DREntranceList { get; private set; }

    /// <summary>Whether the button is grey, as for a locked function. The stages always are.</summary>
    public bool IsGray => FunctionType == GameFunctionType.Stage || !m_IsUnlock;

    protected internal override void OnOpen(object? userData)
    {
        var param = (CommonEntryButtonParam)userData!;
        m_EntryButtonParam = param;
        FunctionType = param.FunctionType;
        Name = FunctionType.ToString();
        PlaceByOrder(param.Parent, param.Order, param.IsOverMap);
        RedDotParent.AnchoredPosition = param.RedPointPosition ?? s_RedDotPlace;
        // Hidden until the tables have been checked, because the button may be reused from another function.
        ActiveSelf = false;
        if (FunctionType == GameFunctionType.None)
        {
            Log.Error("GameFunctionEntryButton传入的GameFunctionType不能为GameFunctionType.None");
            return;
        }

        if (GameEntry.ConfigTable.Tables.DTEntranceList.GetByID(FunctionType) is not { } entrance)
        {
            Log.Error($"'{FunctionType}'功能没有入口");
            return;
        }

        if (GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault(FunctionType) is not { } function)
        {
            Log.Error($"'{FunctionType}'功能没有解锁配置");
            return;
        }

        m_IsUnlock = EntranceMgr.Instance.IsUnlockEntrance(FunctionType);
        if (!m_IsUnlock && !entrance.UnlockShow)
        {
            if (!param.WasUnlocked)
            {
                Log.Error($"'{function.Name}'功能入口不能在未解锁时展示");
            }

            return;
        }

        DREntranceList = entrance;
        ActiveSelf = true;
        ShowIcon(function.IconPath, param.Scale);
        LoadText(function.Name, param.TextParent, param.TxtPosition, param.FontSize);
        if (!param.UnShowRedPoint)
        {
            LoadRedDot([.. FunctionsBehind(FunctionType).Select(static type => type.ToString())]);
        }

        Refresh();
        param.OnOpen?.Invoke(this);
        if (entrance.UnlockShow)
        {
            WhileOpen.Subscribe<EntranceUpdateEventArgs>(e =>
            {
                if (e.DREntranceList.ID == FunctionType)
                {
                    m_IsUnlock = e.IsUnlock;
                    Refresh();
                }
            });
        }
    }

    protected internal override void OnClose(bool isShutdown, object? userData)
    {
        FunctionType = GameFunctionType.None;
        DREntranceList = null;
        m_IsUnlock = false;
    }

    /// <summary>Shows whether the function is unlocked.</summary>
    public void Refresh()
    {
        if (DREntranceList is { UnlockShow: false })
        {
            ActiveSelf = m_IsUnlock;
        }

        SetGray(IsGray);
    }

    public void SetGray(bool isGray)
    {
        SetIconGray(isGray);
        SetTextGray(isGray);
    }

    public void SetTextGray(bool isGray)
    {
        var (text, outline) = isGray ? s_Locked : s_Unlocked;
        SetTextColor(text, outline);
    }

    protected override void OnClick()
    {
        if (m_EntryButtonParam.OnBtnClick is { } onBtnClick)
        {
            onBtnClick(FunctionType);
        }
        else if (EntranceMgr.Instance.OpenUIForm(FunctionType))
        {
            m_EntryButtonParam.OnClick?.Invoke(FunctionType);
        }
    }

    // Some entrances lead to several functions, and have the red dots of all.
    private static GameFunctionType[] FunctionsBehind(GameFunctionType type) =>
        type switch
        {
            GameFunctionType.Order => [GameFunctionType.Restaurant, GameFunctionType.Feast, GameFunctionType.Train],
            GameFunctionType.MockDevelop => [GameFunctionType.CookBook, GameFunctionType.TechTree],
            _ => [type],
        };
}
