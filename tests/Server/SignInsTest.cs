using Activity;
using CommonMap;
using GameExpand;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Presents for days with a login: each is given once and not before its day, and unclaimed ones are sent by letter.</summary>
public sealed class SignInsTest : PlayerTest
{
    private const int c_FortnightRun = 21;
    private const string c_Rankings = "73805";

    public SignInsTest()
    {
        m_Player.Data.Level = 30;
        // Noon of a Monday on which the calendar's eight weeks start again, in the middle of a month.
        SkipTo(static day => (day - new DateTime(2024, 1, 1)).Days % 56 == 0 && day.Day is > 5 and < 15);
        Feature.RunDueEvents(m_Player);
    }

    [Fact]
    public void Seven_days_need_not_follow_each_other_and_pay_once()
    {
        Assert.Equal([1], Open(First.SignWeeklyList));
        Assert.Equal(
            [300101],
            Ask<S_GET_USER_SIGN_WEEKLY_REWARD>(new C_GET_USER_SIGN_WEEKLY_REWARD()).ConfigData.Select(static day => day.ConfigId)
        );
        AssertRefused(new C_GET_USER_SIGN_WEEKLY_REWARD());
        Pass(1);
        Pass(5);
        var reply = Ask<S_GET_USER_SIGN_WEEKLY_REWARD>(new C_GET_USER_SIGN_WEEKLY_REWARD());
        Assert.Equal([300102, 300103], reply.ConfigData.Select(static day => day.ConfigId));
        Assert.Single(reply.Resource.AddElf);
        for (int i = 0; i < 4; i++)
        {
            Pass(1);
            Assert.Equal(1, First.ActiveState);
        }

        Ask(new C_GET_USER_SIGN_WEEKLY_REWARD());
        Assert.Equal(0, First.ActiveState);
        Pass(1);
        AssertRefused(new C_GET_USER_SIGN_WEEKLY_REWARD());
    }

    [Fact]
    public void A_month_pays_for_days_and_for_many_of_them_and_sends_what_was_left()
    {
        AssertRefused(new C_GET_USER_SIGN_MONTH_TOTAL_REWARD());
        for (int i = 0; i < 4; i++)
        {
            Pass(1);
        }

        var month = Ask<S_GET_USER_SIGN_MONTH_INFO>(new C_GET_USER_SIGN_MONTH_INFO());
        Assert.Equal(
            (1, 5, 5, 1),
            (month.ActiveState, month.SignMonthTotal, Open(month.SignMonthList).Length, Open(month.SignMonthTotalList).Length)
        );
        Assert.Single(Ask<S_GET_USER_SIGN_MONTH_TOTAL_REWARD>(new C_GET_USER_SIGN_MONTH_TOTAL_REWARD()).ConfigData);
        AssertRefused(new C_GET_USER_SIGN_MONTH_TOTAL_REWARD());
        // Otherwise they would come in the same letter.
        Ask(new C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD());
        Pass(30);
        Assert.Equal(1, Ask<S_GET_USER_SIGN_MONTH_INFO>(new C_GET_USER_SIGN_MONTH_INFO()).SignMonthTotal);
        // The presents of five days have four different things.
        Assert.True(Has("Letters/16", 4));
    }

    [Fact]
    public void Fourteen_days_run_by_the_calendar()
    {
        var info = Ask<S_ACTIVITY_FOURTEEN_DAY_SIGN_INFO>(new C_ACTIVITY_FOURTEEN_DAY_SIGN_INFO());
        Assert.Equal((1, c_FortnightRun * World.Day), (info.FourteenDaySignData.Count, info.EndAt - info.StartAt));
        Assert.True(info.StartAt <= World.Now && info.FourteenBackdrop != "" && info.FourteenDeputyTitleContent != "");
        Assert.Single(Ask<S_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD>(new C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD()).ConfigData);
        Pass(1);
        // Otherwise they would come in the same letter.
        Ask(new C_GET_USER_SIGN_MONTH_REWARD());
        Pass(c_FortnightRun);
        AssertRefused(new C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD());
        Assert.True(Has("Letters/16", 1));
        // The client waits for the start of the next run.
        Assert.True(Ask<S_ACTIVITY_FOURTEEN_DAY_SIGN_INFO>(new C_ACTIVITY_FOURTEEN_DAY_SIGN_INFO()).StartAt > World.Now);
    }

    [Fact]
    public void The_last_of_fourteen_presents_is_there_for_whoever_misses_a_week()
    {
        Pass(c_FortnightRun - 13);
        for (int day = 2; day < 14; day++)
        {
            Ask(new C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD());
            Pass(1);
        }

        Assert.Single(Ask<S_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD>(new C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD()).ConfigData);
        Assert.Equal(14, Ask<S_ACTIVITY_FOURTEEN_DAY_SIGN_INFO>(new C_ACTIVITY_FOURTEEN_DAY_SIGN_INFO()).FourteenDaySignData.Count);
    }

