using CommonMap;

namespace Vantry.Game;

/// <summary>So many of one thing in the cupboard.</summary>
public sealed class HomePropInfo : IReference
{
    public int ConfigId { get; private set; }
    public int Num { get; set; }
    public DRHomeItemDef HomeItemDef { get; private set; } = null!;

    public static HomePropInfo Create(HOME_PROP server)
    {
        var prop = ReferencePool.Acquire<HomePropInfo>();
        (prop.ConfigId, prop.Num, prop.HomeItemDef) = (server.PropId, server.Quantity, GameEntry.ConfigTable.Tables.DTHomeItemDef[server.PropId]);
        return prop;
    }

    public void Release() => ReferencePool.Release(this);

    public void Clear() => (ConfigId, Num, HomeItemDef) = (0, 0, null!);
}
