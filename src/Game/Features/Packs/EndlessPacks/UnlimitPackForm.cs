/*
 * Shows one open endless pack at a time as a road of up to five steps, with tabs when several
 * packs are open. Refresh sorts the open packs and chooses one, and InitPage fills the page for it
 * and remembers what is shown. Timer ticks compare those remembered values with the manager and
 * call Refresh when they differ. A tap goes through ItemBtnOnClick to the manager's
 * GetOrBuyReward, whose callback SetAnima fills the page again and slides the road forward.
 */
using Activity;

namespace Vantry.Game;

/// <summary>Endless packs: a road of steps, of which only the next can be taken.</summary>
public sealed class UnlimitPackForm : UGuiForm
{
    private const float c_Height = 450;
    private const float c_Top = 1334 - c_Height;
    /// <summary>
    /// The distance between the centres of two steps. Five centres lie at 70, 214, 358, 502 and
    /// 646, so with half a step's breadth of 59 they span 11 to 705 of the 714 pixels in the frame.
    /// </summary>
    private const float c_StepX = 144;
    private const float c_SlideTime = 0.5f;
    private const int c_VisibleSteps = 5;

    private ScenePage m_Page = null!;
    private Image secTitleImg = null!;
    private UINode m_Figure = null!;
    private UINode pageContent = null!;
    private UINode toggleContent = null!;
    private PackTime countDownTxt = null!;
    private TextButton m_BtnTake = null!;
    private int curChoosePackId;
    /// <summary>
    /// The index, from 0 on, of the first step in view. With ten steps and step 4 current it is 2,
    /// which shows steps 3 to 7; with step 10 current, 8 is clamped to 5, which shows steps 6 to
    /// 10.
    /// </summary>
    private int m_Start;
    private int m_Open;
    /// <summary>
    /// The current step when the page was filled, counted from 1. A different number in the manager
    /// means that the page is out of date.
    /// </summary>
    private int m_Step;
    /// <summary>
    /// The effect that the figure plays now. Changing to a pack with the same effect leaves the
    /// figure running.
    /// </summary>
    private string m_Effect = "";

