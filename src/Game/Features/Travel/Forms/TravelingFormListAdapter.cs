/*
 * Lists the journal in three kinds of row: a day, plain text, or an event with its rating and
 * gains. The adapter keeps the models, and the base list reaches them by index through the
 * delegates given to its constructor; the row view then fills itself from its model. SetItems
 * replaces the rows and AddLast appends one, and both lead to the end of the list. Days other than
 * 0 outranks IsDesc in the height as well as in the drawing, so the two places must agree.
 */
namespace Vantry.Game;

/// <summary>A row of the journal: a day, an event, or its result.</summary>
public sealed class TravelingFormListItemModel
{
    public string Desc { get; init; } = "";
    /// <summary>
    /// An attribute without an entry is drawn as 0.
    /// </summary>
    public Dictionary<TravelAttributeType, int> Attributes { get; } = [];
    public Quality Rating { get; init; }
    public int Days { get; init; }

    /// <summary>Whether the row is only text, without a result.</summary>
    public bool IsDesc { get; init; }
}

/// <summary>The journal of the current journey.</summary>
public sealed class TravelingFormListAdapter : ListView
{
    private const float c_DayHeight = 40;
    private const float c_TextHeight = 60;
    private const float c_EventHeight = 120;
    private const float c_ScrollTime = 0.2f;

    /// <summary>
    /// The same list object that the delegates below have captured. It has to be changed in place,
    /// because they wouldn't see a new one.
    /// </summary>
    private readonly List<TravelingFormListItemModel> Data;

    /// <summary>
    /// The detour over the private constructor creates the list first, since the delegates passed
    /// to the base can't use the fields of this object.
    /// </summary>
    public TravelingFormListAdapter()
        : this([]) { }

    private TravelingFormListAdapter(List<TravelingFormListItemModel> data)
        : base(
            static () => new TravelingFormListItemViewsHolder(),
            (row, index) => ((TravelingFormListItemViewsHolder)row).UpdateData(data[index])
        )
    {
        Data = data;
        Gap = 8;
        ContentPadding = new Padding(0, 4);
        HeightOf = index =>
            data[index].Days != 0 ? c_DayHeight
            : data[index].IsDesc ? c_TextHeight
            : c_EventHeight;
    }

    public void SetItems(IEnumerable<TravelingFormListItemModel> rows)
    {
        Data.Clear();
        Data.AddRange(rows);
        SetCount(Data.Count);
        // Read after SetCount, so that it is the end of the new rows. The list jumps there without
        // scrolling.
        Offset = MaxOffset;
    }

    /// <summary>Adds a row and scrolls to it.</summary>
    public void AddLast(TravelingFormListItemModel row)
    {
        // The row must be in the list before Insert, because height and content are looked up by
        // its index.
        Data.Add(row);
        Insert(Data.Count - 1, 1);
        ScrollTo(MaxOffset, c_ScrollTime);
    }
}

public sealed class TravelingFormListItemViewsHolder : UINode
{
    private static readonly SKColor m_AddColor = new(136, 180, 97);
    private static readonly SKColor m_SubtractColor = new(255, 108, 108);

    private readonly Text m_DayText;
    private readonly Text m_TxtDesc;
    private readonly Badge m_ImgRating;
    private readonly Surface m_TipsBG = new("TipsBG", Surfaces.Card);
    private readonly UINode m_Day;
    private readonly UINode m_Tips;
    private readonly UINode m_Attribute;
    private readonly Text[] m_TxtAttributes = new Text[TravelLooks.Attributes.Length];

    public TravelingFormListItemViewsHolder()
        : base("Row")
    {
        m_Day = Add(Ui.Text("", Role.Soft, 0.5f).As(out m_DayText).Stretched());
        m_Tips = Add(new UINode("Tips").Stretched());
        m_Tips.Add(m_TipsBG.Stretched());
        m_TxtDesc = m_Tips.Add(Ui.Paragraph("", Role.Note).Named("TxtDesc"));
        m_ImgRating = m_Tips.Add(new Badge("", Theme.Calm).Named("ImgRating").AtAnchor(1, 1, -20, -2).Sized(150, 34));
        m_Attribute = m_Tips.Add(Ui.Row().Named("Attribute").AtAnchor(1, 0, -14, 12).Sized(264, 64));
        ((LinearBox)m_Attribute).MainAlign = Align.End;
        for (int i = 0; i < m_TxtAttributes.Length; i++)
        {
            var text = Ui.Text("", Role.Heading, 0.5f).Sized(60, 34);
            m_TxtAttributes[i] = text;
            m_Attribute.Add(
                Ui.Box(
                    76,
                    64,
                    Ui.Picture(TravelLooks.IconOf(TravelLooks.Attributes[i]), 34).AtAnchor(0.5f, 1),
                    text.AtAnchor(0.5f, 0, 0, -4)
                )
            );
        }
    }

    /// <summary>
    /// Switches each part on or off explicitly, so nothing of an earlier model shows when a view is
    /// filled again.
    /// </summary>
    public void UpdateData(TravelingFormListItemModel model)
    {
        m_Day.ActiveSelf = model.Days != 0;
        m_Tips.ActiveSelf = model.Days == 0;
        m_DayText.Value = Texts.Get("Common/DaysCount", model.Days);
        if (model.Days != 0)
        {
            return;
        }

        m_TxtDesc.Value = model.Desc;
        // The attributes take 264 + 14 = 278 units from the right edge, so the text of an event
        // stops at 300.
        m_TxtDesc.Stretched(20, 6, model.IsDesc ? 20 : 300, 6);
        m_TipsBG.Variant = !model.IsDesc && model.Rating >= Quality.A ? 1 : 0;
        m_Attribute.ActiveSelf = m_ImgRating.ActiveSelf = !model.IsDesc;
        m_ImgRating.Label.Value = UIExtension.GetEventLevelWord((int)model.Rating);
        m_ImgRating.Color = TravelLooks.LuckColorOf(model.Rating);
        for (int i = 0; i < m_TxtAttributes.Length; i++)
        {
            bool isChanged = model.Attributes.TryGetValue(TravelLooks.Attributes[i], out int gain);
            m_TxtAttributes[i].Value = gain > 0 ? $"+{gain}" : $"{gain}";
            // A gain of 3 reads "+3" in the first colour and -2 reads "-2" in the second. A 0
            // takes the first colour only if the attribute has no entry.
            m_TxtAttributes[i].Color = gain > 0 || !isChanged ? m_AddColor : m_SubtractColor;
        }
    }
}
