/*
 * Plays journeys in a running game and checks them against TravelMgr and UserDataManager. One test
 * goes by taps from the TravelForm to the postcard; the other starts through TravelMgr directly,
 * stops at an event that wants an answer, enters again with EnterAfterKill and compares the state
 * before and after. Both begin with EnterHarbour, which prepares the player. Walk does one step of
 * the journey per call and is the polled condition of Hand.WaitFor, so waiting is what drives the
 * journey on.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Journeys, from the harbour to the postcard.</summary>
public sealed class TravelTest : PlayTest
{
    private const int c_Level = 17, c_Teacups = 101, c_Lunch = 711051;

    /// <summary>
    /// Read anew at each use, so after EnterAfterKill it gives the instance that is current then.
    /// </summary>
    private static TravelMgr Travel => TravelMgr.Instance;

    [Fact]
    public void A_journey_leads_from_the_harbour_to_a_postcard()
    {
        EnterHarbour();
        GameEntry.UI.OpenUIForm(UIFormId.TravelForm);
        Tap("m_OrdinaryBtnSelectElf");
        Tap("BtnSelectItems");
        Tap("Cell");
        Tap("Cell");
        Tap("BtnConfirm");
        int tickets = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.TravelTicket);
        Hand.Wait(1);
        Tap("BtnItem");
        Assert.Equal([c_Lunch], Travel.CurrentFoodSelectId);
        Tap("BtnSelectElf");
        Tap("m_BtnConfirm");
        Assert.Equal(tickets - 1, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.TravelTicket));
        // The elves are kept here because they are looked at once more after the journey. OfType
        // drops nulls, so a length of 2 also proves that both ids were found.
        ElfInfo[] travellers = [.. Travel.TravelIngElfIds.Select(ElfMgr.Instance.GetElf).OfType<ElfInfo>()];
        Assert.Equal(2, travellers.Length);
        Assert.All(travellers, static elf => Assert.Equal(ElfAction.Travelling, elf.ActionStatusValue));

        Hand.Get(nameof(TravelingForm));
        Hand.WaitFor("everybody to be tired", () => Walk("BtnEnd"));
        Assert.True(Travel.TravelLogList.Count >= Travel.InitEnergy / 10);
        Tap("BtnEnd");
        Tap("BtnNext");
        // With an empty name Walk never returns true. It stands first so that each poll does a
        // step, and only the DestinationId of 0 ends the wait.
        Hand.WaitFor("the end of the journey", () => Walk("") || Travel.DestinationId == 0);
        Assert.Equal(1, Travel.TravelCount);
        Hand.WaitFor("the postcard", static () => Travel.CurrentPostCardNum == 1);
        Assert.All(travellers, static elf => Assert.Equal((ElfAction.Idle, 0), (elf.ActionStatusValue, elf.ElfWorkCapacityLeft)));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_journey_goes_on_wherever_the_game_was_ended()
    {
        EnterHarbour();
        string[] elves = [.. ElfMgr.Instance.AllElfDic.Keys.Take(2)];
        bool hasBegun = false;
        Travel.C_USER_TRAVEL_START(elves, 1, [], [], c_Teacups, () => hasBegun = true);
        Hand.WaitFor("the start", () => hasBegun);
        // Until something waits for an answer.
        for (int steps = 0; Travel.EventType is not (TravelEventType.Choice or TravelEventType.MiNiGame or TravelEventType.Encounter); steps++)
        {
            // Keeps the loop from running for ever: the first eight rounds pass in any case, but
            // from steps = 8 on there must be at least 10 Energy left.
            Assert.True(steps < 8 || Travel.Energy >= 10, "Nothing asked for an answer.");
            Travel.IsGoing = false;
            Travel.C_USER_TRAVEL_GO();
            Hand.Frame();
            Hand.WaitFor("the step", static () => CheckProtosManager.Instance.ActiveProtoCount == 0);
        }
        // Taken before the game is entered again, since Travel shows only the present state.
        var (id, logs, left) = (Travel.EventId, Travel.TravelLogList.Count, Travel.Energy);
        EnterAfterKill();
        Assert.Equal((c_Teacups, id, logs, left), (Travel.DestinationId, Travel.EventId, Travel.TravelLogList.Count, Travel.Energy));
        Assert.Equal(elves, Travel.TravelIngElfIds);

        GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        Hand.Get(nameof(TravelingForm));
        // Walk looks for its target before it does anything, so it stops at BtnGo without tapping
        // it. That is why just one entry is added to the log.
        Hand.WaitFor("the answer", () => Walk("BtnGo"));
        Assert.Equal(logs + 1, Travel.TravelLogList.Count);
        Assert.Empty(Errors);
    }

    /// <summary>Does whatever the journey asks for, until something can be tapped.</summary>
    private bool Walk(string until)
    {
        if (until != "" && Workbench.Hand.Find(until) != null)
        {
            return true;
        }
        // A mini game isn't played: its form is closed and a result of 1 is reported in its place.
        if (GameEntry.UI.GetUIGroup(UIGroupId.Default).Forms.OfType<MiniGameFormBase>().FirstOrDefault() is { } game)
        {
            GameEntry.UI.CloseUIForm(game);
            Travel.C_USER_TRAVEL_EVENT_GAME_FINISH(1);
        }
        // The order decides what is tapped if several are there. BtnGo comes last, so with
        // BtnAccept and BtnGo on the screen, BtnAccept is answered before the journey goes on.
        string? next = ((string[])["BtnAnswer1", "BtnAccept", "m_BtnSpin", nameof(RewardInfoForm), nameof(PlotStoryForm), "Xiangzi", "PostCard", "OpenPostCard", "BtnGo"])
            .FirstOrDefault(static name => Workbench.Hand.Find(name) != null);
        if (next != null)
        {
            // The thing may vanish during this half second, so a button is looked up again before
            // the tap.
            Hand.Wait(0.5f);
            if (next is nameof(RewardInfoForm) or nameof(PlotStoryForm) or "OpenPostCard")
            {
                Hand.TapAt(new System.Numerics.Vector2(375, 1200));
            }
            else if (Workbench.Hand.Find(next) != null)
            {
                Hand.Tap(next);
            }
        }
        return false;
    }

    private void Tap(string thing)
    {
        Hand.Get(thing);
        Hand.Wait(1);
        Hand.Tap(thing);
    }

    // Four elves that may travel, and nothing else.
    private void EnterHarbour()
    {
        // The player is made ready before the game is entered. Two lunches and four elves leave
        // something over after a journey that takes one lunch and two elves.
        EnterAfter(static player =>
        {
            player.Data.Level = c_Level;
            player.Of<Vantry.Server.HomeData>().Goods[c_Lunch] = 2;
            foreach (var elf in Vantry.Server.World.Tables.DTElfConfig.DataList.Where(static row => row is { TravelUnenable: false, Level: 2 }).Take(4))
            {
                Vantry.Server.Elves.Add(player, elf.ID, new CommonMap.RESOURCE());
            }
        });
        Hand.WaitFor("the tickets", static () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.TravelTicket) > 0);
    }
}
