/*
 * Builds the shop page of an activity and closes it when the activity's countdown runs out.
 * Derived forms supply the activity and its packs, while the constructor takes the words and the
 * scene. Build creates the place for the countdown and the list of packs and keeps both in fields
 * that OnOpen then fills, so Build must have run first. A purchase from a cell goes through
 * Packs.ShopCallBuyPack.
 */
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
        var page = new ScenePage(title, scenery, 820)
        {
            MinHeight = 430,
            MaxZoom = 1.12f,
            Close = Close,
        };
        page.Scene.With(
            Ui.Hero(new ElfView(keeper, ElfBody.Cute, 300), 2, 240).StandingAt(430, 466),
            Ui.SpeechBubble(words, 260, 92, 1).FromTopLeft(50, 110)
        );
        page.SetContent(
            Ui.Column(
                new UINode("TransfTimeCountdown").As(out m_TransfTimeCountdown).Sized(0, 44),
                new ListView(
                    static () => new ShopBaseItem(),
                    (cell, i) => ((ShopBaseItem)cell).OnInit(adKey, Packs.packList[i], Activity.RedDot, "", Packs.ShopCallBuyPack)
                )
                {
                    Columns = 3,
                    CellSize = new Vector2(ShopBaseItem.c_Width, ShopBaseItem.c_Height),
                    Gap = 9,
                    ContentPadding = new Padding(10, 10, 4, 6),
                }
                    .As(out m_Adapter)
                    .Flexible()
            )
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // An activity without info passes 0 as its end time. The view is centred in the row that
        // Build left empty for it.
        WhileOpen.OpenUISubView(
            UISubViewId.CommonTimeView,
            new CommonTimeViewParam(
                Activity.Info?.EndTime ?? 0,
                view =>
                {
                    view.AttachToParent(m_TransfTimeCountdown);
                    view.AtAnchor(0.5f, 0.5f);
                },
                OnCountDownEndFunc: Close
            )
        );
        // The cells index packList with their own number, so the count has to come from that same
        // list. It is read at each opening because ActivityPacks replaces the whole list when
        // packs change.
        m_Adapter.SetCount(Packs.packList.Count);
    }
}
