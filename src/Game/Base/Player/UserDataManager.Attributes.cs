/*
 * Keeps the player's attributes and rights and turns them into bonuses on other values. InitAttrs
 * and InitRights replace the whole stock, while OnUSER_ATTR_SAVE and OnRIGHTS_UPDATE apply single
 * changes: they store first and then call OnAttributeChanged, so that elf power, comfort and
 * capacities are reported with the new bonus. The Calculate methods read the result through
 * Bonuses. Rights can expire, so both ways of storing them end in OnRightsUpdate, which asks the
 * server again and sets a timer that leads back to itself.
 */
using CommonMap;
using GameExpand;
using User;

namespace Vantry.Game;

public partial class UserDataManager
{
    private const string c_RightsTimer = "UPDATE_RIGHTS";
    /// <summary>
    /// The least time between two requests for the same expired rights, in the unit of the client's
    /// timestamps.
    /// </summary>
    private const int c_RightsRequestInterval = 60;

    private long m_LastRightsRequest;

    /// <summary>The player's attributes by type and id. Several sources can add to one attribute.</summary>
    public Dictionary<AttrType, Dictionary<int, AttrInfo>> AttrDic { get; } = [];

    /// <summary>What the player's attributes and rights improve.</summary>
    public Bonuses Bonuses =>
        field ??= new Bonuses(
            AttrDic.Values.SelectMany(static attrs => Stored(attrs.Values)),
            id => GetEffectiveRightsValue((RightsType.AddAttr, id))
        );

    public AttrInfo? GetAttr(AttrType attrType, int attrId) => AttrDic.GetValueOrDefault(attrType)?.GetValueOrDefault(attrId);

    /// <summary>
    /// The list is a new one, so a caller can change it without touching AttrDic, but the AttrInfo
    /// objects in it are the stored ones.
    /// </summary>
    public List<AttrInfo> GetAttr(AttrType attrType) => AttrDic.TryGetValue(attrType, out var attrs) ? [.. attrs.Values] : [];

    /// <summary>The sum of the fixed amounts, or that of the shares.</summary>
    public float CalculateAttrValue(AttrType attrType, bool isFixedValue)
    {
        var bonus = Bonuses.Of(attrType);
        return isFixedValue ? bonus.Amount : bonus.Share;
    }

    public float CalculateAttrBonus(AttrType attrType, float baseValue) => Bonuses.Of(attrType).IncreaseOf(baseValue);

    /// <summary>
    /// Counts just the given attributes. What the player owns plays no part, unlike in the overload
    /// that takes a type.
    /// </summary>
    public static float CalculateAttrBonus(IReadOnlyCollection<AttrInfo> attrInfos, float baseValue) =>
        Bonuses.Sum(Stored(attrInfos)).IncreaseOf(baseValue);

    /// <summary>What an attribute in a row of the tables adds to a value.</summary>
    public static float CalculateAttrBonus(AttrNumGroup? attrNumGroup, float baseValue) => CalculateAttrBonus([attrNumGroup], baseValue);

    /// <summary>
    /// A missing list or an empty entry in it counts as no bonus.
    /// </summary>
    public static float CalculateAttrBonus(IReadOnlyCollection<AttrNumGroup?>? attrNumGroups, float baseValue) =>
        Bonuses.Sum((attrNumGroups ?? []).OfType<AttrNumGroup>()).IncreaseOf(baseValue);

    /// <summary>
    /// The key under which a right is stored. Only AddAttr can occur several times, once for each
    /// attribute: with AttrId 7 the key is (AddAttr, 7), while another type gives (type, 0).
    /// </summary>
    public static (RightsType, int) GetRightsTypeByRights(RIGHTS rights) =>
        ((RightsType)rights.Type, (RightsType)rights.Type == RightsType.AddAttr ? rights.Attr?.AttrId ?? 0 : 0);

    public bool GetRightsInfoIsUnLock((RightsType, int) key) => GetRightsInfo(key).Status == 1;

    /// <summary>
    /// A right that is not stored gives a new, empty object whose Status is 0, so callers need no
    /// null check. That object does not enter rightsDic, and changes to it are lost.
    /// </summary>
    public RIGHTS GetRightsInfo((RightsType, int) key) => Data.rightsDic.GetValueOrDefault(key) ?? new RIGHTS();

    /// <summary>What a right gives at present: a number, or a percentage.</summary>
    public int GetEffectiveRightsValue((RightsType Type, int Id) key)
    {
        var rights = GetRightsInfo(key);
        if (rights.Status != 1)
        {
            return 0;
        }

        if (key.Type != RightsType.AddAttr)
        {
            return rights.Count;
        }

        if (rights.Attr == null || AttrInfo.Create(rights.Attr) is not { } attr)
        {
            return 0;
        }

        // Shares become whole percentages, and the cast cuts off the rest: 0.125 gives 12.
        return (int)(attr.AttrDef.IsFixedValue ? attr.Value : attr.Value * 100);
    }

    /// <summary>
    /// The reply is handled like any other update: rights that it leaves out stay as they are.
    /// </summary>
    public void PullServerRightsInfo(IEnumerable<int>? rightsTypes) =>
        Scope.Ask(new C_RIGHTS_INFO { Types_ = { rightsTypes ?? [] } }, (S_RIGHTS_INFO reply) => OnRIGHTS_UPDATE(reply.RightsList));

