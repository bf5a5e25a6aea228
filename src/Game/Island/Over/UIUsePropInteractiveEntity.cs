namespace Vantry.Game;

public sealed class UIUsePropInteractiveEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    /// <summary>Whether the player is asked first, before the moves are planned.</summary>
    public bool IsFirstStep { get; set; }
    public required MergeItemEntity ClickToUseItemEntity { get; set; }
    public Action? GoStepTwo { get; set; }

    /// <summary>Called when the player has decided.</summary>
    public Action<bool>? ClickToUse { get; set; }
    public Action<UIUsePropInteractiveEntity>? OnShow { get; set; }
}

/// <summary>Offers to use the magnet on an item, and shows where equal items would move.</summary>
public sealed class UIUsePropInteractiveEntity : EntityUI
{
    private UINode m_UseProp = null!;
    private UINode m_ConfirmClick = null!;
    private UINode m_Offer = null!;
    private UINode m_Question = null!;
    private TextButton m_BtnUse = null!;
    private UIUsePropInteractiveEntityData m_Data = null!;
    private MagnetPlan? m_Plan;

    // The number of free uses that are left today.
    private static int FreeUses =>
        UserDataManager.Instance.GetRightsInfo((RightsType.MagnetFreeTimePerDay, 0)) is { Status: 1 } free ? free.Count : 0;
    private static int Magnets => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Magnet);
    private static bool IsCharged => Magnets > 0 || FreeUses > 0;

    internal static UINode Build() =>
        EntityUITemplates.Widget(
            EntityUITemplates.Part("UseProp", EntityUITemplates.Round("Btn", CurrencyType.Magnet.Picture, Theme.Calm)),
            EntityUITemplates.Part(
                "ConfirmClick",
                EntityUITemplates.Bubble().Named("Bg").Sized(190, 156).AtAnchor(0.5f, 0, 0, 40),
                Ui.Box(70, 70).Named("Icon").AtAnchor(0.5f, 0, -34, 112),
                Ui.Text("", Role.Label, 0.5f).Named("ItemCount").AtAnchor(0.5f, 0, 34, 130),
                Ui.Button("", Theme.Go, null, CurrencyType.Magnet.Picture).Named("Btn").Sized(160, 54).AtAnchor(0.5f, 0, 0, 54)
            )
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_UseProp = Find<UINode>("UseProp").Hidden();
        m_ConfirmClick = Find<UINode>("ConfirmClick").Hidden();
        m_Offer = Find<UINode>("UseProp/Btn");
        AddButton(m_Offer);
        m_BtnUse = Find<TextButton>("ConfirmClick/Btn");
        AddButton(m_BtnUse);
        m_Question = Find<UINode>("ConfirmClick/Bg");
        AddMask(m_Question);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        m_Data = (UIUsePropInteractiveEntityData)userData!;
        UpdateUISize();
        if (m_Data.IsFirstStep)
        {
            Grow(m_UseProp);
        }
        else
        {
            GoStepTwo();
        }

        m_Data.OnShow?.Invoke(this);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds) =>
        KeepInView(GetScreenRect(m_UseProp.ActiveSelf ? m_Offer : m_Question));

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Plan?.HideHighlights(isShutdown);
        m_Plan = null;
        foreach (var part in (ReadOnlySpan<UINode>)[m_UseProp, m_ConfirmClick])
        {
            Motions.EndAll(part);
            part.ActiveSelf = false;
        }

        base.OnHide(isShutdown, userData);
    }

    public override void OnClick()
    {
        GameEntry.Sound.PlaySound(SoundId.Tap, Node);
        if (m_UseProp.ActiveSelf)
        {
            GoStepTwo();
            m_Data.GoStepTwo?.Invoke();
        }
        else if (!IsCharged)
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1101009"));
        }
        // Elves may have taken some of them in the meantime.
        else if (MakePlan() is { } plan)
        {
            ItemMgr.Instance.NotificationServerItemMagnetCheck(plan.Moves, plan.Items, plan.Places);
            m_Data.ClickToUse?.Invoke(true);
        }
        else
        {
            m_ConfirmClick.ActiveSelf = false;
        }
    }

    /// <summary>Plans the moves, and asks the player to confirm them.</summary>
    public void GoStepTwo()
    {
        m_UseProp.ActiveSelf = false;
        if (MakePlan() is not { } plan)
        {
            return;
        }

        GameEntry.CameraManager.SetCameraMove(m_Data.ClickToUseItemEntity.Node.Position.ToVector2(), 0.5f);
        Find<Text>("ConfirmClick/ItemCount").Value = $"x{plan.Count}";
        m_BtnUse.Color = IsCharged ? Theme.Go : Theme.Off;
        m_BtnUse.Label = FreeUses > 0 ? Texts.Get("Common/FreeCount", FreeUses) : Magnets.ToString(CultureInfo.InvariantCulture);
        int configId = m_Data.ClickToUseItemEntity.ItemDef.ID;
        WhileShown.OpenUIEntity(configId, new UIEntityItemParam { configID = configId, parent = Find<UINode>("ConfirmClick/Icon") });
        Grow(m_ConfirmClick);
    }

    protected override void UpdateUISize()
    {
        Rescale(1);
        m_ConfirmClick.LocalPosition = new Vector3(0, -100 * ZoomRatio, 0);
        m_UseProp.LocalPosition = new Vector3(120 * ZoomRatio, 0, 0);
    }

    private MagnetPlan? MakePlan()
    {
        m_Plan?.HideHighlights(false);
        m_Plan = MagnetPlan.Make(m_Data.ClickToUseItemEntity.Ctrl);
        if (m_Plan == null)
        {
            TipsForm.ShowMessage(Texts.Get("UI/ObjectsNotOrganize"));
        }

        m_Plan?.ShowHighlights();
        return m_Plan;
    }

    private static void Grow(UINode part)
    {
        Motions.EndAll(part);
        part.ActiveSelf = true;
        part.LocalScale = Vector3.Zero;
        part.ScaleTo(EntityUITemplates.Pixel, 0.3f).SetEase(Eases.OutBack);
    }
}
