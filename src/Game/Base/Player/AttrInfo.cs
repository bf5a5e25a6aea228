using CommonMap;

namespace Vantry.Game;

/// <summary>An attribute of the player, and what each source adds to it.</summary>
public sealed class AttrInfo(DRAttributeDef attrDef, float attrValue, Dictionary<int, float> source)
{
    public int Id => AttrDef.ID;
    public DRAttributeDef AttrDef => attrDef;
    public float AttrValue { get; private set; } = attrValue;
    public Dictionary<int, float> Source { get; private set; } = source;

    /// <summary>An amount; for attributes without a fixed value, a share of something.</summary>
    public float Value => AttrDef.Value(AttrValue);

    /// <summary>Null if there is no attribute with this id.</summary>
    public static AttrInfo? Create(ATTR attr)
    {
        if (GameEntry.ConfigTable.Tables.DTAttributeDef.GetOrDefault(attr.AttrId) is not { } row)
        {
            Log.Error($"AttrInfo.Create()报错，属性配置信息不存在，id：{attr.AttrId}");
            return null;
        }

        var source = attr
            .AttrSource.GroupBy(static data => data.SourceId)
            .ToDictionary(static data => data.Key, static data => data.Sum(each => each.Num));
        return new AttrInfo(row, attr.AttrValue, source);
    }

    public float CalculateAttrBonus(float baseValue) => AttrDef.IsFixedValue ? Value : Value * baseValue;

    /// <summary>Adds the other value. For some attributes only the larger one counts, as their row says.</summary>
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
            AttrValue = other.AttrValue;
            Source = new Dictionary<int, float>(other.Source);
        }
    }
}
