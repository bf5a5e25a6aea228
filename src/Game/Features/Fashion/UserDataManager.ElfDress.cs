using CommonMap;

namespace Vantry.Game;

// Clothes of the elves.
public partial class UserDataManager
{
    /// <summary>What the player has for elves, with who wears it.</summary>
    public List<ELF_DRESS_INFO> eLF_DRESS_INFOs { get; } = [];

    /// <summary>The clothes that the player has for the elves of each chain.</summary>
    public Dictionary<int, List<int>> DicChainInfo { get; } = [];

    /// <summary>What each elf wears, by its id.</summary>
    public Dictionary<string, int> DicInfo { get; } = [];

    public void AddServer_ElfDress(ELF_DRESS_INFO dress)
    {
        if (!eLF_DRESS_INFOs.Contains(dress))
        {
            eLF_DRESS_INFOs.Add(dress);
        }
        int chain = ChainOf(dress);
        AddOnce(DicChainInfo, chain, dress.ItemId);
        if (dress.IsRead == 0 && ElfMgr.Instance.ElfChainDicts.GetValueOrDefault(chain, []).Exists(static elf => elf.DRElf.Level >= DressRules.ElfLevel))
        {
            UpdateElfRedTip_AddCloth(chain);
        }
    }

    /// <summary>Something new hangs there for the elves of this chain.</summary>
    public void UpdateElfRedTip_AddCloth(int chainid)
    {
        if (IsDressOpen)
        {
            foreach (var dress in eLF_DRESS_INFOs.Where(dress => ChainOf(dress) == chainid))
            {
                Mark($"Elf.{chainid}.{dress.ItemId}", dress.IsRead == 0);
            }
        }
    }

    /// <summary>There is an elf now whom something new fits. What waits for others shows as well.</summary>
    public void UpdateElfRedTip_AddElf(int chainid)
    {
        if (IsDressOpen)
        {
            foreach (var dress in eLF_DRESS_INFOs.Where(static dress => dress.IsRead == 0))
            {
                Mark($"Elf.{ChainOf(dress)}.{dress.ItemId}", true);
            }
        }
    }

    /// <summary>There is an elf now whom clothes may fit that nobody has looked at.</summary>
    public void RefreshElfReadTip(int chainid)
    {
        if (DicChainInfo.TryGetValue(chainid, out var clothes) && eLF_DRESS_INFOs.Exists(dress => dress.IsRead == 0 && clothes.Contains(dress.ItemId)))
        {
            UpdateElfRedTip_AddElf(chainid);
        }
    }

    /// <summary>The player has looked at it.</summary>
    public void Change_eLF_DRESS_INFOsData(int id)
    {
        foreach (var dress in eLF_DRESS_INFOs.Where(dress => dress.ItemId == id && dress.IsRead == 0))
        {
            dress.IsRead = 1;
            TellSeen(id);
        }
    }

    private static int ChainOf(ELF_DRESS_INFO dress) => Rows.DTElfCloth.GetOrDefault(dress.ItemId)?.ElfChainID ?? 0;

    private void InitElfDress(IEnumerable<ELF_DRESS_INFO> dresses)
    {
        eLF_DRESS_INFOs.Clear();
        DicChainInfo.Clear();
        DicInfo.Clear();
        foreach (var dress in dresses)
        {
            eLF_DRESS_INFOs.Add(dress);
            AddOnce(DicChainInfo, ChainOf(dress), dress.ItemId);
            foreach (string elf in dress.ClothType)
            {
                DicInfo.TryAdd(elf, dress.ItemId);
            }
        }
        // Somebody has changed, and the answer was lost.
        foreach (var elf in ElfMgr.Instance.AllElfDic.Values.Where(elf => !elf.isFriendElf && elf.ElfDressId != DicInfo.GetValueOrDefault(elf.ElfServerId)).ToArray())
        {
            elf.ElfDressId = DicInfo.GetValueOrDefault(elf.ElfServerId);
            ElfDressManager.Instance.ChangeSceneElf(elf.ElfServerId);
        }
    }
}
