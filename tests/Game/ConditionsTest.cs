/*
 * Checks that ConditionMgr calls a listener once, and only when all conditions given with it are
 * met, and that each kind in the condition table can be put into words. The listeners add 1, 10
 * and 100 to one counter, so its sum tells which of them have run.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class ConditionsTest : PlayTest
{
    [Fact]
    public void Whoever_waits_is_told_once_when_everything_is_met()
    {
        Enter();
        var conditions = ConditionMgr.Instance;
        var player = UserDataManager.Instance;
        int level = player.GetLevel(), calls = 0;
        var next = new ConditionParam(Condition.Level, 0, Categories.None, level + 1);
        var coins = new ConditionParam(Condition.Get, (int)CurrencyType.YuanBao, Categories.None, 500);
        // The level is already reached, so the callback runs at once and the id returned is 0.
        Assert.Equal(0, conditions.AddListener(new ConditionParam(Condition.Level, 0, Categories.None, level), () => calls++));
        Assert.Equal(1, calls);

        Assert.True(conditions.AddListener([next, coins], () => calls += 10) < 0);
        int removed = conditions.AddListener(next, () => calls += 100);
        conditions.RemoveListener(removed);
        player.SetLevel(level + 1);
        player.AddCurrencyCumulativeValue(CurrencyType.Gold, 500);
        Hand.Wait(0.1f);
        // The level is met, but gold doesn't count as YuanBao, and the removed listener would have
        // added 100.
        Assert.Equal(1, calls);
        player.AddCurrencyCumulativeValue(CurrencyType.YuanBao, 500);
        player.SetLevel(level + 2);
        Hand.Wait(0.1f);
        // 1 + 10: the second rise in level must not call the listener again.
        Assert.Equal(11, calls);
        Assert.DoesNotContain(conditions.UnmetConditions.Values, info => info.ConditionParams.Contains(coins));
    }

    [Fact]
    public void Every_kind_can_be_told_to_the_player()
    {
        Enter();
        var conditions = ConditionMgr.Instance;
        foreach (var kind in GameEntry.ConfigTable.Tables.DTConditionDef.DataList.Select(static row => row.ConditionID))
        {
            int thing = kind is Condition.Get or Condition.Have ? 3 : 600001, value = kind == Condition.UnlockFunction ? 1 : 203;
            var condition = new ConditionParam(kind, thing, Categories.None, value);
            // A brace left in the text would be a placeholder that was never filled.
            Assert.DoesNotContain("{", conditions.GetConditionDesc(condition, "9BD171", "F55F46"), StringComparison.Ordinal);
            Assert.DoesNotContain("{", conditions.GetConditionUnmetTip(condition, "The door"), StringComparison.Ordinal);
        }
        Assert.Empty(Errors);
    }
}
