namespace Vantry.Game;

/// <summary>Shows the player's new gains.</summary>
public class RewardInfoForm : UGuiForm
{
    // The tiles appear one after the other: when the first does, and the pause between two.
    private const float animationTime = 0.2f;
    private const float intervalTime = 0.1f;

    // For so long a tap ends the animations. Later it closes the form.
    private const float animatorTime = 1.5f;
    private const float c_ReadingSeconds = 1.3f;
    private const float c_MaxOpenSeconds = 4;
    private const float c_ReactionSeconds = 0.3f;
    private const float c_RewardWidth = 165;
    private const int c_MinColumns = 4;
    private const int c_MaxColumns = 8;
    private const float c_OneRowHeight = 270;
    private const float c_TwoRowsHeight = 466;
    private const float c_OkButtonHeight = 134;
    private const float c_RewardsY = -10;
    private const float c_HiddenGuestHeight = 60;

    // Ordinary gains are shown on a small card below the currencies, where there is hardly any button.
    private const float c_CardHeight = 228;
    private const float c_CardEdge = 36;
    private const float c_DistanceFromTop = 280;
    private const float c_CardScale = 0.8f;
    private const float c_BandStretch = 4;
    private const float c_TitleWidth = 450;
    private const float c_CardTitleWidth = 300;

    private static readonly string[] s_Guests = [Species.Petalpip, Species.Hammerbob, Species.Ladlekin];

    private readonly PopIns m_PopIns = new();
    private readonly Dictionary<int, UINode> m_Tiles = [];
    private ScrollView m_Scroll = null!;
    private GridBox m_Parent = null!;
    private UINode m_Gains = null!;
    private UINode m_Rays = null!;
    private UINode m_Ribbon = null!;
    private UINode m_Band = null!;
    private UINode m_ClickText = null!;
    private UINode m_Guest = null!;
    private UINode m_Card = null!;
    private Button jumpBtn = null!;
    private Celebration? m_Celebration;
    private ParamReward? m_Param;
    private bool m_IsLarge;

    public override bool IsModeless => !m_IsLarge;

    /// <summary>The lower edge of the card with ordinary gains, counted from the middle of the screen.</summary>
    internal float CardReach => Height / 2 - c_DistanceFromTop - c_CardHeight / 2 * c_CardScale;

    protected override UINode Build()
    {
        var form = new UINode("Reward");
        m_Gains = form;
        form.Stretch();
        form.Add(new Surface("Rays", PaintRays, 0).Named("Rays").Sized(1500, 1500).AtAnchor(0.5f, 0.5f, 0, 200).As(out m_Rays));
        form.Add(new UINode("Guest", 1, 1).As(out m_Guest).AtAnchor(0.5f, 0.5f));
        var title = Ui.Text(Texts.Get("UI/Reward/AllYours"), Role.Label, 0.5f);
        title.FontSize = Theme.BannerSize;
        form.Add(
            new Surface("Band", PaintBand, 20) { IsWindowWide = true }
                .Sized(0, c_OneRowHeight)
                .AtAnchor(0.5f, 0.5f)
                .As(out m_Band)
        );
        // So its ends stay out of sight while the form grows.
        m_Band.LocalScale = new Vector3(c_BandStretch, 1, 1);
        form.Add(Ui.Panel().Named("Card").As(out m_Card).AtAnchor(0.5f, 0.5f));
        form.Add(
            new Surface("Ribbon", Surfaces.Ribbon, 50) { Color = Theme.Title }
                .Sized(c_TitleWidth, 72)
                .AtAnchor(0.5f, 0.5f, 0, 190)
                .With(title.Stretched(60, 8, 60, 0))
                .As(out m_Ribbon)
        );
        form.Add(BuildRewards().Sized(690, 300).AtAnchor(0.5f, 0.5f, 0, c_RewardsY));
        form.Add(
            Ui.Text(Texts.Get("Common/ClickContinue"), Role.Label, 0.5f)
                .WithBackground()
                .Named("ClickText")
                .Sized(350, 40)
                .AtAnchor(0.5f, 0.5f)
                .As(out m_ClickText)
        );
        form.Add(new Button().OnClicked(JumpOnClick).As(out jumpBtn).Stretched());
        return AnimatePanel(form);
    }

    /// <summary>The same form as a celebration that fills the screen. The gains are on its sheet, below the reasons for them.</summary>
    protected Celebration Celebrate(Scenery scenery, params ReadOnlySpan<UINode> reasons)
    {
        m_Celebration = new Celebration(scenery, Texts.Get("UI/Reward/AllYours"), OkButton(), [.. reasons, BuildRewards().Flexible()]);
        m_Parent.MainAlign = Align.Center;
        m_Celebration.Add(new Button().OnClicked(JumpOnClick).As(out jumpBtn).StretchedOverWindow(c_OkButtonHeight));
        return m_Celebration;
    }

