using CommonMap;

namespace Vantry.Game;

/// <summary>One attribute of the player, with what each source gives to it.</summary>
public sealed class AttrInfo(DRAttributeDef attrDef, float attrValue, Dictionary<int, float> source)
{
    public int Id => AttrDef.ID;
    public DRAttributeDef AttrDef => attrDef;
    public float AttrValue { get; private set; } = attrValue;
    public Dictionary<int, float> Source { get; private set; } = source;

    /// <summary>An amount, or for an attribute that isn't fixed a share of something.</summary>
    public float Value => AttrDef.Value(AttrValue);

    /// <summary>None when there is no such attribute.</summary>
    public static AttrInfo? Create(ATTR attr)
    {
        if (GameEntry.ConfigTable.Tables.DTAttributeDef.GetOrDefault(attr.AttrId) is not { } row)
        {
            Log.Error($"AttrInfo.Create()报错，属性配置信息不存在，id：{attr.AttrId}");
            return null;
        }
        var source = attr.AttrSource.GroupBy(static data => data.SourceId)
            .ToDictionary(static data => data.Key, static data => data.Sum(each => each.Num));
        return new AttrInfo(row, attr.AttrValue, source);
    }

    public float CalculateAttrBonus(float baseValue) => AttrDef.IsFixedValue ? Value : Value * baseValue;

    /// <summary>Adds up, or keeps the larger one where the attribute's row says so.</summary>
    public void Add(AttrInfo other)
    {
        if (other.Id != Id)
        {
            return;
        }
        if (!AttrDef.CoverEnble)
        {
            AttrValue += other.AttrValue;
            foreach (var (id, num) in other.Source)
            {
                Source[id] = Source.GetValueOrDefault(id) + num;
            }
        }
        else if (AttrValue < other.AttrValue)
        {
            (AttrValue, Source) = (other.AttrValue, new Dictionary<int, float>(other.Source));
        }
    }
}
