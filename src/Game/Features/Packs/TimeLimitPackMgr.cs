using Activity;

namespace Vantry.Game;

/// <param name="index">The pack that is shown first.</param>
public sealed record TimeLimitPackFormParam(int activityId, int index = 0);

/// <summary>Packs for a few days.</summary>
public sealed class TimeLimitPackMgr : SingLeton<TimeLimitPackMgr>
{
    public List<TIME_LIMIT_PACK_INFO> TimeLimitPackInfos { get; } = [];

    /// <summary>It has begun, hasn't ended, and something of it can still be bought.</summary>
    public bool PackIsOpen(int activityId) => false;

    /// <summary>Asks the server which there are.</summary>
    public void RequestSync()
    {
    }
}
