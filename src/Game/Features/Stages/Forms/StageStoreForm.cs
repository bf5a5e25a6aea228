namespace Vantry.Game;

/// <summary>The shop of a stage: things that come onto the board at once, and packed ones for the bag.</summary>
public sealed class StageStoreForm : UGuiForm
{
    private static readonly int[] s_Purses = [(int)CurrencyType.Gold, (int)CurrencyType.Wood, (int)CurrencyType.Diamond];

    private GridBox m_Goods = null!;
    private LinearBox m_Tabs = null!;
    private Text m_Countdown = null!;
    private int m_Type = StageStoreMgr.Thing;

    private static StageStoreMgr Store => StageStoreMgr.Instance;

    protected override UINode Build()
    {
        var place = new Place(Texts.Get("Stage/Shop"), Scenery.Parlour with { Depth = 300 }, 860, Front.Awning, Theme.Buy) { Least = 480, Close = Close };
        place.Stage.Add(new ElfView("1009", ElfBody.Cute, 290).Stand(375, 470));
        m_CurrencyOrPropsColumnParent = place.Add(new UINode("GroupTrans").Put(225, 40, 0, 0));
        place.Lay(Ui.Column(m_Tabs = Ui.Tabs(tab =>
        {
            m_Type = tab == 0 ? StageStoreMgr.Thing : StageStoreMgr.Packed;
            Refresh();
        }, Texts.Say("物件"), Texts.Say("道具")), Ui.Scroll(Ui.Grid(162, 242).As(out m_Goods)).Growing(), Ui.Text("", Role.Soft, 0.5f).As(out m_Countdown)));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Type = userData as int? ?? StageStoreMgr.Thing;
        ((Toggle)m_Tabs.Children[m_Type - StageStoreMgr.Thing]).SetSilently(true);
        SetCurrencyDisplay(s_Purses, new Vector2(0.5f), new Vector2(0.5f), Vector2.Zero);
        WhileOpen.Subscribe<StageStoreUpdateEventArgs>(_ => Refresh());
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => ShowTime());
        Refresh();
        ShowTime();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Goods.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private void ShowTime()
    {
        int left = Store.RefreshTime - (int)TimeUtility.GetClientEpochTimestamp();
        m_Countdown.Value = Texts.Get("Stage/Store/Refresh", TimeUtility.SecondToHHMMSS(Math.Max(0, left)));
        if (left < 0 && Store.IsGetDataComplete)
        {
            Store.InitData();
        }
    }

    private void Refresh()
    {
        m_Goods.DestroyChildren();
        foreach (var item in m_Type == StageStoreMgr.Thing ? StageStoreMgr.Things : StageStoreMgr.Props.OrderByDescending(Store.IsUnlocked))
        {
            AddGoods(item, m_Type == StageStoreMgr.Thing || Store.IsUnlocked(item));
        }
    }

    private void AddGoods(DRStageItemDef item, bool isSold)
    {
        int sold = Store.SoldOf(m_Type, item);
        var price = StageRules.PriceOf(item, sold);
        var cell = m_Goods.Add(new UINode($"Goods{item.ID}"));
        cell.Add(Ui.Card().Over());
        cell.Add(new Slot(Sprites.Get("Item/" + item.Prefab), (int)item.Quality).Sized(104, 102).At(0.5f, 1, 0, -10)).IsUnknown = !isSold;
        cell.Add(Ui.Text(item.Name, Role.Note, 0.5f).Sized(150, 28).At(0.5f, 0, 0, 94));
        if (!isSold || price == null)
        {
            cell.Add(Ui.Paragraph(Texts.Get("Stage/Store/Locked"), Role.Tiny, 0.5f).Over(6, 8, 6, 144));
            return;
        }
        if (item.BuyValueA != null && sold < item.ValueACount)
        {
            cell.Add(Ui.Text(Texts.Get("Stage/Store/Left", item.ValueACount - sold), Role.Tiny, 0.5f).Sized(156, 24).At(0.5f, 0, 0, 69));
        }
        cell.Add(Ui.Button($"{price.Value.Price}", price.Value.Type == CurrencyType.Diamond ? Theme.Buy : Theme.Go, () => Store.Buy(m_Type, item),
            $"Item/Currency/{(int)price.Value.Type}").Sized(146, 50).At(0.5f, 0, 0, 10));
    }
}