    private static IEnumerable<(DRAttributeDef?, float)> Stored(IEnumerable<AttrInfo> attrs) =>
        attrs.Select(static attr => ((DRAttributeDef?)attr.AttrDef, attr.AttrValue));

    private void InitAttrs(IEnumerable<ATTR> attrs)
    {
        // Cleared and filled again, not replaced, because the query that Bonuses was given reads
        // this same dictionary.
        AttrDic.Clear();
        Merge(AttrDic, attrs);
    }

    /// <summary>
    /// Adds up entries with the same type and id. The first one is stored as an object and later
    /// ones are added into it. Data from which no AttrInfo can be made are skipped.
    /// </summary>
    private static void Merge(Dictionary<AttrType, Dictionary<int, AttrInfo>> into, IEnumerable<ATTR> attrs)
    {
        foreach (var data in attrs)
        {
            if (AttrInfo.Create(data) is not { } attr)
            {
                continue;
            }

            if (!into.TryGetValue(attr.AttrDef.AttrType, out var ofType))
            {
                ofType = [];
                into.Add(attr.AttrDef.AttrType, ofType);
            }

            if (!ofType.TryAdd(attr.Id, attr))
            {
                ofType[attr.Id].Add(attr);
            }
        }
    }

    private void OnUSER_ATTR_SAVE(S_USER_ATTR_SAVE push)
    {
        Merge(AttrDic, push.UserAddAttrList);
        Dictionary<AttrType, Dictionary<int, AttrInfo>> changed = [];
        // The same data are merged a second time into an empty dictionary, which gives the gain
        // alone. If 10 is stored and 3 and 2 arrive, AttrDic holds 15 and the event reports 5.
        Merge(changed, push.UserAddAttrList);
        foreach (var (type, attrs) in changed)
        {
            OnAttributeChanged(type, [.. attrs.Values]);
        }
    }

    /// <summary>
    /// Must run after the new values are stored, because the refreshing methods calculate from
    /// them. The list is empty if a right caused the change.
    /// </summary>
    private void OnAttributeChanged(AttrType type, List<AttrInfo> gained)
    {
        GameEntry.Event.Fire(this, UserAttrUpdateEventArgs.Create(type, gained));
        switch (type)
        {
            case AttrType.ElfPower:
                RefreshElfPower();
                break;
            case AttrType.BackpackCapacity:
                GameEntry.Event.Fire(this, BackpackTravellingBagUpperLimitUpdateEventArgs.Create());
                break;
            case AttrType.GoldCapacity:
                RefreshMaxCurrencyOrProps(CurrencyType.Gold);
                break;
            case AttrType.WoodCapacity:
                RefreshMaxCurrencyOrProps(CurrencyType.Wood);
                break;
            case AttrType.ComfortAttr:
                RefreshComfort();
                break;
        }
    }

    private void InitRights(IEnumerable<RIGHTS> rightsList)
    {
        Data.rightsDic.Clear();
        foreach (var rights in rightsList.Where(static rights => rights.Status != 0))
        {
            Data.rightsDic[GetRightsTypeByRights(rights)] = rights;
        }

        OnRightsUpdate();
    }

    private void OnRIGHTS_UPDATE(IEnumerable<RIGHTS> rightsList)
    {
        foreach (var rights in rightsList)
        {
            // A status of 0 is stored here too, unlike in InitRights, because it must overwrite
            // the entry of a right that was active before.
            Data.rightsDic[GetRightsTypeByRights(rights)] = rights;
            GameEntry.Event.Fire(this, RightsUpdateEventArgs.Create((RightsType)rights.Type, rights));
            // The right adds to an attribute, so everything that depends on it must be updated.
            if (GameEntry.ConfigTable.Tables.DTAttributeDef.GetOrDefault(GetRightsTypeByRights(rights).Item2) is { } attribute)
            {
                OnAttributeChanged(attribute.AttrType, []);
            }
        }

        OnRightsUpdate();
    }

    // Asks the server for rights that have expired, and sets a timer for the next one.
    private void OnRightsUpdate()
    {
        long now = TimeUtility.GetClientEpochTimestamp();
        RIGHTS[] expiring = [.. Data.rightsDic.Values.Where(static rights => rights is { Status: 1, RefreshTime: > 0 })];
        RIGHTS[] expired = [.. expiring.Where(rights => rights.RefreshTime <= now)];
        // The earliest expiry still to come. The largest long means that there is none.
        long next = expiring.Except(expired).Select(static rights => (long)rights.RefreshTime).DefaultIfEmpty(long.MaxValue).Min();
        if (expired.Length > 0)
        {
            // If the server returns a right unchanged, the client must not ask for it again at once.
            if (now - m_LastRightsRequest >= c_RightsRequestInterval || expired.Any(rights => rights.RefreshTime > m_LastRightsRequest))
            {
                // Set before the request, so that the reply finds it. If a right expires at 1000
                // and comes back unchanged at 1001, neither condition holds, and the timer is set
                // for 1061, when the interval has passed and the client asks again.
                m_LastRightsRequest = now;
                PullServerRightsInfo(expired.Select(static rights => rights.Type));
            }

            next = Math.Min(next, now + c_RightsRequestInterval);
        }

        if (next != long.MaxValue)
        {
            // Every reply leads here, so the former timer is removed first and one at most is
            // waiting.
            GameEntry.SyncServerTimeMgr.RemoveTimer(c_RightsTimer);
            GameEntry.SyncServerTimeMgr.AddTimer(new TimerData(c_RightsTimer, (int)next, OnRightsUpdate));
        }
    }
}
