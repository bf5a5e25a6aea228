using Activity;
using CommonMap;

namespace Vantry.Game;

/// <param name="model">The state of each day, in the order of the rows.</param>
/// <param name="fourteenBackdrop">The name of the background picture. The next two parameters are the texts below it.</param>
public sealed record FourteenDaysSignInActivity_Info(
    int StartTime,
    int EndTime,
    List<USER_SIGN_INFO> model,
    List<DRDaysSignIn> drDaysSignIns,
    string fourteenBackdrop,
    string fourteenTitleContent,
    string fourteenDeputyTitleContent
) : ActivityInfoBase(StartTime, EndTime);

/// <summary>The fourteen-day sign-in, which belongs to an event.</summary>
public sealed class FourteenDaysSignInActivity()
    : ActivityBase<FourteenDaysSignInActivity_Info, S_ACTIVITY_FOURTEEN_DAY_SIGN_INFO>(
        GameFunctionType.FourteenDaysSignIn,
        static () => new C_ACTIVITY_FOURTEEN_DAY_SIGN_INFO()
    )
{
    public override GameFunctionType EntranceId => GameFunctionType.RegularActivity;

    protected override FourteenDaysSignInActivity_Info? ParseInfo(S_ACTIVITY_FOURTEEN_DAY_SIGN_INFO reply) =>
        reply.EndAt == 0
            ? null
            : new(
                reply.StartAt,
                reply.EndAt,
                [.. reply.FourteenDaySignData],
                [
                    .. GameEntry.ConfigTable.Tables.DTDaysSignIn.DataList.Where(static row =>
                        row.SignInID == (int)GameFunctionType.FourteenDaysSignIn
                    ),
                ],
                reply.FourteenBackdrop,
                reply.FourteenTitleContent,
                reply.FourteenDeputyTitleContent
            );

    protected override void RefreshRedDot()
    {
        // The red dot shows until the reward of the last day is taken.
        RedDot!
            .GetOrAddChild(nameof(GameFunctionType.FourteenDaysSignIn))
            .ChangeValue(ActivityInfo!.model.Exists(static day => day.ReceiveStatus == 0) ? 1 : 0);
    }

    internal void OnReceived(IEnumerable<USER_SIGN_REWARD_CONFIG_DATA> taken)
    {
        foreach (var each in taken)
        {
            if (ActivityInfo?.model.Find(day => day.ConfigId == each.ConfigId) is { } known)
            {
                known.ReceiveStatus = 1;
            }
            else
            {
                ActivityInfo?.model.Add(
                    new USER_SIGN_INFO
                    {
                        ConfigId = each.ConfigId,
                        ReceiveStatus = 1,
                        UnlockStatus = 1,
                    }
                );
            }
        }

        OnChanged();
    }
}
