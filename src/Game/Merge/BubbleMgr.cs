/*
 * Keeps the map's bubbles in step with the server's records, in one dictionary keyed by bubble id.
 * CreateBubble adds records, Correct makes the whole set match a list, and the reply to an open
 * request either updates one bubble or plays its opening. New places come from GetNewBubblePos,
 * which walks a fixed grid through a shared index while organizing is unlocked, and otherwise asks
 * for a random living place.
 */
using CommonMap;
using Merge;

namespace Vantry.Game;

/// <summary>Bubbles float over the map with what found no land, or with dew.</summary>
public sealed class BubbleMgr : MonoSingLeton<BubbleMgr>
{
    private const int c_Columns = 6, c_Slots = 36;
    private static readonly (int X, int Y) m_BubbleStartCoord = (-22, 9);
    private readonly Dictionary<string, BubbleEntity> m_BubbleDic = [];
    private int m_NextBubblleCoordIndex;

    public int BubbleCount => m_BubbleDic.Count;
    public bool BubbleNumIsReachedLimit => BubbleCount >= GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.BubbleLimit;

    /// <summary>The player may line the bubbles up.</summary>
    public static bool MayOrganize => UserDataManager.Instance.GetRightsInfoIsUnLock((RightsType.OrganizeBubble, 0));

    public override void Init()
    {
        Scope.Handle<S_MAP_OPEN_BUBBLE>(ProtoDef.MAP_OPEN_BUBBLE, OnMAP_OPEN_BUBBLE);
        Scope.Handle<S_OPEN_HEALING_BOBBLE>(ProtoDef.OPEN_HEALING_BOBBLE, static reply =>
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, reply.OperationCode));
    }

    public BubbleEntity? GetBubble(string bubbleId) => m_BubbleDic.GetValueOrDefault(bubbleId);

    public void CreateBubble(IEnumerable<BUBBLE> servers, BubbleStart? start = null)
    {
        foreach (var server in servers)
        {
            // Ids already present are skipped, not updated, which lets Correct pass its full list
            // here after updating the known ones.
            if (!m_BubbleDic.ContainsKey(server.BubbleId))
            {
                // A given start takes the place of GetNewBubblePos, so such a bubble uses up no
                // grid slot.
                var bubble = MapMgr.Instance.Root.Add(new BubbleEntity(server, start?.Position ?? GetNewBubblePos()));
                m_BubbleDic.Add(server.BubbleId, bubble);
                if (start != null)
                {
                    bubble.MoveTo(start.Position + Aside(), 0.8f).SetEase(Eases.OutQuad);
                }
            }
        }
    }

    /// <summary>Brings the bubbles to what the server has.</summary>
    public void Correct(IReadOnlyCollection<BUBBLE> servers)
    {
        // The ids are copied to an array first, because RemoveBubble changes the dictionary that
        // the query reads.
        foreach (string id in m_BubbleDic.Keys.Except(servers.Select(static server => server.BubbleId)).ToArray())
        {
            RemoveBubble(id);
        }
        foreach (var server in servers)
        {
            GetBubble(server.BubbleId)?.UpdateInfo(server);
        }
        CreateBubble(servers);
    }

    public void RemoveBubble(string bubbleId)
    {
        if (m_BubbleDic.Remove(bubbleId, out var bubble))
        {
            bubble.Destroy();
        }
    }

    public void RemoveAllBubble()
    {
        foreach (var bubble in m_BubbleDic.Values)
        {
            bubble.Destroy();
        }
        m_BubbleDic.Clear();
        m_NextBubblleCoordIndex = 0;
    }

    /// <summary>Opens all of them, or none when there is less free land than bubbles.</summary>
    public void OpenAllBubble()
    {
        // An equal count is enough: three bubbles open on three free tiles, but with two tiles
        // none does.
        if (TileMgr.Instance.LivingTiles.Count(static tile => tile.IsFree(false, false)) < BubbleCount)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoEmptyTile"));
            return;
        }
        // Loops over a copy, so the dictionary may change while bubbles open.
        foreach (var bubble in m_BubbleDic.Values.ToArray())
        {
            bubble.OpenBubble();
        }
    }

    /// <summary>Lines all bubbles up in a block.</summary>
    public void OrganizeBubble()
    {
        // Restarting at slot 0 packs the block without gaps, in the dictionary's order.
        m_NextBubblleCoordIndex = 0;
        foreach (var bubble in m_BubbleDic.Values)
        {
            bubble.MoveTo(GetNewBubblePos(), 0.4f).SetEase(Eases.OutQuad);
        }
    }

    // It floats away from where it came from, so that it hides neither that nor the next one.
    private static Vector3 Aside()
    {
        // A random direction on a flat ellipse, scaled by 0.7 to 1.3: 6.3 to 11.7 units sideways,
        // 3.5 to 6.5 up or down.
        var (sin, cos) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
        return new Vector3(cos * 9, sin * 5, 0) * (0.7f + Random.Shared.NextSingle() * 0.6f);
    }

    private Vector3 GetNewBubblePos()
    {
        if (!MayOrganize)
        {
            return TileMgr.Instance.GetRandomLivingPos();
        }
        int i = m_NextBubblleCoordIndex;
        m_NextBubblleCoordIndex = (i + 1) % c_Slots;
        // Y runs through six values before X steps down by one: slot 0 is (-16, 9), slot 7 is
        // (-17, 10), slot 35 is (-21, 14). The index then wraps, so a 37th bubble shares the first
        // place.
        return GameUtility.GetTileV2PosByCoord(m_BubbleStartCoord.X - i / c_Columns + c_Columns, m_BubbleStartCoord.Y + i % c_Columns).ToVector3();
    }

    private void OnMAP_OPEN_BUBBLE(S_MAP_OPEN_BUBBLE reply)
    {
        GameEntry.Operation.Take<List<MetaTile>>(reply.OperationCode)?.ForEach(static place => place.UnsubscribeMetaTile());
        var bubble = GetBubble(reply.ChangeBubble?.BubbleId ?? "");
        // The items are handled even when the bubble is unknown here; they then get no start
        // position.
        ItemMgr.Instance.DealwithOccupiedAddItems(reply.ChangeItems, bubble?.LocalPosition);
        if (bubble == null)
        {
            Log.Error($"前后端数据不匹配，前端不存在id为 {reply.ChangeBubble?.BubbleId} 的气泡");
        }
        else if (reply.ChangeBubble!.Items.Count == 0)
        {
            bubble.PlayOpenAnim();
        }
        else
        {
            bubble.UpdateInfo(reply.ChangeBubble);
        }
    }
}
