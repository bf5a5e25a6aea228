/*
 * Offers two pages, one to find a club in a list and one to design and found a new club. The list
 * shows either the manager's recommendations or its search results, both passed through
 * UpdateAdapterList. Joining at once, an accepted request and founding all end in EnterClub, which
 * opens the club and closes this form when the next one is open. A timer event keeps the button
 * for other suggestions in step with its waiting time.
 */
using Club;

namespace Vantry.Game;

/// <summary>Lets the player join or found a club.</summary>
public sealed class SocialClubStartForm : UGuiForm
{
    /// <summary>
    /// How many characters of the player's nickname go into the suggested club name.
    /// </summary>
    private const int c_NameLength = 6;
    private const float c_AnswerSeconds = 10;

    /// <summary>
    /// Sorted copy of the clubs shown. Bind looks them up by index.
    /// </summary>
    private readonly List<CLUB_LIST_PROFILE_INFO> curList = [];
    private ScenePage m_Page = null!;
    private LinearBox m_Tabs = null!;
    private UINode listPage = null!;
    private UINode createPage = null!;
    private UINode NoResultObj = null!;
    private ListView scearchAdapter = null!;
    private InputField m_ClubIdInput = null!;
    private TextButton RecommendBtn = null!;
    private ClubSignboard m_Sign = null!;

    private static SocialClubMgr Clubs => SocialClubMgr.Instance;

