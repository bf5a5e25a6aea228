namespace Vantry.Game;

/// <summary>How an entrance stands in a form.</summary>
public sealed record CommonEntryButtonParam(UINode Parent, GameFunctionType FunctionType, int Order)
{
    public float Scale { get; init; } = 1;

    /// <summary>Over the map it is smaller, with its name on a plate.</summary>
    public bool IsOverMap { get; init; }

    /// <summary>Where its name stands, if not on the button.</summary>
    public UINode? TextParent { get; init; }
    public Vector2? TxtPosition { get; init; }
    public int? FontSize { get; init; }

    public bool UnShowRedPoint { get; init; }
    public Vector2? RedPointPosition { get; init; }

    /// <summary>After the function's form has opened.</summary>
    public Action<GameFunctionType>? OnClick { get; init; }

    /// <summary>Called in place of opening the function's form.</summary>
    public Action<GameFunctionType>? OnBtnClick { get; init; }
    public Action<CommonEntryButton>? OnOpen { get; init; }

    /// <summary>The function was open when its button was asked for. It may close while the button is on its way.</summary>
    internal bool WasUnlocked { get; } = EntranceMgr.Instance.IsUnlockEntrance(FunctionType);
}

/// <summary>The way into a function of the game. It follows the function's lock.</summary>
public sealed class CommonEntryButton : EntryButton
{
    private static readonly (SKColor Text, SKColor Outline)
        s_Locked = (SKColors.White, new SKColor(107, 107, 107)),
        s_Unlocked = (new SKColor(255, 252, 231), new SKColor(146, 96, 77));

    private static readonly Vector2 s_RedDotPlace = new(-10, -4);
    private CommonEntryButtonParam m_EntryButtonParam = null!;
    private bool m_IsUnlock;

    public GameFunctionType FunctionType { get; private set; }
    public DREntranceList? DREntranceList { get; private set; }

    /// <summary>Locked; the stages always look so.</summary>
    public bool IsGray => FunctionType == GameFunctionType.Stage || !m_IsUnlock;

    protected internal override void OnOpen(object? userData)
    {
        var param = m_EntryButtonParam = (CommonEntryButtonParam)userData!;
        FunctionType = param.FunctionType;
        Name = FunctionType.ToString();
        PlaceByOrder(param.Parent, param.Order, param.IsOverMap);
        RedDotParent.AnchoredPosition = param.RedPointPosition ?? s_RedDotPlace;
        // What the tables forbid isn't seen: this button has shown another function before.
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

    protected internal override void OnClose(bool isShutdown, object? userData) =>
        (FunctionType, DREntranceList, m_IsUnlock) = (GameFunctionType.None, null, false);

    /// <summary>Shows whether the function is open.</summary>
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

    // Some entrances lead to several functions, and show the marks of each.
    private static GameFunctionType[] FunctionsBehind(GameFunctionType type) => type switch
    {
        GameFunctionType.Order => [GameFunctionType.Restaurant, GameFunctionType.Feast, GameFunctionType.Train],
        GameFunctionType.MockDevelop => [GameFunctionType.CookBook, GameFunctionType.TechTree],
        _ => [type]
    };
}
