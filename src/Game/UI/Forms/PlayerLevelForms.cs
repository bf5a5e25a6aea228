/*
 * Celebrates new levels and explains the current one. PlayerLevelUpForm works through the list
 * PlayerLevelUpInfos in UserDataManager: OnOpen reads the first entry and leaves it there, then
 * OnClose removes it and queues the form again while entries remain. PlayerLevelExplainForm stands
 * apart from that list; it shows level and experience as they are when it opens.
 */
namespace Vantry.Game;

/// <summary>Celebrates a level, one after another when there are several.</summary>
public sealed class PlayerLevelUpForm : UGuiForm
{
    private Text m_TxtLevel = null!, m_Functions = null!;
    private LinearBox m_RewardContainer = null!;
    private int? soundId;

    protected override UINode Build() => PopUp(Ui.Window(Texts.Say("升级了！"), 640, 560, Ui.Column(
        Ui.Text("", Role.Heading, 0.5f).As(out m_TxtLevel).Sized(0, 80),
        Ui.Row().As(out m_RewardContainer).Sized(0, 150),
        Ui.Paragraph("", Role.Body, 0.5f).As(out m_Functions).Growing(),
        Ui.Button(Texts.Get("Common/Btn/Confirm"), Theme.Go, Close).Named("BtnConfirm").Sized(0, 72)), Close).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The id is kept so that OnClose can stop this sound.
        soundId = GameEntry.Sound.PlayUISound(10005, true);
        m_RewardContainer.DestroyChildren();
        m_RewardContainer.Main = Align.Center;
        // The row is that of the entry's level plus one, so an entry with level 4 celebrates row
        // 5. With no entry or no row the form stays open without rewards; closing it still removes
        // the entry, so a bad one doesn't hold up those behind it.
        if (UserDataManager.Instance.PlayerLevelUpInfos is not [var first, ..] || GameEntry.ConfigTable.Tables.DTPlayerLevel.GetOrDefault(first.Level + 1) is not { } row)
        {
            Log.Error($"没有找到等级为 {UserDataManager.Instance.PlayerLevelUpInfos.FirstOrDefault()?.Level} 的等级配置信息");
            return;
        }
        m_TxtLevel.Value = Texts.Get("UI/LevelExplain/xLevel", row.PlayerLevel);
        var rewards = first.Resource == null ? [] : RewardInfoManager.GetRewardInfo(first.Resource);
        for (int i = 0; i < rewards.Count; i++)
        {
            var tile = m_RewardContainer.Add(new UINode("Item", 120, 117));
            WhileOpen.OpenUISubView(UISubViewId.CommonEntityUIItem, new CommonEntityUIItemParams
            {
                ConfigId = rewards[i].configId, EntityNum = rewards[i].Count, Parent = tile, IsShowQualityBg = true, isShowQualityEffect = true,
                TxtEntityNumFontSize = 22, ItemTransfDeltaSize = new Vector2(120, 117), effectDelayShow = 0.5f + 0.1f * i
            });
            // The tiles pop up in turn, starting after 0.2, 0.3, 0.4 seconds and so on; each one's
            // quality effect is given a delay 0.3 seconds longer than its tile's.
            tile.LocalScale = Vector3.Zero;
            tile.ScaleTo(1, 0.35f).SetEase(Eases.OutBack).SetDelay(0.2f + 0.1f * i);
        }
        // A function without a row keeps its line, with an empty name.
        m_Functions.Value = string.Join("\n", row.UnlockFunction.Select(static type =>
            Texts.Get("Common/Unlock1", GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault(type)?.Name ?? "")));
        Effects.PlayInForm("Common/CongratEff", this);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        GameEntry.Sound.StopSound(soundId, 0.2f, isShutdown);
        base.OnClose(isShutdown, userData);
        // At shutdown the list stays as it is and no further pop-up is asked for.
        if (isShutdown)
        {
            return;
        }
        // However it was closed, this level has been seen.
        var infos = UserDataManager.Instance.PlayerLevelUpInfos;
        // The form can also close with nothing in the list, where RemoveAt would throw.
        if (infos.Count > 0)
        {
            infos.RemoveAt(0);
        }
        if (infos.Count > 0)
        {
            // The next level gets an opening of its own, which reads the entry that is now first.
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.PlayerLevelUpForm));
        }
    }
}

/// <summary>The player's level, and where experience comes from.</summary>
public sealed class PlayerLevelExplainForm : UGuiForm
{
    private Text m_TxtLevel = null!;
    private Bar m_ImgProgress = null!;
    private LinearBox m_Access = null!;

    protected override UINode Build() => PopUp(Ui.Window(Texts.Get("UI/LevelExplain/Title"), 620, 420, Ui.Column(
        Ui.Text("", Role.Heading, 0.5f).As(out m_TxtLevel).Sized(0, 70),
        Ui.Bar(Theme.Go, 0, 34).As(out m_ImgProgress),
        Ui.Paragraph(Texts.Get("UI/LevelExplain/Sources"), Role.Note, 0.5f),
        Ui.Column().As(out m_Access).Growing()), Close).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var player = UserDataManager.Instance;
        int exp = player.GetCurrencyOrProps((int)CurrencyType.Exp), needed = player.UpgradeExp;
        m_TxtLevel.Value = Texts.Get("UI/LevelExplain/Level", player.GetLevel());
        // A need below 1 is shown as the highest level, with a full bar and no division by zero.
        // Otherwise 30 of 120 gives 0.25; without the cast, whole-number division would give 0.
        m_ImgProgress.Value = needed < 1 ? 1 : exp / (float)needed;
        m_ImgProgress.Caption = needed < 1 ? Texts.Get("UI/LevelExplain/LevelMax") : $"{exp}/{needed}";
        ChannelRows.Fill(WhileOpen, m_Access, (int)CurrencyType.Exp);
    }
}
