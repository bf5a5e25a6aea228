/*
 * Pops up a number with an icon and can take it away again by itself. OnShow fills in the text and
 * the scale, grows the plate from zero and, if asked, queues the shrinking that ends in HideSelf.
 * OnHide puts the plate back to zero, so every show begins the same way. UpdateCount can change
 * the number in between without restarting the motion.
 */
namespace Vantry.Game;

public sealed class UINumberEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public int Number { get; set; }
    public int FontSize { get; set; } = 50;

    /// <summary>Whether the number disappears after a while.</summary>
    public bool IsDelayHide { get; set; }
    public float ScaleFactor { get; set; } = 1;
    public Action<UINumberEntity>? OnShow { get; set; }
}

/// <summary>A number over an item, such as the items that would merge, or the taps that are left.</summary>
public sealed class UINumberEntity : EntityUI
{
    private const float c_AnimSeconds = 0.3f;
    private const float c_StaySeconds = 3.3f;

    private Text m_TxtNumber = null!;
    private UINode m_TxtBg = null!;
    private float m_ScaleFactor;

    internal static UINode Build(string icon, SKColor color) =>
        EntityUITemplates.DesignWidget(
            EntityUITemplates.Plate(color, Ui.Picture(icon, 30), Ui.Text("", Role.Label).Named("TxtNumber")).Named("BG").AtAnchor(0.5f, 0)
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_TxtBg = Find<UINode>("BG");
        m_TxtNumber = Find<Text>("BG/TxtNumber");
        m_TxtBg.LocalScale = Vector3.Zero;
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UINumberEntityData)userData!;
        m_TxtNumber.FontSize = data.FontSize / EntityUITemplates.Pixel;
        // Stored before UpdateUISize, which has no access to the data.
        m_ScaleFactor = data.ScaleFactor;
        UpdateCount(data.Number);
        data.OnShow?.Invoke(this);
        // Without this flag, the scale factor is not applied by this method.
        if (data.IsUpdateSize)
        {
            UpdateUISize();
        }

        PlayShowUIAnim(c_AnimSeconds);
        if (data.IsDelayHide)
        {
            // The delay counts from now and overlaps the growing: full size after 0.3 seconds,
            // shrinking from 3.3, gone at 3.6.
            PlayHideUIAnim(c_StaySeconds, c_AnimSeconds);
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        Motions.EndAll(m_TxtBg);
        m_TxtBg.LocalScale = Vector3.Zero;
        base.OnHide(isShutdown, userData);
    }

    public void UpdateCount(int num) => m_TxtNumber.Value = GameUtility.ConversionUnitOfQuantity(num, 4);

    public void PlayShowUIAnim(float animTime)
    {
        // Also drops a queued hide, so calling this on a visible number keeps it up until
        // PlayHideUIAnim is called again.
        Motions.EndAll(m_TxtBg);
        m_TxtBg.ScaleTo(1, animTime).SetEase(Eases.OutBack);
    }

    public void PlayHideUIAnim(float delayTime, float animTime)
    {
        // A time of zero hides at once and ignores delayTime.
        if (animTime == 0)
        {
            HideSelf();
            return;
        }

        // Running motions are left alone here, because OnShow calls this while the plate is still
        // growing.
        m_TxtBg.ScaleTo(0, animTime).SetEase(Eases.InBack).SetDelay(delayTime).OnComplete(HideSelf);
    }

    protected override void UpdateUISize() => Rescale(m_ScaleFactor);
}
