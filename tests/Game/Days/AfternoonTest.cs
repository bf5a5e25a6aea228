/*
 * Leads a player through an afternoon with elves, from presents and a story to merging, the bag
 * and the player's card. The island and belongings are set on the server first; then each
 * OpenAndTap opens a form, taps the buttons in order and records the form and the changes around
 * it. AssertSameDay checks the whole record at the end. Steps build on the state left by earlier
 * ones, so moving one changes what later ones record.
 */
using CommonMap;
using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>An afternoon with elves.</summary>
public sealed class AfternoonTest : DayTest
{
    protected override bool HasElves => true;

    [Fact]
    public void Forms_and_marks_follow_whatever_the_player_does_with_elves_and_things()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 15;
            player.Data.Setting.IsAutoHarvest = 0;
            player.Island.Items.ToList().ForEach(player.Island.Remove);
            player.Island.Create(ThingId.ElfHouse, new COORD { X = -14, Y = 12 });
            player.Island.Create(ThingId.Bow, new COORD { X = -12, Y = 12 });
            Vantry.Server.Elves.Add(player, Elf.Petalpip, new RESOURCE());
            player[CurrencyType.BagExpansionItem] = 4;
            // Asks for the elf that three become.
            player.Get<Vantry.Server.ChapterTasksData>().Island = new Vantry.Server.TaskData { TaskId = 250007 };
        });
        Hand.CloseForms();
        // Nothing was recorded before, so this lists the whole frame as added, and later records
        // hold only differences.
        RecordMapChanges("at first");
        OpenAndTap("a present given", "ElfList", "m_Btnzonglan", "Kind1005", "m_BtnDetail", "Favour", "Slot", "BtnGive");
        OpenAndTap("one more present bought", "ElfList", "m_Btnzonglan", "Kind1005", "m_BtnDetail", "Favour", "BtnAdd", "OK");
        OpenAndTap("a story paid", "ElfList", "m_Btnzonglan", "Kind1005", "m_BtnDetail", "m_ToggleGroups2", "Take it");
        OpenAndTap("three merged", "ElfList", "Merge 3");
        OpenAndTap("room made in the bag", "Backpack", "BtnExpansion", "m_BtnExpansion");
        OpenAndTap("nothing left to make more with", "Backpack", "BtnExpansion");
        OpenAndTap("an elf put on the card", "BtnUserInfo", "BtnSelectElf0", "ElfDisplaySelectFormCell");
        OpenAndTap("looked at", "BtnUserInfo");
        AssertSameDay();
    }
}
