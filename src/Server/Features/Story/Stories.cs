/*
 * Keeps how far a player is in the plot and hands out the coins that pay for it. StoryData holds
 * the last unlocked session, from which NextOf works out the next, and two counters that belong to
 * the day in CoinDay. Deeds reach DropCoins, which may give coins, and Unlock spends them. Write
 * the counters only through DataForToday, and read them only after asking IsOfToday, or those of a
 * past day would count.
 */
using Activity;
using GameExpand;
using User;

namespace Vantry.Server;

/// <summary>The opening story and the main plot. The player unlocks the plot's sessions one after another, with coins found in merges and harvests.</summary>
internal sealed class Stories : Feature
{
    private const int c_SeenAnimations = 1;

    public Stories()
    {
        OnQuery<C_RECORD_EXTEND_INFO, S_RECORD_EXTEND_INFO>(
            static (player, request) =>
            {
                Refused.Unless(
                    request.Type == c_SeenAnimations && request.Key >= 0,
                    Refusal.Mismatch,
                    $"The server doesn't keep {request.Key} of type {request.Type}."
                );
                player.Get<StoryData>().Seen = request.Key;
                return new S_RECORD_EXTEND_INFO { Type = request.Type, Key = request.Key };
            }
        );
        // The count is read without DataForToday, so asking changes nothing, and a past day's
        // count is sent as 0.
        OnQuery<C_PLOT_INFO, S_PLOT_INFO>(
            static (player, _) =>
                new S_PLOT_INFO { PlotId = NextOf(player), DayCurrencyCount = IsOfToday(player) ? player.Get<StoryData>().GainedToday : 0 }
        );
        OnCommand<C_PLOT_UNLOCK, S_PLOT_UNLOCK>(static (player, _) => Unlock(player), GameFunctionType.MainPlot);
        OnDeed(DropCoins);
        OnDeed(
            static (player, deed) =>
            {
                if (deed is { Kind: Condition.Get, ConfigId: (int)CurrencyType.MainPlotCoin })
                {
                    // Counts plot coins from any source that reports a Get. CoinsToday counts only
                    // those dropped below, and only it is held to PlotCurrencyMax.
                    DataForToday(player).GainedToday += deed.Count;
                }
            }
        );
    }

    /// <summary>The session that can be unlocked next; 0 if there is none left.</summary>
    private static int NextOf(Player player)
    {
        var sessions = World.Tables.DTMainPlot;
        int last = player.Get<StoryData>().UnlockedId;
        // Before the first unlock this is the table's first row. Later it follows NextID, and
        // gives 0 if the last session's row is gone.
        return (last > 0 ? sessions.GetOrDefault(last)?.NextID : sessions.DataList.FirstOrDefault()?.ID) ?? 0;
    }

    private static S_PLOT_UNLOCK Unlock(Player player)
    {
        var session = World.Tables.DTMainPlot.GetOrDefault(NextOf(player));
        Refused.Unless(session != null, Refusal.NotNow, "The whole plot is unlocked.");
        var reply = new S_PLOT_UNLOCK { Resource = new RESOURCE() };
        player.Pay(CurrencyType.MainPlotCoin, session!.Cost, reply.Resource);
        player.Get<StoryData>().UnlockedId = session.ID;
        // This names the session to unlock next, as S_PLOT_INFO does, and not the one just paid
        // for.
        reply.PlotId = session.NextID;
        // A chapter is complete when the next session belongs to another one. After the very last
        // session there is no next row, null differs from any chapter, and the last chapter is
        // rewarded too.
        if (
            World.Tables.DTMainPlot.GetOrDefault(session.NextID)?.Chapter != session.Chapter
            && World.Tables.DTMainChapter.GetOrDefault(session.Chapter) is { Reward: > 0 } chapter
        )
        {
            player.Give(chapter.Reward, 1, reply.Resource);
        }

        return reply;
    }

    private static bool IsOfToday(Player player) => !player.IsDayOver(player.Get<StoryData>().CoinDay);

    private static StoryData DataForToday(Player player)
    {
        var data = player.Get<StoryData>();
        if (!IsOfToday(player))
        {
            data.CoinDay = player.Today;
            data.CoinsToday = 0;
            data.GainedToday = 0;
        }

        return data;
    }

    private static void DropCoins(Player player, Deed deed)
    {
        var constants = World.Tables.DTGlobalConstant.Data;
        var (chance, count) = deed.Kind switch
        {
            Condition.Match => (constants.MergePlotCurrencyProbability, constants.MergePlotCurrencyCount),
            Condition.HarvestFrom => (constants.CollectPlotCurrencyProbability, constants.CollectPlotCurrencyCount),
            _ => (0f, 0),
        };
        // The rest of the day's allowance caps the drop: with a count of 5, a maximum of 20 and 18
        // dropped today, 2 are left. Other kinds of deed come here with 0 and end below.
        count = Math.Min(count, constants.PlotCurrencyMax - (IsOfToday(player) ? player.Get<StoryData>().CoinsToday : 0));
        // NextSingle is at least 0 and below 1, so a chance of 0 never drops and a chance of 1
        // always does.
        if (
            count <= 0
            || !Conditions.IsOpen(player, GameFunctionType.MainPlot)
            || NextOf(player) == 0
            || Random.Shared.NextSingle() >= chance
        )
        {
            return;
        }

        var push = new S_ACTIVITY_PROP_DROP
        {
            Type = (int)ActivityDropType.MainPlot,
            Resource = new RESOURCE(),
            Coord = deed.Place,
            Count = count,
        };
        player.Give((int)CurrencyType.MainPlotCoin, count, push.Resource);
        player.Pushes.Add(push);
        // Whichever counter is written first on a new day clears both, so it doesn't matter
        // whether GainedToday has gone up before this.
        DataForToday(player).CoinsToday += count;
    }
}
