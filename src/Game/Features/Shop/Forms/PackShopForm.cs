/*
 * Shows a window with a three-column grid of packs and, if the offer ends, the time left. The
 * caller passes a PackShopFormParam with the goods, the title, the end time and what each card
 * needs to sell. OnOpen stores it and sets the count, which makes the list fill its cards from
 * m_Goods. Purchases update m_Goods, and each timer tick runs ShowTime, which closes the form when
 * the time is over.
 */
namespace Vantry.Game;

/// <summary>A shop of packs that a feature fills.</summary>
public sealed class PackShopForm : UGuiForm
{
    private Window m_Window = null!;
    private Text m_TxtTime = null!;
    private ListView m_Adapter = null!;
    private PackShopFormParam? m_Param;
    /// <summary>
    /// A separate array, so replacing entries after a purchase leaves the caller's collection as it
    /// was.
    /// </summary>
    private SeverShopData[] m_Goods = [];

    /// <summary>
    /// The cell callback reads m_Param and m_Goods when a card is filled, not when the form is
    /// built. Both must therefore be set before OnOpen sets the count.
    /// </summary>
    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    "",
                    740,
                    900,
                    Ui.Column(
                        Ui.Text("", Role.Soft, 0.5f).As(out m_TxtTime).Sized(0, 30),
                        new ListView(
                            static () => new ShopBaseItem(),
                            (cell, i) =>
                                ((ShopBaseItem)cell).OnInit(
                                    m_Param!.AdKey,
                                    m_Goods[i],
                                    m_Param.StartNode,
                                    m_Param.RedDotPath,
                                    m_Param.OnBuyPack
                                )
                        )
                        {
                            Columns = 3,
                            CellSize = new Vector2(ShopBaseItem.c_Width, ShopBaseItem.c_Height),
                            Gap = 8,
                            ContentPadding = new Padding(0, 8, 0, 8),
                        }
                            .As(out m_Adapter)
                            .Flexible()
                    ),
                    Close
                )
                .As(out m_Window)
                .FitHeight(300, 1040)
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (PackShopFormParam)userData!;
        m_Goods = [.. m_Param.ShopDatas];
        m_Window.Title = m_Param.Title;
        m_TxtTime.ActiveSelf = m_Param.EndTime > 0;
        m_Adapter.SetCount(m_Goods.Length);
        // Visible cards handle the event themselves. The others are filled from this list when they scroll into view.
        WhileOpen.Subscribe<RefreshShopItemEventArgs>(e =>
            m_Goods = [.. m_Goods.Select(goods => goods.Id == e.ProductId ? goods with { BuyCount = e.BuyCount } : goods)]
        );
        ShowTime();
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => ShowTime());
    }

    /// <summary>
    /// An end time of 0 or less means that the offer has no end: the label stays empty and the form
    /// isn't closed from here.
    /// </summary>
    private void ShowTime()
    {
        int end = m_Param!.EndTime;
        m_TxtTime.Value = end > 0 ? Texts.Get("Common/RemainTime") + TimeUtility.FormatNowLeftTime_DayCh(end) : "";
        if (end > 0 && !TimeUtility.JudgeTime(end))
        {
            Close();
        }
    }
}
