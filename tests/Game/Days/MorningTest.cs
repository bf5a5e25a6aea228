/*
 * Plays through a morning on a small island laid out by hand, and records after each step what
 * changed around the map. Merges, a sale and a row of forms follow one another on the same login,
 * so each step starts from what the last one left. A new login and the comparison with the
 * recorded day come at the end. The captions name the steps, and their order is part of what is
 * checked.
 */
using CommonMap;
using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>An ordinary morning.</summary>
public sealed class MorningTest : DayTest
{
    private const int c_Purse = 200103;

    [Fact]
    public void The_frame_around_the_island_follows_whatever_the_player_does()
    {
        // The letter that greets each new player comes before those of higher levels.
        EnterIsland();
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 12;
            // The list is copied first, since each removal changes the collection it came from.
            player.Island.Items.ToList().ForEach(player.Island.Remove);
            foreach (
                var (kind, x, y) in ((int, int, int)[])
                    [
                        (ThingId.ElfHouse, -16, 13),
                        (ThingId.Shell, -14, 13),
                        (ThingId.Shell, -13, 13),
                        (ThingId.Shell, -15, 11),
                        (ThingId.Log, -14, 11),
                        (ThingId.Log, -13, 11),
                        (ThingId.Log, -15, 12),
                        (c_Purse, -12, 11),
                        (ThingId.Oyster, -11, 13),
                        (ThingId.Rope, -14, 15),
                        (ThingId.Rope, -13, 15),
                        (ThingId.Rope, -15, 13),
                    ]
            )
            {
                player.Island.Create(kind, new COORD { X = x, Y = y });
            }
        });
        Hand.CloseForms();
        RecordMapChanges("at first");
        OpenAndTap("asked for", "m_Bottom_MainTaskButton");
        OpenAndTap("in the purse", "Gold/BtnCurrency");
        OpenAndTap("in the papers", "Btnletter");
        // The third shell lands beside the two at (-14, 13) and (-13, 13), which makes three in a
        // row.
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        RecordMapChanges("three shells merged");
        TapMap(ScreenPointOf(-12, 11));
        Hand.Wait(0.5f);
        TapMap(ScreenPointOf(-12, 11));
        RecordMapChanges("a purse picked up");
        // The logs lie at (-14, 11) and (-13, 11), and their third place is where the purse was.
        // The purse has to be picked up first, or this tile is taken.
        Hand.Drag(ScreenPointOf(-15, 12), ScreenPointOf(-12, 11));
        RecordMapChanges("three logs merged");
        Hand.Drag(ScreenPointOf(-15, 13), ScreenPointOf(-12, 15));
        RecordMapChanges("three ropes merged, and the task done");
        Hand.Tap("m_Bottom_MainTaskCompleteButton");
        RecordMapChanges("its reward taken");
        TapMap(ScreenPointOf(-11, 13));
        // The caption is put together from the oyster's own price while it still lies there; after
        // the sale ItemAt would have nothing to read.
        Hand.Tap($"Sell {ItemAt(-11, 13)!.ItemDef.SellValue}");
        RecordMapChanges("an oyster sold");
        OpenAndTap("a new thing found in the handbook", "Illustrated", "m_BtnJump", "New!");
        OpenAndTap("the first level of the handbook", "Illustrated", "m_Chest");
        OpenAndTap("letters taken", "Btnmail", "m_BtnGetAll");
        OpenAndTap("tasks of the day paid", "DailyTask", "BtnReceive");
        OpenAndTap("an achievement paid", "DailyTask", "Bookmark", "Type2", "BtnReceive");
        // The spread turns five stops into ten taps: Stop6, BtnGetGift, Stop9, BtnGetGift and so
        // on.
        OpenAndTap(
            "steps of the path paid",
            "GrowthPath",
            [.. ((int[])[6, 9, 2, 4, 1]).SelectMany(static stop => (string[])[$"Stop{stop}", "BtnGetGift"])]
        );
        OpenAndTap("a lesson read", "Course", "BtnPageRight", "BtnReceive");
        OpenAndTap("an egg bought", "ItemShop", "BtnBuy", "BtnExchangeBuy");
        OpenAndTap("the first morning paid", "NoviceSevenDaysSignIn", "m_BtnBtnReceiveAward");
        EnterIsland();
        RecordMapChanges("a new login");
        AssertSameDay();
    }
}
