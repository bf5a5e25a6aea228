namespace Vantry.Config;

public sealed partial class ItemNumGroup
{
    /// <summary>For prices that are put together in code.</summary>
    public ItemNumGroup(int id, int num)
    {
        ID = id;
        Num = num;
    }
}
