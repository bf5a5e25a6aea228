using CommonMap;
using Stage;

namespace Vantry.Game;

/// <summary>The bag of the current stage. Items in it can be taken out at any time.</summary>
public sealed class StageBackpackMgr : SingLeton<StageBackpackMgr>
{
    /// <summary>Whether the server has sent the content.</summary>
    public bool IsGetDataComplete { get; private set; }
    public List<PACK_ITEM> Items { get; } = [];
    public int CountMax { get; private set; }

    public int CountOf(int configId) => Items.Count(item => item.ConfigId == configId);

    /// <summary>Whether the bag has a free place. Tells the player if it hasn't.</summary>
    public bool HasRoom()
    {
        bool hasRoom = Items.Count < CountMax;
        if (!hasRoom)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.BagFull);
        }

        return hasRoom;
    }

    public void InitData() =>
        StageMapMgr.Instance.WhilePlayed.Ask<S_STAGE_PACK_ITEM_LIST>(
            new C_STAGE_PACK_ITEM_LIST(),
            reply =>
            {
                Items.Clear();
                Items.AddRange(reply.StagePackItemList);
                CountMax = reply.StagePackItemCountMax;
                IsGetDataComplete = true;
                GameEntry.Event.Fire(this, StageStoreUpdateEventArgs.Create());
            }
        );

    /// <summary>Puts an item of the board into the bag.</summary>
    public void NotifySTAGE_MAP_ITEM_ADD_PACK(string itemId)
    {
        StageItemMgr.Instance.GetItem(itemId)?.SetIsMerging(true);
        StageMapMgr.Instance.Ask<S_STAGE_MAP_ITEM_ADD_PACK>(
            new C_STAGE_MAP_ITEM_ADD_PACK { ItemId = itemId },
            reply =>
            {
                Items.Add(reply.StagePackItem);
                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, action: GameActionType.PutItemInBackpack);
                GameEntry.Event.Fire(this, StageStoreUpdateEventArgs.Create());
            }
        );
    }

    /// <summary>Takes one item of a kind out of the bag and puts it onto the board.</summary>
    public void NotifySTAGE_PACK_TACK_OUT(int configId)
    {
        if (Items.Find(item => item.ConfigId == configId) is not { } packed)
        {
            return;
        }

        Items.Remove(packed);
        StageMapMgr.Instance.AskForGains<S_STAGE_PACK_TACK_OUT>(
            new C_STAGE_PACK_TACK_OUT { ItemId = packed.ItemId },
            static reply => AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource),
            () =>
            {
                Items.Add(packed);
                GameEntry.Event.Fire(this, StageStoreUpdateEventArgs.Create());
            }
        );
        GameEntry.Event.Fire(this, StageStoreUpdateEventArgs.Create());
    }
}
