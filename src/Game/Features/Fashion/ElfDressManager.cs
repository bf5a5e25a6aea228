using GameExpand;

namespace Vantry.Game;

/// <summary>The page of the dressing room.</summary>
public enum RoleElfDressSelect
{
    ToRoleDress,
    ToElfList,
    ToElfSelect,
    ToElfChange,
}

/// <summary>Dresses elves, and holds the selection in the dressing room.</summary>
public sealed class ElfDressManager : MonoSingLeton<ElfDressManager>
{
    public const string All = "All";

    // The changes that the dressing room has made but not sent yet.
    private readonly List<TAKE_OFF_DRESS> m_TAKE_OFF_DRESS = [];
    private readonly List<WEAR_DRESS> m_WEAR_DRESS = [];

    public string CurrentQuality { get; private set; } = All;

    /// <summary>The highest elf of each chain for which the player has a dress: all of them, and by quality.</summary>
    public Dictionary<string, List<DRElfConfig>> ElfDic { get; } = [];
    public Dictionary<int, DRElfConfig> KeyDic { get; } = [];

    public RoleElfDressSelect DressSelect { get; private set; }

    /// <summary>The selected elf, its chain, and the selected dress; 0 for none.</summary>
    public int EntityElfItem { get; private set; }
    public int ElfChainId { get; private set; }
    public int EntityElfSkinItem { get; private set; }

    /// <summary>Whether the dressing of elves is unlocked.</summary>
    public bool IsElfLock { get; private set; }

