using System.Collections.Concurrent;
using GameExpand;
using User;

namespace Vantry.Server;

/// <summary>
/// Rewards for adverts. The server itself remembers when an advert was shown to a player and how long it takes, because the client could lie about it.
/// </summary>
internal sealed class Adverts : Feature
{
    private const string c_Placement = "5419135991235046";
    private const int c_AdvertSeconds = 6;

    // For each player the time when the last advert is over.
    private static readonly ConcurrentDictionary<int, int> s_AdvertEnds = [];

    public Adverts() =>
        OnCommand<C_GET_ADV_REWARD, S_GET_ADV_REWARD>(
            static (player, request) =>
            {
                Refused.Unless(
                    request.Type is AdvertPurpose.Journeys or AdvertPurpose.Draws,
                    Refusal.Mismatch,
                    $"Adverts have no daily gift of type {request.Type}."
                );
                Refused.Unless(
                    !IsTaken(player, request.Type),
                    Refusal.Tomorrow,
                    $"The daily gift of type {request.Type} was claimed today."
                );
                ConsumeView(player);
                player.Get<AdvertsData>().Gifts[request.Type] = player.Today;
                var reply = new S_GET_ADV_REWARD { Type = request.Type, Resource = new RESOURCE() };
                player.Give(
                    request.Type == AdvertPurpose.Journeys ? RewardId.AdvertForJourney : RewardId.AdvertForDraws,
                    1,
                    reply.Resource
                );
                return reply;
            }
        );

    /// <summary>Called when a server starts, because its players may have the same numbers as those of the one before.</summary>
    public static void Forget() => s_AdvertEnds.Clear();

    /// <summary>Shows the player an advert. Returns its length in seconds, or 0 if there is none for this placement.</summary>
    public static int Show(int userId, string placement)
    {
        if (placement != c_Placement)
        {
            return 0;
        }

        s_AdvertEnds[userId] = World.Now + c_AdvertSeconds;
        return c_AdvertSeconds;
    }

    /// <summary>Takes an advert that the player has watched to its end as a price. Refuses if there is none.</summary>
    public static void ConsumeView(Player player) =>
        Refused.Unless(TryConsumeView(player), Refusal.NotNow, "The player hasn't watched an advert to its end.");

    /// <summary>Takes an advert as a price if the player has watched one. Returns false otherwise, for those who pay in another way.</summary>
    public static bool TryConsumeView(Player player)
    {
        if (Rights.Has(player, RightsType.ExemptADs))
        {
            return true;
        }

        var data = player.Get<AdvertsData>();
        bool isSeen =
            s_AdvertEnds.TryGetValue(player.UserId, out int over) && over != data.Paid && World.Now + World.ClockTolerance >= over;
        if (isSeen)
        {
            data.Paid = over;
        }

        player.ReportDeed(Condition.Ads, count: isSeen ? 1 : 0);
        return isSeen;
    }

    /// <summary>The daily gifts for adverts, and whether they can still be claimed.</summary>
    public static IEnumerable<ADV_LIST> GiftsOf(Player player) =>
        ((int[])[AdvertPurpose.Journeys, AdvertPurpose.Draws]).Select(type => new ADV_LIST
        {
            Type = type,
            Status = IsTaken(player, type) ? AdvertGiftState.Taken : AdvertGiftState.Available,
        });

    private static bool IsTaken(Player player, int type) => !player.IsDayOver(player.Get<AdvertsData>().Gifts.GetValueOrDefault(type));
}
