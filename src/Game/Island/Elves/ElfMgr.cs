using CommonMap;

namespace Vantry.Game;

/// <summary>The player's elves.</summary>
public sealed class ElfMgr : SingLeton<ElfMgr>
{
    /// <summary>A guide points at a new elf house.</summary>
    public bool isElfHouseGuiding { get; set; }

    public int GetElfsCount(DRElfConfig elf) => 0;
    public int GetElfsCount(Categories category) => 0;
    public int GetTotalElfsCount() => 0;

    /// <summary>Merges elves of a kind, one of them by its id.</summary>
    public void NotifyELF_MERGE(int num, int configId, string elfId)
    {
    }

    /// <summary>The elves of the map that is being built, and which of them come first.</summary>
    public void InitGetElfData(List<ELF> elfs, List<ELF_SORT_LIST> prioritySpawnElfIds)
    {
    }

    /// <summary>They come out of their homes.</summary>
    /// <param name="isFirst">The map has just been built.</param>
    public void TryCreateELf(bool isFirst)
    {
    }

    /// <summary>The elf of a record, or none when the tables don't know it.</summary>
    public ElfInfo? AnalysisServerElfData(ELF server) =>
        GameEntry.ConfigTable.Tables.DTElfConfig.GetOrDefault(server.ConfigId ?? 0) is { } row ? new ElfInfo(row, server.ElfId) : null;

    /// <summary>A new elf comes to the map.</summary>
    public void CreateNewElf(ElfInfo elf)
    {
    }

    public void UpdateELF(ELF server)
    {
    }

    public void RemoveELF(string elfId)
    {
    }

    /// <summary>What elves do at a thing.</summary>
    public ElfWorkType GetElfWorkTypeByItem(ItemEntity item) => item.ItemDef switch
    {
        { CanBuild: true } when item.Info.MapId == MapMgr.MergeMapId => ElfWorkType.Build,
        { CanHarvest: true } when item.Info.MapId == MapMgr.MergeMapId => ElfWorkType.Harvest,
        { CanCultivate: true } when item.Info.MapId == MapMgr.MergeMapId => ElfWorkType.Cultivate,
        { CanProduceInteractive: true } => ElfWorkType.ProductInteractive,
        _ => ElfWorkType.None
    };

    /// <summary>The player calls an elf to a thing.</summary>
    public void ClickTryAssignedElfGoWork(ItemEntity item)
    {
        if (!MapMgr.Instance.isFriendMap && GetElfWorkTypeByItem(item) != ElfWorkType.None)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoIdleElf"));
        }
    }

    /// <summary>Lets an elf go on after what it did; false when it already does.</summary>
    public bool SetElfNextState(ElfEntity elf, ElfState current) => false;

    /// <summary>Shows one of the player's elves near a place.</summary>
    /// <param name="creationReason">3 lets it stand there.</param>
    public void CreateElfEntity(string elfServerId, Vector3 startPos, Action<ElfEntity> onShow, int creationReason)
    {
    }

    public void RemoveAllElf()
    {
    }
}
