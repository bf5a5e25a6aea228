using HomeBuild;

namespace Vantry.Game;

/// <summary>How the player arranges the home island, and what speeds things up there.</summary>
public sealed class OperateMgr : SingLeton<OperateMgr>
{
    private const int c_Fog = 1;

    /// <summary>The home is being rearranged.</summary>
    public bool EnabledEditMode => false;

    /// <summary>Several things may be selected together.</summary>
    public bool EnabledMultiSelect => false;

    /// <summary>The edges of its tiles show meanwhile.</summary>
    public bool EnabledBorder => false;

    /// <summary>Spends seconds of speed-up on an area that is being cleared.</summary>
    public static void UseSpeedUp_FogUnlock(int seconds, int fogAreaId, Action onFailure) =>
        GameEntry.WebSocket.SendAsync(ProtoDef.HOME_ACCELERATE_TIME, new C_HOME_ACCELERATE_TIME
        {
            Token = UserDataManager.Instance.GetToken(), ConsumeTime = seconds, ConsumeType = c_Fog, FogAreaId = fogAreaId
        }, ProtoCheckType.CallBackType, onFailure);
}
