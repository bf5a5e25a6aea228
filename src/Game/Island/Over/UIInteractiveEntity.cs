/*
 * Shows a hint, or one or more buttons, over an item and passes a tap on to whatever the data
 * names. OnShow switches on the parts that the data asks for, and OnHide stops their motions and
 * switches them off so that the entity can be shown again with other data. While a button is
 * visible, OnUpdate keeps it in view and UpdateUISize shifts it with the zoom. A tap goes from
 * OnClick to OnClickUse, which runs the data's own action or else acts on the item as a double
 * click would. The active state of the parts is the shared record of what is on show.
 */
namespace Vantry.Game;

public sealed class UIInteractiveEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    /// <summary>Whether a text says what an elf could do here.</summary>
    public bool IsShowElfInteractiveUI { get; set; }
    public string ElfInteractiveUIText { get; set; } = "";

    public bool IsShowClickToUseInteractiveUI { get; set; }
    public bool IsShowClickToHarvestInteractiveUI { get; set; }
    public bool IsShowRoleInteractiveUI { get; set; }
    public bool IsShowAdInteractiveUI { get; set; }
    /// <summary>
    /// The harvest and ad buttons take this label too, not just the use button. It is not applied
    /// at all while IsShowRoleInteractiveUI is set.
    /// </summary>
    public string ClickToUseInteractiveUIText { get; set; } = Texts.Get("Common/Btn/Use");

    /// <summary>The item on which a tap counts as a second one, unless <see cref="ClickToUse"/> is set.</summary>
    public MergeItemEntity? ClickToUseItemEntity { get; set; }
    public Action? ClickToUse { get; set; }
    public Action<UIInteractiveEntity>? OnShow { get; set; }
    public Action<UIInteractiveEntity>? OnHide { get; set; }
}

/// <summary>A button over an item, for instance to use it, to harvest it or to talk, or a hint that an elf could work there.</summary>
public sealed class UIInteractiveEntity : EntityUI
{
    // How far the button moves down when the camera is furthest away, in units of the widget.
    private const float c_MaxLowering = 35;
    private const float c_ShieldSeconds = 0.8f;
    private const float c_IconWidth = 48;
    /// <summary>
    /// Added to the width of the word in FitWidth, together with c_IconWidth if the button has an
    /// icon.
    /// </summary>
    private const float c_Padding = 30;

    // All buttons. The first visible one is moved when the camera zooms.
    private (UINode Part, TextButton Collider)[] m_Buttons = [];
    private UINode m_CanTransfHarvestPart = null!;
    private Text m_TxtElfInteractiveUI = null!;
    private UIInteractiveEntityData? m_UIInteractiveEntityData;
    /// <summary>
    /// Set only by SetTempHide, so a restore without a hide before it leaves Content as it is.
    /// </summary>
    private bool m_TempHideFlag;

    internal static UINode Build() =>
        EntityUITemplates.Widget(
            EntityUITemplates.Part(
                "HarvestPart",
                EntityUITemplates.Plate(Ui.Text("", Role.Label).Named("CanHarvest")).Named("Plate").AtAnchor(0.5f, 0)
            ),
            EntityUITemplates.Part("ClickUsePart", CreateButton(Theme.Go)),
            EntityUITemplates.Part("ClickHarvestPart", CreateButton(Theme.Go, "TaskAndAchieve/HarvestFrom")),
            EntityUITemplates.Part("AdClick", CreateButton(Theme.Buy, "Item/Flotage/advert")),
            EntityUITemplates.Part("RoleClick", CreateButton(Theme.Calm, "MainUI/Function/WorldChat").Sized(72, 64))
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_CanTransfHarvestPart = Find<UINode>("HarvestPart").Hidden();
        m_TxtElfInteractiveUI = Find<Text>("HarvestPart/Plate/CanHarvest");
        // The order must match the flags in OnShow, which pairs the two arrays by index: use,
        // harvest, ad, role. A part added or moved here has to be added or moved there as well, or
        // a flag would switch on the wrong button.
        string[] parts = ["ClickUsePart", "ClickHarvestPart", "AdClick", "RoleClick"];
        m_Buttons = [.. parts.Select(part => (Find<UINode>(part).Hidden(), Find<TextButton>($"{part}/Btn")))];
        foreach (var (_, collider) in m_Buttons)
        {
            // No action is passed along, as the tap is handled in OnClick for whichever button is
            // visible.
            AddButton(collider);
        }
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIInteractiveEntityData)userData!;
        m_UIInteractiveEntityData = data;
        if (data.IsShowElfInteractiveUI)
        {
            m_TxtElfInteractiveUI.Value = data.ElfInteractiveUIText;
            m_CanTransfHarvestPart.ActiveSelf = true;
            // Loops without end between its start and 100, so OnHide has to end it.
            m_CanTransfHarvestPart.MoveYTo(100, 1.5f).SetLoops(-1, LoopType.Yoyo);
        }

        ReadOnlySpan<bool> shown =
        [
            data.IsShowClickToUseInteractiveUI,
            data.IsShowClickToHarvestInteractiveUI,
            data.IsShowAdInteractiveUI,
            data.IsShowRoleInteractiveUI,
        ];

