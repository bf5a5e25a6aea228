/*
 * Shows the mall as a scene with a keeper and a banner above a sheet of goods. ShopManager holds
 * the chosen type and label; Choose changes them and Show draws them, on opening, on each choice
 * and on ShopUpdateEventArgs. A label either fills the goods list or opens a sub view inside
 * m_ViewContainer, never both. Show redraws tabs and goods each time, but calls ShowLabel for the
 * banner, keeper, currencies and sub view only when the label has changed, which it tells from
 * m_Shown.
 */
namespace Vantry.Game;

/// <summary>The mall: tabs for its types, and below each the labels with goods or with a page of their own.</summary>
public sealed class ShopForm : UGuiForm
{
    private const float c_Height = 806;
    private const float c_TabsWidth = 684;

    private static readonly SKColor s_QuayColor = Colors.Rgb(0xDCA571);
    private static readonly string[] s_Keepers = [Species.Sootsel, Species.Skeinlet, Species.Honeybop, Species.Acornby];

    private ScenePage m_Page = null!;
    private UINode m_Keeper = null!;
    private UINode m_Words = null!;
    private UINode m_Types = null!;
    private UINode m_LabelTabs = null!;
    private UINode m_ViewContainer = null!;
    private Image m_Banner = null!;
    private ListView m_Goods = null!;
    private List<Activity.ACTIVITY_PACK> m_Packs = [];
    /// <summary>
    /// The handle of the open sub view, needed to close it; 0 while the label has none.
    /// </summary>
    private int m_UISubViewSerialId;
    /// <summary>
    /// The ID of the label drawn last. OnOpen sets it to 0 so that the first Show treats the label
    /// as new.
    /// </summary>
    private int m_Shown;

    // The item to which the list still has to scroll; 0 for none.
    private int m_Sought;

