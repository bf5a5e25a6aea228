/*
 * Keeps, for each player, the ids of things met, the ids whose reward was claimed, and a handbook
 * level. Claiming the rewards of met ids gives handbook points, and these points in turn allow the
 * level to rise, which gives items and attributes. Requests about clothes are handed to DressBook,
 * the others are handled here. Elves and lanterns are marked as met only when the handbook is read
 * or claimed from, while other code reports its finds through MarkAsMet.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>The handbook of items and elves: which the player has met, and the rewards for them.</summary>
internal sealed class Handbook : Feature
{
    private const int c_LevelOfThings = 0;

    public Handbook()
    {
        OnQuery<C_GET_HANDBOOK_INFO, S_GET_HANDBOOK_INFO>(GetHandbook);
        // Conditions on the handbook read the stored level here, and RaiseLevel reports the same
        // number as a deed.
        Conditions.AddMeasure(Condition.Illustrate, static (player, _) => player.Get<HandbookData>().Level);
        OnCommand<C_GET_HANDBOOK_UNLOCK_REWARD, S_GET_HANDBOOK_UNLOCK_REWARD>(
            static (player, request) =>
                request.HandbookType == HandbookKind.Clothes ? DressBook.Claim(player, request) : Claim(player, request)
        );
        OnCommand<C_GET_HANDBOOK_LEVEL_REWARD, S_GET_HANDBOOK_LEVEL_REWARD>(
            static (player, request) =>
                request.HandbookType == HandbookKind.Clothes ? DressBook.RaiseLevel(player) : RaiseLevel(player, request)
        );
    }

    private static S_GET_HANDBOOK_INFO GetHandbook(Player player, C_GET_HANDBOOK_INFO _)
    {
        var data = player.Get<HandbookData>();
        // This must come before the reply is built, because Collect copies the keys of Met.
        MarkElvesAndLanterns(player);
        var info = new S_GET_HANDBOOK_INFO
        {
            Resource = new RESOURCE(),
            UserHandbookLevel = data.Level,
            RewardConfigIds = { data.Claimed },
            Collect = { data.Met.Keys },
        };
        DressBook.Describe(player, info);
        return info;
    }

    public static void MarkAsMet(Player player, int configId) => player.Get<HandbookData>().Met[configId] = true;

    /// <summary>
    /// Met mixes ids of several types, so the type is checked too: an item that was met doesn't
    /// pass as an elf.
    /// </summary>
    public static bool HasMetElf(Player player, int configId) =>
        World.Tables.GetConfigIdType(configId) == ConfigIdType.ElfId && player.Get<HandbookData>().Met.ContainsKey(configId);

    private static bool IsOpen(Player player) => Conditions.IsOpen(player, GameFunctionType.Illustrated);

    // Marks what isn't on a board. Items are marked by the boards on which they stand.
    private static void MarkElvesAndLanterns(Player player)
    {
        foreach (int id in player.Data.Elfs.Select(static elf => elf.ConfigId ?? 0).Concat(Lanterns.CollectedKinds(player)))
        {
            MarkAsMet(player, id);
        }
    }

    // One request claims all rewards that are due, for there may be dozens of small ones.
    private static S_GET_HANDBOOK_UNLOCK_REWARD Claim(Player player, C_GET_HANDBOOK_UNLOCK_REWARD request)
    {
        MarkElvesAndLanterns(player);
        var data = player.Get<HandbookData>();
        // Due is what was met, has a reward chain and isn't claimed yet. With 3, 5 and 9 met, 3
        // claimed and no chain for 9, only 5 is left.
        int[] ids = [.. data.Met.Keys.Where(static id => HandbookRules.ChainOf(World.Tables, id) != 0).Except(data.Claimed).Order()];
        // The requested id only has to be one of those due, although all of them are claimed. A
        // repeated request is refused, because its id is in Claimed by then.
        Refused.Unless(
            IsOpen(player) && request.HandbookType == HandbookKind.ThingsAndElves && ids.Contains(request.ConfigId),
            Refusal.NotNow,
            $"{request.ConfigId} has no reward, or it was claimed."
        );
        data.Claimed.AddRange(ids);
        var reply = new S_GET_HANDBOOK_UNLOCK_REWARD
        {
            HandbookType = request.HandbookType,
            ConfigId = request.ConfigId,
            ConfigIds = { ids },
            Resource = new RESOURCE(),
        };
        player.Give((int)CurrencyType.HandbookPoint, ids.Sum(static id => HandbookRules.PointsOf(World.Tables, id)), reply.Resource);
        return reply;
    }

    /// <summary>
    /// Points are compared but not spent, so Point is a total to reach and not a price. With 120
    /// points and rows of 50, 100 and 150, level 0 rises to 2. A missing row, or one without
    /// points, ends the climb.
    /// </summary>
    private static bool CanRaiseLevel(Player player, HandbookData data) =>
        World.Tables.DTHandbookLevel.GetOrDefault(data.Level) is { Point: > 0 } row && player[CurrencyType.HandbookPoint] >= row.Point;

    // One request claims all levels that are due.
    private static S_GET_HANDBOOK_LEVEL_REWARD RaiseLevel(Player player, C_GET_HANDBOOK_LEVEL_REWARD request)
    {
        var data = player.Get<HandbookData>();
        Refused.Unless(
            IsOpen(player) && request.HandbookType == c_LevelOfThings && CanRaiseLevel(player, data),
            Refusal.NotNow,
            $"{player[CurrencyType.HandbookPoint]} points are too few to raise level {data.Level} of the handbook."
        );
        var reply = new S_GET_HANDBOOK_LEVEL_REWARD { HandbookType = request.HandbookType, Resource = new RESOURCE() };
        while (CanRaiseLevel(player, data))
        {
            // The item comes from the row of the level that is being left, so it is read before
            // Level grows. The attributes below come from the row of the new level.
            int reward = World.Tables.DTHandbookLevel[data.Level].RewardItem;
            if (reward != 0)
            {
                player.Give(reward, 1, reply.Resource);
            }

            data.Level++;
            // The bonuses of a level count from the moment when it is reached.
            player.RaiseAttributes(
                (World.Tables.DTHandbookLevel.GetOrDefault(data.Level)?.RewardAttr ?? []).Select(static attr =>
                    (attr.Attr, (float)attr.Num)
                )
            );
        }

        reply.UserHandbookLevel = data.Level;
        Purses.RefreshPower(player);
        player.ReportDeed(Condition.Illustrate, 0, data.Level);
        return reply;
    }
}