        for (int i = 0; i < shown.Length; i++)
        {
            if (shown[i])
            {
                var (part, collider) = m_Buttons[i];
                part.ActiveSelf = true;
                // The role button has a fixed size and shows only its icon. This tests the data
                // and not the index, so when the role flag is set, other buttons shown with it get
                // no label either.
                if (!data.IsShowRoleInteractiveUI)
                {
                    collider.Label = data.ClickToUseInteractiveUIText;
                    // Measures the label, so it has to follow the line that sets it.
                    FitWidth(collider);
                }

                // Each show starts from nothing, and OutBack grows the button slightly past full
                // size before it settles at 1.
                collider.LocalScale = Vector3.Zero;
                collider.ScaleTo(1, 0.3f).SetEase(Eases.OutBack);
            }
        }

        // Has to come after the parts are switched on, because it places only active ones.
        UpdateUISize();
        data.OnShow?.Invoke(this);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        // With no active part, Find returns a default tuple whose Collider is null, so the pattern
        // fails and nothing is moved.
        if (Array.Find(m_Buttons, static button => button.Part.ActiveSelf).Collider is { } shown)
        {
            KeepInView(GetScreenRect(shown));
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        // Content must be active again before the entity goes, or a hide during a drag would carry
        // over to the next show.
        SetTempHideRestore();
        Motions.EndAll(m_CanTransfHarvestPart);
        m_CanTransfHarvestPart.LocalPosition = Vector3.Zero;
        m_CanTransfHarvestPart.ActiveSelf = false;
        foreach (var (part, collider) in m_Buttons)
        {
            // A button hidden within its first 0.3 seconds is still growing, and that motion would
            // otherwise run on into the next show.
            Motions.EndAll(collider);
            part.ActiveSelf = false;
        }

        // The owner is told while the data is still there. Clearing it afterwards makes a late tap
        // do nothing in OnClickUse.
        m_UIInteractiveEntityData?.OnHide?.Invoke(this);
        m_UIInteractiveEntityData = null;
        base.OnHide(isShutdown, userData);
    }

    /// <summary>Hides the button for the time of a drag.</summary>
    public void SetTempHide()
    {
        m_TempHideFlag = true;
        Content.ActiveSelf = false;
    }

    public void SetTempHideRestore()
    {
        if (m_TempHideFlag)
        {
            m_TempHideFlag = false;
            Content.ActiveSelf = true;
        }
    }

    public override void OnClick()
    {
        // The elf hint is not among the buttons, so a tap does nothing when only the hint is
        // shown.
        if (Array.Exists(m_Buttons, static button => button.Part.ActiveSelf))
        {
            OnClickUse();
        }
    }

    protected override void UpdateUISize()
    {
        Rescale(1);

        // The further the camera is away, the nearer the button is to its owner.
        var place = new Vector3(0, -c_MaxLowering * ZoomRatio, 0);
        if (m_CanTransfHarvestPart.ActiveSelf)
        {
            m_CanTransfHarvestPart.LocalPosition = place;
        }

        if (Array.Find(m_Buttons, static button => button.Part.ActiveSelf).Part is { } shown)
        {
            shown.LocalPosition = place;
        }
    }

    private static TextButton CreateButton(SKColor color, string icon = "") =>
        Ui.Button("", color, null, icon).Named("Btn").Sized(156, 64).AtAnchor(0.5f, 0);

    // No wider than its word, because a tap beside it is meant for what lies behind.
    private static void FitWidth(TextButton button)
    {
        float icon = button.Icon == null ? 0 : c_IconWidth;
        // A word 80 wide gives 80 + 30 = 110 without an icon and 80 + 48 + 30 = 158 with one. The
        // height is kept.
        button.SizeDelta = button.SizeDelta with { X = button.GetInChildren<Text>(true)!.PreferredSize.X + icon + c_Padding };
    }

    private void OnClickUse()
    {
        // An action in the data replaces all that follows: the guide check, the shield and the
        // item's double click.
        if (m_UIInteractiveEntityData is { ClickToUse: { } use })
        {
            use();
            return;
        }

        if (m_UIInteractiveEntityData?.ClickToUseItemEntity is not { } item)
        {
            return;
        }

        if (MapGuides.Instance.IsScreenGuideFingerEnable)
        {
            // During a finger guide, only a tap on an item whose tile passes this check goes
            // through. Other taps are dropped before they change anything.
            if (!MapGuides.Instance.CheckGuideSelectEnd(item.Ctrl?.MetaTile))
            {
                return;
            }

            MapGuides.Instance.FingerCheckGuideSuccess();
        }

        // Comes before the item is used, since that can hide the button, and its rectangle is read
        // from the active part.
        CatchTapsAt(GetScreenRect(Array.Find(m_Buttons, static button => button.Part.ActiveSelf).Collider));
        (item.InteractiveComponent as BoardItemInteractive)?.OnUsed();
        item.OnDoubleClick();
        item.JudgeAndShowSelectedUI(true);
    }

    // Catches taps where the button was, which disappears at once. A quick second tap is meant for the button, and not for what is visible
    // there now.
    private static void CatchTapsAt(SKRect place)
    {
        var middle = Screen.ToUI(new Vector2(place.MidX, place.MidY));
        var shield = GameEntry.UI.GetUIGroup(UIGroupId.Main).Node.Add(new UINode("Shield") { IsPressTarget = true });
        // The rectangle is in screen pixels, so its size is divided by the UI scale: 300 pixels at
        // a scale of 2 become 150 units. The middle is converted separately by ToUI.
        shield.Sized(place.Width / Screen.UIScale, place.Height / Screen.UIScale).AtAnchor(0.5f, 0.5f, middle.X, middle.Y);
        // The timer belongs to Scope.Program and not to this entity, which may be gone before the
        // shield is due to be removed.
        Scope.Program.Delay(c_ShieldSeconds, shield.Destroy);
    }
}
