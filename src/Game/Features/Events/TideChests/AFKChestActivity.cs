using Activity;
using CommonMap;

namespace Vantry.Game;

internal sealed class ChestFeature : Feature
{
    public ChestFeature() => AddActivity(static () => new AFKChestActivity());
}

/// <summary>Fired when a new chest has arrived.</summary>
public sealed class AFKChestReRefreshEventArgs : PlainEvent<AFKChestReRefreshEventArgs>;

/// <param name="Count">The chests that can be opened.</param>
/// <param name="StartAt">When the wait for the next chest began; 0 if there is none.</param>
/// <param name="TodayCount">The chests opened today.</param>
public sealed record AFKChestActivityInfo(int Count, int StartAt, int TodayCount) : ActivityInfoBase(0, 0);

/// <summary>Chests that arrive with time, even while the player is offline.</summary>
public sealed class AFKChestActivity()
    : ActivityBase<AFKChestActivityInfo, S_ACTIVITY_AFK_CHEST_INFO>(GameFunctionType.AFKChest, static () => new C_ACTIVITY_AFK_CHEST_INFO())
{
    /// <param name="onOpened">Called with the contents, which the player has received by then.</param>
    public void C_ACTIVITY_AFK_CHEST_GET_REWARD(bool isForAdvert, Action<RESOURCE> onOpened) =>
        Scope.Claim(
            new C_ACTIVITY_AFK_CHEST_GET_REWARD { Type = isForAdvert ? TideChestOpening.ForAdvert : TideChestOpening.Free },
            (S_ACTIVITY_AFK_CHEST_GET_REWARD reply) =>
            {
                ActivityInfo = new AFKChestActivityInfo(reply.Count, reply.StartAt, reply.TodayCount);
                OnChanged();
                onOpened(reply.Resource);
            },
            () => Refresh(),
            isShown: false,
            check: isForAdvert ? AdMgr.RetryCheck : ProtoCheckType.None
        );

    protected override AFKChestActivityInfo ParseInfo(S_ACTIVITY_AFK_CHEST_INFO reply) => new(reply.Count, reply.StartAt, reply.TodayCount);

    protected internal override void Update(int now)
    {
        var info = ActivityInfo!;
        var (count, startAt) = ChestRules.CountAt(GameEntry.ConfigTable.Tables, info.Count, info.StartAt, now);
        if (count != info.Count)
        {
            ActivityInfo = info with { Count = count, StartAt = startAt };
            OnChanged(AFKChestReRefreshEventArgs.Create());
        }
    }

    protected override void RefreshRedDot() => RedDot!.GetOrAddChild("AFKChest").ChangeValue(ActivityInfo!.Count > 0 ? 1 : 0);
}
