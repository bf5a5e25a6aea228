/*
 * Shows the price and progress of a covered area of a stage, and passes taps on to that area. The
 * sign works through IStageCover only, so fog and clouds share it. OnShow stores the area and
 * calls RefreshUnlock, which reads the amounts anew and picks the visible parts; it has to be
 * called again when the amounts change. OnClick asks the area once more and either unlocks it or
 * lets it tell what is missing. OnUpdate only handles the fading.
 */
namespace Vantry.Game;

public sealed class StageUIFogUnlockSignEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public required IStageCover Area { get; init; }
    public Action<StageUIFogUnlockSignEntity>? OnShow { get; init; }
}

/// <summary>The sign on fog or clouds of a stage: what they need, how much of it the player has, or that they can be removed.</summary>
public sealed class StageUIFogUnlockSignEntity : EntityUI
{
    // Design pixels from the top of the screen, where the stars of the form begin to cover the sign.
    private const float c_CoveredHeight = 80;
    private const float c_FadeDistance = 40;
    private const float c_CameraSeconds = 0.8f;

    private IStageCover? m_Area;
    /// <summary>
    /// Lets the camera move here once per showing, however often RefreshUnlock runs.
    /// </summary>
    private bool m_WasReady;

    /// <summary>The part of the sign that takes taps.</summary>
    public UIButtonEntityInteractive InteractiveComponent => Find<UINode>("Collider").Get<UIButtonEntityInteractive>()!;

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        AddButton(Find<UINode>("Collider"));
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (StageUIFogUnlockSignEntityData)userData!;
        m_Area = data.Area;
        // Reset before RefreshUnlock, so that a sign which is ready from the start also calls the
        // camera.
        m_WasReady = false;
        UpdateUISize();
        var arrow = Find<UINode>("CanUnlock/Arrow");
        // The last loop may have stopped anywhere between 84 and 96, so the arrow is put back
        // before a new one starts.
        arrow.LocalPosition = arrow.LocalPosition with { Y = 84 };
        WhileShown.Own(arrow.MoveYTo(96, 0.5f).SetEase(Eases.InOutSine).SetLoops(-1, LoopType.Yoyo));
        RefreshUnlock();
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        // Without an area, a late refresh, tap or queued camera move does nothing.
        m_Area = null;
        Content.Alpha = 1;
        base.OnHide(isShutdown, userData);
    }

    // The sign fades out before the form covers it.
    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        var board = Find<UINode>("Collider");
        // The distance from the top of the screen to the sign's upper edge, in design pixels. At
        // 80 or less the sign is invisible, at 100 half visible, and from 120 on opaque.
        float top = (Screen.Height - Camera.Main.WorldToScreen(board.ToWorld(new Vector2(0, board.Size.Y / 2))).Y) / Screen.UIScale;
        Content.Alpha = Math.Clamp((top - c_CoveredHeight) / c_FadeDistance, 0, 1);
    }

    protected override void UpdateUISize() => Rescale(1);

    private void MoveCameraHere()
    {
        // This runs some time after it was queued. The sign may be hidden by then, or the
        // condition no longer met, so both are checked again.
        if (m_Area?.FitsUnlockCondition() == true)
        {
            GameEntry.CameraManager.TryShowPlace(InteractiveComponent.Node.Position.ToVector2(), c_CameraSeconds);
        }
    }

    public void RefreshUnlock()
    {
        if (m_Area is not { } area)
        {
            return;
        }

        bool isReady = area.FitsUnlockCondition();
        foreach (string part in (ReadOnlySpan<string>)["Free", "PayFor", "WaitingTime", "UnlockCondition", "CanUnlock", "Unlocking"])
        {
            // Two of the six parts are visible: WaitingTime and CanUnlock if the area is ready,
            // otherwise PayFor and UnlockCondition. Free and Unlocking are switched off in either
            // case.
            Find<UINode>(part).ActiveSelf =
                part == (isReady ? "WaitingTime" : "PayFor") || part == (isReady ? "CanUnlock" : "UnlockCondition");
        }

        Find<Bar>("WaitingTime").FillAmount = 1;
        // The cast keeps the fraction, so 3 of 12 gives 0.25, and the lower limit of 1 prevents a
        // division by zero.
        Find<Bar>("PayFor").FillAmount = area.CurValue / (float)Math.Max(1, area.GetMaxValue());
        var text = Find<Text>("UnlockCondition/TxtProgress");
        text.Value = $"{area.CurValue}/{area.GetMaxValue()}";
        text.Color = new SKColor(255, 233, 85);
        Find<Image>("UnlockCondition/Icon").Sprite = Sprites.Get(area.Price);
        if (isReady && !m_WasReady)
        {
            m_WasReady = true;
            StageMapMgr.Instance.RunIfIdleSoon(MoveCameraHere);
        }
    }

    public override void OnClick()
    {
        if (m_Area is not { } area)
        {
            return;
        }

        // While the guide's finger is shown, a tap counts only if the guide's check accepts it.
        // The guide is then told of the success before the area reacts.
        if (GuideManager.Instance.IsScreenGuideFingerEnable)
        {
            if (!GuideManager.Instance.CheckGuideSelectFogUnlockEnd())
            {
                return;
            }

            GuideManager.Instance.FingerCheckGuideSuccess();
        }

        if (area.FitsUnlockCondition())
        {
            GameEntry.Sound.PlayUISound(SoundId.Tap);
            area.Unlock();
        }
        else
        {
            GameEntry.Sound.PlayUISound(SoundId.Refuse);
            area.TellWhatIsMissing();
        }
    }
}
