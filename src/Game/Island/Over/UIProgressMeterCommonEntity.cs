namespace Vantry.Game;

public sealed class UIProgressMeterCommonEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation)
{
    /// <summary>Whether the meter disappears after a while, and after how many seconds; 0 for three.</summary>
    public bool NeedDelayHide { get; set; }
    public float DelayHideTime { get; set; }
    public UIProgressMeterType UIProgressMeterType { get; set; } = UIProgressMeterType.Normal;

    /// <summary>Called when the button is tapped; null for a meter without a button.</summary>
    public Action? ClickBtn { get; set; }
    public Action<UIProgressMeterCommonEntity>? OnShow { get; set; }
    public Action<UIProgressMeterCommonEntity>? OnHide { get; set; }
}

/// <summary>The progress of an elf's work or sleep, or of a building site.</summary>
public sealed class UIProgressMeterCommonEntity : EntityUI
{
    private const float c_DelayHideSeconds = 3;
    private const float c_SleepingScale = 0.8f;

    private readonly record struct MeterLayout(Vector2 Icon, float IconX, Vector2 Bar, SKColor Color);

    private static readonly Vector2 s_BigBarSize = new(331, 77);
    private static readonly Vector2 s_SmallBarSize = new(237, 39);

    private Bar m_ImgBar = null!;
    private Image m_ImgIcon = null!;
    private Text m_TxtCount = null!;
    private Text m_TxtProgress = null!;
    private UINode m_Collider = null!;
    private UIProgressMeterCommonEntityData m_Data = null!;
    private Action? m_UpdateBarAction;
    private Owned? m_Tweener;
    private double m_SecondsLeft;
    private (int Seconds, string Text) m_Left = (0, "");

    /// <summary>The button that wakes the elf.</summary>
    public UINode WakeButton => m_Collider;

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(
            new Bar(Theme.Go).Named("Bar").AtAnchor(0.5f, 0.5f),
            Ui.Text("", Role.Label, 0.5f).Named("TxtProgress").AtAnchor(0.5f, 0.5f),
            Ui.Picture("EntityUI/wp_jdt_3").Named("Icon").AtAnchor(0.5f, 0.5f),
            Ui.Text("", Role.Label, 0.5f).Named("TxtCount").AtAnchor(0.5f, 0.5f, -68, -26),
            Ui.Button("", Theme.Go, null, CurrencyType.SpeedUpTicket.Picture).Named("Btn").Sized(56, 52).AtAnchor(0.5f, 0.5f, 102)
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_ImgBar = Find<Bar>("Bar");
        m_ImgIcon = Find<Image>("Icon");
        m_Collider = Find<UINode>("Btn");
        m_TxtCount = Find<Text>("TxtCount");
        m_TxtProgress = Find<Text>("TxtProgress");
        AddButton(m_Collider);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIProgressMeterCommonEntityData)userData!;
        m_Data = data;
        var type = data.UIProgressMeterType;
        WhileShown.Subscribe<GameTimerTickingEventArgs>(_ => UpdateTimeUI());
        m_ImgIcon.Sprite = Sprites.Get("EntityUI/" + UIExtension.GetUIProgressMeterIcon(type));
        ApplyLayout(GetLayout(type));
        m_Collider.ActiveSelf = data.ClickBtn != null;
        m_TxtCount.ActiveSelf = type == UIProgressMeterType.Sleeping;
        m_TxtProgress.ActiveSelf = type is UIProgressMeterType.Sleeping or UIProgressMeterType.Dead;
        data.OnShow?.Invoke(this);
        if (data.NeedDelayHide)
        {
            UpdateDelayHide();
        }

