namespace Vantry.Game;

/// <summary>Celebrates a new level. Several that have come at once follow one another.</summary>
public sealed class PlayerLevelUpForm : UGuiForm
{
    private const float animationTime = 0.2f;
    private const float intervalTime = 0.1f;
    private const float c_TileWidth = 120;
    private const int c_FunctionSlots = 4;
    private const int c_Columns = 5;

    private Celebration m_Celebration = null!;
    private Text m_TxtLevel = null!;
    private GridBox m_RewardContainer = null!;
    private LinearBox m_UnlockFunctionItems = null!;
    private int? soundId;

    /// <summary>
    /// The form opens while the player is merging, so a touch that was meant for the map must not close it before it is visible.
    /// </summary>
    public override void UIMaskClose()
    {
        if (m_Celebration.IsFinished)
        {
            Close();
        }
    }

    protected override UINode Build()
    {
        m_Celebration = new Celebration(
            Scenery.Garden,
            Texts.Get("Common/LevelReached"),
            OkButton(),
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtLevel),
            Ui.Grid(c_TileWidth, 117).As(out m_RewardContainer),
            Ui.Row().As(out m_UnlockFunctionItems)
        );
        m_RewardContainer.Columns = c_Columns;
        m_RewardContainer.MainAlign = Align.Center;
        m_UnlockFunctionItems.MainAlign = Align.Center;
        return m_Celebration;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_RewardContainer.DestroyChildren();
        m_UnlockFunctionItems.DestroyChildren();
        var pending = UserDataManager.Instance.PlayerLevelUpInfos;
        if (pending.Count == 0 || GameEntry.ConfigTable.Tables.DTPlayerLevel.GetOrDefault(pending[0].Level + 1) is not { } row)
        {
            Log.Error($"没有找到等级为 {pending.FirstOrDefault()?.Level} 的等级配置信息");
            return;
        }

        foreach (var guide in row.UnlockGuide)
        {
            GameEntry.UIPopupMgr.AddPopup(guide);
        }

        m_Celebration.Number = row.PlayerLevel;
        m_TxtLevel.Value = Texts.Get("UI/LevelExplain/xLevel", row.PlayerLevel);
        m_Celebration.Show(Heroes());
        ShowRewards(pending[0].Resource is { } gains ? RewardInfoManager.GetRewardInfo(gains) : []);
        ShowFunctions([
            .. row.UnlockFunction.Take(c_FunctionSlots).Select(static function => GameEntry.ConfigTable.Tables.DTFunctionUnlock[function]),
        ]);
        Effects.PlayInForm("Common/CongratEff", this);
        soundId = GameEntry.Sound.PlayUISound(SoundId.LevelUp, loop: true);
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

        // The level counts as seen, however the form was closed.
        var pending = UserDataManager.Instance.PlayerLevelUpInfos;
        pending.RemoveRange(0, Math.Min(1, pending.Count));
        if (pending.Count > 0)
        {
            GameEntry.UI.OpenUIForm(UIFormId.PlayerLevelUpForm);
        }
    }

    // The player's figure between two elves, each time others.
    private static UINode[] Heroes()
    {
        var player = new FigureView(AvatarBody.Create(UserDataManager.Instance.UserCurrentPartTypeIdDicts.Values))
            .Sized(360, 372)
            .AtAnchor(0.5f, 0);
        player.Figure.SetAnimation(AvatarBody.Clap, loops: true);
        string[] friends = [.. ElfListManager.Instance.ElfDic.Values.Select(static elves => elves[^1].DRElf.Prefab)];
        Random.Shared.Shuffle(friends);
        return
        [
            .. friends
                .Take(2)
                .Select(static (friend, i) => new ElfView(friend, ElfBody.Cute, 220, i == 1).AtAnchor(0.5f, 0, i == 0 ? -188 : 188, 16)),
            player,
        ];
    }

    private void ShowRewards(List<CommonRewardInfo> rewards)
    {
        m_RewardContainer.ActiveSelf = rewards.Count > 0;
        for (int i = 0; i < rewards.Count; i++)
        {
            var tile = m_RewardContainer.Add(new UINode("Item", c_TileWidth, 117));
            WhileOpen.OpenUISubView(
                UISubViewId.CommonEntityUIItem,
                new CommonEntityUIItemParams
                {
                    ConfigId = rewards[i].configId,
                    EntityNum = rewards[i].Count,
                    Parent = tile,
                    IsClickable = true,
                    IsShowQualityBg = true,
                    isShowQualityEffect = true,
                    TxtEntityNumFontSize = 22,
                    ItemTransfDeltaSize = new Vector2(c_TileWidth, 117),
                    effectDelayShow = animationTime + intervalTime * i + 0.3f,
                }
            );
            m_Celebration.PopIn(tile);
        }
    }

    private void ShowFunctions(DRFunctionUnlock[] opening)
    {
        foreach (var function in opening)
        {
            m_Celebration.PopIn(m_UnlockFunctionItems.Add(LevelGain.CreateFunction(function).Sized(152, 132).Flexible(0)));
        }

        m_UnlockFunctionItems.ActiveSelf = opening.Length > 0;
    }
}
