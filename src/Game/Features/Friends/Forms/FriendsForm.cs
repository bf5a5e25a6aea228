/*
 * Runs a form with four tabs that share one column: friends, suggestions, requests and visitors. A
 * tab calls RequestPageInfo, which shows what the manager already holds and then asks for fresh
 * data; the answer comes back through UpdateAdapterList or ShowVisitors. Both drop an answer whose
 * page is no longer open, by comparing it with curPageType. Show and ShowPage then set the rows,
 * the footer and the empty state. Manage mode is kept in FriendManager, not here, while the search
 * state of the suggestions belongs to the form.
 */
using CommonMap;
using GameExpand;

namespace Vantry.Game;

/// <summary>
/// The order matters: a page's value minus one is the index of its tab, footer and empty state. A
/// new page needs an entry in each of them at the same position.
/// </summary>
public enum FriendItemType
{
    /// <summary>
    /// Stands for a closed form, so that no page matches.
    /// </summary>
    None,
    FriendsList,
    FriendsScearch,
    FriendsApply,
    FriendsVisitor,
}

/// <summary>The player's friends, suggestions for new ones, friend requests and visitors.</summary>
public sealed class FriendsForm : UGuiForm
{
    private const float c_SheetHeight = 846;

    /// <summary>
    /// Indexed by page value minus one, like m_Empty.
    /// </summary>
    private readonly UINode[] m_Footers = new UINode[4];
    private readonly UINode[] m_Empty = new UINode[4];
    /// <summary>
    /// A sorted copy of the visitors, read by index when a row is bound.
    /// </summary>
    private readonly List<FRIEND_VISITORS_LIST> visitorItmeList = [];
    /// <summary>
    /// Rows are bound by index into this list, so it must be replaced before m_List gets its new
    /// count.
    /// </summary>
    private IReadOnlyList<USER_LIST_PROFILE_INFO> curUserInfoList = [];
    private LinearBox m_Tabs = null!;
    private LinearBox m_FriendFilter = null!;
    private ListView m_List = null!;
    private ListView m_Visitors = null!;
    private InputField m_UidInput = null!;
    private InputField m_UidInputForFriend = null!;
    private Text m_FriendCount = null!;
    private Text m_ApplyCount = null!;
    private Text m_RecommendRefeshTxt = null!;
    private TextButton m_ManageBtn = null!;
    private TextButton m_OutManageBtn = null!;
    private TextButton m_RecommendBtn = null!;
    private UINode m_BtnContent = null!;
    private FriendItemType curPageType;

    // The page and the search text when the list was shown last.
    private (FriendItemType Page, string SearchText) m_Listed;

    // Whether the list shows the results of a search instead of suggestions.
    private bool m_IsSearching;

    private static FriendManager Friends => FriendManager.Instance;

    private static int FriendMax => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.FriendMax;

    protected override UINode Build()
    {
        var scenePage = new ScenePage(Texts.Get("Function/Friends"), SocialPlaces.Jetty.Stretched(0, c_SheetHeight - 70), c_SheetHeight)
        {
            Close = Close,
        };
        scenePage.Scene.With(
            new ElfView(Species.Finnikin, ElfBody.Cute, 236).StandingAt(252, 440),
            new ElfView(Species.Ladlekin, ElfBody.Cute, 236).StandingAt(536, 440),
            new ElfView(Species.Petalpip, ElfBody.Gather, 250).StandingAt(394, 456)
        );
        scenePage.Overlay.Add(
            new RoundButton("Friends/Gift/1", Texts.Get("UI/Friends/GiftsReceived"), Theme.Calm)
                .OnClicked(FriendManager.OpenGiftLog)
                .Named("GiftLogOnClick")
                .FromTopLeft(616, 272)
        );
        m_Tabs = scenePage.AddTabs(
            0,
            page => RequestPageInfo((FriendItemType)(page + 1)),
            ("MainUI/Function/Friends", Texts.Get("Function/Friends")),
            ("MainUI/Function/UserEvent", Texts.Get("UI/Friends/Neighbours")),
            ("HUD/letter", Texts.Get("UI/Friends/Requests")),
            ("Thing/Cottage", Texts.Get("UI/Friends/Visitors"))
        );
        m_List = new ListView(
            () => new FriendItemViewsHolder(this, OnDecided),
            (cell, index) => ((FriendItemViewsHolder)cell).UpdataData(curUserInfoList[index], curPageType)
        )
        {
            CellSize = new Vector2(0, FriendItemViewsHolder.c_Height),
            Gap = 12,
            ContentPadding = new Padding(8, 6, 8, 6),
        };
        m_Visitors = new ListView(
            static () => new FriendVisitorItem(),
            (cell, index) => ((FriendVisitorItem)cell).Init(visitorItmeList[index])
        )
        {
            CellSize = new Vector2(0, FriendVisitorItem.c_Height),
            Gap = 12,
            ContentPadding = new Padding(8, 6, 8, 6),
        };
        BuildFooters();
        BuildEmpty();
        // Lists, empty states and footers all sit in one column. ShowPage leaves the fitting ones
        // active, and those that are flexible take up the free height.
        for (int i = 0; i < m_Footers.Length; i++)
        {
            m_Empty[i].Flexible();
            m_Footers[i].Sized(0, 64);
        }

        scenePage.SetContent(Ui.Column(m_List.Flexible(), m_Visitors.Flexible()).With(m_Empty).With(m_Footers));
        return scenePage;
    }

