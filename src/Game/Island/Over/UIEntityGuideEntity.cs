namespace Vantry.Game;

public sealed class UIEntityGuideData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation)
{
    public GuideID guideID { get; set; }
    public Entity? itemEntity { get; set; }
    public string showString { get; set; } = "";

    /// <summary>
    /// The seconds until it disappears after the next touch: 0 for the usual time, less than 0 if only its owner hides it.
    /// </summary>
    public float showTime { get; set; }

    /// <summary>The seconds after which it disappears in any case; 0 for never.</summary>
    public float autoHideTime { get; set; }

    /// <summary>0 for a text, 1 for a pointing hand only.</summary>
    public int showType { get; set; }

    /// <summary>How far the player should drag the item, on the map; zero if a tap is enough.</summary>
    public Vector2 DragOffset { get; set; }

    /// <summary>Finds what the hand points at, if that can move.</summary>
    public Func<UINode?>? Target { get; set; }

    /// <summary>Whether the hand stays above the target, so that the target's text is readable.</summary>
    public bool IsAboveTarget { get; set; }
    public Action<UIEntityGuideEntity>? OnShow { get; set; }
    public Action<UIEntityGuideEntity>? OnHide { get; set; }
}

/// <summary>Points at an item on the map, and says why.</summary>
public sealed class UIEntityGuideEntity : EntityUI
{
    private const float c_TouchDelaySeconds = 0.5f;
    private const float c_ShowSeconds = 1.5f;
    private const float c_DragSeconds = 1.6f;
    private const float c_PulseSeconds = 0.7f;
    private const float c_TextDistanceAbove = 84;
    private const float c_TextDistanceBelow = 84;
    private const float c_SpeakerRingScale = 1.5f;
    private const float c_MaxTextWidth = 400;

    // The purses at the top of the screen.
    private const float c_TopBarHeight = 120;

    private static UIEntityGuideEntity? s_Speaker;

    private UINode m_TxtObj = null!;
    private UINode m_FingerObj = null!;
    private UINode m_GuideText = null!;
    private UINode m_Ring = null!;
    private UINode m_Goal = null!;
    private UIEntityGuideData m_UIEntityGuideData = null!;
    private Owned? m_HideTimer;
    private Vector2 m_Start;

    // A sign that the player can tap now. The text doesn't cover it.
    private UIFogUnlockSignEntity? m_OpenSign;

    /// <summary>Whether an item on the map is pointed at. There is only one at a time.</summary>
    public static bool IsAnyoneSpeaking => s_Speaker != null;

    public bool IsPointing => s_Speaker == this;

    public Vector2 DragOffset => m_UIEntityGuideData.DragOffset;

    // The goal is a tile, which stays where it is while the player carries the item.
    private Vector2 RemainingDrag =>
        DragOffset == Vector2.Zero
            ? DragOffset
            : (m_Start - m_UIEntityGuideData.Offset + DragOffset - Node.Position.ToVector2())
                * GameEntry.Entity.UIInstanceRatio
                / Content.LocalScale.X;

    /// <summary>Hides the present text, so that it doesn't compete with a message about what the player has just done.</summary>
    public static void HideSpeaker() => s_Speaker?.HideSelf();

    internal static UINode Build() =>
        EntityUITemplates.SteadyWidget(
            new Surface("GuideRing", PaintRing, 6).Sized(56, 40).Named("Ring").AtAnchor(0.5f, 0.5f),
            new Surface("GuideGoal", PaintGoal, 6).Sized(96, 52).Named("Goal").AtAnchor(0.5f, 0.5f),
            Ui.Stack(CreateFinger(), CreateSpeechBubble().Named("Text").AtAnchor(0.5f, 0, 0, c_TextDistanceAbove)).Named("GuideText"),
            CreateFinger()
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_GuideText = Find<UINode>("GuideText");
        m_FingerObj = Find<UINode>("Finger");
        m_TxtObj = Find<UINode>("GuideText/Text");
        m_Ring = Find<UINode>("Ring");
        m_Goal = Find<UINode>("Goal");
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIEntityGuideData)userData!;
        m_UIEntityGuideData = data;

        // Only one item of a kind gets a text and a hand. The others shine.
        bool isSpeaker = data.showType != 0 || data.showString != "";
        m_GuideText.ActiveSelf = isSpeaker && data.showType == 0;
        m_FingerObj.ActiveSelf = isSpeaker && data.showType == 1;
        m_Ring.ActiveSelf = data.showType == 0 && !data.IsAboveTarget;

        var words = m_TxtObj.GetInChildren<Text>(true)!;
        words.Value = data.showString;
        words.Preferred = new Vector2(MathF.Min(MathF.Ceiling(words.PreferredSize.X) + 1, c_MaxTextWidth), 0);
        if (isSpeaker)
        {
            s_Speaker?.HideSelf();
            s_Speaker = this;
        }

        m_OpenSign = data.IsAboveTarget ? null : FogMgr.Instance.ClearableSign;
        m_Ring.LocalScale = new Vector3(isSpeaker ? c_SpeakerRingScale : 1);
        WhileShown.Own(m_Ring.ScaleTo(1.2f * m_Ring.LocalScale.X, c_PulseSeconds).SetEase(Eases.InOutSine).SetLoops(-1, LoopType.Yoyo));

