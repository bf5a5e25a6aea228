/*
 * Plays clubs through the forms and through SocialClubMgr, from founding and joining to the weekly
 * contest and leaving. The player taps or calls a method of Clubs, and the test waits until the
 * client's state or a form shows the outcome. Other people act inside ActOnServer, where
 * Feature.Answer hands the server a request in their name, so the player learns of it just as from
 * a neighbour. Helpers such as LetIn, Expel and Leave do this for the common cases. The tests rely
 * on how certain clubs behave: 1001 and 1007 take people at once, 1002 answers later, 1003 refuses
 * and 1004 is full.
 */
using Google.Protobuf;
using Vantry.Config;
using Vantry.Engine;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class ClubsTest : PlayTest
{
    /// <summary>
    /// The client's manager, asked for anew at each use. The server has a class of the same name,
    /// which is written with its namespace throughout.
    /// </summary>
    private static SocialClubMgr Clubs => SocialClubMgr.Instance;

    [Fact]
    public void A_player_founds_a_club_gives_rows_and_leaves()
    {
        EnterIslandAfter(static player =>
        {
            // Founding costs 100 diamonds, so the 500 given below become the 400 that are checked
            // once the club is there.
            player.Data.Level = 20;
            player[CurrencyType.Wood] = 900;
            player[CurrencyType.Diamond] = 500;
        });
        Hand.Wait(2);
        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubStartForm);
        Hand.WaitForNode("Teapot Crew");
        Hand.Wait(1);
        Hand.Tap("Start one");
        Hand.Wait(0.5f);
        Hand.Tap("clubName");
        Hand.WaitForNode("SocialClubEditorSubForm");
        Hand.Wait(1);
        Hand.Tap("InputField");
        // Twelve strokes empty the field if the suggested name has up to twelve letters. A longer
        // one would leave a rest in front of the new name.
        for (int i = 0; i < 12; i++)
        {
            Hand.Press(Key.Backspace);
        }

        Hand.Type("찻잔클럽");
        Hand.Tap("SaveBtn");
        Hand.Wait(1);
        Hand.Tap("CreateBtn");
        Hand.WaitForNode("SocialClubMainForm");
        // The club's form opens before the first one has gone, so its presence alone doesn't show
        // that the change is complete.
        Hand.WaitFor("the first form to close", static () => !GameEntry.UI.HasUIForm(UIFormId.SocialClubStartForm));
        Hand.Wait(1);
        Assert.Equal(
            ("찻잔클럽", 400, ClubRules.President),
            (UserDataManager.Instance.GetSocialClubName(), UserDataManager.Instance.GetDiamond(), Clubs.Position)
        );

        Hand.Tap("Give");
        Hand.WaitForNode("SocialClubDevoteForm");
        Hand.Wait(1);
        Hand.Tap("200");
        // The tap on 200 adds 10 to the club's experience and uses one of the day's three gifts,
        // which is why 2/3 are left below.
        Hand.WaitFor("the gift to count", static () => Clubs.SelfClubInfo?.LevelExp == 10);
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(0.5f);
        Hand.WaitForNode("Left today 2/3");
        GameEntry.UI.CloseUIForm(UIFormId.SocialClubDevoteForm);
        Hand.Wait(0.5f);

        // A task is taken, done on the island, and handed in.
        Hand.Tap("CompeteEnter");
        Hand.WaitForNode("ClubCompeteForm");
        Hand.Wait(1);
        Hand.Tap("ClubCompeteTaskItem");
        Hand.Wait(1);
        // Somebody takes another one, and the player reads on.
        var other = Clubs.CompeteTaskDic[7].Clone();
        // The changes are made to a clone. On the entry itself they would fulfil the wait below at
        // once, before any message had arrived.
        other.UserId = 900003;
        other.HeadId = 801005;
        other.HeadFrameId = 802001;
        ActOnServer(player => player.Pushes.Add(other));
        Hand.WaitFor("the news", static () => Clubs.CompeteTaskDic[7].UserId > 0);
        // The details of the chosen task have to be open still, though the board was changed by
        // the news about another one. No task is tapped again before this.
        Hand.Tap("UI/GuildCompete/TakeTask");
        Hand.WaitFor("the task", static () => Clubs.CurSelfTask != null);
        // It is still there after a break.
        EnterIsland();
        Hand.Wait(2);
        Assert.Equal("찻잔클럽", Clubs.SelfClubInfo?.Name);
        Hand.Tap("ClubCompeteEnter");
        Hand.WaitForNode("ClubCompeteForm");
        Hand.Wait(1);
        // The deed is done while the contest's form is open, so the button for handing in has to
        // appear without opening it again.
        DoTask();
        Hand.Wait(1);
        Hand.Tap("UI/GuildCompete/HandIn");
        // TaskCount says how many tasks are left: one of five has been handed in, so it is 4.
        Hand.WaitFor("the points", static () => Clubs.SelfClubCompeteInfo is { TaskCount: 4, MyScore: > 0 });
        Assert.Null(Clubs.CurSelfTask);
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        // The contest is counted.
        Clubs.SelfClubInfo!.CompetitionStatus = ClubRules.ContestFinished;
        // The contest's end is set on the client alone, and the event makes the forms look at it.
        // The open form has to close by itself.
        GameEntry.Event.Fire(this, ClubRefreshEventArgs.Create());
        Hand.WaitFor("the end", static () => !GameEntry.UI.HasUIForm(UIFormId.ClubCompeteForm));
        Hand.Wait(1);

        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubMainForm);
        Hand.WaitForNode("SocialClubMainForm");
        Hand.Wait(1);
        Hand.Tap("The rules");
        Hand.WaitForNode("SocialClubEditorForm");
        Hand.Wait(1);
        Hand.Tap("LevelClub");
        Assert.Contains("This week's contest isn't over.", FormText.Of(Hand.WaitForNode("DialogForm")), StringComparison.Ordinal);
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        // Leaving must clear three things: the id kept with the user's data, the club's own data
        // and the tasks of the contest. The main form may go a little later, so it is checked
        // after another second.
        Hand.WaitFor(
            "no club",
            static () => UserDataManager.Instance.GetSocialClubID() == 0 && Clubs.SelfClubInfo == null && Clubs.CompeteTaskDic.Count == 0
        );
        Hand.Wait(1);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.SocialClubMainForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_club_that_was_founded_to_ask_it_for_help_is_asked_and_invites_others()
    {
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.Diamond]) = (20, 500));
        GameEntry.UI.OpenUIForm(UIFormId.ShareToChatForm, new ShareToChatParam(ShareModel.FriendTree));
        Hand.Tap("Find one");
        Hand.WaitForNode("Teapot Crew");
        Hand.Wait(1);
        Hand.Tap("Start one");
        Hand.Wait(0.5f);
        Hand.Tap("CreateBtn");
        Hand.WaitFor(
            "the first form to close",
            static () => GameEntry.UI.HasUIForm(UIFormId.SocialClubMainForm) && !GameEntry.UI.HasUIForm(UIFormId.SocialClubStartForm)
        );
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.SocialClubMainForm);
        // The form for sharing lay below all the time. Once the club's form is closed, it has to
        // offer the new club in place of the search for one.
        Hand.WaitForNode("ShareClub");
        Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form));
        Hand.WaitForNode("SocialClubMainForm");
        Hand.Wait(1);
        Hand.Tap("Invite");
        Hand.WaitForNode("ShareWorld");
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_president_lets_somebody_in_renames_and_raises_the_club_and_hands_over_the_bell()
    {
        const int guest = 900001;
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.Diamond]) = (20, 500));
        // The callback is the sign that the founding has been answered. The club must exist before
        // OpenClub, or that would lead elsewhere.
        bool isFounded = false;
        Clubs.C_CREATE_CLUB("Kettle", 1, 0, "", ClubRules.JoinByApplication, () => isFounded = true);
        Hand.WaitFor("the club", () => isFounded);
        Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form));
        Hand.WaitForNode("SocialClubMainForm");
        Hand.Wait(1);
        Knock(guest);
        Hand.WaitFor("somebody at the door", static () => Clubs.ApplyList.Count == 1);
        Assert.Equal(1, GameEntry.RedDot.GetOrAddNode("SocialClub.Apply").Value);
        // He is let in elsewhere, and comes back.
        ActOnServer(static player =>
            Vantry.Server.Feature.Answer(
                player.People[guest],
                Vantry.Protocol.MessageTypes.IdOf<Club.C_CLUB_APPLY>(),
                new Club.C_CLUB_APPLY { ClubId = 1007 }.ToByteArray()
            )
        );
        // The guest has joined club 1007 meanwhile, and the server takes back his request here.
        // The list and the red dot are waited for together, since a dot without anybody behind it
        // would send the president looking for nothing.
        Hand.WaitFor(
            "nobody at the door",
            static () => Clubs.ApplyList.Count == 0 && GameEntry.RedDot.GetOrAddNode("SocialClub.Apply").Value == 0
        );
        // Knock makes him leave the other club first. He can be seen at the door again, which
        // shows that the earlier request hasn't left a trace.
        Knock(guest);
        Hand.WaitFor("him again", static () => Clubs.ApplyList.Count == 1);
        Clubs.C_CLUB_AUTH_APPLY(guest, ClubRules.Accept, static () => { });
        Hand.WaitFor("two members", static () => Clubs is { SelfClubInfo.UserList.Count: 2, ApplyList.Count: 0 });
        Assert.Equal(0, GameEntry.RedDot.GetOrAddNode("SocialClub.Apply").Value);
        CheckMainForm();

        Clubs.C_CLUB_UPDATE_name("Teacosy", static _ => { });
        Hand.WaitForNode("Teacosy");
        // From 500 diamonds, 100 went into founding and 50 into the new name, which leaves 350.
        Assert.Equal(350, UserDataManager.Instance.GetDiamond());
        ActOnServer(static player => Vantry.Server.Clubs.Of(player)!.Exp = 430);
        // The experience was changed directly on the server, which tells nobody, so the client has
        // to ask. The level takes 400 of the 430, and 30 are carried over.
        Clubs.C_CLUB_INFO();
        Hand.WaitFor("enough learned", static () => GameEntry.RedDot.GetOrAddNode("SocialClub.LevelUp").Value == 1);
        Clubs.C_CLUB_UP_LEVEL(static () => { });
        Hand.WaitFor("the next level", static () => Clubs.SelfClubInfo is { Level: 2, LevelExp: 30 });
        Assert.Equal(0, GameEntry.RedDot.GetOrAddNode("SocialClub.LevelUp").Value);
        CheckMainForm();

        // Whoever knocks now is no longer hers to let in.
        Knock(guest + 1);
        Hand.WaitFor("another one at the door", static () => GameEntry.RedDot.GetOrAddNode("SocialClub.Apply").Value == 1);
        // Somebody still waits at the door when the office changes hands. The dot has to go
        // nevertheless, because a member can't let anyone in.
        Clubs.C_CLUB_UPDATE_POSITION(guest, ClubRules.President, static (_, _) => { });
        Hand.WaitFor(
            "another president",
            static () =>
                Clubs is { Position: ClubRules.Member }
                && Clubs.SelfClubInfo!.UserList.Single(static member => member.UserId == guest).Position == ClubRules.President
        );
        Assert.Equal(0, GameEntry.RedDot.GetOrAddNode("SocialClub.Apply").Value);
        CheckMainForm();
        // Until the bell comes back.
        ActOnServer(static player =>
            Vantry.Server.Feature.Answer(
                player.People[guest],
                Vantry.Protocol.MessageTypes.IdOf<Club.C_CLUB_UPDATE_POSITION>(),
                new Club.C_CLUB_UPDATE_POSITION { UpdateUserId = player.UserId, Position = ClubRules.President }.ToByteArray()
            )
        );
        // Nobody has knocked anew, so the 1 stands for the person who was waiting before. The
        // client has to learn of the request again together with the office.
        Hand.WaitFor(
            "the bell, and who is at the door",
            static () => Clubs.Position == ClubRules.President && GameEntry.RedDot.GetOrAddNode("SocialClub.Apply").Value == 1
        );
        Assert.Empty(Errors);

        // Those who belong somewhere leave first.
        void Knock(int id) =>
            ActOnServer(player =>
            {
                // A member of another club couldn't apply. Leaving first lets the same person
                // knock several times in one test.
                Leave(player.People[id]);
                Vantry.Server.Feature.Answer(
                    player.People[id],
                    Vantry.Protocol.MessageTypes.IdOf<Club.C_CLUB_APPLY>(),
                    new Club.C_CLUB_APPLY { ClubId = Vantry.Server.Clubs.Of(player)!.Id }.ToByteArray()
                );
            });
    }

    // It shows what it would show if it were opened now.
    private void CheckMainForm()
    {
        Hand.Wait(1);
        // The text of the form that has been open through all the changes is kept, and the form is
        // then closed and opened again. Both texts have to be equal, so a label that some change
        // forgot to refresh is found without naming it.
        string seen = FormText.Of(Hand.WaitForNode("SocialClubMainForm"), isWhole: false);
        GameEntry.UI.CloseUIForm(UIFormId.SocialClubMainForm);
        Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form));
        Hand.WaitForNode("SocialClubMainForm");
        Hand.Wait(1);
        Assert.Equal(FormText.Of(Hand.WaitForNode("SocialClubMainForm"), isWhole: false), seen);
    }

    [Fact]
    public void Whoever_is_shown_the_door_stands_on_the_island_and_may_knock_elsewhere()
    {
        EnterIslandAfter(static player => player.Data.Level = 20);
        Hand.Wait(2);
        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubStartForm);
        Hand.WaitForNode("Teapot Crew");
        Hand.Wait(1);
        // Club 1001 takes the player at once, so the callback can open the main form straight
        // away.
        Clubs.C_CLUB_APPLY(1001, static _ => Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form)));
        Hand.WaitForNode("SocialClubMainForm");
        Hand.Wait(1);
        Assert.NotEmpty(Clubs.RankingList);

        // Given long ago, and nothing this week.
        ActOnServer(static player =>
            Vantry.Server.Clubs.Of(player)!.Members.Single(member => member.UserId == player.UserId).Given = 98765
        );
        // The amount 98765 was set for the total alone and is a number that nothing else on the
        // form is likely to show. It must be there at first and gone when the list switches to
        // this week.
        Hand.Open(UIFormId.SocialClubListForm);
        Hand.WaitForNode("98765");
        Hand.Wait(1);
        Hand.Tap("m_WeekSwitchBtn");
        Hand.WaitFor("this week", static () => Hand.Find("98765") == null);
        GameEntry.UI.CloseUIForm(UIFormId.SocialClubListForm);
        // The open form might still ask for something that a person without a club is refused. The
        // flag catches that, though the player would see nothing of it.
        bool isRefused = false;
        GameEntry.WebSocket.Refused += () => isRefused = true;
        Expel();
        Hand.WaitForNode("You no longer belong to Teapot Crew.");
        Hand.WaitFor("the island", static () => !GameEntry.UI.HasUIForm(UIFormId.SocialClubMainForm));
        // Requests that are under way are answered before the flag is read, or a late refusal
        // would go unnoticed.
        WaitForAnswers();
        Assert.False(isRefused);
        Assert.Equal((0, null), (UserDataManager.Instance.GetSocialClubID(), Clubs.SelfClubInfo));
        int type = 0;
        // The outcome says which way the new club took the application. JoinAtOnce proves that
        // being shown the door doesn't keep the player from joining elsewhere.
        Clubs.C_CLUB_APPLY(1007, outcome => type = outcome);
        Hand.WaitFor("another door", () => type == ClubRules.JoinAtOnce);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_club_that_was_looked_for_stands_there_alone_and_lets_the_player_in()
    {
        EnterIslandAfter(static player => player.Data.Level = 20);
        Hand.Wait(2);
        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubStartForm);
        Hand.WaitForNode("Teapot Crew");
        Hand.Wait(1);
        // There are no others to show, except after a search.
        Assert.True(Names().Length > 1 && Hand.Find("RecommendBtn") == null);
        Hand.Tap("m_ClubIdInput");
        Hand.Type("Teapot");
        Hand.Tap("SearchBtn");
        Hand.WaitFor("the one", () => Names() is ["Teapot Crew"]);
        Hand.Tap("RecommendBtn");
        Hand.WaitFor("all of them", () => Names().Length > 1 && Hand.Find("RecommendBtn") == null);
        // Nothing is typed this time, so the field has to keep the words after all the clubs were
        // shown.
        Hand.Tap("SearchBtn");
        Hand.WaitFor("the one", () => Names() is ["Teapot Crew"]);
        Hand.Tap("JoinBtn");
        // Others can still be tapped for a moment.
        bool isRefused = false;
        GameEntry.WebSocket.Refused += () => isRefused = true;
        Hand.WaitFor("the club", static () => UserDataManager.Instance.GetSocialClubID() != 0);
        // The form of the search is still there for a moment after joining. An application in that
        // time must be held back by the client, because the server would refuse it and set the
        // flag.
        Clubs.C_CLUB_APPLY(1001, static _ => { });
        Hand.WaitForNode("SocialClubMainForm");
        Assert.False(isRefused);
        Assert.Equal("Teapot Crew", UserDataManager.Instance.GetSocialClubName());
        Assert.Empty(Errors);

        // Labels of hidden rows are left out, since the list may keep rows it doesn't use. The
        // order of the result is that of FindNodes.
        static string[] Names() =>
            [
                .. Workbench
                    .MiniGamePlayer.FindNodes<Text>()
                    .Where(static text => text is { Name: "ClubName", Active: true })
                    .Select(static text => text.Value),
            ];
    }

    [Fact]
    public void Whoever_is_let_in_on_a_visit_stays_there_and_finds_the_club_at_home()
    {
        const int club = 1002;
        const int president = 900022;
        const int open = 1007;
        EnterIslandAfter(static player => player.Data.Level = 20);
        Hand.Wait(2);
        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubStartForm);
        Hand.WaitForNode("Teapot Crew");
        int type = 0;
        Clubs.C_CLUB_APPLY(club, outcome => type = outcome);
        Hand.WaitFor("the door", () => type == ClubRules.JoinByApplication);
        // The outcome alone isn't enough: the entry in the list of clubs must say so too, as the
        // buttons are drawn from it.
        Assert.Equal(ClubRules.Applied, Clubs.RecommendList.Find(static each => each.ClubId == club)!.Status);
        // He comes from another club's page.
        OpenPageOf(open);
        // The text is split into its single labels, so that "Join" must be a whole label.
        // Searching the joined text would also find it inside longer words.
        Assert.Contains("Join", FormText.Of(Hand.WaitForNode("SocialClubInfoForm")).Split(FormText.Gap));
        FriendManager.Instance.VisitFriendMap(900001, []);
        // Being on the other island takes three things: the map is loaded, its form is active, and
        // the transition no longer covers it. A message that came earlier would meet a half
        // changed scene.
        Hand.WaitFor(
            "the other island",
            static () =>
                MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true }
                && GameEntry.UI.GetUIForm(UIFormId.FriendMapForm) is { ActiveSelf: true }
                && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
        );
        // The president answers while the player is away. The news and the club's data must
        // arrive, but no form of the club may open over the visit.
        LetIn(president);
        Hand.WaitForNode("Early to Bed has let you in.");
        Hand.WaitFor("the club", static () => Clubs.SelfClubInfo?.ClubId == club);
        Hand.Wait(1);
        Assert.True(
            MapMgr.Instance.isFriendMap
                && !GameEntry.UI.HasUIForm(UIFormId.SocialClubStartForm)
                && !GameEntry.UI.HasUIForm(UIFormId.SocialClubMainForm)
        );
        Hand.Tap("BackSelfMap");
        Hand.WaitFor(
            "the way home",
            static () =>
                MapMgr.Instance is { isFriendMap: false, MapDataLoadComplete: true }
                && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
        );
        Hand.Wait(1);
        // The page of club 1007 was left open below during the visit. It has to notice that the
        // player belongs to a club now and no longer offer to join.
        Assert.DoesNotContain("Join", FormText.Of(Hand.WaitForNode("SocialClubInfoForm")).Split(FormText.Gap));
        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubMainForm);
        Hand.WaitForNode("SocialClubMainForm");
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_is_let_in_while_away_hears_of_it_on_the_island()
    {
        const int club = 1002;
        EnterIslandAfter(static player => player.Data.Level = 20);
        int type = 0;
        Clubs.C_CLUB_APPLY(club, outcome => type = outcome);
        Hand.WaitFor("the door", () => type == ClubRules.JoinByApplication);
        // The answer to the application falls into these 30 seconds, in which the player doesn't
        // look. Entering again has to bring both the news and the club.
        WallClock.Skip(TimeSpan.FromSeconds(30));
        EnterIsland();
        Hand.WaitForNode("Early to Bed has let you in.");
        Hand.WaitFor("the club", static () => Clubs.SelfClubInfo?.ClubId == club);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_was_in_the_club_before_the_line_broke_is_not_let_in_again()
    {
        const int open = 1007;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 20;
            player[CurrencyType.Diamond] = 500;
        });
        // The connection is led through a proxy, so that the test can break it and drop an answer
        // at a chosen moment.
        using var proxy = ConnectThroughProxy();
        int type = 0;
        Clubs.C_CLUB_APPLY(open, outcome => type = outcome);
        Hand.WaitFor("the club", () => type == ClubRules.JoinAtOnce && Clubs.SelfClubInfo != null);
        // The line breaks at the login, before the club's data has come.
        typeof(SocialClubMgr).GetProperty(nameof(SocialClubMgr.SelfClubInfo))!.SetValue(Clubs, null);
        // SelfClubInfo was emptied just before, so the client knows the club's id but not its
        // data. When the data comes after the reconnection, it looks like a new membership, and
        // the client must not mistake it for one.
        Reconnect(proxy);
        ExpectNoWelcome();

        bool hasLeft = false;
        Clubs.C_CLUB_LEAVE(() => hasLeft = true);
        Hand.WaitFor("the way out", () => hasLeft);
        // Founders let themselves in.
        LoseAnswer(proxy, static () => Clubs.C_CREATE_CLUB("Thimbles", 1, 0, "", ClubRules.JoinAtOnce, static () => { }));
        // The founding reached the server, but its answer was lost. The client hears of the club
        // only through its data, which must not be announced as being let in.
        ExpectNoWelcome();
        Assert.Equal("Thimbles", Clubs.SelfClubInfo!.Name);

        void ExpectNoWelcome()
        {
            // The data has to be there first, both because the name is read from it and because
            // the welcome would follow it. Half a second more gives a wrong welcome time to
            // appear.
            Hand.WaitFor("the club's data", static () => Clubs.SelfClubInfo != null);
            Hand.Wait(0.5f);
            Assert.Null(Hand.Find($"{Clubs.SelfClubInfo!.Name} has let you in."));
        }
    }

    [Fact]
    public void Whoever_is_refused_sees_it_and_may_knock_again()
    {
        const int refusing = 1003;
        EnterIslandAfter(static player => player.Data.Level = 20);
        Hand.Wait(2);
        // The refusal is seen in two ways: the first round has the page closed while the answer
        // comes and opens it afterwards, and the second keeps it open.
        for (int time = 0; time < 2; time++)
        {
            ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubStartForm);
            Hand.WaitForNode("Serious Shells");
            Hand.Wait(1);
            Clubs.C_CLUB_APPLY(refusing, static _ => { });
            // The application has to be visible in the list first, or the later wait for
            // NotApplied could be fulfilled by the state before it.
            Hand.WaitFor("the door", static () => IsKnocking(true));
            if (time == 0)
            {
                // It is seen when the page is opened again, too.
                GameEntry.UI.CloseUIForm(UIFormId.SocialClubStartForm);
            }
            else
            {
                // By now there are more clubs than the server suggests, and those without room come last.
                ActOnServer(static player =>
                {
                    var full = Vantry.Server.Clubs.Find(player, refusing);
                    // The last member is repeated until the limit for the club's level is reached,
                    // as only the number of members matters here. With a limit of 30 and 28
                    // members, two would be added.
                    full.Members.AddRange(
                        Enumerable.Repeat(full.Members[^1], World.Tables.DTGuildLevel[full.Level].MemberLimit - full.Members.Count)
                    );
                    foreach (int id in Enumerable.Range(3001, 20))
                    {
                        player.People.Town.Get<Vantry.Server.ClubsData>().Ids.Add(id);
                        var another = player.People.Club(id).Get<Vantry.Server.ClubData>();
                        // The new club gets all the data of 1007, including its id. The own id
                        // must therefore be set after this, or twenty clubs would answer to 1007.
                        another.MergeFrom(Vantry.Server.Clubs.Find(player, 1007));
                        another.Id = id;
                    }
                });
            }

            WallClock.Skip(TimeSpan.FromSeconds(30));
            if (time == 0)
            {
                ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubStartForm);
                Hand.WaitForNode("Serious Shells");
                // No waiting here: as soon as the page shows the club, its status must be the new
                // one. In the other round the same is waited for below.
                Assert.True(IsKnocking(false));
            }

            // In the second round the club is full and there are twenty more, so the server may no
            // longer suggest it. It must stay in the client's list even so, since IsKnocking looks
            // it up there and expects to find it.
            Hand.WaitFor("the answer", static () => IsKnocking(false));
        }

        Assert.Empty(Errors);

        // Asking for false isn't merely the opposite of true: the status must be exactly
        // NotApplied, so some other status fulfils neither question.
        static bool IsKnocking(bool isKnocking) =>
            Clubs.RecommendList.Find(static each => each.ClubId == refusing)!.Status
            == (isKnocking ? ClubRules.Applied : ClubRules.NotApplied);
    }

    [Fact]
    public void Another_clubs_answer_takes_no_button_from_below_the_finger()
    {
        const int refusing = 1003;
        EnterIslandAfter(static player => player.Data.Level = 20);
        Hand.Wait(2);
        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubStartForm);
        Hand.WaitForNode("Serious Shells");
        Hand.Wait(1);
        Clubs.C_CLUB_APPLY(refusing, static _ => { });
        Hand.WaitFor("the door", static () => Status() == ClubRules.Applied);
        WallClock.Skip(TimeSpan.FromSeconds(30));
        var join = Hand.ScreenPointOf(Hand.WaitForNode("JoinBtn"));
        // A drag to the same place keeps the finger on the button without moving it. The other
        // club's answer comes while it is down and changes the list.
        Hand.DragAndHold(join, join);
        Hand.WaitFor("the answer", static () => Status() == ClubRules.NotApplied);
        Hand.Wait(0.2f);
        // The release happens where the press was. If the list had been rebuilt under the finger,
        // the button that was pressed would be gone and the tap lost, and no club would open.
        Input.Release(0, join);
        Hand.WaitForNode("SocialClubMainForm");
        Assert.Empty(Errors);

        static int Status() => Clubs.RecommendList.Find(static each => each.ClubId == refusing)!.Status;
    }

    [Fact]
    public void Whoever_is_let_in_while_reading_about_a_full_club_comes_to_the_own_one()
    {
        const int club = 1002;
        const int president = 900022;
        const int full = 1004;
        EnterIslandAfter(static player => player.Data.Level = 20);
        Hand.Wait(2);
        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubStartForm);
        Hand.WaitForNode("Teapot Crew");
        Clubs.C_CLUB_APPLY(club, static _ => { });
        // The page of a full club is on top when the answer from the other one arrives. Being let
        // in has to open the own club and close both the page and the search below it.
        OpenPageOf(full);
        Assert.Contains("Full", FormText.Of(Hand.WaitForNode("SocialClubInfoForm")).Split(FormText.Gap));
        LetIn(president);
        Hand.WaitForNode("SocialClubMainForm");
        Hand.WaitFor(
            "the end of the others",
            static () => !GameEntry.UI.HasUIForm(UIFormId.SocialClubStartForm) && !GameEntry.UI.HasUIForm(UIFormId.SocialClubInfoForm)
        );
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Accepts the player's application in the name of the given president. The player must have
    /// applied to that president's club before and still be waiting.
    /// </summary>
    private void LetIn(int president) =>
        ActOnServer(player =>
            Vantry.Server.Feature.Answer(
                player.People[president],
                Vantry.Protocol.MessageTypes.IdOf<Club.C_CLUB_AUTH_APPLY>(),
                new Club.C_CLUB_AUTH_APPLY { ApplyUserId = player.UserId, Type = ClubRules.Accept }.ToByteArray()
            )
        );

    [Fact]
    public void The_open_chat_of_a_new_member_has_the_clubs_name_and_what_was_said()
    {
        EnterIslandAfter(static player => (player.Data.Level, player.Data.NickName) = (20, "Ada"));
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.Club));
        // Without a club, the club's tab offers to find one. The form stays open from here on, so
        // the name and the lines must come in by themselves when the player joins.
        Hand.WaitForNode("Find one");
        Clubs.C_CLUB_APPLY(1001, static _ => { });
        Hand.WaitFor("the club", static () => Clubs.SelfClubInfo != null);
        Hand.Wait(0.5f);
        Assert.Contains($"{Clubs.SelfClubInfo!.Name} (", FormText.Of(Hand.WaitForNode("ChatForm")), StringComparison.Ordinal);
        Assert.Contains("joined", FormText.Of(Hand.WaitForNode("ChatForm")), StringComparison.Ordinal);
    }

    [Fact]
    public void Whoever_is_shown_the_door_on_a_visit_stays_there()
    {
        EnterIslandAfter(static player => player.Data.Level = 20);
        Clubs.C_CLUB_APPLY(1001, static _ => Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form)));
        Hand.WaitForNode("SocialClubMainForm");
        Hand.Wait(1);
        FriendManager.Instance.VisitFriendMap(900001, []);
        Hand.WaitFor(
            "the other island",
            static () =>
                MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true }
                && GameEntry.UI.GetUIForm(UIFormId.FriendMapForm) is { ActiveSelf: true }
                && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
        );
        // Away from home, losing the club closes its form but mustn't bring the player back. The
        // second of waiting leaves time for a journey that shouldn't happen.
        Expel();
        Hand.WaitFor("no club", static () => !GameEntry.UI.HasUIForm(UIFormId.SocialClubMainForm));
        Hand.Wait(1);
        Assert.True(MapMgr.Instance.isFriendMap && GameEntry.UI.HasUIForm(UIFormId.FriendMapForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_member_asks_the_club_for_something_and_is_given_it()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 1);
            player.Data.Level = 20;
            player.Data.NickName = "Ada";
        });
        Hand.GoTo(Map.Cloudrow);
        Clubs.C_CLUB_APPLY(1001, static _ => Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form)));
        Hand.WaitForNode("SocialClubMainForm");
        Hand.Wait(1);
        Hand.Tap("Tap anywhere to go on");
        Hand.Wait(0.5f);
        Hand.Tap("Chat");
        Hand.WaitForNode("ChatForm");
        // Members have one word at a time.
        Hand.WaitFor("a welcome", static () => IsSaid("Welcome", "Ada"));
        Hand.Wait(1);
        Hand.Tap("callHelpObj");
        Hand.WaitForNode("ItemHelpForm");
        Hand.Wait(1);
        Hand.Tap("m_CallHelp");
        Hand.WaitFor("the card", static () => Asked != null);
        // Which item is asked for isn't chosen by the test, so it is read from the card. The
        // amount owned is noted before anybody helps, as the later wait compares with it.
        int item = ChatCards.Read<ChatData_ItemHelp>(Asked!.Message2)!.itemId;
        int count = GameResourceMgr.GetResourceNum(item);
        // The card's Message is its key, by which a helper names it to the server. It is copied
        // here so that the action on the server doesn't read the client's list.
        string key = Asked.Message;
        ActOnServer(player =>
            Vantry.Server.Feature.Answer(
                player.People[900003],
                Vantry.Protocol.MessageTypes.IdOf<GameExpand.C_CHAT_HELP_ITEM_LADING>(),
                new GameExpand.C_CHAT_HELP_ITEM_LADING { IndexKey = key, Type = ChatRules.Club }.ToByteArray()
            )
        );
        Hand.WaitFor("the help", () => GameResourceMgr.GetResourceNum(item) > count);
        Hand.WaitForNode("Names");
        // The request counts once against the day's number, and the help that came in doesn't add
        // to it.
        Assert.Equal(1, UserDataManager.Instance.TodayApplyItemHelpCount);
        // A sign tells of it, too, and somebody has a word for it.
        Hand.WaitFor("the sign", static () => GameEntry.UI.HasUIForm(UIFormId.ChatTipForm));
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.ChatTipForm));
        Hand.WaitFor("a word", static () => IsSaid("Helped", Asked!.NickName));
        Assert.Empty(Errors);

        // A neighbour picks one of three lines for an occasion, so each of them is accepted. The
        // name takes the place of {0}, as in a welcome for Ada, and the whole message has to
        // match.
        static bool IsSaid(string occasion, string name) =>
            ChatManager.Instance.ChatMessageList_Club.Exists(line =>
                Enumerable
                    .Range(1, 3)
                    .Any(i =>
                        line.Message == World.TextsIn("en")($"Clubs/Lines/{occasion}/{i}").Replace("{0}", name, StringComparison.Ordinal)
                    )
            );
    }

    [Fact]
    public void A_president_looks_after_members_guests_and_the_sign()
    {
        const int busy = 900018;
        const int keen = 900023;
        const int late = 900029;
        // The 200 diamonds are spent to a known rest: 100 for founding and 50 for the new name
        // leave the 50 checked at the end.
        EnterIslandAfter(static player => (player.Data.Level, player.Data.NickName, player[CurrencyType.Diamond]) = (20, "Ada", 200));
        bool isFounded = false;
        Clubs.C_CREATE_CLUB("Kettle", 1, 2, "Tea first.", ClubRules.JoinByApplication, () => isFounded = true);
        Hand.WaitFor("the club", () => isFounded);
        ActOnServer(static player =>
        {
            var club = Vantry.Server.Clubs.Of(player)!;
            int day = World.Today;
            // The amounts are chosen so that the two orders differ. In total it is busy 90, late
            // 70 and keen 50, but this week it is keen 30, late 20 and busy 10, so switching the
            // list has to move the rows.
            foreach (var (id, given, thisWeek) in ((int, int, int)[])[(busy, 90, 10), (keen, 50, 30), (late, 70, 20)])
            {
                Leave(player.People[id]);
                // Membership is kept in two places, with the person and in the club's list, and
                // both have to agree.
                player.People[id].ClubId = club.Id;
                // The week is named by its first day: day - (day + 3) % 7 gives 4 for each day
                // from 4 to 10, and 11 from day 11 on. With another day here, the amounts for this
                // week would belong to a different one.
                club.Members.Add(
                    new Vantry.Server.ClubMemberData
                    {
                        UserId = id,
                        Position = ClubRules.Member,
                        Given = given,
                        GivenInWeek = thisWeek,
                        Week = day - (day + 3) % 7,
                    }
                );
            }

            foreach (int id in (int[])[900010, 900021, 900026])
            {
                Leave(player.People[id]);
                // The three are put at the door directly, so none of the clubs' usual answers can
                // come between.
                club.Applicants.Add(new Vantry.Server.ClubApplicantData { UserId = id, At = World.Now });
            }
        });
        var diary = new DaySnapshot("Clubs", () => Hand);
        Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form));
        // Whoever gave the most this week stands before it.
        Hand.WaitForNode("Kite without String");
        diary.RecordForm("What the door says", UIFormId.SocialClubMainForm, "RankRoleObj", "ChatPreviewInfoObj");
        Hand.Tap("Tap anywhere to go on");
        // What somebody says there shows for a moment.
        ActOnServer(static player =>
            Vantry.Server.Feature.Answer(
                player.People[keen],
                Vantry.Protocol.MessageTypes.IdOf<Club.C_CLUB_CHAT>(),
                new Club.C_CLUB_CHAT { Message = "Tea?" }.ToByteArray()
            )
        );
        Hand.WaitFor(
            "the line",
            static () =>
                Hand.Find("ChatPreviewInfoObj")?.GetInChildren<Text>() is { } line && line.Value.Contains("Tea?", StringComparison.Ordinal)
        );
        // The line goes away by itself, and the recordings that follow don't depend on when it
        // does.
        Hand.WaitFor("its end", static () => Hand.Find("ChatPreviewInfoObj") == null);
        Hand.Tap("Members");
        diary.RecordForm("Four members", UIFormId.SocialClubListForm);
        Hand.Tap("m_WeekSwitchBtn");
        diary.RecordForm("This week", UIFormId.SocialClubListForm);
        Hand.Tap("memberManageBtn");
        diary.RecordForm("Who may do what", UIFormId.SocialClubListForm);
        Appoint(2);
        Hand.WaitFor("the title", static () => !GameEntry.UI.HasUIForm(UIFormId.SocialClubListForm));
        Hand.Tap("Members");
        diary.RecordForm("A deputy", UIFormId.SocialClubListForm);
        Hand.Tap("memberManageBtn");
        diary.RecordForm("Who may do what now", UIFormId.SocialClubListForm);
        // One deputy has been appointed already, and a second is turned down with a message. The
        // form for choosing stays open in this case and has to be closed by hand, whereas success
        // closed it along with the list.
        Appoint(3);
        Hand.WaitForNode("There are enough deputies. They're already deputising for each other.");
        GameEntry.UI.CloseUIForm(UIFormId.SocialClubEditorSubForm);
        Hand.Wait(0.5f);
        TapInRow("SocialClubListForm", 2, "RemoveBtn");
        Hand.WaitForNode("DialogForm");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("three members", static () => Clubs.SelfClubInfo!.UserList.Count == 3);
        diary.RecordForm("One has gone", UIFormId.SocialClubListForm);
        // The stars before the door are a list of their own. Somebody who was sent away must
        // vanish from it too, so each star is looked up among the members.
        Hand.WaitFor(
            "those who stayed before the door",
            static () =>
                Clubs.RankingList.TrueForAll(static star => Clubs.SelfClubInfo!.UserList.Any(member => member.UserId == star.UserId))
        );
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.Club));
        Hand.WaitForNode("<color=#947F72>Ada</color> has shown <color=#947F72>Moss</color> the door");
        GameEntry.UI.CloseUIForm(UIFormId.ChatForm);
        Hand.Wait(0.5f);
        Hand.Tap("Requests");
        diary.RecordForm("Three knock", UIFormId.SocialClubListForm);
        // The second click of a double click isn't meant for whoever has moved up meanwhile.
        Clubs.ApplyList.Reverse();
        ShowAgain();
        TapInRow("SocialClubListForm", 0, "ignore");
        // The first guest is taken off the client's list at once, without waiting for the server,
        // so that the next one moves up under the finger.
        Clubs.ApplyList.RemoveAt(0);
        ShowAgain();
        // The second click lands where the first one did, which is now the button of another
        // guest. The position is kept in the units of the UI and has to be turned into a place on
        // the screen.
        Hand.TapImmediately(Screen.FromUI(Framework.Get<Pointers>().LastClickPosition));
        // A wrong second request would have been answered by now and would leave one guest instead
        // of two.
        WaitForAnswers();
        Hand.WaitFor("two", static () => Clubs.ApplyList.Count == 2);
        diary.RecordForm("Two knock", UIFormId.SocialClubListForm);
        // Ada and two members are left after the removal, and the two at the door make five.
        Hand.Tap("AllPass");
        diary.RecordForm("All are in", UIFormId.SocialClubListForm);
        GameEntry.UI.CloseUIForm(UIFormId.SocialClubListForm);
        diary.RecordForm("Five members", UIFormId.SocialClubMainForm, "RankRoleObj", "ChatPreviewInfoObj");

        ActOnServer(static player => Vantry.Server.Clubs.Of(player)!.Exp = 430);
        Clubs.C_CLUB_INFO();
        Hand.Tap("Raise");
        diary.RecordForm("The next level", UIFormId.SocialClubUpgradeForm);
        Hand.Tap("upgradeBtn");
        diary.RecordForm("Level two", UIFormId.SocialClubUpgradeForm);
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.SocialClubUpgradeForm));

        Hand.Tap("The rules");
        Write("clubName", "pot");
        Hand.WaitForNode("DialogForm");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        // The new word was typed behind the old name, so Kettle and pot become Kettlepot. The same
        // holds for the announcement below.
        Hand.WaitFor("the name", static () => Clubs.SelfClubInfo?.Name == "Kettlepot");
        Write("clubDecs", " Then cake.");
        Hand.WaitFor("the words", static () => Clubs.SelfClubInfo?.Announcement == "Tea first. Then cake.");
        Choose("clubTag", "Up late");
        Choose("IconEditorEnter", "Choice");
        Hand.Tap("Open door");
        Hand.WaitFor("the door", static () => Clubs.SelfClubInfo?.ApplyType == ClubRules.JoinAtOnce);
        diary.RecordForm("Another sign", UIFormId.SocialClubEditorForm);
        GameEntry.UI.CloseUIForm(UIFormId.SocialClubEditorForm);
        diary.RecordForm("Another club", UIFormId.SocialClubMainForm, "RankRoleObj", "ChatPreviewInfoObj");
        Assert.Equal(50, UserDataManager.Instance.GetDiamond());
        diary.AssertSame();
        Assert.Empty(Errors);

        // Frames are run instead of waiting for a time. A wait in seconds could outlast the span
        // of a double click, and the click that follows would no longer be its second half.
        void ShowAgain()
        {
            GameEntry.Event.Fire(this, ClubRefreshEventArgs.Create());
            for (int frame = 0; frame < 3; frame++)
            {
                Hand.RunFrame();
            }
        }

        void Appoint(int row)
        {
            TapInRow("SocialClubListForm", row, "StatusBtn");
            Choose("Deputy");
        }

        // Taps one thing after the other, with time for each choice to open, and saves. The save
        // button ends the list, so callers don't name it.
        void Choose(params string[] taps)
        {
            foreach (string tap in taps)
            {
                Hand.Tap(tap);
                Hand.Wait(0.5f);
            }

            Hand.Tap("SaveBtn");
        }

        // Adds to what is in the field and doesn't clear it. The name costs diamonds, so its
        // caller has a dialog to confirm after this.
        void Write(string field, string more)
        {
            Hand.Tap(field);
            Hand.WaitForNode("SocialClubEditorSubForm");
            Hand.Wait(0.5f);
            Hand.Tap("InputField");
            Hand.Type(more);
            Hand.Tap("SaveBtn");
        }
    }

    [Fact]
    public void What_neighbours_hand_in_counts_once()
    {
        const int rowing = 1007;
        EnterIslandAfter(static player => (player.Data.Level, player.Data.NickName) = (20, "Ada"));
        Clubs.C_CLUB_APPLY(rowing, static _ => { });
        Hand.WaitFor("the club", static () => Clubs.SelfClubInfo != null);
        // A week of 168 hours in steps of 4 makes 42 rounds. The score is compared in each, so
        // points that are counted both from a message and from the club's data are found in the
        // round in which they come.
        for (int hours = 0, score = 0; hours < 7 * 24; hours += 4)
        {
            WallClock.Skip(TimeSpan.FromHours(4));
            Clubs.C_CLUB_INFO();
            Hand.Wait(0.2f);
            // News and the answer to the request may arrive in either order. Both have to be in
            // before the client's score is compared with the server's.
            WaitForAnswers();
            ActOnServer(player => score = Vantry.Server.Clubs.Of(player)!.Score);
            Assert.Equal(score, Clubs.SelfClubInfo!.CompetitionScore);
        }
    }

    [Fact]
    public void A_task_that_gets_done_behind_the_question_whether_to_change_it_can_be_handed_in()
    {
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.Diamond]) = (20, 200));
        bool isFounded = false;
        Clubs.C_CREATE_CLUB("Kettle", 1, 2, "", ClubRules.JoinByApplication, () => isFounded = true);
        Hand.WaitFor("the club", () => isFounded);
        Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form));
        Hand.Tap("CompeteEnter");
        Hand.Tap("ClubCompeteTaskItem");
        Hand.Tap("UI/GuildCompete/TakeTask");
        Hand.Tap("RefreshBtn");
        Hand.WaitForNode("DialogForm");
        Hand.Wait(1);
        // The task is finished while the dialog still asks whether to change it. Confirming must
        // then neither swap the finished task nor send a request that the server can't accept,
        // which would show the message looked for below.
        DoTask();
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.Wait(1);
        Assert.Null(Hand.Find("Something didn't add up. The island counted again."));
        Hand.Tap("UI/GuildCompete/HandIn");
        Hand.WaitFor("the points", static () => Clubs.SelfClubCompeteInfo is { TaskCount: 4, MyScore: > 0 });
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_task_of_the_contest_is_swapped_grown_and_put_back_and_marks_are_paid()
    {
        // The 142 diamonds are counted out for this test: 100 go into founding, and 42 are left
        // for the contest.
        EnterIslandAfter(static player => (player.Data.Level, player.Data.NickName, player[CurrencyType.Diamond]) = (20, "Ada", 142));
        bool isFounded = false;
        Clubs.C_CREATE_CLUB("Kettle", 1, 2, "", ClubRules.JoinByApplication, () => isFounded = true);
        Hand.WaitFor("the club", () => isFounded);
        ActOnServer(static player => Vantry.Server.Clubs.Of(player)!.Score = 250);
        Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form));
        Hand.Tap("CompeteEnter");
        Hand.WaitForNode("ClubCompeteForm");
        Hand.Tap("ClubCompeteTaskItem");
        // A tap on its paper leaves it open.
        Hand.WaitForNode("UI/GuildCompete/TakeTask");
        Hand.Wait(0.5f);
        Hand.TapAt(Hand.ScreenPointOf("taskInfoObj/Window/Panel"));
        Hand.Wait(0.5f);
        Hand.Tap("UI/GuildCompete/TakeTask");
        // Each number is what remains after the step: 42 - 5 = 37, 37 - 15 = 22 and 22 - 20 = 2.
        // The last two diamonds are too few for another change, which the test needs further down.
        foreach (var (button, left) in ((string, int)[])[("RefreshBtn", 37), ("SeniorRefreshBtn", 22), ("UpgradeBtn", 2)])
        {
            Pay(button);
            // The diamonds may change before the last answer is in. The next button is pressed
            // only when no request is pending, or the tap could be ignored.
            Hand.WaitFor(button, () => UserDataManager.Instance.GetDiamond() == left && !Request.IsAnyPending);
        }

        Hand.WaitFor("a large task", static () => Clubs.CurSelfTask is { IsUpgrade: 1 } && Hand.Find("UpgradeBtn") == null);
        // The goal is computed for the enlarged task, and a bar with exactly this caption shows
        // that the form has followed the change.
        int goal = SocialClubMgr.GoalOf(Clubs.CurSelfTask!);
        Assert.Contains(Workbench.MiniGamePlayer.FindNodes<Bar>(), bar => bar.Caption == $"0/{goal}");
        // A change costs 5 and there are 2, so confirming leads to where diamonds can be had, and
        // the task stays as it is.
        Pay("RefreshBtn");
        Hand.WaitForNode("ItemAccessForm");
        GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm);
        Hand.Wait(0.5f);
        // Putting a task back asks for confirmation in the same way, so Pay serves here too.
        Pay("UI/GuildCompete/PutBack");
        Hand.WaitFor(
            "a free board",
            static () =>
                Clubs.CurSelfTask == null
                && Clubs.CompeteTaskDic.Values.All(static task => task.UserId == 0)
                && Hand.Find("UI/GuildCompete/PutBack") == null
        );

        // Two marks of the league are reached, and each is paid once.
        Assert.Equal(1, GameEntry.RedDot.GetValue("SocialClub.ClubCompeteScoreReward"));
        // A score of 250 reaches the marks at 100 and 250, but the dot was 1 and not 2. It tells
        // that something is waiting, so it stays after the first reward and goes after the second.
        foreach (var (mark, dots) in ((string, int)[])[("100", 1), ("250", 0)])
        {
            Hand.Tap(mark);
            Hand.WaitForNode("RewardInfoForm");
            Hand.Wait(0.5f);
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
            Hand.Wait(0.5f);
            Assert.Equal(dots, GameEntry.RedDot.GetValue("SocialClub.ClubCompeteScoreReward"));
        }

        // This mark hasn't been reached with 250 points, so a tap shows what it would give instead
        // of paying it.
        Hand.Tap("450");
        Hand.WaitForNode("CommonRewardPreviewShowForm");
        GameEntry.UI.CloseUIForm(UIFormId.CommonRewardPreviewShowForm);

        // The others have rowed back.
        ActOnServer(static player =>
        {
            foreach (int id in Vantry.Server.Clubs.All(player).Where(static club => club.Name == "").Select(static club => club.Id))
            {
                // The scores lie between 246 and 255, close around the own 250: an id that ends in
                // 1 gets 254 and one that ends in 7 gets 248. The player's club has a name of its
                // own and isn't touched.
                Vantry.Server.Clubs.Find(player, id).Score = 255 - id % 10;
            }
        });
        Hand.Wait(0.5f);
        Hand.Tap("OpenRank");
        var diary = new DaySnapshot("ClubsContest", () => Hand);
        diary.RecordForm("The league", UIFormId.ClubCompeteRankForm);
        // The place is kept with the club and with its contest, and opening the league has to
        // renew both.
        Assert.Equal((2, 2), (Clubs.SelfClubInfo!.CompetitionRanking, Clubs.SelfClubCompeteInfo!.Ranking));
        Hand.Tap("MemberRank");
        diary.RecordForm("Who rows", UIFormId.ClubCompeteMemberForm);
        diary.AssertSame();

        GameEntry.UI.CloseUIForm(UIFormId.ClubCompeteMemberForm);
        GameEntry.UI.CloseUIForm(UIFormId.ClubCompeteRankForm);
        // The club's page lies below, and counts what is handed in.
        ActOnServer(static player => player.Pushes.Add(new Club.S_CLUB_COMPETE_TASK_MESSAGE { FieldId = 9, AddClubScore = 40 }));
        Hand.Wait(1);
        // The 250 points and the 40 from the message make 290. The club's page was open below
        // other forms when they came, so it has to keep count while it is covered.
        Assert.Contains("·  290", FormText.Of(GameEntry.UI.GetUIForm(UIFormId.SocialClubMainForm)), StringComparison.Ordinal);
        // What isn't done in time is free again.
        Hand.Wait(0.5f);
        WallClock.Skip(TimeSpan.FromSeconds(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.AbandonTaskCD));
        // Whoever has done all five gets no other.
        int tasks = Clubs.SelfClubCompeteInfo.TaskCount;
        // The number of tasks left is set to 0 on the client alone and put back afterwards, so the
        // server's count is never changed. The task must open without the button to take it.
        Clubs.SelfClubCompeteInfo.TaskCount = 0;
        Hand.Tap("ClubCompeteTaskItem");
        Hand.Wait(0.5f);
        Assert.Null(Hand.Find("UI/GuildCompete/TakeTask"));
        // A tap beside the paper, close to the left edge and at half height, closes the details.
        Hand.Tap("0.02,0.5");
        Hand.Wait(0.5f);
        Clubs.SelfClubCompeteInfo.TaskCount = tasks;
        Hand.Tap("ClubCompeteTaskItem");
        Hand.Tap("UI/GuildCompete/TakeTask");
        Hand.WaitFor("a task", static () => Clubs.CurSelfTask != null);
        // Whoever has put it away isn't shown each step.
        Hand.WaitForNode("UI/GuildCompete/PutBack");
        Hand.Tap("0.02,0.5");
        Hand.WaitFor("the board", static () => Hand.Find("UI/GuildCompete/PutBack") == null);
        var step = Clubs.CurSelfTask!.Clone();
        // The step is noted on a clone, so that the client's own task changes only when the
        // message arrives.
        step.TaskCompleted = 1;
        ActOnServer(player => player.Pushes.Add(step));
        Hand.WaitFor("a step", static () => Clubs.CurSelfTask!.TaskCompleted == 1);
        Hand.Wait(0.5f);
        Assert.Null(Hand.Find("UI/GuildCompete/PutBack"));
        // The others wait meanwhile.
        Hand.TapAt(
            Hand.ScreenPointOf(
                Workbench
                    .MiniGamePlayer.FindNodes<Button>()
                    .First(static each => each.Name == "ClubCompeteTaskItem" && each.GetInChildren<Bar>() == null)
            )
        );
        // The player's own task has a bar and the others have none, so the tap above hits one that
        // can't be taken now.
        Hand.WaitForNode("One task at a time");
        // One second more than the rest of the task's time, so that it is over beyond doubt and
        // not just about to be.
        WallClock.Skip(TimeSpan.FromSeconds(Clubs.CurSelfTask!.ExpirationAt - TimeUtility.GetClientEpochTimestamp() + 1));
        Hand.WaitFor("a free board", static () => Clubs.CurSelfTask == null);

        // On Sunday night everything is counted.
        WallClock.Skip(TimeSpan.FromSeconds(Clubs.SelfClubInfo!.CompetitionEndTime - TimeUtility.GetClientEpochTimestamp() + 1));
        // Both forms of the contest have to close by themselves when its time is over, and the
        // client has to know that it is finished.
        Hand.WaitFor(
            "the end",
            static () =>
                !GameEntry.UI.HasUIForm(UIFormId.ClubCompeteRankForm)
                && !GameEntry.UI.HasUIForm(UIFormId.ClubCompeteForm)
                && Clubs.SelfClubInfo!.CompetitionStatus == ClubRules.ContestFinished
        );
        Hand.Tap("CompeteEnter");
        Hand.WaitForNode("The points are being counted. The next contest starts on Monday.");
        Assert.Empty(Errors);

        // Goes through the dialog but doesn't check what was spent. Callers look at the diamonds
        // or at what opens, as it also serves where too few are left.
        void Pay(string button)
        {
            Hand.Tap(button);
            Hand.WaitForNode("DialogForm");
            Hand.Wait(1);
            Hand.Tap("BtnConfirm");
            Hand.Wait(0.5f);
        }
    }

    private void DoTask()
    {
        // The condition is read from the tables, so any task the board gives can be done. The
        // player must hold a task when this is called.
        var asked = GameEntry.ConfigTable.Tables.DTTaskDef[Clubs.CurSelfTask!.TaskId].TaskCondition!;
        // The deed is reported on the server without being played. Where A is null, the first item
        // whose categories contain B is taken, and simply the first one if B is null too. C is
        // passed on as it stands, in a single report.
        ActOnServer(player =>
            player.ReportDeed(
                asked.Condition,
                asked.A
                    ?? GameEntry
                        .ConfigTable.Tables.DTItemDef.DataList.First(row => asked.B is not { } kind || row.Categories.Contains(kind))
                        .ID,
                asked.C
            )
        );
    }

    /// <summary>
    /// Asks the server for the club and opens its page with the answer. The club has to be in
    /// RecommendList, because the page also gets its entry from there.
    /// </summary>
    private static void OpenPageOf(int club) =>
        Clubs.C_CLUB_DETAIL_INFO(
            club,
            reply =>
                GameEntry.UI.OpenUIForm(
                    UIFormId.SocialClubInfoForm,
                    new SocialClubInfoFormParam(reply.Info, Clubs.RecommendList.Find(each => each.ClubId == club)!)
                )
        );

    /// <summary>
    /// Takes somebody off the list of members directly, with no request and no news to anyone.
    /// Whoever has no club is left alone.
    /// </summary>
    private static void Leave(Vantry.Server.Player who)
    {
        var club = Vantry.Server.Clubs.Of(who);
        club?.Members.Remove(Vantry.Server.Clubs.Find(club, who.UserId));
    }

    /// <summary>
    /// Member 900003 sends the player away, so the player has to be in that person's club, as after
    /// joining 1001.
    /// </summary>
    private void Expel() =>
        ActOnServer(static player =>
            Vantry.Server.Feature.Answer(
                player.People[900003],
                Vantry.Protocol.MessageTypes.IdOf<Club.C_CLUB_USER_EXPEL>(),
                new Club.C_CLUB_USER_EXPEL { ExpelUserId = player.UserId }.ToByteArray()
            )
        );

    /// <summary>
    /// The player's own request for an item in the club's chat, or null until it has arrived. The
    /// list is searched at each use, so what is needed later is better kept in a variable.
    /// </summary>
    private static CommonMap.CHAT_MESSAGE? Asked =>
        ChatManager.Instance.ChatMessageList_Club.Find(static line =>
            line.Type == (int)ClubMessageType.ItemHelp && line.UserId == UserDataManager.Instance.GetUserId()
        );
}
