namespace Vantry.Game;

/// <summary>The prize pools, each with its own background: the main prize, how many draws guarantee it, and the buttons to draw.</summary>
public sealed partial class DrawCardMainForm : UGuiForm
{
    private const float c_Height = 506;
    private const float c_HeroWidth = 300;
    private const float c_HeroFoot = 690;
    private const float c_BubblesY = 372;
    private const float c_Bubble = 150;
    private const float c_Float = 14;
    private const float c_FloatTime = 2;
    private const float c_Apart = 150;

    // Everything that belongs to the pool that is shown.
    private readonly Scope m_WhileShown = new(nameof(DrawCardMainForm));
    private Place m_Place = null!;
    private UINode m_Behind = null!;
    private UINode m_Content = null!;
    private UINode m_Tabs = null!;
    private UINode m_Pages = null!;
    private int[] m_ShownPools = [];
    private int m_ShownPool;

    private static DrawCardManager Draws => DrawCardManager.Instance;
    private static DRPrizePool? Pool => DrawCardManager.GetPool(Draws.CurrentPoolId);
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        m_Place = new Place(" ", new UINode("Behind").As(out m_Behind).Over(), c_Height) { Close = Close };
        m_Place.Stage.With(new Rays(Theme.Lamp).Put(75, 150, 600), new UINode("Content").As(out m_Content).Over());
        m_Place.Float.Add(new UINode("GroupTrans", 1, 1).As(out m_Tabs).At(0, 0, 48, c_Height - 6));
        BuildSides();
        m_Place.Lay(Ui.Column(new UINode("PageView").As(out m_Pages).Sized(0, PageItem.c_Height), BuildCounters(), BuildTask(), BuildChoices()));
        m_Place.Act(Ui.Button("", Theme.Buy, static () => Draws.Drawcard(DrawRules.Many)).As(out btnTenDraw),
            Ui.Button("", Theme.Go, static () => Draws.Drawcard(1)).As(out btnSingleDraw).Sized(290, 76));
        m_Place.Add(new Button("Show").OnClicked(OpenDrawCardReward).OnEscape().As(out m_Show).Over().Hidden());
        return m_Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Draws.CurrentPoolId = 0;
        m_WhileShown.Restart();
        WhileOpen.Subscribe<SelectPrizePoolEventArgs>(_ => ShowPool());
        WhileOpen.Subscribe<DrawCardUpdateLuckEventArgs>(e => OnUpdateLuck(e.pool));
        WhileOpen.Subscribe<DrawCardPoolTaskEventArgs>(_ => RefreshPoolTaskProgress());
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => ShowTimes());
        Follow<PrizePoolsUpdateEventArgs>(Refresh);
        InstanceTog();
    }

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

    private void Refresh()
    {
        if (m_ShownPool == Draws.CurrentPoolId && m_ShownPools.SequenceEqual(Draws.TogPoolInfo.Values.SelectMany(static pools => pools).Select(static pool => pool.ID)))
        {
            ShowCounters();
            return;
        }

        InstanceTog();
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
        int chosen = Math.Max(0, Array.IndexOf(tabs, Pool?.Tab ?? 0));
        m_Tabs.DestroyChildren();
        if (tabs.Length > 1)
        {
            var all = m_Tabs.Add(Ui.Bookmarks(chosen, i => OnValueChange_ChangePool(tabs[i]), [.. tabs.Select(static id => Tables.DTPrizeTab[id])
                .Select(static row => ("DrawCards/DrawCardMain/" + row.Icon, Texts.Get(row.KeyName)))]).At(0, 0));
            for (int i = 0; i < tabs.Length; i++)
            {
                ((UINode)all.Children[i]).Add(new DrawCardDot($"{tabs[i]}").At(1, 1));
            }
        }

        if (tabs.Length > 0)
        {
            OnValueChange_ChangePool(tabs[chosen]);
        }
    }

    // Two pools stand side by side; more of them are shown in a carousel.
    private void OnValueChange_ChangePool(int tab)
    {
        var pools = Draws.TogPoolInfo[tab];
        m_Pages.DestroyChildren();
        if (pools.Count > 2)
        {
            // The pages are created again after the animation of a draw, and then begin with the pool that it came from.
            m_Pages.Add(new RotationPageView(() => pools.Skip(Chosen()).Concat(pools.Take(Chosen())).Select(static pool => new PageItem(pool)))
            {
                ItemSize = new Vector2(PageItem.c_Width, PageItem.c_Height), OffSetX = c_Apart
            }.Named("PageScroll").At(0.5f, 0.5f));
            return;
        }

        PageItem[] pages = [.. pools.Select(static pool => new PageItem(pool) { IsDrag = false })];
        var row = m_Pages.Add(Ui.Row([.. pages.Select((page, i) => new Button($"{i}").OnClicked(() => OnSelectPage(i)).Sized(PageItem.c_Width, PageItem.c_Height).With(page.Over()))]).Over());
        row.Main = Align.Center;
        OnSelectPage(Chosen());

        int Chosen() => Math.Max(0, pools.FindIndex(static pool => pool.ID == Draws.CurrentPoolId));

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
        if (Pool is not { } pool)
        {
            return;
        }

        m_ShownPool = pool.ID;
        m_WhileShown.Restart();
        Clear();
        m_Place.Sign.Set(pool.Name);
        m_Behind.Add(Backdrops.Picture("DrawCards/Place/" + pool.PoolsIcon).Over());
        WhileShownEffect(pool.BackGround, m_Behind);
        OninitPoolsItem(pool);
        OnInitBubble(pool);
        SetCurrencyDisplay(pool.CurrencyDisplay, pool.AnchorMin ?? default, pool.AnchorMax ?? default, pool.OffsetCoordinate ?? default);
        ShowSides(pool);
        ShowCounters();
        RefreshPoolTaskProgress();
        Draws.C_PRIZE_POOL_TASK_DATA(pool.ID);
    }

    private void WhileShownEffect(string effect, UINode parent) => m_WhileShown.OpenUIEffect("Effect/Gacha/" + effect, new UIEffectItemParam { parent = parent });

    private void OninitPoolsItem(DRPrizePool pool)
    {
        if (!int.TryParse(pool.PoolsItem, CultureInfo.InvariantCulture, out int id))
        {
            return;
        }

        int quality = (int)Tables.GetItemQuality(id);
        bool isElf = Tables.GetConfigIdType(id) == ConfigIdType.ElfId;
        var hero = new UIEntityAnchoring().Sized(isElf ? 420 : 230, isElf ? 400 : 230);
        var name = Ui.Row(Ui.Quality(quality, 40), Ui.Shout(GameResourceMgr.GetResourceName(id), 32, Theme.Quality[quality].Dark(0.6f)));
        name.Main = Align.Center;
        m_Content.With(Ui.Hero(hero, quality, c_HeroWidth).Stand(375, c_HeroFoot), name.Put(125, 156, 500, 50), Ui.Shout(pool.Desc, 20, Theme.Ink).Put(125, 206, 500, 32));
        hero.Show(id);
    }

    private void OnInitBubble(DRPrizePool pool)
    {
        foreach (var (text, place) in pool.PreviewBubble.Zip(pool.BubbleLocation))
        {
            string[] parts = text.Split(',');
            int id = int.Parse(parts[0], CultureInfo.InvariantCulture);
            float scale = float.Parse(parts[1], CultureInfo.InvariantCulture);
            float size = c_Bubble * scale;
            var thing = new UIEntityAnchoring().Sized(size * 0.72f).At(0.5f, 0.5f);
            m_Content.Add(new Button("Bubble").OnClicked(() => GameEntry.UI.OpenItemAccessForm(id)).With(new Image(Sprites.Get("Common/" + pool.BubbleType)).Over(), thing)
                .Sized(size, size).Mid(375 + place.X, c_BubblesY - place.Y).Afloat(c_Float, c_FloatTime));
            thing.Show(id);
        }
    }
}
