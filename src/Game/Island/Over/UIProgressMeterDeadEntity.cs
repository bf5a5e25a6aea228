namespace Vantry.Game;

public sealed class UIProgressMeterDeadEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation)
{
    public Action<UIProgressMeterDeadEntity>? OnShow { get; set; }
    public Action<UIProgressMeterDeadEntity>? OnHide { get; set; }
}

/// <summary>Shows how much dew dead land has received. Changes are animated, and the meter disappears soon afterwards.</summary>
public sealed class UIProgressMeterDeadEntity : EntityUI
{
    private const float c_GrowSeconds = 0.4f;
    private const float c_FillSeconds = 1;

    private UINode m_AnimTarget = null!;
    private Bar m_ImgBar = null!;
    private Text m_TxtProgress = null!;
    private UIProgressMeterDeadEntityData m_Data = null!;
    private Owned? m_Tweener;

    // The seconds until the meter disappears.
    private float m_Timer;

    /// <summary>Whether a change is being animated.</summary>
    public bool IsInAnim { get; private set; }

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(
            Ui.Stack(
                    Ui.Bar(Theme.Calm, 140, 30).Named("Bar").AtAnchor(0.5f, 0.5f),
                    Ui.Text("", Role.Label, 0.5f).Named("TxtProgress").AtAnchor(0.5f, 0.5f),
                    Ui.Picture(CurrencyType.HealPower.Picture, 46).AtAnchor(0.5f, 0.5f, -74)
                )
                .Named("AnimTarget")
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_AnimTarget = Find<UINode>("AnimTarget");
        m_ImgBar = Find<Bar>("AnimTarget/Bar");
        m_TxtProgress = Find<Text>("AnimTarget/TxtProgress");
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        m_Data = (UIProgressMeterDeadEntityData)userData!;
        m_AnimTarget.LocalScale = Vector3.Zero;
        Grow();
        m_Data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        IsInAnim = false;
        m_Timer = 0;
        Motions.EndAll(m_AnimTarget);
        m_Data.OnHide?.Invoke(this);
        base.OnHide(isShutdown, userData);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        UpdateUISize();
        if (m_Timer <= 0)
        {
            return;
        }

        m_Timer -= elapseSeconds;
        if (m_Timer <= 0)
        {
            m_AnimTarget
                .ScaleTo(0, c_GrowSeconds)
                .SetEase(Eases.InBack)
                .OnComplete(() =>
                {
                    if (!IsInAnim)
                    {
                        HideSelf();
                    }
                });
        }
    }

    protected override void UpdateUISize() => Rescale(1);

    /// <param name="currHP">The dew that the land has received.</param>
    /// <param name="maxHP">The dew that it needs in all.</param>
    /// <param name="targetHP">The value to which the meter rises; null for no animation.</param>
    /// <param name="onRefreshComplete">Called when the player has seen the change.</param>
    public void UpdateInfo(int currHP, int maxHP, int? targetHP = null, Action? onRefreshComplete = null)
    {
        m_Tweener?.End();
        IsInAnim = targetHP != null;
        if (m_Timer <= 0)
        {
            // The meter may have been disappearing.
            Grow();
        }

        Set(currHP);
        if (targetHP is not { } target)
        {
            m_Timer = 3;
            return;
        }

        m_Timer = target >= maxHP ? 1.2f : 2;
        m_Tweener = WhileShown
            .Tween(currHP, target, c_FillSeconds, Set)
            .OnComplete(() =>
            {
                onRefreshComplete?.Invoke();
                IsInAnim = false;
            });

        void Set(float value)
        {
            m_ImgBar.FillAmount = value / Math.Max(1, maxHP);
            m_TxtProgress.Value = $"{(int)value}/{maxHP}";
        }
    }

    private void Grow()
    {
        Motions.EndAll(m_AnimTarget);
        m_AnimTarget.ScaleTo(1, c_GrowSeconds).SetEase(Eases.OutBack);
    }
}
