using GameExpand;

namespace Vantry.Game;

/// <summary>A lot for every day on which the player comes.</summary>
public sealed class RegularSignInMgr : SingLeton<RegularSignInMgr>
{
    public bool m_FunctionIsUnlocked => false;

    /// <summary>The chance of everything that may be drawn, from 0 to 1.</summary>
    public Dictionary<int, float> ShowSignInRewardDicts { get; } = [];

    /// <summary>Asks whether showing something around still pays.</summary>
    public static void Notify_ACTIVITY_POINT_SHARE_INFO(Action<bool> onTaken, int id, Scope scope) => scope.Ask(
        new C_POINT_SHARE_INFO { Id = id }, (S_POINT_SHARE_INFO reply) => onTaken(reply.CheckPointShareIdReward));

    /// <param name="elfID">The elf that was shown around, or 0.</param>
    public static void Notify_ACTIVITY_POINT_SHARE_REWARD(int id, int elfID) =>
        Scope.Program.Claim<S_POINT_SHARE_REWARD>(new C_POINT_SHARE_REWARD { Id = id, ElfConfigId = elfID });
}
