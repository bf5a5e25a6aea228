namespace Vantry.Config;

public sealed partial class DRRightsTotal
{
    /// <summary>The value of the right as players see it.</summary>
    public int NewRightsCount
    {
        get
        {
            if (RightsType != RightsType.AddAttr)
            {
                return RightsCount;
            }

            if (AttrCount?.Attr_Ref is not { } attribute)
            {
                ConfigEnv.Error($"RightsTotal AttrCount Error - ID:{ID}");
                return RightsCount;
            }

            if (attribute.IsFixedValue)
            {
                return AttrCount.Num;
            }

            return attribute.Multiply == 0 ? 0 : (int)(AttrCount.Num * 100L / attribute.Multiply);
        }
    }

    /// <summary>Rights with the same key are combined: their values are added, or the largest one counts.</summary>
    public (RightsType, int) NewRightsType => (RightsType, RightsType == RightsType.AddAttr ? AttrCount?.Attr ?? 0 : 0);

    public string Name => WithCount(KeyName);
    public string Desc => WithCount(KeyDesc);

    private string WithCount(string term)
    {
        int count = NewRightsCount;
        string text = ConfigEnv.Text(term);
        return count < 1 ? text : string.Format(ConfigEnv.FormatProvider, text, count);
    }
}
