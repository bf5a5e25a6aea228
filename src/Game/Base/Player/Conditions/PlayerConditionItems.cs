namespace Vantry.Game;

public sealed class LevelConditionItem : ConditionItemBase
{
    public LevelConditionItem()
        : base(Condition.Level) => CheckOnEvent<UserLevelUpdateEventArgs>();

    public override int GetConditionCurrValue(ConditionParam conditionParam) => UserDataManager.Instance.GetLevel();
}

/// <summary>Compared with the highest power that the player has ever had.</summary>
public sealed class PowerConditionItem : ConditionItemBase
{
    public PowerConditionItem()
        : base(Condition.Power) => CheckOnEvent<ElfPowerUpdateEventArgs>();

    public override int GetConditionCurrValue(ConditionParam conditionParam) => UserDataManager.Instance.GetPowerMax();
}

/// <summary>Compared with the highest comfort that the player has ever had.</summary>
public sealed class ComfortConditionItem : ConditionItemBase
{
    public ComfortConditionItem()
        : base(Condition.Comfort) => CheckOnEvent<ComfortUpdateEventArgs>();

    public override int GetConditionCurrValue(ConditionParam conditionParam) => UserDataManager.Instance.GetComfortMax();
}

public sealed class IsFavorConditionItem : ConditionItemBase
{
    public IsFavorConditionItem()
        : base(Condition.IsFavor) => CheckOnEvent<IsFavorUpdateEventArgs>();

    public override int GetConditionCurrValue(ConditionParam conditionParam) => UserDataManager.Instance.GetIslandElfFavorLevel();
}

/// <summary>Compared with the amount of a currency that the player has gained in all.</summary>
public sealed class GetConditionItem : ConditionItemBase
{
    public GetConditionItem()
        : base(Condition.Get) => CheckOnEvent<CurrencyCumulativeValueUpdateEventArgs>();

    public override int GetConditionCurrValue(ConditionParam conditionParam) =>
        UserDataManager.Instance.GetCurrencyCumulativeValue((CurrencyType)conditionParam.GetConditionParamA);

    protected override string NameOf(ConditionParam conditionParam) =>
        GameEntry.ConfigTable.Tables.DTItemCurrencyDef.GetOrDefault(conditionParam.GetConditionParamA)?.Name ?? "";
}

/// <summary>Met when a function is unlocked. Parameter C is its type.</summary>
public sealed class UnlockFunctionConditionItem : ConditionItemBase
{
    public UnlockFunctionConditionItem()
        : base(Condition.UnlockFunction) => CheckOnEvent<GameFunctionLockStateUpdateEventArgs>();

    public override bool IsMeetCondition(ConditionParam conditionParam) =>
        FunctionUnlockMgr.Instance.IsUnlocked((GameFunctionType)conditionParam.C);

    public override string GetConditionDesc(ConditionParam conditionParam, string currValueColorStr) =>
        Row(conditionParam, "GetConditionDesc(ConditionParam conditionParam, string currValueColorStr)") is { } row
            ? Texts.Get(ConditionDef?.KeyDesc, Colored(row.Name, currValueColorStr))
            : "";

    public override string GetConditionIconPath(ConditionParam conditionParam) =>
        Row(conditionParam, "GetConditionIconPath(ConditionParam conditionParam)")?.Icon ?? "";

    /// <summary>The text for the function's own condition if that is what's missing, because the player can do something for it.</summary>
    public override string GetConditionUnmetTip(ConditionParam conditionParam, string principal) =>
        Row(conditionParam, "GetConditionUnmetTip(ConditionParam conditionParam, string principal)") switch
        {
            null => "",
            { UnlockCondition: { } inner } when !ConditionMgr.Instance.IsMeetCondition(inner) => ConditionMgr.Instance.GetConditionUnmetTip(
                inner,
                principal
            ),
            // The function is locked although its own condition is met, so its time is over.
            { Name: var name } when name == principal => Texts.Get("UITips/1410008"),
            var row => Texts.Get(ConditionDef?.LockTip, row.Name, principal),
        };

    private static DRFunctionUnlock? Row(ConditionParam conditionParam, string asker)
    {
        var type = (GameFunctionType)conditionParam.C;
        var row = GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault(type);
        if (row == null)
        {
            Log.Error($"UnlockFunctionConditionItem.{asker}报错，功能解锁配置表 DTFunctionUnlock 中不存在功能类型为 {type} 的解锁配置");
        }

        return row;
    }
}
