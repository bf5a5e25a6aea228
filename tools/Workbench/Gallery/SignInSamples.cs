using Activity;
using CommonMap;
using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.NoviceSevenDaySignInForm)]
    private static object? FirstDays()
    {
        // The form opens by itself only if a reward is waiting, so there is none.
        foreach (int days in (ReadOnlySpan<int>)[0, 3])
        {
            ActivityMgr
                .Instance.Get<NoviceSevenDaySignInActivity>()
                .OnInitializationProto(
                    new S_GET_USER_SIGN_WEEKLY_INFO
                    {
                        ActiveState = 1,
                        SignWeeklyList = { CreateSignInDays(GameFunctionType.NoviceSevenDaysSignIn, days) },
                    }
                );
        }

        return null;
    }

    [Sample(UIFormId.RegularSignInForm)]
    private static object? Lots()
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        var today = TimeUtility.GetClientCurrentDate();
        var lots = Server.World.Rows<DailyLotsRow>()[0];
        RegularSignInMgr.Instance.UnlockComplete(
            new S_ACTIVITY_ROUTINE_SIGN_INFO
            {
                RoutineSignInfo = new ROUTINE_SIGN_INFO { StartAt = now - 900000, EndAt = now + 1400000 },
                SignList = { Enumerable.Range(1, 9).Select(days => uint.Parse($"{today.AddDays(-days):yyyyMMdd}")) },
                RoutineSignCumulativeList =
                {
                    lots.Days.Select(
                        static (gift, i) =>
                            new ROUTINE_SIGN_CUMULATIVE_LIST
                            {
                                DayNum = gift.Lots,
                                RewardItemId = gift.Thing,
                                RewardItemQuantity = gift.Count,
                                Status = i switch
                                {
                                    0 => 2,
                                    1 => 1,
                                    _ => 0,
                                },
                            }
                    ),
                },
                RoutineSignData =
                {
                    lots.Lots.Select(static lot => new ROUTINE_SIGN_LIST
                    {
                        RewardId = lot.ID,
                        RewardItemId = lot.Thing,
                        RewardWeight = lot.Weight,
                        IsShow = lot.IsShown,
                    }),
                },
            }
        );
        return null;
    }

    [Sample(UIFormId.GetRegularSignInRewardForm)]
    private static object Lot() => new GetRegularSignInRewardFormParam(4, [new CommonRewardInfo(400002, 1)], null);

    [Sample(UIFormId.PopUpEventForm)]
    private static object? Board()
    {
        var board = Server.World.Rows<BoardRow>()[6];
        PopUpEventMgr.Instance.ON_S_ACTIVITY_POP_UP(
            new S_ACTIVITY_POP_UP
            {
                EndAt = (int)TimeUtility.GetClientEpochTimestamp() + 400000,
                PopUpBackdrop = board.Backdrop,
                PopUpTitle = board.Title,
                PopUpBannerList =
                {
                    board.Banners.Select(
                        static (banner, i) =>
                            new POP_UP_BANNER_LIST
                            {
                                PopUpBannerId = i,
                                PopUpBannerImage = banner.Picture,
                                PopUpBannerContent = $"{Texts.Get(banner.Name)};{Texts.Get(banner.Text)}",
                                PopUpBannerInterfaceId = $"{banner.Channel}",
                            }
                    ),
                },
            }
        );
        // The banners are only marked as open, because really opening the functions would open the board as well.
        var banners = PopUpEventMgr.Instance.PopItemGrideModelList;
        for (int i = 0; i < banners.Count; i++)
        {
            banners[i] = banners[i] with { isUnlock = true };
        }

        return null;
    }

    [Sample(UIFormId.AddMiNiProgramForm)]
    private static object AddEntrance() => new AddMiNiProgramParam(1);

    [OverMap("add-entrance")]
    private static void AddEntrances() =>
        GameEntry.UISubView.OpenUISubView(
            UISubViewId.AddMiNiProgramView,
            new ActivityUISubViewParam(
                GameFunctionType.AddMiNiProgram,
                0,
                null!,
                GameEntry.UI.GetUIGroup(UIGroupId.Default).Node,
                static _ => { }
            )
        );

    [OverMap("small-game-catalogue")]
    private static void SmallGames() => GameEntry.UI.GetUIGroup(UIGroupId.Default).Node.Add(new SmallGameCatalogView());

    private static IEnumerable<USER_SIGN_INFO> CreateSignInDays(GameFunctionType kind, int days) =>
        GameEntry
            .ConfigTable.Tables.DTDaysSignIn.DataList.Where(row => row.SignInID == (int)kind)
            .Select(row => new USER_SIGN_INFO
            {
                ConfigId = row.ID,
                UnlockStatus = row.DayNum <= days ? 1 : 0,
                ReceiveStatus = row.DayNum < days ? 1 : 0,
            });
}
