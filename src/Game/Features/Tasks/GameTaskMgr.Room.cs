namespace Vantry.Game;

// A full island stops nobody: the player is led to what makes room.
public sealed partial class GameTaskMgr
{
    private const float c_Settled = 1.5f;
    private static readonly TimeSpan s_RoomPause = TimeSpan.FromMinutes(3);

    private DateTime m_RoomShown;

    private static bool IsAtLeisure => MapMgr.Instance is { IsInGardenMap: true, isFriendMap: false, IsLoading: false }
        && GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog) && !GuideManager.Instance.IsGuideRunning;

    // What comes in a bubble doesn't merge, and leads to nothing.
    private static bool HasNoRoom => MapMgr.Instance.IsInGardenMap && TileMgr.Instance.EmptyLivingTiles.Count == 0;

    private void OnIslandFull(IslandFullEventArgs e)
    {
        if (e.IsInTheWay)
        {
            ShowRoom();
        }
        else if (WallClock.UtcNow - m_RoomShown > s_RoomPause)
        {
            // What merges takes its room before it leaves some, and whoever is busy sees for himself.
            m_RoomShown = WallClock.UtcNow;
            Scope.Delay(c_Settled, () =>
            {
                if (Input.Touches.Count == 0 && !UIEntityGuideEntity.IsAnyoneSpeaking)
                {
                    ShowRoom();
                }
            });
        }
    }

    private void ShowRoom()
    {
        if (IsAtLeisure && TileMgr.Instance.EmptyLivingTiles.Count == 0 && TaskLead.ToRoom() is { } lead)
        {
            Show(lead, Texts.Get(lead.Term!));
        }
    }
}
