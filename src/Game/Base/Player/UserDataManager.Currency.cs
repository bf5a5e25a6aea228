/*
 * Reads and changes the amounts that the player owns, and reports each change to the rest of the
 * game. The general methods take an id and lead to the method of that currency. Those with a field
 * in Data have setters of their own, and all other ids are kept in currencyAndPropsDic. Most Add
 * methods work out the new total and hand it to the setter, which stores it before it raises
 * events, so that listeners read the new state. Elf power, comfort and the capacities are stored
 * without their bonus, which is added on reading.
 */
using CommonMap;

namespace Vantry.Game;

// Currencies, props, elf power and comfort. The client never limits an amount, because the server decides.
public partial class UserDataManager
{
    /// <summary>
    /// Kept apart from the amounts in Data. AddGold and the other methods that change an amount do
    /// not touch these totals, so gains must be counted through AddCurrencyCumulativeValue.
    /// </summary>
    private readonly Dictionary<CurrencyType, int> m_CurrencyCumulativeValues = [];

    /// <summary>The most tickets for journeys that the player can own. The feature for journeys sets this.</summary>
    public static Func<int> MaxTravelTicket { private get; set; } = static () => 0;

    public int GetGold() => Data.gold;

    public int GetWood() => Data.wood;

    public int GetDiamond() => Data.diamond;

    public int GetHandbookPoint() => Data.handbookPoint;

    public int GetDressHandbookPoint() => Data.dressHandbookPoint;

    public int GetExp() => Data.exp;

    /// <summary>
    /// The stored value, to which SetElfPower and AddElfPower refer. GetElfPower adds the bonus.
    /// </summary>
    public int GetBaseElfPower() => Data.power;

    /// <summary>The elf power with the bonus of attributes, which is rounded down.</summary>
    public int GetElfPower() => Data.power + (int)CalculateAttrBonus(AttrType.ElfPower, Data.power);

    /// <summary>
    /// The cast drops the fraction of the bonus before it is added: a comfort of 15 with a bonus of
    /// 1.5 gives 16.
    /// </summary>
    public int GetComfort() => Data.Comfort + (int)CalculateAttrBonus(AttrType.ComfortAttr, Data.Comfort);

    /// <summary>The amount of a currency or prop that the player has.</summary>
    public int GetCurrencyOrProps(int currencyType) =>
        Data.currencyAndPropsDic.TryGetValue(currencyType, out int count) ? count : GetCurrency((CurrencyType)currencyType);

    /// <summary>
    /// Asked only if the dictionary has no entry for the id. Power and comfort come with their
    /// bonus here, but SetCurrencyOrProps expects them without it. If 100 is stored and the bonus
    /// is 10, this gives 110, and writing 110 back would make the bonus part of the stored value.
    /// </summary>
    private int GetCurrency(CurrencyType currencyType) =>
        currencyType switch
        {
            CurrencyType.Gold => GetGold(),
            CurrencyType.Wood => GetWood(),
            CurrencyType.Diamond => GetDiamond(),
            CurrencyType.HandbookPoint => GetHandbookPoint(),
            CurrencyType.Power => GetElfPower(),
            CurrencyType.Exp => GetExp(),
            CurrencyType.Comfort => GetComfort(),
            CurrencyType.ClothbookPoint => GetDressHandbookPoint(),
            _ => 0,
        };

    /// <summary>
    /// Goes through the named values of CurrencyType, so a prop whose id has no name there is not
    /// counted. Elf power, experience and comfort are part of the sum. Sum throws an exception if
    /// the total exceeds an int.
    /// </summary>
    public int GetTotalCurrencyOrProps() => Enum.GetValues<CurrencyType>().Sum(type => GetCurrencyOrProps((int)type));

