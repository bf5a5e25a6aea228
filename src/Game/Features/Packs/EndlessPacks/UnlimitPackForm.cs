using Activity;

namespace Vantry.Game;

/// <summary>Endless packs: a road of steps, of which only the next can be taken.</summary>
public sealed class UnlimitPackForm : UGuiForm
{
    private const float c_Height = 450;
    private const float c_Top = 1334 - c_Height;
    private const float c_Step = 144;
    private const float c_Slide = 0.5f;
    private const int c_InSight = 5;

    private Place m_Place = null!;
    private Image secTitleImg = null!;
    private UINode m_Figure = null!;
    private UINode pageContent = null!;
    private UINode toggleContent = null!;
    private PackTime countDownTxt = null!;
    private FaceButton m_BtnTake = null!;
    private int curChoosePackId;
    private int m_Start;
    private int m_Open;
    private int m_Step;
    private string m_Effect = "";

    private static UnlimitPackMgr Packs => UnlimitPackMgr.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        m_Place = new Place(" ", Scenery.Wardrobe with { Depth = 250 }, c_Height) { Close = Close };
        m_Place.Stage.With(new Rays(Theme.Lamp).Put(75, c_Top - 700, 600), new UINode("Figure").As(out m_Figure).Put(25, c_Top - 550, 700, 524),
            new Image().As(out secTitleImg).Sized(120).Mid(375, c_Top - 500),
            new ElfView("1010", ElfBody.Cute, 240).Stand(132, c_Top - 12));
        m_Place.Add(new PackTime().As(out countDownTxt).Put(20, 104));
        m_Place.Float.Add(new UINode("Toggles", 1, 1).As(out toggleContent).At(0, 0, 214, c_Height - 6));
        m_Place.Sheet.Add(new UINode("Steps") { ClipsChildren = true }.Put(18, 22, 714, 300)).Add(new UINode("Page").As(out pageContent).Over());
        m_Place.Act(Ui.Button("", Theme.Go, ItemBtnOnClick).Once().As(out m_BtnTake));
        return m_Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        curChoosePackId = userData as int? ?? 0;
        m_Start = 0;
        m_Effect = "";
        // It may have been closed while the road moved on.
        pageContent.AnchoredPosition = Vector2.Zero;
        Refresh();
        // Packs end, and others may begin. After the clock was set back, they end by the new time. A step whose answer was lost is known as taken later.
        Follow<GameTimerTickingEventArgs>(Refresh, _ => m_Open != Packs.unlimitInfoDic.Keys.Count(Packs.PackIsOpen)
            || m_Step != Packs.CurUnlimitIndex(curChoosePackId)
            || countDownTxt.End != Packs.unlimitInfoDic.GetValueOrDefault(curChoosePackId)?.EndAt);
    }

    private void Refresh()
    {
        var open = Packs.unlimitInfoDic.Values.Where(static info => Packs.PackIsOpen(info.PackId)).OrderBy(static info => info.EndAt).ToList();
        m_Open = open.Count;
        if (m_Open == 0)
        {
            Close();
            return;
        }

        int chosen = Math.Max(0, open.FindIndex(info => info.PackId == curChoosePackId));
        toggleContent.DestroyChildren();
        if (open.Count > 1)
        {
            var toggles = Ui.Bookmarks(chosen, i => InitPage(open[i]), [.. open.Select(LookOf).Select(static look => (UIExtension.GetUnlimitPackTitleImgPath(look.Icon), look.Name))]);
            foreach (var (toggle, info) in toggles.Children.OfType<UINode>().Zip(open))
            {
                WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(toggle.Add(new UINode("RedDotParent", 1, 1).At(1, 1, -12, -14)),
                    [$"{nameof(GameFunctionType.UnlimitPack)}.{info.PackId}"]));
            }

            toggleContent.Add(toggles.At(0, 0));
        }

        InitPage(open[chosen]);
    }

    private static (string Name, string Icon, string Subtitle, string Effect) LookOf(ACTIVITY_UNLIMIT info) =>
        info.Source == EndlessPackSource.Table && Tables.DTUnlimitPackList[info.PackId] is var row ? (Texts.Get(row.KeyName), row.NameIcon, row.SubtitleIcon, row.BackGroundEff)
            : (info.KeyName, info.NameIcon, info.SubtitleIcon, info.BackGroundEff);

    private void InitPage(ACTIVITY_UNLIMIT info)
    {
        curChoosePackId = info.PackId;
        var look = LookOf(info);
        m_Place.Sign.Set(look.Name);
        secTitleImg.Sprite = look.Subtitle == "" ? null : Sprites.Get(UIExtension.GetUnlimitPackTitleImgPath(look.Subtitle));
        if (m_Effect != look.Effect)
        {
            m_Effect = look.Effect;
            m_Figure.DestroyChildren();
            m_Figure.Add(PackParts.Play("TimeLimitPack/" + m_Effect, "Appear", "Idle").Over());
        }

        countDownTxt.End = info.EndAt;
        var steps = Packs.StepsOf(info.PackId);
        int current = m_Step = Packs.CurUnlimitIndex(info.PackId);
        // The step that was taken last stays visible.
        m_Start = Math.Clamp(current - 2, 0, Math.Max(0, steps.Count - c_InSight));
        pageContent.DestroyChildren();
        pageContent.Add(new Road([.. Enumerable.Range(-1, c_InSight + 2)
            .Select(static i => new Vector2(70 + i * c_Step, RoadAt(i)))]) { Reached = current - m_Start, Breadth = 30 }
            .Put(0, 0, 714, 300));
        for (int i = 0; i < c_InSight && m_Start + i < steps.Count; i++)
        {
            pageContent.Add(new UnlimitPackItem(m_Start + i + 1, info.Source, steps[m_Start + i], current, ItemBtnOnClick)
                .Put(70 + i * c_Step - UnlimitPackItem.Breadth / 2, RoadAt(i) - 137));
        }

        var next = steps[current - 1];
        m_BtnTake.Label = next.ProductId == 0 ? Texts.Get("Pack/Endless/Take") : UnlimitPackItem.PriceOf(next.ProductId);
        m_BtnTake.Color = UnlimitPackMgr.CallsFor(next.ProductId) ? Theme.Go : Theme.Buy;
    }

    private static float RoadAt(int step) => 166 - step * 12 + (step % 2 == 0 ? 0 : 26);

    private void ItemBtnOnClick()
    {
        int pack = curChoosePackId;
        if (!Packs.PackIsOpen(pack))
        {
            return;
        }

        // The tap was meant for the step that it saw: the next one may cost something.
        if (m_Step != Packs.CurUnlimitIndex(pack))
        {
            Refresh();
            return;
        }

        var step = Packs.StepsOf(pack)[m_Step - 1];
        void Take(int type) => Packs.GetOrBuyReward(type, pack, Packs.unlimitInfoDic[pack].Source, step.RewardId, step.ProductId, SetAnima);
        var product = Tables.DTProduct.GetOrDefault(step.ProductId);
        switch (product?.PurchaseType)
        {
            case null when step.ProductId == 0:
                Take(0);
                break;
            case PurchaseType.ItemType when Prices.CanPay(product.CurrencyType, product.Count):
                Take(1);
                break;
            case PurchaseType.YuanType or PurchaseType.FreeType:
                Take(2);
                break;
            case PurchaseType.AdsType:
                GameEntry.AdMgr.ShowRewardedVideo("UnlimitPack", isWatched =>
                {
                    if (isWatched)
                    {
                        Take(1);
                    }
                });
                break;
        }
    }

    // Moves the road on until the next step is in place.
    private void SetAnima(int before, int now)
    {
        if (!Available)
        {
            return;
        }

        int start = m_Start;
        Refresh();
        if (Available && m_Start != start)
        {
            WhileOpen.Tween((m_Start - start) * c_Step, 0, c_Slide, x => pageContent.AnchoredPosition = pageContent.AnchoredPosition with { X = x });
        }
    }
}
