namespace Vantry.Config;

public sealed partial class ItemNumGroup
{
    /// <summary>A price that no row names in one piece.</summary>
    public ItemNumGroup(int id, int num) => (ID, Num) = (id, num);
}
