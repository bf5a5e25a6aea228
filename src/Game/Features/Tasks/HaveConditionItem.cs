namespace Vantry.Game;

/// <summary>The condition to have a number of items. There is no event for it, so it is only checked on demand.</summary>
public sealed class HaveConditionItem() : ConditionItemBase(Condition.Have)
{
    public override int GetConditionCurrValue(ConditionParam conditionParam) => GameTaskMgr.Instance.QueryHaveCount(conditionParam);

    protected override string NameOf(ConditionParam conditionParam) =>
        GameEntry.ConfigTable.Tables.GetItemName(conditionParam.GetConditionParamA);
}