    /// <param name="userData">4 opens the page of visitors.</param>
    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The manager outlives the form, so manage mode is reset here, before the first list is
        // filtered by it.
        Friends.isManageMode = m_IsSearching = false;
        // The pattern matches a boxed int. A boxed FriendItemType would not match and would open
        // the friends page.
        int page = userData is (int)FriendItemType.FriendsVisitor ? 3 : 0;
        for (int i = 0; i < m_Tabs.ChildCount; i++)
        {
            ((Toggle)m_Tabs.Children[i]).SetSilently(i == page);
        }

        // The tabs above are set silently, so the first page is requested here by hand.
        RequestPageInfo((FriendItemType)(page + 1));
        // These events ask the server again, but Refresh ignores them unless their page is open.
        Follow<DeleteFriendEventArgs>(() => Refresh(FriendItemType.FriendsList));
        Follow<NewFriendApplyEventArgs>(() => Refresh(FriendItemType.FriendsApply));
        Follow<FriendApplyEventArgs>(m_List.Rebind);
        // The task event also tells that a friendship has begun or ended.
        Follow<GameTaskEventArgs>(
            () =>
            {
                // Filters and counts the friends again if their page is open. The Rebind after it
                // also redraws the rows of the other pages, whose players may have become friends.
                UpdateAdapterList(FriendItemType.FriendsList);
                m_List.Rebind();
            },
            static e => e.ConditionType == Condition.Friend
        );
        Follow<BlockEventArgs>(m_List.Rebind);
        WhileOpen.Subscribe<GuideEventArgs>(OnGuideEvent);
        WhileOpen.Subscribe<CloseUGuiFormEventArgs>(OnCloseUGuiForm);
        // Keeps the countdown for new suggestions moving while the form is open.
        WhileOpen.Repeat(1, RefreshPage);
        OpenRedDot(0, "IntimacyLevel");
        OpenRedDot(2, "ApplyList");
        CheckGuides();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        // Late answers now find no matching page and are dropped. It also makes the next opening
        // count as a change of page, which resets the search and shows the stored list first.
        curPageType = FriendItemType.None;
        m_List.SetCount(0);
        m_Visitors.SetCount(0);
        base.OnClose(isShutdown, userData);
    }

    private void OpenRedDot(int tab, string path) =>
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam((UINode)m_Tabs.Children[tab], path) { StartNode = Friends.StartNode, Corner = new Vector2(-4, -8) }
        );

    // Called when the form shows again after a visit.
    protected override void OnEnable()
    {
        base.OnEnable();
        // After a close curPageType is None, so this does nothing until a page has been chosen.
        Refresh(FriendItemType.FriendsList);
    }

    private void BuildFooters()
    {
        // The count and the search row take turns in this footer: Show displays the count normally
        // and the search row in manage mode.
        m_Footers[0] = Ui.Row(
            Ui.Text("", Role.Soft).As(out m_FriendCount),
            Ui.Row(
                    new InputField(Texts.Get("Common/NameOrNumber")).As(out m_UidInputForFriend).Flexible(),
                    Ui.Button(Texts.Get("Common/Btn/Search"), Theme.Calm, SeachFriendsBtnOnClick).Sized(120, 60)
                )
                .As(out m_FriendFilter)
                .Flexible(),
            Ui.Spacer(),
            Ui.Button(Texts.Get("Common/Btn/Manage"), Theme.Calm, () => Manage(true)).As(out m_ManageBtn).Sized(140, 60),
            Ui.Button(Texts.Get("Common/Btn/Done"), Theme.Go, () => Manage(false)).As(out m_OutManageBtn).Sized(140, 60)
        );
        // The button and the countdown have the same size and replace each other, so the row does
        // not shift.
        m_Footers[1] = Ui.Row(
            new InputField(Texts.Get("Common/NameOrNumber")).As(out m_UidInput).Flexible(),
            Ui.Button(Texts.Get("Common/Btn/Search"), Theme.Calm, SearchBtnOnClick).Sized(130, 60),
            Ui.Button(Texts.Get("Common/Btn/ShowOthers"), Theme.Go, RefreshBtnOnClick).As(out m_RecommendBtn).Sized(150, 60),
            Ui.Text("", Role.Soft, 0.5f).As(out m_RecommendRefeshTxt).Sized(150, 60)
        );
        m_Footers[2] = Ui.Row(
            Ui.Text("", Role.Soft).As(out m_ApplyCount),
            Ui.Spacer(),
            Ui.Row(
                    Ui.Button(Texts.Get("Common/Btn/IgnoreAll"), Theme.Calm, () => AnswerAll(false)).Sized(176, 60),
                    Ui.Button(Texts.Get("Common/Btn/LetAllIn"), Theme.Go, () => AnswerAll(true)).Sized(176, 60)
                )
                .As(out m_BtnContent)
        );
        m_Footers[3] = Ui.Row(Ui.Text(Texts.Get("UI/Friends/CharactersNote"), Role.Soft));
        m_UidInput.Submitted += _ => SearchBtnOnClick();
        m_UidInputForFriend.Submitted += _ => SeachFriendsBtnOnClick();
        m_UidInputForFriend.Changed += text =>
        {
            // Clearing the box brings the whole list back at once. Other text waits for the search
            // button or for submitting.
            if (text == "")
            {
                UpdateAdapterList(FriendItemType.FriendsList);
            }
        };
    }

    private void BuildEmpty()
    {
        m_Empty[0] = Ui.EmptyState(
            new ElfView(Species.Skeinlet, ElfBody.Idle, 230),
            Texts.Get("UI/Friends/NoFriends"),
            Ui.Button(Texts.Get("UI/Friends/Neighbours"), Theme.Go, () => ((Toggle)m_Tabs.Children[1]).IsOn = true).Named("BtnMeet")
        );
        m_Empty[1] = Ui.EmptyState(new ElfView(Species.Foxglove, ElfBody.Idle, 230), Texts.Get("Common/NobodyFound"));
        m_Empty[2] = Ui.EmptyState(new ElfView(Species.Sootsel, ElfBody.Idle, 230), Texts.Get("Common/NobodyAtDoor"));
        m_Empty[3] = Ui.EmptyState(new ElfView(Species.Flurrykin, ElfBody.Idle, 230), Texts.Get("UI/Friends/NoVisitors"));
    }

    /// <summary>
    /// Loads a page again only if it is the open one. Other pages ask for their data when their tab
    /// is chosen.
    /// </summary>
    private void Refresh(FriendItemType page)
    {
        if (curPageType == page)
        {
            RequestPageInfo(page);
        }
    }

    private void RequestPageInfo(FriendItemType page)
    {
        if (curPageType != page)
        {
            // Must come before Show, which reads curPageType to choose the footer, the list and
            // the empty state.
            curPageType = page;
            m_UidInput.Value = "";
            m_IsSearching = false;
            // The stored list may be out of date or not loaded yet, so isKnown is false and an
            // empty one does not yet claim that nobody is there.
            Show(PeopleOn(page), isKnown: false);
        }

        switch (page)
        {
            case FriendItemType.FriendsList:
                Friends.C_FRIEND_LIST(() => UpdateAdapterList(page));
                break;
            // Suggestions are read only when none are stored. Otherwise the stored ones are shown
            // again, and the player asks for others with the button.
            case FriendItemType.FriendsScearch when Friends.RecommendList.Count == 0:
                Friends.ReadSuggestions(() => UpdateAdapterList(page));
                break;
            case FriendItemType.FriendsScearch:
                UpdateAdapterList(page);
                break;
            case FriendItemType.FriendsApply:
                Friends.C_FRIEND_APPLY_LIST(() => UpdateAdapterList(page));
                break;
            case FriendItemType.FriendsVisitor:
                Friends.C_FRIEND_VISITORS_INFO(ShowVisitors);
                break;
        }
    }

    // The player may have opened another page before the answer came.
    private void UpdateAdapterList(FriendItemType page)
    {
        // The form may also have closed in the meantime.
        if (Available && curPageType == page)
        {
            Show(PeopleOn(page));
        }
    }

    private IReadOnlyList<USER_LIST_PROFILE_INFO> PeopleOn(FriendItemType page) =>
        page switch
        {
            FriendItemType.FriendsList => FindFriends(),
            FriendItemType.FriendsScearch => m_IsSearching ? Friends.SearchList : Friends.RecommendList,
            FriendItemType.FriendsApply => Friends.ApplyList,
            _ => [],
        };

    private void Show(IReadOnlyList<USER_LIST_PROFILE_INFO> people, bool isKnown = true)
    {
        // The list is copied, because the manager changes its own.
        curUserInfoList = [.. people];
        // The list keeps its place if the same players are shown again. Suggestions always begin at the top, since they are other players
        // each time.
        var listed = (curPageType, m_UidInputForFriend.Value);
        // The search text is part of the comparison, so a new search among friends starts at the
        // top, while a refresh after a deletion keeps the place.
        m_List.SetCount(people.Count, listed == m_Listed && curPageType != FriendItemType.FriendsScearch);
        m_Listed = listed;
        ShowPage(isKnown && people.Count == 0);
        // The count is that of the list shown, which a search can shorten. Searching friends needs
        // manage mode, and there this label is hidden, so the player sees the full number.
        m_FriendCount.Value = $"{Texts.Get("UI/Friends/FriendsNum")}{people.Count}/{FriendMax}";
        m_ApplyCount.Value =
            $"{Texts.Get("UI/Friends/FriendsQuestNum")}{people.Count}/{GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.FriendApplyLimit}";
        m_BtnContent.ActiveSelf = people.Count > 0;
        bool isManaged = Friends.isManageMode;
        // Managing needs at least one friend. The button for leaving it does not depend on the
        // count, so a search that finds nobody cannot lock the player in.
        m_ManageBtn.ActiveSelf = !isManaged && people.Count > 0;
        m_OutManageBtn.ActiveSelf = isManaged;
        m_FriendFilter.ActiveSelf = isManaged;
        m_FriendCount.ActiveSelf = !isManaged;
        RefreshPage();
    }

    private void ShowVisitors(IReadOnlyList<FRIEND_VISITORS_LIST> visitors)
    {
        if (Available && curPageType == FriendItemType.FriendsVisitor)
        {
            // Refilled before SetCount, because the rows read this list by index.
            visitorItmeList.Clear();
            // The newest visits come first, and a CreateAt of 0 goes before them all: 1600, 0 and
            // 1700 become 0, 1700, 1600. Equal times keep the order in which they arrived.
            visitorItmeList.AddRange(visitors.OrderByDescending(static each => each.CreateAt == 0 ? int.MaxValue : each.CreateAt));
            m_Visitors.SetCount(visitorItmeList.Count);
            ShowPage(visitorItmeList.Count == 0);
        }
    }

    private void ShowPage(bool isEmpty)
    {
        // If the player has friends, an empty list means that a search has found nobody.
        int page = (int)curPageType - 1;
        // With 5 friends and a search without a match, page 0 borrows empty state 1, which says
        // that nobody was found. Without friends it keeps its own, with the button that leads to
        // the neighbours.
        int empty = page == 0 && Friends.FriendsCount > 0 ? 1 : page;
        for (int i = 0; i < m_Footers.Length; i++)
        {
            m_Footers[i].ActiveSelf = i == page;
            m_Empty[i].ActiveSelf = i == empty && isEmpty;
        }

        bool areVisitors = curPageType == FriendItemType.FriendsVisitor;
        // At most one of the two lists is active, and neither when the empty state shows.
        m_List.ActiveSelf = !isEmpty && !areVisitors;
        m_Visitors.ActiveSelf = !isEmpty && areVisitors;
    }

    // Finds friends by their id or a part of their name.
    private IReadOnlyList<USER_LIST_PROFILE_INFO> FindFriends()
    {
        // Outside manage mode the text is ignored, so the full list is returned.
        string text = Friends.isManageMode ? m_UidInputForFriend.Value : "";
        return text == ""
            ? Friends.FriendsList
            :
            [
                .. Friends.FriendsList.Where(friend =>
                    $"{friend.UserId}" == text || friend.NickName.Contains(text, StringComparison.OrdinalIgnoreCase)
                ),
            ];
    }

    private void Manage(bool isManaged)
    {
        // Set before the list is updated, since both FindFriends and Show read it.
        Friends.isManageMode = isManaged;
        // An old search must not narrow the list when the mode is entered again.
        m_UidInputForFriend.Value = "";
        UpdateAdapterList(FriendItemType.FriendsList);
    }

    private void SeachFriendsBtnOnClick()
    {
        if (HasText(m_UidInputForFriend))
        {
            UpdateAdapterList(FriendItemType.FriendsList);
        }
    }

    private void SearchBtnOnClick()
    {
        if (HasText(m_UidInput))
        {
            // Must be set before the answer comes, so that PeopleOn picks SearchList. Until then
            // the previous rows stay on screen.
            m_IsSearching = true;
            Friends.C_FRIEND_SEARCH_LIST(m_UidInput.Value, () => UpdateAdapterList(FriendItemType.FriendsScearch));
        }
    }

    /// <summary>
    /// Tells the player when nothing was typed and returns false, so callers just stop. Only an
    /// empty text fails; a single space passes.
    /// </summary>
    private static bool HasText(InputField input)
    {
        if (input.Value == "")
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NothingTyped);
        }

        return input.Value != "";
    }

    private void RefreshBtnOnClick()
    {
        // Leaves the search, so that the answer shows suggestions again.
        m_IsSearching = false;
        Friends.RefreshSuggestions(() => UpdateAdapterList(FriendItemType.FriendsScearch));
        // Updates the button and the countdown now instead of at the next tick.
        RefreshPage();
    }

    private void RefreshPage()
    {
        // If the next refresh is allowed at 1030 and it is 1000 now, 30 is left and the countdown
        // shows. At 0 or below the button takes its place.
        long left = Friends.NextCanRefreshTime - TimeUtility.GetClientEpochTimestamp();
        m_RecommendBtn.ActiveSelf = left < 1;
        m_RecommendRefeshTxt.ActiveSelf = left >= 1;
        m_RecommendRefeshTxt.Value = Texts.Get("Time/Seconds", left);
    }

    /// <summary>
    /// Takes the key of a text, not the text itself. The message appears even if the player has
    /// moved to another page, while the reload happens only on the requests page.
    /// </summary>
    private void OnDecided(string words)
    {
        Refresh(FriendItemType.FriendsApply);
        TipsForm.ShowMessage(Texts.Get(words));
    }

    /// <summary>
    /// Nothing is sent until the player confirms. The answer goes out once for all requests, with 0
    /// in place of a single player's id. When accepting, the returned count picks the message: 3
    /// with 5 requests in ApplyList says that some were accepted, and 5 says that all were.
    /// </summary>
    private void AnswerAll(bool isAccepted) =>
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Mode = DialogButtons.CancelConfirm,
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get(isAccepted ? "UI/Friends/AcceptAllText" : "UI/Friends/RefuseAllText"),
                OnClickConfirm = _ =>
                    Friends.C_FRIEND_APPLY_AUTH(
                        0,
                        isAccepted ? FriendRules.AcceptAll : FriendRules.IgnoreAll,
                        count =>
                            OnDecided(
                                !isAccepted ? "Tips/RefuseAllFriends"
                                : count < Friends.ApplyList.Count ? "Tips/AcceptSomeFriends"
                                : "Tips/AccpetAllFriends"
                            )
                    ),
            }
        );

    // The friends guide needs a player who has chosen a name.
    private static void CheckGuides()
    {
        var guides = GuideManager.Instance;
        // JustCheckGuide comes first so that the name count can be tested before CheckGuide is
        // called. A player who fails either test gets the finger guide instead, provided the
        // friend list is empty.
        if (
            guides.JustCheckGuide(GuideID.ModelGuide_Friends_Plot, GuideID.ModelGuide_Friends) != GuideID.None
            && UserDataManager.Instance.GetNickNameModifyCount() == 0
        )
        {
            guides.CheckGuide(GuideID.ModelGuide_Friends_Plot, GuideID.ModelGuide_Friends);
        }
        else if (Friends.FriendsList.Count == 0)
        {
            guides.CheckGuide(GuideID.ModelGuide_Friends_Finger);
        }
    }

    private static void OnGuideEvent(GuideEventArgs e)
    {
        // Second step of the chain: once the plot guide is done, the form for choosing a name
        // opens.
        if (e is { GuideMonment: GuideMonment.GuideDone, GuideID: GuideID.ModelGuide_Friends_Plot })
        {
            GameEntry.UI.OpenUIForm(UIFormId.ModifyNickNameForm, userData: false);
        }
    }

    private static void OnCloseUGuiForm(CloseUGuiFormEventArgs e)
    {
        // Last step: closing the name form leads to the finger guide, whether or not a name was
        // chosen, as the result is not looked at.
        if (e.UIFormId == UIFormId.ModifyNickNameForm)
        {
            GuideManager.Instance.CheckGuide(GuideID.ModelGuide_Friends_Finger);
        }
    }
}
