using CommonMap;
using MergeItem;

namespace Vantry.Game;

// The server's replies about the board.
public partial class ItemMgr
{
    private readonly Scope m_Listeners = new("ItemMgr");

    /// <summary>The scope for requests about the board. It ends with the board.</summary>
    public Scope WhileUp => m_Listeners;

    public void AddSocketProtoListener()
    {
        m_Listeners.Restart();
        Merging.AddListeners(m_Listeners);
        m_Listeners.Handle<global::Merge.S_MERGE_ITEM_MOVE>(OnMERGE_ITEM_MOVE);
        m_Listeners.Handle<S_ITEM_CLICK_GENERATE>(OnITEM_CLICK_GENERATE);
        m_Listeners.Handle<S_ITEM_WAIT_FOR_PLACE>(OnITEM_WAIT_FOR_PLACE);
        m_Listeners.Handle<S_ITEM_NEARBY_CREATE>(OnITEM_NEARBY_CREATE);
        m_Listeners.Handle<S_ITEM_DIE_TIME>(OnITEM_DIE_TIME);
        m_Listeners.Handle<S_ITEM_SELL>(OnITEM_SELL);
        AddOperationListener();
        GameEntry.WebSocket.Refused += OnRefused;
        m_Listeners.OnEnd(static () => GameEntry.WebSocket.Refused -= OnRefused);
    }

    public void RemoveSocketProtoListener() => m_Listeners.End();

    public void UpdateItem(IEnumerable<ITEM> servers)
    {
        foreach (var server in servers)
        {
            UpdateItem(server);
        }
    }

    /// <summary>Takes over the server's data of an item, if it is on the board.</summary>
    public void UpdateItem(ITEM? server)
    {
        if (server == null || GetItem(server.ItemId) is not { } item)
        {
            return;
        }

        item.UpdateInfo(server);
        if (item.Info.CanHarvest)
        {
            AddHarvestableItem(item);
        }
        else
        {
            RemoveHarvestableItem(item);
        }

        GameEntry.Event.Fire(this, ItemUpdateEventArgs.Create(item));
    }

    /// <summary>Shows money that was gained or spent, at the place where that happened.</summary>
    public static void ShowCurrencyFetchUI(RESOURCE? resource, Vector3 position)
    {
        var change = resource?.ChangeCurrency;
        (CurrencyType Type, int Count)[] money =
        [
            (CurrencyType.Gold, change?.Gold ?? 0),
            (CurrencyType.Diamond, change?.Diamond ?? 0),
            (CurrencyType.Wood, change?.Wood ?? 0),
        ];

        if (Array.Find(money, static each => each.Count != 0) is { Count: not 0 } shown)
        {
            int id = GameEntry.Entity.GenerateSerialId();
            GameEntry.Entity.ShowEntity<UICurrencyFetchEntity>(
                "EntityUI/UICurrencyFetch",
                "ItemUI",
                90,
                new UICurrencyFetchEntityData(id, position, Vector2.Zero, SortingLayers.ItemAndElf, 9)
                {
                    CurrencyId = (int)shown.Type,
                    CurrencyCount = shown.Count,
                }
            );
        }
    }

    private static void OnMERGE_ITEM_MOVE(global::Merge.S_MERGE_ITEM_MOVE reply)
    {
        if (reply.Resource is { AddBubble: { Count: > 0 } bubbles })
        {
            BubbleMgr.Instance.CreateBubble(bubbles, GameEntry.Operation.Take<BubbleStart>(reply.OperationCode)?.Position ?? Vector3.Zero);
        }
    }

    private void OnITEM_CLICK_GENERATE(S_ITEM_CLICK_GENERATE reply)
    {
        var hints = GameEntry.Operation.Take<OperationResourceParams>(reply.OperationCode);
        if (hints != null && reply.Resource != null)
        {
            ShowCurrencyFetchUI(reply.Resource, hints.ItemStartPos);
            CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(
                Camera.Main.WorldToUI(hints.ItemStartPos.ToVector2()),
                RewardInfoManager.GetRewardInfo(reply.Resource)
            );
        }

        if (reply.Resource?.ChangeItems is [var generator, ..] && GetItem<MergeItemCtrl>(generator.ItemId)?.MergeItemEntity is { } entity)
        {
            entity.IsClickGenerating = false;
        }

        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, hints, GameActionType.ItemClickGenerate);
    }

    private void OnITEM_SELL(S_ITEM_SELL reply)
    {
        OperationResourceParams? hints = null;
        foreach (var entity in (reply.Resource?.DeleteItemIds ?? []).Select(GetItemEntity).OfType<ItemEntity>())
        {
            entity.AnimComponent.PlaySellAnim();

            // Elves and items that were inside it appear in its place.
            hints = new OperationResourceParams
            {
                ItemStartPos = entity.Node.LocalPosition,
                UnoccupiedItemSearchAnchor = entity.Ctrl?.MetaTile,
            };
        }

        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, hints, GameActionType.ItemSell);
    }

    private static void OnUNLOCK_COPY_ITEM(S_UNLOCK_COPY_ITEM reply, OperationResourceParams hints)
    {
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, hints);
        GameEntry.Sound.PlayUISound(SoundId.GlassPot);

        // Copies that were paid with an advert cost no diamonds.
        if (reply.Resource is { ChangeCurrency.Diamond: < 0 and var cost, AddItems: [var copy, ..] })
        {
            ThinkingAnalyticsMgr.OpenGlassPot((int)copy.ConfigId, -cost);
        }
    }
}
