/*
 * Plays journeys through the client's forms against server data that the tests write themselves,
 * and checks what TravelMgr, the purse and the elves hold afterwards. A test seeds the player
 * first, through EnterHarbour, EnterOnJourney or EnterIslandAfter, because the client gets its
 * state from there on entering. It then opens forms or sends requests, and waits for a node or a
 * condition before it asserts, as answers arrive later. GoOnUntil carries a journey over its
 * random events by calling Answer until a named node shows up. World.Tables is shared by seeds and
 * expectations, so a test that changes it has to restore it.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Journeys, from the harbour to the postcard.</summary>
public sealed class TravelTest : PlayTest
{
    /// <summary>
    /// The player level that the seeds here write. The place proposed in the harbour depends on it,
    /// so the expected ids 105 and 106 hold for this level, while another case uses 30.
    /// </summary>
    private const int c_Level = 17;
    /// <summary>
    /// The destination of the seeded journeys, except for the secret one. It is also what stays
    /// selected when a player without postcards taps 102.
    /// </summary>
    private const int c_Teacups = 101;
    /// <summary>
    /// Key of the food in the server's Goods, and the id that CurrentFoodSelectId holds once it is
    /// packed.
    /// </summary>
    private const int c_Lunch = 711051;
    /// <summary>
    /// An event that asks a question with BtnAnswer1. Seeding it as WaitingId makes a journey open
    /// on a known question instead of a random one.
    /// </summary>
    private const int c_Signposts = 2001;

    /// <summary>
    /// The order is a priority, as Answer takes the first name it finds. BtnGo stands last, so the
    /// next step is taken when no question, reward or story is left to deal with.
    /// </summary>
    private static readonly string[] s_Answers =
    [
        "BtnAnswer1",
        "BtnAccept",
        "m_BtnSpin",
        nameof(RewardInfoForm),
        nameof(PlotStoryForm),
        "Xiangzi",
        "PostCard",
        "BtnGo",
    ];

    /// <summary>
    /// The tables have to be loaded before a test body runs, since several tests read World.Tables
    /// to build their seed before they enter the island.
    /// </summary>
    public TravelTest() => World.Load(ContentFolder.Path);

    private static TravelMgr Travel => TravelMgr.Instance;

    /// <summary>
    /// Walks the whole way once: choose a place, choose elves, pack food, travel, unpack and open
    /// the postcard. Each choice is also tried in a way that must be refused, so the later steps
    /// show that a refusal left no trace.
    /// </summary>
    [Fact]
    public void A_journey_leads_from_the_harbour_to_a_postcard()
    {
        EnterHarbour();
        Tap("BtnSidebar");
        Tap("Travel");
        Tap("m_OrdinaryBtnSelectElf");
        // The next page has a button at the same place, which a double click doesn't reach.
        Hand.WaitForNode(nameof(UIFormId.TravelAddressForm));
        Hand.TapImmediately(Hand.ScreenPointOf("m_OrdinaryBtnSelectElf"));
        // The map leads here again.
        Tap("BtnMap");
        Tap("Area1/BtnArea");
        Hand.WaitForNode(GameEntry.ConfigTable.Tables.DTTravelDestination[c_Teacups].Name);
        // Whoever has no postcards yet goes where everybody goes.
        Tap("102/BtnBG");
        // The hint names the number of postcards that 102 asks for, taken from its first
        // condition, so the text follows the table.
        Hand.WaitForNode(
            Texts.Get("UI/Travel/NeedsPostcards", GameEntry.ConfigTable.Tables.DTTravelDestination[102].PostCardCondition[0].C)
        );
        // The refused tap must not have moved the selection from 101 to 102.
        Assert.Equal(c_Teacups, Travel.CurrentSelectAddressId);
        Tap("BtnSelectItems");
        // Nobody goes alone, and whoever was chosen can be sent back.
        Tap("Cell");
        Tap("BtnConfirm");
        Hand.WaitForNode(Texts.Get("Error/310004"));
        Tap("Slot0");
        Assert.Empty(Travel.m_SelectedElfInfos);
        // Whoever is chosen leaves the others where they are, for the next quick tap.
        var first = Place(0);
        // Both places are kept as screen points before anything is tapped. The same spots are used
        // again below, whatever the list has done in between.
        var second = Place(1);
        Hand.TapAt(second);
        var friend = Travel.m_SelectedElfInfos.Single();
        Tap("Slot0");
        Hand.TapAt(first);
        Hand.TapAt(second);
        // The elf at the second point was chosen first, sent back, and then chosen again after the
        // one at the first point. It can only be the same elf at index 1 if the list kept its
        // order all along.
        Assert.Same(friend, Travel.m_SelectedElfInfos[1]);
        // Energy as the elves' page shows it, to be compared with the packing page before any food
        // is chosen.
        string boots = ((Text)Hand.WaitForNode("EnegryText")).Value;
        Tap("Slot2");
        Hand.WaitForNode(Texts.Get("UI/Travel/ChooseItem/GridTips"));
        // The third slot answers with a tip and takes nobody, and the next elf tapped is told that
        // the seats are taken. Two travellers therefore remain.
        Assert.Equal(2, Travel.m_SelectedElfInfos.Count);
        Tap("Cell");
        Hand.WaitForNode(Texts.Get("UI/Travel/SeatsTaken"));
        Tap("BtnConfirm");
        // Counted before departure, because the journey costs one ticket and the check below
        // expects exactly one less.
        int tickets = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.TravelTicket);
        Hand.Wait(1);
        string hungry = Energy();
        Assert.Equal(boots, hungry);
        Tap("BtnItem");
        Assert.Equal([c_Lunch], Travel.CurrentFoodSelectId);
        string energy = Energy();
        Assert.NotEqual(hungry, energy);
        // Tapping the packed food takes it out again: the energy falls back to the value without
        // food and the list of chosen food is empty.
        Tap("FoodGroup/0");
        Assert.Equal((hungry, 0), (Energy(), Travel.CurrentFoodSelectId.Count));
        Tap("FoodGroup/3");
        Hand.WaitForNode(Texts.Get("UI/Travel/ChooseItem/GridTips"));
        Tap("BtnItem");
        // There is room for one.
        Tap("BtnItem");
        // The seed holds two lunches, so the second tap fails for want of room and not for want of
        // food. Energy equal to that with one lunch shows that it wasn't added.
        Assert.Equal(energy, Energy());
        Tap("BtnSelectElf");
        Tap("m_BtnConfirm");
        // What was promised while packing has to be what the journey starts with.
        Assert.Equal(energy, $"{Travel.InitEnergy}");
        Assert.Equal(tickets - 1, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.TravelTicket));
        // OfType drops ids that lead to no elf, which is why the count is checked next. The same
        // objects are looked at again after the journey, when they must be idle with no capacity
        // left.
        ElfInfo[] travellers = [.. Travel.TravelIngElfIds.Select(ElfMgr.Instance.GetElf).OfType<ElfInfo>()];
        Assert.Equal(2, travellers.Length);
        Assert.All(travellers, static elf => Assert.Equal(ElfAction.Travelling, elf.ActionStatusValue));

        GoOnUntil("BtnEnd");
        // A paid step costs ten energy, so 40 needs at least 4 entries in the log. There may be
        // more, since free steps cost none.
        Assert.True(Travel.TravelLogList.Count >= Travel.InitEnergy / 10);
        // Escape has to lead on from each page of the ending. Answer knows neither BtnEnd nor
        // BtnNext, so on those two pages the loop would wait in vain if the key did nothing.
        foreach (string next in (string[])["BtnEnd", "BtnNext", "Xiangzi", "PostCard"])
        {
            GoOnUntil(next);
            Hand.Wait(1);
            Hand.Press(Key.Escape);
        }

        Tap("OpenPostCard");
        // A DestinationId of 0 means that nobody is on a journey. The postcard is waited for
        // separately below, as it need not be there at the same moment.
        Hand.WaitFor("the end of the journey", static () => Travel.DestinationId == 0);
        Assert.Equal(1, Travel.TravelCount);
        Hand.WaitFor("the postcard", static () => Travel.CurrentPostCardNum == 1);
        Assert.All(travellers, static elf => Assert.Equal((ElfAction.Idle, 0), (elf.ActionStatusValue, elf.ElfWorkCapacityLeft)));
        // The harbour waits for the next, and the diary knows what was brought.
        Hand.WaitForNode("m_OrdinaryBtnSelectElf");
        GameEntry.UI.OpenUIForm(UIFormId.TravelLogForm);
        Hand.WaitForNode(Texts.Get("UI/Travel/Brought"));
        Hand.Wait(1);
        Hand.Tap("Journey0");
        Hand.WaitFor("a closed page", static () => Hand.Find(Texts.Get("UI/Travel/Brought")) == null);
        Assert.Empty(Errors);

        string Energy() => Hand.WaitForNode("EnegryTrans").GetInChildren<Text>()!.Value;
    }

    /// <summary>
    /// The number of lunches picks the branch of the lesson on packing. With 2 it points at the
    /// food and ends before departure; with 0 it points at BtnSelectElf, which starts the journey.
    /// </summary>
    [Theory]
    [InlineData(2)]
    [InlineData(0)]
    public void The_first_journey_is_shown_to_the_player_and_tired_elves_wake_up_for_it(int lunches)
    {
        EnterHarbour(player =>
        {
            // Runs after EnterHarbour's own seed, so this replaces the two lunches given there,
            // also with 0.
            player.Get<Vantry.Server.HomeData>().Goods[c_Lunch] = lunches;
            foreach (var elf in player.Data.Elfs)
            {
                elf.Capacity = 0;
            }

            // The best ones work elsewhere, and aren't woken for it.
            foreach (
                var elf in player
                    .Data.Elfs.OrderByDescending(static elf =>
                        (World.Tables.DTElfConfig[elf.ConfigId!.Value].Level, World.Tables.DTElfConfig[elf.ConfigId.Value].Quality)
                    )
                    .Take(2)
            )
            {
                // Sorted by level first and by quality among equals. These two are the ones a
                // careless choice would wake, so the count below fails unless working elves are
                // passed over.
                elf.Action = Vantry.Server.Elves.Working;
            }
        });
        Hand.Open(UIFormId.TravelForm);
        Hand.Wait(1);
        var guides = GuideManager.Instance;
        // Lessons are let in only after the travel page is open, so the first one that is followed
        // belongs to the page opened next.
        guides.closeGuide = false;
        GameEntry.UI.OpenUIForm(UIFormId.TravelAddressForm);
        Follow(GuideID.ModelGuide_TravelEnterTheMap, "0.5,0.5", "BtnSelectItems");
        Follow(GuideID.ModelGuide_TravelChoiceElf, "0.5,0.5");
        // The seed left every elf with a capacity of 0, so the two counted here were woken since,
        // which is just enough for a journey.
        Assert.Equal(
            2,
            ElfMgr.Instance.AllElfDic.Values.Count(static elf =>
                elf is { ElfWorkCapacityLeft: > 0, ActionStatusValue: not ElfAction.Working }
            )
        );
        for (int i = 0; i < 2; i++)
        {
            Hand.Wait(1);
            Hand.TapAt(Place(i));
        }

        Tap("BtnConfirm");
        Follow(GuideID.ModelGuide_TravelMaterialSelection, "0.5,0.5");
        // Either where food goes, or that it goes without.
        Follow(
            lunches > 0 ? GuideID.ModelGuide_TravelMaterialSelection_1 : GuideID.ModelGuide_TravelMaterialSelection_2,
            lunches > 0 ? "0.5,0.5" : "BtnSelectElf"
        );
        // Read it as (lunches == 0) == (DestinationId != 0). With 0 lunches both sides must be
        // true, so the journey has begun; with 2 both must be false, so the player is still
        // packing.
        Hand.WaitFor("the end of it", () => !guides.IsGuideRunning && lunches == 0 == (Travel.DestinationId != 0));
        Assert.Empty(Errors);

        // Presses one thing after the other within a single lesson, either a node by name or a
        // point written as "x,y". Each press waits anew until that lesson is running and has a
        // step, so a lesson that was skipped or has ended too early fails by its name.
        void Follow(GuideID guide, params string[] presses)
        {
            foreach (string press in presses)
            {
                Hand.WaitFor(
                    $"{guide}",
                    () => guides is { IsGuideRunning: true, CurrentGuideStep: not null } && guides.currentGuideId == guide
                );
                Hand.Wait(1.5f);
                Hand.Tap(press);
                if (Hand.IsPoint(press))
                {
                    // The second click of a double click doesn't end the next lesson unread.
                    RunFrames(9);
                    Hand.TapImmediately(Hand.ScreenPointOf(press));
                }
            }
        }
    }

    [Fact]
    public void A_journey_goes_on_after_the_game_was_killed()
    {
        EnterHarbour();
        string[] elves = [.. ElfMgr.Instance.AllElfDic.Keys.Take(2)];
        // Starts without the forms, and passes the first step as the callback, so it is sent once
        // the start has been answered.
        Travel.C_USER_TRAVEL_START(elves, 1, [], [], c_Teacups, Travel.C_USER_TRAVEL_GO);
        Hand.WaitFor("the first step", static () => Travel.EventId != 0);
        int met = Travel.EventId;
        int left = Travel.Energy;
        // Some events are over as soon as they are met and are logged at once. Which kind comes is
        // random, so the test notes it and expects either outcome after the restart.
        bool isOver = Travel.TravelLogList.Count > 0;
        RestartAfterKill();
        // What has happened needs no answer any more.
        Assert.Equal((c_Teacups, isOver ? 0 : met, left), (Travel.DestinationId, Travel.EventId, Travel.Energy));
        Assert.Equal(elves, Travel.TravelIngElfIds);

        GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        GoOnUntil("BtnGo");
        // Whether the event was logged before the kill or answered after it, it must be there
        // exactly once; Single fails on none and on two.
        Assert.Equal(met, Travel.TravelLogList.Single().EventId);
        Assert.Empty(Errors);
    }

    [Fact]
    public void An_answer_that_was_refused_can_be_given_again()
    {
        EnterOnJourney(
            new Vantry.Server.JourneyData
            {
                PlaceId = c_Teacups,
                Energy = 30,
                InitEnergy = 40,
                WaitingId = c_Signposts,
            }
        );
        GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        Hand.WaitForNode("BtnAnswer1");
        GameEntry.UI.CloseUIForm(UIFormId.TravelingEventForm);
        // Sends a choice that the event doesn't offer, with its form closed. The tap below can
        // only succeed if the refusal brings the question back.
        Travel.C_USER_TRAVEL_EVENT_CHOICES(9);
        Hand.WaitFor("the refusal", static () => Hand.Find("BtnAnswer1") == null);
        Tap("BtnAnswer1");
        Hand.WaitForNode("BtnGo");
        // One entry means that the refused choice left nothing in the log and the second answer
        // was counted.
        Assert.Equal(c_Signposts, Travel.TravelLogList.Single().EventId);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_heads_home_early_brings_what_was_found_so_far()
    {
        const int feather = 259001;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = c_Level;
            // ToArray matters: the query adds an elf to the player whenever it is run through.
            // Left lazy, setting the action and listing the ids would each add two more elves, and
            // the ids wouldn't belong to those that travel.
            var elves = World
                .Tables.DTElfConfig.DataList.Where(static row => row is { TravelUnenable: false, Level: 2 })
                .Take(2)
                .Select(row => Vantry.Server.Elves.Add(player, row.ID, new CommonMap.RESOURCE()))
                .ToArray();
            Array.ForEach(elves, static elf => elf.Action = Vantry.Server.Travel.Travelling);
            // The journey needs the ids of elves made in this same callback, which is why
            // EnterOnJourney, which takes a finished journey, doesn't do here.
            player.Get<Vantry.Server.TravelData>().Journey = new Vantry.Server.JourneyData
            {
                PlaceId = c_Teacups,
                Energy = 30,
                InitEnergy = 40,
                Knowledge = 4,
                ElfIds = { elves.Select(static elf => elf.ElfId) },
                Log =
                {
                    new GameExpand.USER_TRAVEL_LOG { EventId = 1001, AddKnowledge = 4 },
                },
            };
        });
        GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        Tap("BtnOvere");
        Tap("BtnConfirm");
        Tap("BtnEnd");
        Tap("BtnNext");
        Hand.Wait(1);
        Hand.TapAt(new System.Numerics.Vector2(100, 400));
        Hand.WaitFor("what they bring", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        // Single also demands that the feathers come as one entry with a count of 2, not as two
        // entries of one.
        Assert.Equal(2, Travel.EndingRewardInfo.Single(static reward => reward.configId == feather).Count);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Nobody_packs_for_a_secret_place_without_its_ticket()
    {
        EnterHarbour();
        Hand.Open(UIFormId.TravelForm);
        Tap("SpecialTog");
        GameEntry.UI.OpenUIForm(UIFormId.TravelElfSelectionForm);
        Hand.Wait(1);
        // Two travellers are enough for the rule that nobody goes alone, so the confirmation can't
        // fail for that reason and the missing ticket is what holds them back.
        ElfMgr.Instance.AllElfDic.Values.Take(2).ToList().ForEach(Travel.AddTraveller);
        Tap("BtnConfirm");
        // There is nothing to wait for when nothing should happen. The second gives the packing
        // page time to open wrongly before its absence is checked.
        Hand.Wait(1);
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.TravelElfSelectionForm));
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.SelectItemsCarryForm));
    }

    /// <summary>
    /// The end of a journey brings new postcards and areas, and either could make the page choose a
    /// place anew. The selection has to stay on the secret place just visited.
    /// </summary>
    [Fact]
    public void Whoever_comes_home_from_a_secret_place_still_looks_at_secret_places()
    {
        EnterOnJourney(new Vantry.Server.JourneyData { PlaceId = TravelPlaceId.AtticStairs, IsSpecial = true });
        Hand.Open(UIFormId.TravelForm);
        Tap("SpecialTog");
        Travel.C_USER_TRAVEL_END(Travel.FinishTravel);
        // Waits for both pieces of news, and then a moment longer, so that whatever they set off
        // has happened before the selection is read.
        Hand.WaitFor("the postcard", static () => Travel.CurrentPostCardNum == 1 && Travel.TravelArea.ContainsKey(TravelAreaId.Dollhouse));
        Hand.Wait(0.1f);
        Assert.Equal(TravelPlaceId.AtticStairs, Travel.CurrentSelectAddressId);
    }

    /// <summary>Something else may call the player away in the middle of it.</summary>
    [Fact]
    public void What_was_over_when_the_player_was_called_away_holds_nobody_up()
    {
        EnterOnJourney(
            new Vantry.Server.JourneyData
            {
                PlaceId = c_Teacups,
                Energy = 60,
                InitEnergy = 60,
                WaitingId = c_Signposts,
            }
        );
        GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        Tap("BtnAnswer1");
        Hand.Wait(1.5f);
        // Closes the journey and its dialogs while the outcome of the answer is still being shown.
        // The answer itself is waited for before the page opens again, so the page finds an event
        // that is already over.
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        WaitForAnswers();
        GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        Tap("BtnGo");
        // From 60 to 50: one step was paid for, so the reopened page offered to go on and went on
        // once.
        Hand.WaitFor("the next step", static () => Travel.Energy == 50);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Measures with the game's clock how far taps shorten what is shown, first for the event
    /// coming up and then for its outcome.
    /// </summary>
    [Fact]
    public void Whoever_has_seen_enough_goes_on_with_a_tap_on_the_landscape()
    {
        EnterOnJourney(
            new Vantry.Server.JourneyData
            {
                PlaceId = c_Teacups,
                Energy = 60,
                InitEnergy = 60,
                WaitingId = c_Signposts,
            }
        );
        GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        Hand.WaitForNode("Banner");
        var landscape = Hand.ScreenPointOf("Landscape");
        double began = Clock.Now;
        // This one was meant for what was there before.
        Hand.TapImmediately(landscape);
        Hand.Wait(0.5f);
        // Half a second after the first tap the answer must not be there, which shows that the tap
        // was ignored. The second one brings it, and the limit of 1.2 seconds includes this half
        // second.
        Assert.Null(Hand.Find("BtnAnswer1"));
        Hand.TapImmediately(landscape);
        Hand.WaitForNode("BtnAnswer1");
        Assert.InRange(Clock.Now - began, 0, 1.2);
        Tap("BtnAnswer1");
        Hand.WaitForNode("Combo");
        began = Clock.Now;
        while (Hand.Find("BtnGo") == null)
        {
            Hand.Wait(0.3f);
            Hand.TapImmediately(landscape);
        }

        // Each round waits 0.3 seconds, so the range allows for about two to four taps. The lower
        // bound fails if a single tap skips everything, the upper one if taps don't help.
        Assert.InRange(Clock.Now - began, 0.4, 1.2);
        // The taps that hurried the outcome along must not also have counted as going on.
        Assert.Equal(1, Travel.m_CurrentTravelProcess);
        Assert.Empty(Errors);
    }

    /// <summary>Something else calls the player away for a moment, while the answer is on its way.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void An_event_that_is_answered_when_its_form_opens_again_is_not_asked_twice(float secondsUntilAnswer)
    {
        EnterOnJourney(
            new Vantry.Server.JourneyData
            {
                PlaceId = c_Teacups,
                Energy = 60,
                InitEnergy = 60,
                WaitingId = c_Signposts,
            }
        );
        using var proxy = ConnectThroughProxy();
        GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        Hand.WaitForNode("BtnAnswer1");
        // From here the server's answers are held back, so the choice is sent but the client
        // doesn't learn of it until the proxy lets go.
        proxy.KeepsAnswers = true;
        Tap("BtnAnswer1");
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        Hand.Wait(secondsUntilAnswer);
        proxy.KeepsAnswers = false;
        Hand.WaitForNode("BtnGo");
        // The question could still come up late, so some more seconds pass before its absence is
        // checked.
        Hand.Wait(4);
        Assert.Null(Hand.Find("BtnAnswer1"));
        Assert.Single(Travel.TravelLogList);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Both sides show 20, and the duel still counts as won, so a draw in knowledge is enough.
    /// </summary>
    [Fact]
    public void A_duel_is_won_by_whoever_knows_enough()
    {
        const int duel = 8001;
        EnterOnJourney(
            new Vantry.Server.JourneyData
            {
                PlaceId = c_Teacups,
                Energy = 30,
                InitEnergy = 40,
                WaitingId = duel,
                Knowledge = 20,
            }
        );
        GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        Tap("BtnAccept");
        Tap("m_ObjSkipBtn");
        Hand.WaitForNode("TravelingPKForm");
        Assert.Equal(("20", "20"), (((Text)Hand.WaitForNode("redValueText")).Value, ((Text)Hand.WaitForNode("blueValueText")).Value));
        var story = GameEntry.ConfigTable.Tables.DTTravelSpecialChallengeEvent[duel];
        Hand.WaitForNode("PlotStoryForm");
        // Looks for the first line of the story told after a victory, so another story opening in
        // its place doesn't pass.
        Hand.WaitFor(
            "how it went",
            () => Hand.Find(Texts.Get(PlotStoryManager.GetPlotStoryDic(story.WinAfterEventStoryID)[0].Dialogue)) != null
        );
        GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
        Hand.WaitFor("the reward", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitForNode("BtnGo");
        // The seeded 20 and 12 gained make 32. It is waited for, as the page may show the new
        // number later than BtnGo.
        Hand.WaitFor("what they have learned", static () => Hand.Find("Att/Knowledge/TxtCurrency") is Text { Value: "32" });
        Assert.Equal((1, 1), (Travel.TravelLogList.Single().Result, Travel.TravelLogList.Single().ServerResult));

        // Who declines the next one goes on without a story.
        ActOnServer(static player => player.Get<Vantry.Server.TravelData>().Journey.WaitingId = duel);
        // Nobody passes by it.
        Tap("BtnGo");
        Tap("BtnDecline");
        Hand.WaitForNode("BtnGo");
        // Declining is logged, too, with 2 where the won duel has 1, so the log has grown to two
        // entries.
        Assert.Equal((2, 2), (Travel.TravelLogList.Count, Travel.TravelLogList[^1].Result));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_wheel_that_has_stopped_pays_its_prize_once_and_goes_by_itself()
    {
        const int wheel = 9001;
        EnterOnJourney(
            new Vantry.Server.JourneyData
            {
                PlaceId = c_Teacups,
                Energy = 30,
                InitEnergy = 40,
                WaitingId = wheel,
            }
        );
        GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        Hand.WaitForNode("m_BtnSpin");
        // The server has already decided when the wheel appears: WinKey is the index of the prize
        // in the wheel's rewards.
        var prize = GameEntry.ConfigTable.Tables.DTTravelTurntableEvent[wheel].ProgressReward[Travel.TRAVEL_EVENT_TRUNTABLE!.WinKey];
        // It has been won, and is only shown later. Meanwhile the purse may be read anew.
        int owned = GameResourceMgr.GetResourceNum(prize.ID);
        Reconnect();
        Assert.Equal(owned, GameResourceMgr.GetResourceNum(prize.ID));
        Tap("m_BtnSpin");
        // Nothing is tapped to close the wheel. Its form must be gone by itself by the time the
        // reward is shown.
        Hand.WaitFor(
            "the prize",
            static () => !GameEntry.UI.HasUIForm(UIFormId.TravelTurntableForm) && GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm)
        );
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitForNode("BtnGo");
        WaitForAnswers();
        // The same number as before the spin, after every answer is in. Neither reading the purse
        // again nor showing the prize may add it a second time.
        Assert.Equal(owned, GameResourceMgr.GetResourceNum(prize.ID));
        Assert.Equal(wheel, Travel.TravelLogList.Single().EventId);
        Assert.Empty(Errors);
    }

    /// <summary>Another form may have closed the journey's before the answers came.</summary>
    [Fact]
    public void Whatever_is_answered_while_nobody_looks_at_the_journey_counts()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = c_Level;
            var data = player.Get<Vantry.Server.TravelData>();
            // One free step along with 30 energy shows which is used first: afterwards the free
            // step is gone and the energy is still 30.
            data.FreeSteps = 1;
            data.Journey = new Vantry.Server.JourneyData
            {
                PlaceId = c_Teacups,
                Energy = 30,
                InitEnergy = 40,
                Knowledge = 20,
            };
        });
        Travel.C_USER_TRAVEL_GO();
        Hand.WaitFor("the free step", static () => Travel.EventId != 0);
        Assert.Equal((0, 30), (Travel.ActionTicketCount, Travel.Energy));
        // The callback does nothing, so no page follows from it. The state alone must remember
        // that the unpacking is still to come, and the travel page leads back to it.
        Travel.C_USER_TRAVEL_END(static () => { });
        Hand.WaitFor("the end", static () => Travel.State == JourneyState.Unpacking);
        Hand.Open(UIFormId.TravelForm);
        Tap("m_BtnBackTravel");
        Tap("BtnNext");
        Tap("Xiangzi");
        Hand.WaitFor("what they bring", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitForNode("m_OrdinaryBtnSelectElf");
        Assert.Equal((JourneyState.AtHome, 0), (Travel.State, Travel.DestinationId));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_free_step_from_a_wheel_can_be_taken_by_tired_elves()
    {
        const int wheel = 9003;
        EnterOnJourney(
            new Vantry.Server.JourneyData
            {
                PlaceId = c_Teacups,
                InitEnergy = 40,
                WaitingId = wheel,
            }
        );
        var prizes = World.Tables.DTTravelTurntableEvent[wheel].ProgressReward;
        // A copy in the original order, needed both to find each prize's position while the list
        // is overwritten and to restore the list afterwards.
        ItemChanceReward[] all = [.. prizes];
        try
        {
            // Puts the free step in every place of the wheel, so whichever index is drawn wins it.
            // Single fails at once if the table doesn't hold exactly one such prize.
            Array.ForEach(
                all,
                prize => prizes[Array.IndexOf(all, prize)] = all.Single(static each => each.ID == (int)CurrencyType.TravelSpecialTicket)
            );
            GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
            Tap("m_BtnSpin");
        }
        finally
        {
            // The table is shared with other tests, so it is restored even if the wheel never
            // showed up.
            prizes.Clear();
            prizes.AddRange(all);
        }

        Hand.WaitFor("the prize", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Tap("BtnGo");
        Hand.WaitFor("the last step", static () => Travel.EventId != 0);
        // There was no energy to pay with, so the step can only have been taken with the ticket,
        // which is used up.
        Assert.Equal((0, 0), (Travel.Energy, Travel.ActionTicketCount));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Stamps_for_a_postcard_that_comes_again_are_paid_once()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = c_Level;
            var data = player.Get<Vantry.Server.TravelData>();
            // With every postcard owned, whichever one the journey brings is a repeat and is
            // turned into stamps.
            data.Cards.AddRange(World.Tables.DTPostcard.DataList.Select(static card => card.CardID));
            data.Journey = new Vantry.Server.JourneyData { PlaceId = c_Teacups, InitEnergy = 40 };
        });
        GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        Tap("BtnEnd");
        Tap("BtnNext");
        // The purse is compared with the server's when the test ends.
        Reconnect();
        GoOnUntil("OpenPostCard");
        // Makes sure that this ending carries stamps at all, before their payment is followed.
        Assert.NotNull(Travel.TRAVEL_END!.Resource2);
        Tap("OpenPostCard");
        Hand.WaitFor("the stamps", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitFor("the end of the journey", static () => Travel.DestinationId == 0);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_whole_set_of_postcards_has_a_parcel_that_opens_once()
    {
        const int set = 11;
        int[] cards =
        [
            .. World.Tables.DTPostcard.DataList.Where(static card => card.PostCardGroup == set).Select(static card => card.CardID),
        ];
        EnterIslandAfter(player =>
        {
            player.Data.Level = c_Level;
            // All of the set but its first postcard, which is added later to complete it.
            player.Get<Vantry.Server.TravelData>().Cards.AddRange(cards[1..]);
        });
        Hand.WaitFor("the postcards", () => Travel.CurrentPostCardNum == cards.Length - 1);
        Open($"{cards.Length - 1}/{cards.Length}");
        Hand.WaitForNode("Img_Lock");
        Tap("BtnOpenReward");
        Hand.WaitForNode("ProgressRewardPage");
        Hand.WaitFor("the end of the look into it", static () => Hand.Find("ProgressRewardPage") == null);
        // A look into the parcel of an incomplete set must not count as opening it.
        Assert.Empty(Travel.CardGroupRewardIds);
        GameEntry.UI.CloseUIForm(UIFormId.PostCardRewardForm);
        Hand.Wait(0.5f);
        // Nothing is new any more.
        Assert.Equal(0, TravelMgr.PostcardRedDot.Value);

        ActOnServer(player => player.Get<Vantry.Server.TravelData>().Cards.Add(cards[0]));
        // The postcard was put straight into the server's data, so the client has to ask for it.
        Travel.USER_TRAVEL_CARD_INFO();
        // One mark for the new postcard and one for the parcel that can now be opened.
        Hand.WaitFor("the last one, and the parcel", static () => TravelMgr.PostcardRedDot.Value == 2);
        Open($"{cards.Length}/{cards.Length}");
        Assert.Null(Hand.Find("Img_Lock"));
        Tap("BtnOpenReward");
        Hand.WaitFor("what was in it", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Assert.Equal([set], Travel.CardGroupRewardIds);
        // The second tap shows the contents once more instead of paying: the page that showed them
        // before the set was complete comes up again.
        Tap("BtnOpenReward");
        Hand.WaitForNode("ProgressRewardPage");
        GameEntry.UI.CloseUIForm(UIFormId.PostCardRewardForm);
        Hand.Wait(0.5f);
        Assert.Equal(0, TravelMgr.PostcardRedDot.Value);
        Assert.Empty(Errors);

        // Finds the set among all areas and waits until its bar shows the given count, so the
        // caller looks at a page that is filled.
        void Open(string count)
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.PostCardRewardForm,
                Travel.ListTravelArea.Values.SelectMany(static area => area.model).First(static each => each.PostCardGroupID == set)
            );
            Hand.WaitFor(count, () => Hand.Find("Img_Up") is Bar bar && bar.Caption == count);
        }
    }

    [Fact]
    public void What_was_found_in_an_area_is_listed_and_paid_and_its_marks_go_out()
    {
        const int area = 1;
        const int card = 821104;
        var row = World.Tables.DTTravelArea[area];
        // The smallest number of finds that reaches the first gift. If an area had 10 finds and
        // the step were 0.33, 3.3 would be rounded up to 4; rounding down would leave the gift out
        // of reach.
        int third = (int)MathF.Ceiling(row.TotalExplorationCount * TravelRules.ProgressSteps[0]);
        EnterIslandAfter(player =>
        {
            player.Data.Level = c_Level;
            player
                .Get<Vantry.Server.TravelData>()
                .Areas.Add(
                    new GameExpand.USER_TRAVEL_AREA
                    {
                        AreaId = area,
                        CollectRewards = { row.ExplorationRateGroup1ConfigIds.Take(third) },
                        ItemUnlockReward = { row.ExplorationRateGroup1ConfigIds.Take(third).Where(static id => id != card) },
                    }
                );
        });
        // One mark is for the find whose diamonds weren't fetched, the other for the first gift.
        // This needs the card to be among the first finds; otherwise nothing would be left to
        // fetch.
        Hand.WaitFor("a mark for each", static () => TravelMgr.AreaRedDot.Value == 2);
        // The button for an area has a mark only for that one.
        foreach (int looked in (int[])[area, area + 1])
        {
            Travel.UpdateToArea(looked);
            Hand.Open(UIFormId.TravelAddressForm);
            // The map's button is lit in both rounds because some area has a mark, the area's
            // button just in the round for area 1.
            Assert.Equal((looked == area, true), (IsMarked("BtnArea"), IsMarked("BtnMap")));
            GameEntry.UI.CloseUIForm(UIFormId.TravelAddressForm);
        }

        GameEntry.UI.OpenUIForm(UIFormId.TravelPostCardAddressForm, row);
        // The cast comes before the division, which would otherwise give 0 for whole numbers. 4 of
        // 10 would read 40%.
        Hand.WaitForNode($"{(float)third / row.TotalExplorationCount * 100:0}%");
        Tap("Header1");
        // The header folds its list away, and a second tap unfolds it, so that the find can be
        // tapped.
        Assert.Null(Hand.Find($"Find{card}"));
        Hand.Tap("Header1");
        int diamonds = UserDataManager.Instance.GetDiamond();
        Tap($"Find{card}");
        Hand.WaitFor("its diamonds", () => UserDataManager.Instance.GetDiamond() == diamonds + 6);
        Hand.WaitFor("one mark less", static () => TravelMgr.AreaRedDot.Value == 1);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        // The next gift is still far, and only tells what it is.
        Tap("BtnReward2");
        Hand.WaitForNode($"{UIFormId.ItemAccessForm}");
        GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm);
        Tap("BtnReward1");
        Hand.WaitFor("the gift", static () => TravelMgr.AreaRedDot.Value == 0);
        Assert.Equal([1], Travel.TravelArea[area].ProcessReward);
        // A hasty finger gets no description.
        Hand.Wait(0.5f);
        Hand.Tap("BtnReward1");
        Hand.Wait(0.5f);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.ItemAccessForm));
        Assert.Empty(Errors);

        // A button without a dot counts as unmarked, as null is not true.
        bool IsMarked(string button) => Hand.WaitForNode(button).GetInChildren<CommonRedDotUI>()?.IsLit == true;
    }

    [Fact]
    public void Whoever_works_can_not_come_along_and_says_where_it_works()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 1));
        GameEntry.UI.OpenUIForm(UIFormId.TravelElfSelectionForm);
        ElfInfo[] workers = [.. ElfMgr.Instance.AllElfDic.Values.Where(static elf => elf.ActionStatusValue == ElfAction.Working)];
        // The tap goes to a status text that several workers may share, so it may hit another than
        // the first. The words for each worker's house are therefore all accepted.
        var words = workers.Select(static elf =>
            Texts.Get("Error/310007", BuildingMgr.Instance.GetBuild(elf.WorkBuildItemId)!.ItemDef.Name)
        );
        // They come last.
        Hand.Wait(1);
        var list = GameEntry.UI.GetUIForm(UIFormId.TravelElfSelectionForm)!.GetInChildren<ListView>()!;
        // The list is moved to its end first, so that the cells of the workers are there to be
        // tapped.
        list.Offset = list.MaxOffset;
        Tap(workers[0].GetActionStatusDesc());
        Hand.WaitFor("a word about its house", () => words.Any(static word => Hand.Find(word) != null));
        Assert.Empty(Travel.m_SelectedElfInfos);
    }

    /// <summary>
    /// The seed gives every postcard, so these don't limit the choice; what differs is the player's
    /// level and how many elves of level 2 there are beside two of level 1. One such elf leads to
    /// 105, a second one opens 106.
    /// </summary>
    [Theory]
    // Nobody goes alone.
    [InlineData(c_Level, 1, 105)]
    [InlineData(c_Level, 2, 106)]
    // All of the farthest region is for others.
    [InlineData(30, 2, 305)]
    public void The_harbour_proposes_a_place_that_the_players_elves_may_enter(int level, int grownElves, int proposed)
    {
        EnterIslandAfter(player =>
        {
            player.Data.Level = level;
            var data = player.Get<Vantry.Server.TravelData>();
            data.Level = 4;
            data.Cards.AddRange(World.Tables.DTPostcard.DataList.Select(static card => card.CardID));
            // Elves the player already had could open further places and change the proposal.
            player.Data.Elfs.Clear();
            foreach (var (elfLevel, count) in ((int, int)[])[(1, 2), (2, grownElves)])
            {
                var kinds = World.Tables.DTElfConfig.DataList.Where(row => !row.TravelUnenable && row.Level == elfLevel);
                foreach (var elf in kinds.Take(count))
                {
                    Vantry.Server.Elves.Add(player, elf.ID, new CommonMap.RESOURCE());
                }
            }
        });
        Hand.Open(UIFormId.TravelForm);
        Assert.Equal(proposed, Travel.CurrentSelectAddressId);
    }

    [Fact]
    public void Whoever_travels_better_has_room_for_more_tickets()
    {
        var tables = World.Tables;
        // The row for level 2 holds the price of going from 2 to 3.
        var price = tables.DTTravelLevel[2];
        var parts = PurseRules.PriceOf(tables, price.ConsumedItem);
        EnterIslandAfter(player =>
        {
            var data = player.Get<Vantry.Server.TravelData>();
            player.Data.Level = c_Level;
            data.Level = 2;
            data.Journeys = price.LvUpCondition[0].C;
            // Exactly the price, so the purse must be at 0 after the level was bought.
            player[CurrencyType.Gold] = price.ConsumedCoin;
            data.Cards.AddRange(tables.DTPostcard.DataList.Take(price.LvUpCondition[1].C).Select(static card => card.CardID));
            // The last part is held back here and given later, while the player is away from the
            // island.
            foreach (var part in parts.SkipLast(1))
            {
                player.Give(part.ID, part.Num, new CommonMap.RESOURCE());
            }
        });
        // Nobody looks at the journeys yet, so their mark is there again after a new login.
        EnterIsland();
        int limit = 0;
        // Events for other currencies leave the noted limit as it is, so it stays 0 until the one
        // for travel tickets arrives.
        Scope.Program.Subscribe<CurrencyLimitUpdateEventArgs>(e => limit = e.CurrencyType == CurrencyType.TravelTicket ? e.Limit : limit);
        var today = TravelMgr.RedDot.GetOrAddChild("Daily");
        Assert.Equal(1, today.Value);
        // What the level costs lies on the island, and counts elsewhere, too. So does what comes for the island meanwhile.
        Hand.GoTo(Map.Cloudrow);
        ActOnServer(player => player.Give(parts[^1].ID, parts[^1].Num, new CommonMap.RESOURCE()));
        Hand.Open(UIFormId.TravelForm);
        Assert.Equal(0, today.Value);
        // Of all that their six postcards open, the place that is hardest to reach.
        Assert.Equal(105, Travel.CurrentSelectAddressId);
        GameEntry.UI.OpenItemAccessForm(parts[0].ID);
        Hand.WaitForNode(Texts.Get("Common/HaveCount", parts[0].Num));
        GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm);
        // The hut stands here.
        GameEntry.UI.OpenItemAccessForm(HouseId.Hut);
        Hand.Wait(0.5f);
        Hand.WaitForNode(Texts.Get("Common/HaveCount", 1));
        GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm);
        GameEntry.UI.OpenUIForm(UIFormId.TravelLevelUpForm);
        Tap("m_BtnLevelUp");
        Hand.WaitFor("the next level", static () => Travel.Level == 3);
        Hand.WaitFor("the new limit", () => limit == 3);
        Assert.Equal(
            (3, 0),
            (UserDataManager.Instance.GetMaxCurrencyOrProps((int)CurrencyType.TravelTicket), UserDataManager.Instance.GetGold())
        );
        GameEntry.UI.CloseUIForm(UIFormId.TravelLevelUpForm);
        Hand.WaitForNode(Texts.Get("UI/Travel/CanGo1Destination", 3));
    }

    /// <summary>
    /// The journey becomes the server's own object and changes as the test goes on, so each test
    /// has to pass a new one.
    /// </summary>
    private void EnterOnJourney(Vantry.Server.JourneyData journey) =>
        EnterIslandAfter(player =>
        {
            player.Data.Level = c_Level;
            player.Get<Vantry.Server.TravelData>().Journey = journey;
        });

    /// <summary>
    /// Plays a lost connection and a new one, in this order, and returns when the answers are in,
    /// so a caller can compare at once.
    /// </summary>
    private void Reconnect()
    {
        GameEntry.WebSocket.ChangeConnected(false);
        GameEntry.WebSocket.OnConnected();
        WaitForAnswers();
    }

    /// <summary>Does whatever the journey asks for, one thing after the other.</summary>
    private void GoOnUntil(string thing)
    {
        while (Hand.Find(thing) == null)
        {
            // The condition does the work itself: Answer takes one action and returns true, which
            // ends this wait. The loop then looks again, so each action has a waiting time of its
            // own, and a journey of many steps doesn't run out of it.
            Hand.WaitFor(thing, () => Hand.Find(thing) != null || Answer());
        }
    }

    /// <summary>
    /// True means that something was done or has changed, so the caller should look again. False
    /// means that there is nothing to do yet, and the caller's wait goes on.
    /// </summary>
    private bool Answer()
    {
        if (GameEntry.UI.GetUIGroup(UIGroupId.Default).Forms.OfType<MiniGameFormBase>().FirstOrDefault() is { } game)
        {
            // Mini games aren't played here: the form is closed and the game reported as finished,
            // so the journey can go on.
            GameEntry.UI.CloseUIForm(game);
            Travel.C_USER_TRAVEL_EVENT_GAME_FINISH(1);
            return true;
        }

        string? next = s_Answers.FirstOrDefault(static name => Hand.Find(name) != null);
        if (next == null)
        {
            return false;
        }

        Hand.Wait(0.5f);
        // It may have closed meanwhile, or another form may have opened over it.
        if (Hand.Find(next) is not { } found)
        {
            return true;
        }

        // These two are found by the name of the form and not of a button, so a fixed point on the
        // screen is tapped.
        if (next is nameof(RewardInfoForm) or nameof(PlotStoryForm))
        {
            Hand.TapAt(new System.Numerics.Vector2(375, 1200));
            return true;
        }

        // Something lies over it or it isn't ready. Returning false has it tried again.
        if (!Hand.IsTappable(found))
        {
            return false;
        }

        Hand.Tap(next);
        return true;
    }

    /// <summary>
    /// Waits for the node and then a second longer before tapping. Where a quick tap is the point
    /// of a test, Hand is called directly.
    /// </summary>
    private void Tap(string thing)
    {
        Hand.WaitForNode(thing);
        Hand.Wait(1);
        Hand.Tap(thing);
    }

    /// <summary>
    /// Needs the page for choosing elves to be open. The result is a point on the screen, not a
    /// cell, so it keeps its place when the list changes.
    /// </summary>
    private static System.Numerics.Vector2 Place(int index) =>
        Hand.ScreenPointOf(GameEntry.UI.GetUIForm(UIFormId.TravelElfSelectionForm)!.GetInChildren<ListView>()!.Cells[index]);

    // Four elves that may travel, and nothing else.
    private void EnterHarbour(Action<Vantry.Server.Player>? change = null)
    {
        EnterIslandAfter(player =>
        {
            player.Data.Level = c_Level;
            player.Get<Vantry.Server.HomeData>().Goods[c_Lunch] = 2;
            foreach (var elf in World.Tables.DTElfConfig.DataList.Where(static row => row is { TravelUnenable: false, Level: 2 }).Take(4))
            {
                Vantry.Server.Elves.Add(player, elf.ID, new CommonMap.RESOURCE());
            }

            // Elves that find work are tired before they leave.
            foreach (var item in player.Island.Items.Where(static item => !World.ItemDefOf(item.ConfigId).IsElfHouse).ToArray())
            {
                // The query was turned into an array first, because removing an item changes the
                // collection it reads from.
                player.Island.Remove(item);
            }

            // Comes last, so a test can overrule anything set up above, such as the lunches or the
            // elves' capacity.
            change?.Invoke(player);
        });
        // Tests read the number of tickets and set out at once, so the harbour isn't ready until
        // the client knows of them.
        Hand.WaitFor("the tickets", static () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.TravelTicket) > 0);
    }
}
