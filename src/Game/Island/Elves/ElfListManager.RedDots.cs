namespace Vantry.Game;

// The red dots of the list of elves. Their paths are like "1005.Merge" and "1005.Form.Story.100502".
public partial class ElfListManager
{
    public const string GoodOpinion = "GoodOpinion";
    public const string ElfGoodOpinion = "ElfGoodOpinion";
    public const string UpgradeIsland = "UpgradeIsland";
    public const string TotalReward = "TotalReward";
    public const string Story = "Story";
    public const string Relationship = "Relationship";
    public const string Reward = "Reward";
    public const string Form = "Form";
    private const string c_Merge = "Merge";

    /// <summary>The parent of the red dots of all kinds.</summary>
    public RedDotNode RedDot { get; } = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.ElfList));

    public void UpdateMainRedDot()
    {
        if (!IsUnlocked)
        {
            return;
        }

        // Cleared first, because the player may have sold the last eggs of a kind.
        foreach (var kind in RedDot.GetAllChild())
        {
            kind.GetChild(c_Merge)?.ChangeValue(0);
        }

        SetRedDotBelow(RedDot, MysteryEggDic.Any(each => CanMerge(each.Value)), $"{c_MysteryEggChain}", c_Merge);
        foreach (int chain in EggAndElfQualityChainDic.Values.SelectMany(static chains => chains))
        {
            var node = RedDot.GetOrAddChild($"{chain}");
            UpdateMergeRedDot(chain, node);
            if (ChainElfFavorServerData.ContainsKey(chain))
            {
                UpdateFormRedDot(chain, node);
            }
        }
    }

    /// <summary>Sets a single red dot after a reply.</summary>
    public void SetRedDot(bool isOn, params string[] path) => SetRedDotBelow(RedDot, isOn, path);

    private static void SetRedDotBelow(RedDotNode from, bool isOn, params ReadOnlySpan<string> path) =>
        GetRedDotNode(from, path).ChangeValue(isOn ? 1 : 0);

    private static RedDotNode GetRedDotNode(RedDotNode from, ReadOnlySpan<string> path)
    {
        foreach (string name in path)
        {
            from = from.GetOrAddChild(name);
        }

        return from;
    }

    private void UpdateMergeRedDot(int keyChainId, RedDotNode redDotNode) =>
        SetRedDotBelow(
            redDotNode,
            CommonEggDic.TryGetValue(keyChainId, out var eggs) && CanMerge(eggs)
                || ElfDic
                    .GetValueOrDefault(keyChainId, [])
                    .Where(static elf => elf is { CanMerge: true, DRElf.Mergable: true })
                    .GroupBy(static elf => elf.DRElf.ID)
                    .Any(static kind => GetElfMergeCount(kind.Count()) > 0),
            c_Merge
        );

    // Universal eggs can replace only one egg, however many there are.
    private bool CanMerge(List<DRItemDef> eggs) =>
        GetElfMergeCount(
            eggs.Count + (SettingManager.Instance.Universal_MergeSetting && UniversalEggDic.ContainsKey(eggs[0].Quality) ? 1 : 0)
        ) > 0;

    private void UpdateFormRedDot(int keyChainId, RedDotNode redDotNode)
    {
        var info = ChainElfFavorServerData[keyChainId];
        var form = redDotNode.GetOrAddChild(Form);
        var data = ConfigDataManager.Instance;
        if (FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Favor))
        {
            var favor = form.GetOrAddChild(GoodOpinion);
            foreach (int level in ChainElfFavorLevelDicts.GetValueOrDefault(keyChainId, []).Select(static row => row.ElfFavorLevel))
            {
                int status = GetFavorLevelRewardListStatusCheck(info, level);
                SetRedDotBelow(favor, info.FavorLevel >= level && status == 0, ElfGoodOpinion, $"{Story}{level}");
                SetRedDotBelow(favor, status == FavorRules.Waiting, ElfGoodOpinion, $"{Reward}{level}");
            }

            SetRedDotBelow(favor, CanUpgradeIslandLevel, UpgradeIsland);
        }

        foreach (var elf in data.ChainElfDefDicts.GetValueOrDefault(keyChainId, []))
        {
            SetRedDotBelow(form, GetCurrentInfoLevelStoryRewardStart(keyChainId, elf.Level) == FavorRules.Waiting, Story, $"{elf.ID}");
        }

        if (
            data.ElfTieDic.GetValueOrDefault(keyChainId) is { Count: > 0 } ties
            && ChainElfRelationshipServerData.TryGetValue(keyChainId, out var friends)
        )
        {
            var node = form.GetOrAddChild(Relationship);
            SetRedDotBelow(node, friends.TotalReward == FavorRules.Met, TotalReward);
            for (int slot = 1; slot <= ties.Count; slot++)
            {
                int tied = ties[0][slot].Chain;
                int state = StateOf(friends, slot);
                SetRedDotBelow(node, state == FavorRules.ReadyToMeet, $"{tied}");
                SetRedDotBelow(node, state == FavorRules.Met, $"{Reward}{tied}");
            }
        }
    }
}