    /// <summary>
    /// Sets a new total, not a difference. Power and comfort are meant without their bonus.
    /// </summary>
    public void SetCurrencyOrProps(int currencyType, int num)
    {
        switch ((CurrencyType)currencyType)
        {
            case CurrencyType.Gold:
                SetGold(num);
                break;
            case CurrencyType.Wood:
                SetWood(num);
                break;
            case CurrencyType.Diamond:
                SetDiamond(num);
                break;
            case CurrencyType.HandbookPoint:
                SetHandbookPoint(num);
                break;
            case CurrencyType.Power:
                SetElfPower(num);
                break;
            case CurrencyType.Comfort:
                SetComfort(num);
                break;
            case CurrencyType.ClothbookPoint:
                SetDressHandbookPoint(num);
                break;
            // The player's experience is stored in a field of its own, and not with the props.
            case CurrencyType.Exp:
                SetExp(num);
                break;
            default:
                // The change is worked out before the old count is overwritten, and a missing prop
                // counts as 0: from 5 to 8 reports 3. Unlike SetGold, this raises the events even
                // if the count stays the same.
                SetPropsCount(currencyType, num, num - Data.currencyAndPropsDic.GetValueOrDefault(currencyType));
                break;
        }
    }

    /// <summary>
    /// A negative number takes away, except for experience, where AddExp ignores it. Nothing here
    /// checks that enough is left, so the total can fall below 0.
    /// </summary>
    public void AddCurrencyOrProps(int currencyType, int num)
    {
        switch ((CurrencyType)currencyType)
        {
            case CurrencyType.Gold:
                AddGold(num);
                break;
            case CurrencyType.Wood:
                AddWood(num);
                break;
            case CurrencyType.Diamond:
                AddDiamond(num);
                break;
            case CurrencyType.HandbookPoint:
                AddHandbookPoint(num);
                break;
            case CurrencyType.Power:
                AddElfPower(num);
                break;
            case CurrencyType.Exp:
                AddExp(num);
                break;
            case CurrencyType.Comfort:
                AddComfort(num);
                break;
            case CurrencyType.ClothbookPoint:
                AddDressHandbookPoint(num);
                break;
            default:
                SetPropsCount(currencyType, Data.currencyAndPropsDic.GetValueOrDefault(currencyType) + num, num);
                break;
        }
    }

    /// <summary>Sets an amount without raising events.</summary>
    public void SetProps(PROP prop) => Data.currencyAndPropsDic[prop.PropId] = prop.Quantity;

    public void SetGold(int gold)
    {
        int change = gold - Data.gold;
        if (change != 0)
        {
            // Must be read before the new amount is stored, or the step from not full to full
            // could not be seen.
            bool wasFull = CurrencyOrPropsCeiling((int)CurrencyType.Gold);
            Data.gold = gold;
            UpdateFullGuide(CurrencyType.Gold, GuideID.Trigger_GoldOverflow, wasFull);
            OnCurrencyChanged(CurrencyType.Gold, gold, change);
            ThinkingAnalyticsMgr.SetZhenZhu(gold);
        }
    }

    // Requests the guide for a full purse. If the player spends something before it can start, it is removed. It comes again each time when the purse gets full.
    private void UpdateFullGuide(CurrencyType currency, GuideID guide, bool wasFull)
    {
        // With room for 100, going from 90 to 100 adds the guide, from 100 to 105 does nothing
        // because the purse was full already, and from 105 to 80 removes it.
        if (!CurrencyOrPropsCeiling((int)currency))
        {
            GameEntry.UIPopupMgr.RemovePopup(guide);
        }
        else if (!wasFull)
        {
            GameEntry.UIPopupMgr.AddPopup(guide);
        }
    }

    public void SetWood(int wood)
    {
        int change = wood - Data.wood;
        if (change != 0)
        {
            // As with gold, the state before the change decides whether the guide is requested.
            bool wasFull = CurrencyOrPropsCeiling((int)CurrencyType.Wood);
            Data.wood = wood;
            UpdateFullGuide(CurrencyType.Wood, GuideID.Trigger_WoodOverflow, wasFull);
            OnCurrencyChanged(CurrencyType.Wood, wood, change);
            ThinkingAnalyticsMgr.SetSongMu(wood);
        }
    }

