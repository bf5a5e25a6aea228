namespace Vantry.Game;

public sealed class CurrencyUpdateEventArgs : GameEvent<CurrencyUpdateEventArgs>
{
    public CurrencyType CurrencyType { get; private set; }
    public int Count { get; private set; }
    public int addCount { get; private set; }

    public static CurrencyUpdateEventArgs Create(int currencyType, int count, int addCount)
    {
        var e = Take();
        (e.CurrencyType, e.Count, e.addCount) = ((CurrencyType)currencyType, count, addCount);
        return e;
    }
}

public sealed class CurrencyLimitUpdateEventArgs : GameEvent<CurrencyLimitUpdateEventArgs>
{
    public CurrencyType CurrencyType { get; private set; }
    public int Limit { get; private set; }

    public static CurrencyLimitUpdateEventArgs Create(CurrencyType currencyType, int limit)
    {
        var e = Take();
        (e.CurrencyType, e.Limit) = (currencyType, limit);
        return e;
    }
}

public sealed class ElfPowerUpdateEventArgs : GameEvent<ElfPowerUpdateEventArgs>
{
    public int Power { get; private set; }

    public static ElfPowerUpdateEventArgs Create(int power)
    {
        var e = Take();
        e.Power = power;
        return e;
    }
}

public sealed class ComfortUpdateEventArgs : GameEvent<ComfortUpdateEventArgs>
{
    public int Comfort { get; private set; }

    public static ComfortUpdateEventArgs Create(int comfort)
    {
        var e = Take();
        e.Comfort = comfort;
        return e;
    }
}

public sealed class UserLevelUpdateEventArgs : GameEvent<UserLevelUpdateEventArgs>
{
    public int Level { get; private set; }

    public static UserLevelUpdateEventArgs Create(int level)
    {
        var e = Take();
        e.Level = level;
        return e;
    }
}

public sealed class UserLevelExpUpdateEventArgs : GameEvent<UserLevelExpUpdateEventArgs>
{
    public int Exp { get; private set; }

    public static UserLevelExpUpdateEventArgs Create(int exp)
    {
        var e = Take();
        e.Exp = exp;
        return e;
    }
}

public sealed class UserNickNameUpdateEventArgs : GameEvent<UserNickNameUpdateEventArgs>
{
    public string NickName { get; private set; } = "";

    public static UserNickNameUpdateEventArgs Create(string nickName)
    {
        var e = Take();
        e.NickName = nickName;
        return e;
    }
}

/// <summary>A head, frame or title was gained or put on.</summary>
public sealed class UserPersonalityUpdateEventArgs : GameEvent<UserPersonalityUpdateEventArgs>
{
    public int ConfigId { get; private set; }
    public UserPersonalityType UserPersonalityType { get; private set; }
    public bool IsEquip { get; private set; }

    public static UserPersonalityUpdateEventArgs Create(UserPersonalityType userPersonalityType, int configId, bool isEquip)
    {
        var e = Take();
        (e.UserPersonalityType, e.ConfigId, e.IsEquip) = (userPersonalityType, configId, isEquip);
        return e;
    }
}

public sealed class RightsUpdateEventArgs : GameEvent<RightsUpdateEventArgs>
{
    public RightsType RightsType { get; private set; }

    public static RightsUpdateEventArgs Create(RightsType type)
    {
        var e = Take();
        e.RightsType = type;
        return e;
    }
}

public sealed class GameFunctionLockStateUpdateEventArgs : GameEvent<GameFunctionLockStateUpdateEventArgs>
{
    public GameFunctionType FunctionType { get; private set; }
    public bool IsUnlock { get; private set; }

    public static GameFunctionLockStateUpdateEventArgs Create(GameFunctionType functionType, bool isUnlock)
    {
        var e = Take();
        (e.FunctionType, e.IsUnlock) = (functionType, isUnlock);
        return e;
    }
}

public sealed class EntranceUpdateEventArgs : GameEvent<EntranceUpdateEventArgs>
{
    public DREntranceList DREntranceList { get; private set; } = null!;
    public bool IsUnlock { get; private set; }

    public static EntranceUpdateEventArgs Create(DREntranceList row, bool isUnlock)
    {
        var e = Take();
        (e.DREntranceList, e.IsUnlock) = (row, isUnlock);
        return e;
    }
}
