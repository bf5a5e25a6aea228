using GameExpand;

namespace Vantry.Game;

/// <summary>The pages of the catalogue of clothes.</summary>
public enum OpenViewEnum
{
    Main,
    Suit,
    Series,
    Story,
    Collect,
}

/// <summary>
/// The side of the catalogue: left for the player's clothes, right for the elves'. Some pages use it for their own left and right tabs.
/// </summary>
public enum ClothType_Local
{
    LeftCloth = 1,
    RightCloth = 2,
}

/// <summary>The catalogue of clothes: the collected entries, the rewards that were taken, and the catalogue's level.</summary>
public sealed partial class FashionCatalogManager : MonoSingLeton<FashionCatalogManager>
{
    public const string All = "All";
    public const string IsCollect = "IsCollect";
    public const string UnCollect = "UnCollect";

    // The selection in the catalogue's form, which is kept until the logout.
    public string CurrentQuality { get; private set; } = All;
    public string CurrentRoleIsCollect { get; private set; } = All;
    public string CurrentElfIsCollect { get; private set; } = All;
    public OpenViewEnum openViewEnum { get; private set; }
    public ClothType_Local Ctype { get; private set; } = ClothType_Local.LeftCloth;
    public int CurrentSelectItemIndex { get; private set; }
    public int m_CurrentSelectPartTypeIndex { get; private set; }

    public int userDressHandbookLevel { get; private set; }

    /// <summary>The entries whose reward was taken.</summary>
    public List<int> m_HandbookDressRewardConfigIds { get; } = [];

    /// <summary>The collected entries: single pieces, suits, both of these, elves' dresses, and all together.</summary>
    public List<int> m_HandbookClothItemCollectedConfigIds { get; } = [];
    public List<int> m_HandbookDressCollectedConfigIds { get; } = [];
    public List<int> m_HandbookRoleDressCollectedConfigIds { get; } = [];
    public List<int> m_HandbookElfDressCollectedConfigIds { get; } = [];
    public List<int> m_HandbookAllCollectedConfigIds { get; } = [];

    /// <summary>The entries whose reward was taken with the last claim.</summary>
    public List<int> RewardConfigIds { get; } = [];

    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static int Score => UserDataManager.Instance.GetDressHandbookPoint();

