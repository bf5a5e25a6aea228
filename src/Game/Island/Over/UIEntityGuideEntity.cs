namespace Vantry.Game;

public sealed class UIEntityGuideData(
    int entityId, Vector3 position, Vector2 offset, int sortingLayerID, int sortingOrder, Quaternion? rotation = null)
    : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation)
{
    public GuideID guideID { get; set; }
    public Entity? itemEntity { get; set; }
    public string showString { get; set; } = "";

    /// <summary>How long it stays after the first touch: 0 for a little while, less for as long as its owner wants.</summary>
    public float showTime { get; set; }

    /// <summary>How long it stays at most; 0 for ever.</summary>
    public float autoHideTime { get; set; }

    /// <summary>0 says something, 1 only points.</summary>
    public int showType { get; set; }
    public Action<UIEntityGuideEntity>? OnShow { get; set; }
    public Action<UIEntityGuideEntity>? OnHide { get; set; }
}

/// <summary>Points at a thing of the map, and says why.</summary>
public sealed class UIEntityGuideEntity : EntityUI
{
    private const float c_Deaf = 0.5f, c_ShowTime = 1.5f, c_Silent = 0.6f;

    private UINode m_TxtObj = null!, m_FingerObj = null!, m_GuideText = null!;
    private UIEntityGuideData m_UIEntityGuideData = null!;
    private Owned? m_Leaving;

    internal static UINode Build() => EntityUITemplates.SteadyWidget(
        Ui.Stack(Finger(Speech().Named("Text").At(0.5f, 0, 0, 72))).Named("GuideText"), Finger());

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        (m_GuideText, m_FingerObj, m_TxtObj) = (Find<UINode>("GuideText"), Find<UINode>("Finger"), Find<UINode>("GuideText/Finger/Text"));
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = m_UIEntityGuideData = (UIEntityGuideData)userData!;
        if (data.showType is 0 or 1)
        {
            (m_GuideText.ActiveSelf, m_FingerObj.ActiveSelf) = (data.showType == 0, data.showType == 1);
        }
        m_TxtObj.ActiveSelf = data.showType == 0 && data.showString != "";
        m_TxtObj.GetBelow<Text>(true)!.Value = data.showString;
        var finger = data.showType == 0 ? Find<UINode>("GuideText/Finger") : m_FingerObj;
        finger.LocalPosition = Vector3.Zero;
        // One thing speaks for its kind; the hands over the others are small.
        finger.LocalScale = new Vector3(data.showType == 0 && data.showString == "" ? c_Silent : 1);
        WhileShown.Own(finger.MoveYTo(12, 0.5f).SetEase(Eases.InOutSine).SetLoops(-1, LoopType.Yoyo));
        data.OnShow?.Invoke(this);
        // The touch that brought it up doesn't count.
        WhileShown.Delay(c_Deaf, () => WhileShown.Subscribe<ScreenInputEventArgs>(_ => OnScreenInputEvent()));
        if (data.autoHideTime > 0)
        {
            WhileShown.Delay(data.autoHideTime, Leave);
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Leaving = null;
        m_UIEntityGuideData.OnHide?.Invoke(this);
        base.OnHide(isShutdown, userData);
    }

    private static UINode Finger(params ReadOnlySpan<UINode> children) =>
        Ui.Stack(Ui.Picture("EntityUI/finger", 64).At(0.5f, 0)).With(children).Named("Finger");

    private static LinearBox Speech()
    {
        var speech = Ui.Row(EntityUITemplates.Bubble().Over(), Ui.Text("", Role.Note));
        speech.Padding = new Padding(20, 12, 20, 20);
        return speech;
    }

    private void OnScreenInputEvent()
    {
        if (m_Leaving == null && m_UIEntityGuideData.showTime >= 0)
        {
            m_Leaving = WhileShown.Delay(m_UIEntityGuideData.showTime > 0 ? m_UIEntityGuideData.showTime : c_ShowTime, Leave);
        }
    }

    private void Leave()
    {
        if (m_UIEntityGuideData.guideID == GuideID.Trigger_ElfHouseNew)
        {
            ElfMgr.Instance.isElfHouseGuiding = false;
        }
        HideSelf();
    }
}
