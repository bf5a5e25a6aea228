using GameExpand;

namespace Vantry.Game;

/// <summary>The player's journeys.</summary>
public sealed class TravelMgr : SingLeton<TravelMgr>
{
    public int Level { get; set; }
    public int TravelCount { get; private set; }
    public int UnlockedPostcardCount => 0;
    public int MaxTravelTicket => 0;

    /// <summary>Asks the server for everything about the journeys.</summary>
    public static void Initialization() => GameEntry.WebSocket.SendAsync(new C_USER_TRAVEL_INFO { Token = UserDataManager.Instance.GetToken() });
}
