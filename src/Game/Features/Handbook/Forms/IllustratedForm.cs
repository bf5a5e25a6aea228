/*
 * Builds the handbook window and fills its one scroll list with item shelves, a grid of elf chains
 * or the page of a single chain. OnOpen picks the starting view from the entity it was given.
 * After that, handlers change the fields for tab, chain, open shelf and quality, and call Refresh,
 * which empties the list and rebuilds it from them. A chain of 0 means that a list is showing, and
 * any other value is the chain whose page is open. The back button leaves a page first and closes
 * the form only from a list.
 */
namespace Vantry.Game;

/// <summary>The handbook: lists of items and elves, and the reward for each new find.</summary>
public sealed partial class IllustratedForm : UGuiForm
{
    private const float c_OpeningSeconds = 1.2f;
    private const int c_MaxCounted = 99;

    /// <summary>
    /// The shelves appear in this order. ShowShelves leaves out a type that has no chains.
    /// </summary>
    private static readonly (HandbookType Type, string Picture, SKColor Color)[] s_Shelves =
    [
        (HandbookType.Miracle, "Item/210405", Theme.Quality[2]),
        (HandbookType.Building, "Thing/Cottage", Theme.Stop),
        (HandbookType.Resources, "Item/200201", Theme.Go),
        (HandbookType.Others, "Item/330301", Theme.Calm),
    ];

    private readonly UIEntityAnchoring m_Hero = new();
    private CloseButton m_Close = null!;
    private Badge m_Level = null!;
    private Bar m_Progress = null!;
    private Button m_Chest = null!;
    private TextButton m_BtnJump = null!;
    private ScrollView m_List = null!;
    private LinearBox m_Tabs = null!;
    private LinearBox m_Qualities = null!;
    private UINode m_Bonus = null!;
    private UINode m_About = null!;
    private UINode m_Opening = null!;

    // The red dots of the two tabs.
    private RedDot[] m_Due = [];
    /// <summary>
    /// Holds a single type, so at most one shelf is unfolded; None folds them all.
    /// </summary>
    private HandbookType m_Open;
    /// <summary>
    /// 0 for things and 1 for elves. It is also the index into m_Tabs.Children and m_Due.
    /// </summary>
    private int m_Tab;
    /// <summary>
    /// The index of the chosen quality tab, where 0 means all. The tabs run from the highest
    /// quality down, so ListedChains compares with 5 - m_Quality: tab 1, SS, stands for the value
    /// 4, and tab 5, C, for 0.
    /// </summary>
    private int m_Quality;
    private int m_Chain;
    private int m_Selected;

    // The position to which the list returns after a page.
    private float m_Place;

    private static IllustratedManager Book => IllustratedManager.Instance;

