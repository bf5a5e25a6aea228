/*
 * Plays through the handbook in a running client: what was met pays points, points fill levels,
 * and elves are turned over page by page. A test first changes the player's data inside the
 * callback of EnterIslandAfter, so that the client meets it already changed. It then opens the
 * form through EntranceMgr and taps nodes by their name or shown text. Results are read from the
 * client's managers, its red dots and the nodes on the screen.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class HandbookTest : PlayTest
{
    [Fact]
    public void What_was_met_is_paid_once_and_fills_the_book()
    {
        const int shell = 210101;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Illustrated);
            // The items are copied to an array first, since Remove may change the collection that
            // is being walked.
            foreach (var each in player.Data.Items.ToArray())
            {
                player.Island.Remove(each);
            }

            // Met is emptied after the old items are gone, so the shells created below count as
            // met for the first time.
            player.Get<Vantry.Server.HandbookData>().Met.Clear();
            foreach (var land in player.Data.Tiles.Where(static tile => tile.Status == 1).Take(3))
            {
                player.Island.Create(shell, new CommonMap.COORD { X = land.X, Y = land.Y });
            }

            player.Data.Elfs.Clear();
            // Up to three shells, but one kind: starting from 9, a single payment of one point
            // gives the 10 awaited below, while three would give 12.
            player[CurrencyType.HandbookPoint] = 9;
        });
        var book = IllustratedManager.Instance;
        Assert.Contains(shell, book.CanRecevieRewardIds);
        Assert.Equal(1, GameEntry.RedDot.GetValue("Illustrated"));
        EntranceMgr.Instance.OpenUIForm(GameFunctionType.Illustrated);
        Hand.WaitForNode("IllustratedForm");
        Hand.Wait(1);
        Hand.Tap("m_BtnJump");
        Hand.Tap("New!");
        Hand.WaitFor("the points", static () => IllustratedManager.HandbookPoint == 10);
        Assert.DoesNotContain(shell, book.CanRecevieRewardIds);
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
        // That was the last point that the first level wants.
        Hand.Tap("m_Chest");
        Hand.WaitForNode("IllustratedUpgradeForm");
        Assert.Equal(1, book.UserHandbookLevel);
        Assert.Equal(0, GameEntry.RedDot.GetValue("Illustrated.Extra"));
    }

    [Fact]
    public void Its_levels_tell_how_far_it_is_and_what_they_have_brought()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 10;
            player.Get<Vantry.Server.HandbookData>().Level = 9;
            player[CurrencyType.HandbookPoint] = 220;
        });
        EntranceMgr.Instance.OpenUIForm(GameFunctionType.Illustrated);
        var book = Hand.WaitForNode(nameof(IllustratedForm));
        Assert.Equal(220 / 244f, book.GetInChildren<Bar>()!.FillAmount);
        // Its shelves are opened by the player.
        Assert.Null(book.GetInChildren<GridBox>());
        Hand.Tap("m_Chest");
        // One percent of what few elves have is nothing.
        Assert.Equal(["+0", "+2"], Gains(book));
        Assert.Equal(Gains(book), Gains(Hand.WaitForNode(nameof(IllustratedLevelRewardForm))));
        // Of the levels 8, 9 and 10 only the one that was reached, 9, is drawn in variant 1.
        Assert.Equal(
            [false, true, false],
            new[] { 8, 9, 10 }.Select(static level =>
                Hand.Find(Texts.Get("UI/Illustrated/LevelNeeded", level))!.GetInParent<Surface>()!.Variant == 1
            )
        );

        static IEnumerable<string> Gains(UINode form)
        {
            List<Text> words = [];
            form.GetAllInChildren(words);
            // The first two gains are taken in the order in which the nodes are found, so that
            // both forms can be compared.
            return words.Select(static word => word.Value).Where(static word => word.StartsWith('+')).Take(2);
        }
    }

    protected override bool IsLoginRepeated => true;

    [Fact]
    public void Its_elves_are_turned_over_as_they_are_listed()
    {
        const int plain = 1002;
        const int better = 1012;
        const int fine = 1400;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 10;
            player.Data.Elfs.Clear();
            player.Get<Vantry.Server.HandbookData>().Met.Clear();
            foreach (int chain in (int[])[plain, fine, better])
            {
                Vantry.Server.Elves.Add(player, chain * 100 + 1, new CommonMap.RESOURCE());
            }
        });
        EntranceMgr.Instance.OpenUIForm(GameFunctionType.Illustrated);
        Hand.WaitForNode("IllustratedForm");
        Hand.Wait(1);
        Hand.Tap(Texts.Get("Function/ElfList"));
        // The button for what is new turns from one page to the next.
        HashSet<int> found = [];
        for (int i = 0; i < 3; i++)
        {
            Hand.Tap("m_BtnJump");
            // If none of the three names is shown, Find gives 0 and the set no longer equals the
            // three chains. It is sorted before it is compared, so the order of the pages doesn't
            // matter here.
            found.Add(Array.Find([plain, fine, better], static chain => Hand.Find(NameOf(chain)) != null));
        }

        Assert.Equal([plain, better, fine], found.Order());
        ((UGuiForm)GameEntry.UI.GetUIForm(UIFormId.IllustratedForm)!).UIMaskClose();
        var list = (ScrollView)Hand.WaitForNode("m_List");
        list.Offset = 50;
        Hand.Tap(NameOf(fine));
        // Three steps to the right of the fine elf lead back to it, so the pages go round at the
        // end.
        foreach (int next in (int[])[better, plain, fine])
        {
            Hand.Tap("BtnRight");
            Hand.WaitForNode(NameOf(next));
        }

        ((UGuiForm)GameEntry.UI.GetUIForm(UIFormId.IllustratedForm)!).UIMaskClose();
        Assert.Equal(50, list.Offset);
        // Among those of one quality it is the only one.
        Hand.TapAt(Hand.ScreenPointOf((Vantry.Engine.UINode)Hand.WaitForNode("Qualities").Children[2]));
        Hand.Tap(NameOf(fine));
        // With a single elf in the chosen quality, a step to the left stays on it.
        Hand.Tap("BtnLeft");
        Hand.WaitForNode(NameOf(fine));
        Assert.Empty(Errors);

        static string NameOf(int chain) => Texts.Get($"Elf/{chain}");
    }
}