    /// <summary>Called when the gains are shown. Celebrations fill in their reasons here.</summary>
    protected virtual void SetOverrideInfo(ParamReward param) { }

    protected override void OnOpen(object? userData)
    {
        var param = (ParamReward)userData!;
        var rewards = RewardInfoManager.Merge(param.list ?? []);
        m_IsLarge = m_Celebration != null || rewards.Count > 4 || rewards.Exists(static reward => QualityOf(reward) >= (int)Quality.S);
        if (m_Celebration == null)
        {
            // Set before the form opens, because its opening and closing animations start from this position and scale.
            m_Gains.LocalScale = new Vector3(m_IsLarge ? 1 : c_CardScale);
            m_Gains.AnchoredPosition = new Vector2(0, m_IsLarge ? 0 : Height / 2 - c_DistanceFromTop);
        }

        base.OnOpen(userData);
        if (param.extraParam is ParamReward_MainTask { guideID: not GuideID.None } task)
        {
            GameEntry.UIPopupMgr.AddPopup(task.guideID, isLowPriority: true);
        }

        m_Param = param;
        InitRewardList(rewards);
        WhileOpen.Follow(static it => Screen.Resized += it, static it => Screen.Resized -= it, () => Arrange(rewards.Count));
        if (m_Celebration == null && m_IsLarge)
        {
            ShowDecorations();
        }

        if (IsModeless)
        {
            // Not at once, because a press that was meant for something else would close the card before the player has seen it.
            WhileOpen.Delay(c_ReactionSeconds, () => WhileOpen.EachFrame(CloseIfPressedOutside));
            WhileOpen.Run(CloseForNextPopup());
            WhileOpen.Delay(c_MaxOpenSeconds, Close);
        }
        else
        {
            Effects.PlayInForm("Common/CongratEff", this, new Vector2(0, 190));
        }

        jumpBtn.ActiveSelf = true;
        WhileOpen.Delay(animatorTime, HideJumpBtn);
        SetOverrideInfo(param);
        param.onShow?.Invoke();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        var param = m_Param;
        m_Param = null;
        foreach (var (configId, tile) in m_Tiles)
        {
            param?.Places[configId] = tile.ToWorld(Vector2.Zero);
        }

        m_Tiles.Clear();
        base.OnClose(isShutdown, userData);
        if (!isShutdown)
        {
            param?.onClose?.Invoke();
            Guides.Instance.CheckNewUserGuide_CloseRewardInfoForm();
            RewardInfoManager.ShowNext();
        }
    }

    private void ShowDecorations()
    {
        m_Guest.DestroyChildren();
        m_Guest.Add(new ElfView(s_Guests[Random.Shared.Next(s_Guests.Length)], ElfBody.Cute, 300).AtAnchor(0.5f, 0));
        WhileOpen.EachFrame(ShowClickText);
        WhileOpen.EachFrame(() => m_Rays.LocalEulerAngles = new Vector3(0, 0, (float)(Clock.Now * 8 % 360)));
    }

    // Closes the card early if another form is waiting, so that a new level or a letter is shown now, and not in the middle of later moves.
    private IEnumerator<Wait> CloseForNextPopup()
    {
        yield return Wait.Seconds(c_ReadingSeconds);
        yield return Wait.Until(static () => GameEntry.UIPopupMgr is { HasNext: true, CanInterrupt: true });
        Close();
    }

    private void InitRewardList(List<CommonRewardInfo> list)
    {
        List<CommonRewardInfo> rewards = [.. list.OrderByDescending(QualityOf).ThenBy(static reward => reward.configId)];
        m_Parent.DestroyChildren();
        m_PopIns.Clear();
        m_Scroll.Offset = 0;
        Arrange(rewards.Count);
        for (int i = 0; i < rewards.Count; i++)
        {
            AddTile(rewards[i], animationTime + intervalTime * i);
        }
    }

