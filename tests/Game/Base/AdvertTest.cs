/*
 * Plays rewarded adverts through the running game and checks which answer comes back and what is
 * paid. Apart from the pot test, the adverts are started with Ask, which hands each answer to
 * m_Answers, so the list's length counts the answers and its items tell how the adverts ended.
 * Tapping m_BtnSkip brings false, while closing the form once m_BtnBack is there brings true.
 * Tests with settings of their own write appinfo.txt first and call Init after it.
 */
using MergeItem;
using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Adverts pay whoever stays to their end, once, and nobody else.</summary>
public sealed class AdvertTest : PlayTest
{
    private const int c_Ticket = 13;
    private const int c_Journeys = 1;
    /// <summary>
    /// Holds the answers in the order they came. It starts empty in each test, because xUnit builds
    /// a new instance for every test case.
    /// </summary>
    private readonly List<bool> m_Answers = [];

    [Fact]
    public void The_copy_in_a_pot_can_be_had_for_an_advert()
    {
        EnterIslandAfter(static player =>
        {
            // The island is emptied so that the one Oyster counted at the end can only be the
            // copy. ToArray walks over a snapshot, since Remove changes the items during the loop.
            foreach (var item in player.Island.Items.ToArray())
            {
                player.Island.Remove(item);
            }

            var pot = player.Island.Create(ThingId.CopyJar, new CommonMap.COORD { X = -14, Y = 13 });
            pot.ItemConfigId = ThingId.Oyster;
            pot.ExpireTime = (uint)World.Now + World.Hour;
        });
        // Compared again at the end, to show that the copy was had for the advert and not for
        // diamonds.
        int diamonds = UserDataManager.Instance.GetDiamond();
        GameEntry.UI.OpenUIForm(UIFormId.GlassPotForm, ItemAt(-14, 13)!.Entity);
        Hand.Wait(1);
        Hand.Tap("m_BtnAds");
        Hand.Tap("m_BtnSkip");
        Hand.Wait(10);
        // Whatever a client says, this advert wasn't seen to its end.
        Hand.Tap("m_BtnAds");
        Hand.WaitForNode("m_BtnSkip");
        // Goes past the form straight to the server, with the pot's own coordinate, while the skip
        // button still shows that the advert is running.
        GameEntry.WebSocket.SendAsync(
            new C_UNLOCK_COPY_ITEM
            {
                Type = 2,
                BeforeCoord = new CommonMap.COORD { X = -14, Y = 13 },
            }
        );
        Hand.Tap("m_BtnBack");
        Hand.WaitFor("the copy", static () => ItemMgr.Instance.GetItemCount(ThingId.Oyster) == 1);
        Assert.Equal((0, diamonds), (ItemMgr.Instance.GetItemCount(ThingId.CopyJar), UserDataManager.Instance.GetDiamond()));
        AssertServerAgrees();
    }

    [Fact]
    public void What_was_earned_waits_for_the_connection_and_nothing_else_is_paid_then()
    {
        EnterIsland();
        Ask();
        Hand.WaitForNode("m_BtnBack");
        // The connection has to go before the form closes. The advert is then seen to its end but
        // its answer can't be given, and the list stays empty until OnConnected.
        GameEntry.WebSocket.ChangeConnected(false);
        GameEntry.UI.CloseUIForm(UIFormId.AdvertForm);
        Hand.Wait(0.5f);
        Assert.Empty(m_Answers);
        GameEntry.WebSocket.OnConnected();
        Hand.WaitFor("the gift", () => m_Answers is [true]);
        Ask();
        Hand.WaitForNode("m_BtnSkip");
        // This time the connection drops and returns while the advert still runs. If reconnecting
        // paid whatever was open, a second answer would follow the first; instead false comes only
        // after the skip.
        GameEntry.WebSocket.ChangeConnected(false);
        GameEntry.WebSocket.OnConnected();
        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
        Hand.Wait(0.5f);
        Assert.Single(m_Answers);
        Hand.Tap("m_BtnSkip");
        Hand.WaitFor("the answer", () => m_Answers is [true, false]);
    }

    [Fact]
    public void A_place_without_adverts_says_so()
    {
        EnterIsland();
        File.WriteAllText(
            Path.Combine(DataFolder.Root, "appinfo.txt"),
            """{"data":{"slotIds":[{"adSlotId":"1","adType":1}],"customGroup":"a-b,c"}}"""
        );
        GameEntry.AdvertisementMgr.Init();
        Ask();
        Hand.WaitFor("the answer", () => m_Answers is [false]);
        Assert.Null(Hand.Find("m_BtnSkip"));
    }

    /// <summary>
    /// The first case has one whole row beside a null and a row without adSlotId; the others have
    /// no rows at all. AdvertForm has to open in all three.
    /// </summary>
    [Theory]
    [InlineData("""{"data":{"slotIds":[{"adSlotId":"5419135991235046","adType":1},null,{"adType":1}]}}""")]
    [InlineData("""{"data":{"slotIds":null}}""")]
    [InlineData("""{"data":null}""")]
    public void One_faulty_line_refuses_no_adverts(string settings)
    {
        EnterIsland();
        File.WriteAllText(Path.Combine(DataFolder.Root, "appinfo.txt"), settings);
        GameEntry.AdvertisementMgr.Init();
        Ask();
        Hand.WaitForNode("AdvertForm");
    }

    [Fact]
    public void A_daily_gift_is_there_again_on_the_next_day()
    {
        EnterIsland();
        Assert.True(GameEntry.AdMgr.CanPlayVideoByType(c_Journeys));
        int tickets = UserDataManager.Instance.GetCurrencyOrProps(c_Ticket);
        Ask();
        Hand.Tap("m_BtnBack");
        // Seeing the advert only gives an answer; the ticket comes after this call, and the type
        // is used up with it.
        GameEntry.AdMgr.NotifyGET_ADV_REWARD(c_Journeys);
        Hand.WaitFor("the ticket", () => UserDataManager.Instance.GetCurrencyOrProps(c_Ticket) == tickets + 1);
        Assert.False(GameEntry.AdMgr.CanPlayVideoByType(c_Journeys));
        // Entering again shows that the used-up gift is remembered beyond one visit, so the next
        // day alone brings it back.
        EnterIsland();
        Assert.False(GameEntry.AdMgr.CanPlayVideoByType(c_Journeys));
        WallClock.Skip(TimeSpan.FromDays(1));
        Hand.Wait(1);
        Assert.True(GameEntry.AdMgr.CanPlayVideoByType(c_Journeys));
    }

    [Fact]
    public void The_monthly_card_is_offered_first_and_once_a_day()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.MonthCard));
        GuideManager.Instance.closeGuide = false;
        // Each day the first Ask brings the card's form and no answer, the second an advert that
        // is skipped. So one answer is there after day 0 and two after day 1.
        for (int day = 0; day < 2; day++)
        {
            Ask();
            Hand.WaitForNode("MonthCardExpirationForm");
            Hand.Wait(1);
            Assert.Null(Hand.Find("m_BtnSkip"));
            GameEntry.UI.CloseUIForm(UIFormId.MonthCardExpirationForm);
            Hand.Wait(0.5f);
            Ask();
            Hand.Tap("m_BtnSkip");
            Hand.WaitFor("the answer", () => m_Answers.Count == day + 1);
            WallClock.Skip(TimeSpan.FromDays(1));
        }
    }

    private void Ask() => GameEntry.AdMgr.ShowRewardedVideo("Test", m_Answers.Add);
}
