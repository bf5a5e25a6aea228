/*
 * Handles the notes on the tree: reading, paging, writing and deleting them. The same notes are
 * kept twice, in commentModelList for the list and in bulletChatMessage, shuffled page by page,
 * for the lanes that move across the form. ResetNotes starts both from the first page in fInfo,
 * and Fetch adds further pages when the list nears its end or the lanes run out of notes. Sending
 * and deleting change fInfo first and then both lists, so that the data and the views agree.
 */
using GameExpand;

namespace Vantry.Game;

// The notes of friends, which move across the form and stand in a list. A page that is loaded is added to both.
public partial class FriendTreeForm
{
    /// <summary>
    /// The heights of the lanes in the scene. Their number also decides how many moving texts are
    /// created, so a lane is added by adding a height.
    /// </summary>
    private static readonly float[] s_Lanes = [112, 168];

    private readonly BulletChatMoveContent[] moveContentList = [.. s_Lanes.Select(static _ => new BulletChatMoveContent())];
    private readonly List<RELEASE_MESSAGE_LIST> commentModelList = [];
    private readonly List<RELEASE_MESSAGE_LIST> bulletChatMessage = [];
    private readonly Choice[] tagChooseItemArr =
    [
        .. Enumerable
            .Range(1, TreeRules.TagCount)
            .Select(static id => new Choice(Ui.Picture(FriendManager.PictureOfTag(id), 64), FriendManager.FriendTreeTag(id), 152, 132)),
    ];
    private ListView commentAdapter = null!;
    private UINode m_CommentEmptyObj = null!;
    private UINode m_NotesPage = null!;
    private UINode tagChoosePage = null!;
    private Window m_NotesWindow = null!;
    private InputField commentInput = null!;
    /// <summary>
    /// The position in bulletChatMessage of the next note to move across the form. Notes before it
    /// have been handed out, so insertions and removals have to keep it in line.
    /// </summary>
    private int messageIndex;
    /// <summary>
    /// The number of the last page that was loaded, counted from 1. The first page comes with the
    /// tree itself.
    /// </summary>
    private int m_Page;
    private bool m_IsFetching;

    // The number of the picture for a new note; 0 for none.
    private int ChosenTag => Array.FindLastIndex(tagChooseItemArr, static each => each.IsOn) + 1;

    /// <summary>
    /// Needs m_ScenePage, so Build calls it after creating the page. A lane asks NextBullet for its
    /// next note by itself.
    /// </summary>
    private void BuildBulletChat()
    {
        for (int i = 0; i < s_Lanes.Length; i++)
        {
            moveContentList[i].Next = NextBullet;
            m_ScenePage.Scene.Add(moveContentList[i].FromTopLeft(0, s_Lanes[i], Screen.DesignSize.X, 48));
        }
    }

    private void BuildNotes()
    {
        // The first function creates an empty row and the second fills it for an index. The second
        // reads commentModelList at that time, so the list has to be changed before SetCount is
        // called.
        commentAdapter = new ListView(
            () => new FriendTreeCommentHolder(DelComment),
            (row, i) => ((FriendTreeCommentHolder)row).UpdataData(commentModelList[i], IsOwn)
        )
        {
            CellSize = new Vector2(0, FriendTreeCommentHolder.c_Height),
            ContentPadding = new Padding(4, 6),
            NearEnd = Fetch,
        };
        m_NotesWindow = Ui.Window(
            " ",
            690,
            900,
            Ui.Stack(
                commentAdapter.Stretched(),
                Ui.EmptyState(new ElfView(Species.Flurrykin, ElfBody.Idle, 230), Texts.Get("UI/Friends/NoNotes"))
                    .As(out m_CommentEmptyObj)
                    .Stretched()
            ),
            HidePages
        );
        m_NotesPage = m_ScenePage.Add(Page(m_NotesWindow));
        var tags = Ui.Grid(152, 132, tagChooseItemArr).Sized(0, 276);
        tags.Columns = 4;
        tags.MainAlign = Align.Center;
        // The shared group ties the pictures together as alternatives, which suits a note that has
        // a single picture.
        var group = new ToggleGroup();
        foreach (var tag in tagChooseItemArr)
        {
            tag.Group = group;
            tag.Changed += _ => ProposeWords();
        }

        tagChoosePage = m_ScenePage.Add(
            Page(
                Ui.Window(
                    Texts.Get("UI/Friends/LeaveNote"),
                    700,
                    600,
                    Ui.Column(
                        Ui.Text(Texts.Get("UI/Friends/PickPicture"), Role.Soft, 0.5f).Sized(0, 32),
                        tags,
                        new InputField(Texts.Get("Common/WriteSomething")) { CharacterLimit = TreeRules.MaxNoteLength }
                            .As(out commentInput)
                            .Sized(0, 68),
                        Ui.Row(
                                Ui.Spacer(),
                                Ui.Button(Texts.Get("Common/Btn/Send"), Theme.Go, SendOnClick).Named("SendOnClick").Sized(300, 76),
                                Ui.Spacer()
                            )
                            .Sized(0, 84)
                    ),
                    HidePages
                )
            )
        );
        commentInput.Submitted += _ => SendOnClick();
    }

