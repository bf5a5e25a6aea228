using CommonMap;

namespace Vantry.Game;

/// <summary>The things on the board of a stage.</summary>
public sealed class StageItemMgr : SingLeton<StageItemMgr>
{
    public void UpdateItem(IEnumerable<STAGE_ITEM> servers)
    {
    }

    public void RemoveItem(string itemId, GameActionType action)
    {
    }

    public void DealwithOccupiedAddItems(IEnumerable<STAGE_ITEM> servers, OperationResourceParams hints, GameActionType action)
    {
    }

    public void DealWithUnoccupiedAddItems(IEnumerable<STAGE_ITEM> servers, OperationResourceParams hints, GameActionType action)
    {
    }
}
