namespace Vantry.Game;

/// <summary>The entrances to functions: which are open, and what a tap does. An entrance that was unlocked several times must be locked as often.</summary>
public sealed class EntranceMgr : SingLeton<EntranceMgr>
{
    private readonly Dictionary<GameFunctionType, int> m_EntranceDic = [];

    /// <summary>Whether the player can't move the view of the map just now. The island sets this.</summary>
    public static Func<bool> IsViewLocked { private get; set; } = static () => false;

    public bool IsUnlockEntrance(GameFunctionType entranceId) =>
        Row(entranceId) != null
        && (
            GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault(entranceId) is { UnlockCondition: null }
            || m_EntranceDic.ContainsKey(entranceId)
        );

    /// <summary>Whether the button of an entrance is visible. Some are so while they are locked, to say how to unlock them.</summary>
    public bool IsShown(GameFunctionType entranceId) => IsUnlockEntrance(entranceId) || Row(entranceId) is { UnlockShow: true };

    public void UnlockEntranceByEntranceId(GameFunctionType entranceId)
    {
        if (Row(entranceId) is not { } row)
        {
            return;
        }

        int count = m_EntranceDic.GetValueOrDefault(entranceId);
        m_EntranceDic[entranceId] = count + 1;
        if (count == 0)
        {
            GameEntry.Event.Fire(this, EntranceUpdateEventArgs.Create(row, isUnlock: true));
        }
    }

    public void UnlockEntranceByFunctionType(GameFunctionType functionType)
    {
        if (GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault(functionType) is { } row)
        {
            UnlockEntranceByEntranceId(row.EntranceId);
        }
        else
        {
            Log.Error($"解锁表没有功能 {functionType} 的配置");
        }
    }

    /// <summary>Entrances whose row says what the form shows have no manager that unlocks them.</summary>
    public static void UnlockWhenMet()
    {
        foreach (var row in GameEntry.ConfigTable.Tables.DTEntranceList.DataList.Where(static row => row.FormData > 0))
        {
            FunctionUnlockMgr.Instance.UnlockWhenMet(row.ID);
        }
    }

    public void LockEntrance(GameFunctionType entranceId, bool forcedLock = false)
    {
        if (Row(entranceId) is not { } row || !m_EntranceDic.TryGetValue(entranceId, out int count))
        {
            return;
        }

        if (!forcedLock && count > 1)
        {
            m_EntranceDic[entranceId] = count - 1;
            return;
        }

        m_EntranceDic.Remove(entranceId);
        GameEntry.Event.Fire(this, EntranceUpdateEventArgs.Create(row, isUnlock: false));
    }

    /// <summary>Shows the button of an entrance, and returns its serial id.</summary>
    public static int OpenEntryButton(CommonEntryButtonParam param)
    {
        var button = Row(param.FunctionType)?.UIPrefab ?? UISubViewId.None;
        return GameEntry.UISubView.OpenUISubView(button == UISubViewId.None ? UISubViewId.CommonEntryButton : button, param);
    }

    /// <summary>Opens the form of an entrance. Returns false if nothing was opened.</summary>
    public bool OpenUIForm(GameFunctionType entranceId, object? userData = null)
    {
        if (IsViewLocked() && GameEntry.UI.HasUIForm(UIFormId.MergeMainForm))
        {
            Log.Debug("摄像机锁定了，当前不可点击");
            return false;
        }

        // These buildings can be entered before they are repaired. Their forms say what the repair needs.
        bool isInRuins =
            entranceId is GameFunctionType.Restaurant or GameFunctionType.Feast or GameFunctionType.Train or GameFunctionType.TechTree
            && FunctionUnlockMgr.Instance.IsMeetUnlockCondition(entranceId);
        if (!IsUnlockEntrance(entranceId) && !isInRuins)
        {
            ShowWhyLocked(entranceId);
            return false;
        }

        var row = Row(entranceId)!;
        return FormOpeners.Open(
            row.UIFormId,
            userData ?? (row.FormData > 0 ? row.FormData : null),
            static (form, data) => GameEntry.UI.OpenUIForm(form, data)
        );
    }

    private static void ShowWhyLocked(GameFunctionType entranceId)
    {
        var functions = FunctionUnlockMgr.Instance;
        if (!functions.IsUnlocked(entranceId))
        {
            if (entranceId == GameFunctionType.Stage && functions.IsMeetUnlockCondition(entranceId))
            {
                GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.WayClosed);
            }

            functions.ShowUnlockConditionUnmetTip(entranceId);
        }
        else if (entranceId == GameFunctionType.DailyLottery)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/ActivityClosed"));
        }
    }

    private static DREntranceList? Row(GameFunctionType entranceId)
    {
        var row = GameEntry.ConfigTable.Tables.DTEntranceList.GetByID(entranceId);
        if (row == null)
        {
            Log.Error($"入口表EntranceList不存在id为{entranceId}的数据");
        }

        return row;
    }
}
