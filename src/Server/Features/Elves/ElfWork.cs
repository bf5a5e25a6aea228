/*
 * Applies single units of elf work to items on the island: harvesting, building and tending. Each
 * handler answers with the current state if the elf isn't free, refuses if the item doesn't allow
 * the work, then lets Tire take the strength, and only after that changes the item. An item whose
 * last use is spent is removed, and a site with enough build value gives way to the finished item.
 * TransferBuildValue stands apart from the requests and shares out build value among sites.
 */
using MergeElf;
using MergeItem;

namespace Vantry.Server;

/// <summary>The work of elves. Each request reports one unit of it.</summary>
internal sealed class ElfWork : Feature
{
    public ElfWork()
    {
        OnCommand<C_ELF_HARVEST, S_ELF_HARVEST>(Harvest);
        OnCommand<C_ELF_CONSTRUCT, S_ELF_CONSTRUCT>(Build);
        OnCommand<C_ITEM_CULTIVATE, S_ITEM_CULTIVATE>(Tend);
    }

    private static S_ELF_HARVEST Harvest(Player player, C_ELF_HARVEST request)
    {
        // While the elf worked, others may have taken the rest of the item, either may have merged, or the elf may have been sent elsewhere.
        if (
            Elves.Find(player, request.ElfId) is not { } elf
            || !Elves.IsFree(elf)
            || player.Island.Items.FirstOrDefault(item => item.ItemId == request.ItemId) is not { } item
        )
        {
            // ChangeElf is null if the elf wasn't found. Otherwise it shows the elf as the server
            // knows it, with no strength taken.
            return new S_ELF_HARVEST { ChangeElf = Elves.Find(player, request.ElfId) };
        }

        var row = World.ItemDefOf(item.ConfigId);
        // Another elf may have filled the last bubble at the same moment.
        if (row.CanHarvest && !player.Island.HasRoomFor(row.HarvestCreate))
        {
            return new S_ELF_HARVEST { ChangeElf = elf };
        }

        // A HarvestMaxCount of 0 means no limit, so HarvestResidueCount is checked here and
        // counted down below only when the maximum is above 0.
        Refused.Unless(
            row.CanHarvest
                && item.Location == ItemLocation.OnLand
                && (row.HarvestMaxCount == 0 || item.HarvestResidueCount > 0)
                && row.CanHarvestByElfCategories(KindOf(elf).Categories),
            Refusal.NotNow,
            $"{elf} can't harvest {item}."
        );
        // Tire can refuse, so it comes before the first change to the item. Otherwise a tired elf
        // would use up a harvest and get nothing for it.
        Tire(elf, row.HarvestCostWorkCapacity);
        var reply = new S_ELF_HARVEST { ChangeElf = elf, Resource = new RESOURCE() };
        // With 2 harvests left the count falls to 1 and the item is reported as changed. With 1
        // left it falls to 0 and the item is deleted.
        if (row.HarvestMaxCount > 0 && --item.HarvestResidueCount <= 0)
        {
            player.Island.Remove(item);
            reply.Resource.DeleteItemIds.Add(item.ItemId);
        }
        else
        {
            reply.ChangeItems.Add(item);
        }

        // A HarvestCreationNum of 0 still yields one item, and the deed reported below counts the
        // same number.
        reply.AddBubble = player.Island.PackIntoBubble(
            [.. Enumerable.Range(0, Math.Max(1, row.HarvestCreationNum)).Select(_ => player.Island.Create(row.HarvestCreate))],
            isCarried: true
        );
        player.ReportDeed(Condition.HarvestFrom, row.ID, place: item.Coord);
        player.ReportDeed(Condition.Create, row.HarvestCreate, Math.Max(1, row.HarvestCreationNum));
        return reply;
    }