    private static UnlimitPackMgr Packs => UnlimitPackMgr.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", Scenery.Wardrobe with { HorizonHeight = 250 }, c_Height) { Close = Close };
        m_Page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(75, c_Top - 700, 600),
            new UINode("Figure").As(out m_Figure).FromTopLeft(25, c_Top - 550, 700, 524),
            new Image().As(out secTitleImg).Sized(120).CenteredAt(375, c_Top - 500),
            new ElfView(Species.Sootsel, ElfBody.Cute, 240).StandingAt(132, c_Top - 12)
        );
        m_Page.Add(new PackTime().As(out countDownTxt).FromTopLeft(20, 104));
        m_Page.Overlay.Add(new UINode("Toggles", 1, 1).As(out toggleContent).AtAnchor(0, 0, 214, c_Height - 6));
        // Clipping hides the ends of the road and the steps that lie outside the frame during a
        // slide.
        m_Page
            .Sheet.Add(new UINode("Steps") { ClipsChildren = true }.FromTopLeft(18, 22, 714, 300))
            .Add(new UINode("Page").As(out pageContent).Stretched());
        m_Page.SetButtons(Ui.Button("", Theme.Go, ItemBtnOnClick).WithoutDoubleClick().As(out m_BtnTake));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The pack to show is optional. Without an id, or with that of a pack that isn't open,
        // Refresh takes the open pack that ends first.
        curChoosePackId = userData as int? ?? 0;
        m_Start = 0;
        // Forgetting the last effect lets InitPage build the figure anew, so that its entrance
        // plays again.
        m_Effect = "";
        // The form may have been closed while the steps were still moving.
        pageContent.AnchoredPosition = Vector2.Zero;
        Refresh();
        // The form is filled again when a pack has begun or ended, when its end has changed because the clock was set back,
        // and when the current step turns out to be taken because the answer to its request was lost.
        Follow<GameTimerTickingEventArgs>(
            Refresh,
            _ =>
                m_Open != Packs.unlimitInfoDic.Keys.Count(Packs.PackIsOpen)
                || m_Step != Packs.CurUnlimitIndex(curChoosePackId)
                || countDownTxt.End != Packs.unlimitInfoDic.GetValueOrDefault(curChoosePackId)?.EndAt
        );
    }

    private void Refresh()
    {
        // The tabs, their red dots and the callback of the tabs all use the order of this list,
        // with the pack that ends first in front.
        var open = Packs
            .unlimitInfoDic.Values.Where(static info => Packs.PackIsOpen(info.PackId))
            .OrderBy(static info => info.EndAt)
            .ToList();
        m_Open = open.Count;
        // Closing here means that callers can't count on an open form after Refresh; SetAnima
        // checks for that.
        if (m_Open == 0)
        {
            Close();
            return;
        }

        // FindIndex gives -1 when the chosen pack is no longer open, which becomes the first tab.
        int chosen = Math.Max(0, open.FindIndex(info => info.PackId == curChoosePackId));
        toggleContent.DestroyChildren();
        if (open.Count > 1)
        {
            var toggles = Ui.SheetTabs(
                chosen,
                i => InitPage(open[i]),
                [.. open.Select(LookOf).Select(static look => (UIExtension.GetUnlimitPackTitleImgPath(look.Icon), look.Name))]
            );
            // Zip pairs tabs and packs by position, so there must be one node for each pack, in
            // the same order. The red dot of pack 7 has the key UnlimitPack.7.
            foreach (var (toggle, info) in toggles.Children.OfType<UINode>().Zip(open))
            {
                WhileOpen.OpenUISubView(
                    UISubViewId.CommonRedDotUI,
                    new CommonRedDotUIParam(
                        toggle.Add(new UINode("RedDotParent", 1, 1).AtAnchor(1, 1, -12, -14)),
                        [$"{nameof(GameFunctionType.UnlimitPack)}.{info.PackId}"]
                    )
                );
            }

            toggleContent.Add(toggles.AtAnchor(0, 0));
        }

        InitPage(open[chosen]);
    }

    /// <summary>
    /// Packs from the table take their look from their row, where the name is a text key. Other
    /// packs carry the finished name and their icons themselves.
    /// </summary>
    private static (string Name, string Icon, string Subtitle, string Effect) LookOf(ACTIVITY_UNLIMIT info)
    {
        if (info.Source != EndlessPackSource.Table)
        {
            return (info.KeyName, info.NameIcon, info.SubtitleIcon, info.BackGroundEff);
        }

        var row = Tables.DTUnlimitPackList[info.PackId];
        return (Texts.Get(row.KeyName), row.NameIcon, row.SubtitleIcon, row.BackGroundEff);
    }

    /// <summary>
    /// Fills the page for one pack, from a tab or from Refresh. The current step must lie between 1
    /// and the number of steps, because its entry is read for the button.
    /// </summary>
    private void InitPage(ACTIVITY_UNLIMIT info)
    {
        curChoosePackId = info.PackId;
        var look = LookOf(info);
        m_Page.Sign.SetTitle(look.Name);
        secTitleImg.Sprite = look.Subtitle == "" ? null : Sprites.Get(UIExtension.GetUnlimitPackTitleImgPath(look.Subtitle));
        if (m_Effect != look.Effect)
        {
            m_Effect = look.Effect;
            m_Figure.DestroyChildren();
            m_Figure.Add(PackParts.Play("TimeLimitPack/" + m_Effect, "Appear", "Idle").Stretched());
        }

        countDownTxt.End = info.EndAt;
        var steps = Packs.StepsOf(info.PackId);
        int current = Packs.CurUnlimitIndex(info.PackId);
        m_Step = current;
        // The step that was taken last stays visible.
        m_Start = Math.Clamp(current - 2, 0, Math.Max(0, steps.Count - c_VisibleSteps));
        pageContent.DestroyChildren();
        // The points run from -1 to 5, one more than the steps at each end. At x = -74 and x = 790
        // they lie outside the frame, so the road seems to go on.
        pageContent.Add(
            new ProgressPath([.. Enumerable.Range(-1, c_VisibleSteps + 2).Select(static i => new Vector2(70 + i * c_StepX, RoadAt(i)))])
            {
                // The extra point in front shifts the count by one: with step 4 current and
                // m_Start at 2, the step is the second in view and has point index 2.
                Reached = current - m_Start,
                Breadth = 30,
            }.FromTopLeft(0, 0, 714, 300)
        );
        for (int i = 0; i < c_VisibleSteps && m_Start + i < steps.Count; i++)
        {
            // In an item, the middle of the first gift is 78 + 118 / 2 = 137 below the top, so
            // this offset puts the gift on the road.
            pageContent.Add(
                new UnlimitPackItem(m_Start + i + 1, info.Source, steps[m_Start + i], current, ItemBtnOnClick).FromTopLeft(
                    70 + i * c_StepX - UnlimitPackItem.Breadth / 2,
                    RoadAt(i) - 137
                )
            );
        }

        var next = steps[current - 1];
        // A step without a product has no row here, and its button gets the word for taking
        // instead of a price.
        var product = Tables.DTProduct.GetOrDefault(next.ProductId);
        if (product?.PurchaseType == PurchaseType.ItemType)
        {
            m_BtnTake.ShowPrice(product.CurrencyType, product.Count);
        }
        else
        {
            m_BtnTake.ShowWord(
                product == null ? Texts.Get("Pack/Endless/Take") : UnlimitPackItem.PriceOf(product.ID),
                product?.PurchaseType == PurchaseType.AdsType ? Sprites.Get(AdMgr.Sign) : null
            );
        }

        m_BtnTake.Color = UnlimitPackMgr.IsFreeOrAdvert(next.ProductId) ? Theme.Go : Theme.Buy;
    }

    /// <summary>
    /// The height of the road, measured from the top: 166, 180, 142, 156, 118 for steps 0 to 4, a
    /// zigzag that climbs. For -1 the remainder is -1, not 1, so the test compares with 0.
    /// </summary>
    private static float RoadAt(int step) => 166 - step * 12 + (step % 2 == 0 ? 0 : 26);

    /// <summary>
    /// Serves both the button and a tap on a gift. Both act on the current step.
    /// </summary>
    private void ItemBtnOnClick()
    {
        int pack = curChoosePackId;
        // The pack may have ended since the last tick.
        if (!Packs.PackIsOpen(pack))
        {
            return;
        }

        // If the shown step was taken meanwhile, the tap doesn't buy the next one, which may cost something.
        if (m_Step != Packs.CurUnlimitIndex(pack))
        {
            Refresh();
            return;
        }

        var step = Packs.StepsOf(pack)[m_Step - 1];
        // The type is 0 for a step without a product, 1 for a price in items or a watched advert,
        // and 2 for money or a free product.
        void Take(int type) => Packs.GetOrBuyReward(type, pack, Packs.unlimitInfoDic[pack].Source, step.RewardId, step.ProductId, SetAnima);
        var product = Tables.DTProduct.GetOrDefault(step.ProductId);
        // Nothing is requested when no case matches, as when the player can't pay in items or when
        // a product id has no row.
        switch (product?.PurchaseType)
        {
            case null when step.ProductId == 0:
                Take(0);
                break;
            case PurchaseType.ItemType when Prices.EnsureCanPay(product.CurrencyType, product.Count):
                Take(1);
                break;
            case PurchaseType.YuanType or PurchaseType.FreeType:
                Take(2);
                break;
            case PurchaseType.AdsType:
                GameEntry.AdMgr.ShowRewardedVideo(
                    "UnlimitPack",
                    isWatched =>
                    {
                        if (isWatched)
                        {
                            Take(1);
                        }
                    }
                );
                break;
        }
    }

    // Moves the steps until the next step is in place.
    private void SetAnima(int before, int now)
    {
        // The answer may arrive after the form was closed.
        if (!Available)
        {
            return;
        }

        // Refresh overwrites m_Start, so the old value is kept to measure the slide.
        int start = m_Start;
        Refresh();
        if (Available && m_Start != start)
        {
            // The new steps are already in their final places. If m_Start went from 2 to 3, they
            // begin 144 to the right, where the old ones were, and slide to 0. From step 1 to 2
            // m_Start stays 0 and nothing slides.
            WhileOpen.Tween(
                (m_Start - start) * c_StepX,
                0,
                c_SlideTime,
                x => pageContent.AnchoredPosition = pageContent.AnchoredPosition with { X = x }
            );
        }
    }
}
