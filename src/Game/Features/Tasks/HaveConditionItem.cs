namespace Vantry.Game;

/// <summary>To have so many of something now. Nobody is told when it comes about.</summary>
public sealed class HaveConditionItem() : ConditionItemBase(Condition.Have)
{
    public override int GetConditionCurrValue(ConditionParam conditionParam) => GameTaskMgr.Instance.QueryHaveCount(conditionParam);

    protected override string NameOf(ConditionParam conditionParam) =>
        GameEntry.ConfigTable.Tables.GetItemName(conditionParam.GetConditionParamA);
}
