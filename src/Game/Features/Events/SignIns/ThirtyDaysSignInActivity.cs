/*
 * Supplies the monthly sign-in with its server messages: ParseInfo builds the info with the table
 * readers of the base class, and the replies to both claims go back to that class to be marked as
 * taken.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>The sign-in of a calendar month, with additional rewards for the total number of days.</summary>
public sealed class ThirtyDaysSignInActivity()
    : SignInActivityBase<S_GET_USER_SIGN_MONTH_INFO>(GameFunctionType.ThirtyDaysSignIn, static () => new C_GET_USER_SIGN_MONTH_INFO())
{
    public void ReceiveDaysReward()
    {
        // The request names no day, so any ready day is enough to send it, and the reply tells
        // which rows were taken.
        if (CanReceiveDaysReward())
        {
            Scope.Claim(new C_GET_USER_SIGN_MONTH_REWARD(), (S_GET_USER_SIGN_MONTH_REWARD reply) => OnReceiveDaysReward(reply.ConfigData));
        }
    }

    public void ReceiveDaysTotalReward()
    {
        if (CanReceiveDaysTotalReward())
        {
            Scope.Claim(
                new C_GET_USER_SIGN_MONTH_TOTAL_REWARD(),
                (S_GET_USER_SIGN_MONTH_TOTAL_REWARD reply) => OnReceiveDaysTotalReward(reply.ConfigData)
            );
        }
    }

    protected override SignInActivityInfo? ParseInfo(S_GET_USER_SIGN_MONTH_INFO reply) =>
        reply.ActiveState == SignInState.Open
            ? new SignInActivityInfo(
                GetSignInDaysConfigInfo(reply.SignMonthList),
                GetSignInDaysTotalConfigInfo(reply.SignMonthTotalList),
                reply.SignMonthTotal
            )
            : null;
}
