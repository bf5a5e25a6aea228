namespace Vantry.Game;

/// <summary>An elf of the player whose map is up, as the server has it. There is one record of each, which everybody shares.</summary>
public sealed class ElfInfo
{
    private const int c_Stage = 3, c_Garden = 1;

    public required string ElfServerId { get; init; }
    public DRElfConfig DRElf { get; set; } = null!;

    /// <summary>Where it will appear.</summary>
    public Vector3 Pos { get; set; }

    /// <summary>The home where it sleeps.</summary>
    public string ElfHouseId { get; set; } = "";

    /// <summary>How much it can still do before it must sleep.</summary>
    public int ElfWorkCapacityLeft { get; set; }

    /// <summary>One of <see cref="ElfAction"/>.</summary>
    public int ActionStatusValue { get; set; }
    public string WorkBuildItemId { get; set; } = "";
    public int SpawnHomeId { get; set; }
    public int CurLocationId { get; set; }
    public bool isFriendElf { get; set; }

    /// <summary>What it wears; 0 for nothing special.</summary>
    public int ElfDressId { get; set; }

    /// <summary>The elves of the garden live on the home island too.</summary>
    public bool OnCurrMap => CurLocationId == c_Garden && MapMgr.Instance.MapDef?.MapType is MapType.Merge or MapType.Mock
        || CurLocationId == MapMgr.Instance.MapId;

    public bool IsInStage => CurLocationId == c_Stage;
    public bool IsCommonActionStatus => ActionStatusValue == ElfAction.Idle && OnCurrMap;
    public bool CanMerge => IsCommonActionStatus;
    public bool CanOutHouseToPlay => IsCommonActionStatus && ElfWorkCapacityLeft > 0;
    public bool CanGoStageLevel => !IsInStage && ActionStatusValue == ElfAction.Idle && ElfWorkCapacityLeft > 0;
    public bool LeaveSpawnHome => SpawnHomeId != CurLocationId;
    public int ShowEntityConfigId => ElfDressId != 0 ? ElfDressId : DRElf.ID;

    /// <summary>Its figure, as it is dressed.</summary>
    public string Figure => GameEntry.ConfigTable.Tables.DTElfCloth.GetOrDefault(ElfDressId)?.Prefab ?? DRElf.Prefab;

    private string Status => ActionStatusValue switch
    {
        ElfAction.Idle when ElfWorkCapacityLeft == 0 => "Resting",
        ElfAction.Travelling => "OnTravel",
        ElfAction.Working => "Working",
        ElfAction.Interacting => "Interacting",
        _ => ""
    };

    public int GetDressIdOrConfigId() => ShowEntityConfigId;

    /// <summary>Rested or not: when it has slept, it could.</summary>
    public bool CheckElfCanHarvest(DRItemDef itemDef) => Math.Max(DRElf.WorkCapacity, ElfWorkCapacityLeft) >= itemDef.HarvestCostWorkCapacity;

    /// <summary>The seconds that it takes for a harvest. Every dress that the player has for its kind makes it quicker, worn or not.</summary>
    public float ElfHarvestBonus(int BuildTime)
    {
        float time = BuildTime / DRElf.BuildMultiplier;
        foreach (int dress in UserDataManager.Instance.DicChainInfo.GetValueOrDefault(DRElf.KeyChain, []))
        {
            time /= GameEntry.ConfigTable.Tables.DTElfCloth.GetOrDefault(dress)?.HarvestAttr ?? 1;
        }
        return time;
    }

    public string GetActionStatusBGSpritePath() => IsInStage ? "Common/jllb_gzz_bg" : Status switch
    {
        "Resting" => "Common/jllb_xxz_bg",
        "OnTravel" => "Common/jllb_lxz_bg",
        "Working" => "Common/jllb_gzz_bg",
        "Interacting" => "Common/jllb_hdz_bg",
        _ => ""
    };

    public string GetActionStatusDesc() => IsInStage ? Texts.Say("关卡中") : Status == "" ? "" : Texts.Get("UI/ElfList/" + Status);

    public override string ToString() => $"精灵 {DRElf.Name}，id {ElfServerId}，configId {DRElf.ID}";
}

/// <summary>What an elf is busy with, as the server says it.</summary>
public static class ElfAction
{
    public const int Idle = 1, Travelling = 2, Working = 3, Interacting = 4;
}