    protected override UINode Build()
    {
        var hall = SocialPlaces.Boathouse(Theme.Calm).Stretched(0, 780);
        m_Page = new ScenePage(Texts.Get("UI/Guild/Tab/Join"), hall, 850)
        {
            MinHeight = 460,
            MaxZoom = 1,
            Close = Close,
        };
        // The offsets hang the badges like a garland. For i = 0 they are -291 and -130, for i = 3
        // they are 0 and about -192, and for i = 6 they are 291 and about -131. The row is centred
        // for seven badges, so another count needs other numbers.
        for (int i = 0; i < ClubRules.BadgeCount; i++)
        {
            // Decorates the hall with a row of badges.
            hall.Add(
                new SocialClubIcon(92, i + 1).AtAnchor(0.5f, 1, -291 + i * 97, -130 - MathF.Sin(i * 0.52f) * 62).Bobbing(4, 2 + i * 0.17f)
            );
        }

        m_Page.Scene.With(
            new ElfView(Species.Skeinlet, ElfBody.Idle, 220).StandingAt(270, 474),
            new ElfView(Species.Finnikin, ElfBody.Cute, 220).StandingAt(480, 474)
        );
        m_Tabs = m_Page.AddTabs(
            0,
            ShowPage,
            ("UserInfo/help", Texts.Get("UI/Guild/FindOne")),
            ("UserInfo/edit", Texts.Get("UI/Guild/StartOne"))
        );
        scearchAdapter = new ListView(() => new SocialClubSearchHolder(ShowInfoCallback, JoinCallback), Bind)
        {
            CellSize = new Vector2(0, SocialClubSearchHolder.c_Height),
            ContentPadding = new Padding(0, 8, 12, 6),
            SizesToContent = true,
        };
        listPage = Ui.Column(
            scearchAdapter.Flexible(),
            Ui.EmptyState(new ElfView(Species.Skeinlet, ElfBody.Idle, 220), Texts.Get("Common/NobodyFound")).As(out NoResultObj).Flexible(),
            Ui.Row(
                    new InputField(Texts.Get("Common/NameOrNumber")).As(out m_ClubIdInput).Flexible(),
                    Ui.Button(Texts.Get("Common/Btn/Search"), Theme.Calm, SearchBtnOnClick).Named("SearchBtn").Sized(140, 60),
                    Ui.Button("", Theme.Go, RefreshBtnOnClick).As(out RecommendBtn).Sized(140, 60)
                )
                .Sized(0, 62)
        );
        // Enter in the field does the same as the search button.
        m_ClubIdInput.Submitted += _ => SearchBtnOnClick();
        int cost = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CreateGuildCost;
        createPage = Ui.Column(
            new ClubSignboard(0).As(out m_Sign),
            Ui.Spacer(),
            Ui.Text(Texts.Get("UI/Friends/CharactersNote"), Role.Tiny, 0.5f),
            Ui.Row(
                    Ui.Button("", Theme.Buy, CreateOnClick)
                        .ShowPrice($"{Texts.Get("UI/Guild/Create")}  ×{cost}", (int)CurrencyType.Diamond, cost)
                        .Named("CreateBtn")
                        .Sized(420, 84)
                )
                .Sized(0, 90)
        );
        ((LinearBox)createPage.Children[^1]).MainAlign = Align.Center;
        m_Page.SetContent(Ui.Column(listPage.Flexible(), createPage.Flexible()));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The cut comes before the filter: if two of the first six characters aren't allowed, four
        // remain, and later ones don't move up.
        string name = string.Concat(UserDataManager.Instance.GetNickName().Take(c_NameLength).Where(ProfileRules.IsNameLetter));
        // Fills the sign anew at each opening, so a design left from last time is replaced by the
        // suggestion.
        m_Sign.Show(1, Texts.Get("UI/Guild/SuggestedName", name), -1, "", ClubRules.JoinAtOnce, ClubRules.President);
        m_ClubIdInput.Value = "";
        ((Toggle)m_Tabs.Children[0]).SetSilently(true);
        ShowPage(0);
        UpdateAdapterList(Clubs.RecommendList);
        // Called once by hand so that the button has its label before the first tick.
        CountDown();
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => CountDown());
        WhileOpen.Subscribe<ClubApplyPassEventArgs>(_ =>
        {
            if (ActiveSelf)
            {
                EnterClub();
            }
            else
            {
                // The form closes when the player visits another island.
                Close();
            }
        });
        // Asks regularly for answers to the player's requests. This form hears of an acceptance
        // through ClubApplyPassEventArgs above.
        WhileOpen.Repeat(c_AnswerSeconds, static () => Clubs.ReadAnswers());
        // The clubs and their order stay the same. Binding the rows again lets each pick its
        // button by the club's new status.
        Follow<ClubApplicationEventArgs>(scearchAdapter.Rebind);
    }

    private void ShowPage(int page)
    {
        listPage.ActiveSelf = page == 0;
        createPage.ActiveSelf = page == 1;
        m_Page.Sign.SetTitle(Texts.Get(page == 0 ? "UI/Guild/Tab/Join" : "UI/Guild/Tab/Create"));
    }

    /// <summary>
    /// Pass the manager's own list, not a copy: the last step compares it by reference with the
    /// search results. After a search the button for other clubs is shown in any case, so the
    /// player can get back to the suggestions; otherwise it needs a list of at least the maximum
    /// length.
    /// </summary>
    private void UpdateAdapterList(List<CLUB_LIST_PROFILE_INFO> clubs)
    {
        if (!Available)
        {
            return;
        }

        curList.Clear();
        // Sorts into the form's own list, which leaves the manager's order alone.
        curList.AddRange(clubs.OrderByDescending(static club => club.Level).ThenByDescending(static club => club.Popularity));
        scearchAdapter.ActiveSelf = curList.Count > 0;
        NoResultObj.ActiveSelf = curList.Count == 0;
        scearchAdapter.SetCount(curList.Count);
        // If all clubs are shown, there are no others.
        RecommendBtn.ActiveSelf = clubs == Clubs.SearchList || clubs.Count >= ClubRules.MaxSearchResults;
    }

    private void Bind(UINode cell, int index) => ((SocialClubSearchHolder)cell).UpdateData(curList[index]);

    private void CountDown()
    {
        // Seconds until new suggestions may be requested. With the next time at 1030 and the clock
        // at 1000 the button is off and shows 30; from 0 downwards it is on.
        long left = Clubs.NextCanRefreshTime - TimeUtility.GetClientEpochTimestamp();
        if (left > 0)
        {
            RecommendBtn.IsEnabled = false;
            RecommendBtn.Color = Theme.Off;
        }
        else
        {
            RecommendBtn.IsEnabled = true;
            RecommendBtn.Color = Theme.Go;
        }

        string label = left > 0 ? Texts.Get("Time/Seconds", left) : Texts.Get("Common/Btn/ShowOthers");
        // This runs at each tick, so the label is set just when its text differs.
        if (RecommendBtn.Label != label)
        {
            RecommendBtn.Label = label;
        }
    }

    private void RefreshBtnOnClick() =>
        Clubs.RefreshSuggestions(() =>
        {
            UpdateAdapterList(Clubs.RecommendList);
            // The button turns grey at once instead of at the next tick.
            CountDown();
        });

    private void SearchBtnOnClick()
    {
        // Blanks alone count as nothing typed, and no request is sent.
        if (m_ClubIdInput.Value.Trim() == "")
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NothingTyped);
            return;
        }

        Clubs.C_CLUB_SEARCH(m_ClubIdInput.Value.Trim(), () => UpdateAdapterList(Clubs.SearchList));
    }

    /// <summary>
    /// The info form gets both the detailed reply and the entry from the list.
    /// </summary>
    private void ShowInfoCallback(CLUB_LIST_PROFILE_INFO club) =>
        Clubs.C_CLUB_DETAIL_INFO(
            club.ClubId,
            reply => GameEntry.UI.OpenUIForm(UIFormId.SocialClubInfoForm, new SocialClubInfoFormParam(reply.Info, club))
        );

    private void JoinCallback(CLUB_LIST_PROFILE_INFO club) =>
        Clubs.C_CLUB_APPLY(
            club.ClubId,
            type =>
            {
                // For another type the request still awaits an answer, so the player stays here.
                if (type == ClubRules.JoinAtOnce)
                {
                    EnterClub();
                }
            }
        );

    private void CreateOnClick()
    {
        // The price is checked before the name, so a player who fails both hears about the
        // diamonds first. The request is sent after both checks, and EnterClub runs as its
        // callback.
        if (UserDataManager.Instance.GetDiamond() < GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CreateGuildCost)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NotEnoughDiamonds"));
        }
        else if (!ClubRules.IsValidName(m_Sign.ClubName))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/GuildNameIllegality"));
        }
        else
        {
            Clubs.C_CREATE_CLUB(m_Sign.ClubName, m_Sign.BadgeId, m_Sign.TagId, m_Sign.Description, m_Sign.JoinType, EnterClub);
        }
    }

    private void EnterClub()
    {
        // Replies may come when the form is no longer available, and then they must not open a
        // club.
        if (Available)
        {
            // OpenClub names the form to open. This form doesn't close here but in the callback,
            // which SocialClubMainForm runs in its OnOpen, so there is no gap between the two.
            Clubs.OpenClub(form =>
                GameEntry.UI.OpenUIForm(
                    form,
                    new SocialClubMainFormParam(() =>
                    {
                        // The player may be reading about another club.
                        GameEntry.UI.CloseUIForm(UIFormId.SocialClubInfoForm);
                        Close();
                    })
                )
            );
        }
    }
}
