namespace Vantry.Game;

/// <param name="ConfigId">The id of the item.</param>
/// <param name="NeedCount">The number of missing items; 0 if it isn't known.</param>
public sealed record CommonChannelItemParam(UINode Parent, int ConfigId, int NeedCount, DRChannelList ChannelParam);

/// <summary>A way to get an item. A tap leads there.</summary>
public sealed class CommonChannelItem : UISubViewLogic
{
    private readonly Button m_Button;
    private readonly Text m_TxtDesc;
    private readonly Text currencyCostCount;
    private readonly Surface m_ImgJump;
    private readonly UINode currencyParent;
    private int currencyUIId;

    public CommonChannelItem()
    {
        Preferred = SizeDelta = new Vector2(0, 66);
        m_Button = Add(new Button("BtnJump").OnClicked(OnBtnJump).Stretched());
        m_Button.Add(
            Ui.CardRow(
                    66,
                    Ui.Text().As(out m_TxtDesc).Flexible(),
                    Ui.Box(44, 44).As(out currencyParent),
                    Ui.Text("", Role.Note).As(out currencyCostCount),
                    new Surface("Arrow", Surfaces.Arrow, 4).Sized(40, 40).As(out m_ImgJump)
                )
                .Stretched()
        );
    }

    /// <summary>Whether the way is unlocked.</summary>
    public bool IsMeetCondition { get; private set; }
    public DRChannelList ChannelParam { get; private set; } = null!;
    public int itemConfigID { get; private set; }
    public int itemNeedCount { get; private set; }

    private bool IsBlocked => ChannelParam.UnJumpCondition is { } condition && ConditionMgr.Instance.IsMeetCondition(condition);

    protected internal override void OnOpen(object? userData)
    {
        var param = (CommonChannelItemParam)userData!;
        AttachToParent(param.Parent);
        ChannelParam = param.ChannelParam;
        itemConfigID = param.ConfigId;
        itemNeedCount = param.NeedCount;
        m_TxtDesc.Value = ChannelParam.Name;
        bool isExchange = ChannelParam.ID == Way.Exchange && itemNeedCount > 0;
        bool leadsOn = ChannelParam.JumpInterface.Count > 0 || isExchange || ChannelParam.ID == Way.OpenBox;
        IsMeetCondition = leadsOn && !PresentMap.Instance.isFriendMap && !IsBlocked;
        // Some ways are only described.
        m_Button.IsPressTarget = IsMeetCondition || IsBlocked;
        m_ImgJump.ActiveSelf = IsMeetCondition && ChannelParam.ID != Way.Exchange;
        currencyParent.ActiveSelf = currencyCostCount.ActiveSelf = isExchange;
        if (isExchange)
        {
            const int diamond = (int)CurrencyType.Diamond;
            currencyUIId = GameEntry.UIEntity.OpenUIEntity(diamond, currencyParent);
            int cost = FastBuy.CostOf(GameEntry.ConfigTable.Tables, itemConfigID, itemNeedCount);
            currencyCostCount.Value = cost.ToString(CultureInfo.InvariantCulture);
        }
    }

    protected internal override void OnClose(bool isShutdown, object? userData)
    {
        GameEntry.UIEntity.TryCloseUIEntity(currencyUIId);
        currencyUIId = 0;
    }

    private void OnBtnJump()
    {
        if (IsMeetCondition)
        {
            ChannelListManager.Follow(ChannelParam.ID, itemConfigID, itemNeedCount);
        }

        if (IsBlocked)
        {
            TipsForm.ShowMessage(Texts.Get(ChannelParam.UnJumpTip));
        }
    }
}
