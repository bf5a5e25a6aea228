/*
 * Runs the page on which players choose a pool and draw from it. Build lays out an empty frame,
 * and ShowPool fills it for the current pool, whose ID is kept in DrawCardManager. m_ShownPool and
 * m_ShownPools record what is on the screen, so that Refresh can tell whether to rebuild the tabs,
 * the pool or just the counters. InstanceTog builds the tabs, and the chosen tab builds its pages.
 * Whatever lasts as long as one pool hangs on m_WhileShown, and whatever lasts as long as the form
 * on WhileOpen.
 */
namespace Vantry.Game;

/// <summary>The prize pools, each with its own background: the main prize, how many draws guarantee it, and the buttons to draw.</summary>
public sealed partial class DrawCardMainForm : UGuiForm
{
    private const float c_Height = 506;
    private const float c_HeroWidth = 300;
    private const float c_HeroFoot = 690;
    private const float c_BubblesY = 372;
    private const float c_BubbleSize = 150;
    private const float c_FloatHeight = 14;
    private const float c_FloatTime = 2;
    private const float c_PageGap = 150;

    // Everything that belongs to the pool that is shown.
    private readonly Scope m_WhileShown = new(nameof(DrawCardMainForm));
    private ScenePage m_Page = null!;
    private UINode m_Behind = null!;
    private UINode m_Content = null!;
    private UINode m_Tabs = null!;
    private UINode m_Pages = null!;
    /// <summary>
    /// The IDs of the pools of all tabs, in the order in which InstanceTog last read them. Refresh
    /// compares the order too, so a mere change of order rebuilds the tabs.
    /// </summary>
    private int[] m_ShownPools = [];
    private int m_ShownPool;

