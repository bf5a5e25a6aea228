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
        Enter();
        EnterAfter(static player =>
        {
            player.Data.Level = 12;
            player.Island.Items.ToList().ForEach(player.Island.Remove);
            foreach (var (kind, x, y) in ((int, int, int)[])
            [
                (ThingId.ElfHouse, -16, 13), (ThingId.Shell, -14, 13), (ThingId.Shell, -13, 13), (ThingId.Shell, -15, 11), (ThingId.Log, -14, 11), (ThingId.Log, -13, 11), (ThingId.Log, -15, 12), (c_Purse, -12, 11), (ThingId.Oyster, -11, 13),
                (ThingId.Rope, -14, 15), (ThingId.Rope, -13, 15), (ThingId.Rope, -15, 13)
            ])
            {
                player.Island.Create(kind, new COORD { X = x, Y = y });
            }
        });
        Hand.CloseForms();
        Look("at first");
        Do("asked for", "m_Bottom_MainTaskButton");
        Do("in the purse", "Gold/BtnCurrency");
        Do("in the papers", "Btnletter");
        Hand.Drag(At(-15, 11), At(-12, 13));
        Look("three shells merged");
        TapMap(At(-12, 11));
        Hand.Wait(0.5f);
        TapMap(At(-12, 11));
        Look("a purse picked up");
        Hand.Drag(At(-15, 12), At(-12, 11));
        Look("three logs merged");
        Hand.Drag(At(-15, 13), At(-12, 15));
        Look("three ropes merged, and the task done");
        Hand.Tap("m_Bottom_MainTaskCompleteButton");
        Look("its reward taken");
        TapMap(At(-11, 13));
        Hand.Tap($"Sell {On(-11, 13)!.ItemDef.SellValue}");
        Look("an oyster sold");
        Do("a new thing found in the handbook", "Illustrated", "m_BtnJump", "New!");
        Do("the first level of the handbook", "Illustrated", "m_Chest");
        Do("letters taken", "Btnmail", "m_BtnGetAll");
        Do("tasks of the day paid", "DailyTask", "BtnReceive");
        Do("an achievement paid", "DailyTask", "Bookmark", "Type2", "BtnReceive");
        Do("steps of the path paid", "GrowthPath", [.. ((int[])[9, 2, 4, 6, 1]).SelectMany(static stop => (string[])[$"Stop{stop}", "BtnGetGift"])]);
        Do("a lesson read", "Course", "BtnPageRight", "BtnReceive");
        Do("an egg bought", "ItemShop", "BtnBuy", "BtnExchangeBuy");
        Do("the first morning paid", "NoviceSevenDaysSignIn", "m_BtnBtnReceiveAward");
        Enter();
        Look("a new login");
        End();
    }
}
