namespace Vantry.Game;

/// <summary>A guest of the restaurant, with what it wants above it.</summary>
public sealed class ReataurantBuildWorkElfEntity : BuildWorkElfEntity
{
    private const float c_AboveHead = 5.2f, c_Reach = 2.2f;

    private readonly EntityWidget<UIReataurantBuildWorkElfBubbleTipEntity> m_UIBubbleTip = new();

    /// <summary>Whoever walks or eats isn't disturbed, and nobody serves a friend's guests.</summary>
    public override void OnClick()
    {
        if (IsIdle && !MapMgr.Instance.isFriendMap)
        {
            base.OnClick();
        }
    }

    private Vector3 BubblePlace => Node.Position with { Z = BuildEntity.Node.Position.Z };

    public void ShowBubbleUI(int configId, bool isMeet, Action onBubbleClick) => m_UIBubbleTip.Show("EntityUI/UIReataurantBuildWorkElfBubbleTip",
        id => new UIReataurantBuildWorkElfBubbleTipEntityData(id, BubblePlace, new Vector2(0, c_AboveHead),
            BuildEntity.SortingGroup.Layer, BuildEntity.SortingGroup.Order + 1) { ConfigId = configId, IsMeet = isMeet, OnBubbleClick = onBubbleClick });

    public void SetBubbleUIStatus(bool isMeet) => m_UIBubbleTip.Entity?.SetStatus(isMeet);

    public void HideBubbleUI(bool isShutdown) => m_UIBubbleTip.Hide(isShutdown);

    public override void HideEntityUI(bool isShutdown)
    {
        base.HideEntityUI(isShutdown);
        HideBubbleUI(isShutdown);
    }

    public override void UpdateUILayer(SortingGroup group)
    {
        base.UpdateUILayer(group);
        m_UIBubbleTip.Entity?.UpdateLayer(group);
    }

    // A house that has just been repaired still grows, and its guests with it.
    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        m_UIBubbleTip.Entity?.UpdatePos(BubblePlace);
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        Node.Attach(new CircleCollider { Radius = c_Reach, Offset = new Vector2(0, c_Reach + 0.8f) });
    }

    /// <summary>Does something once.</summary>
    public void Play(string movement, Action onComplete)
    {
        if (Anim.skeletonAnimation?.Figure.SetAnimation(movement, false) is { } track)
        {
            track.Complete += _ =>
            {
                ToIdle(true);
                onComplete();
            };
        }
        else
        {
            onComplete();
        }
    }
}
