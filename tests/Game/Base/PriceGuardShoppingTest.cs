using System.Numerics;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Who shops without looking, at seven speeds: what he means is bought, and what he doesn't isn't.</summary>
public sealed class PriceGuardShoppingTest : PlayTest
{
    private const int c_Level = 60;
    private const int c_Purse = 900_000;
    private const int c_Wares = 4;
    private const int c_TapsPerWare = 10;
    private const int c_Neighbours = 18;
    private const float c_ThingAbovePrice = 116;
    private const float c_ThingAboveAnswer = 15;
    private const float c_Rest = 4;

    private static readonly TukStoreType[] s_Stalls =
    [
        TukStoreType.Quibbit,
        TukStoreType.Building,
        TukStoreType.Special,
        TukStoreType.Mock,
        TukStoreType.MockSpecial,
    ];

    private static readonly CurrencyType[] s_Coins = [CurrencyType.Gold, CurrencyType.Wood, CurrencyType.Diamond, CurrencyType.CopperCoin];

    // There is no limit to how many are sold.
    private static readonly int[] s_Goods = [2001, 3004, 2002, 3005, 2003, 3006];

    private readonly List<string> m_Clicked = [];

    /// <param name="pause">Between two taps, in seconds.</param>
    /// <param name="maxLost">How many of 200 taps may do nothing though they were meant: for each ware the first answer, which comes too early, and the tap after it.</param>
    /// <param name="maxUnmeant">How many of 90 taps may pay that were meant for what a question covers; null from half a second on, when nothing can tell.</param>
    [Theory]
    [InlineData(0.25f, 40, 1)]
    [InlineData(0.3f, 40, 1)]
    [InlineData(0.35f, 40, 1)]
    [InlineData(0.4f, 40, 1)]
    [InlineData(0.45f, 40, 9)]
    [InlineData(0.5f, 2, null)]
    [InlineData(0.6f, 2, null)]
    public void Meant_taps_buy_and_others_pay_nothing(float pause, int maxLost, int? maxUnmeant)
    {
        EnterIslandAfter(FillStalls);
        Button.AnyClicked += OnClicked;
        int lost = s_Stalls.Sum(stall => CountLostTaps(stall, pause));
        int unmeant = maxUnmeant == null ? 0 : s_Stalls.Sum(stall => CountUnmeantPayments(stall, pause));
        Button.AnyClicked -= OnClicked;
        Assert.True(lost <= maxLost && unmeant <= (maxUnmeant ?? 0), $"{lost} taps did nothing, and {unmeant} paid for something else.");
    }

    [Fact]
    public void Who_raises_the_amount_has_seen_the_price()
    {
        const float pause = 0.5f;
        EnterIslandAfter(FillStalls);
        Button.AnyClicked += OnClicked;
        int bought = 0;
        foreach (var stall in s_Stalls)
        {
            // The ware that lies where its question has the answer.
            var answer = Open(stall).Answer;
            Tap(answer, pause);
            if (GameEntry.UI.HasUIForm(UIFormId.ItemInterfaceForm))
            {
                var more = PlaceOf(Hand.WaitForNode("m_BtnAdd"));
                Tap(more, pause);
                Tap(more, pause);
                Tap(answer, pause);
                Assert.Contains("BtnExchangeBuy", m_Clicked);
                bought++;
            }
        }

        Button.AnyClicked -= OnClicked;
        Assert.True(bought > 0);
    }

    private static void FillStalls(Player player)
    {
        player.Data.Level = c_Level;
        Array.ForEach(s_Coins, coin => player[coin] = c_Purse);
        var stalls = player.Get<StallsData>();
        Array.ForEach(s_Stalls, stall => stalls.Filled[(int)stall] = World.Now);
        foreach (var (i, shelf) in World.Tables.DTStoreField.DataList.Where(static shelf => s_Stalls.Contains(shelf.StoreType)).Index())
        {
            stalls.Shelves[shelf.ID] = new ShelfData { Goods = s_Goods[i % s_Goods.Length] };
        }
    }

    // Taps a ware and the answer to its question in turn, then the next ware.
    private int CountLostTaps(TukStoreType stall, float pause)
    {
        var (prices, answer) = Open(stall);
        var up = new Vector2(0, c_ThingAbovePrice);
        Vector2[] wares = [prices[0], prices[1] + up, prices[2], prices[3] + up];
        int lost = 0;
        for (int tap = 0; tap < c_Wares * c_TapsPerWare; tap++)
        {
            bool isAnswer = tap % 2 == 1;
            Tap(isAnswer ? answer : wares[tap / c_TapsPerWare], pause);
            lost += m_Clicked.Exists(name => name == "BtnExchangeBuy" == isAnswer) ? 0 : 1;
        }

        return lost;
    }

    // Taps a ware, and then one of the next shelf, which lies below the answer to the first one's question.
    private int CountUnmeantPayments(TukStoreType stall, float pause)
    {
        var (prices, answer) = Open(stall);
        int paid = 0;
        for (int tap = 0; tap < c_Neighbours; tap++)
        {
            Tap(prices[tap % c_Wares], pause);
            Tap(new Vector2(prices[(tap + 1) % c_Wares].X * 0.9f, answer.Y - c_ThingAboveAnswer), pause);
            paid += m_Clicked.Contains("BtnExchangeBuy") ? 1 : 0;
        }

        return paid;
    }

    // Returns the places of the prices, and of the button that buys.
    private (List<Vector2> Prices, Vector2 Answer) Open(TukStoreType stall)
    {
        Hand.CloseForms();
        ChannelListManager.Instance.CurrentListJump.Clear();
        ChannelListManager.Instance.CurrentListJump.Add((int)stall);
        GameEntry.UI.OpenUIForm(UIFormId.StoreForm);
        Hand.WaitForNode("BtnBuy");
        Hand.Wait(1);
        LayoutBox.Refresh(Roots.UI);
        List<Vector2> prices =
        [
            .. MiniGamePlayer
                .FindNodes<StoreWare>()
                .Where(static ware => ware.Active)
                .Select(static ware => PlaceOf(ware.GetInChildren<TextButton>()!))
                .OrderByDescending(static place => MathF.Round(place.Y))
                .ThenBy(static place => place.X),
        ];
        Tap(prices[0], 1);
        var answer = PlaceOf(Hand.WaitForNode("BtnExchangeBuy"));
        GameEntry.UI.CloseUIForm(UIFormId.ItemInterfaceForm);
        Hand.Wait(c_Rest);
        return (prices, answer);
    }

    private static Vector2 PlaceOf(UINode node) => Screen.ToUI(Hand.ScreenPointOf(node));

    private void OnClicked(Button button) => m_Clicked.Add(button.Name);

    private void Tap(Vector2 place, float pause)
    {
        double next = Clock.RealNow + pause;
        m_Clicked.Clear();
        Hand.TapImmediately(Screen.FromUI(place));
        Hand.WaitFor("the next tap", () => Clock.RealNow >= next);
    }
}