    public void Initialization() =>
        FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.ClothBook, () => Scope.KeepUpToDate(C_GET_HANDBOOK_INFO));

    public void SelectPage(OpenViewEnum page) => openViewEnum = page;

    public void SelectSide(ClothType_Local side) => Ctype = side;

    /// <summary>Selects the left or the right list, and the first type of clothes.</summary>
    public void SelectTab(int tab)
    {
        CurrentSelectItemIndex = tab;
        m_CurrentSelectPartTypeIndex = 0;
    }

    public void SelectPartType(int index) => m_CurrentSelectPartTypeIndex = index;

    public void FilterByQuality(string quality) => CurrentQuality = quality;

    /// <summary>Filters the selected side by what the player has collected.</summary>
    public void FilterByCollection(string filter)
    {
        if (Ctype == ClothType_Local.LeftCloth)
        {
            CurrentRoleIsCollect = filter;
        }
        else
        {
            CurrentElfIsCollect = filter;
        }
    }

    public void ResetFilters() => CurrentQuality = CurrentRoleIsCollect = CurrentElfIsCollect = All;

    public void C_GET_HANDBOOK_INFO() =>
        Scope.Ask(
            new C_GET_HANDBOOK_INFO(),
            (S_GET_HANDBOOK_INFO reply) =>
            {
                m_HandbookDressRewardConfigIds.Clear();
                foreach (
                    var list in (ReadOnlySpan<List<int>>)
                        [
                            m_HandbookClothItemCollectedConfigIds,
                            m_HandbookDressCollectedConfigIds,
                            m_HandbookRoleDressCollectedConfigIds,
                            m_HandbookElfDressCollectedConfigIds,
                            m_HandbookAllCollectedConfigIds,
                        ]
                )
                {
                    list.Clear();
                }

                userDressHandbookLevel = reply.UserDressHandbookLevel;
                m_HandbookDressRewardConfigIds.AddRange(reply.DressRewardConfigIds);
                SetCollectDic([.. reply.DressCollect]);
                GameEntry.Event.Fire(this, HandDressUnLockRewardEventArgs.Create());
                GameEntry.RedDot.GetOrAddNode(c_Root);
                SetRedTips();
            }
        );

    /// <summary>Adds clothes to the collected entries.</summary>
    public void SetCollectDic(List<int> itemIds)
    {
        foreach (int id in itemIds.Except(m_HandbookAllCollectedConfigIds).ToArray())
        {
            var kind = Tables.GetConfigIdType(id);
            if (kind is not (ConfigIdType.ClothItemId or ConfigIdType.ClothSuitId or ConfigIdType.ElfClothId))
            {
                continue;
            }

            m_HandbookAllCollectedConfigIds.Add(id);
            if (kind == ConfigIdType.ElfClothId)
            {
                m_HandbookElfDressCollectedConfigIds.Add(id);
                continue;
            }

            m_HandbookRoleDressCollectedConfigIds.Add(id);
            (kind == ConfigIdType.ClothItemId ? m_HandbookClothItemCollectedConfigIds : m_HandbookDressCollectedConfigIds).Add(id);
        }
    }

    /// <summary>Takes the reward of the catalogue's next level.</summary>
    public void C_GET_HANDBOOK_LEVEL_REWARD(Action? onDone) =>
        Scope.Claim(
            new C_GET_HANDBOOK_LEVEL_REWARD { HandbookType = HandbookKind.Clothes },
            (S_GET_HANDBOOK_LEVEL_REWARD reply) =>
            {
                userDressHandbookLevel = reply.UserDressHandbookLevel;
                GameEntry.Event.Fire(this, FashionScoreUpdateEventArgs.Create(CurrencyType.ClothbookPoint, Score));
                OnUpdateCollectRedPoint();
                onDone?.Invoke();
                ThinkingAnalyticsMgr.ClothHandbook_LevelUp(userDressHandbookLevel);
            }
        );

    /// <summary>Takes the rewards of collected entries. Each entry is rewarded only once, even if the request is repeated.</summary>
    public void C_GET_HANDBOOK_UNLOCK_REWARD(string type, List<int> configIds) =>
        Scope.Claim(
            new C_GET_HANDBOOK_UNLOCK_REWARD
            {
                Type = type,
                HandbookType = HandbookKind.Clothes,
                ConfigIds = { configIds.Select(static id => (uint)id) },
            },
            (S_GET_HANDBOOK_UNLOCK_REWARD reply) =>
            {
                RewardConfigIds.Clear();
                RewardConfigIds.AddRange(reply.ConfigIds.Prepend(reply.ConfigId).Where(static id => id != 0));
                m_HandbookDressRewardConfigIds.AddRange(RewardConfigIds.Except(m_HandbookDressRewardConfigIds).ToArray());
                SetCollectDic(RewardConfigIds);
                GameEntry.Event.Fire(this, HandDressUnLockRewardEventArgs.Create());
                SetRedTips();
            }
        );

    public bool HasUnclaimedReward(int id) => m_HandbookAllCollectedConfigIds.Contains(id) && !m_HandbookDressRewardConfigIds.Contains(id);

    /// <summary>The points of an entry. Those of a suit include all of its pieces.</summary>
    public static int GetSumScore(int id) =>
        Tables.GetConfigIdType(id) switch
        {
            ConfigIdType.ClothSuitId => DressRules.WorthOf(Tables, id).Points
                + AvatarBody.PartsOf(id).Sum(static part => Tables.DTClothItem[part].ClothbookPoint),
            ConfigIdType.ElfClothId => DressRules.WorthOf(Tables, id).Points,
            _ => 0,
        };

    public static string GetIcon(int level) => Tables.DTClothbookLevel.GetOrDefault(level)?.LevelIcon ?? "";

    public static int GetPoint(int level) => Tables.DTClothbookLevel.GetOrDefault(level)?.Point ?? 0;

    public static string GetLevelName(int level) => Texts.Get(Tables.DTClothbookLevel.GetOrDefault(level)?.LevelName);
}
