/*
 * Checks conditions and what hangs on them: listeners that wait for conditions, functions that
 * unlock, entrances that open with their functions, and the words that tell a player what is
 * missing. ConditionMgr calls a listener once its conditions are met, FunctionUnlockMgr keeps
 * which functions are unlocked, and EntranceMgr opens or closes the way that leads to them. The
 * tests change the player's level, sums or functions and then look at the calls, events or texts
 * that follow.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Vantry.Config;
using Vantry.Game;
using Vantry.Tests.Config;

namespace Vantry.Tests.Game;

public sealed class ConditionsTest : PlayTest
{
    protected override bool HasSamples => true;

    [Fact]
    public void Whoever_waits_is_told_once_when_everything_is_met()
    {
        EnterIsland();
        var conditions = ConditionMgr.Instance;
        var player = UserDataManager.Instance;
        int level = player.GetLevel();
        // Each listener adds a number of its own, 1, 10 or 100, so the sum tells which ones ran.
        // The 11 at the end is 1 + 10: both ran once, and the removed one didn't run.
        int calls = 0;
        var next = new ConditionParam(Condition.Level, 0, Categories.None, level + 1);
        var coins = new ConditionParam(Condition.Get, (int)CurrencyType.YuanBao, Categories.None, 500);
        // The level is already reached, so the call comes at once and the result is 0. A listener
        // that has to wait gets a negative number, with which it can be removed.
        Assert.Equal(0, conditions.AddListener(new ConditionParam(Condition.Level, 0, Categories.None, level), () => calls++));
        Assert.Equal(1, calls);

        Assert.True(conditions.AddListener([next, coins], () => calls += 10) < 0);
        int removed = conditions.AddListener(next, () => calls += 100);
        conditions.RemoveListener(removed);
        player.SetLevel(level + 1);
        // Gold isn't the coin asked for. Only the level is met now, and half of the two conditions
        // must not call.
        player.AddCurrencyCumulativeValue(CurrencyType.Gold, 500);
        Hand.Wait(0.1f);
        Assert.Equal(1, calls);
        player.AddCurrencyCumulativeValue(CurrencyType.YuanBao, 500);
        // The further level comes after everything is met, and would show a listener that is
        // called a second time.
        player.SetLevel(level + 2);
        Hand.Wait(0.1f);
        Assert.Equal(11, calls);
        Assert.DoesNotContain(conditions.UnmetConditions.Values, info => info.ConditionParams.Contains(coins));
    }

    [Fact]
    public void A_store_that_is_only_data_opens_at_its_level()
    {
        EnterIsland();
        var player = UserDataManager.Instance;
        var function = GameFunctionType.CookRace;
        // One above the player's level, so the store is shut at first and a single SetLevel opens
        // it.
        int level = player.GetLevel() + 1;
        Add(
            "EntranceList",
            ("ID", (int)function),
            ("UIFormId", (int)UIFormId.ExchangeShopForm),
            ("FormData", 1),
            ("MainMapUIStr", "Right,1")
        );
        // EntranceId ties this row to the entrance added above. The condition is plain JSON, with
        // the level needed in C.
        Add(
            "FunctionUnlock",
            ("ID", (int)function),
            ("EntranceId", (int)function),
            ("Icon", "MainUI/Function/Shop"),
            ("KeyName", "Function/Shop"),
            ("UnlockCondition", new JsonObject { ["Condition"] = (int)Condition.Level, ["C"] = level })
        );
        // Comes after both rows are loaded, since it is to find the new function. The function
        // stays shut until the level is reached.
        EntranceMgr.UnlockWhenMet();
        Assert.False(EntranceMgr.Instance.OpenUIForm(function));
        player.SetLevel(level);
        Hand.Tap($"{function}");
        Hand.WaitForNode(Texts.Get("Store/Type1"));

        // Puts one row in place of the row with the same ID, if there is one, and loads that table
        // alone. The ID has to be the first column, because the old row is looked up by it.
        static void Add(string table, params (string, JsonNode?)[] columns)
        {
            var rows = JsonNode.Parse(Content.Files()(table).Span)!.AsArray();
            rows.Remove(rows.FirstOrDefault(row => (int)row!["ID"]! == (int)columns[0].Item2!));
            rows.Add(Content.Row("DR" + table, columns));
            GameEntry.ConfigTable.Tables.LoadAlone(table, JsonSerializer.SerializeToUtf8Bytes(rows));
        }
    }

    [Fact]
    public void A_way_in_closes_behind_the_last_function_that_it_leads_to()
    {
        EnterIsland();
        var functions = FunctionUnlockMgr.Instance;
        var ways = EntranceMgr.Instance;
        // Both kinds of event go into one list, so that the order between a function and its way
        // can be checked too.
        List<(GameFunctionType, bool)> told = [];
        Scope.Program.Subscribe<EntranceUpdateEventArgs>(e => told.Add((e.DREntranceList.ID, e.IsUnlock)));
        Scope.Program.Subscribe<GameFunctionLockStateUpdateEventArgs>(e => told.Add((e.FunctionType, e.IsUnlock)));
        functions.UnlockFunction(GameFunctionType.LimitTask);
        functions.UnlockFunction(GameFunctionType.BingoOrder);
        functions.LockFunction(GameFunctionType.LimitTask);
        Assert.Equal(
            (false, true),
            (functions.IsUnlocked(GameFunctionType.LimitTask), ways.IsUnlockEntrance(GameFunctionType.RegularActivity))
        );
        // Locking what is locked already tells nobody, so the list below has just one (a, false)
        // before (b, false).
        functions.LockFunction(GameFunctionType.LimitTask);
        Assert.True(ways.IsUnlockEntrance(GameFunctionType.RegularActivity));
        functions.LockFunction(GameFunctionType.BingoOrder);
        Assert.False(ways.IsUnlockEntrance(GameFunctionType.RegularActivity));
        functions.UnlockFunction(GameFunctionType.LimitTask);
        functions.UnlockFunction(GameFunctionType.BingoOrder);
        // Nothing opens while the view is held.
        GameEntry.CameraManager.IsLocked = true;
        Assert.False(ways.OpenUIForm(GameFunctionType.RegularActivity));
        GameEntry.CameraManager.IsLocked = false;
        // BingoOrder is still unlocked here. Without forcedLock the way stayed open in the same
        // case above; with it the way closes.
        functions.LockFunction(GameFunctionType.LimitTask, forcedLock: true);
        Assert.False(ways.IsUnlockEntrance(GameFunctionType.RegularActivity));
        Hand.Wait(0.1f);
        const GameFunctionType way = GameFunctionType.RegularActivity;
        const GameFunctionType a = GameFunctionType.LimitTask;
        const GameFunctionType b = GameFunctionType.BingoOrder;
        // The way is told right after the first function that opens it, not after the second. It
        // closes after the last one is locked or, at the end, after the forced lock.
        Assert.Equal(
            [
                (a, true),
                (way, true),
                (b, true),
                (a, false),
                (b, false),
                (way, false),
                (a, true),
                (way, true),
                (b, true),
                (a, false),
                (way, false),
            ],
            told
        );
    }

    [Fact]
    public void Every_kind_can_be_told_to_the_player()
    {
        EnterIsland();
        var conditions = ConditionMgr.Instance;
        foreach (var kind in GameEntry.ConfigTable.Tables.DTConditionDef.DataList.Select(static row => row.ConditionID))
        {
            // Get and Have are asked with the number of a thing, the other kinds with a house.
            // UnlockFunction reads the last number as a function, so it gets 1 instead of 203.
            int thing = kind is Condition.Get or Condition.Have ? 3 : HouseId.Hut;
            int value = kind == Condition.UnlockFunction ? 1 : 203;
            var condition = new ConditionParam(kind, thing, Categories.None, value);
            // A brace left in the text would be a placeholder that nothing has filled.
            Assert.DoesNotContain("{", conditions.GetConditionDesc(condition, "9BD171", "F55F46"), StringComparison.Ordinal);
            Assert.DoesNotContain("{", conditions.GetConditionUnmetTip(condition, "The door"), StringComparison.Ordinal);
        }

        // Colours tell what is met, and a locked door why.
        var met = Level(1);
        var unmet = Level(99);
        Assert.Contains("9BD171", conditions.GetConditionDesc(met, "9BD171", "F55F46"));
        Assert.Contains("F55F46", conditions.GetConditionDesc(unmet, "9BD171", "F55F46"));
        Assert.Equal(Texts.Get("UITips/Hoping"), conditions.GetConditionUnmetTip([met, unmet], "The door"));
        // With level 99 the level no longer stands in the way, so the tips below have to name
        // another reason.
        UserDataManager.Instance.SetLevel(99);
        // IsActivityOn is static and outlives this test, so the old one is kept and put back after
        // the one check that needs all activities off.
        var isOn = ConditionMgr.IsActivityOn;
        ConditionMgr.IsActivityOn = static _ => false;
        Assert.Equal(
            Texts.Get("UITips/1603001"),
            conditions.GetConditionUnmetTip(
                new ConditionParam(Condition.UnlockFunction, 0, Categories.None, (int)GameFunctionType.BingoOrder),
                "The door"
            )
        );
        ConditionMgr.IsActivityOn = isOn;
        const GameFunctionType plan = GameFunctionType.GoalPlan;
        Assert.Equal(
            Texts.Get("UITips/1410008"),
            conditions.GetConditionUnmetTip(
                new ConditionParam(Condition.UnlockFunction, 0, Categories.None, (int)plan),
                Texts.Get($"Function/{plan}")
            )
        );
        // Of somebody else only the level and the power are known.
        Assert.Equal(
            [false, true],
            ((int[])[15, 16]).Select(static level => FunctionUnlockMgr.IsMeetUnlockCondition(GameFunctionType.Shop, level, 0))
        );
        Assert.Empty(Errors);
    }

    private static ConditionParam Level(int level) => new(Condition.Level, 0, Categories.None, level);
}