        m_Start = Node.Position.ToVector2();
        AnimateFinger(data.showType == 0 ? Find<UINode>("GuideText/Finger") : m_FingerObj);
        data.OnShow?.Invoke(this);
        WhileShown.Subscribe<GuideEventArgs>(_ =>
        {
            if (MapGuides.Instance.CurrentGuideStep is { isScreenMask: true } or { isFinger: true })
            {
                // The guide's present step has a hand of its own.
                HideSelf();
            }
        });

        // The touch that has caused it doesn't count.
        WhileShown.Delay(c_TouchDelaySeconds, () => WhileShown.Subscribe<ScreenInputEventArgs>(_ => OnScreenInputEvent()));
        if (data.autoHideTime > 0)
        {
            WhileShown.Delay(data.autoHideTime, HideSelf);
        }
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (m_UIEntityGuideData.Target?.Invoke() is { } target)
        {
            Node.Position = m_UIEntityGuideData.IsAboveTarget
                ? target.ToWorld(new Vector2(0, target.Rect.Bottom)).ToVector3()
                : target.Position;
        }

        if (m_GuideText.ActiveSelf)
        {
            KeepInView();
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_HideTimer = null;
        if (s_Speaker == this)
        {
            s_Speaker = null;
        }

        if (m_UIEntityGuideData.guideID == GuideID.Trigger_ElfHouseNew)
        {
            ElfMgr.Instance.isElfHouseGuiding = false;
        }

        m_UIEntityGuideData.OnHide?.Invoke(this);
        base.OnHide(isShutdown, userData);
    }

    // The text stands aside if the item is at the edge of the screen. It hangs below the item if it would cover an open sign or the path
    // of the drag, or reach the top of the screen.
    private void KeepInView()
    {
        var at = m_TxtObj.AnchoredPosition;
        var words = GetScreenRect(m_TxtObj);
        if (words.Width < 1)
        {
            return;
        }

        float unit = words.Width / m_TxtObj.Rect.Width;
        float below = -m_TxtObj.Rect.Height - c_TextDistanceBelow;
        words.Offset(-at.X * unit, (c_TextDistanceAbove - at.Y) * unit);
        float aside = GetShiftIntoView(words);
        words.Offset(aside, 0);
        bool isBelow =
            DragOffset.Y > 0
            || words.Bottom > Screen.Height - c_TopBarHeight * Screen.UIScale
            || m_OpenSign is { Available: true } sign && sign.BoardOnScreen.IntersectsWith(words);
        if (isBelow)
        {
            words.Offset(-aside, (below - c_TextDistanceAbove) * unit);
            aside = GetShiftIntoView(words);
        }

        m_TxtObj.AnchoredPosition = new Vector2(aside / unit, isBelow ? below : c_TextDistanceAbove);
        m_TxtObj.Children[0].LocalScale = new Vector3(1, isBelow ? -1 : 1, 1);
        EntityUITemplates.PointAside((Surface)m_TxtObj.Children[0], -aside / unit);
    }

    // Moves the hand up and down for a tap, or along the way for a drag.
    private void AnimateFinger(UINode finger)
    {
        var to = RemainingDrag;
        finger.LocalPosition = Vector3.Zero;
        finger.Alpha = 1;
        m_Goal.ActiveSelf = to != Vector2.Zero;
        if (to == Vector2.Zero)
        {
            WhileShown.Own(finger.MoveYTo(12, 0.5f).SetEase(Eases.InOutSine).SetLoops(-1, LoopType.Yoyo));
            return;
        }

        // The hand fades out at the goal, so that its return doesn't look like a part of the way.
        WhileShown
            .Tween(
                0,
                1,
                c_DragSeconds,
                time =>
                {
                    m_Goal.AnchoredPosition = RemainingDrag;
                    finger.LocalPosition = (RemainingDrag * Eases.InOutSine(Math.Clamp(time * 1.8f - 0.3f, 0, 1))).ToVector3();
                    finger.Alpha = Math.Clamp(Math.Min(time, 1 - time) * 8, 0, 1);
                }
            )
            .SetLoops(-1, LoopType.Restart);
    }

    private static UINode CreateFinger() => Ui.Stack(Ui.Picture("EntityUI/finger", 64).AtAnchor(0.5f, 0)).Named("Finger");

    private static void PaintRing(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawOval(rect, Pen.Fill(Theme.Lamp.Fade(0.18f)));
        canvas.DrawOval(rect, Pen.Line(SKColors.White, 4));
    }

    // The tile to which the player carries the item.
    private static void PaintGoal(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        using var tile = Pen.Shape(b =>
            b.AddPoly(
                [new(rect.MidX, rect.Top), new(rect.Right, rect.MidY), new(rect.MidX, rect.Bottom), new(rect.Left, rect.MidY)],
                close: true
            )
        );

        canvas.DrawPath(tile, Pen.Fill(Theme.Lamp.Fade(0.35f)));
        canvas.DrawPath(tile, Pen.Line(SKColors.White, 4));
    }

    private static LinearBox CreateSpeechBubble()
    {
        var speech = Ui.Row(EntityUITemplates.Bubble().Stretched(), Ui.Paragraph("", Role.Note, 0.5f));
        speech.Padding = new Padding(20, 12, 20, 20);
        return speech;
    }

    private void OnScreenInputEvent()
    {
        // Touches of a story or another form before the map don't count.
        if (m_HideTimer == null && m_UIEntityGuideData.showTime >= 0 && Input.IsDown && GameEntry.UI.IsIdle(UIGroupId.Default))
        {
            m_HideTimer = WhileShown.Delay(m_UIEntityGuideData.showTime > 0 ? m_UIEntityGuideData.showTime : c_ShowSeconds, HideSelf);
        }
    }
}
