using GameExpand;

namespace Vantry.Game;

/// <summary>Rewards for ways into the game outside of it. It has no booth on the fair, only a mark.</summary>
public sealed class AddMiNiProgramActivity() : ActivityBase<AFKChestActivityInfo, S_ADD_GAME_ENTRANCE_INFO>(
    GameFunctionType.AddMiNiProgram, static () => new C_ADD_GAME_ENTRANCE_INFO())
{
    public static string GetRedDotPath() => nameof(GameFunctionType.AddMiNiProgram);

    /// <summary>Lit until both are taken.</summary>
    public void RefreshRed(bool isFavouriteTaken, bool isHomeTaken) => GameEntry.RedDot.GetOrAddNode(GetRedDotPath(), RedDot).ChangeValue(isFavouriteTaken && isHomeTaken ? 0 : 1);

    protected override AFKChestActivityInfo? Read(S_ADD_GAME_ENTRANCE_INFO reply)
    {
        RefreshRed(reply.CollectFreeRewardsStatus, reply.HomeFreeRewardsStatus);
        return null;
    }
}

internal sealed class EntranceFeature : Feature
{
    public EntranceFeature() => Runs(static () => new AddMiNiProgramActivity());
}
