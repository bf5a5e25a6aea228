namespace Vantry.Game;

/// <summary>Celebrates a new level, or several that have come at once.</summary>
public sealed class PlayerLevelUpForm : UGuiForm
{
    private const float animationTime = 0.2f, intervalTime = 0.1f, c_Tile = 120;
    private const int c_Sound = 10005, c_FunctionSlots = 8, c_FunctionColumns = 4, c_Columns = 5;

    // Offers to pay are no presents.
    private static readonly HashSet<GameFunctionType> s_Offers =
    [
        GameFunctionType.TriggerPacks, GameFunctionType.FirstTimeTopUp, GameFunctionType.MonthCard, GameFunctionType.Fund, GameFunctionType.LandUnlockPack,
        GameFunctionType.VIP, GameFunctionType.TimeLimitPack, GameFunctionType.UnlimitPack, GameFunctionType.MockFirstChargePack, GameFunctionType.SubscribEvent,
        GameFunctionType.CumulativeRecharge, GameFunctionType.PiggyBank
    ];

    private Celebration m_Celebration = null!;
    private Text m_TxtLevel = null!;
    private GridBox m_RewardContainer = null!;
    private LinearBox m_UnlockFunctionItems = null!;
    private int? soundId;
    private int m_Celebrated;

    /// <summary>The form opens while the player is merging, so a touch that was meant for the map must not close it before it is visible.</summary>
    public override void UIMaskClose()
    {
        if (m_Celebration.IsThere)
        {
            Close();
        }
    }

    protected override UINode Build()
    {
        m_Celebration = new Celebration(Scenery.Garden, Texts.Say("升级了！"), OkButton(), Ui.Text("", Role.Heading, 0.5f).As(out m_TxtLevel),
            Ui.Grid(c_Tile, 117).As(out m_RewardContainer), Ui.Column().As(out m_UnlockFunctionItems));
        (m_RewardContainer.Columns, m_RewardContainer.Main) = (c_Columns, Align.Center);
        return m_Celebration;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_RewardContainer.DestroyChildren();
        m_UnlockFunctionItems.DestroyChildren();
        var pending = UserDataManager.Instance.PlayerLevelUpInfos;
        m_Celebrated = pending.Count;
        DRPlayerLevel[] rows = [.. pending.Select(static each => GameEntry.ConfigTable.Tables.DTPlayerLevel.GetOrDefault(each.Level + 1)).OfType<DRPlayerLevel>()];
        if (rows.Length == 0)
        {
            Log.Error($"没有找到等级为 {pending.FirstOrDefault()?.Level} 的等级配置信息");
            return;
        }
        foreach (var guide in rows.SelectMany(static row => row.UnlockGuide))
        {
            GameEntry.UIPopupMgr.AddPopup(guide);
        }
        (m_Celebration.Number, m_TxtLevel.Value) = (rows[^1].PlayerLevel, Texts.Get("UI/LevelExplain/xLevel", rows[^1].PlayerLevel));
        m_Celebration.Show(Heroes());
        ShowRewards(RewardInfoManager.Merge(pending.Where(static each => each.Resource != null).SelectMany(static each => RewardInfoManager.GetRewardInfo(each.Resource))));
        ShowFunctions([.. rows.SelectMany(OpenedBy).Distinct().Take(c_FunctionSlots)]);
        Effects.PlayInForm("Common/CongratEff", this);
        soundId = GameEntry.Sound.PlayUISound(c_Sound, true);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        GameEntry.Sound.StopSound(soundId, 0.2f, isShutdown);
        soundId = null;
        base.OnClose(isShutdown, userData);
        if (isShutdown)
        {
            return;
        }
        // The levels count as seen, however the form was closed.
        var infos = UserDataManager.Instance.PlayerLevelUpInfos;
        infos.RemoveRange(0, Math.Min(m_Celebrated, infos.Count));
        if (infos.Count > 0)
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.PlayerLevelUpForm));
        }
    }

    // The player's figure between two elves.
    private static UINode[] Heroes()
    {
        var player = new FigureView(AvatarBody.Create(UserDataManager.Instance.UserCurrentPartTypeIdDicts.Values)).Sized(360, 372).At(0.5f, 0);
        player.Figure.SetAnimation(AvatarBody.Clap, true);
        string[] friends = [.. ElfListManager.Instance.ElfDic.Values.Select(static elves => elves[^1].DRElf.Prefab).Take(2)];
        return [.. friends.Select(static (friend, i) => new ElfView(friend, ElfBody.Cute, 220, i == 1).At(0.5f, 0, i == 0 ? -188 : 188, 16)), player];
    }

    private void ShowRewards(List<CommonRewardInfo> rewards)
    {
        m_RewardContainer.ActiveSelf = rewards.Count > 0;
        for (int i = 0; i < rewards.Count; i++)
        {
            var tile = m_RewardContainer.Add(new UINode("Item", c_Tile, 117));
            WhileOpen.OpenUISubView(UISubViewId.CommonEntityUIItem, new CommonEntityUIItemParams
            {
                ConfigId = rewards[i].configId, EntityNum = rewards[i].Count, Parent = tile, IsClickable = true, IsShowQualityBg = true,
                isShowQualityEffect = true, TxtEntityNumFontSize = 22, ItemTransfDeltaSize = new Vector2(c_Tile, 117),
                effectDelayShow = animationTime + intervalTime * i + 0.3f
            });
            m_Celebration.Bring(tile);
        }
    }

    // The functions that a level opens, beginning with those that its row names.
    private static IEnumerable<DRFunctionUnlock> OpenedBy(DRPlayerLevel row)
    {
        var functions = GameEntry.ConfigTable.Tables.DTFunctionUnlock;
        DRFunctionUnlock[] opened = [.. row.UnlockFunction.Select(functions.GetOrDefault).OfType<DRFunctionUnlock>()
            .Union(functions.DataList.Where(each => each.UnlockCondition is { Condition: Condition.Level, C: var level } && level == row.PlayerLevel))
            .Where(static each => !s_Offers.Contains(each.ID))];
        // What is in a form or on a map that opens too is found there.
        bool opensCloudrow = Array.Exists(opened, static each => each.ID == GameFunctionType.OperateMap);
        return opened.Where(each => each.EntranceId == each.ID ? !opensCloudrow || IsOnIsland(each) : !Array.Exists(opened, other => other.ID == each.EntranceId));
    }

    private static bool IsOnIsland(DRFunctionUnlock function) => GameEntry.ConfigTable.Tables.DTEntranceList.GetByID(function.EntranceId) is { GetMainMapUILocation: not null };

    private void ShowFunctions(DRFunctionUnlock[] opening)
    {
        // Divides the functions into rows of similar length, such as three and two.
        foreach (var line in opening.Chunk(opening.Length > c_FunctionColumns ? (opening.Length + 1) / 2 : c_FunctionColumns))
        {
            var box = m_UnlockFunctionItems.Add(Ui.Row());
            box.Main = Align.Center;
            foreach (var function in line)
            {
                m_Celebration.Bring(box.Add(LevelGain.Create(function.Icon, Texts.Get("Common/Unlock1", function.Name)).Sized(152, 132).Growing(0)));
            }
        }
        m_UnlockFunctionItems.ActiveSelf = opening.Length > 0;
    }
}
