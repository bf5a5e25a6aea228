namespace Vantry.Game;

/// <summary>The path of a new player.</summary>
public sealed class GrowthPathMgr : SingLeton<GrowthPathMgr>
{
    public void C_USER_GROW_UP_INFO(Action onReply) => onReply();
}
