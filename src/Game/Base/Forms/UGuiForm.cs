namespace Vantry.Game;

/// <summary>
/// The base of every form. It handles what a form's row describes: the mask, the currencies, the music, the sounds and the animation. The
/// name of a form's class is its <see cref="Config.UIFormId"/>.
/// </summary>
public abstract class UGuiForm : UIForm
{
    public const int DepthFactor = 100;
    public const int UIGroupDepthFactor = 5000;

    /// <summary>The id that stops the music.</summary>
    private const int c_NoMusic = 10000;
    private const float c_ColumnWidth = 164;
    private const float c_ColumnDrop = 34;
    private const float c_TopHeightOfSafeArea = 60;
    private const float c_CloseSeconds = 0.1f;
    private const float c_ShieldSeconds = 0.3f;
    private const float c_PopupShieldSeconds = 0.7f;

    // Catches touches while the form is closing, and for a moment after the form has opened by itself, because they were meant for something else.
    private readonly UINode m_ClosingMask = new("ClosingMask") { IsPressTarget = true };
    private readonly List<int> m_CommonCurrencyOrPropsColumnIds = [];
    private int m_LastMusicConfigId;
    private int m_MaskSerialId;
    private Owned? m_ShieldTimer;

    public UIFormId UIFormId { get; private set; }
    public DRUIForm DRUIForm { get; private set; } = null!;
    public int Depth { get; private set; }

    /// <summary>The currencies above the form. Gains fly to them.</summary>
    public List<CommonCurrencyOrPropsColumn> m_CommonCurrencyOrPropsColumns { get; } = [];

    /// <summary>Whether taps are still caught that may have been meant for something else.</summary>
    protected bool IsShielded => m_ClosingMask.ActiveSelf;

    /// <summary>Whether the player can go on while the form is open. It then has no mask, and the buttons around the map stay.</summary>
    public virtual bool IsModeless => false;

    /// <summary>Whether the form belongs to the present map, and closes when the player visits another player's map.</summary>
    public virtual bool ClosesWithMap => false;

    /// <summary>Whether Escape closes the form even if it has no close button. It then does the same as a tap beside the form.</summary>
    public virtual bool ClosesOnEscape => DRUIForm is { MaskUnble: false, MaskCloseUnble: false };

    /// <summary>The panel that is animated when the form opens and closes; null for forms without an animation.</summary>
    protected UINode? targetObject { get; set; }
    protected UIAnimator.AnimationType animationType { get; set; }
    protected UIAnimator.Direction directionType { get; set; }
    protected float duration { get; set; } = 0.5f;
    protected Ease easeType { get; set; } = Eases.OutBack;
    protected UIAnimator? FormAnimator { get; private set; }

    /// <summary>Called when the opening animation has ended.</summary>
    protected Action? OpenAnimCallBack { get; set; }

    /// <summary>Data from the jump that has opened the form, such as the tab to show.</summary>
    protected List<int> UICurrentListJump { get; } = [];

    /// <summary>The node for the currencies; null for the form itself.</summary>
    protected UINode? m_CurrencyOrPropsColumnParent { get; set; }

    /// <summary>Whether the form only shows a message. Taps on the close button of a form below then pass through it.</summary>
    protected virtual bool IsHint => UIGroup.Name == nameof(UIGroupId.Tips);

    /// <summary>Whether the form's music goes on when it closes, because the next place brings its own.</summary>
    protected virtual bool KeepsMusicOnClose => false;

    /// <summary>Whether the player has just pressed beside the form. Forms above it, such as its own dialogs, don't count as beside it.</summary>
    protected bool IsPressedOutside =>
        Input.WasPressedThisFrame && !(Framework.Get<Pointers>().TopNodeAt(Input.MousePosition)?.GetInParent<UGuiForm>()?.Depth >= Depth);

    // Whether the player has probably opened or closed the form.
    private static bool IsByClick => Framework.Get<Pointers>().TryExtendClick();

    // Whether the form's own music is playing. If not, a form below was closed first, and has restored the music from before both.
    private bool IsOwnMusicOn => SoundExtension.MusicConfigId == (DRUIForm.Music == c_NoMusic ? 0 : DRUIForm.Music);

    // Whether the form belongs to a group that takes taps. Forms of the other groups are behind these, or only show something.
    private bool TakesTaps => UIGroup.Name is nameof(UIGroupId.Default) or nameof(UIGroupId.Dialog);

    // Whether the form fills the screen and has no animation of its own.
    private bool IsPlace => targetObject == null && GetInChildren<ScenePage>() != null;

    public override void Pick(Vector2 point, List<UINode> found)
    {
        int count = found.Count;
        base.Pick(point, found);
        if (count > 0 && found.Count > count && found[count - 1] is CloseButton && IsHint)
        {
            found.RemoveRange(count, found.Count - count);
        }
    }

    /// <summary>Called for a tap beside the form.</summary>
    public virtual void UIMaskClose() => Close();

