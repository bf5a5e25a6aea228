/*
 * Counts the adverts a player watches in a day and gives one reward when there are enough, going
 * through the reward table in a circle. DataForToday works out what the stored data means today
 * without changing it, which is all the query needs. Both commands start with BeginDay, which
 * writes that result into the player's data before they change it.
 */
using Activity;

namespace Vantry.Server;

/// <summary>Rewards for watching a few adverts a day.</summary>
internal sealed class WatchAndWin : Feature
{
    public WatchAndWin()
    {
        OnQuery<C_ACTIVITY_AD_INFO, S_ACTIVITY_AD_INFO>(static (player, _) => Describe(DataForToday(player)));
        OnCommand<C_ACTIVITY_WATCH_AD, S_ACTIVITY_WATCH_AD>(CountAdvert, GameFunctionType.AdsActivity);
        OnCommand<C_ACTIVITY_AD_REWARD, S_ACTIVITY_AD_REWARD>(ClaimAdvertReward, GameFunctionType.AdsActivity);
    }

    private static S_ACTIVITY_WATCH_AD CountAdvert(Player player, C_ACTIVITY_WATCH_AD _)
    {
        var data = BeginDay(player);
        // Checked before ConsumeView, so a refused request doesn't use up a view.
        Refused.Unless(data.Seen < Needed, Refusal.Tomorrow, $"{data.Seen} of {Needed} adverts were watched today.");
        Adverts.ConsumeView(player);
        data.Seen++;
        // The reply itself is empty, so the new count reaches the client by this push.
        player.Pushes.Add(Describe(data));
        return new S_ACTIVITY_WATCH_AD();
    }

    private static S_ACTIVITY_AD_REWARD ClaimAdvertReward(Player player, C_ACTIVITY_AD_REWARD _)
    {
        var data = BeginDay(player);
        Refused.Unless(
            data.Seen >= Needed && !data.IsTaken,
            Refusal.NotNow,
            $"{data.Seen} of {Needed} adverts were watched, or the reward was claimed."
        );
        // Stays set until the next day, so the reward can't be claimed twice, and it tells
        // DataForToday to move on to the next row.
        data.IsTaken = true;
        var reply = new S_ACTIVITY_AD_REWARD
        {
            Id = data.Day,
            Status = 1,
            Resource = new RESOURCE(),
        };
        // Day is a key of this table, so the rows need the keys 1 to the number of rows without
        // gaps.
        player.Give(World.Tables.DTAdsActivity[data.Day].Reward, 1, reply.Resource);
        return reply;
    }

    private static int Needed => World.Tables.DTGlobalConstant.Data.AdsActivityCount;

    private static S_ACTIVITY_AD_INFO Describe(WatchAndWinData data) =>
        new()
        {
            Id = data.Day,
            Count = data.Seen,
            Status = data.IsTaken ? 1 : 0,
        };

    /// <summary>
    /// DataForToday may return a new object that the player's data knows nothing of, so its fields
    /// are copied into the stored one. On the same day both are one object, and the copying changes
    /// nothing.
    /// </summary>
    private static WatchAndWinData BeginDay(Player player)
    {
        var data = player.Get<WatchAndWinData>();
        var now = DataForToday(player);
        data.Day = now.Day;
        data.Date = now.Date;
        data.Seen = now.Seen;
        data.IsTaken = now.IsTaken;
        return data;
    }

    // On a new day no adverts are watched yet, and the next reward is offered. One that was earned and not claimed stays.
    private static WatchAndWinData DataForToday(Player player)
    {
        var data = player.Get<WatchAndWinData>();
        int days = World.Tables.DTAdsActivity.DataList.Count;
        // With 7 rows, a claimed day 3 leads to 4, and a claimed day 7 to 7 % 7 + 1 = 1. Day 0
        // means that the player never began. If 3 adverts are needed, an unclaimed day keeps a
        // Seen of 3, so its reward can be claimed today, but a Seen of 2 falls back to 0.
        return !player.IsDayOver(data.Date) && data.Day > 0
            ? data
            : new WatchAndWinData
            {
                Day =
                    data.Day == 0 ? 1
                    : data.IsTaken ? data.Day % days + 1
                    : data.Day,
                Date = player.Today,
                Seen = !data.IsTaken && data.Seen >= Needed ? data.Seen : 0,
            };
    }
}
