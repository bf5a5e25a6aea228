using Stage;

namespace Vantry.Game;

/// <summary>The handbook of the current stage: the items that were found, and those whose first find still brings stars.</summary>
public sealed class StageLevelIllustratedMgr : SingLeton<StageLevelIllustratedMgr>
{
    private readonly HashSet<int> m_Found = [];

    // Chains, in the order in which their first item was found.
    private readonly List<int> m_FoundChains = [];

    /// <summary>The items of each chain, lowest first.</summary>
    public List<(DRStageChainConfig Chain, DRStageItemDef[] Items)> Chains { get; } = [];

    /// <summary>The chains as the form shows them: those with found items first, in the order of the finds.</summary>
    public IEnumerable<(DRStageChainConfig Chain, DRStageItemDef[] Items)> ChainsByFind => Chains.OrderBy(each => PlaceByFind(each.Chain));

    /// <summary>Whether the server has sent the found items.</summary>
    public bool IsGetDataComplete { get; private set; }

    public int StageLevelStarValue => AllItems.Sum(static item => item.Star);
    public int StageLevelGetStarValue => AllItems.Where(IsFound).Sum(static item => item.Star);

    /// <summary>The next item that brings stars of each chain that was begun.</summary>
    public IEnumerable<DRStageItemDef> Tasks =>
        Chains
            .Where(each => Array.Exists(each.Items, IsFound))
            .Select(each => Array.Find(each.Items, item => item.Star > 0 && !IsFound(item)))
            .OfType<DRStageItemDef>();

    private IEnumerable<DRStageItemDef> AllItems => Chains.SelectMany(static each => each.Items);

    /// <summary>Whether the item is listed in the handbook.</summary>
    public bool Has(DRStageItemDef item) => Chains.Exists(each => each.Chain.ID == item.KeyChain);

    public bool IsFound(DRStageItemDef item) => IsFound(item.ID);

    public bool IsFound(int configId) => m_Found.Contains(configId);

    public void InitStageStageLevelIllustrated(DRStageList stage)
    {
        var tables = GameEntry.ConfigTable.Tables;
        var items = tables.DTStageItemDef.DataList.OrderBy(static item => item.ID).ToLookup(static item => item.KeyChain);
        Chains.Clear();
        Chains.AddRange(stage.ChainConfig.Select(chain => (tables.DTStageChainConfig.Get(chain), items[chain].ToArray())));
        StageMapMgr.Instance.WhilePlayed.Ask<S_STAGE_GET_HANDBOOK_INFO>(
            new C_STAGE_GET_HANDBOOK_INFO(),
            reply =>
            {
                foreach (int id in reply.Collect)
                {
                    MarkFound(id);
                }

                IsGetDataComplete = true;
                GameEntry.Event.Fire(this, SetStageTaskInfoStateEventArgs.Create());
                // The board may have been shown before this answer.
                if (StageMapMgr.Instance.MapDataLoadComplete)
                {
                    StageTaskMgr.Instance.StageTaskEvent();
                }
            }
        );
    }

    public void OnSTAGE_HANDBOOK_UNLOCK_PUSH(S_STAGE_HANDBOOK_UNLOCK_PUSH push)
    {
        if (!MarkFound(push.ConfigId) || GameEntry.ConfigTable.Tables.DTStageItemDef.GetOrDefault(push.ConfigId) is not { } item)
        {
            return;
        }

        GameEntry.Event.Fire(this, SetStageTaskInfoStateEventArgs.Create());
        if (push.AddStar > 0 && Chains.Exists(each => each.Items is [.., var last] && last == item))
        {
            StageMapMgr.Instance.OpenWhenIdle(UIFormId.LevelCongratulationReceiveForm, item);
        }

        StageTaskMgr.Instance.StageTaskEvent();
    }

    private int PlaceByFind(DRStageChainConfig chain)
    {
        int place = m_FoundChains.IndexOf(chain.ID);
        return place < 0 ? int.MaxValue : place;
    }

    // Notes an item as found. Returns false if it was found before.
    private bool MarkFound(int configId)
    {
        if (GameEntry.ConfigTable.Tables.DTStageItemDef.GetOrDefault(configId) is { KeyChain: var chain } && !m_FoundChains.Contains(chain))
        {
            m_FoundChains.Add(chain);
        }

        return m_Found.Add(configId);
    }
}
