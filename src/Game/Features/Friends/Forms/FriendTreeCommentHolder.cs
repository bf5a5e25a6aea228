/*
 * Shows one note as a row that can be filled again with another note. The constructor lays out the
 * nodes and attaches the handlers once, and UpdataData then fills them for the note in question.
 * Both handlers read m_Note when they run, so they act on the note that was shown last.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>A note in the list of those on a tree. A tap opens the author's card.</summary>
internal sealed class FriendTreeCommentHolder : Button
{
    public const float c_Height = 142;

    /// <summary>
    /// The head takes no presses itself, so that a tap on it counts as a tap on the row.
    /// </summary>
    private readonly PlayerHead m_Head = new(88) { IsPressTarget = false };
    private readonly Text m_TxtName = Ui.Text("", Role.Body);
    private readonly Text m_Time = Ui.Text("", Role.Tiny);
    private readonly Text m_TxtContent = Ui.Paragraph("", Role.Note);
    private readonly Image m_ImgVip = new();
    private readonly Text m_TxtVipLevel = Ui.Text("", Role.Label, 0.5f);
    private readonly TextButton m_DelBtn;
    private RELEASE_MESSAGE_LIST m_Note = new();

    public FriendTreeCommentHolder(Action<RELEASE_MESSAGE_LIST> delBtnOnClick)
        : base(nameof(FriendTreeCommentHolder))
    {
        // The lambda passes the field and not a note fixed at construction, since the row has no
        // real note yet.
        m_DelBtn = Ui.Button("×", Theme.Stop, () => delBtnOnClick(m_Note)).Named("DelBtn").Sized(56, 52);
        Clicked += () => FriendManager.Instance.ShowCard(m_Note.MessageUserId, m_Note.MessageContent);
        var words = Ui.Column(
            Ui.Row(m_TxtName, m_ImgVip.Sized(66, 30).With(m_TxtVipLevel.Stretched())).Sized(0, 34),
            m_TxtContent.Sized(0, 58),
            m_Time.Sized(0, 24)
        );
        words.Gap = 2;
        Add(Ui.CardRow(c_Height, m_Head, words.Flexible(), m_DelBtn).Stretched());
    }

    /// <param name="isOwn">Whether the tree is the player's own, from which notes can be removed.</param>
    public void UpdataData(RELEASE_MESSAGE_LIST note, bool isOwn)
    {
        // Without this, a tap or a deletion would still concern the note shown before.
        m_Note = note;
        m_Head.Show(note.HeadId, note.HeadFrameId);
        ShopManager.ChangeVipHead(m_ImgVip, m_TxtVipLevel, note.VipLevel, isUserSelf: false, isNeedShowZeroLevel: false);
        // Players choose these words themselves, so markup characters in them have to appear as
        // plain text.
        m_TxtName.Value = Markup.Escape(note.NickName);
        m_TxtContent.Value = Markup.Escape(note.MessageContent);
        m_Time.Value = TimeUtility.FormatTimestamp(note.MessageCreateAt, needToday: false);
        m_DelBtn.ActiveSelf = isOwn;
    }
}
