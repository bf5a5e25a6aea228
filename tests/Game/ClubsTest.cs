/*
 * Plays club life from founding, giving and contest tasks to applying, expulsion, a new president
 * and asking for items. The tests act for the player through Hand and the client's club manager,
 * and for everybody else through Meanwhile, which reaches the server's data. What happens on the
 * server arrives at the client later, so the tests wait for client state before they go on. Each
 * test ends by asserting that no errors were gathered.
 */
using Google.Protobuf;
using Vantry.Config;
using Vantry.Engine;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class ClubsTest : PlayTest
{
    private static SocialClubMgr Clubs => SocialClubMgr.Instance;

    [Fact]
    public void A_player_founds_a_club_gives_rows_and_leaves()
    {
        // Nobody rows on Sunday nights.
        if (DateTime.Now is { DayOfWeek: DayOfWeek.Sunday, Hour: >= 20 })
        {
            // Five hours lead from 20:00 to 01:00 and from 23:59 to 04:59, so whenever this branch
            // is taken it is Monday afterwards.
            WallClock.Skip(TimeSpan.FromHours(5));
        }
        EnterAfter(static player =>
        {
            player.Data.Level = 20;
            (player[CurrencyType.Wood], player[CurrencyType.Diamond]) = (900, 500);
        });
        Hand.Wait(2);
        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubStartForm);
        Hand.Get("Teapot Crew");
        Hand.Wait(1);
        Hand.Tap("Found one");
        Hand.Wait(0.5f);
        Hand.Tap("clubName");
        Hand.Get("SocialClubEditorSubForm");
        Hand.Wait(1);
        Hand.Tap("InputField");
        // Clears up to twelve characters the field may already hold. Otherwise the new name would
        // be typed after them and the comparison of the club's name would fail.
        for (int i = 0; i < 12; i++)
        {
            Hand.Press(Key.Backspace);
        }
        Hand.Type("찻잔클럽");
        Hand.Tap("SaveBtn");
        Hand.Wait(1);
        Hand.Tap("CreateBtn");
        Hand.Get("SocialClubMainForm");
        Hand.WaitFor("the first form to close", static () => !GameEntry.UI.HasUIForm(UIFormId.SocialClubStartForm));
        Hand.Wait(1);
        // Founding costs 100 of the 500 diamonds, and the founder becomes president.
        Assert.Equal(("찻잔클럽", 400, ClubRules.President), (UserDataManager.Instance.GetSocialClubName(), UserDataManager.Instance.GetDiamond(), Clubs.Position));

        Hand.Tap("Give");
        Hand.Get("SocialClubDevoteForm");
        Hand.Wait(1);
        Hand.Tap("200");
        Hand.WaitFor("the gift to count", static () => Clubs.SelfClubInfo?.LevelExp == 10);
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(0.5f);
        // One of the day's three gifts is used, so two are left.
        Hand.Get("Left today 2/3");
        GameEntry.UI.CloseUIForm(UIFormId.SocialClubDevoteForm);
        Hand.Wait(0.5f);

        // A task is taken, done on the island, and handed in.
        Hand.Tap("CompeteEnter");
        Hand.Get("ClubCompeteForm");
        Hand.Wait(1);
        Hand.Tap("ClubCompeteTaskItem");
        Hand.Wait(1);
        // Somebody takes another one, and the player reads on.
        var other = Clubs.CompeteTaskDic[7].Clone();
        (other.UserId, other.HeadId, other.HeadFrameId) = (900003, 801005, 802001);
        // The task was cloned above so that the client's own entry stays as it is until the push
        // arrives. Had the entry itself been changed, the next wait would pass without any push.
        Meanwhile(player => player.Pushes.Add(other));
        Hand.WaitFor("the news", static () => Clubs.CompeteTaskDic[7].UserId > 0);
        Hand.Tap("领取任务");
        Hand.WaitFor("the task", static () => Clubs.CurSelfTask != null);
        // It is still there after a break.
        Enter();
        Hand.Wait(2);
        Assert.Equal("찻잔클럽", Clubs.SelfClubInfo?.Name);
        Hand.Tap("ClubCompeteEnter");
        Hand.Get("ClubCompeteForm");
        Hand.Wait(1);
        // Which task was taken is read from the client, and what it asks for from the tables, so
        // the test doesn't depend on a particular task.
        var asked = GameEntry.ConfigTable.Tables.DTTaskDef[Clubs.CurSelfTask!.TaskId].TaskCondition!;
        // Tells the server that the deed is done. The thing is A if the condition names one;
        // otherwise it is the first item whose categories contain B, or simply the first item in
        // the table if B is null too.
        Meanwhile(player => player.Did(asked.Condition, asked.A ?? GameEntry.ConfigTable.Tables.DTItemDef.DataList.First(row => asked.B is not { } kind
            || row.Categories.Contains(kind)).ID, asked.C));
        Hand.Wait(1);
        Hand.Tap("提交");
        Hand.WaitFor("the points", static () => Clubs.SelfClubCompeteInfo is { TaskCount: 4, MyScore: > 0 });
        Assert.Null(Clubs.CurSelfTask);
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        // The contest is counted.
        Clubs.SelfClubInfo!.CompetitionStatus = ClubRules.IsCounted;
        // The status was set on the client's own object, so no message from the server announces
        // it. The event has to be fired by hand for the open contest form to learn of it and
        // close.
        GameEntry.Event.Fire(this, ClubRefreshEventArgs.Create());
        Hand.WaitFor("the end", static () => !GameEntry.UI.HasUIForm(UIFormId.ClubCompeteForm));
        Hand.Wait(1);

        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubMainForm);
        Hand.Get("SocialClubMainForm");
        Hand.Wait(1);
        Hand.Tap("The rules");
        Hand.Get("SocialClubEditorForm");
        Hand.Wait(1);
        Hand.Tap("LevelClub");
        Hand.Get("DialogForm");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        // The club is kept in three places on the client, the user's club id, the club info and
        // the contest tasks, and leaving has to empty all of them.
        Hand.WaitFor("no club", static () => UserDataManager.Instance.GetSocialClubID() == 0 && Clubs.SelfClubInfo == null && Clubs.CompeteTaskDic.Count == 0);
        Hand.Wait(1);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.SocialClubMainForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_president_lets_somebody_in_renames_and_raises_the_club_and_hands_over_the_bell()
    {
        const int guest = 900001;
        EnterAfter(static player => (player.Data.Level, player[CurrencyType.Diamond]) = (20, 500));
        bool isFounded = false;
        // The answer comes later, so the callback sets a flag to wait for before the club is
        // opened. With WhenAsked an application stays in ApplyList until somebody decides, which
        // the next steps need.
        Clubs.C_CREATE_CLUB("Kettle", 1, 0, "", ClubRules.WhenAsked, () => isFounded = true);
        Hand.WaitFor("the club", () => isFounded);
        Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form));
        Hand.Get("SocialClubMainForm");
        Hand.Wait(1);
        // Those who belong somewhere leave first.
        Meanwhile(static player =>
        {
            Vantry.Server.Clubs.Of(player.People[guest])?.Members.Remove(Vantry.Server.Clubs.Of(player.People[guest])!.Members.Single(static member => member.UserId == guest));
            // The server handles this as if the guest had sent it. The guest was taken out of any
            // former club just before, so that the application starts from somebody without one.
            Vantry.Server.Feature.Answer(player.People[guest], Vantry.Protocol.MessageTypes.IdOf<Club.C_CLUB_APPLY>(),
                new Club.C_CLUB_APPLY { ClubId = Vantry.Server.Clubs.Of(player)!.Id }.ToByteArray());
        });
        Hand.WaitFor("somebody at the door", static () => Clubs.ApplyList.Count == 1);
        // The mark counts open applications: 1 now, and 0 again once the guest is accepted.
        Assert.Equal(1, GameEntry.RedDot.GetOrAddNode("SocialClub.Apply").Value);
        Clubs.C_CLUB_AUTH_APPLY(guest, ClubRules.Accept, static () => { });
        Hand.WaitFor("two members", static () => Clubs is { SelfClubInfo.UserList.Count: 2, ApplyList.Count: 0 });
        Assert.Equal(0, GameEntry.RedDot.GetOrAddNode("SocialClub.Apply").Value);
        CheckMainForm();

        Clubs.C_CLUB_UPDATE_name("Teacosy", static _ => { });
        Hand.Get("Teacosy");
        // 500 diamonds less 100 for founding and 50 for the new name.
        Assert.Equal(350, UserDataManager.Instance.GetDiamond());
        // The experience changes on the server only, so the client has to ask for the club again
        // before its mark can light. Raising the level then takes 400 of the 430 and leaves the 30
        // expected below.
        Meanwhile(static player => Vantry.Server.Clubs.Of(player)!.Exp = 430);
        Clubs.C_CLUB_INFO();
        Hand.WaitFor("enough learned", static () => GameEntry.RedDot.GetOrAddNode("SocialClub.LevelUp").Value == 1);
        Clubs.C_CLUB_UP_LEVEL(static () => { });
        Hand.WaitFor("the next level", static () => Clubs.SelfClubInfo is { Level: 2, LevelExp: 30 });
        Assert.Equal(0, GameEntry.RedDot.GetOrAddNode("SocialClub.LevelUp").Value);
        CheckMainForm();

        Clubs.C_CLUB_UPDATE_POSITION(guest, ClubRules.President, static (_, _) => { });
        // Both halves are waited for: the player falls to member, and the guest is president in
        // the client's own list.
        Hand.WaitFor("another president", static () => Clubs is { Position: ClubRules.Member } && Clubs.SelfClubInfo!.UserList.Single(static member => member.UserId == guest).Position == ClubRules.President);
        CheckMainForm();
        Assert.Empty(Errors);
    }

    // It shows what it would show if it were opened now.
    private void CheckMainForm()
    {
        // Needs the form to be open already and leaves it open again, so it can follow any step
        // that changes the club.
        Hand.Wait(1);
        // The text as live updates have left it. The form is then closed, opened afresh and read
        // again, so an update the open form missed shows as a difference.
        string seen = Seen.In(Hand.Get("SocialClubMainForm"), false);
        GameEntry.UI.CloseUIForm(UIFormId.SocialClubMainForm);
        Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form));
        Hand.Get("SocialClubMainForm");
        Hand.Wait(1);
        Assert.Equal(Seen.In(Hand.Get("SocialClubMainForm"), false), seen);
    }

    [Fact]
    public void Whoever_is_shown_the_door_stands_on_the_island_and_may_knock_elsewhere()
    {
        EnterAfter(static player => player.Data.Level = 20);
        Hand.Wait(2);
        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubStartForm);
        Hand.Get("Teapot Crew");
        Hand.Wait(1);
        // The club is opened from the callback, because the player belongs to it only once the
        // application has been answered.
        Clubs.C_CLUB_APPLY(1001, static _ => Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form)));
        Hand.Get("SocialClubMainForm");
        Hand.Wait(1);
        Assert.NotEmpty(Clubs.RankingList);

        // Given long ago, and nothing this week.
        Meanwhile(static player => Vantry.Server.Clubs.Of(player)!.Members.Single(member => member.UserId == player.UserId).Given = 98765);
        Hand.Open(UIFormId.SocialClubListForm);
        Hand.Get("98765");
        Hand.Wait(1);
        // The list first shows everything ever given. The amount was set only in that total, so
        // its disappearance shows that the list has switched to the week.
        Hand.Tap("m_WeekSwitchBtn");
        Hand.WaitFor("this week", static () => Workbench.Hand.Find("98765") == null);
        GameEntry.UI.CloseUIForm(UIFormId.SocialClubListForm);
        Expel();
        Hand.WaitFor("the island", static () => !GameEntry.UI.HasUIForm(UIFormId.SocialClubMainForm));
        Assert.Equal((0, null), (UserDataManager.Instance.GetSocialClubID(), Clubs.SelfClubInfo));
        int type = 0;
        // Having just been expelled doesn't bar the player: another club may still take them in at
        // once, without a wait in between.
        Clubs.C_CLUB_APPLY(1007, outcome => type = outcome);
        Hand.WaitFor("another door", () => type == ClubRules.AtOnce);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_club_that_was_looked_for_stands_there_alone_and_lets_the_player_in()
    {
        EnterAfter(static player => player.Data.Level = 20);
        Hand.Wait(2);
        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubStartForm);
        Hand.Get("Teapot Crew");
        Hand.Wait(1);
        // Several clubs have to be listed before the search, or finding a single name after it
        // would prove nothing.
        Assert.True(Names().Length > 1);
        Hand.Tap("m_ClubIdInput");
        Hand.Type("Teapot");
        Hand.Tap("SearchBtn");
        Hand.WaitFor("the one", () => Names() is ["Teapot Crew"]);
        Hand.Tap("JoinBtn");
        Hand.Get("SocialClubMainForm");
        Assert.Equal("Teapot Crew", UserDataManager.Instance.GetSocialClubName());
        Assert.Empty(Errors);

        // Reads the names on screen anew at each call. Texts that aren't active are left out, so
        // hidden rows don't count as clubs found.
        static string[] Names() => [.. Workbench.GamePlayer.All<Text>().Where(static text => text is { Name: "ClubName", Active: true }).Select(static text => text.Value)];
    }

    [Fact]
    public void Whoever_is_let_in_on_a_visit_stays_there_and_finds_the_club_at_home()
    {
        const int club = 1002, president = 900022;
        EnterAfter(static player => player.Data.Level = 20);
        Hand.Wait(2);
        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubStartForm);
        Hand.Get("Teapot Crew");
        int type = 0;
        Clubs.C_CLUB_APPLY(club, outcome => type = outcome);
        // This club only takes people when asked, so the application is still open when the player
        // travels and can be accepted during the visit.
        Hand.WaitFor("the door", () => type == ClubRules.WhenAsked);
        FriendManager.Instance.VisitFriendMap(900001, []);
        // The visit has begun only when the map data is loaded, the friend's form is active and
        // the transition is gone. Going on earlier would test the journey instead of the stay.
        Hand.WaitFor("the other island", static () => MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true }
            && GameEntry.UI.GetUIForm(UIFormId.FriendMapForm) is { ActiveSelf: true } && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm));
        // The president accepts on the server while the player is away, so the client hears of it
        // on the other island.
        Meanwhile(static player => Vantry.Server.Feature.Answer(player.People[president], Vantry.Protocol.MessageTypes.IdOf<Club.C_CLUB_AUTH_APPLY>(),
            new Club.C_CLUB_AUTH_APPLY { ApplyUserId = player.UserId, Type = ClubRules.Accept }.ToByteArray()));
        Hand.WaitFor("the club", static () => Clubs.SelfClubInfo?.ClubId == club);
        Hand.Wait(1);
        // Being let in neither ends the visit nor puts a club form over it.
        Assert.True(MapMgr.Instance.isFriendMap && !GameEntry.UI.HasUIForm(UIFormId.SocialClubStartForm) && !GameEntry.UI.HasUIForm(UIFormId.SocialClubMainForm));
        Hand.Tap("BackSelfMap");
        Hand.WaitFor("the way home", static () => MapMgr.Instance is { isFriendMap: false, MapDataLoadComplete: true } && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm));
        Hand.Wait(1);
        ChannelListManager.Instance.JumpUIForm(UIFormId.SocialClubMainForm);
        Hand.Get("SocialClubMainForm");
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_is_shown_the_door_on_a_visit_stays_there()
    {
        EnterAfter(static player => player.Data.Level = 20);
        Clubs.C_CLUB_APPLY(1001, static _ => Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form)));
        Hand.Get("SocialClubMainForm");
        Hand.Wait(1);
        FriendManager.Instance.VisitFriendMap(900001, []);
        Hand.WaitFor("the other island", static () => MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true }
            && GameEntry.UI.GetUIForm(UIFormId.FriendMapForm) is { ActiveSelf: true } && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm));
        Expel();
        Hand.WaitFor("no club", static () => !GameEntry.UI.HasUIForm(UIFormId.SocialClubMainForm));
        Hand.Wait(1);
        // On the player's own island expulsion leads back to the island; here the friend's map and
        // its form have to stay.
        Assert.True(MapMgr.Instance.isFriendMap && GameEntry.UI.HasUIForm(UIFormId.FriendMapForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_member_asks_the_club_for_something_and_is_given_it()
    {
        EnterAfter(static player =>
        {
            Vantry.Server.Furnished.Street(player, 1);
            player.Data.Level = 20;
        });
        Hand.GoTo(MapMgr.HomeMapId);
        Clubs.C_CLUB_APPLY(1001, static _ => Clubs.OpenClub(static form => GameEntry.UI.OpenUIForm(form)));
        Hand.Get("SocialClubMainForm");
        Hand.Wait(1);
        Hand.Tap("Tap anywhere to go on");
        Hand.Wait(0.5f);
        Hand.Tap("Chat");
        Hand.Get("ChatForm");
        Hand.Wait(1);
        Hand.Tap("callHelpObj");
        Hand.Get("ItemHelpForm");
        Hand.Wait(1);
        Hand.Tap("m_CallHelp");
        Hand.WaitFor("the card", static () => Asked != null);
        // The card's data is in Message2, and Message holds the key by which the helper names this
        // request. The amount owned is read before the help is sent, so that the wait below can
        // see it grow.
        int item = ChatCards.Read<ChatData_ItemHelp>(Asked!.Message2)!.itemId, count = GameResourceMgr.GetResourceNum(item);
        string key = Asked.Message;
        Meanwhile(player => Vantry.Server.Feature.Answer(player.People[900003], Vantry.Protocol.MessageTypes.IdOf<GameExpand.C_CHAT_HELP_ITEM_LADING>(),
            new GameExpand.C_CHAT_HELP_ITEM_LADING { IndexKey = key, Type = ChatRules.Club }.ToByteArray()));
        Hand.WaitFor("the help", () => GameResourceMgr.GetResourceNum(item) > count);
        Hand.Get("Names");
        Assert.Equal(1, UserDataManager.Instance.TodayApplyItemHelpCount);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Member 900003 expels the player on the server. This relies on the player being in a club
    /// where that member may do so; both callers join 1001 first.
    /// </summary>
    private void Expel() => Meanwhile(static player => Vantry.Server.Feature.Answer(player.People[900003],
        Vantry.Protocol.MessageTypes.IdOf<Club.C_CLUB_USER_EXPEL>(), new Club.C_CLUB_USER_EXPEL { ExpelUserId = player.UserId }.ToByteArray()));

    /// <summary>
    /// The first request for an item that the player wrote in the club's chat, or null while there
    /// is none. Requests by other members are passed over, and the list is searched again at each
    /// read.
    /// </summary>
    private static CommonMap.CHAT_MESSAGE? Asked => ChatManager.Instance.ChatMessageList_Club
        .Find(static line => line.Type == (int)ClubMessageType.ItemHelp && line.UserId == UserDataManager.Instance.GetUserId());
}
