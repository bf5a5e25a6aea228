namespace Vantry.Game;

// Shows the player how to make room when the island is full.
public sealed partial class GameTaskMgr
{
    private const float c_Settled = 1.5f;
    private static readonly TimeSpan s_RoomPause = TimeSpan.FromMinutes(3);

    private DateTime m_RoomShown;

    private static bool IsAtLeisure => MapMgr.Instance is { IsInGardenMap: true, isFriendMap: false, IsLoading: false }
        && GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog) && !GuideManager.Instance.IsGuideRunning;

    // Items in bubbles don't count, because they can't merge.
    private static bool HasNoRoom => MapMgr.Instance.IsInGardenMap && TileMgr.Instance.EmptyLivingTiles.Count == 0;

    private void OnIslandFull(IslandFullEventArgs e)
    {
        if (e.IsInTheWay)
        {
            ShowRoom(true);
        }
        else if (WallClock.UtcNow - m_RoomShown > s_RoomPause)
        {
            // A merge needs its room for a moment before it frees some, and a player who is dragging something isn't interrupted.
            m_RoomShown = WallClock.UtcNow;
            Scope.Delay(c_Settled, () =>
            {
                if (Input.Touches.Count == 0 && !UIEntityGuideEntity.IsAnyoneSpeaking)
                {
                    ShowRoom(false);
                }
            });
        }
    }

    private void ShowRoom(bool isAsked)
    {
        if (IsAtLeisure && TileMgr.Instance.EmptyLivingTiles.Count == 0 && TaskLead.ToRoom() is { } lead)
        {
            Show(lead, Texts.Get(lead.Term!), isAsked);
        }
    }
}
