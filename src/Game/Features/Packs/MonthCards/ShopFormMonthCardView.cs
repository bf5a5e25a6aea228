/*
 * Shows an item for each product in m_ParamList that has a row in DTSubscribePack, and skips the
 * others. The items are created on opening, refreshed together when a month card changes, and
 * destroyed on closing. The derived class only switches HasIcons, which is handed to each item.
 */
namespace Vantry.Game;

/// <summary>The mall's page of month cards.</summary>
public class ShopFormMonthCardView : ShopFormSubView
{
    private readonly ScrollView m_Scroll = Ui.Scroll();
    private readonly List<ShopFormMonthCardViewItem> m_Items = [];

    public ShopFormMonthCardView()
    {
        Add(m_Scroll.Stretched(24, 24, 24, 4));
        ((LinearBox)m_Scroll.Content).CrossAlign = Align.Center;
    }

    /// <summary>Whether each privilege has a picture of its own.</summary>
    private protected virtual bool HasIcons => false;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        foreach (int product in m_ParamList)
        {
            if (GameEntry.ConfigTable.Tables.DTSubscribePack.GetOrDefault(product) is { } row)
            {
                var item = m_Scroll.Content.Add(new ShopFormMonthCardViewItem(row, BuyMonthCard, HasIcons));
                m_Items.Add(item);
            }
        }

        WhileOpen.Subscribe<MonthCardUpdateEventArgs>(_ => Refresh());
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_Scroll.Content.DestroyChildren();
        // The list must be emptied along with the scroll content. Otherwise the next opening would
        // add to the old items, and Refresh would still reach destroyed ones.
        m_Items.Clear();
    }

    private static void BuyMonthCard(int product) => PaymentManager.Instance.C_PACK_CREATE_ORDER(product);

    private void Refresh() => m_Items.ForEach(static item => item.Refresh());
}

/// <summary>The page of a single card.</summary>
public sealed class ShopFormMockMonthCardView : ShopFormMonthCardView
{
    private protected override bool HasIcons => true;
}
