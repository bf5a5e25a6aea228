using GameExpand;

namespace Vantry.Game;

/// <summary>
/// The sign-in of the first seven days. When it begins, and at each login, its form opens by itself if a reward can be taken.
/// </summary>
public sealed class NoviceSevenDaySignInActivity()
    : SignInActivityBase<S_GET_USER_SIGN_WEEKLY_INFO>(
        GameFunctionType.NoviceSevenDaysSignIn,
        static () => new C_GET_USER_SIGN_WEEKLY_INFO()
    )
{
    public void ReceiveDaysReward()
    {
        if (CanReceiveDaysReward())
        {
            Scope.Claim(
                new C_GET_USER_SIGN_WEEKLY_REWARD(),
                (S_GET_USER_SIGN_WEEKLY_REWARD reply) => OnReceiveDaysReward(reply.ConfigData)
            );
        }
    }

    protected override SignInActivityInfo? ParseInfo(S_GET_USER_SIGN_WEEKLY_INFO reply) =>
        reply.ActiveState == SignInState.Open ? new SignInActivityInfo(GetSignInDaysConfigInfo(reply.SignWeeklyList), [], 0) : null;

    protected override void OnBegun()
    {
        if (CanReceiveDaysReward() && GameEntry.ConfigTable.Tables.DTEntranceList.GetByID(EntranceId) is { } entrance)
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(entrance.UIFormId) { IsStillNeeded = () => CanReceiveDaysReward() });
        }
    }
}
