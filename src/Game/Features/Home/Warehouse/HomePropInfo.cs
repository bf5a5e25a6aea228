using CommonMap;

namespace Vantry.Game;

/// <summary>So many of one thing in the cupboard.</summary>
public sealed class HomePropInfo(HOME_PROP server)
{
    public int ConfigId { get; } = server.PropId;
    public int Num { get; set; } = server.Quantity;
    public DRHomeItemDef HomeItemDef { get; } = GameEntry.ConfigTable.Tables.DTHomeItemDef[server.PropId];
}