    /// <summary>
    /// Takes the same path as the close button, so from a page it leads back to the list.
    /// </summary>
    public override void UIMaskClose() => OnClickCloseOrBackBtn();

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/Illustrated"), Scenery.Study, 832) { Close = OnClickCloseOrBackBtn };
        m_Close = page.CloseButton;
        page.Scene.With(Ui.Glow(460).CenteredAt(375, 290), Ui.Hero(m_Hero.Sized(190, 190), 4, 330).StandingAt(375, 453));
        page.Overlay.Add(Ui.Column().As(out m_Bonus).FromTopLeft(28, 258, 150, 110));
        page.Overlay.Add(
            Ui.Button("", Theme.Buy, OnClickJumpToUnlockBtn, "Common/cctb_3").As(out m_BtnJump).FromTopLeft(508, 392, 224, 72)
        );
        page.Overlay.Add(new UINode("About").As(out m_About).Stretched());
        m_Tabs = page.AddTabs(
            0,
            ShowTab,
            ("MainUI/Function/Illustrated", Texts.Get("UI/Backpack/Things")),
            ("MainUI/Function/ElfList", Texts.Get("Function/ElfList"))
        );
        // The dots are made in the order of the tabs, which RefreshHeader relies on when it
        // addresses them by index.
        m_Due = [.. m_Tabs.Children.OfType<UINode>().Select(static tab => tab.Add(new RedDot().AtAnchor(1, 1, -2, -10)))];
        page.Sheet.With(
            new Badge("0", Theme.Title).As(out m_Level).FromTopLeft(41, 56, 58, 48),
            new Bar(Theme.Buy).As(out m_Progress).FromTopLeft(109, 62, 470, 36),
            new Button("BtnLevelReward").OnClicked(OnClickHandbookLevelRewardInfoUIBtn).As(out m_Chest).FromTopLeft(597, 32, 104, 86)
        );
        m_Qualities = page.Sheet.Add(
            Ui.Tabs(
                    quality =>
                    {
                        m_Quality = quality;
                        Refresh();
                    },
                    Texts.Get("UI/Illustrated/All"),
                    "SS",
                    "S",
                    "A",
                    "B",
                    "C"
                )
                .Named("Qualities")
                .FromTopLeft(41, 126, 668, 56)
        );
        page.Sheet.Add(Ui.Scroll().As(out m_List).FromTopLeft(36, 134, 680, 676));
        // Added to the page last and stretched over all of it, so that it can take the presses
        // while a claimed reward opens.
        page.Add(
            new UINode("Opening") { IsPressTarget = true }
                .As(out m_Opening)
                .Stretched()
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The cover must be off at the start, or it would take the presses meant for the page.
        m_Opening.ActiveSelf = false;
        ShowAllQualities();
        WhileOpen.Subscribe<UserAttrUpdateEventArgs>(_ => RefreshHeader());
        Follow<IllustratedCollectedEventArgs>(Refresh);
        WhileOpen.OnEnd(m_Hero.Clear);
        // If the handbook was opened from an item or an elf on the map, it shows that page.
        int requestedId = userData switch
        {
            ItemEntity item => item.Ctrl.Info.ItemDef.ID,
            ElfEntity elf => elf.ElfInfo.DRElf.ID,
            _ => 0,
        };
        // The tab and the unfolded shelf follow from the chain, so that the back button leads to
        // the list in which it stands.
        m_Chain = HandbookRules.ChainOf(GameEntry.ConfigTable.Tables, requestedId);
        m_Tab = IsElf(m_Chain) ? 1 : 0;
        m_Open = TypeOf(m_Chain);
        // Without a requested page, the hero shows the best kind of the first chain outside the
        // elves that has a find. If there is none, the result is 0 and the hero stays empty.
        ShowKind(
            m_Chain != 0
                ? requestedId
                : HandbookPages.Types.SelectMany(HandbookPages.Chains).Select(HandbookPages.BestOf).FirstOrDefault(static kind => kind != 0)
        );
        ((Toggle)m_Tabs.Children[m_Tab]).SetSilently(true);
        Refresh();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_List.Content.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private static bool IsElf(int chain) =>
        ConfigDataManager.Instance.HandbookChainDicts.GetValueOrDefault(HandbookType.Elf, []).Contains(chain);

    private void ShowTab(int tab)
    {
        m_Tab = tab;
        m_Chain = 0;
        ShowAllQualities();
        Refresh();
    }

    /// <summary>
    /// Resets the filter, the remembered scroll position and the marked tab, but doesn't rebuild
    /// the list. Callers must refresh afterwards.
    /// </summary>
    private void ShowAllQualities()
    {
        m_Quality = 0;
        m_Place = 0;
        ((Toggle)m_Qualities.Children[0]).SetSilently(true);
    }

    private void Refresh()
    {
        RefreshHeader();
        m_Close.LeadsBack = m_Chain != 0;
        m_List.Content.DestroyChildren();
        m_Qualities.ActiveSelf = m_Tab == 1 && m_Chain == 0;
        // The quality tabs need room above the list of elves. The list then starts 58 lower and is
        // 58 shorter, so its lower edge stays at 810: 192 + 618 or 134 + 676.
        m_List.FromTopLeft(36, m_Qualities.ActiveSelf ? 192 : 134, 680, m_Qualities.ActiveSelf ? 618 : 676);
        if (m_Chain != 0)
        {
            ShowChain();
        }
        else if (m_Tab == 1)
        {
            m_List.Content.Add(Grid(ListedChains(HandbookType.Elf)));
        }
        else
        {
            ShowShelves();
        }

        // A rebuilt list starts at the top. Code that wants another position must set it after
        // Refresh.
        m_List.Offset = 0;
    }

    /// <summary>
    /// A chain without a config row counts as None, which unfolds no shelf.
    /// </summary>
    private static HandbookType TypeOf(int chain) =>
        GameEntry.ConfigTable.Tables.DTChainConfig.GetOrDefault(chain)?.HandbookType ?? HandbookType.None;

    private void ShowShelves()
    {
        foreach (var (type, picture, color) in s_Shelves.Where(static shelf => HandbookPages.Chains(shelf.Type).Any()))
        {
            var head = m_List.Content.Add(
                new Button("Spine")
                    .OnClicked(() =>
                    {
                        // A tap on the open shelf folds it, and a tap on another one replaces it.
                        m_Open = m_Open == type ? HandbookType.None : type;
                        Refresh();
                    })
                    .WithoutDoubleClick()
                    .Sized(0, 62)
            );
            head.Add(new Surface("Spine", Surfaces.Button, 5) { Color = color.Lighten(0.28f) }.Stretched());
            head.With(
                Ui.Picture(picture, 56).FromTopLeft(18, 2, 56),
                Ui.Text(Texts.Get($"UI/Illustrated/Type/{type}"), Role.Heading).FromTopLeft(88, 6, 340, 48),
                Ui.Text(HandbookPages.Percent(type), Role.Body, 1).FromTopLeft(430, 8, 220, 44)
            );
            // The cells of an unfolded shelf carry their own red dots, so only a folded heading
            // may need one.
            if (type == m_Open)
            {
                m_List.Content.Add(Grid(ListedChains(type)));
            }
            else if (Book.CanRecevieRewardIds.Any(id => TypeOf(HandbookRules.ChainOf(GameEntry.ConfigTable.Tables, id)) == type))
            {
                head.Add(new RedDot().AtAnchor(1, 1, 4, 4));
            }
        }
    }

    // Elves are ordered by quality, the highest first.
    private IEnumerable<int> ListedChains(HandbookType type) =>
        type != HandbookType.Elf
            ? HandbookPages.Chains(type)
            : HandbookPages
                .Chains(type)
                .Where(chain => m_Quality == 0 || (int)HandbookPages.QualityOf(chain) == 5 - m_Quality)
                .OrderByDescending(HandbookPages.QualityOf);

    private GridBox Grid(IEnumerable<int> chains)
    {
        var grid = Ui.Grid(160, 206);
        grid.Gap = 8;
        // The hats of elves reach above their cells.
        grid.Padding = new Padding(0, 16, 0, 0);
        foreach (int chain in chains)
        {
            grid.Add(
                new IllustratedFormChainCell(
                    chain,
                    chosen =>
                    {
                        // The position has to be read first, because OpenChain refreshes the list
                        // and sets the offset to 0.
                        m_Place = m_List.Offset;
                        OpenChain(chosen);
                    }
                )
            );
        }

        return grid;
    }

    private void OnClickCloseOrBackBtn()
    {
        if (m_Chain == 0)
        {
            Book.CheckIllustratedRedTip();
            Close();
            return;
        }

        m_Chain = 0;
        Refresh();
        // Refresh has just reset the offset, so the old position is restored here. It is capped in
        // case the list is shorter now: a place of 900 with a MaxOffset of 700 gives 700.
        m_List.Offset = Math.Min(m_Place, m_List.MaxOffset);
    }
}
