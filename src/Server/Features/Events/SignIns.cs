/*
 * Defines three sign-in events that share the counting and claiming of SignIn<T> and differ in
 * their runs and in what the client is told. The first has a fixed run without an end, the second
 * derives its run from the current month, and the third relies on the base class for its run and
 * takes its texts from the row that the run names. Each constructor registers one query and the
 * commands for claiming. The monthly event also has a second list of presents, measured by the
 * same number of days but recorded separately.
 */
using Activity;
using GameExpand;

namespace Vantry.Server;

/// <summary>Presents for the first seven days with a login, however long that takes.</summary>
internal sealed class FirstSignIns : SignIn<FirstSignInsData>
{
    public FirstSignIns()
        : base(GameFunctionType.NoviceSevenDaysSignIn)
    {
        // Presents for later days count as unclaimed here, so the event is shown until the last
        // one is taken. After that the reply is empty although the run goes on.
        OnQuery<C_GET_USER_SIGN_WEEKLY_INFO, S_GET_USER_SIGN_WEEKLY_INFO>(
            (player, _) =>
                IsOn(player) && DaysOf(player).Any(static day => day.ReceiveStatus == 0)
                    ? new S_GET_USER_SIGN_WEEKLY_INFO { ActiveState = SignInState.Open, SignWeeklyList = { DaysOf(player) } }
                    : new S_GET_USER_SIGN_WEEKLY_INFO()
        );
        OnCommand<C_GET_USER_SIGN_WEEKLY_REWARD, S_GET_USER_SIGN_WEEKLY_REWARD>(
            (player, _) =>
            {
                // TakeDays gets this object for the goods it gives, and the reply then carries the
                // same object. If TakeDays refuses, no reply is built.
                var resource = new RESOURCE();
                return new S_GET_USER_SIGN_WEEKLY_REWARD { ConfigData = { TakeDays(player, resource) }, Resource = resource };
            }
        );
    }

    /// <summary>
    /// The value doesn't change, so it is made once, unlike the run of the month, which is worked
    /// out at each read.
    /// </summary>
    protected override Run Run { get; } = new(1, Run.Never, []);
}

/// <summary>Presents for the days of a calendar month, and more for a number of days in it.</summary>
internal sealed class MonthSignIns : SignIn<MonthSignInsData>
{
    public MonthSignIns()
        : base(GameFunctionType.ThirtyDaysSignIn)
    {
        OnQuery<C_GET_USER_SIGN_MONTH_INFO, S_GET_USER_SIGN_MONTH_INFO>(
            (player, _) =>
                IsOn(player)
                    ? new S_GET_USER_SIGN_MONTH_INFO
                    {
                        ActiveState = SignInState.Open,
                        SignMonthList = { DaysOf(player) },
                        SignMonthTotalList = { Describe(Totals, PeekData(player), PeekData(player).TakenTotals) },
                        SignMonthTotal = PeekData(player).Days,
                    }
                    : new S_GET_USER_SIGN_MONTH_INFO()
        );
        OnCommand<C_GET_USER_SIGN_MONTH_REWARD, S_GET_USER_SIGN_MONTH_REWARD>(
            (player, _) =>
            {
                var resource = new RESOURCE();
                return new S_GET_USER_SIGN_MONTH_REWARD { ConfigData = { TakeDays(player, resource) }, Resource = resource };
            }
        );
        // Claims the same way as the daily presents, but from Totals and TakenTotals. With Days at
        // 10, a total for 7 days can be claimed and one for 14 can't.
        OnCommand<C_GET_USER_SIGN_MONTH_TOTAL_REWARD, S_GET_USER_SIGN_MONTH_TOTAL_REWARD>(
            (player, _) =>
            {
                var resource = new RESOURCE();
                return new S_GET_USER_SIGN_MONTH_TOTAL_REWARD
                {
                    ConfigData = { Take(player, Totals, RequireData(player).TakenTotals, resource) },
                    Resource = resource,
                };
            }
        );
    }

    protected override Run Run
    {
        // Goes back from today to the first of the month. If today is day number 100 and the 15th,
        // first is 100 + 1 - 15 = 86, and in a month of 30 days the run ends at the start of day
        // 116, the first of the next month. Each read calculates this again, so the run moves on
        // with the calendar.
        get
        {
            int first = World.Today + 1 - World.DateOf(World.Today).Day;
            int days = DateTime.DaysInMonth(World.DateOf(first).Year, World.DateOf(first).Month);
            return new Run(World.StartOf(first), World.StartOf(first + days), []) { IsLocal = true };
        }
    }

    /// <summary>
    /// These ids come from another table than those of Presents. That is why they are recorded in
    /// TakenTotals: an id that occurs in both tables would otherwise count as taken for both.
    /// </summary>
    private static Present[] Totals =>
        [
            .. World
                .Tables.DTSignInDaysTotal.DataList.Where(static row => row.SignInID == (int)GameFunctionType.ThirtyDaysSignIn)
                .Select(static row => new Present(row.ID, row.DaysCount, row.TotalRewardItem)),
        ];

    /// <summary>
    /// The base version covers the daily presents only, so the totals are added here, and both go
    /// out in one call.
    /// </summary>
    protected override void Settle(Player player, MonthSignInsData data) =>
        SendPresents(player, [.. Waiting(Presents, data, data.Taken), .. Waiting(Totals, data, data.TakenTotals)]);
}

/// <summary>Presents for fourteen days with a login, by the calendar of events. Each run has the look of its theme.</summary>
internal sealed class FortnightSignIns : SignIn<FortnightSignInsData>
{
    public FortnightSignIns()
        : base(GameFunctionType.FourteenDaysSignIn)
    {
        OnQuery<C_ACTIVITY_FOURTEEN_DAY_SIGN_INFO, S_ACTIVITY_FOURTEEN_DAY_SIGN_INFO>(GetFortnight);
        OnCommand<C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD, S_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD>(
            (player, _) =>
            {
                var resource = new RESOURCE();
                return new S_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD { ConfigData = { TakeDays(player, resource) }, Resource = resource };
            }
        );
    }

    private S_ACTIVITY_FOURTEEN_DAY_SIGN_INFO GetFortnight(Player player, C_ACTIVITY_FOURTEEN_DAY_SIGN_INFO _)
    {
        // Without a run for this player there is no row to take the look from, so the reply stays
        // empty.
        if (RunFor(player) is not { } run)
        {
            return new S_ACTIVITY_FOURTEEN_DAY_SIGN_INFO();
        }

        // First throws if nothing matches, so each run of this event needs a FortnightLook whose
        // ID is the RowId of the run.
        var look = World.Rows<FortnightLook>().First(look => look.ID == run.RowId);
        return new S_ACTIVITY_FOURTEEN_DAY_SIGN_INFO
        {
            StartAt = run.Start,
            EndAt = run.End,
            FourteenSignId = look.ID,
            FourteenBackdrop = look.Backdrop,
            FourteenTitleContent = look.Title,
            FourteenDeputyTitleContent = player.Text(look.Text),
            // Later days are left out, because the client shows a red dot for each day that isn't claimed.
            FourteenDaySignData = { DaysOf(player).Where(static day => day.UnlockStatus == SignInState.Open) },
        };
    }
}
