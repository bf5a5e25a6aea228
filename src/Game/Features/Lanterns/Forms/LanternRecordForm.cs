using GameExpand;

namespace Vantry.Game;

/// <summary>The lanterns that the player has released, and what became of them.</summary>
public sealed class LanternRecordForm : UGuiForm
{
    private const float c_Sheet = 830;

    private readonly List<EXILE_RECORD_INFO> m_Records = [];
    private ListView itemParent = null!;
    private UINode emptyObj = null!;

    protected override UINode Build()
    {
        var place = new Place(Texts.Say("听到的话"), LanternForm.Night, c_Sheet) { Least = 480, Close = Close };
        place.Stage.With(LanternForm.Lamp(ThingId.BambooLantern, 150).Mid(190, 270).Afloat(12, 2), LanternForm.Lamp(ThingId.RoundLantern, 110).Mid(566, 220).Afloat(14, 2.4f),
            new ElfView("1014", ElfBody.Idle, 220).Stand(375, 486));
        itemParent = new ListView(static () => new LanternRecordItem(), (cell, i) => ((LanternRecordItem)cell).Init(m_Records[i]))
        {
            Cell = new Vector2(0, LanternRecordItem.c_Height), Inner = new Padding(6, 6)
        };
        place.Lay(Ui.Column(itemParent.Growing(), Ui.Nothing(new ElfView("1010", ElfBody.Idle, 230), Texts.Say("还没有放过灯。")).As(out emptyObj)));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Show();
        Follow<LanternsChangedEventArgs>(Show);
    }

    private void Show()
    {
        m_Records.Clear();
        m_Records.AddRange(LanternManager.Instance.Records.Where(static each => each.Status is >= LanternRules.Flying and <= LanternRules.Thanked)
            .OrderBy(static each => each.Status).ThenByDescending(static each => each.CreateAt));
        itemParent.SetCount(m_Records.Count, keepsPlace: true);
        itemParent.Rebind();
        itemParent.ActiveSelf = m_Records.Count > 0;
        emptyObj.ActiveSelf = m_Records.Count == 0;
    }
}

/// <summary>A released lantern: its text while it flies, and then that it has landed.</summary>
internal sealed class LanternRecordItem : UINode
{
    public const float c_Height = 130;
    private const int c_Shown = 13;

    public LanternRecordItem() : base(nameof(LanternRecordItem))
    {
    }

    public void Init(EXILE_RECORD_INFO record)
    {
        this.DestroyChildren();
        bool isFlying = record.Status == LanternRules.Flying;
        string wish = record.Content.Length > c_Shown ? record.Content[..(char.IsHighSurrogate(record.Content[c_Shown - 1]) ? c_Shown - 1 : c_Shown)] + "..." : record.Content;
        var card = Add(new Button("Record").OnClicked(() => Open(record)).Over());
        card.With(Ui.Card(record.Status == LanternRules.Landed).Over(), LanternForm.Lamp(record.ConfigId, 108).Put(22, 10),
            Ui.Text(Markup.Escape(wish), isFlying ? Role.Heading : Role.Body).Put(116, 20, 380, 40),
            Ui.Text(isFlying ? TimeUtility.FormatTimestamp(record.CreateAt, needToday: false) : Texts.Say(record.Status == LanternRules.Landed ? "落下来了，有话要说" : "都说完了"), Role.Soft)
                .Put(116, 70, 380, 34),
            Ui.Pill("Item/Currency/27", $"{record.LikeNum}", 40).At(1, 0.5f, -22, 24), Ui.Pill("HUD/letter", $"{record.TaleNum}", 40).At(1, 0.5f, -22, -24));
        var start = LanternManager.Instance.StartNode;
        card.Marked(-2, -2, start, $"UI.Settle.{record.ReleaseId}").Marked(-2, -2, start, $"UI.Exile.{record.ReleaseId}");
    }

    private static void Open(EXILE_RECORD_INFO record)
    {
        if (record.Status == LanternRules.Flying)
        {
            LanternManager.Instance.Read(UserDataManager.Instance.GetUserId(), record.ReleaseId);
        }
        else
        {
            GameEntry.UI.OpenUIForm(UIFormId.LanternSettleForm, record);
        }
    }
}
