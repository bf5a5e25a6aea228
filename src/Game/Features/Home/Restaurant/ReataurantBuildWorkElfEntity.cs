namespace Vantry.Game;

/// <summary>A guest of the restaurant, with the wanted dish in a bubble above.</summary>
public sealed class ReataurantBuildWorkElfEntity : BuildWorkElfEntity
{
    private const float c_AboveHead = 5.2f;
    private const float c_TouchRadius = 2.2f;

    private readonly EntityWidget<UIReataurantBuildWorkElfBubbleTipEntity> m_UIBubbleTip = new();

    /// <summary>Ignores taps while the guest walks or eats, and on a friend's map.</summary>
    public override void OnClick()
    {
        if (IsIdle && !MapMgr.Instance.isFriendMap)
        {
            base.OnClick();
        }
    }

    private Vector3 BubblePlace => Node.Position with { Z = BuildEntity.Node.Position.Z };

    public void ShowBubbleUI(int configId, bool isMeet, Action onBubbleClick) =>
        m_UIBubbleTip.Show(
            "EntityUI/UIReataurantBuildWorkElfBubbleTip",
            id => new UIReataurantBuildWorkElfBubbleTipEntityData(
                id,
                BubblePlace,
                new Vector2(0, c_AboveHead),
                BuildEntity.SortingGroup.Layer,
                BuildEntity.SortingGroup.Order + 1
            )
            {
                ConfigId = configId,
                IsMeet = isMeet,
                OnBubbleClick = onBubbleClick,
            }
        );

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

    // The bubble follows the guest, who moves while a building that was just repaired still grows.
    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        m_UIBubbleTip.Entity?.UpdatePos(BubblePlace);
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        Node.Attach(new CircleCollider { Radius = c_TouchRadius, Offset = new Vector2(0, c_TouchRadius + 0.8f) });
    }

    /// <summary>Plays an animation once.</summary>
    public void Play(string movement, Action onComplete)
    {
        if (Anim.skeletonAnimation?.Figure.SetAnimation(movement, loops: false) is { } track)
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
