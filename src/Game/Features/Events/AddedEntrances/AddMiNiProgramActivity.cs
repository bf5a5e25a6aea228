using GameExpand;

namespace Vantry.Game;

/// <summary>Rewards for adding the game to the favourites and to the home screen. The activity closes when both are taken.</summary>
public sealed class AddMiNiProgramActivity()
    : ActivityBase<AFKChestActivityInfo, S_ADD_GAME_ENTRANCE_INFO>(
        GameFunctionType.AddMiNiProgram,
        static () => new C_ADD_GAME_ENTRANCE_INFO()
    )
{
    private bool m_IsFavouriteTaken;
    private bool m_IsHomeTaken;

    public static string GetRedDotPath() => nameof(GameFunctionType.AddMiNiProgram);

    /// <summary>Called when the player has left the page. If both rewards are taken, or on their way, the activity closes now.</summary>
    public void OnLeft() => Refresh();

    /// <summary>Shows the red dot until both rewards are taken.</summary>
    public void RefreshRed(bool isFavouriteTaken, bool isHomeTaken)
    {
        m_IsFavouriteTaken = isFavouriteTaken;
        m_IsHomeTaken = isHomeTaken;
        RefreshRedDot();
    }

    protected override void RefreshRedDot() =>
        RedDot?.GetOrAddChild(GetRedDotPath()).ChangeValue(m_IsFavouriteTaken && m_IsHomeTaken ? 0 : 1);

    protected override AFKChestActivityInfo? ParseInfo(S_ADD_GAME_ENTRANCE_INFO reply)
    {
        m_IsFavouriteTaken = reply.CollectFreeRewardsStatus;
        m_IsHomeTaken = reply.HomeFreeRewardsStatus;
        return m_IsFavouriteTaken && m_IsHomeTaken ? null : new AFKChestActivityInfo(0, 0, 0);
    }
}

internal sealed class EntranceFeature : Feature
{
    public EntranceFeature() => AddActivity(static () => new AddMiNiProgramActivity());
}
