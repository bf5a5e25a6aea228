using CommonMap;

namespace Vantry.Game;

/// <summary>The number of one kind of good in the warehouse.</summary>
public sealed class HomePropInfo(HOME_PROP server)
{
    public int ConfigId { get; } = server.PropId;
    public int Num { get; set; } = server.Quantity;
    public DRHomeItemDef HomeItemDef { get; } = GameEntry.ConfigTable.Tables.DTHomeItemDef[server.PropId];
}