    public void SetDiamond(int diamond)
    {
        int change = diamond - Data.diamond;
        if (change != 0)
        {
            Data.diamond = diamond;
            OnCurrencyChanged(CurrencyType.Diamond, diamond, change);
            ThinkingAnalyticsMgr.SetYuBi(diamond);
        }
    }

    public void SetHandbookPoint(int handbookPoint)
    {
        int change = handbookPoint - Data.handbookPoint;
        if (change != 0)
        {
            Data.handbookPoint = handbookPoint;
            // Raised one by one, because OnCurrencyChanged would also raise
            // GameResourceUpdateEventArgs, which these points do not use.
            GameEntry.Event.Fire(this, CurrencyUpdateEventArgs.Create((int)CurrencyType.HandbookPoint, handbookPoint, change));
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Have));
            ThinkingAnalyticsMgr.SetHandbookPoint(handbookPoint);
        }
    }

    public void SetDressHandbookPoint(int dressHandbookPoint)
    {
        int change = dressHandbookPoint - Data.dressHandbookPoint;
        if (change != 0)
        {
            Data.dressHandbookPoint = dressHandbookPoint;
            // Differs from OnCurrencyChanged as well: there is no event for tasks, but one for the
            // fashion score.
            GameEntry.Event.Fire(this, CurrencyUpdateEventArgs.Create((int)CurrencyType.ClothbookPoint, dressHandbookPoint, change));
            GameEntry.Event.Fire(this, GameResourceUpdateEventArgs.Create((int)CurrencyType.ClothbookPoint, dressHandbookPoint));
            GameEntry.Event.Fire(this, FashionScoreUpdateEventArgs.Create(CurrencyType.ClothbookPoint, dressHandbookPoint));
            ThinkingAnalyticsMgr.SetClothHandbookPoint(dressHandbookPoint);
        }
    }

    /// <summary>Sets the elf power without the bonus of attributes.</summary>
    public void SetElfPower(int power)
    {
        if (Data.power != power)
        {
            Data.power = power;
            // Listeners and analytics get the power with its bonus, although the stored value is
            // without it. Both are calculated after the new value is stored.
            GameEntry.Event.Fire(this, ElfPowerUpdateEventArgs.Create(GetElfPower()));
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Power));
            GameEntry.Event.Fire(this, LandPareUpdateEventArgs.Create());
            ThinkingAnalyticsMgr.SetPower(GetElfPower());
        }
    }

    /// <summary>Sets the comfort without the bonus of attributes.</summary>
    public void SetComfort(int comfort)
    {
        if (Data.Comfort != comfort)
        {
            Data.Comfort = comfort;
            // RefreshComfort reads the stored value, so it has to come after the assignment.
            RefreshComfort();
        }
    }

    public void SetExp(int exp)
    {
        // There is no check for an equal value, because RaiseChangeEvents passes the present
        // experience to raise the event. Such a check would silence it.
        Data.exp = exp;
        GameEntry.Event.Fire(this, UserLevelExpUpdateEventArgs.Create(GetExp()));
    }

    /// <summary>
    /// A negative change spends gold. A change of 0 ends in SetGold without any event.
    /// </summary>
    public void AddGold(int change) => SetGold(Data.gold + change);

    public void AddWood(int change) => SetWood(Data.wood + change);

    public void AddDiamond(int change) => SetDiamond(Data.diamond + change);

    public void AddHandbookPoint(int change) => SetHandbookPoint(Data.handbookPoint + change);

    public void AddComfort(int value) => SetComfort(Data.Comfort + value);

    public void AddDressHandbookPoint(int change)
    {
        if (change != 0)
        {
            SetDressHandbookPoint(Data.dressHandbookPoint + change);
            GameEntry.Event.Fire(this, FashionScoreUpdateEventArgs.Create(CurrencyType.ClothbookPoint, GetDressHandbookPoint()));
        }
    }

    public void AddElfPower(int power)
    {
        if (power != 0)
        {
            // The form gets the new total and the gain before the power is stored. Without a
            // bonus, 100 and a gain of 20 show 120. If SetElfPower ran first, GetElfPower would
            // already contain the gain, and it would be counted twice.
            GameEntry.UI.OpenUIForm(UIFormId.PowerRiseForm, new PowerRiseParam(power + GetElfPower(), power));
            SetElfPower(Data.power + power);
        }
    }

    public void AddExp(int exp)
    {
        // Zero and negative amounts are ignored, so experience cannot be taken away here. SetExp
        // can still lower it.
        if (exp >= 1)
        {
            SetExp(Data.exp + exp);
        }
    }

    /// <summary>Reports the new value after a change of the bonus.</summary>
    public void RefreshElfPower()
    {
        // Stores nothing. It serves changes of the bonus, where Data.power stays the same and
        // SetElfPower would therefore stay silent.
        GameEntry.Event.Fire(this, ElfPowerUpdateEventArgs.Create(GetElfPower()));
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Power));
        ThinkingAnalyticsMgr.SetPower(GetElfPower());
    }

    /// <summary>
    /// Used both when the stored comfort changes and when only its bonus does, since the events
    /// carry the value that GetComfort calculates from both.
    /// </summary>
    public void RefreshComfort()
    {
        GameEntry.Event.Fire(this, ComfortUpdateEventArgs.Create(GetComfort()));
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Comfort1));
    }

    /// <summary>The most gold that the player can own, with the bonus of rights and attributes.</summary>
    public int GetMaxGold() => PurseRules.Capacity(CurrencyType.Gold, Data.maxGold, Bonuses);

    /// <summary>
    /// Calculated anew on each call from the stored limit and the present bonuses, so a new right
    /// or attribute counts without another call to SetMaxWood.
    /// </summary>
    public int GetMaxWood() => PurseRules.Capacity(CurrencyType.Wood, Data.maxWood, Bonuses);

    /// <summary>
    /// A result of 0 also stands for a currency that has no limit here, so it must not be compared
    /// with an amount to find out whether there is room. CurrencyOrPropsCeiling answers that for
    /// gold and wood, and says false for all others, tickets included.
    /// </summary>
    public int GetMaxCurrencyOrProps(int currencyType) =>
        (CurrencyType)currencyType switch
        {
            CurrencyType.Gold => GetMaxGold(),
            CurrencyType.Wood => GetMaxWood(),
            CurrencyType.TravelTicket => MaxTravelTicket(),
            _ => 0,
        };

    /// <summary>Whether the player has no room for more of a currency.</summary>
    public bool CurrencyOrPropsCeiling(int currencyType) =>
        (CurrencyType)currencyType switch
        {
            CurrencyType.Gold => GetGold() >= GetMaxGold(),
            CurrencyType.Wood => GetWood() >= GetMaxWood(),
            _ => false,
        };

    /// <summary>What the player can build to have room for more gold or wood.</summary>
    public static string GetCapacityTip(CurrencyType currency) =>
        Texts.Get(currency == CurrencyType.Wood ? "UI/MaxTip/SongMuCurrency" : "UI/MaxTip/ZhenZhuCurrency");

    /// <summary>Sets the most gold that the player can own, without the bonus of rights and attributes.</summary>
    public void SetMaxGold(int maxGold)
    {
        // Stored and reported even if the limit is the same as before. Amounts above a lower limit
        // are not cut.
        Data.maxGold = maxGold;
        GameEntry.Event.Fire(this, CurrencyLimitUpdateEventArgs.Create(CurrencyType.Gold, maxGold));
        ThinkingAnalyticsMgr.SetZhenZhu_Capacity(maxGold);
    }

    public void SetMaxWood(int maxWood)
    {
        Data.maxWood = maxWood;
        GameEntry.Event.Fire(this, CurrencyLimitUpdateEventArgs.Create(CurrencyType.Wood, maxWood));
        ThinkingAnalyticsMgr.SetSongMu_Capacity(maxWood);
    }

    /// <summary>
    /// Other currencies are ignored without an error. The limit of travel tickets comes from
    /// MaxTravelTicket and cannot be set here.
    /// </summary>
    public void SetMaxCurrencyOrProps(int currencyType, int max)
    {
        switch ((CurrencyType)currencyType)
        {
            case CurrencyType.Gold:
                SetMaxGold(max);
                break;
            case CurrencyType.Wood:
                SetMaxWood(max);
                break;
        }
    }

    /// <summary>
    /// Reports the limit with its bonus after an attribute or a right has changed, and leaves the
    /// stored limit alone. OnAttributeChanged calls it for both capacities.
    /// </summary>
    public void RefreshMaxCurrencyOrProps(CurrencyType currencyType)
    {
        int max = GetMaxCurrencyOrProps((int)currencyType);
        GameEntry.Event.Fire(this, CurrencyLimitUpdateEventArgs.Create(currencyType, max));
        switch (currencyType)
        {
            case CurrencyType.Gold:
                ThinkingAnalyticsMgr.SetZhenZhu_Capacity(max);
                break;
            case CurrencyType.Wood:
                ThinkingAnalyticsMgr.SetSongMu_Capacity(max);
                break;
        }
    }

    /// <summary>The amount of a currency that the player has gained in all.</summary>
    public int GetCurrencyCumulativeValue(CurrencyType currencyType) => m_CurrencyCumulativeValues.GetValueOrDefault(currencyType);

    /// <summary>
    /// Replaces the total without an event, while AddCurrencyCumulativeValue raises one.
    /// </summary>
    public void SetCurrencyCumulativeValue(CurrencyType currencyType, int cumulativeValue) =>
        m_CurrencyCumulativeValues[currencyType] = cumulativeValue;

    public void AddCurrencyCumulativeValue(CurrencyType currencyType, int value)
    {
        // A currency without an entry starts from 0. The event carries the new total, not the part
        // that was added.
        int total = GetCurrencyCumulativeValue(currencyType) + value;
        m_CurrencyCumulativeValues[currencyType] = total;
        GameEntry.Event.Fire(this, CurrencyCumulativeValueUpdateEventArgs.Create(currencyType, total));
    }

    /// <summary>Adds money that the player has paid.</summary>
    public void AddPayment(int price)
    {
        if (price != 0)
        {
            Data.rechargeSum += price;
            GameEntry.Event.Fire(this, UserRechargeSumUpdateEventArgs.Create());
        }
    }

    /// <summary>
    /// The caller passes the change, because the old count is gone once the entry is overwritten.
    /// Missing entries are created.
    /// </summary>
    private void SetPropsCount(int id, int count, int change)
    {
        Data.currencyAndPropsDic[id] = count;
        OnCurrencyChanged((CurrencyType)id, count, change);
    }

    /// <summary>
    /// Only reports, so the amount must already be stored. The event for tasks names just a
    /// condition and carries no amount, which leaves its listeners to read the current one.
    /// </summary>
    private void OnCurrencyChanged(CurrencyType type, int count, int change)
    {
        GameEntry.Event.Fire(this, CurrencyUpdateEventArgs.Create((int)type, count, change));
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Have));
        GameEntry.Event.Fire(this, GameResourceUpdateEventArgs.Create((int)type, count));
    }

    // Raises events for everything in which the new data differ from the old.
    private void RaiseChangeEvents(int formerLevel, Dictionary<CurrencyType, int> formerAmounts)
    {
        // The caller has to note the former level and amounts before it puts the new data in
        // place. Here the getters already give the new values.
        if (GetLevel() != formerLevel)
        {
            SetLevel(GetLevel());
        }

        // Only currencies that the caller has noted are compared. A prop that is new and missing
        // from this dictionary raises no event of its own.
        foreach (var (type, formerAmount) in formerAmounts)
        {
            int count = GetCurrencyOrProps((int)type);
            if (count != formerAmount)
            {
                // Totals of what was gained come from the server as well, and include this.
                OnCurrencyChanged(type, count, 0);
            }
        }

        // Power, comfort and experience are reported without a comparison, since their bonus may
        // differ even where the stored values are equal.
        RefreshElfPower();
        RefreshComfort();
        // Writes the experience back unchanged, just for the event that SetExp raises.
        SetExp(GetExp());
        GameEntry.Event.Fire(this, UserInfoUpdateEventArgs.Create());
    }
}