    private static S_ELF_CONSTRUCT Build(Player player, C_ELF_CONSTRUCT request)
    {
        var elf = Elves.Find(player, request.ElfId);
        var reply = new S_ELF_CONSTRUCT { ChangeElf = elf };
        // Several elves may finish a house at once, or the elf may have been sent elsewhere.
        if (elf == null || !Elves.IsFree(elf) || player.Island.Items.FirstOrDefault(item => item.ItemId == request.ItemId) is not { } site)
        {
            return reply;
        }

        // ConfigId describes the site itself, ItemConfigId what it becomes. Without the latter
        // there is no BuildValueNeeded to compare with and nothing to create.
        Refused.Unless(
            World.ItemDefOf(site.ConfigId).CanBuild && site is { Location: ItemLocation.OnLand, ItemConfigId: > 0 },
            Refusal.NotNow,
            $"Nothing is built at {site}."
        );
        Tire(elf, 1);
        site.BuildValue += (uint)KindOf(elf).BuildValue;
        // If 10 is needed, the site has 8 and the elf adds 3, then 11 is enough. The extra 1 is
        // lost with the site.
        if (site.BuildValue < World.ItemDefOf(site.ItemConfigId).BuildValueNeeded)
        {
            reply.ChangeItems.Add(site);
            return reply;
        }

        player.Island.Remove(site);
        reply.DeleteItemId = site.ItemId;
        reply.AddItem = player.Island.Create((int)site.ItemConfigId, site.Coord);
        // The finished item is a new object, so the lock of the site has to be carried over.
        reply.AddItem.Lock = site.Lock;
        player.ReportDeed(Condition.Build, (int)site.ItemConfigId);
        // Building sites merge, too, but what they become is only created now.
        player.ReportDeed(Condition.Create, (int)site.ItemConfigId);
        return reply;
    }

    /// <summary>Adds what was built on sites that merged to what is left of them. What the first doesn't need goes to the next.</summary>
    public static void TransferBuildValue(int built, IEnumerable<ITEM> left)
    {
        foreach (var site in left.Where(static item => World.ItemDefOf(item.ConfigId).CanBuild))
        {
            // With 10 built and two empty sites that need 6 and 8, the first gets 6 and the second
            // 4. A site that has enough gets 0, and what no site needs is dropped. The value built
            // must not be negative, or Clamp throws. A site filled here stays a site until Build
            // handles its next unit.
            int part = Math.Clamp(World.ItemDefOf(site.ItemConfigId).BuildValueNeeded - (int)site.BuildValue, 0, built);
            site.BuildValue += (uint)part;
            built -= part;
        }
    }

    private static S_ITEM_CULTIVATE Tend(Player player, C_ITEM_CULTIVATE request)
    {
        var elf = Elves.Get(player, request.ElfId);
        var item = player.Island.Get(request.ItemId);
        if (!Elves.IsFree(elf))
        {
            return new S_ITEM_CULTIVATE { Resource = new RESOURCE { ChangeElfs = { elf } } };
        }

        var row = World.ItemDefOf(item.ConfigId);
        Refused.Unless(
            row.CanCultivate
                && item.Location == ItemLocation.OnLand
                && (row.CultivateMaxCount == 0 || item.CultivateResidueCount > 0)
                && row.CanCultivateByElfCategories(KindOf(elf).Categories),
            Refusal.NotNow,
            $"{elf} can't tend {item}."
        );
        Tire(elf, 1);
        var reply = new S_ITEM_CULTIVATE { Resource = new RESOURCE { ChangeElfs = { elf } } };
        item.CultivateValue += KindOf(elf).CultivateValue;
        // If 10 is needed and the value rises from 9 to 12, one product is given and 2 count
        // towards the next. One request gives at most one product.
        if (item.CultivateValue >= row.CultivateValueNeeded)
        {
            item.CultivateValue -= row.CultivateValueNeeded;
            player.Give(row.CultivateCreate, Math.Max(1, row.CultivateCreationCount), reply.Resource);
            player.ReportDeed(Condition.HarvestFrom, row.ID, place: item.Coord);
            player.ReportDeed(Condition.Create, row.CultivateCreate, Math.Max(1, row.CultivateCreationCount));
            if (row.CultivateMaxCount > 0 && --item.CultivateResidueCount <= 0)
            {
                player.Island.Remove(item);
                reply.Resource.DeleteItemIds.Add(item.ItemId);
                return reply;
            }
        }

        reply.Resource.ChangeItems.Add(item);
        return reply;
    }

    private static DRElfConfig KindOf(ELF elf) => World.Tables.DTElfConfig.Get(elf.ConfigId ?? 0);

    /// <summary>
    /// Checks before it subtracts, so a refused elf keeps its strength: one with 2 can't do work
    /// that costs 3. ElfHomes puts an elf to bed only when Capacity is exactly 0.
    /// </summary>
    private static void Tire(ELF elf, int capacity)
    {
        Refused.Unless(Elves.IsFree(elf) && elf.Capacity >= capacity, Refusal.NotEnough, $"{elf} is tired, or elsewhere.");
        elf.Capacity -= capacity;
    }
}
