namespace Vantry.Game;

/// <summary>Celebrates a level, one after another when there are several.</summary>
public sealed class PlayerLevelUpForm : UGuiForm
{
    private const float animationTime = 0.2f, intervalTime = 0.1f, c_Tile = 120, c_Width = 640, c_Height = 480, c_FunctionHeight = 150;
    private const int c_Sound = 10005, c_FunctionSlots = 4;

    private Window m_Window = null!;
    private Text m_TxtLevel = null!;
    private LinearBox m_RewardContainer = null!, m_UnlockFunctionItems = null!;
    private ScrollView m_RewardScrollView = null!;
    private UINode m_lineObj = null!;
    private DRPlayerLevel? cur_drPlayerLevel;
    private int? soundId;

    protected override UINode Build() => PopUp((m_Window = Ui.Window(Texts.Say("升级了！"), c_Width, c_Height, Ui.Column(
        Ui.Text("", Role.Heading, 0.5f).As(out m_TxtLevel).Sized(0, 80),
        Ui.Spacer(),
        Ui.Scroll(Ui.Row().As(out m_RewardContainer)).As(out m_RewardScrollView).Sized(0, c_Tile + 16),
        Ui.Spacer(),
        new Surface("Line", PaintLine, 0).As(out m_lineObj).Sized(0, 4),
        Ui.Row().As(out m_UnlockFunctionItems).Sized(0, c_FunctionHeight),
        OkButton().Sized(0, 72)), Close)).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        cur_drPlayerLevel = null;
        m_RewardContainer.DestroyChildren();
        m_UnlockFunctionItems.DestroyChildren();
        var pending = UserDataManager.Instance.PlayerLevelUpInfos.FirstOrDefault();
        if (pending == null || GameEntry.ConfigTable.Tables.DTPlayerLevel.GetOrDefault(pending.Level + 1) is not { } row)
        {
            Log.Error($"没有找到等级为 {pending?.Level} 的等级配置信息");
            return;
        }
        cur_drPlayerLevel = row;
        row.UnlockGuide.ForEach(static guide => GameEntry.UIPopupMgr.AddPopup(guide));
        m_TxtLevel.Value = Texts.Get("UI/LevelExplain/xLevel", row.PlayerLevel);
        ShowRewards(pending.Resource == null ? [] : RewardInfoManager.GetRewardInfo(pending.Resource));
        ShowFunctions(row.UnlockFunction);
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
        // However it was closed, this level has been seen.
        var infos = UserDataManager.Instance.PlayerLevelUpInfos;
        if (infos.Count > 0)
        {
            infos.RemoveAt(0);
        }
        if (infos.Count > 0)
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.PlayerLevelUpForm));
        }
    }

    private void ShowRewards(List<CommonRewardInfo> rewards)
    {
        m_RewardContainer.Main = Align.Center;
        m_RewardContainer.Sized(MathF.Max(560, rewards.Count * (c_Tile + m_RewardContainer.Gap)), c_Tile);
        m_RewardScrollView.Offset = 0;
        for (int i = 0; i < rewards.Count; i++)
        {
            var tile = m_RewardContainer.Add(new UINode("Item", c_Tile, 117));
            WhileOpen.OpenUISubView(UISubViewId.CommonEntityUIItem, new CommonEntityUIItemParams
            {
                ConfigId = rewards[i].configId, EntityNum = rewards[i].Count, Parent = tile, IsClickable = true, IsShowQualityBg = true,
                isShowQualityEffect = true, TxtEntityNumFontSize = 22, ItemTransfDeltaSize = new Vector2(c_Tile, 117),
                effectDelayShow = DelayOf(i) + 0.3f
            });
            PopIn(tile, i);
        }
    }

    private void ShowFunctions(List<GameFunctionType> functions)
    {
        m_lineObj.ActiveSelf = m_UnlockFunctionItems.ActiveSelf = functions.Count > 0;
        m_Window.Sized(c_Width, c_Height + (functions.Count > 0 ? c_FunctionHeight : 0));
        m_UnlockFunctionItems.Main = Align.Center;
        for (int i = 0; i < Math.Min(functions.Count, c_FunctionSlots); i++)
        {
            if (GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault(functions[i]) is { } function)
            {
                var icon = Ui.Picture(function.Icon, 96);
                m_UnlockFunctionItems.Add(Ui.Column(
                    Ui.Row(Ui.Spacer(), icon, Ui.Spacer()).Sized(0, 100),
                    Ui.Text(Texts.Get("Common/Unlock1", function.Name), Role.Note, 0.5f)).Growing());
                PopIn(icon, i);
            }
        }
    }

    private static float DelayOf(int place) => animationTime + intervalTime * place;

    private static void PopIn(UINode node, int place)
    {
        node.LocalScale = Vector3.Zero;
        node.ScaleTo(1, 0.35f).SetEase(Eases.OutBack).SetDelay(DelayOf(place));
    }

    private static void PaintLine(SKCanvas canvas, SKRect rect, Baked.Key key) =>
        canvas.DrawRoundRect(rect, 2, 2, Pen.Fill(Theme.InkPale.Fade(0.35f)));
}
