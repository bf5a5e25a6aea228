namespace Vantry.Game;

/// <summary>The packs of an activity. The form closes when the activity ends.</summary>
/// <param name="adKey">The key under which the statistics count the adverts.</param>
public abstract class ActivityShopForm(string title, Scenery scenery, string keeper, string words, string adKey) : UGuiForm
{
    private UINode m_TransfTimeCountdown = null!;
    private ListView m_Adapter = null!;

    protected abstract ActivityBase Activity { get; }
    protected abstract ActivityPacks Packs { get; }

    protected override UINode Build()
    {
        var place = new Place(title, scenery, 820) { Least = 430, Nearest = 1.12f, Close = Close };
        place.Stage.With(Ui.Hero(new ElfView(keeper, ElfBody.Cute, 300), 2, 240).Stand(430, 466), Ui.Speech(words, 260, 92, 1).Put(50, 110));
        place.Lay(Ui.Column(new UINode("TransfTimeCountdown").As(out m_TransfTimeCountdown).Sized(0, 44), new ListView(static () => new ShopBaseItem(), (cell, i) =>
            ((ShopBaseItem)cell).OnInit(adKey, Packs.packList[i], Activity.RedDot, "", Packs.ShopCallBuyPack))
        {
            Columns = 3, Cell = new Vector2(ShopBaseItem.c_Width, ShopBaseItem.c_Height), Gap = 9, Inner = new Padding(10, 10, 4, 6)
        }.As(out m_Adapter).Growing()));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        WhileOpen.OpenUISubView(UISubViewId.CommonTimeView, new CommonTimeViewParam(Activity.Info?.EndTime ?? 0, view =>
        {
            view.PlaceIn(m_TransfTimeCountdown);
            view.At(0.5f, 0.5f);
        }, OnCountDownEndFunc: Close));
        m_Adapter.SetCount(Packs.packList.Count);
    }
}
