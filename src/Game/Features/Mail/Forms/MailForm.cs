/*
 * Shows the mailbox as a list of letters, with buttons that take all gifts or clear finished
 * letters. UpdataMailList is the centre: opening, mail events and the answers to requests lead to
 * it, and it rebuilds m_MailInfos from MailManager. Its argument decides whether letters keep
 * their rows or are put in the manager's order. MailInfoPage lies over the list, shows one letter,
 * and is refreshed with every update.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>The player's mailbox.</summary>
public sealed class MailForm : UGuiForm
{
    /// <summary>
    /// The letters in the order of the rows, which can differ from the manager's order. Bind uses
    /// the row number as index, so the count of the list must be set after each change.
    /// </summary>
    private List<MAIL_INFO> m_MailInfos = [];
    private ListView m_MailListAdapter = null!;
    private Text m_MailCountTxt = null!;
    private UINode m_EmptyObj = null!;
    private TextButton m_BtnGetAll = null!;
    private TextButton m_BtnDelete = null!;
    private MailInfoPage m_MailInfoPage = null!;

    // Whether letters have come that lie below all others, because the rest keep their places.
    private bool m_HasNewBelow;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Mail/Title"), SocialPlaces.PostOffice.Stretched(0, 810), 880) { Close = Close };
        page.Scene.With(
            Ui.Picture("Item/610304", 250).CenteredAt(180, 338),
            new ElfView(Species.Lilybell, ElfBody.Walk, 262).StandingAt(390, 448),
            Ui.SpeechBubble(Texts.Get("UI/Mail/SlightlyDamp"), 230, 100).FromTopLeft(496, 122)
        );
        page.SetContent(
            Ui.Column(
                new ListView(static () => new MailItem(), Bind)
                {
                    CellSize = new Vector2(0, MailItem.c_Height),
                    ContentPadding = new Padding(0, 8, 12, 6),
                }
                    .As(out m_MailListAdapter)
                    .Flexible(),
                Ui.EmptyState(new ElfView(Species.Lilybell, ElfBody.Idle, 220), Texts.Get("UI/Mail/NoLetters"))
                    .As(out m_EmptyObj)
                    .Flexible(),
                Ui.Text("", Role.Soft).As(out m_MailCountTxt)
            )
        );
        page.SetButtons(
            Ui.Button(Texts.Get("Common/Btn/TakeAll"), Theme.Buy, GetAllOnClick).As(out m_BtnGetAll),
            Ui.Button(Texts.Get("UI/Mail/ClearRead"), Theme.Calm, DeleteOnClick).As(out m_BtnDelete).Sized(240, 76)
        );
        return page.With(new MailInfoPage().As(out m_MailInfoPage).Stretched());
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Starts with the list, even if a letter was still open when the form was last used.
        m_MailInfoPage.ActiveSelf = false;
        // Passing false takes the manager's order and starts at the top, since there are no places
        // to keep yet.
        UpdataMailList(false);
        Follow<MailUpdateEventArgs>(UpdataMailList);
        // New letters come to the top once nobody is tapping, but not while somebody reads further down.
        Follow<GameTimerTickingEventArgs>(
            () => UpdataMailList(false),
            _ => m_HasNewBelow && m_MailListAdapter.Offset < 1 && GameEntry.UIPopupMgr.CanInterrupt
        );
    }

    /// <summary>
    /// The form without an argument serves as callback and event handler. It keeps the rows in
    /// place, so that a letter doesn't move away under a finger.
    /// </summary>
    private void UpdataMailList() => UpdataMailList(true);

    private void UpdataMailList(bool keepsPlace)
    {
        // Answers can arrive after the form was closed.
        if (!Available)
        {
            return;
        }

        MAIL_INFO[] letters = [.. MailManager.Instance.mailList.Where(static mail => !MailManager.IsExpired(mail))];
        // Compares with the old rows, so it must run before m_MailInfos is replaced. With rows 1
        // and 2 and new letters 3, 1, 2, letter 3 sets the flag. It stays set through further
        // updates until one without kept places sorts the list anew.
        m_HasNewBelow =
            keepsPlace
            && (m_HasNewBelow || letters.ExceptBy(m_MailInfos.Select(static mail => mail.MailId), static mail => mail.MailId).Any());
        m_MailInfos = letters.KeepPlaces(keepsPlace ? m_MailInfos : [], static mail => mail.MailId);
        bool isEmpty = m_MailInfos.Count == 0;
        m_MailCountTxt.Value = Texts.Get("UI/Mail/MailNum", MailManager.Instance.mailCount, MailManager.MailCap);
        m_EmptyObj.ActiveSelf = isEmpty;
        m_MailListAdapter.ActiveSelf = !isEmpty;
        m_BtnGetAll.IsEnabled = !isEmpty;
        m_BtnDelete.IsEnabled = !isEmpty;
        if (isEmpty)
        {
            m_BtnGetAll.Color = Theme.Off;
            m_BtnDelete.Color = Theme.Off;
        }
        else
        {
            m_BtnGetAll.Color = Theme.Buy;
            m_BtnDelete.Color = Theme.Calm;
        }

        m_MailListAdapter.SetCount(m_MailInfos.Count, keepsPlace);
        // The open letter may be among those whose gifts were just taken, so its page is updated
        // too.
        m_MailInfoPage.ShowGifts();
    }

    private void Bind(UINode cell, int index)
    {
        // The click handler holds the letter and not the index, because the rows can change
        // between binding and tapping.
        var mail = m_MailInfos[index];
        ((MailItem)cell).Show(mail, () => MailItemOnClick(mail));
    }

    private void MailItemOnClick(MAIL_INFO mail)
    {
        // A letter that was read opens at once. An unread one opens only after the server has
        // confirmed the reading, and then the list is updated to show it as read.
        if (MailManager.IsRead(mail))
        {
            m_MailInfoPage.OpenInfoPage(mail, UpdataMailList);
            return;
        }

        MailManager.Instance.RequestMailRead(
            mail.MailId,
            () =>
            {
                if (Available)
                {
                    m_MailInfoPage.OpenInfoPage(mail, UpdataMailList);
                    UpdataMailList();
                }
            }
        );
    }

    private void DeleteOnClick()
    {
        // Asks for confirmation only if at least one letter is done; otherwise a prompt says that
        // there is nothing to clear.
        if (!m_MailInfos.Exists(MailManager.IsDone))
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoMailToClear);
            return;
        }

        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get("UI/Mail/AskDelete"),
                OnClickConfirm = _ => MailManager.Instance.RequestMailDelete(LetterScope.All, "", UpdataMailList),
            }
        );
    }

    // The request also marks all letters as read.
    private void GetAllOnClick()
    {
        // An unread letter without gifts is reason enough for the request. If all are read and
        // emptied, the tap does nothing.
        if (m_MailInfos.Exists(static mail => MailManager.HasGifts(mail) || !MailManager.IsRead(mail)))
        {
            MailManager.Instance.RequestMailReward(LetterScope.All, "", UpdataMailList);
        }
    }
}
