namespace Vantry.Game;

// Things that fly from the island to the entrances.
public sealed partial class MergeMainForm
{
    private void OnPutItemInBackpack(PutItemInBackpackEventArgs e)
    {
        if (e.ItemId != "" && ItemMgr.Instance.GetItem(e.ItemId)?.Entity is { } entity)
        {
            FlyTo(GameFunctionType.Backpack, "ItemReceiveEff", entity.Node.LocalPosition, 0);
        }
    }

    private void OnPutActivityResInBackpack(ActivityDropEventArgs e) =>
        FlyActivityDrop(e.DropType, GameFunctionType.Backpack, e.StartPos, e.delay);
}
