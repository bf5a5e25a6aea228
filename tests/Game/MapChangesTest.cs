/*
 * Sends the player through forms, maps, stages, journeys and visits, and checks that nothing on a
 * map becomes unreachable on the way. Look is the heart of it: its first call at a place stores
 * the buttons that can be touched there, and later calls at that place report those that are
 * missing. A test must therefore look once while everything is in order, and OpenAll relies on
 * such a look at the current map. Faults are gathered in m_Faults and asserted at the end, so that
 * one run can report several. The helpers for travelling wait until the new map is ready before
 * the next tap.
 */
using CommonMap;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Nobody gets stuck: whatever could be touched around a map can be touched again after each form and after each way to another map.</summary>
public sealed class MapChangesTest : PlayTest
{
    /// <summary>
    /// The first of two neighbours; the id after it belongs to the second.
    /// </summary>
    private const int c_Neighbour = 900001;
    private const int c_Stage = 101;
    /// <summary>
    /// Frames that an entrance has to answer a tap.
    /// </summary>
    private const int c_Patience = 180;
    /// <summary>
    /// Limit for closing forms after one tap, so that a form that refuses to close ends as a fault
    /// and not in an endless loop.
    /// </summary>
    private const int c_Layers = 30;
    private const int c_TravelLevel = 30;

    // Where somebody's card is found.
    private static readonly (UIFormId Form, string Card)[] s_Cards =
    [
        (UIFormId.FriendsForm, "PlayerHead"),
        (UIFormId.RankForm, "Top1"),
        (UIFormId.ChatForm, "leftHead"),
        (UIFormId.LanternInfoForm, "PlayerHead"),
        (UIFormId.SocialClubListForm, "SocialClubMemberHolder"),
        (UIFormId.SocialTradeVisitorForm, "PlayerHead"),
        (UIFormId.ClubCompeteMemberForm, "SocialClubMemberHolder"),
        (UIFormId.ShareToChatForm, "PlayerHead"),
    ];

    // Buttons that lead to somebody's island at once, and to which of the two maps.
    private static readonly (string Place, Action Open, string Button, int Map)[] s_Visits =
    [
        ("the list of friends", static () => GameEntry.UI.OpenUIForm(UIFormId.FriendsForm), "visit", 0),
        (
            "the list of visitors",
            static () => GameEntry.UI.OpenUIForm(UIFormId.FriendsForm, (int)FriendItemType.FriendsVisitor),
            "Visit",
            0
        ),
        (
            "a card about an order",
            static () =>
                OpenChat(
                    ClubMessageType.HomeOrderHelp,
                    ChatCards.Write(new ChatData_HomeOrderHelp { itemId = HomeItemId.Carrot, quantity = 12 })
                ),
            "Help",
            Map.Cloudrow
        ),
        (
            "a card about a tree",
            static () => OpenChat(ClubMessageType.WaterHelp, ChatCards.Write(new ChatData_WaterHelp { quantity = 1 })),
            "Help",
            Map.Cloudrow
        ),
        ("a card about a stall", static () => OpenChat(ClubMessageType.SocialTradeShare, "[]"), "visit", Map.Island),
    ];

    /// <summary>
    /// Paths of buttons below the map's form, by Place. The first look at a place fills its entry,
    /// and later looks only compare with it.
    /// </summary>
    private readonly Dictionary<string, HashSet<string>> m_Seen = [];
    private readonly List<string> m_Faults = [];

