using GameExpand;

namespace Vantry.Game;

/// <summary>Rewards for ways into the game outside of it. It stands on the fair until both are taken.</summary>
public sealed class AddMiNiProgramActivity() : ActivityBase<AFKChestActivityInfo, S_ADD_GAME_ENTRANCE_INFO>(
    GameFunctionType.AddMiNiProgram, static () => new C_ADD_GAME_ENTRANCE_INFO())
{
    private bool m_IsFavouriteTaken, m_IsHomeTaken;

    public static string GetRedDotPath() => nameof(GameFunctionType.AddMiNiProgram);

    /// <summary>Nobody looks at it any more: without rewards it goes.</summary>
    public void OnLeft()
    {
        if (m_IsFavouriteTaken && m_IsHomeTaken)
        {
            Refresh();
        }
    }

    /// <summary>Lit until both are taken.</summary>
    public void RefreshRed(bool isFavouriteTaken, bool isHomeTaken)
    {
        (m_IsFavouriteTaken, m_IsHomeTaken) = (isFavouriteTaken, isHomeTaken);
        RefreshRedDot();
    }

    protected override void RefreshRedDot() => RedDot?.GetOrAddChild(GetRedDotPath()).ChangeValue(m_IsFavouriteTaken && m_IsHomeTaken ? 0 : 1);

    protected override AFKChestActivityInfo? Read(S_ADD_GAME_ENTRANCE_INFO reply)
    {
        (m_IsFavouriteTaken, m_IsHomeTaken) = (reply.CollectFreeRewardsStatus, reply.HomeFreeRewardsStatus);
        return m_IsFavouriteTaken && m_IsHomeTaken ? null : new AFKChestActivityInfo(0, 0, 0);
    }
}

internal sealed class EntranceFeature : Feature
{
    public EntranceFeature() => Runs(static () => new AddMiNiProgramActivity());
}
