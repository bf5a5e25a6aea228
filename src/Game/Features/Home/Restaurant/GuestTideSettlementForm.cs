namespace Vantry.Game;

/// <param name="OnClose">Told whether the player has left the results for another place.</param>
public sealed record GuestTideSettlementFormParam(int OrderCompleteNum, List<CommonRewardInfo> RewardInfos, Action<bool>? OnClose);

/// <summary>Shows the results of a rush of guests.</summary>
public sealed class GuestTideSettlementForm : UGuiForm
{
    private const float c_StartDelaySeconds = 0.2f;
    private const float c_SecondsBetweenRewards = 0.1f;
    private const float c_GrowSeconds = 0.2f;

    private readonly List<Tween> m_TriggerScales = [];
    private Text m_TxtOrderCompleteNum = null!;
    private Text m_TxtRate = null!;
    private Text m_TxtNobody = null!;
    private Bar m_ImgRatePaogress = null!;
    private GridBox m_RewardContainer = null!;
    private UINode m_BtnSkipAnim = null!;
    private Action<bool>? m_OnClose;

    /// <summary>Closes the form before the callback runs, since that may open another form.</summary>
    public override void Close()
    {
        var next = m_OnClose;
        m_OnClose = null;
        base.Close();
        next?.Invoke(false);
    }

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/GuestTide"), Backdrops.Country("house", 1.38f), 620, SheetStyle.Wood)
        {
            MinHeight = 400,
            MaxZoom = 1.2f,
            Close = Close,
        };
        page.Scene.With(
            new Rays(Theme.Lamp, 900).CenteredAt(375, 420),
            new ElfView(Species.Puddlepip, ElfBody.Cute, 230).StandingAt(180, 690),
            new ElfView(Species.Glimmerly, ElfBody.Cute, 230, isTurned: true).StandingAt(570, 690),
            new ElfView(Species.Ladlekin, ElfBody.Cute, 350).StandingAt(375, 712),
            Ui.Picture("MainUI/Function/GuestTide", 150).CenteredAt(375, 222).Bobbing()
        );
        page.SetContent(
            Ui.Column(
                Ui.Text("", Role.Heading, 0.5f).As(out m_TxtOrderCompleteNum),
                Ui.Row(
                    new Bar(Theme.Buy).As(out m_ImgRatePaogress).Sized(0, 30).Flexible(),
                    Ui.Text("", Role.Heading, 0.5f).As(out m_TxtRate).Sized(110, 40)
                ),
                m_RewardContainer = Ui.Grid(124, 122),
                Ui.Text(Texts.Get("UI/GuestTiede/Nobody"), Role.Soft, 0.5f).As(out m_TxtNobody)
            )
        );
        m_RewardContainer.MainAlign = Align.Center;
        page.SetButtons(OkButton());
        m_BtnSkipAnim = page.Add(new Button("BtnSkipAnim").OnClicked(OnBtnSkipAnim).Stretched());
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (GuestTideSettlementFormParam)userData!;
        var tables = GameEntry.ConfigTable.Tables;
        m_OnClose = param.OnClose;
        m_BtnSkipAnim.ActiveSelf = true;
        WhileOpen.Delay(c_StartDelaySeconds, () => m_BtnSkipAnim.ActiveSelf = false);
        float multiplier = HomeRules.TideRewards(tables, param.OrderCompleteNum).Multiplier;
        m_TxtOrderCompleteNum.Value = Texts.Get("UI/GuestTiede/ServeCount", param.OrderCompleteNum);
        m_TxtRate.Value = Texts.Get("UI/GuestTiede/RewardTimes", multiplier);
        m_ImgRatePaogress.FillAmount = (float)param.OrderCompleteNum / tables.DTGuestTideReward.DataList[^1].ID;
        m_TxtNobody.ActiveSelf = param.RewardInfos.Count == 0;
        m_RewardContainer.DestroyChildren();
        m_TriggerScales.Clear();
        for (int i = 0; i < param.RewardInfos.Count; i++)
        {
            var slot = m_RewardContainer.Add(new UINode("Reward", 124, 122));
            WhileOpen.OpenUISubView(
                UISubViewId.CommonEntityUIItem,
                new CommonEntityUIItemParams
                {
                    ConfigId = param.RewardInfos[i].configId,
                    EntityNum = param.RewardInfos[i].Count,
                    Parent = slot,
                    IsClickable = true,
                    IsShowQualityBg = true,
                    TxtEntityNumFontSize = 24,
                    isShowQualityEffect = true,
                    effectDelayShow = c_StartDelaySeconds + c_SecondsBetweenRewards * i,
                    ItemTransfDeltaSize = new Vector2(116, 114),
                }
            );
            slot.LocalScale = Vector3.Zero;
            m_TriggerScales.Add(WhileOpen.Own(slot.ScaleTo(1, c_GrowSeconds).SetDelay(c_StartDelaySeconds + c_SecondsBetweenRewards * i)));
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        if (!isShutdown)
        {
            m_OnClose?.Invoke(true);
        }

        m_OnClose = null;
    }

    private void OnBtnSkipAnim()
    {
        m_BtnSkipAnim.ActiveSelf = false;
        m_TriggerScales.ForEach(static pop => pop.End());
        foreach (var slot in m_RewardContainer.Children)
        {
            slot.LocalScale = Vector3.One;
        }
    }
}
