namespace Vantry.Game;

/// <summary>
/// A list of blessings or notes on a lantern. Its first page is known, and the others are loaded while the player scrolls.
/// </summary>
/// <param name="userIdOf">Returns the user's id, because each user appears only once.</param>
internal sealed class LanternReactionList<T>(Func<T, int> userIdOf)
{
    private readonly List<T> m_All = [];
    private ListView m_List = null!;
    private UINode m_Empty = null!;
    private Action<int, Action<IEnumerable<T>>, Action> m_Fetch = null!;
    private int m_Page;
    private int m_Pages;
    private bool m_IsFetching;

    public UINode Page { get; private set; } = null!;

    /// <param name="fetch">Loads a page, or calls its last argument if there is none.</param>
    /// <param name="words">Returns the text of a note.</param>
    public void Build(
        string nothing,
        Action<LanternLookHolder, T> show,
        Action<int, Action<IEnumerable<T>>, Action> fetch,
        Func<T, string>? words = null
    )
    {
        m_Fetch = fetch;
        m_List = new ListView(static () => new LanternLookHolder(), (row, i) => show((LanternLookHolder)row, m_All[i]))
        {
            CellSize = new Vector2(0, LanternLookHolder.c_BlessingHeight),
            HeightOf = words == null ? null : i => LanternLookHolder.HeightOf(words(m_All[i])),
            ContentPadding = new Padding(6, 6),
            Gap = 8,
            NearEnd = Fetch,
        };
        Page = Ui.Stack(
            m_List.Stretched(),
            Ui.EmptyState(new ElfView(Species.Flurrykin, ElfBody.Idle, 190), nothing).As(out m_Empty).Stretched()
        );
    }

    public void Fill(IEnumerable<T> first, int pages)
    {
        m_All.Clear();
        m_All.AddRange(first);
        m_Page = 1;
        m_Pages = pages;
        m_IsFetching = false;
        Show(false);
    }

    public void Insert(T entry)
    {
        m_All.Insert(0, entry);
        Show(false);
    }

    private void Fetch()
    {
        if (m_IsFetching || m_Page >= m_Pages)
        {
            return;
        }

        m_IsFetching = true;
        m_Fetch(
            m_Page + 1,
            page =>
            {
                m_IsFetching = false;
                m_Page = m_Page + 1;
                // New entries may have moved older ones onto this page, so known users are left out.
                m_All.AddRange(page.ExceptBy(m_All.Select(userIdOf), userIdOf).ToArray());
                Show(true);
            },
            () => m_IsFetching = false
        );
    }

    private void Show(bool keepsPlace)
    {
        m_List.SetCount(m_All.Count, keepsPlace);
        m_List.Rebind();
        m_List.ActiveSelf = m_All.Count > 0;
        m_Empty.ActiveSelf = m_All.Count == 0 && m_Page >= m_Pages;
        if (m_All.Count == 0)
        {
            // If all entries of the page came from blocked players, the next page is loaded.
            Fetch();
        }
    }
}

/// <summary>A blessing or a note in the list. A tap opens the card of its author.</summary>
internal sealed class LanternLookHolder : Button
{
    public const float c_BlessingHeight = 100;
    private const float c_HeaderHeight = 70;
    private const float c_MinTextHeight = 56;
    private const float c_Width = 540;

    private readonly PlayerHead m_Head = new(80) { IsPressTarget = false };
    private readonly Text m_TxtName = Ui.Text();
    private readonly Text m_Time = Ui.Text("", Role.Tiny, 1);
    private readonly Text m_TxtContent = Ui.Paragraph("", Role.Note);
    private readonly VipBadge m_Vip = new();
    private int userID;
    private string m_Words = "";

    public LanternLookHolder()
        : base(nameof(LanternLookHolder))
    {
        Clicked += () => FriendManager.Instance.ShowCard(userID, m_Words);
        var words = Ui.Column(Ui.Row(m_TxtName, m_Vip, Ui.Spacer(), m_Time).Sized(0, 34), m_TxtContent.Flexible());
        words.Gap = 2;
        Add(Ui.CardRow(0, m_Head, words.Flexible()).Stretched());
    }

    /// <summary>The height of a row, which depends on the length of the note.</summary>
    public static float HeightOf(string text) =>
        c_HeaderHeight + Math.Max(c_MinTextHeight, Ui.Paragraph(Markup.Escape(text), Role.Note).Measure(c_Width).Y);

    public void Show(int who, int head, int frame, int vipLevel, string name, int time, string text)
    {
        userID = who;
        m_Words = text;
        m_Head.Show(head, frame);
        m_Vip.Show(vipLevel);
        m_TxtName.Value = Markup.Escape(name);
        m_TxtContent.Value = Markup.Escape(text);
        m_Time.Value = TimeUtility.FormatTimestamp(time, needToday: false);
        m_TxtContent.ActiveSelf = text != "";
    }
}
