/*
 * Reads and writes the player's amounts by a numeric type, whether they lie in fields of Data or
 * in its dictionary of props. SetCurrencyOrProps stores and has the events fired;
 * AddCurrencyOrProps works out the new amount and goes through it. Power and comfort have a stored
 * base and a total with attribute bonuses: the getters give the total, the setters take the base.
 * The limits of gold and wood are likewise computed from a stored base on each read.
 */
namespace Vantry.Game;

public partial class UserDataManager
{
    private readonly Dictionary<CurrencyType, int> m_CurrencyCumulativeValues = [];

    /// <summary>How much the player has of a currency or prop.</summary>
    public int GetCurrencyOrProps(int currencyType) => Data.currencyAndPropsDic.TryGetValue(currencyType, out int count) ? count : (CurrencyType)currencyType switch
    {
        CurrencyType.Gold => Data.gold,
        CurrencyType.Wood => Data.wood,
        CurrencyType.Diamond => Data.diamond,
        CurrencyType.HandbookPoint => Data.handbookPoint,
        CurrencyType.Power => GetElfPower(),
        CurrencyType.Exp => Data.exp,
        CurrencyType.Comfort => GetComfort(),
        CurrencyType.ClothbookPoint => Data.dressHandbookPoint,
        _ => 0
    };

    public void SetCurrencyOrProps(int currencyType, int num)
    {
        var data = Data;
        // Read before the store, since the first event below carries the difference.
        int old = GetCurrencyOrProps(currencyType);
        switch ((CurrencyType)currencyType)
        {
            case CurrencyType.Gold: data.gold = num; break;
            case CurrencyType.Wood: data.wood = num; break;
            case CurrencyType.Diamond: data.diamond = num; break;
            case CurrencyType.HandbookPoint: data.handbookPoint = num; break;
            case CurrencyType.ClothbookPoint: data.dressHandbookPoint = num; break;
            // Power, comfort and experience leave here because their own setters fire a different
            // event, even when the value is unchanged.
            case CurrencyType.Power: SetElfPower(num); return;
            case CurrencyType.Comfort: SetComfort(num); return;
            case CurrencyType.Exp: SetExp(num); return;
            default: data.currencyAndPropsDic[currencyType] = num; break;
        }
        if (old != num)
        {
            GameEntry.Event.Fire(this, CurrencyUpdateEventArgs.Create(currencyType, num, num - old));
            GameEntry.Event.Fire(this, GameResourceUpdateEventArgs.Create(currencyType, num));
        }
    }

    public void AddCurrencyOrProps(int currencyType, int num)
    {
        if ((CurrencyType)currencyType == CurrencyType.Power && num != 0)
        {
            // Opened before the store, so the total handed over is the present one plus num,
            // without any growth of the bonus.
            GameEntry.UI.OpenUIForm(UIFormId.PowerRiseForm, new PowerRiseParam(GetElfPower() + num, num));
        }
        // The sum starts from the base, because the setter stores a base. With a base of 100 and a
        // bonus of 10, adding 5 stores 105; starting from the total would store 115 and count the
        // bonus twice.
        int old = (CurrencyType)currencyType switch
        {
            CurrencyType.Power => Data.power,
            CurrencyType.Comfort => Data.Comfort,
            _ => GetCurrencyOrProps(currencyType)
        };
        SetCurrencyOrProps(currencyType, old + num);
    }

    /// <summary>With what attributes add; the bonus is cut to a whole number.</summary>
    public int GetElfPower() => Data.power + (int)CalculateAttrBonus(AttrType.ElfPower, Data.power);
    public int GetComfort() => Data.Comfort + (int)CalculateAttrBonus(AttrType.ComfortAttr, Data.Comfort);

    public void SetExp(int exp)
    {
        Data.exp = exp;
        GameEntry.Event.Fire(this, UserLevelExpUpdateEventArgs.Create(exp));
    }

    /// <summary>
    /// 0 stands for no limit, and CurrencyOrPropsCeiling answers false for it.
    /// </summary>
    public int GetMaxCurrencyOrProps(int currencyType) => (CurrencyType)currencyType switch
    {
        CurrencyType.Gold => GetCapacity(Data.maxGold, 5, AttrType.GoldCapacity),
        CurrencyType.Wood => GetCapacity(Data.maxWood, 7, AttrType.WoodCapacity),
        _ => 0
    };

    public int GetMaxGold() => GetMaxCurrencyOrProps((int)CurrencyType.Gold);
    public int GetMaxWood() => GetMaxCurrencyOrProps((int)CurrencyType.Wood);

    /// <summary>No more fits.</summary>
    public bool CurrencyOrPropsCeiling(int currencyType) => GetMaxCurrencyOrProps(currencyType) is > 0 and var max && GetCurrencyOrProps(currencyType) >= max;

    public void SetMaxGold(int maxGold)
    {
        Data.maxGold = maxGold;
        RefreshMaxCurrencyOrProps(CurrencyType.Gold);
    }

    public void SetMaxWood(int maxWood)
    {
        Data.maxWood = maxWood;
        RefreshMaxCurrencyOrProps(CurrencyType.Wood);
    }

    public void AddCurrencyCumulativeValue(CurrencyType currencyType, int value) => m_CurrencyCumulativeValues[currencyType] = GetCurrencyCumulativeValue(currencyType) + value;
    public int GetCurrencyCumulativeValue(CurrencyType currencyType) => m_CurrencyCumulativeValues.GetValueOrDefault(currencyType);

    private void SetElfPower(int power)
    {
        Data.power = power;
        GameEntry.Event.Fire(this, ElfPowerUpdateEventArgs.Create(GetElfPower()));
    }

    private void SetComfort(int comfort)
    {
        Data.Comfort = comfort;
        GameEntry.Event.Fire(this, ComfortUpdateEventArgs.Create(GetComfort()));
    }

    private void AddComfort(int value) => SetComfort(Data.Comfort + value);

    /// <summary>
    /// The event carries the limit with its bonuses, not the base that was just stored.
    /// </summary>
    private void RefreshMaxCurrencyOrProps(CurrencyType type) => GameEntry.Event.Fire(this, CurrencyLimitUpdateEventArgs.Create(type, GetMaxCurrencyOrProps((int)type)));

    // In 32-bit floats, as the server reckons: 1689, not 1690.
    private int GetCapacity(int baseValue, int fixedAttrId, AttrType type)
    {
        // The id after the fixed attribute is its percentage, so gold uses 5 and 6, wood 7 and 8.
        int fixedRight = GetEffectiveRightsValue((RightsType.AddAttr, fixedAttrId)), percentRight = GetEffectiveRightsValue((RightsType.AddAttr, fixedAttrId + 1));
        int fixedValue = (int)CalculateAttrValue(type, true);
        float percent = CalculateAttrValue(type, false);
        // The attribute gives a fraction, the right whole percents. With 0.25 and 25 the factor is
        // (25 + 25 + 100) / 100 = 1.5. A base of 1000 with fixed parts of 60 and 40 then gives
        // 1650, as the fixed parts are multiplied too.
        float factor = (percent * 100 + percentRight + 100) / 100;
        return (int)(factor * (fixedRight + fixedValue + baseValue));
    }
}