    // Builds a page that lies over the tree and closes with a tap beside it.
    private UINode Page(Window window)
    {
        var behind = new Button("Behind").OnClicked(HidePages).Stretched();
        return new UINode("Page").Stretched().With(behind, window.AtAnchor(0.5f, 0.5f)).Hidden();
    }

    private void ShowNotes() => m_NotesPage.ActiveSelf = true;

    private void CommentOnClick()
    {
        // The old choice is cleared silently, so that ProposeWords doesn't run for each picture
        // while the page is being reset.
        foreach (var tag in tagChooseItemArr)
        {
            tag.SetSilently(false);
        }

        commentInput.Value = "";
        tagChoosePage.ActiveSelf = true;
    }

    // Suggests the text that belongs to the chosen picture, unless the player has written another one.
    private void ProposeWords()
    {
        // The array starts with entry 0 so that the index equals the number of the picture. If
        // picture 3 has put in its words and the player then picks 5, the text is still a known
        // one and is replaced. A text the player has changed is not in the array and stays.
        string[] known = [.. Enumerable.Range(0, TreeRules.TagCount + 1).Select(FriendManager.FriendTreeTag)];
        if (known.Contains(commentInput.Value.Trim()))
        {
            commentInput.Suggest(known[ChosenTag]);
        }
    }

    private void HidePages() => m_NotesPage.ActiveSelf = tagChoosePage.ActiveSelf = false;

    /// <summary>
    /// The page number has to be 1 before AddPage runs, because AddPage takes a higher one as a
    /// sign to keep the scroll position. The lanes are emptied so that no notes of the previous
    /// tree go on moving.
    /// </summary>
    private void ResetNotes()
    {
        commentModelList.Clear();
        bulletChatMessage.Clear();
        messageIndex = 0;
        m_Page = 1;
        m_IsFetching = false;
        foreach (var lane in moveContentList)
        {
            lane.ResetItem();
        }

        AddPage(fInfo.MessageData);
        CountNotes();
    }

    /// <summary>
    /// Leaves out notes by blocked players, so the list can be shorter than the total in the title.
    /// A null page adds nothing but still refreshes the list.
    /// </summary>
    private void AddPage(FRIEND_FESTIVE_MESSAGE_DATA? page)
    {
        RELEASE_MESSAGE_LIST[] notes =
        [
            .. (page?.MessageList ?? []).Where(static note => !ChatManager.Instance.isBlocked(note.MessageUserId)),
        ];
        commentModelList.AddRange(notes);
        // Shuffling works in place on the local array. The list has already taken the notes in
        // their given order, so just the moving ones are mixed.
        Random.Shared.Shuffle(notes);
        bulletChatMessage.AddRange(notes);
        ShowList(keepsPlace: m_Page > 1);
    }

    private void ShowList(bool keepsPlace)
    {
        commentAdapter.SetCount(commentModelList.Count, keepsPlace);
        commentAdapter.ActiveSelf = commentModelList.Count > 0;
        m_CommentEmptyObj.ActiveSelf = commentModelList.Count == 0;
    }

    private void CountNotes()
    {
        // The title shows the total of the tree, not the number of notes loaded so far. The line
        // on the sheet shows the first note of the list, which is where OnSent inserts a new one.
        m_NotesWindow.Title = Texts.Get("UI/Friends/MessageCount", fInfo.MessageData?.Total ?? 0);
        m_Latest.Value = commentModelList is [var note, ..]
            ? Markup.Escape(Texts.Get("Common/NameAndValue", note.NickName, note.MessageContent))
            : Texts.Get("UI/Friends/NoNotes");
    }

    // Loads the next page, unless a request is already on its way.
    private void Fetch()
    {
        // With 3 pages, requests go out while m_Page is 1 or 2 and stop at 3. Missing message data
        // counts as no pages.
        if (m_IsFetching || m_Page >= (fInfo.MessageData?.TotalPages ?? 0))
        {
            return;
        }

        m_IsFetching = true;
        // Remembered so that the reply can tell whether the form still shows the same data.
        var tree = fInfo.MessageData;
        Friends.C_FRIEND_FESTIVE_MESSAGE_PAGING(
            m_Page + 1,
            fInfo.FlowerOwnerUserId,
            page =>
            {
                // A late reply for other data, or for a closed form, is dropped, as its notes
                // would end up among those of another tree.
                if (!Available || fInfo.MessageData != tree)
                {
                    return;
                }

                m_IsFetching = false;
                // Null means that no page came. The page number stays, so the next call asks for
                // the same page again.
                if (page != null)
                {
                    m_Page++;
                    AddPage(page);
                }
            }
        );
    }

