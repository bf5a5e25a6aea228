using MergeElf;

namespace Vantry.Server;

/// <summary>The player's elves: adding, removing and merging them, and their power.</summary>
internal sealed class Elves : Feature
{
    public const int Idle = 1;
    public const int Working = 3;
    public const int Interacting = 4;

    public Elves()
    {
        OnGive(
            ConfigIdType.ElfId,
            static (player, id, count, resource) =>
            {
                for (int i = 0; i < count; i++)
                {
                    resource.AddElf.Add(Add(player, id, resource));
                }
            }
        );
        OnCommand<C_ELF_MERGE, S_ELF_MERGE>(Merge);
        OnCommand<C_ELF_SET_PRIORITY_DISPLAY, S_ELF_SET_PRIORITY_DISPLAY>(SetShownElves);
    }

    private static S_ELF_SET_PRIORITY_DISPLAY SetShownElves(Player player, C_ELF_SET_PRIORITY_DISPLAY request)
    {
        var kept = SeenFirst(player)
            .Where(shown => !request.DelElfIds.Contains(shown.ElfId) && request.ElfSortList.All(change => change.ElfId != shown.ElfId));
        ELF_SORT_LIST[] next = [.. kept, .. request.ElfSortList.Where(added => IsHere(player, added))];
        int slots = World.Tables.DTGlobalConstant.Data.OverviewDisplayElfNum;
        Refused.Unless(
            next.DistinctBy(static each => each.SortId).Count(each => each.SortId > 0 && each.SortId <= slots) == next.Length,
            Refusal.Mismatch,
            $"The places for elves that are shown first are numbered from 1 to {slots}, each for one elf."
        );
        player.Get<ElvesData>().SeenFirst.Clear();
        player.Get<ElvesData>().SeenFirst.AddRange(next);
        return new S_ELF_SET_PRIORITY_DISPLAY { ElfPriorityDisplayElfIds = { next } };
    }

    /// <summary>Adds a new elf and its power. The caller must report the elf to the client.</summary>
    public static ELF Add(Player player, int id, RESOURCE resource)
    {
        var row = World.Tables.DTElfConfig.Get(id);
        var elf = new ELF
        {
            ElfId = player.NewId(),
            ConfigId = id,
            Capacity = row.WorkCapacity,
            Action = Idle,
            Home = Map.Island,
            Position = Map.Island,
        };
        player.Data.Elfs.Add(elf);
        ElfHomes.MoveIn(player, elf, resource);
        player.Give((int)CurrencyType.Power, row.Power, resource);
        player.ReportDeed(Condition.ElfLevel, row.Level);
        Handbook.MarkAsMet(player, id);
        ElfFriends.Meet(player, row);
        return elf;
    }

    /// <summary>Removes an elf for good, with its power.</summary>
    public static void Remove(Player player, ELF elf, RESOURCE resource)
    {
        player.Data.Elfs.Remove(elf);
        ElfHomes.MoveOut(player, elf, resource);
        resource.DelElfIds.Add(elf.ElfId);
        player.Give((int)CurrencyType.Power, -World.Tables.DTElfConfig.Get(elf.ConfigId ?? 0).Power, resource);
    }

    /// <summary>The elf with this id; null if it has merged.</summary>
    public static ELF? Find(Player player, string elfId) => player.Data.Elfs.FirstOrDefault(elf => elf.ElfId == elfId);

    public static ELF Get(Player player, string elfId) =>
        Find(player, elfId) ?? throw new Refused(Refusal.Mismatch, $"There is no elf '{elfId}'.");

    /// <summary>The elves that the player wants to see first in lists. Those that have merged are left out.</summary>
    public static IEnumerable<ELF_SORT_LIST> SeenFirst(Player player) =>
        player.Get<ElvesData>().SeenFirst.Where(each => IsHere(player, each));

    /// <summary>Whether an elf is on the island and has nothing to do. Elves in a stage are idle too, but elsewhere.</summary>
    public static bool IsFree(ELF elf) => elf is { Action: Idle, Position: 0 or Map.Island };

    private static bool IsHere(Player player, ELF_SORT_LIST each) => Find(player, each.ElfId) != null;

    private static S_ELF_MERGE Merge(Player player, C_ELF_MERGE request)
    {
        Refused.Unless(
            ElfRules.MergeAmounts.Contains(request.Quantity),
            Refusal.Mismatch,
            $"{request.Quantity} elves or eggs can't be merged at once."
        );
        var reply = new S_ELF_MERGE { Resource = new RESOURCE() };
        int product =
            World.Tables.GetConfigIdType(request.ConfigId) == ConfigIdType.ElfId
                ? TakeElves(player, request, reply.Resource)
                : TakeEggs(player, request, reply.Resource);
        player.Give(product, ElfRules.ProductCount(request.Quantity), reply.Resource);
        Merging.ReportMerge(player, request.ConfigId, request.Quantity, isMerge5: false);
        player.ReportDeed(Condition.Create, product, ElfRules.ProductCount(request.Quantity));
        return reply;
    }

    // Takes the elf that the player has chosen first, then others of its kind. Those in dresses, or whom the player wants to see, only if they are needed.
    private static int TakeElves(Player player, C_ELF_MERGE request, RESOURCE resource)
    {
        var row =
            World.Tables.DTElfConfig.GetOrDefault(request.ConfigId)
            ?? throw new Refused(Refusal.Mismatch, $"There is no elf {request.ConfigId}.");
        string[] spared = [.. Wardrobe.Of(player).Dressed.Keys, .. SeenFirst(player).Select(static each => each.ElfId)];
        ELF[] elves =
        [
            .. player
                .Data.Elfs.Where(elf => elf.ConfigId == row.ID && IsFree(elf))
                .OrderByDescending(elf => elf.ElfId == request.ElfId)
                .ThenBy(elf => spared.Contains(elf.ElfId))
                .Take(request.Quantity),
        ];
        Refused.Unless(
            row.Mergable && elves.Length == request.Quantity && (request.ElfId == "" || elves[0].ElfId == request.ElfId),
            Refusal.NotEnough,
            $"There are too few free elves {row.ID}."
        );
        foreach (var elf in elves)
        {
            Remove(player, elf, resource);
        }

        return row.CombosObj1;
    }

    // One missing egg may be replaced by a universal one, if the player allows that in the settings.
    private static int TakeEggs(Player player, C_ELF_MERGE request, RESOURCE resource)
    {
        var row = World.ItemDefOf((uint)request.ConfigId);
        List<ITEM> eggs = [.. Bag.UsableItems(player).Where(item => item.ConfigId == row.ID).Take(request.Quantity)];
        if (
            eggs.Count == request.Quantity - 1
            && player.Data.Setting.IsUniversalMergeElfEgg == 1
            && Bag.UsableItems(player)
                .FirstOrDefault(item => World.ItemDefOf(item.ConfigId) is { IsUniversalEgg: true } egg && egg.Quality == row.Quality)
                is { } standIn
        )
        {
            eggs.Add(standIn);
        }

        Refused.Unless(
            (row.IsCommonEgg || row.IsMysteryEgg) && eggs.Count == request.Quantity,
            Refusal.NotEnough,
            $"There are too few eggs {row.ID}."
        );
        foreach (var egg in eggs)
        {
            Bag.Use(player, egg);
            resource.DeleteItemIds.Add(egg.ItemId);
        }

        return row.CombosObj1;
    }
}
