/*
 * Draws one special offer: a figure, the rewards, a label for a bought offer and a button with the
 * price. OnOpen stores the currency and the callback, picks the figure's animation and leaves the
 * rest to Refresh, which can later run alone. A press on the button leads to the ways of getting
 * the currency or to the callback, whose owner sends the purchase and then calls
 * PlayExchangeAnima.
 */
using Activity;

namespace Vantry.Game;

/// <summary>A special offer of the market. It lies under a cover that rattles until it is bought.</summary>
public sealed class WeeklyRoutineSpecialItem : UINode
{
    /// <summary>How long the cover's animation takes, in seconds.</summary>
    public const float c_ExchangeTime = 0.9f;

    private readonly Figure m_Spine = PrizeFigures.Dish();
    private readonly UINode itemContent;
    private readonly UINode alreadyExchange;
    private readonly TextButton exchangeBtn;
    private Action<WeeklyRoutineSpecialItem>? exchangeCallback;
    private int m_currencyType;

    public WeeklyRoutineSpecialItem()
        : base("SpecialItem") =>
        this.With(
            Ui.Glow(220, Theme.Lamp.Lighten(0.3f)).AtAnchor(0.5f, 1, 0, 10),
            new FigureView(m_Spine, 200, 150) { FigureHeight = 178 }.AtAnchor(0.5f, 1, 0, -66),
            Ui.Row().As(out itemContent).Sized(220, 92).AtAnchor(0.5f, 1),
            Ui.Text(Texts.Get("Common/Yours"), Role.Soft, 0.5f).As(out alreadyExchange).Sized(200, 34).AtAnchor(0.5f, 0, 0, 12),
            Ui.Button("", Theme.Buy, OnExchangeItem).Named("BtnExchange").As(out exchangeBtn).Sized(164, 58).AtAnchor(0.5f, 0)
        );

    /// <summary>
    /// Null until the first Refresh. OnOpen without info only hides the item and keeps the old
    /// value, so read this only for an item that is shown.
    /// </summary>
    public ACTIVITY_WEEK_NORMAL_GREAT? RewardInfo { get; private set; }

    public void OnOpen(int currencyType, ACTIVITY_WEEK_NORMAL_GREAT? info, Action<WeeklyRoutineSpecialItem> callback)
    {
        m_currencyType = currencyType;
        exchangeCallback = callback;
        ActiveSelf = info != null;
        if (info != null)
        {
            // The figure is set here and not in Refresh, because a refresh follows right after a
            // purchase and would cut off the animation that PlayExchangeAnima has just started.
            m_Spine.SetAnimation(info.IsBuy ? PrizeFigures.Empty : PrizeFigures.Idle, loops: true, 0);
            Refresh(info);
        }
    }

    public void Refresh(ACTIVITY_WEEK_NORMAL_GREAT info)
    {
        RewardInfo = info;
        itemContent.DestroyChildren();
        ((LinearBox)itemContent).MainAlign = Align.Center;
        itemContent.With([
            .. RewardInfoManager
                .ParseRewardString(info.ConfigId)
                .Select(gain => UIExtension.Gift(gain, 92, info.IsBuy ? RewardState.Claimed : RewardState.Open, showsOne: false)),
        ]);
        alreadyExchange.ActiveSelf = info.IsBuy;
        exchangeBtn.ActiveSelf = !info.IsBuy;
        exchangeBtn.ShowPrice(m_currencyType, info.NeedQuantity);
    }

    public void PlayExchangeAnima()
    {
        // Plays once; the looping Empty queued behind it is the state that OnOpen picks for a
        // bought offer.
        m_Spine.SetAnimation(PrizeFigures.Click, loops: false, 0);
        m_Spine.AddAnimation(PrizeFigures.Empty, loops: true);
    }

    /// <summary>
    /// An exact amount is enough: 50 in hand for a price of 50 isn't short.
    /// </summary>
    private bool IsShort => UserDataManager.Instance.GetCurrencyOrProps(m_currencyType) < RewardInfo!.NeedQuantity;

    private void OnExchangeItem()
    {
        if (IsShort)
        {
            GameEntry.UI.OpenItemAccessForm(m_currencyType);
        }
        else
        {
            exchangeCallback?.Invoke(this);
        }
    }
}