    private static ShopManager Mall => ShopManager.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        m_Page = new ScenePage(
            Texts.Get("Function/Shop"),
            Backdrops
                .Picture("PackageShopBig/ffsc_bg_1", s_QuayColor, Foregrounds.Boards(118, 0.3f, isBetween: true))
                .Stretched(0, c_Height - 70),
            c_Height
        )
        {
            Close = Close,
        };
        m_Page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(130, 110, 420),
            new Image().As(out m_Banner).Sized(300, 270).StandingAt(322, 462),
            new UINode("Keeper", 236, 236).As(out m_Keeper).StandingAt(112, 462),
            new UINode("Words").As(out m_Words).FromTopLeft(466, 166, 272, 134)
        );
        m_Types = m_Page.Overlay.Add(new UINode("Types").Sized(c_TabsWidth, 88).AtAnchor(0, 0, 34, c_Height - 6));
        m_Page.Sheet.With(
            new UINode("Labels").As(out m_LabelTabs).FromTopLeft(37, 38, 676, 64),
            new UINode("View").As(out m_ViewContainer).Stretched(0, 0, 0, 108),
            new ListView(static () => new Shop(), (cell, i) => ((Shop)cell).OnInit(m_Packs[i]))
            {
                Columns = 3,
                CellSize = new Vector2(ShopBaseItem.c_Width, ShopBaseItem.c_Height),
                Gap = 8,
                ContentPadding = new Padding(8, 10, 8, 30),
            }
                .As(out m_Goods)
                .Stretched(32, 0, 24, 108)
        );
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Mall.SelectTab(UICurrentListJump.FirstOrDefault(), 0);
        m_Sought = ChannelListManager.Instance.SoughtItem;
        // A jump that names a type wins over the sought item; only without one is the tab chosen
        // by what it sells.
        if (UICurrentListJump.Count == 0 && m_Sought > 0)
        {
            Mall.SelectTabSelling(m_Sought);
        }

        // Must come before Show. OnClose has closed the sub view, so reopening at the same label
        // would otherwise skip ShowLabel and leave the page empty.
        m_Shown = 0;
        Show();
        Follow<ShopUpdateEventArgs>(Show);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        GameEntry.UISubView.TryCloseUISubView(m_UISubViewSerialId, isShutdown);
        m_Goods.SetCount(0);
        base.OnClose(isShutdown, userData);
    }

    // The chosen type or label may no longer exist.
    private void Show()
    {
        var types = Mall.Types;
        if (types.Count == 0)
        {
            // The server's description hasn't arrived yet.
            return;
        }

        // An unknown ID falls back to the first entry, so Choose can pass label 0 for a newly
        // chosen type. Each type needs at least one label.
        var type = types.FirstOrDefault(static type => type.ID == Mall.CurrentTog) ?? types[0];
        var labels = Mall.LabelsOf(type.ID);
        var label = labels.Find(static label => label.ID == Mall.CurrentTab) ?? labels[0];
        // Writes the resolved choice back, because GetTabData below takes no arguments and relies
        // on the mall's own selection.
        Mall.SelectTab(type.ID, label.ID);
        Fill(
            m_Types,
            Ui.SheetTabs(
                types.TakeWhile(each => each != type).Count(),
                i => Choose(types[i].ID, 0),
                [.. types.Select(static type => ("Shop/" + type.Icon, Texts.Get(type.Name)))]
            ),
            c_TabsWidth / types.Count - 6,
            [.. types.Select(static type => $"{type.ID}")]
        );
        m_LabelTabs.DestroyChildren();
        // A single label needs no tabs, so the content moves up from 108 to 34.
        if (labels.Count > 1)
        {
            // The current tab is switched on silently, since a reported change would call Choose
            // and so start Show again from within itself.
            var tabs = m_LabelTabs.Add(
                Ui.Tabs(i => Choose(type.ID, labels[i].ID), [.. labels.Select(static label => Texts.Get(label.Name))]).Stretched()
            );
            ((Toggle)tabs.Children[labels.IndexOf(label)]).SetSilently(true);
            Mark(tabs, [.. labels.Select(static label => $"{label.Mall}.{label.ID}")]);
        }

        bool isSame = m_Shown == label.ID;
        m_Shown = label.ID;
        bool isPage = label.UISubViewId != 0;
        float above = labels.Count > 1 ? 108 : 34;
        m_ViewContainer.Stretched(0, 0, 0, above);
        m_Goods.Stretched(32, 0, 24, above);
        m_Goods.ActiveSelf = !isPage;
        m_ViewContainer.ActiveSelf = isPage;
        // On an update of the same label, the previous list is handed over so that packs, matched
        // by product ID, keep their places. After a change of label there is no order to keep.
        m_Packs = isPage ? [] : Mall.GetTabData().KeepPlaces(isSame ? m_Packs : [], static pack => pack.Product.ProductId);
        m_Goods.SetCount(m_Packs.Count, isSame);
        // Comes after SetCount, because the list can only scroll to rows that it has.
        ShowSought();
        if (!isSame)
        {
            ShowLabel(type, label);
        }
    }

    // Only once. Afterwards the list stays where the player leaves it.
    private void ShowSought()
    {
        // m_Sought is cleared only once a pack with the item turns up, so the search survives
        // updates that don't contain it yet. On a label with its own page m_Packs is empty.
        if (m_Sought > 0 && Mall.FindPackWith(m_Sought, m_Packs) is >= 0 and var pack)
        {
            m_Sought = 0;
            m_Goods.ShowRow(pack);
        }
    }

    private void ShowLabel(DRMallType type, DRMallLabel label)
    {
        m_Banner.Sprite = Sprites.Get("Banner/" + label.BannerTitle);
        m_Words.DestroyChildren();
        m_Words.Add(Ui.SpeechBubble(Texts.Get("Mall/Banner/" + label.BannerTitle), 272, 134));
        m_Keeper.DestroyChildren();
        // The type's priority picks the keeper and wraps around the four species: priority 5 gives
        // index 1, Skeinlet. It must not be negative.
        m_Keeper.Add(new ElfView(s_Keepers[type.Priority % s_Keepers.Length], ElfBody.Cute, 236).AtAnchor(0.5f, 0));
        ClearCurrencyDisplay();
        SetCurrencyDisplay(
            type.CurrencyDisplay,
            DRUIForm.AnchorMin ?? default,
            DRUIForm.AnchorMax ?? default,
            DRUIForm.OffsetCoordinate ?? default
        );
        // The old sub view is closed before its ID is overwritten; afterwards nothing here could
        // close it.
        GameEntry.UISubView.TryCloseUISubView(m_UISubViewSerialId);
        m_UISubViewSerialId =
            label.UISubViewId == 0
                ? 0
                : GameEntry.UISubView.OpenUISubView(label.UISubViewId, new ShopFormUISubViewParam(m_ViewContainer, label.LabelPara));
    }

    private void Choose(int type, int label)
    {
        Mall.SelectTab(type, label);
        Show();
    }

    // The tabs share the width, so that all of them are visible.
    private static void Fill(UINode parent, LinearBox tabs, float width, string[] paths)
    {
        parent.DestroyChildren();
        parent.Add(tabs.Stretched());
        tabs.Gap = 6;
        // Six types give 684 / 6 - 6 = 108 per tab, and with the gaps of 6 they fill the width.
        // Four would give 165, which is capped at 150.
        foreach (var tab in tabs.Children.OfType<UINode>())
        {
            tab.Sized(Math.Min(150, width), 88);
        }

        Mark(tabs, paths);
    }

    // The red dots of tabs, by their paths below that of the mall.
    private static void Mark(UINode tabs, string[] paths)
    {
        // Paths and tabs are matched by index, so both must be built from the same list in the
        // same order. A type's path is its ID; a label's adds its own, as in "2.5".
        for (int i = 0; i < paths.Length; i++)
        {
            ((UINode)tabs.Children[i]).WithRedDot(2, 2, Mall.RedDot, paths[i]);
        }
    }
}
