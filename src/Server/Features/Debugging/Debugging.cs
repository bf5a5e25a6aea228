/*
 * Lets testers give or take things, clear an island, open fog areas, move the clock and set a
 * favor level. Handlers are registered through the local On, which refuses the request unless the
 * server is in debug mode. Those that change belongings collect the effects in the reply, and both
 * ways of removing elves or things share the same two helpers.
 */
namespace Vantry.Server;

/// <summary>Commands for testers, on servers that allow them.</summary>
internal sealed class Debugging : Feature
{
    private const int c_Remove = 2;
    /// <summary>
    /// Values of the request's Type in Clean, where any other value removes things from the island.
    /// They are unrelated to c_Remove, which belongs to Operation in Reward, although two of the
    /// numbers are equal.
    /// </summary>
    private const int c_CleanElves = 2;
    private const int c_CleanBubbles = 3;
    private const int c_SetTime = 1;
    private const int c_MaxQuantity = 100_000;

    public Debugging()
    {
        On<C_GM_REWARD, S_GM_REWARD>(Reward);
        On<C_GM_CLEAN, S_GM_CLEAN>(Clean);
        On<C_GM_UNLOCK_FOG, S_GM_UNLOCK_FOG>(UnlockFog);
        On<C_GM_TIME, S_GM_TIME>(
            static (_, request) =>
            {
                // Any type other than c_SetTime returns to the real clock. Setting a time of 0 or
                // less changes nothing, and the reply then just tells the present time.
                if (request.Type != c_SetTime)
                {
                    World.ClockOffset = 0;
                }
                else if (request.NewTime > 0)
                {
                    // World.Now already includes the offset, so the difference is added to it.
                    // With an offset of 100 and Now at 1100, asking for 1500 makes the offset 500.
                    World.ClockOffset += request.NewTime - World.Now;
                }

                return new S_GM_TIME { Time = World.Now };
            }
        );
        On<C_GM_SAVE_FAVOR_LEVEL, S_GM_SAVE_FAVOR_LEVEL>(
            static (player, request) =>
            {
                player.Data.IslandElfFavorLevel = Math.Max(0, request.Level);
                return new S_GM_SAVE_FAVOR_LEVEL { Level = player.Data.IslandElfFavorLevel };
            }
        );
    }

    /// <summary>
    /// The mode is tested at every request, not at registration. A new command must be added
    /// through this method, because a direct OnCommand would skip the test.
    /// </summary>
    private static void On<TRequest, TReply>(Func<Player, TRequest, TReply> answer)
        where TRequest : IMessage<TRequest>, new()
        where TReply : IMessage<TReply> =>
        OnCommand<TRequest, TReply>(
            (player, request) => World.IsDebug ? answer(player, request) : throw new Refused(Refusal.NotNow, "This server isn't for tests.")
        );

    // Only elves that have nothing to do can be removed.
    private static S_GM_REWARD Reward(Player player, C_GM_REWARD request)
    {
        var reply = new S_GM_REWARD { Resource = new RESOURCE() };
        // A negative quantity becomes 0, so the sign can't turn giving into taking.
        int count = Math.Clamp(request.Quantity, 0, c_MaxQuantity);
        var kind = World.Tables.GetConfigIdType(request.ConfigId);
        if (request.Operation != c_Remove)
        {
            // Items have a lower limit than other kinds: a quantity of 500 gives 100 items, but
            // 500 of a currency.
            player.Give(request.ConfigId, kind == ConfigIdType.ItemId ? Math.Min(count, 100) : count, reply.Resource);
            return reply;
        }

        switch (kind)
        {
            case ConfigIdType.CurrencyId:
                // Takes no more than the player has, so the balance doesn't fall below zero: with
                // 300 owned, a request for 1000 takes 300.
                player.Give(request.ConfigId, -Math.Min(count, player[(CurrencyType)request.ConfigId]), reply.Resource);
                break;
            case ConfigIdType.HomeItemId:
                // Goods the player doesn't have count as 0, and then nothing is taken.
                player.Give(
                    request.ConfigId,
                    -Math.Min(count, player.Get<HomeData>().Goods.GetValueOrDefault(request.ConfigId)),
                    reply.Resource
                );
                break;
            case ConfigIdType.ElfId:
                RemoveElves(
                    player,
                    player.Data.Elfs.Where(elf => elf.ConfigId == request.ConfigId && Elves.IsFree(elf)).Take(count),
                    reply.Resource
                );
                break;
            default:
                // Every other kind is looked for among the things on the island, and nothing
                // happens if none has this ConfigId.
                RemoveThings(player, player.Island.Items.Where(item => item.ConfigId == request.ConfigId).Take(count), reply.Resource);
                break;
        }

        return reply;
    }

    private static S_GM_CLEAN Clean(Player player, C_GM_CLEAN request)
    {
        var reply = new S_GM_CLEAN { Resource = new RESOURCE() };
        switch (request.Type)
        {
            case c_CleanElves:
                RemoveElves(player, player.Data.Elfs.Where(Elves.IsFree), reply.Resource);
                break;
            case c_CleanBubbles:
                player.Island.Bubbles.Clear();
                break;
            default:
                // Elf houses stay on the island.
                RemoveThings(player, player.Island.Items.Where(static item => !World.ItemDefOf(item.ConfigId).IsElfHouse), reply.Resource);
                break;
        }

        return reply;
    }

    private static void RemoveElves(Player player, IEnumerable<ELF> elves, RESOURCE resource)
    {
        // The callers pass lazy queries over the player's own list. Copying them first lets the
        // loop remove elves without disturbing the list it is reading.
        foreach (var elf in elves.ToArray())
        {
            Elves.Remove(player, elf, resource);
        }
    }

    private static void RemoveThings(Player player, IEnumerable<ITEM> items, RESOURCE resource)
    {
        // Copied for the same reason as in RemoveElves, as the query reads the island's items
        // while they are being removed.
        foreach (var item in items.ToArray())
        {
            player.Island.Remove(item);
            resource.DeleteItemIds.Add(item.ItemId);
        }
    }

    private static S_GM_UNLOCK_FOG UnlockFog(Player player, C_GM_UNLOCK_FOG request)
    {
        var reply = new S_GM_UNLOCK_FOG();
        // Fixes the list of closed areas before the first is opened. With areas 1, 2 and 3 and 2
        // already open, it holds 1 and 3; with all open, the reply stays empty.
        foreach (int id in World.Tables.DTFogArea.DataList.Select(static row => row.Id).Except(player.Data.OpenFogAreas).ToArray())
        {
            List<ITEM> found = [];
            // OpenArea puts the items it uncovers into the list, which starts empty for each area
            // so that none is reported twice.
            player.Island.OpenArea(id, found);
            reply.UnlockFogAreaIds.Add((uint)id);
            reply.AddMap.AddRange(player.Island.TilesOf(id));
            reply.AddItems.AddRange(found);
        }

        return reply;
    }
}
