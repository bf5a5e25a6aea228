using CommonMap;

namespace Vantry.Game;

// The clothes of the elves.
public partial class UserDataManager
{
    /// <summary>The player's dresses for elves, with the elves that wear them.</summary>
    public List<ELF_DRESS_INFO> eLF_DRESS_INFOs { get; } = [];

    public void AddServer_ElfDress(ELF_DRESS_INFO dress)
    {
        if (!eLF_DRESS_INFOs.Contains(dress))
        {
            eLF_DRESS_INFOs.Add(dress);
        }

        AddOnce(DicChainInfo, ChainOf(dress), dress.ItemId);
    }

    /// <summary>Updates the red dots after the player has received a dress for this chain.</summary>
    public void UpdateElfRedTip_AddCloth(int chainid)
    {
        if (IsDressOpen)
        {
            foreach (var dress in eLF_DRESS_INFOs.Where(dress => ChainOf(dress) == chainid))
            {
                SetRedDot($"Elf.{chainid}.{dress.ItemId}", dress.IsRead == 0);
            }
        }
    }

    /// <summary>Updates the red dots of all unseen dresses after the player has received an elf that can wear one.</summary>
    public void UpdateElfRedTip_AddElf(int chainid)
    {
        if (IsDressOpen)
        {
            foreach (var dress in eLF_DRESS_INFOs.Where(static dress => dress.IsRead == 0))
            {
                SetRedDot($"Elf.{ChainOf(dress)}.{dress.ItemId}", isLit: true);
            }
        }
    }

    /// <summary>Updates the red dots after the player has received an elf, if there are unseen dresses for its chain.</summary>
    public void RefreshElfReadTip(int chainid)
    {
        if (
            DicChainInfo.TryGetValue(chainid, out var clothes)
            && eLF_DRESS_INFOs.Exists(dress => dress.IsRead == 0 && clothes.Contains(dress.ItemId))
        )
        {
            UpdateElfRedTip_AddElf(chainid);
        }
    }

    /// <summary>Marks a dress as seen.</summary>
    public void Change_eLF_DRESS_INFOsData(int id)
    {
        foreach (var dress in eLF_DRESS_INFOs.Where(dress => dress.ItemId == id && dress.IsRead == 0))
        {
            dress.IsRead = 1;
            SendSeen(id);
        }
    }

    /// <param name="dressId">The dress that the elf wears now; 0 for none.</param>
    public void DressElf(string elfId, int dressId)
    {
        DicInfo.Remove(elfId);
        eLF_DRESS_INFOs.ForEach(dress => dress.ClothType.Remove(elfId));
        if (dressId != 0)
        {
            DicInfo.Add(elfId, dressId);
            eLF_DRESS_INFOs.Find(dress => dress.ItemId == dressId)?.ClothType.Add(elfId);
        }
    }

    private static int ChainOf(ELF_DRESS_INFO dress) => Tables.DTElfCloth.GetOrDefault(dress.ItemId)?.ElfChainID ?? 0;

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
    }
}
