/*
 * Registers three sign-in buttons to retry and three lists of days to keep, covering the first
 * seven days, the month and the regular sign-in. The first two are read through activities from
 * ActivityMgr, the third through RegularSignInMgr.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>What players get for coming.</summary>
internal sealed class SignInPromises : Promises
{
    /// <summary>
    /// Looked up anew at each use, so the lambdas hold on to no activity object.
    /// </summary>
    private static NoviceSevenDaySignInActivity First => ActivityMgr.Instance.Get<NoviceSevenDaySignInActivity>();
    private static ThirtyDaysSignInActivity Month => ActivityMgr.Instance.Get<ThirtyDaysSignInActivity>();

    public SignInPromises()
    {
        ExpectRetryWorks(
            UIFormId.NoviceSevenDaySignInForm,
            "m_BtnBtnReceiveAward",
            static () => First.CanReceiveDaysReward(),
            isNextShown: true
        );
        ExpectRetryWorks(
            UIFormId.ActivityRegularContainerForm,
            "m_BtnSignIn",
            static () => Month.CanReceiveDaysReward(),
            new ActivityBaseViewParam(GameFunctionType.ThirtyDaysSignIn)
        );
        ExpectRetryWorks(UIFormId.RegularSignInForm, "m_ObjBtnSignIn", static () => RegularSignInMgr.Instance.SignInDayList.Count);
        // Needs ActivityInfo to be there, as a null would throw. Days are reduced to id and state.
        ExpectStateKept("the first days", static () => First.ActivityInfo!.Days.Select(static day => (day.Id, day.State)));
        ExpectStateKept("the days of the month", static () => Month.ActivityInfo!.Days.Select(static day => (day.Id, day.State)));
        ExpectStateKept("the lots", static () => RegularSignInMgr.Instance.SignInDayList);
    }
}