    /// <summary>Closes the form with its animation.</summary>
    public virtual void Close()
    {
        if (!Available)
        {
            return;
        }

        if (FormAnimator == null)
        {
            GameEntry.UI.CloseUIForm(this);
            return;
        }

        m_ShieldTimer?.End();
        m_ClosingMask.ActiveSelf = !IsModeless;
        CloseAniPanel(FormAnimator, () => GameEntry.UI.CloseUIForm(this));
    }

    public static void PlayMusic(int musicConfigId)
    {
        if (musicConfigId == c_NoMusic)
        {
            GameEntry.Sound.StopMusic();
        }
        else if (musicConfigId != 0)
        {
            GameEntry.Sound.TryPlayMusic(musicConfigId);
        }
    }

    /// <summary>Plays a sound of the interface; 0 for a click.</summary>
    public static void PlayUISound(int uiSoundId) => GameEntry.Sound.PlayUISound(uiSoundId == 0 ? SoundId.Tap : uiSoundId);

    public static void OnSwitchTabSound() => PlayUISound(SoundId.Tap);

    /// <summary>The height at the top of the screen that a notch may cover.</summary>
    public static float GetTopHeightOfSafeArea() => c_TopHeightOfSafeArea;

    /// <summary>Moves a node down, out of the area that a notch may cover.</summary>
    public static void SetTransDisplay(Node node) => node.LocalPosition -= new Vector3(0, GetTopHeightOfSafeArea(), 0);

    /// <summary>Opens a panel inside the form with an animation: <c>OpenAniPanel(new UIAnimator(panel) { Type = ... })</c>.</summary>
    protected static UIAnimator OpenAniPanel(UIAnimator animator, Action? onDone = null)
    {
        animator.PlayOpen(onDone);
        return animator;
    }

    protected static void CloseAniPanel(UIAnimator? animator, Action? onDone = null)
    {
        if (animator != null)
        {
            animator.Duration = c_CloseSeconds;
            animator.EaseType = Eases.Linear;
            animator.PlayClose(onDone);
        }
    }

    /// <summary>
    /// Updates the open form after each event of a type, so that it always shows what it would if it were opened now. It waits while a finger is down.
    /// </summary>
    /// <param name="concerns">Whether an event matters to this form; null if all do.</param>
    protected void Follow<T>(Action show, Func<T, bool>? concerns = null)
        where T : GameEvent<T>, new() => WhileOpen.Follow(show, concerns);

    /// <summary>Calls <paramref name="end"/> when the player closes a form below this message.</summary>
    protected void EndWithFormBelow(Action end)
    {
        Button.AnyClicked += OnAnyClicked;
        WhileOpen.OnEnd(() => Button.AnyClicked -= OnAnyClicked);

        void OnAnyClicked(Button button)
        {
            if (button is CloseButton && IsHint)
            {
                end();
            }
        }
    }

    /// <summary>Closes a modeless form when the player goes on with something else. Has to be called in each frame.</summary>
    protected void CloseIfPressedOutside()
    {
        if (IsPressedOutside)
        {
            // Without its animation, because the thing that the player presses may be waiting for the form to close.
            GameEntry.UI.CloseUIForm(this);
        }
    }

    /// <summary>The button that closes a form which only informs.</summary>
    protected TextButton OkButton() => Ui.Button(Texts.Get("Common/Btn/Confirm"), Theme.Go, Close).Named("BtnConfirm");

    /// <summary>Lets the form open and close with an animation of this panel.</summary>
    protected UINode AnimatePanel(UINode panel)
    {
        targetObject = panel;
        return panel;
    }

    protected override void OnInit(object? userData)
    {
        UIFormId = Enum.Parse<UIFormId>(Name);
        DRUIForm = GameEntry.ConfigTable.Tables.DTUIForm.GetByAssetName(Name)!;
        Add(m_ClosingMask.Stretched());
    }

    protected override void OnOpen(object? userData)
    {
        ShieldFromHastyTaps();
        if (!DRUIForm.MaskUnble && !IsModeless)
        {
            m_MaskSerialId = GameEntry.UISubView.OpenUISubView(UISubViewId.MaskInstance, new MaskParam(this, DRUIForm));
        }

        ShowCurrencyDisplay();
        if (DRUIForm.Music != 0)
        {
            m_LastMusicConfigId = SoundExtension.MusicConfigId;
            PlayMusic(DRUIForm.Music);
        }

        if (DRUIForm.OpenAudio != 0)
        {
            GameEntry.Sound.PlayUISound(DRUIForm.OpenAudio);
        }

        ApplyPendingJump(ChannelListManager.Instance);
        PlayOpenAnimation();
    }

