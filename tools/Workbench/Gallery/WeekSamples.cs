using Activity;
using Google.Protobuf;
using Google.Protobuf.Reflection;
using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [OverMap("market")]
    private static void MarketPage() =>
        OpenPage<S_ACTIVITY_WEEK_NORMAL_INFO, WeeklyRoutineActivity>(
            new C_ACTIVITY_WEEK_NORMAL_INFO(),
            static (activity, info) =>
            {
                info.GreatRewardList[0].IsBuy = true;
                UserDataManager.Instance.SetCurrencyOrProps((int)info.Currency, 86);
                activity.OnInitializationProto(info);
            }
        );

    [OverMap("sky")]
    private static void SkyPage() =>
        OpenPage<S_ACTIVITY_TIME_LIMIT_WEATHER_INFO, WeatherActivity>(
            new C_ACTIVITY_TIME_LIMIT_WEATHER_INFO(),
            static (activity, info) =>
            {
                IllustratedManager.Instance.m_HandbookCollectedConfigIds.AddRange(
                    info.FillList.Take(5).Select(static fill => fill.ConfigId)
                );
                info.FillList[0].IsFill = true;
                info.FillList[3].IsFill = true;
                activity.OnInitializationProto(info);
            }
        );

    [OverMap("bingo")]
    private static void BingoPage() =>
        OpenPage<S_ACTIVITY_BINGO_INFO, BingoActivity>(
            new C_ACTIVITY_BINGO_INFO(),
            static (activity, info) =>
            {
                info.BingoOrderIds.AddRange([2, 4, 5, 6, 7, 13]);
                activity.OnInitializationProto(info);
            }
        );

    [OverMap("drum")]
    private static void DrumPage() =>
        OpenPage<S_ACTIVITY_RECHARGE_LOTTERY_INFO, CumulativeRechargeActivity>(
            new C_ACTIVITY_RECHARGE_LOTTERY_INFO(),
            static (activity, info) =>
            {
                info.TodayRechargeTotal = 30;
                info.LotteryInfo[0].UsageCount = 1;
                info.LotteryInfo[0].RemainingAttempts = 1;
                activity.OnInitializationProto(info);
            }
        );

    [Sample(UIFormId.BingoPopForm)]
    private static object Order() => new BingoPopFormParams(200405, 2, isReady: true, static () => { });

    [Sample(UIFormId.WeatherShopForm)]
    private static object? WeatherShop() =>
        LoadActivity<WeatherActivity, S_ACTIVITY_TIME_LIMIT_WEATHER_INFO>(
            new C_ACTIVITY_TIME_LIMIT_WEATHER_INFO(),
            static (activity, info) => activity.OnInitializationProto(info)
        );

    [Sample(UIFormId.WeeklyRoutineShopForm)]
    private static object? MarketShop() =>
        LoadActivity<WeeklyRoutineActivity, S_ACTIVITY_WEEK_NORMAL_INFO>(
            new C_ACTIVITY_WEEK_NORMAL_INFO(),
            static (activity, info) => activity.OnInitializationProto(info)
        );

    private static object? LoadActivity<T, TReply>(IMessage request, Action<T, TReply> show)
        where T : ActivityBase
        where TReply : IMessage
    {
        var activity = ActivityMgr.Instance.Get<T>();
        show(activity, AskDuringEvent<TReply>(activity.ActivityType, request));
        // Otherwise the board of weekly events would open.
        FunctionUnlockMgr.Instance.LockFunction(activity.ActivityType);
        return null;
    }

    private static void OpenPage<TReply, T>(IMessage request, Action<T, TReply> show)
        where TReply : IMessage
        where T : ActivityBase
    {
        var activity = ActivityMgr.Instance.Get<T>();
        LoadActivity(request, show);
        GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, new ActivityBaseViewParam(activity.ActivityType));
    }

    // Returns the server's answer about an event as it would be an hour after the beginning.
    private static TReply AskDuringEvent<TReply>(GameFunctionType kind, IMessage request)
        where TReply : IMessage
    {
        int ahead = Math.Max(0, (Server.Calendar.RunOf(kind)?.Start ?? 0) + 3600 - Server.World.Now);
        return Server.World.WithClockOffset(
            ahead,
            () =>
            {
                var player = new Server.Player(1, Server.World.NewPlayerData()) { Data = { Level = 30 } };
                Server.Feature.RunDueEvents(player);
                var reply = (TReply)Server.Feature.Answer(player, MessageTypes.IdOf(request.GetType()), request.ToByteArray());
                ShiftTimes(reply, ahead);
                return reply;
            }
        );
    }

    private static void ShiftTimes(IMessage told, int ahead)
    {
        foreach (var field in told.Descriptor.Fields.InDeclarationOrder())
        {
            if (field is { FieldType: FieldType.Message, IsMap: false })
            {
                object value = field.Accessor.GetValue(told);
                foreach (
                    var inner in value is System.Collections.IList list ? list.OfType<IMessage>()
                    : value is IMessage one ? [one]
                    : []
                )
                {
                    ShiftTimes(inner, ahead);
                }
            }
            else if (field.Name is "startTime" or "endTime" or "startAt" or "endAt" or "closeAt")
            {
                field.Accessor.SetValue(told, (int)field.Accessor.GetValue(told) - ahead);
            }
        }
    }
}
