namespace Vantry.Game;

/// <summary>The server's data of an elf on the present map. There is one object for each elf, which is updated in place.</summary>
public sealed class ElfInfo
{
    public required string ElfServerId { get; init; }
    public DRElfConfig DRElf { get; set; } = null!;

    /// <summary>The position at which the elf will appear.</summary>
    public Vector3 Pos { get; set; }

    /// <summary>The id of the house in which the elf sleeps.</summary>
    public string ElfHouseId { get; set; } = "";

    /// <summary>The work that the elf can still do before it has to sleep.</summary>
    public int ElfWorkCapacityLeft { get; set; }

    /// <summary>One of <see cref="ElfAction"/>.</summary>
    public int ActionStatusValue { get; set; }
    public string WorkBuildItemId { get; set; } = "";
    public int SpawnHomeId { get; set; }
    public int CurLocationId { get; set; }
    public bool isFriendElf { get; set; }

    /// <summary>The dress that the elf wears; 0 for none.</summary>
    public int ElfDressId { get; set; }

    /// <summary>Whether the elf lives on the present map. Elves of the garden also live on the home island.</summary>
    public bool OnCurrMap =>
        CurLocationId == Map.Island && MapMgr.Instance.MapDef?.MapType is MapType.Merge or MapType.Mock
        || CurLocationId == MapMgr.Instance.MapId;

    public bool IsInStage => CurLocationId == Map.Stage;
    public bool IsCommonActionStatus => ActionStatusValue == ElfAction.Idle && OnCurrMap;
    public bool CanMerge => IsCommonActionStatus;
    public bool CanOutHouseToPlay => IsCommonActionStatus && ElfWorkCapacityLeft > 0;
    public bool CanGoStageLevel => !IsInStage && ActionStatusValue == ElfAction.Idle && ElfWorkCapacityLeft > 0;
    public bool LeaveSpawnHome => SpawnHomeId != CurLocationId;
    public int ShowEntityConfigId => ElfDressId != 0 ? ElfDressId : DRElf.ID;

    /// <summary>The name of the elf's figure in its present dress.</summary>
    public string Figure => GameEntry.ConfigTable.Tables.DTElfCloth.GetOrDefault(ElfDressId)?.Prefab ?? DRElf.FigureName;

    private string Status =>
        ActionStatusValue switch
        {
            ElfAction.Idle when ElfWorkCapacityLeft == 0 => "Resting",
            ElfAction.Travelling => "OnTravel",
            ElfAction.Working => "Working",
            ElfAction.Interacting => "Interacting",
            _ => "",
        };

    public int GetDressIdOrConfigId() => ShowEntityConfigId;

    /// <summary>Whether the elf is strong enough for a harvest when it is rested, even if it is tired now.</summary>
    public bool CheckElfCanHarvest(DRItemDef itemDef) =>
        Math.Max(DRElf.WorkCapacity, ElfWorkCapacityLeft) >= itemDef.HarvestCostWorkCapacity;

    /// <summary>
    /// The seconds that the elf needs for a harvest. Each dress that the player owns for its kind makes it faster, worn or not.
    /// </summary>
    public float ElfHarvestBonus(int BuildTime)
    {
        float time = BuildTime / DRElf.BuildMultiplier;
        foreach (int dress in UserDataManager.Instance.DicChainInfo.GetValueOrDefault(DRElf.KeyChain, []))
        {
            time /= GameEntry.ConfigTable.Tables.DTElfCloth.GetOrDefault(dress)?.HarvestAttr ?? 1;
        }

        return time;
    }

    public string GetActionStatusBGSpritePath() =>
        IsInStage
            ? "Common/jllb_gzz_bg"
            : Status switch
            {
                "Resting" => "Common/jllb_xxz_bg",
                "OnTravel" => "Common/jllb_lxz_bg",
                "Working" => "Common/jllb_gzz_bg",
                "Interacting" => "Common/jllb_hdz_bg",
                _ => "",
            };

    public string GetActionStatusDesc() =>
        IsInStage ? Texts.Get("UI/ElfList/InStage")
        : Status == "" ? ""
        : Texts.Get("UI/ElfList/" + Status);

    public override string ToString() => $"精灵 {DRElf.Name}，id {ElfServerId}，configId {DRElf.ID}";
}

/// <summary>The values of <see cref="ElfInfo.ActionStatusValue"/>.</summary>
public static class ElfAction
{
    public const int Idle = 1;
    public const int Travelling = 2;
    public const int Working = 3;
    public const int Interacting = 4;
}
