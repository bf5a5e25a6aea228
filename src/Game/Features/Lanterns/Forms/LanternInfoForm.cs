/*
 * Displays the lantern held in m_Info and keeps its counts, flags and two lists in step while
 * blessings and notes are added. Show fills the whole form for one lantern, whereas ShowTabs and
 * ShowButtons redraw only what depends on counts, flags and time. Further list pages come through
 * Fetch, and RunIfShown drops answers that belong to a lantern no longer on screen. BlessOnClick
 * and SendCommentOnClick update the data locally once the manager calls back, without loading the
 * lantern again. OnOpen requires a FESTIVE_LANTERN_INFO as its user data.
 */
using CommonMap;
using GameExpand;

namespace Vantry.Game;

/// <summary>
/// A single lantern with its wish, blessings and notes. The player can bless a lantern of somebody else and leave a note.
/// </summary>
public sealed class LanternInfoForm : UGuiForm
{
    private const float c_SheetHeight = 760;
    private const float c_EffectTime = 2;

    /// <summary>
    /// Both lists are built once in Build and filled anew by Show for each lantern.
    /// </summary>
    private readonly LanternReactionList<RELEASE_MESSAGE_LIST> m_Comments = new(static note => note.MessageUserId);
    private readonly LanternReactionList<RELEASE_LIKE_LIST> m_Blessings = new(static blessing => blessing.LikeUserId);
    private ScenePage m_Page = null!;
    private UINode lanternParent = null!;
    private UINode m_Tabs = null!;
    private UINode messageObj = null!;
    private UINode ClickMask = null!;
    private PlayerHead m_Head = null!;
    private Text m_TxtName = null!;
    private Text m_Timestamp = null!;
    private Text m_TxtContent = null!;
    private Text m_TxtVipLevel = null!;
    private Image m_ImgVip = null!;
    private InputField m_CommentInput = null!;
    private TextButton m_Send = null!;
    private TextButton blessBtn = null!;
    private TextButton alreadyBlessBtn = null!;
    /// <summary>
    /// Besides being the data on display, this identifies the lantern for late answers: callbacks
    /// compare either the object or its ReleaseId before they change the form. It starts as an
    /// empty object, so handlers attached in Build don't meet null.
    /// </summary>
    private FESTIVE_LANTERN_INFO m_Info = new();
    /// <summary>
    /// 0 is the notes tab and 1 the blessings tab, matching the order of the labels in ShowTabs.
    /// </summary>
    private int m_Tab;

