namespace Vantry.Server;

// How neighbours make friends. They send requests as players do, and a request to somebody who has already sent one makes the two friends.
internal sealed partial class Friends
{
    private const string c_Applies = "Applies";
    private const string c_Slow = "Slow";
    private const string c_Silent = "Silent";
    private const int c_Month = 30 * World.Day;

    private static int NextCall(Player player)
    {
        var data = player.Get<FriendsData>();
        int next = data.Calls.Values.DefaultIfEmpty(0).Min();
        // A time more than a month ahead comes from a clock that was set back.
        return !data.IsKnown && Conditions.IsOpen(player, GameFunctionType.Friends) || next > World.Now + c_Month ? 1 : next;
    }

    private static void SendDueRequest(Player player)
    {
        var data = player.Get<FriendsData>();
        if (!data.IsKnown)
        {
            data.IsKnown = true;
            foreach (int id in Neighbours.Ids.Where(static id => Neighbours.RowOf(id).Friend == c_Applies))
            {
                data.Calls[id] = World.Now + Neighbours.RandomInRange(World.Rows<SocialNumbers>()[0].AppliesAfter, player.UserId, id);
            }

            return;
        }

        int caller = data.Calls.MinBy(static call => call.Value).Key;
        data.Calls.Remove(caller);
        try
        {
            Apply(player.People[caller], player.UserId);
        }
        catch (Refused)
        {
            // The two are friends already, or one of them has no room for more.
        }
    }

    // Lets a neighbour answer a request for friendship after some time.
    private static void ScheduleAcceptance(Player player, int id)
    {
        if (!Neighbours.Contains(id))
        {
            return;
        }

        string way = Neighbours.RowOf(id).Friend;
        if (way != c_Silent)
        {
            int from = way == c_Slow ? Neighbours.NextOnline(id, World.Now) : World.Now;
            player.Get<FriendsData>().Calls[id] =
                from + Neighbours.RandomInRange(World.Rows<SocialNumbers>()[0].AcceptsAfter, player.UserId, id, World.Now);
        }
    }
}