    [Fact]
    public void There_is_a_lot_for_each_day_and_missed_ones_cost_diamonds()
    {
        int today = int.Parse($"{World.DateOf(World.Today):yyyyMMdd}");
        var lot = Draw(1);
        Assert.Equal(today, lot.SignDate);
        Assert.InRange(lot.LotteryId, 1, 14);
        foreach (int type in (ReadOnlySpan<int>)[0, 1, 2, 3])
        {
            AssertRefused(new C_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS { Type = type });
        }

        Pass(2);
        m_Player[CurrencyType.Diamond] = 9;
        AssertRefused(new C_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS { Type = 2 });
        Draw(1);
        AssertRefused(new C_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD { DayNum = 3 });
        m_Player[CurrencyType.Diamond] = 1000;
        Assert.Equal(int.Parse($"{World.DateOf(World.Today - 1):yyyyMMdd}"), Draw(2).SignDate);
        // The prize may also be diamonds.
        Assert.InRange(m_Player[CurrencyType.Diamond], 990, 995);
        Assert.Equal([1, 0, 0, 0, 0], Lots.RoutineSignCumulativeList.Select(static gift => gift.Status));
        Assert.Equal((3, 14), (Lots.SignList.Count, Lots.RoutineSignData.Count));
        var gift = Lots.RoutineSignCumulativeList.Single(static gift => gift.DayNum == 3);
        AssertBrings<S_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD>(
            new C_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD { DayNum = 3 },
            _ => [new Goods(gift.RewardItemId, gift.RewardItemQuantity)]
        );
        AssertRefused(new C_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD { DayNum = 3 });
        for (int i = 0; i < 4; i++)
        {
            Pass(1);
            Draw(1);
        }

        Pass(28);
        Assert.True(Has("Letters/17", 1));
        Assert.Empty(Lots.SignList);
    }

    [Fact]
    public void The_board_changes_with_the_week_and_a_way_into_the_game_pays_once()
    {
        m_Player.Data.Level = Levels.Of(GameFunctionType.ThemedActivity);
        var board = Ask<S_ACTIVITY_POP_UP>(new C_ACTIVITY_POP_UP());
        Assert.Equal(
            ("week1", World.Rows<BoardRow>().First(static row => row.Backdrop == "week1").Banners.Count, 7 * World.Day),
            (board.PopUpBackdrop, board.PopUpBannerList.Count, board.EndAt - board.StartAt)
        );
        Assert.All(board.PopUpBannerList, static banner => Assert.Equal(2, banner.PopUpBannerContent.Split(';').Length));
        // On the last day nobody can win the ranking any more.
        Pass(5);
        Assert.Contains(Banners(), static banner => banner.PopUpBannerInterfaceId == c_Rankings);
        Pass(1);
        Assert.Equal(
            board
                .PopUpBannerList.Where(static banner => banner.PopUpBannerInterfaceId != c_Rankings)
                .Select(static banner => banner.PopUpBannerImage),
            Banners().Select(static banner => banner.PopUpBannerImage)
        );
        Pass(1);
        Assert.Equal("week2", Ask<S_ACTIVITY_POP_UP>(new C_ACTIVITY_POP_UP()).PopUpBackdrop);

        Ask(new C_ADD_GAME_ENTRANCE_REWARD { Type = 2 });
        AssertRefused(new C_ADD_GAME_ENTRANCE_REWARD { Type = 2 });
        AssertRefused(new C_ADD_GAME_ENTRANCE_REWARD { Type = 3 });
        Assert.Equal(
            (false, true),
            Ask<S_ADD_GAME_ENTRANCE_INFO>(new C_ADD_GAME_ENTRANCE_INFO()) is var taken
                ? (taken.CollectFreeRewardsStatus, taken.HomeFreeRewardsStatus)
                : default
        );

        IEnumerable<POP_UP_BANNER_LIST> Banners() => Ask<S_ACTIVITY_POP_UP>(new C_ACTIVITY_POP_UP()).PopUpBannerList;
    }

    private S_GET_USER_SIGN_WEEKLY_INFO First => Ask<S_GET_USER_SIGN_WEEKLY_INFO>(new C_GET_USER_SIGN_WEEKLY_INFO());
    private S_ACTIVITY_ROUTINE_SIGN_INFO Lots => Ask<S_ACTIVITY_ROUTINE_SIGN_INFO>(new C_ACTIVITY_ROUTINE_SIGN_INFO());

    private static int[] Open(IEnumerable<USER_SIGN_INFO> days) =>
        [.. days.Select(static (day, i) => day is { UnlockStatus: 1, ReceiveStatus: 0 } ? i + 1 : 0).Where(static day => day > 0)];

    private S_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS Draw(int type) =>
        AssertBrings<S_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS>(
            new C_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS { Type = type },
            reply =>
                Lots.RoutineSignData.Where(lot => lot.RewardId == reply.LotteryId)
                    .Select(lot => new Goods(
                        lot.RewardItemId,
                        lot.RewardItemQuantity
                            - (
                                type == 2 && lot.RewardItemId == (int)CurrencyType.Diamond
                                    ? World.Tables.DTGlobalConstant.Data.ReSignInPrize
                                    : 0
                            )
                    ))
        );

    // Whether there is a letter with this title and number of things.
    private bool Has(string term, int things) =>
        Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO())
            .UserMailData.Count(letter => letter.Title == m_Player.Text(term) && letter.Reward.Count == things) == 1;

    private void Pass(int days)
    {
        World.ClockOffset += days * World.Day;
        Feature.RunDueEvents(m_Player);
    }

    private static void SkipTo(Func<DateTime, bool> isRight)
    {
        int day = World.Today + 1;
        while (!isRight(World.DateOf(day)))
        {
            day++;
        }

        World.ClockOffset += World.StartOf(day) + World.Day / 2 - World.Now;
    }
}
