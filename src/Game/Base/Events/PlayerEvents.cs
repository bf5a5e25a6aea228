/*
 * Carries news about the player, such as currencies, levels, looks and unlocked functions, to the
 * handlers of events. Create takes an instance from the ReferencePool and fills it; events with
 * one value inherit that from ValueEvent and only name the value, and plain ones carry nothing.
 * Handlers have to read what they need during the event, because the instance is cleared and used
 * again afterwards. Where a class doesn't override Clear, old values stay until Create overwrites
 * them, so a new property must be set in Create as well.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>
/// Count and addCount are passed on as the sender gave them; nothing here checks that one fits the
/// other.
/// </summary>
public sealed class CurrencyUpdateEventArgs : GameEvent<CurrencyUpdateEventArgs>
{
    public CurrencyType CurrencyType { get; private set; }
    public int Count { get; private set; }
    public int addCount { get; private set; }

    public static CurrencyUpdateEventArgs Create(int currencyType, int count, int addCount)
    {
        var e = Acquire();
        // C# doesn't check this cast: a number that has no member in CurrencyType passes through
        // unchanged, and handlers see it as it is.
        e.CurrencyType = (CurrencyType)currencyType;
        e.Count = count;
        e.addCount = addCount;
        return e;
    }
}

/// <summary>
/// Takes the enum itself, whereas CurrencyUpdateEventArgs.Create takes a plain number, so a sender
/// with a number has to cast it first.
/// </summary>
public sealed class CurrencyLimitUpdateEventArgs : GameEvent<CurrencyLimitUpdateEventArgs>
{
    public CurrencyType CurrencyType { get; private set; }
    public int Limit { get; private set; }

    public static CurrencyLimitUpdateEventArgs Create(CurrencyType currencyType, int limit)
    {
        var e = Acquire();
        e.CurrencyType = currencyType;
        e.Limit = limit;
        return e;
    }
}

/// <summary>
/// After Create(120), Power is 120 while the handlers run, and 0 once ValueEvent.Clear has reset
/// it. The same goes for the other events here with an int.
/// </summary>
public sealed class ElfPowerUpdateEventArgs : ValueEvent<ElfPowerUpdateEventArgs, int>
{
    public int Power => Value;
}

public sealed class ComfortUpdateEventArgs : ValueEvent<ComfortUpdateEventArgs, int>
{
    public int Comfort => Value;
}

public sealed class UserLevelUpdateEventArgs : ValueEvent<UserLevelUpdateEventArgs, int>
{
    public int Level => Value;
}

public sealed class UserLevelExpUpdateEventArgs : ValueEvent<UserLevelExpUpdateEventArgs, int>
{
    public int Exp => Value;
}

/// <summary>All data of the player have been loaded again, after midnight or a reconnection.</summary>
public sealed class UserInfoUpdateEventArgs : PlainEvent<UserInfoUpdateEventArgs>;

public sealed class UserNickNameUpdateEventArgs : ValueEvent<UserNickNameUpdateEventArgs, string>
{
    /// <summary>
    /// Null after Clear, although the type doesn't say so, so a handler that needs the name later
    /// has to keep the string and not the event.
    /// </summary>
    public string NickName => Value;
}

/// <summary>The player has got or put on a head, a frame or a title.</summary>
public sealed class UserPersonalityUpdateEventArgs : GameEvent<UserPersonalityUpdateEventArgs>
{
    public int ConfigId { get; private set; }
    public UserPersonalityType UserPersonalityType { get; private set; }
    public bool IsEquip { get; private set; }

    public static UserPersonalityUpdateEventArgs Create(UserPersonalityType userPersonalityType, int configId, bool isEquip)
    {
        var e = Acquire();
        e.UserPersonalityType = userPersonalityType;
        e.ConfigId = configId;
        e.IsEquip = isEquip;
        return e;
    }
}

public sealed class RightsUpdateEventArgs : GameEvent<RightsUpdateEventArgs>
{
    public RightsType RightsType { get; private set; }
    /// <summary>
    /// Nullable only for the time before Create and after Clear, as Create asks for a value that
    /// isn't null.
    /// </summary>
    public RIGHTS? RightsInfo { get; private set; }

    public static RightsUpdateEventArgs Create(RightsType rightsType, RIGHTS rightsInfo)
    {
        var e = Acquire();
        e.RightsType = rightsType;
        e.RightsInfo = rightsInfo;
        return e;
    }

    /// <summary>
    /// Lets go of the RIGHTS object, so that an instance waiting in the pool doesn't keep it in
    /// memory.
    /// </summary>
    public override void Clear()
    {
        RightsType = RightsType.None;
        RightsInfo = null;
    }
}

/// <summary>
/// The event alone doesn't tell that something was unlocked: IsUnlock may be false too, so handlers
/// have to read it.
/// </summary>
public sealed class GameFunctionLockStateUpdateEventArgs : GameEvent<GameFunctionLockStateUpdateEventArgs>
{
    public GameFunctionType FunctionType { get; private set; }
    public bool IsUnlock { get; private set; }

    public static GameFunctionLockStateUpdateEventArgs Create(GameFunctionType functionType, bool isUnlock)
    {
        var e = Acquire();
        e.FunctionType = functionType;
        e.IsUnlock = isUnlock;
        return e;
    }
}

public sealed class EntranceUpdateEventArgs : GameEvent<EntranceUpdateEventArgs>
{
    /// <summary>
    /// Null until the first Create, whatever the type says, so instances have to come from Create
    /// and not from the constructor.
    /// </summary>
    public DREntranceList DREntranceList { get; private set; } = null!;
    public bool IsUnlock { get; private set; }

    public static EntranceUpdateEventArgs Create(DREntranceList row, bool isUnlock)
    {
        var e = Acquire();
        // Keeps a reference to the sender's row and no copy, so a handler that changed it would
        // change it for the sender too.
        e.DREntranceList = row;
        e.IsUnlock = isUnlock;
        return e;
    }
}

/// <summary>The player's figure has changed clothes.</summary>
public sealed class PlayerRoleDressUpdateEventArgs : PlainEvent<PlayerRoleDressUpdateEventArgs>;

/// <summary>A conversation with the player's figure may have become available, or have ended.</summary>
public sealed class PlayerRoleTalkUpdateEventArgs : PlainEvent<PlayerRoleTalkUpdateEventArgs>;

/// <summary>The player has paid for something with money.</summary>
public sealed class UserRechargeSumUpdateEventArgs : PlainEvent<UserRechargeSumUpdateEventArgs>;

/// <summary>The amount of a currency that the player has gained in all.</summary>
public sealed class CurrencyCumulativeValueUpdateEventArgs : GameEvent<CurrencyCumulativeValueUpdateEventArgs>
{
    public CurrencyType CurrencyType { get; private set; }
    public int CumulativeValue { get; private set; }

    public static CurrencyCumulativeValueUpdateEventArgs Create(CurrencyType currencyType, int cumulativeValue)
    {
        var e = Acquire();
        e.CurrencyType = currencyType;
        e.CumulativeValue = cumulativeValue;
        return e;
    }

    public override void Clear()
    {
        // The default is the enum's value 0, so a type read after the event no longer names the
        // currency that was sent.
        CurrencyType = default;
        CumulativeValue = 0;
    }
}

/// <summary>
/// Holds a currency type and a count like CurrencyUpdateEventArgs, but has an EventId of its own,
/// because the static field in GameEvent exists once for each TSelf. Handlers of one event
/// therefore don't get the other.
/// </summary>
public sealed class FashionScoreUpdateEventArgs : GameEvent<FashionScoreUpdateEventArgs>
{
    public CurrencyType CurrencyType { get; private set; }
    public int Count { get; private set; }

    public static FashionScoreUpdateEventArgs Create(CurrencyType currencyType, int count)
    {
        var e = Acquire();
        e.CurrencyType = currencyType;
        e.Count = count;
        return e;
    }

    public override void Clear()
    {
        CurrencyType = default;
        Count = 0;
    }
}

/// <summary>The level of friendship of the island's elves has changed.</summary>
public sealed class IsFavorUpdateEventArgs : ValueEvent<IsFavorUpdateEventArgs, int>
{
    public int IsFavor => Value;
}

/// <summary>A fog area has been cleared.</summary>
public sealed class LandPareHaveEventArgs : PlainEvent<LandPareHaveEventArgs>;

/// <summary>It may be possible now to clear a fog area.</summary>
public sealed class LandPareUpdateEventArgs : PlainEvent<LandPareUpdateEventArgs>;

public sealed class UserDataRedTipUpdateEventArgs : ValueEvent<UserDataRedTipUpdateEventArgs, bool>
{
    public bool IsShowRedTip => Value;
}

/// <summary>The player has chosen other elves for the profile.</summary>
public sealed class UserElfDisplayUpdateEventArgs : ValueEvent<UserElfDisplayUpdateEventArgs, List<int>>
{
    /// <summary>
    /// Clear drops only the reference to this list, so the sender's entries remain, unlike those in
    /// UserAttrUpdateEventArgs.
    /// </summary>
    public List<int> DisplayElfs => Value;
}

/// <summary>
/// Carries no level, so a handler has to look it up elsewhere.
/// </summary>
public sealed class UserVipLevelEventArgs : PlainEvent<UserVipLevelEventArgs>;

/// <summary>The player has gained attributes of a type. The list is emptied after the event.</summary>
public sealed class UserAttrUpdateEventArgs : GameEvent<UserAttrUpdateEventArgs>
{
    public AttrType AttrType { get; private set; }
    /// <summary>
    /// Starts as an empty list, so that Clear also works on an instance that Create hasn't filled
    /// yet.
    /// </summary>
    public List<AttrInfo> NewAttrInfos { get; private set; } = [];

    public static UserAttrUpdateEventArgs Create(AttrType attrType, List<AttrInfo> newAttrInfos)
    {
        var e = Acquire();
        e.AttrType = attrType;
        // This is the sender's own list and not a copy. If it comes with 3 entries, the sender
        // finds 0 in it after Clear, so a list that is still needed has to be copied before it is
        // handed over, and a handler has to copy the entries it wants to keep.
        e.NewAttrInfos = newAttrInfos;
        return e;
    }

    public override void Clear()
    {
        AttrType = AttrType.None;
        NewAttrInfos.Clear();
    }
}

/// <summary>The player's eggs or elves may have changed.</summary>
public sealed class EggStatusUpdateEventArgs : PlainEvent<EggStatusUpdateEventArgs>;
