/*
 * Opens the pages of the timed events over the map. Each method pairs a request with the type of
 * its reply and the activity that owns the page, and leaves the rest to OpenPage. The callback
 * then hands the reply to the activity through OnInitializationProto. Where a reply needs other
 * values to make a useful page, the callback changes it before that call, since the activity is
 * set up from it.
 */
using Activity;
using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [OverMap("small-games")]
    private static void SmallGamesPage() =>
        OpenPage<S_ACTIVITY_THEMED_EVENT_GAME_INFO, ThemedEventGameActivity>(
            new C_ACTIVITY_THEMED_EVENT_GAME_INFO(),
            static (activity, info) =>
            {
                // Unlocks the first two games of the group named in the reply, so that the page
                // can show open and locked games side by side. The ids are added to those already
                // in the reply.
                info.UnlockGameIds.AddRange(
                    GameEntry.ConfigTable.Tables.DTThemedEventGame[info.ThemedEventGameGroupGameId].EasyGameList.Take(2)
                );
                activity.OnInitializationProto(info);
            }
        );

    [OverMap("challenge")]
    private static void ChallengePage() =>
        OpenPage<S_ACTIVITY_SEVEN_DAY_TASK_INFO, SevenDaysTaskActivity>(
            new C_ACTIVITY_SEVEN_DAY_TASK_INFO(),
            static (activity, info) => activity.OnInitializationProto(info)
        );

    /// <summary>
    /// The message speaks of qualifying and the activity of limited tasks, but the two belong
    /// together.
    /// </summary>
    [OverMap("few-days")]
    private static void FewDaysPage() =>
        OpenPage<S_ACTIVITY_LIMITED_TIME_QUALIFY_INFO, LimitTaskActivity>(
            new C_ACTIVITY_LIMITED_TIME_QUALIFY_INFO(),
            static (activity, info) => activity.OnInitializationProto(info)
        );

    [OverMap("adverts")]
    private static void AdvertsPage() =>
        OpenPage<S_ACTIVITY_AD_INFO, AdsActivity>(
            new C_ACTIVITY_AD_INFO(),
            static (activity, info) =>
            {
                info.Id = 3;
                // The count is taken from the config constant instead of a fixed number, so it
                // follows the table when that changes.
                info.Count = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.AdsActivityCount;
                activity.OnInitializationProto(info);
            }
        );

    [OverMap("power")]
    private static void PowerPage() =>
        OpenPage<S_ACTIVITY_POWER_GET_EVENT_INFO, PowerGetActivity>(
            new C_ACTIVITY_POWER_GET_EVENT_INFO(),
            static (activity, info) => activity.OnInitializationProto(info)
        );

    [OverMap("fourteen-days")]
    private static void FourteenDaysPage() =>
        OpenPage<S_ACTIVITY_FOURTEEN_DAY_SIGN_INFO, FourteenDaysSignInActivity>(
            new C_ACTIVITY_FOURTEEN_DAY_SIGN_INFO(),
            static (activity, info) => activity.OnInitializationProto(info)
        );

    [OverMap("month")]
    private static void MonthPage() =>
        OpenPage<S_GET_USER_SIGN_MONTH_INFO, ThirtyDaysSignInActivity>(
            new C_GET_USER_SIGN_MONTH_INFO(),
            static (activity, info) => activity.OnInitializationProto(info)
        );

    [OverMap("chest")]
    private static void ChestPage() =>
        OpenPage<S_ACTIVITY_AFK_CHEST_INFO, AFKChestActivity>(
            new C_ACTIVITY_AFK_CHEST_INFO(),
            static (activity, info) => activity.OnInitializationProto(info)
        );

    /// <summary>
    /// The pillow message belongs to the claw machine; the names give no hint of the pairing.
    /// </summary>
    [OverMap("claw")]
    private static void ClawPage() =>
        OpenPage<S_ACTIVITY_ENTITY_PILLOW_INFO, ClawMachineActivity>(
            new C_ACTIVITY_ENTITY_PILLOW_INFO(),
            static (activity, info) => activity.OnInitializationProto(info)
        );

    /// <summary>
    /// The watermelon message is the one that MatchSuperElevenActivity takes, so the two types have
    /// to be changed together.
    /// </summary>
    [OverMap("ball")]
    private static void BallPage() =>
        OpenPage<S_ACTIVITY_MERGE_WATERMELON_INFO, MatchSuperElevenActivity>(
            new C_ACTIVITY_MERGE_WATERMELON_INFO(),
            static (activity, info) => activity.OnInitializationProto(info)
        );
}