    /// <summary>
    /// The levels differ in what is unlocked. An entrance that is still locked may answer with a
    /// word instead of a form, and the way through a stage is left out where stages are locked.
    /// </summary>
    [Theory]
    [InlineData(15)]
    [InlineData(30)]
    [InlineData(40)]
    public void Every_entrance_opens_twice_and_every_map_is_left_and_found_again(int level)
    {
        EnterIslandAfter(player =>
        {
            Furnish(player, level);
            player.Get<LanternsData>().Made.Add(ThingId.RoundLantern);
        });
        // The first look must see the bare map, because a button covered by a form would be
        // missing from what later looks are compared with.
        Hand.CloseForms();
        Look("at first");
        OpenAll();
        Look("after all forms");
        // The form lets the map be seen while the lantern rises.
        Hand.Tap("Lantern/BtnEntrance");
        Hand.Tap("lanternInput");
        Hand.Type("A second chair");
        Hand.Tap("ExileBtn");
        Hand.WaitFor("its way", static () => !GameEntry.UI.HasUIForm(UIFormId.LanternForm));
        OpenTwice("Lantern/BtnEntrance");
        Look("after a lantern");
        // The first round stores what can be touched on Cloudrow; the second arrives there afresh
        // and is compared with it.
        for (int time = 0; time < 2; time++)
        {
            Go("OperateMap", Map.Cloudrow);
            Look("on Cloudrow");
            if (time == 0)
            {
                OpenAll();
                Look("after all forms on Cloudrow");
            }

            Go("MainMap", Map.Island);
            Look("back from Cloudrow");
        }

        if (FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Stage))
        {
            EnterStage();
            LeaveStage();
            Look("back from a stage");
        }

        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Each card is opened from home, leads to an island and has to be left through GoHome, after
    /// which the form that held the card must be open and usable again.
    /// </summary>
    [Fact]
    public void Whoever_visits_somebody_from_any_card_sees_the_island_and_finds_home()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 2));
        Hand.CloseForms();
        // Cards with sample names lead to real neighbours.
        HasSamples = true;
        Array.ForEach([c_Neighbour, c_Neighbour + 1], static id => FriendManager.Instance.C_FRIEND_APPLY($"{id}"));
        // The applications are answered by the server, so the lists of friends are opened only
        // after both have arrived.
        Hand.WaitFor("two friends", static () => FriendManager.Instance.FriendsCount == 2);
        Look("at first");
        foreach (var (form, card) in s_Cards)
        {
            Hand.Open(form);
            Hand.Tap(card);
            Visit(Map.Island);
            Look($"on the island found in {form}");
            GoHome();
            // A form that is gone, hidden or without a button to tap counts as lost.
            if (GameEntry.UI.GetUIForm(form) is not { ActiveSelf: true } opened || !IsTouchable(opened))
            {
                m_Faults.Add($"{form} isn't there again");
            }

            Hand.CloseForms();
            Look($"back from the island found in {form}");
        }

        // The purse leads nowhere from there, and another card in the street above to the next island.
        FriendManager.Instance.VisitFriendMap(c_Neighbour, []);
        WaitThere(Map.Island);
        foreach (string button in (string[])["PlayerHead", "m_GiftBtn", "BtnCurrency"])
        {
            Hand.Tap(button);
            Hand.Wait(0.5f);
        }

        // Closes the last form first until none is left over the map, however many the three taps
        // have opened.
        while (Over.LastOrDefault() is { } form)
        {
            form.Close();
            Hand.Wait(0.3f);
        }

        Look("on the island after a look for diamonds");
        Hand.Tap("SwichFriendMap_Home");
        WaitThere(Map.Cloudrow);
        GameEntry.UI.OpenUIForm(UIFormId.FriendTreeFriendForm, FriendManager.Instance.FriendFestiveInfo);
        Hand.Tap("All notes");
        Hand.Tap("PlayerHead");
        Visit(Map.Cloudrow);
        GoHome();
        Hand.CloseForms();
        // The journey led on to Cloudrow and to another neighbour there, yet home is the map from
        // which it began.
        Assert.Equal(Map.Island, MapMgr.Instance.MapId);
        Look("back from the last island");
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Size and place of the camera at the first arrival are the measure for two other ways to the
    /// island: from Cloudrow and from a neighbour.
    /// </summary>
    [Fact]
    public void Whoever_comes_to_the_island_sees_it_from_where_it_begins()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 2));
        Hand.CloseForms();
        var camera = GameEntry.CameraManager;
        float size = camera.OrthographicSize;
        var place = camera.Position2D;
        Leave();
        Hand.GoTo(Map.Cloudrow);
        Hand.GoTo(Map.Island);
        Look();
        FriendManager.Instance.C_FRIEND_APPLY($"{c_Neighbour}");
        Hand.WaitFor("a friend", static () => FriendManager.Instance.FriendsCount == 1);
        Leave();
        FriendManager.Instance.VisitFriendMap(c_Neighbour, []);
        WaitThere(Map.Island);
        GoHome();
        Look();

        // Shifts and zooms the camera first, so that Look can't pass merely because nothing has
        // moved it.
        void Leave()
        {
            camera.UpdateMainCameraOrthographicSize(24);
            camera.SetCamera(place + new System.Numerics.Vector2(6, 4));
        }

        // Stands in for the method of the same name within this test and compares the camera, not
        // the buttons. The pause lets the camera come to rest, as the values must match exactly.
        void Look()
        {
            Hand.Wait(2);
            Assert.Equal((size, place), (camera.OrthographicSize, camera.Position2D));
        }
    }

    [Fact]
    public void The_signs_of_a_thing_tell_more_on_other_islands_too()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 2));
        Hand.CloseForms();
        FriendManager.Instance.VisitFriendMap(c_Neighbour, []);
        WaitThere(Map.Island);
        // Only a thing that yields a harvest after some time has the sign that is tapped below,
        // and it needs an entity on the map to be selected.
        var item = ItemMgr.Instance.ItemDic.Values.First(static item =>
            item is { ItemDef: { HarvestCreate: not 0, HarvestTime: not 0 }, Entity.Available: true }
        );
        GameEntry.GameEntityMoverManager.Select(item.Entity!.InteractiveComponent!, 0.1f);
        Hand.Wait(0.5f);
        Hand.Tap("InfoBar_GatherTagBtn");
        Hand.WaitForNode(Texts.Get("InfoBarPanel/Tag/HarvestTime"));
    }

    /// <summary>
    /// Runs through every entry of s_Visits from both own maps. Each time a second visit follows
    /// straight from the first, and going home must lead to the map where the player set out, not
    /// to the island in between.
    /// </summary>
    [Fact]
    public void Whoever_visits_somebody_at_once_finds_back_to_where_he_was()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 2));
        Hand.CloseForms();
        Array.ForEach([c_Neighbour, c_Neighbour + 1], static id => FriendManager.Instance.C_FRIEND_APPLY($"{id}"));
        Hand.WaitFor("two friends", static () => FriendManager.Instance.FriendsCount == 2);
        // Puts the neighbour on the list of visitors, which is one of the entries in s_Visits.
        ActOnServer(static player => Visits.LetNeighbourVisit(player, player.People[c_Neighbour], Visits.Watered));
        foreach (int own in (int[])[Map.Island, Map.Cloudrow])
        {
            Hand.GoTo(own);
            Hand.CloseForms();
            Look($"on map {own}");
            foreach (var (place, open, button, map) in s_Visits)
            {
                open();
                Hand.Tap(button);
                // 0 in s_Visits stands for the map on which the player set out: from Cloudrow the
                // list of friends leads to the neighbour's Cloudrow, while a card about a stall
                // leads to the island from either.
                WaitThere(map == 0 ? own : map);
                Look($"on the island found in {place}");
                // From there to the next.
                FriendManager.Instance.ShowCard(c_Neighbour + 1);
                Visit(map == 0 ? own : map);
                Look($"on the island after the one found in {place}");
                GoHome();
                Assert.Equal(own, MapMgr.Instance.MapId);
                // An entry doesn't say which form it opens, so any usable form over the map will
                // do.
                if (!Over.Any(IsTouchable))
                {
                    m_Faults.Add($"{place} isn't there again");
                }

                Hand.CloseForms();
                Look($"back from the island found in {place}");
            }
        }

        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// The list of friends is opened on the neighbour's island and used there for another visit. It
    /// mustn't follow the player home, where no form was open at the start.
    /// </summary>
    [Fact]
    public void Only_what_was_open_at_home_is_there_again()
    {
        EnterIslandAfter(static player => LateGame.PrepareIsland(player, 20));
        Hand.CloseForms();
        Array.ForEach([c_Neighbour, c_Neighbour + 1], static id => FriendManager.Instance.C_FRIEND_APPLY($"{id}"));
        Hand.WaitFor("two friends", static () => FriendManager.Instance.FriendsCount == 2);
        // Its info bar goes only during the visit.
        var selected = ItemMgr.Instance.ItemDic.Values.First(static item =>
            item.Entity is { Available: true, InteractiveComponent: not null }
        );
        GameEntry.GameEntityMoverManager.Select(selected.Entity!.InteractiveComponent!, 0.1f);
        // The info bar is recognised by what gives way to it: StageUnlockEnter is gone while the
        // bar shows. The last line waits for it to come back.
        Hand.WaitFor("the info bar", static () => Hand.Find("StageUnlockEnter") == null);
        FriendManager.Instance.VisitFriendMap(c_Neighbour, []);
        WaitThere(Map.Island);
        GameEntry.UI.OpenUIForm(UIFormId.FriendsForm);
        Hand.Tap("visit");
        WaitThere(Map.Island);
        GoHome();
        Assert.Empty(Over);
        Hand.WaitForNode("StageUnlockEnter");
    }

    [Fact]
    public void Whoever_visits_somebody_from_a_house_sees_the_street_there_and_at_home_what_waits()
    {
        // Nothing can be served or studied.
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            player.Get<HomeData>().Goods.Clear();
        });
        Hand.GoTo(Map.Cloudrow);
        Hand.CloseForms();
        BuildingMgr.Instance.GetBuild<TrainBuildItemCtrl>(BuildType.Train)!.OpenBuildForm();
        // The mask over the screen shows that the view into the building is in place. Leaving
        // earlier wouldn't test whether a visit clears it.
        Hand.WaitFor("the station", GameEntry.CameraManager.GetScreenMaskStatus);
        FriendManager.Instance.VisitFriendMap(c_Neighbour, []);
        WaitThere(Map.Cloudrow);
        // On the neighbour's street neither the mask nor the lock of the camera may be left from
        // the building.
        Assert.False(GameEntry.CameraManager.GetScreenMaskStatus() || GameEntry.CameraManager.IsLocked);
        GoHome();
        Assert.Empty(Over);
        // Cleared so that the dots start dark and only the changes made below can light them.
        GameEntry.RedDot.ResetValue("CookBook");
        Hand.Wait(1);
        // Each pair is an entrance and the node its dot listens to. The value is set on a child
        // such as Restaurant.Anything, so it has to travel up to the parent and reach a dot that
        // has been through a visit.
        foreach (var (entrance, node) in ((string, string)[])[("Order", "Restaurant"), ("MockDevelop", "TechTree")])
        {
            var dot = Hand.WaitForNode(entrance).GetInChildren<CommonRedDotUI>()!;
            Assert.False(dot.IsLit, entrance);
            GameEntry.RedDot.GetOrAddNode($"{node}.Anything").ChangeValue(1);
            Hand.Wait(0.5f);
            Assert.True(dot.IsLit, entrance);
        }

        Assert.Empty(Errors);
    }

    [Fact]
    public void What_was_folded_stays_folded_in_a_stage()
    {
        EnterIslandAfter(static player => Furnish(player, c_TravelLevel));
        Hand.CloseForms();
        Hand.Tap("RightList/BtnPackUp");
        Hand.Tap("LeftList/BtnPackUp");
        Hand.Wait(1);
        EnterStage();
        // A long stay, so that folding is also tested against what happens while the stage runs.
        Hand.Wait(90);
        LeaveStage();
        Hand.Wait(2);
        // BtnLayDown is there only where a list is folded, so finding both means that neither list
        // was unfolded on the way.
        Assert.NotNull(Hand.Find("RightList/BtnLayDown"));
        Assert.NotNull(Hand.Find("LeftList/BtnLayDown"));
    }

    /// <summary>
    /// The form is left in the middle of the journey and opened again, and then the journey is
    /// ended before its time. It is over once elves can be selected for the next one.
    /// </summary>
    [Fact]
    public void Whoever_sets_out_on_a_journey_looks_after_it_and_comes_home_early()
    {
        EnterIslandAfter(static player => LateGame.PrepareIsland(player, c_TravelLevel));
        Hand.CloseForms();
        Look("at first");
        GameEntry.UI.OpenUIForm(UIFormId.TravelForm);
        TravelUntil("BtnOvere");
        Hand.Tap("BtnClsoe");
        Hand.CloseForms();
        Look("while elves travel");
        GameEntry.UI.OpenUIForm(UIFormId.TravelForm);
        Hand.Tap("m_BtnBackTravel");
        TravelUntil("BtnOvere");
        Hand.Tap("BtnOvere");
        Hand.Tap("BtnConfirm");
        Hand.Tap("BtnEnd");
        TravelUntil("m_OrdinaryBtnSelectElf");
        Hand.CloseForms();
        Look("after the journey");
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// The connection is lost in turn with a form open, on another island, in a stage and on a
    /// journey. Each time the player must be able to go on from there with the next tap.
    /// </summary>
    [Fact]
    public void Whoever_loses_the_connection_goes_on_where_he_was()
    {
        EnterIslandAfter(static player => Furnish(player, c_TravelLevel));
        Hand.CloseForms();
        Look("at first");
        GameEntry.UI.OpenUIForm(UIFormId.UserInfoForm);
        Reconnect();
        // Needs the form to have outlived the loss, as the button belongs to it.
        Hand.Tap("BtnClose");
        Look("after a form during which the connection was lost");
        FriendManager.Instance.VisitFriendMap(c_Neighbour, []);
        WaitThere(Map.Island);
        Look("on another island");
        Reconnect();
        Look("on another island after the connection was lost");
        GoHome();
        Look("back from an island on which the connection was lost");
        EnterStage();
        Reconnect();
        LeaveStage();
        Look("back from a stage in which the connection was lost");
        GameEntry.UI.OpenUIForm(UIFormId.TravelForm);
        TravelUntil("BtnOvere");
        Reconnect();
        // The same button must be within reach again, which shows that the journey goes on after
        // the new connection.
        TravelUntil("BtnOvere");
        Hand.Tap("BtnClsoe");
        Hand.CloseForms();
        Look("back from a journey on which the connection was lost");
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Adds open stages and a full stock of tickets to the prepared island, so that EnterStage
    /// isn't refused for want of either.
    /// </summary>
    private static void Furnish(Player player, int level)
    {
        LateGame.PrepareIsland(player, level);
        player.Get<StagesData>().IsOpen = true;
        player[CurrencyType.StageTicket] = StageRules.MaxTickets;
    }

    private void Reconnect()
    {
        Hand.Wait(1);
        // Tells the client that the socket has closed, as if the connection had broken.
        GameEntry.WebSocket.OnClose();
        // The loss must be seen first; otherwise the next wait could be met by the old connection.
        Hand.WaitFor("the loss", static () => !GameEntry.WebSocket.IsConnected);
        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
        Hand.Wait(1);
    }

    private void EnterStage()
    {
        // Picks as many elves as the stage asks for, among those allowed to go. The request is
        // made directly and not through the forms for choosing a stage.
        var elves = ElfMgr
            .Instance.AllElfDic.Values.Where(static elf => elf.CanGoStageLevel)
            .Take(GameEntry.ConfigTable.Tables.DTStageList[c_Stage].ElfCount);
        StageChapterMgr.Instance.C_STAGE_MAP(c_Stage, [.. elves.Select(static elf => elf.ElfServerId)]);
        new StagePlayer(Hand).WaitForBoard();
    }

    private void LeaveStage()
    {
        Hand.Tap("BtnBackHome");
        Hand.Tap("BtnConfirm");
        // The form for leaving comes up before the island does. Waiting for it first keeps
        // WaitForIsland from starting too early.
        Hand.WaitFor("the small world", static () => GameEntry.UI.HasUIForm(UIFormId.LevelLeaveForm));
        Hand.WaitForIsland();
        Hand.CloseForms();
    }

    /// <summary>
    /// Plays on until the named thing can be tapped; being there isn't enough. The condition itself
    /// does the playing: each check that fails makes one move and waits a little before the next.
    /// </summary>
    private void TravelUntil(string thing)
    {
        var guide = new GuideFollower(Hand);
        var outings = new Outings(Hand);
        Hand.WaitFor(
            thing,
            () =>
            {
                if (Hand.Find(thing) is { } node && Hand.IsTappable(node))
                {
                    return true;
                }

                // The guide goes first and the outing is tried only if the guide had nothing to
                // do. If neither moves, the last form over the map is closed, since it may be what
                // blocks the way.
                if (!guide.Follow() && outings.ContinueOuting() == null)
                {
                    Over.LastOrDefault()?.Close();
                }

                Hand.Wait(0.5f);
                return false;
            }
        );
    }

    private static void OpenChat(ClubMessageType type, string card)
    {
        long now = TimeUtility.GetClientEpochTimestamp();
        // Emptied so that the one card is the only place where the button can be found.
        ChatManager.Instance.ChatMessageList_World.Clear();
        ChatManager.Instance.ChatMessageList_World.Add(
            new CHAT_MESSAGE
            {
                Type = (int)type,
                Message = "a",
                Message2 = card,
                Message3 = $"{now - 100}",
                Message4 = $"{now + 100}",
                Time = (int)now,
                UserId = c_Neighbour,
                NickName = "a",
                HeadId = 801001,
                HeadFrameId = 802001,
            }
        );
        GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.World));
    }

    /// <summary>
    /// Expects the card of the other player to be open already, as the button is looked for on that
    /// card.
    /// </summary>
    private void Visit(int map)
    {
        Hand.Tap("FriendInfoForm/Place/Sheet/Actions/m_VisitBtn");
        WaitThere(map);
    }

    /// <summary>
    /// Ready means that the map is loaded, its form is open and the transition has gone. The id
    /// tells the neighbour's island from his Cloudrow. While there is no map manager the pattern
    /// simply doesn't match.
    /// </summary>
    private void WaitThere(int map) =>
        Hand.WaitFor(
            "the other island",
            () =>
                MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true } maps
                && maps.MapId == map
                && GameEntry.UI.HasUIForm(UIFormId.FriendMapForm)
                && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
        );

    /// <summary>
    /// Waits for an own map but doesn't say which; callers that care compare MapId afterwards.
    /// </summary>
    private void GoHome()
    {
        Hand.Tap("BackSelfMap");
        Hand.WaitFor(
            "the way home",
            static () =>
                MapMgr.Instance is { isFriendMap: false, MapDataLoadComplete: true }
                && !FriendManager.Instance.isFriendVisiting
                && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
        );
    }

    private static string Frame => RandomTapper.MapFormName;
    /// <summary>
    /// Key of m_Seen. It names the map but not its owner, so islands of different neighbours share
    /// one entry and are compared with each other.
    /// </summary>
    private static string Place => $"{Frame} {MapMgr.Instance.MapId}";
    private static IEnumerable<UGuiForm> Over => RandomTapper.FormsOverMap;

    private void Go(string entrance, int map)
    {
        Hand.Tap($"{entrance}/BtnEntrance");
        Hand.WaitFor($"map {map}", () => MapMgr.Instance.MapId == map);
        Hand.WaitForMap();
        Hand.CloseForms();
    }

    /// <summary>
    /// Takes the entrances from the stored look at this place and fails if there was none. A path
    /// such as Lantern/BtnEntrance is opened, one inside m_RightDowmBtnGroup is left out.
    /// </summary>
    private void OpenAll()
    {
        foreach (
            string entrance in m_Seen[Place]
                .Where(static path => path.EndsWith("/BtnEntrance", StringComparison.Ordinal) && !path.Contains("m_RightDowmBtnGroup"))
                .ToArray()
        )
        {
            OpenTwice(entrance);
        }
    }

    /// <summary>
    /// The second tap shows that opening and closing the first time left the entrance usable. A
    /// silent entrance is noted as a fault and the round goes on.
    /// </summary>
    private void OpenTwice(string entrance)
    {
        for (int time = 1; time <= 2; time++)
        {
            // Older words aren't an answer.
            Hand.WaitFor("no words", static () => Hand.Find("Toast") == null);
            Hand.Tap(entrance);
            for (int frame = 0; frame < c_Patience && !HasAnswered; frame++)
            {
                Hand.RunFrame();
            }

            if (!HasAnswered)
            {
                m_Faults.Add($"{entrance} shows nothing that can be touched when it is tapped for the {time}. time");
            }

            // Closes from the last form down, as one entrance may bring up several. Whatever is
            // still open after 30 attempts is noted by name.
            for (int form = 0; form < c_Layers && Over.Any(); form++)
            {
                Over.Last().Close();
                Hand.Wait(0.1f);
            }

            m_Faults.AddRange(Over.Select(form => $"{form.Name} can't be closed"));
        }
    }

    // By a form, or by a word about what is missing.
    private static bool HasAnswered => Over.Any(static form => IsTouchable(form)) || Hand.Find("Toast") != null;

    private static bool IsTouchable(UGuiForm form) => RandomTapper.ButtonsOf(form).Any(Hand.IsTappable);

    // What was there before must be there again.
    private void Look(string when)
    {
        // A mask or a passing word could cover buttons, which would then be reported as lost.
        Hand.WaitFor("the frame", static () => Hand.Find(Frame) != null && Hand.Find("m_ClickMask") == null && Hand.Find("Toast") == null);
        Hand.Wait(1);
        var now = Touchable();
        // The first look at a place has nothing to compare with and only stores its buttons.
        if (m_Seen.TryAdd(Place, now))
        {
            return;
        }

        // Works in one direction: if A and B were seen and now B and C are, A is reported and C is
        // ignored.
        m_Faults.AddRange(m_Seen[Place].Except(now).Select(gone => $"{when} nobody can touch {gone}"));
    }

    // With all to which the lists at the sides scroll.
    private HashSet<string> Touchable()
    {
        // A button scrolled out of view can't be tapped, so the finds at the first position and at
        // both ends of each list are joined. The lists are left at position 0.
        HashSet<string> all = [.. Now()];
        foreach (var list in Vantry.Workbench.MiniGamePlayer.FindNodes<SideList>().Select(static side => side.GetInChildren<ScrollView>()!))
        {
            foreach (float end in (ReadOnlySpan<float>)[1, 0])
            {
                list.NormalizedPosition = end;
                Hand.Wait(0.2f);
                all.UnionWith(Now());
            }
        }

        return all;
    }

    private static HashSet<string> Now()
    {
        // Places must be up to date before IsTappable is asked about them.
        LayoutBox.Refresh(Roots.UI);
        var frame = Hand.Find(Frame)!;
        // Cuts off the path of the form and the slash after it: below a form at UI/Main,
        // UI/Main/Lantern/BtnEntrance becomes Lantern/BtnEntrance, which OpenTwice can tap as it
        // stands.
        return [.. RandomTapper.ButtonsOf(frame).Where(Hand.IsTappable).Select(button => button.FullPath[(frame.FullPath.Length + 1)..])];
    }
}
