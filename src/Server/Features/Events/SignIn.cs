/*
 * Counts the days on which a player logs in and hands out the presents those days unlock. The
 * schedule set up in the constructor raises Days at most once a day and stamps Last. Presents are
 * compared with Days, and the ids of claimed ones go into a taken list. Claiming and the letter at
 * the end both select through Waiting, so they agree on what is still owed. Derived classes bring
 * the run and the client messages, and can pass another list of presents with its own taken list.
 */
using Google.Protobuf.Collections;

namespace Vantry.Server;

/// <summary>What is remembered of a player who gets a present for each day with a login.</summary>
internal interface ISignedIn
{
    int Days { get; set; }
    int Last { get; set; }
    /// <summary>
    /// Holds ids of presents, not day numbers.
    /// </summary>
    RepeatedField<int> Taken { get; }
}

public partial class FirstSignInsData : ISignedIn;

public partial class MonthSignInsData : ISignedIn;

public partial class FortnightSignInsData : ISignedIn;

/// <summary>A present for each day with a login, whether the days are consecutive or not. Presents wait until they are claimed.</summary>
internal abstract class SignIn<T> : Event<T>
    where T : class, IMessage<T>, ISignedIn, new()
{
    private readonly int m_Kind;

    protected SignIn(GameFunctionType kind)
        : base(kind)
    {
        m_Kind = (int)kind;
        Schedule(
            player =>
            {
                if (!Conditions.IsOpen(player, kind))
                {
                    return 0;
                }

                int last = PeekData(player).Last;
                // Last is the day that was counted last, so a second login on that day adds
                // nothing, and the next look is due when the day changes.
                if (!player.IsDayOver(last))
                {
                    return player.NextDailyTime(last);
                }

                return IsOn(player) ? 1 : 0;
            },
            player =>
            {
                // A gap doesn't reset anything: with Days at 3, a login after a week away gives 4.
                var data = RequireData(player);
                data.Days++;
                data.Last = player.Today;
            }
        );
    }

    /// <param name="Day">After how many days it is given.</param>
    protected readonly record struct Present(int Id, int Day, List<int> Groups);

    protected Present[] Presents =>
        [
            .. World
                .Tables.DTDaysSignIn.DataList.Where(row => row.SignInID == m_Kind)
                .Select(static row => new Present(row.ID, row.DayNum, row.RewardItem)),
        ];

    protected IEnumerable<USER_SIGN_INFO> DaysOf(Player player) => Describe(Presents, PeekData(player), PeekData(player).Taken);

    /// <summary>
    /// With Days at 3, the presents for days 1 to 3 are unlocked and the one for day 4 isn't. A
    /// claimed present stays unlocked and is marked as received too.
    /// </summary>
    protected static IEnumerable<USER_SIGN_INFO> Describe(Present[] presents, T data, RepeatedField<int> taken) =>
        presents.Select(present => new USER_SIGN_INFO
        {
            ConfigId = present.Id,
            UnlockStatus = present.Day <= data.Days ? 1 : 0,
            ReceiveStatus = taken.Contains(present.Id) ? 1 : 0,
        });

    /// <summary>Gives all presents that wait, or refuses if there are none.</summary>
    protected USER_SIGN_REWARD_CONFIG_DATA[] TakeDays(Player player, RESOURCE resource) =>
        Take(player, Presents, RequireData(player).Taken, resource);

    protected USER_SIGN_REWARD_CONFIG_DATA[] Take(Player player, Present[] presents, RepeatedField<int> taken, RESOURCE resource)
    {
        // Waiting returns a finished array. A lazy filter would run again for the reply, after the
        // ids were added to taken, and find nothing.
        var waiting = Waiting(presents, RequireData(player), taken);
        Refused.Unless(waiting.Length > 0, Refusal.NotNow, "There is no present to claim.");
        foreach (var present in waiting)
        {
            taken.Add(present.Id);
            present.Groups.ForEach(group => player.Give(group, 1, resource));
        }

        return [.. waiting.Select(static present => new USER_SIGN_REWARD_CONFIG_DATA { ConfigId = present.Id })];
    }

    protected static Present[] Waiting(Present[] presents, T data, RepeatedField<int> taken) =>
        [.. presents.Where(present => present.Day <= data.Days && !taken.Contains(present.Id))];

    /// <summary>Sends the presents that weren't claimed by letter.</summary>
    protected override void Settle(Player player, T data) => SendPresents(player, Waiting(Presents, data, data.Taken));

    protected static void SendPresents(Player player, Present[] left) =>
        Mail.SendUnclaimed(player, LetterId.SignInOver, Mail.GoodsOf([.. left.SelectMany(static present => present.Groups)]));
}