    private static DrawCardManager Draws => DrawCardManager.Instance;
    /// <summary>
    /// Looked up at each use, and null if the current ID belongs to no pool.
    /// </summary>
    private static DRPrizePool? Pool => DrawCardManager.GetPool(Draws.CurrentPoolId);
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", new UINode("Behind").As(out m_Behind).Stretched(), c_Height) { Close = Close };
        m_Page.Scene.With(new Rays(Theme.Lamp).FromTopLeft(75, 150, 600), new UINode("Content").As(out m_Content).Stretched());
        m_Page.Overlay.Add(new UINode("GroupTrans", 1, 1).As(out m_Tabs).AtAnchor(0, 0, 48, c_Height - 6));
        // Needs m_Page, since the buttons go into its overlay.
        BuildSides();
        m_Page.SetContent(
            Ui.Column(new UINode("PageView").As(out m_Pages).Sized(0, PageItem.c_Height), BuildCounters(), BuildTask(), BuildChoices())
        );
        // Nobody spends a free draw by chance either.
        m_Page.SetButtons(
            Ui.Button("", Theme.Buy, static () => Draws.Drawcard(DrawRules.LargeDrawCount)).Costly().As(out btnTenDraw),
            Ui.Button("", Theme.Go, static () => Draws.Drawcard(1)).Costly().As(out btnSingleDraw).Sized(290, 76)
        );
        // Covers the whole page while it is visible, so that a click anywhere, or Escape, leads to
        // the results.
        m_Page.Add(new Button("Show").OnClicked(OpenDrawCardReward).OnEscape().As(out m_Show).Stretched().Hidden());
        return m_Page;
    }

    /// <summary>
    /// Without an int in userData the current pool becomes 0. The subscriptions are made before
    /// InstanceTog, which selects a page, so that a SelectPrizePoolEventArgs that follows from it
    /// is heard.
    /// </summary>
    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // A way may lead to one of the pools.
        Draws.CurrentPoolId = userData as int? ?? 0;
        m_WhileShown.Restart();
        WhileOpen.Subscribe<SelectPrizePoolEventArgs>(_ => ShowPool());
        WhileOpen.Subscribe<DrawCardUpdateLuckEventArgs>(e => OnUpdateLuck(e.pool));
        WhileOpen.Subscribe<DrawCardPoolTaskEventArgs>(_ => RefreshPoolTaskProgress());
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => ShowTimes());
        Follow<PrizePoolsUpdateEventArgs>(Refresh);
        ShowPool();
        InstanceTog();
    }

    /// <summary>
    /// Removes what was filled in after opening and leaves the frame from Build in place for the
    /// next time.
    /// </summary>
    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_WhileShown.End();
        m_Tabs.DestroyChildren();
        m_Pages.DestroyChildren();
        Clear();
        base.OnClose(isShutdown, userData);
        if (!isShutdown)
        {
            // If the form closes during the animation, the result still opens.
            OpenDrawCardReward();
        }
    }

    /// <summary>
    /// Does as little as it can. If pools 3 and 5 were shown and pool 8 joins them while 3 stays
    /// current, the tabs are rebuilt but the pool itself isn't, and only its counters are drawn
    /// again.
    /// </summary>
    private void Refresh()
    {
        if (
            m_ShownPool == Draws.CurrentPoolId
            && m_ShownPools.SequenceEqual(Draws.TogPoolInfo.Values.SelectMany(static pools => pools).Select(static pool => pool.ID))
        )
        {
            ShowCounters();
            return;
        }

        InstanceTog();
        // Compared anew, since InstanceTog selects a page and the current or the shown pool may
        // have changed by now. If ShowPool has already run for it, it isn't repeated.
        if (m_ShownPool != Draws.CurrentPoolId)
        {
            ShowPool();
        }
        else
        {
            ShowCounters();
        }
    }

    private void InstanceTog()
    {
        m_ShownPools = [.. Draws.TogPoolInfo.Values.SelectMany(static pools => pools).Select(static pool => pool.ID)];
        int[] tabs = [.. Draws.TogPoolInfo.Keys];
        // IndexOf gives -1 when there is no current pool or its tab is gone, and Max turns that
        // into the first tab. With tabs 1, 2 and 4, a pool of tab 4 gives 2.
        int chosen = Math.Max(0, Array.IndexOf(tabs, Pool?.Tab ?? 0));
        m_Tabs.DestroyChildren();
        if (tabs.Length > 1)
        {
            var all = m_Tabs.Add(
                Ui.SheetTabs(
                        chosen,
                        i => OnValueChange_ChangePool(tabs[i]),
                        [
                            .. tabs.Select(static id => Tables.DTPrizeTab[id])
                                .Select(static row => ("DrawCards/DrawCardMain/" + row.Icon, Texts.Get(row.KeyName))),
                        ]
                    )
                    .AtAnchor(0, 0)
            );
            // Relies on the children of the strip standing in the order of tabs. The path is the
            // tab alone, such as "2", which is also how the paths of its pools begin.
            for (int i = 0; i < tabs.Length; i++)
            {
                ((UINode)all.Children[i]).Add(new DrawCardDot($"{tabs[i]}").AtAnchor(1, 1));
            }
        }

        // Fills the pages here, because a single tab has no strip that could do it.
        if (tabs.Length > 0)
        {
            OnValueChange_ChangePool(tabs[chosen]);
        }
    }

    // Two pools stand side by side; more of them are shown in a carousel.
    private void OnValueChange_ChangePool(int tab)
    {
        // The tab must be a key of TogPoolInfo, or the lookup throws.
        var pools = Draws.TogPoolInfo[tab];
        m_Pages.DestroyChildren();
        // The carousel gets the pools rotated so that the current one comes first: with pools 4, 7
        // and 9 and 7 as the current one, Skip(1) gives 7 and 9, and Take(1) adds 4. Chosen is
        // evaluated whenever the function runs, not just now.
        if (pools.Count > 2)
        {
            // The pages are created again after the animation of a draw, and then begin with the pool that it came from.
            m_Pages.Add(
                new RotationPageView(() => pools.Skip(Chosen()).Concat(pools.Take(Chosen())).Select(static pool => new PageItem(pool)))
                {
                    ItemSize = new Vector2(PageItem.c_Width, PageItem.c_Height),
                    OffSetX = c_PageGap,
                }
                    .Named("PageScroll")
                    .AtAnchor(0.5f, 0.5f)
            );
            return;
        }

        PageItem[] pages = [.. pools.Select(static pool => new PageItem(pool) { IsDrag = false })];
        var row = m_Pages.Add(
            Ui.Row([
                    .. pages.Select(
                        (page, i) =>
                            new Button($"{i}")
                                .OnClicked(() => OnSelectPage(i))
                                .Sized(PageItem.c_Width, PageItem.c_Height)
                                .With(page.Stretched())
                    ),
                ])
                .Stretched()
        );
        row.MainAlign = Align.Center;
        OnSelectPage(Chosen());

        // The current pool may belong to another tab. FindIndex then gives -1, and the first pool
        // of this tab is chosen.
        int Chosen() => Math.Max(0, pools.FindIndex(static pool => pool.ID == Draws.CurrentPoolId));

        // Each page is told its state, not just the clicked one, so that the page selected before
        // lets go.
        void OnSelectPage(int index)
        {
            for (int i = 0; i < pages.Length; i++)
            {
                pages[i].SetSelectPool(i == index);
            }
        }
    }

    private void Clear()
    {
        m_Content.DestroyChildren();
        m_Behind.DestroyChildren();
    }

    private void ShowPool()
    {
        // Without a pool, the page and m_ShownPool stay as they are.
        if (Pool is not { } pool)
        {
            return;
        }

        m_ShownPool = pool.ID;
        // Ends the scope before Clear destroys the nodes, because the effect of the last pool
        // belongs to the scope but hangs under m_Behind.
        m_WhileShown.Restart();
        Clear();
        m_Page.Sign.SetTitle(pool.Name);
        m_Behind.Add(Backdrops.Picture("DrawCards/Place/" + pool.PoolsIcon).Stretched());
        // Comes after the picture, so that the effect lies in front of it under the same parent.
        PlayPoolEffect(pool.BackGround, m_Behind);
        OninitPoolsItem(pool);
        OnInitBubble(pool);
        SetCurrencyDisplay(pool.CurrencyDisplay, pool.AnchorMin ?? default, pool.AnchorMax ?? default, pool.OffsetCoordinate ?? default);
        ShowSides(pool);
        ShowCounters();
        RefreshPoolTaskProgress();
        // RefreshPoolTaskProgress has already drawn the data at hand. It runs again with each
        // DrawCardPoolTaskEventArgs.
        Draws.C_PRIZE_POOL_TASK_DATA(pool.ID);
    }

    private void PlayPoolEffect(string effect, UINode parent) =>
        m_WhileShown.OpenUIEffect("Effect/Gacha/" + effect, new UIEffectItemParam { parent = parent });

    private void OninitPoolsItem(DRPrizePool pool)
    {
        // PoolsItem is a text, and only a whole number names a main prize. With anything else the
        // prize, its name and the description are all left out.
        if (!int.TryParse(pool.PoolsItem, CultureInfo.InvariantCulture, out int id))
        {
            return;
        }

        int quality = (int)Tables.GetItemQuality(id);
        bool isElf = Tables.GetConfigIdType(id) == ConfigIdType.ElfId;
        var hero = new UIEntityAnchoring().Sized(isElf ? 420 : 230, isElf ? 400 : 230);
        var name = Ui.Row(
            Ui.QualityBadge(quality, 40),
            Ui.OutlinedText(GameResourceMgr.GetResourceName(id), 32, Theme.Quality[quality].Darken(0.6f))
        );
        name.MainAlign = Align.Center;
        m_Content.With(
            Ui.Hero(hero, quality, c_HeroWidth).StandingAt(375, c_HeroFoot),
            name.FromTopLeft(125, 156, 500, 50),
            Ui.OutlinedText(pool.Desc, 20, Theme.Ink).FromTopLeft(125, 206, 500, 32)
        );
        // Called last, when the node has its size and its place in the tree.
        hero.Show(id);
    }

    /// <summary>
    /// Zip stops at the shorter list, so three previews with two locations give two bubbles. A text
    /// of "230104,0.8" means item 230104 at a size of 150 * 0.8 = 120, with the thing in it at 120
    /// * 0.72 = 86.4. A location of (-100, 50) puts the centre at 375 - 100 = 275 and 372 - 50 =
    /// 322, so a positive Y moves it up.
    /// </summary>
    private void OnInitBubble(DRPrizePool pool)
    {
        foreach (var (text, place) in pool.PreviewBubble.Zip(pool.BubbleLocation))
        {
            // Both parts must be there and be numbers, or this throws. The invariant culture keeps
            // "0.8" readable on devices that write decimals with a comma.
            string[] parts = text.Split(',');
            int id = int.Parse(parts[0], CultureInfo.InvariantCulture);
            float scale = float.Parse(parts[1], CultureInfo.InvariantCulture);
            float size = c_BubbleSize * scale;
            var thing = new UIEntityAnchoring().Sized(size * 0.72f).AtAnchor(0.5f, 0.5f);
            m_Content.Add(
                new Button("Bubble")
                    .OnClicked(() => GameEntry.UI.OpenItemAccessForm(id))
                    .With(new Image(Sprites.Get("Common/" + pool.BubbleType)).Stretched(), thing)
                    .Sized(size, size)
                    .CenteredAt(375 + place.X, c_BubblesY - place.Y)
                    .Bobbing(c_FloatHeight, c_FloatTime)
            );
            thing.Show(id);
        }
    }
}
