using GameExpand;

namespace Vantry.Game;

/// <summary>The page of the dressing room.</summary>
public enum RoleElfDressSelect
{
    ToRoleDress,
    ToElfList,
    ToElfSelect,
    ToElfChange
}

/// <summary>Dresses elves, and remembers what is chosen in the dressing room.</summary>
public sealed class ElfDressManager : MonoSingLeton<ElfDressManager>
{
    public const string All = "All";

    // What was applied and not told yet.
    private readonly List<TAKE_OFF_DRESS> m_TAKE_OFF_DRESS = [];
    private readonly List<WEAR_DRESS> m_WEAR_DRESS = [];

    public string CurrentQuality { get; set; } = All;

    /// <summary>The kinds of elves for whom the player has something, each by its best: all, and by quality.</summary>
    public Dictionary<string, List<DRElfConfig>> ElfDic { get; } = [];
    public Dictionary<int, DRElfConfig> KeyDic { get; } = [];

    public RoleElfDressSelect DressSelect { get; set; }

    /// <summary>The elf, its chain, and the dress that are chosen; 0 for none.</summary>
    public int EntityElfItem { get; set; }
    public int ElfChainId { get; set; }
    public int EntityElfSkinItem { get; set; }

    /// <summary>Elves can be dressed.</summary>
    public bool IsElfLock { get; private set; }

    public override void Init()
    {
        Scope.Subscribe<MapLoadingStatusEventArgs>(e =>
        {
            if (e.IsLoadingComplete)
            {
                MarkWhatFits();
            }
        });
        FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.ElfDress, () => IsElfLock = true);
    }

    public void Initialization() => FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.RoleDress, () =>
    {
        UserDataManager.Instance.UpdateRedTip();
        MarkWhatFits();
    });

    public void C_ELF_DRESS_UPDATE(IEnumerable<TAKE_OFF_DRESS>? take, IEnumerable<WEAR_DRESS>? wear) => Scope.Ask<S_ELF_DRESS_UPDATE>(
        new C_ELF_DRESS_UPDATE { TakeOffDressElfIdData = { take ?? [] }, WearDressData = { wear ?? [] } }, OnELF_DRESS_UPDATE);

    /// <summary>Shows an elf as it is dressed now.</summary>
    public void ChangeSceneElf(string elfServerId)
    {
        var (elves, map) = (ElfMgr.Instance, MapMgr.Instance);
        if (elves.GetElfEntity(elfServerId) is not { } entity)
        {
            // Whoever is at home comes out in it.
            return;
        }
        entity.ElfInfo.Pos = entity.Node.LocalPosition;
        bool isUp = map.MapDataLoadComplete;
        map.MapDataLoadComplete = false;
        elves.SetElfEntityDelToChangeSkin(elfServerId);
        map.MapDataLoadComplete = isUp;
        elves.CreateElfByHome(entity.ElfInfo);
    }

    /// <summary>The best of them; the first of those that are equally good.</summary>
    public static DRElfConfig? GetMaxLevelElfConfig(IEnumerable<DRElfConfig>? elves) => elves?.MaxBy(static elf => elf.Level);

    /// <summary>Finds out for whom the player has something to wear.</summary>
    public void GetElfAllList() => Fill(ElfDic, KeyDic, UserDataManager.Instance.DicChainInfo.Keys);

    /// <summary>What the player has for the chosen chain.</summary>
    public List<CommonMap.ELF_DRESS_INFO> ELF_DRESSList() =>
        UserDataManager.Instance.eLF_DRESS_INFOs.FindAll(dress => GameEntry.ConfigTable.Tables.DTElfCloth.GetOrDefault(dress.ItemId)?.ElfChainID == ElfChainId);

    /// <summary>The elves of the chosen chain that are large enough for a dress.</summary>
    public List<ElfInfo> GetElfChainList() => ElfMgr.Instance.ElfChainDicts.GetValueOrDefault(ElfChainId, []).FindAll(static elf => elf.DRElf.Level >= DressRules.ElfLevel);

    /// <summary>Lists the best elf of each chain: all, and by quality.</summary>
    internal static void Fill(Dictionary<string, List<DRElfConfig>> byQuality, Dictionary<int, DRElfConfig> byChain, IEnumerable<int> chains)
    {
        byQuality.Clear();
        byChain.Clear();
        foreach (int chain in chains)
        {
            if (GetMaxLevelElfConfig(ConfigDataManager.Instance.ChainElfDefDicts.GetValueOrDefault(chain)) is not { } elf || !byChain.TryAdd(chain, elf))
            {
                continue;
            }
            foreach (string key in (ReadOnlySpan<string>)[All, elf.Quality.ToString()])
            {
                if (!byQuality.TryGetValue(key, out var list))
                {
                    byQuality.Add(key, list = []);
                }
                list.Add(elf);
            }
        }
    }

    // New clothes are new after the next login too.
    private static void MarkWhatFits()
    {
        foreach (var (chain, elves) in ElfMgr.Instance.ElfChainDicts)
        {
            if (elves.Exists(static elf => elf.DRElf.Level >= DressRules.ElfLevel))
            {
                UserDataManager.Instance.RefreshElfReadTip(chain);
            }
        }
    }

    // First all records, then each elf once, as it looks in the end.
    private void OnELF_DRESS_UPDATE(S_ELF_DRESS_UPDATE reply)
    {
        var worn = UserDataManager.Instance.DicInfo;
        foreach (var each in reply.TakeOffDressElfIdData)
        {
            m_TAKE_OFF_DRESS.Add(each);
            worn.Remove(each.ElfId);
            ElfMgr.Instance.ResetElfDress(0, each.ElfId);
        }
        foreach (var each in reply.WearDressData)
        {
            m_WEAR_DRESS.Add(each);
            worn[each.ElfId] = each.DressId;
            ElfMgr.Instance.UpdateElfDress(each.DressId, each.ElfId);
        }
        foreach (string elf in reply.TakeOffDressElfIdData.Select(static each => each.ElfId).Union(reply.WearDressData.Select(static each => each.ElfId)))
        {
            ChangeSceneElf(elf);
        }
        GameEntry.Event.Fire(this, DressChangeSkinSucElftEventArgs.Create(m_TAKE_OFF_DRESS, m_WEAR_DRESS));
    }
}