        UpdateUISize();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_UpdateBarAction = null;
        m_Data.OnHide?.Invoke(this);
        m_ImgBar.FillAmount = 0;
        m_TxtProgress.Value = "";
        m_TxtCount.Value = "";
        base.OnHide(isShutdown, userData);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds) => UpdateUISize();

    // The meters of sleeping elves are smaller, because there may be many.
    protected override void UpdateUISize() => Rescale(m_Data.UIProgressMeterType == UIProgressMeterType.Sleeping ? c_SleepingScale : 1);

    public override void OnClick() => ClickBtn();

    public void ClickBtn() => m_Data.ClickBtn?.Invoke();

    public void UpdateUIProgress_Value(float currentValue, float endValue)
    {
        ShowProgress(currentValue / endValue, $"{currentValue}/{endValue}");
        m_TxtProgress.ActiveSelf = true;
    }

    /// <summary>Shows the progress of work that is repeated again and again.</summary>
    public void UpdateUIProgress_TimeDifferenceCalculation(float currentValue, float endValue)
    {
        float done = currentValue % endValue;
        int left = (int)(endValue + 1 - done);
        if (m_Left.Seconds != left)
        {
            m_Left = (left, TimeUtility.SecondToHHMMSS(left));
        }

        ShowProgress(done / endValue, m_Left.Text);
    }

    /// <summary>Shows the progress of sleep. It goes on by itself, and several elves may sleep one after another.</summary>
    public void UpdateUIProgress_Sleeping(int sleepCount, int startSleepTime, float endValue, Action? completeAction)
    {
        m_TxtCount.Value = sleepCount > 1 ? $"×{sleepCount}" : "";
        m_TxtProgress.ActiveSelf = true;
        m_UpdateBarAction = Refresh;
        Refresh();

        void Refresh()
        {
            double slept = TimeUtility.GetPastTimeToNow(startSleepTime).TotalSeconds;
            if (slept >= endValue)
            {
                var complete = completeAction;
                completeAction = null;
                complete?.Invoke();
                if (sleepCount == 1)
                {
                    return;
                }
            }

            double round = slept % endValue;
            m_SecondsLeft = endValue - round;
            ShowProgress((float)(round / endValue), TimeUtility.SecondToHHMMSS((int)m_SecondsLeft));
        }
    }

    /// <summary>Called once a second.</summary>
    public void UpdateTimeUI() => m_UpdateBarAction?.Invoke();

    public float GetSleepingTimeMinute() => (float)m_SecondsLeft / 60;

    /// <summary>Starts the time until the meter disappears again.</summary>
    public void UpdateDelayHide()
    {
        ClearTweener();
        m_Tweener = WhileShown.Delay(m_Data.DelayHideTime > 0 ? m_Data.DelayHideTime : c_DelayHideSeconds, HideSelf);
    }

    public void ClearTweener() => m_Tweener?.End();

    private static MeterLayout GetLayout(UIProgressMeterType type) =>
        type switch
        {
            UIProgressMeterType.ElfHarvest => new MeterLayout(new Vector2(47, 57), -120, s_SmallBarSize, Theme.Go),
            UIProgressMeterType.ElfBuilding => new MeterLayout(new Vector2(58, 66), -120, s_SmallBarSize, Theme.Go),
            UIProgressMeterType.Sleeping => new MeterLayout(new Vector2(90, 71), -168, s_BigBarSize, Colors.Rgb(0x99DE68)),
            UIProgressMeterType.Dead => new MeterLayout(new Vector2(73, 84), -166, s_BigBarSize, Colors.Rgb(0x93E8AF)),
            UIProgressMeterType.Building => new MeterLayout(new Vector2(73, 83), -166, s_BigBarSize, Colors.Rgb(0xC8E677)),
            _ => new MeterLayout(new Vector2(83, 76), -166, s_BigBarSize, Colors.Rgb(0x99DE68)),
        };

    private void ApplyLayout(MeterLayout layout)
    {
        m_ImgBar.SizeDelta = layout.Bar / EntityUITemplates.Pixel;
        m_ImgBar.Color = layout.Color;
        m_ImgIcon.SizeDelta = layout.Icon / EntityUITemplates.Pixel;
        m_ImgIcon.AnchoredPosition = new Vector2(layout.IconX / EntityUITemplates.Pixel, 0);
    }

    private void ShowProgress(float part, string text)
    {
        m_ImgBar.FillAmount = part;
        m_TxtProgress.Value = text;
    }
}