    public override void Init()
    {
        Scope.Subscribe<MapLoadingStatusEventArgs>(e =>
        {
            if (e.IsLoadingComplete)
            {
                RefreshDressRedDots();
            }
        });
        FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.ElfDress, () => IsElfLock = true);
    }

    public void Initialization() =>
        FunctionUnlockMgr.Instance.UnlockWhenMet(
            GameFunctionType.RoleDress,
            () =>
            {
                UserDataManager.Instance.UpdateRedTip();
                RefreshDressRedDots();
            }
        );

    public void SelectPage(RoleElfDressSelect page) => DressSelect = page;

    public void SelectQuality(string quality) => CurrentQuality = quality;

    public void SelectElf(DRElfConfig elf)
    {
        EntityElfItem = elf.ID;
        ElfChainId = elf.KeyChain;
    }

    /// <param name="dress">0 for none.</param>
    public void SelectDress(int dress) => EntityElfSkinItem = dress;

    public void C_ELF_DRESS_UPDATE(IEnumerable<TAKE_OFF_DRESS>? take, IEnumerable<WEAR_DRESS>? wear) =>
        Scope.Ask<S_ELF_DRESS_UPDATE>(
            new C_ELF_DRESS_UPDATE { TakeOffDressElfIdData = { take ?? [] }, WearDressData = { wear ?? [] } },
            OnELF_DRESS_UPDATE
        );

    /// <summary>Rebuilds an elf on the map after its dress has changed.</summary>
    public void ChangeSceneElf(string elfServerId)
    {
        var elves = ElfMgr.Instance;
        var map = MapMgr.Instance;
        if (elves.GetElfEntity(elfServerId) is not { } entity)
        {
            // An elf that is inside a home will show its new dress when it comes out.
            return;
        }

        entity.ElfInfo.Pos = entity.Node.LocalPosition;
        bool wasLoaded = map.MapDataLoadComplete;
        map.MapDataLoadComplete = false;
        elves.SetElfEntityDelToChangeSkin(elfServerId);
        map.MapDataLoadComplete = wasLoaded;
        elves.CreateElfByHome(entity.ElfInfo);
    }

    /// <summary>The elf with the highest level; the first one if several have it.</summary>
    public static DRElfConfig? GetMaxLevelElfConfig(IEnumerable<DRElfConfig>? elves) => elves?.MaxBy(static elf => elf.Level);

    /// <summary>Lists the elves for which the player has a dress.</summary>
    public void GetElfAllList() => ListHighestElves(ElfDic, KeyDic, UserDataManager.Instance.DicChainInfo.Keys);

    /// <summary>The player's dresses for the selected chain.</summary>
    public List<CommonMap.ELF_DRESS_INFO> ELF_DRESSList() =>
        UserDataManager.Instance.eLF_DRESS_INFOs.FindAll(dress =>
            GameEntry.ConfigTable.Tables.DTElfCloth.GetOrDefault(dress.ItemId)?.ElfChainID == ElfChainId
        );

    /// <summary>The elves of the selected chain whose level is high enough for a dress.</summary>
    public List<ElfInfo> GetElfChainList() =>
        ElfMgr.Instance.ElfChainDicts.GetValueOrDefault(ElfChainId, []).FindAll(static elf => elf.DRElf.Level >= DressRules.MinElfLevel);

    /// <summary>Lists the highest elf of each chain: all of them, and by quality.</summary>
    internal static void ListHighestElves(
        Dictionary<string, List<DRElfConfig>> byQuality,
        Dictionary<int, DRElfConfig> byChain,
        IEnumerable<int> chains
    )
    {
        byQuality.Clear();
        byChain.Clear();
        foreach (int chain in chains)
        {
            if (
                GetMaxLevelElfConfig(ConfigDataManager.Instance.ChainElfDefDicts.GetValueOrDefault(chain)) is not { } elf
                || !byChain.TryAdd(chain, elf)
            )
            {
                continue;
            }

            foreach (string key in (ReadOnlySpan<string>)[All, elf.Quality.ToString()])
            {
                if (!byQuality.TryGetValue(key, out var list))
                {
                    list = [];
                    byQuality.Add(key, list);
                }

                list.Add(elf);
            }
        }
    }

    /// <summary>Dresses the elves as the server has said. It may have changed a dress while the answer was lost.</summary>
    internal static void RefreshElves()
    {
        var dresses = UserDataManager.Instance.DicInfo;
        foreach (
            var elf in ElfMgr
                .Instance.AllElfDic.Values.Where(elf => !elf.isFriendElf && elf.ElfDressId != dresses.GetValueOrDefault(elf.ElfServerId))
                .ToArray()
        )
        {
            elf.ElfDressId = dresses.GetValueOrDefault(elf.ElfServerId);
            Instance.ChangeSceneElf(elf.ElfServerId);
        }
    }

    /// <summary>Shows the red dot for a new dress, if the player has an elf that can wear it.</summary>
    internal static void ShowRedDot(CommonMap.ELF_DRESS_INFO dress)
    {
        if (
            dress.IsRead == 0
            && GameEntry.ConfigTable.Tables.DTElfCloth.GetOrDefault(dress.ItemId) is { ElfChainID: var chain }
            && CanWearDress(ElfMgr.Instance.ElfChainDicts.GetValueOrDefault(chain, []))
        )
        {
            UserDataManager.Instance.UpdateElfRedTip_AddCloth(chain);
        }
    }

    private static bool CanWearDress(List<ElfInfo> elves) => elves.Exists(static elf => elf.DRElf.Level >= DressRules.MinElfLevel);

    // Shows the red dots for dresses that the player hasn't looked at, which are kept between logins.
    private static void RefreshDressRedDots()
    {
        foreach (var (chain, elves) in ElfMgr.Instance.ElfChainDicts)
        {
            if (CanWearDress(elves))
            {
                UserDataManager.Instance.RefreshElfReadTip(chain);
            }
        }
    }

    // Updates all records first, so that each elf is rebuilt only once.
    private void OnELF_DRESS_UPDATE(S_ELF_DRESS_UPDATE reply)
    {
        foreach (var each in reply.TakeOffDressElfIdData)
        {
            m_TAKE_OFF_DRESS.Add(each);
            UserDataManager.Instance.DressElf(each.ElfId, 0);
            ElfMgr.Instance.ResetElfDress(0, each.ElfId);
        }

        foreach (var each in reply.WearDressData)
        {
            m_WEAR_DRESS.Add(each);
            UserDataManager.Instance.DressElf(each.ElfId, each.DressId);
            ElfMgr.Instance.UpdateElfDress(each.DressId, each.ElfId);
        }

        foreach (
            string elf in reply
                .TakeOffDressElfIdData.Select(static each => each.ElfId)
                .Union(reply.WearDressData.Select(static each => each.ElfId))
        )
        {
            ChangeSceneElf(elf);
        }

        GameEntry.Event.Fire(this, DressChangeSkinSucElftEventArgs.Create(m_TAKE_OFF_DRESS, m_WEAR_DRESS));
    }
}
