/*
 * Pays players for the clothes they have collected and turns the points earned that way into
 * catalogue levels. Claim checks the requested ids against Wardrobe.Collected, notes them in
 * data.Claimed and gives points and diamonds. RaiseLevel then needs enough points for the next
 * level's row and gives its item. All state is in the player's wardrobe data, which Wardrobe.Of
 * fills with the first suit if it is empty.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>The catalogue of clothes. It uses the messages of the handbook.</summary>
internal static class DressBook
{
    public static void Describe(Player player, S_GET_HANDBOOK_INFO info)
    {
        var data = Wardrobe.Of(player);
        info.UserDressHandbookLevel = data.Level;
        info.DressRewardConfigIds.AddRange(data.Claimed);
        info.DressCollect.AddRange(Wardrobe.Collected(data));
    }

    // A repeated request is answered again, but rewarded only once.
    public static S_GET_HANDBOOK_UNLOCK_REWARD Claim(Player player, C_GET_HANDBOOK_UNLOCK_REWARD request)
    {
        var data = Wardrobe.Of(player);
        // An id that is named twice counts once, so the reply lists it once too.
        int[] asked = [.. request.ConfigIds.Select(static id => (int)id).Distinct()];
        Refused.Unless(
            IsOpen(player) && asked.Length > 0 && asked.All(Wardrobe.Collected(data).Contains),
            Refusal.NotNow,
            "The request names no clothes, or some that the player doesn't have."
        );
        var reply = new S_GET_HANDBOOK_UNLOCK_REWARD
        {
            HandbookType = HandbookKind.Clothes,
            ConfigIds = { asked },
            Resource = new RESOURCE(),
        };
        // The array is fixed before Claimed grows. With 5 and 7 asked and 5 already claimed, only
        // 7 is due, but the reply names both.
        int[] due = [.. asked.Except(data.Claimed)];
        data.Claimed.AddRange(due);
        int points = due.Sum(static id => DressRules.WorthOf(World.Tables, id).Points);
        int diamonds = due.Sum(static id => DressRules.WorthOf(World.Tables, id).Diamonds);
        if (points > 0)
        {
            player.Give((int)CurrencyType.ClothbookPoint, points, reply.Resource);
        }

        if (diamonds > 0)
        {
            player.Give((int)CurrencyType.Diamond, diamonds, reply.Resource);
        }

        return reply;
    }

    public static S_GET_HANDBOOK_LEVEL_REWARD RaiseLevel(Player player)
    {
        var data = Wardrobe.Of(player);
        // After the last level there is no row, and the null is refused below.
        var row = World.Tables.DTClothbookLevel.GetOrDefault(data.Level + 1);
        Refused.Unless(
            IsOpen(player) && row != null && player[CurrencyType.ClothbookPoint] >= row.Point,
            Refusal.NotNow,
            $"{player[CurrencyType.ClothbookPoint]} points are too few for level {data.Level + 1} of the catalogue."
        );
        // Raised before the reply is built, which carries the new level.
        data.Level++;
        var reply = new S_GET_HANDBOOK_LEVEL_REWARD
        {
            UserDressHandbookLevel = data.Level,
            HandbookType = HandbookKind.Clothes,
            Resource = new RESOURCE(),
        };
        player.Give(row!.RewardItem, 1, reply.Resource);
        return reply;
    }

    private static bool IsOpen(Player player) => Conditions.IsOpen(player, GameFunctionType.ClothBook);
}
