/*
 * Sells the packs of the pool that was current when the form was opened. m_Pool holds its ID, and
 * activityInfo uses that to find the data at each use. OnOpen fills the list, an update of the
 * pools fills it again, and every tick of the timer renews the time left and closes the form when
 * the sale is over. DrawCardShopItem hands a purchase to DrawCardManager.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>The packs that are sold while a pool is open.</summary>
public sealed class DrawCardShopForm : UGuiForm
{
    private Text m_Time = null!;
    private ListView m_Packs = null!;
    /// <summary>
    /// Fixed on opening, so the packs don't change if another pool becomes current.
    /// </summary>
    private int m_Pool;

    // The data is replaced every day and after each purchase, so it is read again each time.
    private PRIZE_POOL_INFO? activityInfo => DrawCardManager.Instance.prizePoolInfo.GetValueOrDefault(m_Pool);

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Pack/Title"), Backdrops.Picture("DrawCards/Place/Frame"), 800)
        {
            MinHeight = 430,
            Close = Close,
        };
        page.Scene.Add(Ui.Hero(new ElfView(Species.Glimmerly, ElfBody.Cute, 330), 3, 250).StandingAt(375, 500));
        page.SetContent(
            Ui.Column(
                Ui.Text("", Role.Soft, 0.5f).As(out m_Time).Sized(0, 30),
                new ListView(static () => new DrawCardShopItem(), Bind)
                {
                    Columns = 3,
                    CellSize = new Vector2(ShopBaseItem.c_Width, ShopBaseItem.c_Height),
                    Gap = 10,
                    ContentPadding = new Padding(6, 10, 6, 6),
                }
                    .As(out m_Packs)
                    .Flexible()
            )
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Pool = DrawCardManager.Instance.CurrentPoolId;
        m_Packs.SetCount(activityInfo?.PackList.Count ?? 0);
        // Keeps the scroll position, or each purchase would throw the player back to the top.
        Follow<PrizePoolsUpdateEventArgs>(() => m_Packs.SetCount(activityInfo?.PackList.Count ?? 0, keepsPlace: true));
        // Called at once, so the time isn't blank until the first tick.
        SetTimer();
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => SetTimer());
    }

    private void SetTimer()
    {
        int end = activityInfo?.EndTime ?? 0;
        m_Time.Value = end > 0 ? TimeUtility.FormatTimeLeft(end) : "";
        // Closes when the data is gone, or when an end is set and has passed. An end of 0 means no
        // limit: the text stays empty and the form open.
        if (activityInfo == null || end > 0 && !TimeUtility.JudgeTime(end))
        {
            Close();
        }
    }

    private void Bind(UINode cell, int index)
    {
        // Relies on the count from PackList, which is 0 without data, so a cell is bound only
        // while there are packs.
        var pack = activityInfo!.PackList[index];
        // The pool gives the path for the red dots, such as "2.7". The dot on the gift button of
        // the main form begins with the same path.
        var pool = DrawCardManager.GetPool(activityInfo.PrizePoolId)!;
        ((DrawCardShopItem)cell).OnInit(
            "DrawCardShopAds",
            new SeverShopData(pack.PackId, pack.BuyCount) { Image = pack.Image },
            GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.DrawCard)),
            $"{pool.Tab}.{pool.ID}"
        );
    }
}

/// <summary>A pack of a pool.</summary>
public sealed class DrawCardShopItem : ShopBaseItem
{
    protected override void CallBuyHandle(SeverShopData pack, int count) => DrawCardManager.Instance.ShopCallBuyPack(pack.Id, count);
}