    private void Arrange(int count)
    {
        // The band is as wide as the window. In a wide one the rows are about equal, so that no gain stands alone.
        int most =
            m_Celebration == null
                ? Math.Clamp((int)(Screen.Width / Screen.UIScale / c_RewardWidth), c_MinColumns, c_MaxColumns)
                : c_MinColumns;
        int rows = Math.Max(1, (count + most - 1) / most);
        m_Parent.Columns = Math.Max(Math.Clamp(count, 1, c_MinColumns), (count + rows - 1) / rows);
        // A list without need to scroll lets taps through to the mask.
        m_Scroll.IsPressTarget = rows > 2;
        if (m_Celebration != null)
        {
            return;
        }

        float height = c_CardHeight;
        if (m_IsLarge)
        {
            height = rows > 1 ? c_TwoRowsHeight : c_OneRowHeight;
        }

        m_Ribbon.Sized(m_IsLarge ? c_TitleWidth : c_CardTitleWidth, 72);
        m_Rays.ActiveSelf = m_Guest.ActiveSelf = m_Band.ActiveSelf = m_IsLarge;
        m_ClickText.ActiveSelf = false;
        m_Card.ActiveSelf = !m_IsLarge;
        m_Scroll.SizeDelta = new Vector2(m_Parent.Columns * c_RewardWidth, rows > 1 ? 372 : 176);
        m_Band.SizeDelta = m_Band.SizeDelta with { Y = height };
        m_Card.SizeDelta = new Vector2(MathF.Max(m_Ribbon.Width, m_Scroll.SizeDelta.X) + c_CardEdge, height);
        if (IsModeless)
        {
            jumpBtn.Sized(m_Card.SizeDelta.X, height).AtAnchor(0.5f, 0.5f);
        }
        else
        {
            jumpBtn.Stretched();
        }

        m_Ribbon.AnchoredPosition = new Vector2(0, height / 2 + 6);
        m_Guest.AnchoredPosition = new Vector2(0, height / 2 - c_HiddenGuestHeight);
        m_ClickText.AnchoredPosition = new Vector2(0, -height / 2 - 50);
    }

    private ScrollView BuildRewards()
    {
        m_Parent = Ui.Grid(136, 170);
        m_Parent.Gap = c_RewardWidth - 136;
        // The names are wider than the pictures.
        m_Parent.Padding = new Padding(m_Parent.Gap / 2, 0);
        return m_Scroll = Ui.Scroll(m_Parent);
    }

    // Gains without a quality come last.
    private static int QualityOf(CommonRewardInfo reward)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return tables.GetConfigIdType(reward.configId) is ConfigIdType.CurrencyId or ConfigIdType.ElfId or ConfigIdType.ItemId
            ? (int)tables.GetItemQuality(reward.configId)
            : -1;
    }

    // The first tap ends the animations. If they are over already, a tap anywhere closes the form.
    private void JumpOnClick()
    {
        if (m_Celebration == null && m_PopIns.IsDone)
        {
            Close();
            return;
        }

        jumpBtn.ActiveSelf = m_Celebration == null;
        m_Celebration?.Finish();
        m_PopIns.Finish();
    }

    // Only when the next tap closes the form: the first one may be needed to end the animations.
    private void ShowClickText() => m_ClickText.ActiveSelf = !IsShielded && (m_PopIns.IsDone || !jumpBtn.ActiveSelf);

    // A card has no mask to tap.
    private void HideJumpBtn() => jumpBtn.ActiveSelf = IsModeless;

    private void AddTile(CommonRewardInfo reward, float delay)
    {
        var tile = m_Parent.Add(new UINode("Item", 136, 170));
        m_Tiles[reward.configId] = tile;
        var look = new CommonEntityUIItemParams
        {
            ConfigId = reward.configId,
            EntityNum = reward.Count,
            Parent = tile,
            IsClickable = m_IsLarge,
            IsShowQualityBg = true,
            IsShowEntityName = true,
            isShowQualityEffect = true,
            TxtEntityNumFontSize = 24,
            effectDelayShow = delay,
            AnchoredPosition = new Vector2(0, 14),
            TxtEntityNameColor = Theme.Ink,
            IsShowTxtEntityNameOutline = false,
            TxtEntityNameOffsetMin = new Vector2(-12, -34),
            TxtEntityNameOffestMax = new Vector2(12, 0),
        };
        WhileOpen.OpenUISubView(UISubViewId.CommonEntityUIItem, look);
        m_PopIns.Add(tile, delay);
    }

    private static void PaintBand(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawRect(rect.Left, rect.Top, rect.Width, rect.Height + 14, Pen.Fill(Theme.Plum.Fade(0.25f)));
        canvas.DrawRect(rect, Pen.Fill(Theme.FrameDark));
        canvas.DrawRect(rect.Left, rect.Top + 3, rect.Width, rect.Height - 6, Pen.Fill(Theme.Frame));
        canvas.DrawRect(
            rect.Left,
            rect.Top + 13,
            rect.Width,
            rect.Height - 26,
            Pen.VerticalGradient(rect, Theme.Paper, Theme.PaperDeep.Lighten(0.25f))
        );
    }

    private static void PaintRays(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        for (int i = 0; i < 14; i++)
        {
            canvas.DrawTurned(
                rect.MidX,
                rect.MidY,
                i * 360f / 14,
                () =>
                {
                    using var ray = Pen.RoundedPolygon(0, 0, 0, -95, -rect.Height / 2, 95, -rect.Height / 2);
                    canvas.DrawPath(ray, Pen.RadialGradient(0, 0, rect.Height / 2, Theme.Lamp.Fade(0.42f), Theme.Lamp.Fade(0)));
                }
            );
        }
    }
}
