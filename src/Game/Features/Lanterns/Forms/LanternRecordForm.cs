/*
 * Lists the player's released lanterns from LanternManager.Records and refreshes whenever the
 * lanterns change. Show puts the wanted records into m_Records, and the ListView binds its cells
 * to that list by index, with each LanternRecordItem building its content in Init. Pressing a
 * flying lantern opens it through LanternManager, while a landed one goes to the settle form.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>The lanterns that the player has released, and what became of them.</summary>
public sealed class LanternRecordForm : UGuiForm
{
    private const float c_SheetHeight = 830;

    /// <summary>
    /// Cells look up their record here by index, so this list and the count of the ListView have to
    /// change together, as they do in Show.
    /// </summary>
    private List<EXILE_RECORD_INFO> m_Records = [];
    private ListView itemParent = null!;
    private UINode emptyObj = null!;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Lantern/Heard"), LanternForm.Night, c_SheetHeight) { MinHeight = 480, Close = Close };
        page.Scene.With(
            LanternForm.Lamp(ThingId.BambooLantern, 150).CenteredAt(190, 270).Bobbing(12, 2),
            LanternForm.Lamp(ThingId.RoundLantern, 110).CenteredAt(566, 220).Bobbing(14, 2.4f),
            new ElfView(Species.Glimmerly, ElfBody.Idle, 220).StandingAt(375, 486)
        );
        itemParent = new ListView(static () => new LanternRecordItem(), (cell, i) => ((LanternRecordItem)cell).Init(m_Records[i]))
        {
            CellSize = new Vector2(0, LanternRecordItem.c_Height),
            ContentPadding = new Padding(6, 6),
        };
        page.SetContent(
            Ui.Column(
                itemParent.Flexible(),
                Ui.EmptyState(new ElfView(Species.Sootsel, ElfBody.Idle, 230), Texts.Get("UI/Lantern/NoneYet")).As(out emptyObj)
            )
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Show passes the previous list to KeepPlaces. Emptying it first means that each opening
        // starts from the sorted order and not from the places of the last visit.
        m_Records = [];
        Show();
        Follow<LanternsChangedEventArgs>(Show);
    }

    private void Show()
    {
        // Flying is the lower bound of the accepted range, so flying lanterns come first, and
        // within a status the newest leads. Records with a status outside the range are left out.
        m_Records = LanternManager
            .Instance.Records.Where(static each => each.Status is >= LanternRules.Flying and <= LanternRules.Thanked)
            .OrderBy(static each => each.Status)
            .ThenByDescending(static each => each.CreateAt)
            .KeepPlaces(m_Records, static each => each.ReleaseId);
        itemParent.SetCount(m_Records.Count, keepsPlace: true);
        // The count may be unchanged while a status or a number of blessings differs, so the
        // visible cells are bound again as well.
        itemParent.Rebind();
        itemParent.ActiveSelf = m_Records.Count > 0;
        emptyObj.ActiveSelf = m_Records.Count == 0;
    }
}

/// <summary>A released lantern: its text while it flies, and then that it has landed.</summary>
internal sealed class LanternRecordItem : UINode
{
    public const float c_Height = 130;
    private const int c_PreviewLength = 13;

    public LanternRecordItem()
        : base(nameof(LanternRecordItem)) { }

    public void Init(EXILE_RECORD_INFO record)
    {
        // A cell is initialised again on each rebind and may get another record, so its old
        // content goes first.
        this.DestroyChildren();
        bool isFlying = record.Status == LanternRules.Flying;
        string wish = record.Content;
        // A wish of 13 UTF-16 units is shown whole, and one of 14 becomes the first 13 and three
        // dots. If unit 13 is the first half of a pair, the cut comes after 12.
        if (wish.Length > c_PreviewLength)
        {
            // A character that consists of two halves isn't cut apart.
            int length = char.IsHighSurrogate(wish[c_PreviewLength - 1]) ? c_PreviewLength - 1 : c_PreviewLength;
            wish = wish[..length] + "...";
        }

        var card = Add(new Button("Record").OnClicked(() => Open(record)).Stretched());
        // The wish is escaped only after it has been cut, so the cut can't split an escape and the
        // limit counts what the player typed.
        card.With(
            Ui.Card(record.Status == LanternRules.Landed).Stretched(),
            LanternForm.Lamp(record.ConfigId, 108).FromTopLeft(22, 10),
            Ui.Text(Markup.Escape(wish), isFlying ? Role.Heading : Role.Body).FromTopLeft(116, 20, 380, 40),
            Ui.Text(
                    isFlying
                        ? TimeUtility.FormatTimestamp(record.CreateAt, needToday: false)
                        : Texts.Get(record.Status == LanternRules.Landed ? "UI/Lantern/HasNews" : "UI/Lantern/AllTold"),
                    Role.Soft
                )
                .FromTopLeft(116, 70, 380, 34),
            Ui.Pill(CurrencyType.Bless.Picture, $"{record.LikeNum}", 40).AtAnchor(1, 0.5f, -22, 24),
            Ui.Pill("HUD/letter", $"{record.TaleNum}", 40).AtAnchor(1, 0.5f, -22, -24)
        );
        var start = LanternManager.Instance.StartNode;
        // The two marks share a corner. LanternSettleForm uses the same two names, with Settle on
        // its reward button and Exile on its info button.
        card.WithRedDot(-2, -2, start, $"UI.Settle.{record.ReleaseId}").WithRedDot(-2, -2, start, $"UI.Exile.{record.ReleaseId}");
    }

    private static void Open(EXILE_RECORD_INFO record)
    {
        if (record.Status == LanternRules.Flying)
        {
            LanternManager.Instance.OpenLantern(UserDataManager.Instance.GetUserId(), record.ReleaseId);
        }
        else
        {
            // Passes the record object itself, and the settle form changes its Status when the
            // reward is taken.
            GameEntry.UI.OpenUIForm(UIFormId.LanternSettleForm, record);
        }
    }
}