    protected override void OnClosing()
    {
        if (IsPlace || IsModeless)
        {
            Afterimage.FadeOutCopy(this, c_CloseSeconds);
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            GameEntry.UIPopupMgr.CloseCurrentPopup(DRUIForm);
            if (TakesTaps && !IsModeless && !IsByClick)
            {
                BlockTapsBelow();
            }

            FormAnimator?.CleanUp();
            PlayMusic(KeepsMusicOnClose || !IsOwnMusicOn ? 0 : m_LastMusicConfigId);
            if (DRUIForm.CloseAudio != 0)
            {
                GameEntry.Sound.PlayUISound(DRUIForm.CloseAudio);
            }

            GameEntry.Event.Fire(this, CloseUGuiFormEventArgs.Create(UIFormId));
        }

        UICurrentListJump.Clear();
        m_LastMusicConfigId = 0;
        GameEntry.UISubView.TryCloseUISubView(m_MaskSerialId);
        m_MaskSerialId = 0;
        ClearCurrencyDisplay();
    }

    protected override void OnDepthChanged(int uiGroupDepth, int depthInUIGroup) =>
        Depth = uiGroupDepth * UIGroupDepthFactor + depthInUIGroup * DepthFactor;

    /// <summary>Shows the currencies of the form's row.</summary>
    protected void ShowCurrencyDisplay()
    {
        var row = DRUIForm;
        SetCurrencyDisplay(row.CurrencyDisplay, row.AnchorMin ?? default, row.AnchorMax ?? default, row.OffsetCoordinate ?? default);
    }

    /// <summary>Replaces the currencies above the form.</summary>
    public void SetCurrencyDisplay(IReadOnlyList<int> currencies, Vector2 anchorMin, Vector2 anchorMax, Vector2 offset)
    {
        if (currencies.Count == 0)
        {
            return;
        }

        ClearCurrencyDisplay();
        var parent = m_CurrencyOrPropsColumnParent ?? this;
        float drop = c_ColumnDrop + (DRUIForm.ScreenAdapterUnable ? 0 : GetTopHeightOfSafeArea());
        for (int i = 0; i < currencies.Count; i++)
        {
            var place = new Vector2(offset.X + i * c_ColumnWidth, offset.Y - drop);
            var column = new CommonCurrencyOrPropsColumnParam(
                (CurrencyType)currencies[i],
                parent,
                anchorMin,
                anchorMax,
                place,
                m_CommonCurrencyOrPropsColumns.Add
            );
            m_CommonCurrencyOrPropsColumnIds.Add(GameEntry.UISubView.OpenUISubView(UISubViewId.CommonCurrencyOrPropsColumn, column));
        }
    }

    public void ClearCurrencyDisplay()
    {
        m_CommonCurrencyOrPropsColumnIds.ForEach(id => GameEntry.UISubView.TryCloseUISubView(id));
        m_CommonCurrencyOrPropsColumnIds.Clear();
        m_CommonCurrencyOrPropsColumns.Clear();
    }

    private void ShieldFromHastyTaps()
    {
        float shieldSeconds = GetShieldSeconds();
        if (TakesTaps && !IsModeless)
        {
            // A text field behind the form must not get what the player types from now on.
            Pointers.Focused = null;
        }

        m_ClosingMask.ActiveSelf = shieldSeconds > 0 && TakesTaps && !IsModeless;
        if (m_ClosingMask.ActiveSelf)
        {
            m_ShieldTimer = WhileOpen
                .Tween(0, 1, shieldSeconds, static _ => { })
                .RunInRealTime()
                .OnComplete(() => m_ClosingMask.ActiveSelf = false);
        }
    }

    // How long the form takes no taps after opening. It takes them at once if the player has opened it.
    private float GetShieldSeconds()
    {
        if (GameEntry.UIPopupMgr.CurrentUIPopupParams?.DRUIForm == DRUIForm)
        {
            return c_PopupShieldSeconds;
        }

        return IsByClick ? 0 : c_ShieldSeconds;
    }

    private void PlayOpenAnimation()
    {
        // Reset, because the form may have been closed while it was fading.
        Alpha = 1;
        if (IsPlace)
        {
            Alpha = 0;
            WhileOpen.Tween(0, 1, c_CloseSeconds, alpha => Alpha = alpha).RunInRealTime();
        }

        if (targetObject != null)
        {
            FormAnimator = OpenAniPanel(
                new UIAnimator(targetObject)
                {
                    Type = animationType,
                    SlideDirection = directionType,
                    Duration = duration,
                    EaseType = easeType,
                },
                OpenAnimCallBack
            );
        }
    }

    // When a form closes by itself, the next tap may still have been meant for it, so what is below doesn't get it.
    private void BlockTapsBelow()
    {
        var shield = UIGroup.Node.Add(new UINode("ClosingMask") { IsPressTarget = true }.Stretched());
        Scope.Program.Tween(0, 1, c_ShieldSeconds, static _ => { }).RunInRealTime().OnComplete(shield.Destroy);
    }

    // The first form that opens after a jump takes its data.
    private void ApplyPendingJump(ChannelListManager jumps)
    {
        UICurrentListJump.AddRange(jumps.CurrentListJump);
        jumps.CurrentListJump.Clear();
        var guide = jumps.CurrentGuideIDJump;
        if (guide != GuideID.None)
        {
            jumps.CurrentGuideIDJump = GuideID.None;
            Guides.Instance.CheckGuide(guide, GuideID.ModelGuide_Shop);
        }
    }
}
