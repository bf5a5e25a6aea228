using System.Collections.Concurrent;
using GameExpand;
using User;

namespace Vantry.Server;

/// <summary>
/// What adverts pay. The server itself knows when one was shown to a player and how long it runs: what a client says of it counts for nothing.
/// </summary>
internal sealed class Adverts : Feature
{
    private const string c_Placement = "5419135991235046";
    private const int c_Seconds = 8, c_Journeys = 1, c_Draws = 2, c_Gifts = 2010000;

    // The last advert of each player, by the time when it is over.
    private static readonly ConcurrentDictionary<int, int> s_Over = [];

    public Adverts() => Answers<C_GET_ADV_REWARD, S_GET_ADV_REWARD>(static (player, request) =>
    {
        Refused.Unless(request.Type is c_Journeys or c_Draws, Refused.Mismatch, $"No advert brings {request.Type}.");
        Refused.Unless(!IsTaken(player, request.Type), Refused.Tomorrow, "There is nothing more today.");
        Use(player);
        player.Of<AdvertsData>().Gifts[request.Type] = World.Now;
        var reply = new S_GET_ADV_REWARD { Type = request.Type, Resource = new RESOURCE() };
        player.Give(c_Gifts + request.Type, 1, reply.Resource);
        return reply;
    });

    /// <summary>A server begins: whoever has the same number on another has seen nothing here.</summary>
    public static void Forget() => s_Over.Clear();

    /// <summary>Shows the player an advert. Answers its seconds, or 0 when there is none for this placement.</summary>
    public static int Show(int userId, string placement)
    {
        if (placement != c_Placement)
        {
            return 0;
        }
        s_Over[userId] = World.Now + c_Seconds;
        return c_Seconds;
    }

    /// <summary>Takes an advert that the player has seen to its end as the price of something, or refuses.</summary>
    public static void Use(Player player) => Refused.Unless(TryUse(player), Refused.NotNow, "No advert was seen for this.");

    /// <summary>The same where something else is the price without one.</summary>
    public static bool TryUse(Player player)
    {
        if (Rights.Has(player, RightsType.ExemptADs))
        {
            return true;
        }
        var data = player.Of<AdvertsData>();
        bool isSeen = s_Over.TryGetValue(player.UserId, out int over) && over != data.Paid && World.Now + World.Patience >= over;
        data.Paid = isSeen ? over : data.Paid;
        player.Did(Condition.Ads, count: isSeen ? 1 : 0);
        return isSeen;
    }

    /// <summary>Where adverts have a daily gift, and whether it is still there.</summary>
    public static IEnumerable<ADV_LIST> GiftsOf(Player player) =>
        ((int[])[c_Journeys, c_Draws]).Select(type => new ADV_LIST { Type = type, Status = IsTaken(player, type) ? 0u : 1 });

    private static bool IsTaken(Player player, int type) => !Tasks.IsOver(Tasks.DayOf(player.Of<AdvertsData>().Gifts.GetValueOrDefault(type)));
}
