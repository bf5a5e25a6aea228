/*
 * Runs the form about the current elf: it shows one of four pages with a row of tabs and keeps the
 * open one up to date. OnOpen checks that the elf's row exists, ties its handlers to WhileOpen and
 * chooses the first page; a later tap goes through OnChangeToggle to Show, which destroys the old
 * page and builds the new one. m_Tab says which page is there, and handlers must check it before
 * they touch a page's nodes, since those of other pages are destroyed or not yet made.
 */
namespace Vantry.Game;

/// <summary>Everything about a kind of elf: its description, its friendship with the player, its stories and its friends.</summary>
public sealed partial class ElfDetailForm : UGuiForm
{
    /// <summary>
    /// These are also the positions of the tabs: Show uses them for AddTabs, for the names of the
    /// red dots and as indices into tabs.Children, so the order has to be the same in all of them.
    /// </summary>
    private const int c_Main = 0;
    private const int c_GoodOpinion = 1;
    private const int c_Story = 2;
    private const int c_Relationship = 3;
    private const int c_TravelSlots = 3;

    // The height is the same for all pages, so that the tabs don't move.
    private const float c_SheetHeight = 560;

    private UINode m_Page = null!;
    private UINode m_ClickMaskObj = null!;
    private int m_Tab;

    private static ElfListManager Elves => ElfListManager.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;
    /// <summary>
    /// Looked up again at each use, and null if the table has no row for the ID. OnOpen tests it
    /// before it builds a page, which is why the pages may write Row!.
    /// </summary>
    private static DRElfConfig? Row => Tables.DTElfConfig.GetOrDefault(Elves.CurrentInfoMaxElfConfigId);
    private static string Chain => $"{Elves.CurrentInfo.KeyChain}";
    private static bool IsFavorOpen => FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Favor);

    /// <summary>
    /// The mask comes second in the stack, so it lies over the page and takes the taps while it is
    /// shown.
    /// </summary>
    protected override UINode Build() =>
        Ui.Stack(new UINode("Page").As(out m_Page).Stretched(), new Button("Mask").As(out m_ClickMaskObj).Stretched().Hidden()).Stretched();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_ClickMaskObj.ActiveSelf = false;
        if (Row == null)
        {
            // The delay of 0 puts the close off to the next frame, after OnOpen has returned.
            WhileOpen.Delay(0, Close);
            return;
        }

        // This plain event has to be left explicitly, or a closed form would still be called and
        // touch destroyed nodes.
        Elves.FriendsChanged += OnFriendsChanged;
        WhileOpen.OnEnd(() => Elves.FriendsChanged -= OnFriendsChanged);
        WhileOpen.Subscribe<IsFavorUpdateEventArgs>(_ => OnFriendsChanged());
        ResetGifts();
        // Only a userData of 1 with favour unlocked opens the friendship page; null, 2 or 3 give
        // the main page.
        Show(userData is c_GoodOpinion && IsFavorOpen ? c_GoodOpinion : c_Main);
        if (IsFavorOpen)
        {
            WhileOpen.KeepUpToDate(AskForGifts);
            // The sum is 0 for gains without added, waiting or deleted items, and then the gifts
            // aren't asked for again.
            Follow<GainsAppliedEventArgs>(
                AskForGifts,
                e => m_Tab == c_GoodOpinion && e.Gains.AddItems.Count + e.Gains.WaitPlaceItems.Count + e.Gains.DeleteItemIds.Count > 0
            );
            GuideManager.Instance.CheckGuide(GuideID.ModelGuide_Favor_2, GuideID.ModelGuide_Favor_1);
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_Page.DestroyChildren();
    }

    // The switch waits for the next frame, since it removes the tab whose tap is still being handled.
    private void OnChangeToggle(int index)
    {
        OnSwitchTabSound();
        WhileOpen.Delay(
            0,
            () =>
            {
                Show(index);
                if (index == c_GoodOpinion)
                {
                    AskForGifts();
                    GuideManager.Instance.CheckGuide(GuideID.ModelGuide_Favor_Plot, GuideID.ModelGuide_Favor_2);
                }
            }
        );
    }

    private void Show(int index)
    {
        m_Tab = index;
        m_Page.DestroyChildren();
        var page = index switch
        {
            c_GoodOpinion => InitGoodOpinionData(),
            c_Story => InitStoryData(),
            c_Relationship => InitRelationship(),
            _ => InitMainData(),
        };
        var tabs = page.AddTabs(
            index,
            OnChangeToggle,
            ("MainUI/Function/ElfList", Texts.Get("UI/ElfDetail/About")),
            ("MainUI/Function/Favor", Texts.Get("Function/Favor")),
            ("MainUI/Function/MainPlot", Texts.Get("UI/ElfDetail/Stories")),
            ("MainUI/Function/Friends", Texts.Get("UI/ElfDetail/Friends"))
        );
        foreach (var (i, name) in new[] { "Main", ElfListManager.GoodOpinion, ElfListManager.Story, ElfListManager.Relationship }.Index())
        {
            var tab = (UINode)tabs.Children[i];
            tab.Name = $"m_ToggleGroups{i}";
            tab.WithRedDot(-2, i == index ? 2 : -10, Chain, ElfListManager.Form, name);
        }

        // Hidden tabs stay among the children, so the indices remain right.
        tabs.Children[c_GoodOpinion].ActiveSelf = IsFavorOpen;
        tabs.Children[c_Relationship].ActiveSelf = HasFriends;
        m_Page.Add(page);
    }

    /// <summary>
    /// The main page isn't redrawn here, and a page that isn't open is built from the current data
    /// when Show gets to it.
    /// </summary>
    private void OnFriendsChanged()
    {
        if (m_Tab == c_GoodOpinion)
        {
            UpdateFavor();
        }
        else if (m_Tab == c_Story)
        {
            m_StoryScrollRect.Rebind();
        }
        else if (m_Tab == c_Relationship)
        {
            UpdateRelationship();
        }
    }

    private ScenePage InitMainData()
    {
        var row = Row!;
        var intro = Elves.GetElfIntroItem();
        var page = new ScenePage(row.Name, Scenery.Garden, c_SheetHeight) { Close = Close };
        page.Scene.Add(new ElfView(row.FigureName, ElfBody.Cute, 480).StandingAt(375, 706));
        page.Overlay.With(
            Ui.Picture(UIExtension.GetQualitypjSpritePath((int)row.Quality), 88).CenteredAt(66, 146).Explained("Tips/Quality"),
            Ui.Stars(row.Level, row.HighestLevel, 32).FromTopLeft(26, 194, 250, 34),
            Ui.Pill(CurrencyType.Power.Picture, row.Power.ToString(CultureInfo.InvariantCulture))
                .FromTopLeft(26, 244)
                .Explained("Tips/ElfPower"),
            Ui.SpeechBubble(row.Desc, 264, 116).FromTopLeft(462, 128, 264, 116)
        );
        // The four lines start at 36, 84, 132 and 180. The last icon ends at 222, above the cards
        // at 264. Without an introduction there are no lines.
        float y = 36;
        foreach (
            var (term, text) in intro == null
                ? []
                : ((string, string)[])[("Birth", intro.Birth), ("Skill", intro.Skill), ("Like", intro.Like), ("Hate", intro.Hate)]
        )
        {
            page.Sheet.With(
                Ui.Picture("ElfDetail/" + term).FromTopLeft(40, y, 42),
                Ui.Text(Texts.Get("UI/ElfDetail/Intro/" + term, Texts.Get(text)), Role.Note).Named(term).FromTopLeft(94, y + 2, 616, 38)
            );
            y += 48;
        }

        var more = page.Sheet.Add(Ui.Row().Named("More").FromTopLeft(30, 264, 690, 236));
        more.MainAlign = Align.Center;
        more.Gap = 22;
        AddWorkAttributes(more, row);
        AddDestinations(more, intro);
        return page;
    }

    // The elf's bonuses in the buildings of Cloudrow. A tap tells where to get such elves.
    private static void AddWorkAttributes(LinearBox more, DRElfConfig row)
    {
        // The bonuses of all levels of the chain are gathered, so the same attribute can turn up
        // many times; Distinct leaves one card for each. OfType drops references that are null.
        foreach (
            var work in ConfigDataManager
                .Instance.ChainElfDefDicts[row.KeyChain]
                .SelectMany(static elf => elf.WorkAttr)
                .Select(static attr => attr.Attr_Ref)
                .OfType<DRAttributeDef>()
                .Distinct()
        )
        {
            more.Add(
                new Button("WorkAttr")
                    .OnClicked(() => GameEntry.UI.OpenItemAccessForm(row.ID))
                    .Sized(196, 224)
                    .With(
                        Ui.Card().Stretched(),
                        Ui.Picture(work.Icon).FromTopLeft(43, 26, 110),
                        CardWords(GameFunctionType.OperateMap, work.Name)
                    )
            );
        }
    }

    // Where the elf is good at it, and at what.
    private static Text CardWords(GameFunctionType where, string what) =>
        Ui.Paragraph(Texts.Get("Common/NameAndValue", Texts.Get($"Function/{where}"), what), Role.Note, 0.5f).FromTopLeft(8, 150, 180, 64);

    // The elf's favourite destinations.
    private static void AddDestinations(LinearBox more, DRElfIntro? intro)
    {
        // An ID without a row becomes null and is dropped before Take, so it doesn't use up a
        // slot: of five IDs with the second unknown, the first, third and fourth get cards.
        foreach (
            var destination in (intro?.Travel ?? [])
                .Select(Tables.DTTravelDestination.GetOrDefault)
                .OfType<DRTravelDestination>()
                .Take(c_TravelSlots)
        )
        {
            var card = more.Add(
                Ui.Card()
                    .Named("Travel")
                    .Sized(196, 224)
                    .With(
                        Ui.Picture("Travel/Destination/Icon/" + destination.Icon).FromTopLeft(23, 2, 150),
                        CardWords(GameFunctionType.Travel, Texts.Get(destination.KeyName))
                    )
                    .Explained("Tips/FavouritePlace")
            );
            if (TravelMgr.KindOf(destination.Area) == TravelEnum.SpecialTravel)
            {
                card.Add(new Badge(Texts.Get("UI/Travel/SecretPlaces"), Theme.Stop).Sized(176, 40).AtAnchor(0.5f, 1, 0, 16));
            }
        }
    }
}
