namespace Vantry.Game;

/// <summary>
/// Keeps the look of the tree on Cloudrow up to date, for the player's own tree or that of the friend who is being visited.
/// </summary>
internal sealed class EntranceFriendTreeListener(Figure treeSpine) : Behaviour
{
    private const float c_GrowTime = 0.2f;

    private int m_Look;

    protected override void OnAttach()
    {
        Node.Scope.Subscribe<FriendTreeLevelUpdateEventArgs>(OnLevelUpdate);
        Node.Scope.Subscribe<FriendTreeChangedEventArgs>(_ => SetAnimation());
    }

    protected override void OnEnable() => SetAnimation();

    private void SetAnimation()
    {
        var friends = FriendManager.Instance;
        int look = FriendManager.LookOf(MapMgr.Instance.isFriendMap ? friends.FriendFestiveInfo?.Level ?? 1 : friends.friendTreeLevel);
        if (look != m_Look)
        {
            m_Look = look;
            FriendTreeBody.SetLook(treeSpine, look);
        }
    }

    private void OnLevelUpdate(FriendTreeLevelUpdateEventArgs e)
    {
        if (!e.needAnima || MapMgr.Instance.isFriendMap)
        {
            return;
        }

        GameEntry.CameraManager.SetCameraMove(Node.Position.ToVector2(), 0);
        Node.Scope.Tween(1, 0, c_GrowTime, Grow)
            .OnComplete(() =>
            {
                SetAnimation();
                Node.Scope.Tween(0, 1, c_GrowTime, Grow);
            });
    }

    private void Grow(float size) => Node.LocalScale = new Vector3(size, size, 1);
}