    /// <summary>
    /// Hands out each note once. At the end it asks for another page and returns null, as the reply
    /// comes later, and the lane gets no note this time.
    /// </summary>
    private RELEASE_MESSAGE_LIST? NextBullet()
    {
        if (messageIndex < bulletChatMessage.Count)
        {
            return bulletChatMessage[messageIndex++];
        }

        Fetch();
        return null;
    }

    /// <summary>
    /// Checks the picture, then the text, then its words, and shows one prompt for the first
    /// problem. If both picture and text are missing, the player hears about the picture.
    /// </summary>
    private void SendOnClick()
    {
        int tag = ChosenTag;
        string text = commentInput.Value.Trim();
        if (tag == 0 || text == "")
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(tag == 0 ? Prompt.NoNotePicture : Prompt.NothingWritten);
            return;
        }

        if (SensitiveWords.check(text))
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.UnwantedWord);
            return;
        }

        Friends.C_FRIEND_FESTIVE_MESSAGE(fInfo.FlowerOwnerUserId, text, tag, () => OnSent(text, tag));
    }

    /// <summary>
    /// Builds the note from the player's own data, since the callback brings none, and so shows it
    /// without loading the notes again.
    /// </summary>
    private void OnSent(string text, int tag)
    {
        var player = UserDataManager.Instance;
        var note = new RELEASE_MESSAGE_LIST
        {
            MessageUserId = player.GetUserId(),
            MessageContent = text,
            MessageCreateAt = (int)TimeUtility.GetClientEpochTimestamp(),
            NickName = player.GetDisplayName(),
            HeadId = player.GetHeadId(),
            HeadFrameId = player.GetHeadFrameId(),
            VipLevel = player.UserPrivilegeVipLevel,
        };
        // The count belongs to the picture. A picture used for the first time on this tree has no
        // entry yet and gets one with a count of 1.
        if (fInfo.ExpressionInfo.FirstOrDefault(each => each.ExpressionId == tag) is { } known)
        {
            known.Count++;
        }
        else
        {
            fInfo.ExpressionInfo.Add(new EXPRESSION_INFO { ExpressionId = tag, Count = 1 });
        }

        fInfo.MessageData.Total++;
        fInfo.MessageData.MessageList.Insert(0, note);
        // The data above is updated even if the form has been closed in the meantime. What follows
        // touches views, which need an open form.
        if (!Available)
        {
            return;
        }

        // There are as many tag views as places on the tree, so a picture without a place has no
        // view to count up.
        Array.Find(tagArray, each => each.ID == tag)?.AddNum();
        commentModelList.Insert(0, note);
        // The new note is the next one that moves across the form.
        bulletChatMessage.Insert(messageIndex, note);
        // The new note stands at the top, so the list doesn't keep its old position.
        ShowList(keepsPlace: false);
        CountNotes();
        HidePages();
    }

    /// <summary>
    /// Removes the note once the callback brings its key, so a note stays visible until then. As in
    /// OnSent, the data comes first and the views follow if the form is still available.
    /// </summary>
    private void DelComment(RELEASE_MESSAGE_LIST note) =>
        Friends.C_FRIEND_FESTIVE_DELETE_MESSAGE(
            note.MessageIndexId,
            key =>
            {
                fInfo.MessageData.Total--;
                // The message list in fInfo holds the first page and newly sent notes. A note from
                // a later page isn't in it, so finding nothing is normal here.
                if (fInfo.MessageData.MessageList.FirstOrDefault(each => each.MessageIndexId == key) is { } first)
                {
                    fInfo.MessageData.MessageList.Remove(first);
                }

                if (!Available)
                {
                    return;
                }

                commentModelList.RemoveAll(each => each.MessageIndexId == key);
                // Found before the removal, while the positions still hold. If note 2 goes while
                // messageIndex is 5, the rest moves up and the index becomes 4. Without this step
                // one note would be skipped.
                int index = bulletChatMessage.FindIndex(each => each.MessageIndexId == key);
                if (index >= 0 && index < messageIndex)
                {
                    messageIndex--;
                }

                bulletChatMessage.RemoveAll(each => each.MessageIndexId == key);
                foreach (var lane in moveContentList)
                {
                    // The note may be moving across the form at this moment, so the lanes have to
                    // drop it too.
                    lane.RemoveItem(key);
                }

                ShowList(keepsPlace: true);
                CountNotes();
            }
        );
}