    private static LanternManager Lanterns => LanternManager.Instance;
    private static UserDataManager Player => UserDataManager.Instance;

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("UI/Lantern/Title"), LanternForm.Night with { HorizonHeight = 130 }, c_SheetHeight)
        {
            Close = Close,
        };
        m_Page.Scene.With(
            Ui.Glow(0, Theme.Buy.Lighten(0.2f)).FromTopLeft(-40, 120, 460),
            new UINode("Lantern", 220, 330).As(out lanternParent).CenteredAt(186, 350),
            new Surface("Slip", PageSurfaces.Slip, 24)
                .FromTopLeft(330, 226, 388, 250)
                .With(Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtContent).Stretched(30, 30, 30, 26))
        );
        m_Head = m_Page.Scene.Add(new PlayerHead(92).FromTopLeft(336, 122));
        // Reads m_Info at the time of the click, so one handler attached in Build serves whichever
        // lantern is shown.
        m_Head.Clicked += () => FriendManager.Instance.ShowCard(m_Info.LampHolderUserId, m_Info.Content);
        m_Page.Scene.With(
            Ui.Text("", Role.Label).As(out m_TxtName).FromTopLeft(444, 128, 200, 40),
            Ui.Text("", Role.Label).As(out m_Timestamp).FromTopLeft(444, 168, 270, 36),
            new Image().As(out m_ImgVip).FromTopLeft(650, 130, 66, 34).With(Ui.Text("", Role.Label, 0.5f).As(out m_TxtVipLevel).Stretched())
        );
        // Later pages go through WithoutBlocked just as the first page does in Show; a new source
        // of notes needs the same filter. The handler for blessings is empty, because this list
        // asks Fetch for notes only.
        m_Comments.Build(
            Texts.Get("UI/Lantern/NoNotes"),
            static (row, note) =>
                row.Show(
                    note.MessageUserId,
                    note.HeadId,
                    note.HeadFrameId,
                    note.VipLevel,
                    note.NickName,
                    note.MessageCreateAt,
                    note.MessageContent
                ),
            (page, then, failed) => Fetch(page, LanternRules.Notes, data => then(WithoutBlocked(data)), static _ => { }, failed),
            static note => note.MessageContent
        );
        // A blessing has no text, so the row gets an empty one. Unlike notes, blessings of blocked
        // players are not filtered out.
        m_Blessings.Build(
            Texts.Get("UI/Lantern/NoBlessings"),
            static (row, look) =>
                row.Show(look.LikeUserId, look.HeadId, look.HeadFrameId, look.VipLevel, look.NickName, look.LikeCreateAt, ""),
            (page, then, failed) => Fetch(page, LanternRules.Blessings, static _ => { }, data => then(data.ReleaseLikeList), failed)
        );
        // The two lists fill the same space and ShowTab makes one of them visible. The input row
        // below belongs to neither tab; ShowButtons controls it.
        m_Page.SetContent(
            Ui.Column(
                new UINode("Tabs").As(out m_Tabs).Sized(0, 64),
                Ui.Stack(m_Comments.Page.Stretched(), m_Blessings.Page.Stretched()).Flexible(),
                Ui.Row(
                        new InputField(Texts.Get("Common/WriteSomething"))
                        {
                            CharacterLimit = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.LanternWordsLimit,
                        }
                            .As(out m_CommentInput)
                            .Flexible(),
                        Ui.Button(Texts.Get("Common/Btn/Send"), Theme.Calm, SendCommentOnClick)
                            .As(out m_Send)
                            .Named("SendBtn")
                            .Sized(150, 64)
                    )
                    .Sized(0, 68)
                    .As(out messageObj)
            )
        );
        var buttons = m_Page.SetButtons(Ui.Stack());
        blessBtn = buttons.Add(
            Ui.Button(Texts.Get("UI/Lantern/Bless"), Theme.Go, BlessOnClick, CurrencyType.Bless.Picture)
                .Costless()
                .Named("BlessBtn")
                .Stretched()
        );
        alreadyBlessBtn = buttons.Add(Ui.Button(Texts.Get("UI/Lantern/Blessed"), Theme.Off).Named("AlreadyBless").Stretched());
        // The mask blocks taps while the blessing is shown, except on the close button.
        ClickMask = m_Page.Overlay.Add(new UINode("ClickMask") { IsPressTarget = true }.Stretched()).Hidden();
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Has to be set before Show, which selects the tab from it. Show itself leaves the tab and
        // the input alone, so a reload doesn't disturb the reader.
        m_Tab = 0;
        m_CommentInput.Value = "";
        Show((FESTIVE_LANTERN_INFO)userData!);
        // Others may bless the lantern while its owner reads it.
        WhileOpen.Subscribe<LanternsChangedEventArgs>(_ =>
        {
            if (IsOwn && Lanterns.HasNews(m_Info.ReleaseId))
            {
                // The ID is copied before the request, so that RunIfShown can tell whether the
                // same lantern is still displayed when the answer comes.
                string id = m_Info.ReleaseId;
                Lanterns.C_FESTIVE_LANTERN_SINGLE_INFO(m_Info.LampHolderUserId, id, info => RunIfShown(id, () => Show(info)));
            }
        });
        // Time alone can end blessing and writing, so the buttons are checked again at each tick
        // and disappear even if nothing else happens.
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => ShowButtons());
    }

    private bool IsOwn => m_Info.LampHolderUserId == Player.GetUserId();

    private void Show(FESTIVE_LANTERN_INFO info)
    {
        // Comes first because IsOwn and the rest of the method read m_Info.
        m_Info = info;
        if (IsOwn)
        {
            Lanterns.C_FESTIVE_LANTERN_ELIMINATE_RED_HOT(m_Info.ReleaseId);
        }

        ClickMask.ActiveSelf = false;
        lanternParent.DestroyChildren();
        lanternParent.Add(LanternForm.Lamp(m_Info.ConfigId, 330).AtAnchor(0.5f, 0.5f).Bobbing(12, 2.2f));
        m_Head.Show(m_Info.HeadId, m_Info.HeadFrameId);
        ShopManager.ChangeVipHead(m_ImgVip, m_TxtVipLevel, m_Info.VipLevel, IsOwn, isNeedShowZeroLevel: false);
        m_TxtName.Value = Markup.Escape(m_Info.NickName);
        m_TxtContent.Value = Markup.Escape(m_Info.Content);
        m_Timestamp.Value = TimeUtility.FormatTimestamp(m_Info.CreateAt, needToday: false);
        // Missing message data counts as no notes and zero pages. The number of pages is taken
        // from the data as it is, so a page may show fewer notes than it holds when some come from
        // blocked players.
        m_Comments.Fill(
            WithoutBlocked(m_Info.MessageData).OrderByDescending(static note => note.MessageCreateAt),
            m_Info.MessageData?.TotalPages ?? 0
        );
        m_Blessings.Fill(m_Info.LikeData?.ReleaseLikeList ?? [], m_Info.LikeData?.TotalPages ?? 0);
        ShowTabs();
        ShowButtons();
    }

    /// <summary>
    /// Null gives an empty sequence, but the list inside an object that isn't null must exist. The
    /// filter is lazy and asks ChatManager when the result is enumerated.
    /// </summary>
    private static IEnumerable<RELEASE_MESSAGE_LIST> WithoutBlocked(MESSAGE_DATA? notes) =>
        notes?.ReleaseMessageList.Where(static note => !ChatManager.Instance.isBlocked(note.MessageUserId)) ?? [];

    private void ShowTabs()
    {
        // The counts are part of the labels, so the tabs are recreated when a count changes. The
        // new row doesn't know the selection: the toggle is set silently, and ShowTab is then
        // called once by hand. The cast relies on child i being the toggle of tab i.
        m_Tabs.DestroyChildren();
        var tabs = m_Tabs.Add(
            Ui.Tabs(ShowTab, Texts.Get("UI/Lantern/Btn/NoteNum", m_Info.TaleNum), Texts.Get("UI/Lantern/Btn/BlessNum", m_Info.LikeNum))
                .Stretched()
        );
        ((Toggle)tabs.Children[m_Tab]).SetSilently(true);
        ShowTab(m_Tab);
    }

    private void ShowTab(int tab)
    {
        m_Tab = tab;
        m_Comments.Page.ActiveSelf = tab == 0;
        m_Blessings.Page.ActiveSelf = tab == 1;
    }

    private void ShowButtons()
    {
        // A lantern that has landed accepts neither blessings nor notes.
        bool isUp =
            !IsOwn
            && TimeUtility.GetClientEpochTimestamp()
                < m_Info.CreateAt + GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.LanternTimeLimit;
        // The limit is exclusive: with CreateAt 1000 and a limit of 600, the lantern is up at 1599
        // and no longer at 1600. On the player's own lantern both buttons and the input row are
        // hidden, whereas the blessed button on another's lantern also stays after landing.
        blessBtn.ActiveSelf = isUp && m_Info.IsLike != 1;
        alreadyBlessBtn.ActiveSelf = !IsOwn && m_Info.IsLike == 1;
        messageObj.ActiveSelf = isUp;
        // After a note has been sent, the row stays visible but the field takes no presses. The
        // grey button still works, and SendCommentOnClick answers with the reason.
        m_Send.Color = m_Info.IsMessage == 1 ? Theme.Off : Theme.Calm;
        m_CommentInput.IsPressTarget = m_Info.IsMessage != 1;
    }

    /// <summary>
    /// The type decides which of the two handlers is of use, and callers pass an empty one for the
    /// other. All three answers, failure included, are tied to the lantern shown at the time of the
    /// request.
    /// </summary>
    private void Fetch(int page, int type, Action<MESSAGE_DATA> notes, Action<LIKE_DATA> blessings, Action failed)
    {
        string id = m_Info.ReleaseId;
        Lanterns.C_FESTIVE_LANTERN_PAGING(
            m_Info.LampHolderUserId,
            id,
            page,
            type,
            data => RunIfShown(id, () => notes(data)),
            data => RunIfShown(id, () => blessings(data)),
            () => RunIfShown(id, failed)
        );
    }

    // The form may show another lantern when the answer arrives.
    private void RunIfShown(string id, Action act)
    {
        // Compares IDs and not objects, so an answer stays valid if the same lantern has meanwhile
        // been loaded again into a new object.
        if (Available && m_Info.ReleaseId == id)
        {
            act();
        }
    }

    private void BlessOnClick()
    {
        var info = m_Info;
        Lanterns.C_FESTIVE_LANTERN_LIKE(
            info.LampHolderUserId,
            info.ReleaseId,
            thanks =>
            {
                ThinkingAnalyticsMgr.LanternPointResult(1);
                // The thanks are due in any case. If the form has closed or holds another object
                // by now, they are shown at once, without the effect and without changing the
                // lists.
                if (!Available || info != m_Info)
                {
                    RewardInfoManager.Show(thanks, null);
                    return;
                }

                // The request returns only the thanks, so the flag and count are updated by hand.
                // ShowTabs and ShowButtons read them through m_Info, which is the same object
                // here, so they must come afterwards.
                info.IsLike = 1;
                info.LikeNum++;
                m_Blessings.Insert(
                    new RELEASE_LIKE_LIST
                    {
                        LikeUserId = Player.GetUserId(),
                        HeadId = Player.GetHeadId(),
                        HeadFrameId = Player.GetHeadFrameId(),
                        NickName = Player.GetDisplayName(),
                        VipLevel = Player.UserPrivilegeVipLevel,
                        LikeCreateAt = (int)TimeUtility.GetClientEpochTimestamp(),
                    }
                );
                ShowTabs();
                ShowButtons();
                TipsForm.ShowMessage(Texts.Get("UI/Lantern/Tips1"));
                ClickMask.ActiveSelf = true;
                PlayUISound(SoundId.Blessing);
                WhileOpen.OpenUIEffect("Effect/Lantern/LanternBlessEff", new UIEffectItemParam { parent = lanternParent });
                // Both the delay and the end of WhileOpen call the local Show, and the first call
                // wins: after the usual 2 seconds, closing the form later does nothing more.
                // Inside this callback the name Show means the local function, not the method that
                // fills the form.
                bool isShown = false;
                // The reward is also shown if the player closes the form early.
                WhileOpen.OnEnd(Show);
                WhileOpen.Delay(c_EffectTime, Show);

                void Show()
                {
                    if (!isShown)
                    {
                        isShown = true;
                        ClickMask.ActiveSelf = false;
                        RewardInfoManager.Show(thanks, null);
                    }
                }
            }
        );
    }

    private void SendCommentOnClick()
    {
        var info = m_Info;
        // Trimmed here, so the check, the request and the new list entry all get the same text
        // without spaces at its ends.
        string text = m_CommentInput.Value.Trim();
        if (info.IsMessage == 1 || text == "")
        {
            // The flag takes precedence: a player who has already left a note is told so even if
            // the field is empty.
            TipsForm.ShowMessage(Texts.Get(info.IsMessage == 1 ? "UI/Lantern/Tips3" : "UI/Lantern/Note/NoteNumLeast"));
            return;
        }

        SensitiveWords.Instance.AsyncSensitiveCheck(
            text,
            isAllowed =>
            {
                if (!isAllowed)
                {
                    m_CommentInput.Value = "";
                    GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.UnwantedWord);
                    return;
                }

                Lanterns.C_FESTIVE_LANTERN_MESSAGE(
                    info.LampHolderUserId,
                    info.ReleaseId,
                    text,
                    () =>
                    {
                        ThinkingAnalyticsMgr.LanternPointResult(2);
                        // Set on the captured object before the form is checked, so the note is
                        // recorded there even if the form has closed or shows another lantern.
                        // What follows the check only concerns the screen.
                        info.IsMessage = 1;
                        info.TaleNum++;
                        if (!Available || info != m_Info)
                        {
                            return;
                        }

                        // The entry is put together from the player's own data and the client's
                        // clock, so it appears without fetching the page again.
                        m_Comments.Insert(
                            new RELEASE_MESSAGE_LIST
                            {
                                MessageUserId = Player.GetUserId(),
                                HeadId = Player.GetHeadId(),
                                HeadFrameId = Player.GetHeadFrameId(),
                                NickName = Player.GetDisplayName(),
                                VipLevel = Player.UserPrivilegeVipLevel,
                                MessageCreateAt = (int)TimeUtility.GetClientEpochTimestamp(),
                                MessageContent = text,
                            }
                        );
                        m_CommentInput.Value = "";
                        // Switches to the notes, so that a player who wrote from the blessings tab
                        // sees the new entry. ShowTabs applies it.
                        m_Tab = 0;
                        ShowTabs();
                        ShowButtons();
                        TipsForm.ShowMessage(Texts.Get("UI/Lantern/Tips2"));
                    }
                );
            }
        );
    }
}
