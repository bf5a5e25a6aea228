namespace Vantry.Game;

/// <summary>
/// The base of every form: its row, the mask behind it, currencies above it, music, sounds and the motion of its panel. A form is called
/// like its <see cref="Config.UIFormId"/>.
/// </summary>
public abstract class UGuiForm : UIForm
{
    public const int DepthFactor = 100, UIGroupDepthFactor = 5000;

    /// <summary>Stops the music.</summary>
    private const int c_NoMusic = 10000;
    private const int c_Click = 10000;
    private const float c_ColumnWidth = 150, c_ColumnDrop = 34, c_TopHeightOfSafeArea = 60, c_CloseTime = 0.1f, c_Surprise = 0.3f;

    // A hasty second tap mustn't say yes again while the form closes, nor one that was on its way before the form came up.
    private readonly UINode m_ClosingMask = new("ClosingMask") { IsTarget = true };
    private readonly List<int> m_CommonCurrencyOrPropsColumnIds = [];
    private int m_LastMusicConfigId, m_MaskSerialId;
    private Owned? m_Surprise;

    public UIFormId UIFormId { get; private set; }
    public DRUIForm DRUIForm { get; private set; } = null!;
    public int Depth { get; private set; }

    /// <summary>The counters above the form, to which gains fly.</summary>
    public List<CommonCurrencyOrPropsColumn> m_CommonCurrencyOrPropsColumns { get; } = [];

    /// <summary>It goes by itself in a moment, dims nothing, and keeps no touch from the map.</summary>
    public bool IsGlance
    {
        get;
        protected set
        {
            field = value;
            m_ClosingMask.ActiveSelf &= !value;
        }
    }

    /// <summary>The panel that comes and goes with a motion; none for forms that just appear.</summary>
    protected UINode? targetObject { get; set; }
    protected UIAnimator.AnimationType animationType { get; set; }
    protected UIAnimator.Direction directionType { get; set; }
    protected float duration { get; set; } = 0.5f;
    protected Ease easeType { get; set; } = Eases.OutBack;
    protected UIAnimator? FormAnimator { get; private set; }

    /// <summary>When the opening motion has ended.</summary>
    protected Action? OpenAnimCallBack { get; set; }

    /// <summary>What a jump into this form brought along, such as the tab to open.</summary>
    protected List<int> UICurrentListJump { get; } = [];

    /// <summary>Where the currencies stand; in the form itself, if nowhere else.</summary>
    protected UINode? m_CurrencyOrPropsColumnParent { get; set; }

    /// <summary>A tap beside the form.</summary>
    public virtual void UIMaskClose() => Close();

    /// <summary>Closes the form as a player does, with its motion.</summary>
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
        m_Surprise?.End();
        m_ClosingMask.ActiveSelf = true;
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

    /// <summary>Plays a sound of the interface; 0 is a click.</summary>
    public static void PlayUISound(int uiSoundId) => GameEntry.Sound.PlayUISound(uiSoundId == 0 ? c_Click : uiSoundId);

    public static void OnSwitchTabSound() => PlayUISound(c_Click);

    /// <summary>How much at the top a notch may cover.</summary>
    public static float GetTopHeightOfSafeArea() => c_TopHeightOfSafeArea;

    /// <summary>Moves something out of the notch's way.</summary>
    public static void SetTransDisplay(Node node) => node.LocalPosition -= new Vector3(0, GetTopHeightOfSafeArea(), 0);

    /// <summary>Opens a panel in the form with a motion of its own: <c>OpenAniPanel(new UIAnimator(panel) { Type = ... })</c>.</summary>
    protected static UIAnimator OpenAniPanel(UIAnimator animator, Action? onDone = null)
    {
        animator.PlayOpen(onDone);
        return animator;
    }

    protected static void CloseAniPanel(UIAnimator? animator, Action? onDone = null)
    {
        if (animator != null)
        {
            (animator.Duration, animator.EaseType) = (c_CloseTime, Eases.Linear);
            animator.PlayClose(onDone);
        }
    }

    /// <summary>
    /// Keeps the open form as it would be if it were opened now: shows it anew after something has happened, as soon as no finger lies on it.
    /// </summary>
    /// <param name="concerns">Whether this one matters here.</param>
    protected void Follow<T>(Action show, Func<T, bool>? concerns = null) where T : GameEvent<T>, new()
    {
        Owned? waiting = null;
        WhileOpen.Subscribe<T>(e =>
        {
            if (waiting is { IsAlive: true } || concerns?.Invoke(e) == false)
            {
                return;
            }
            waiting = WhileOpen.EachFrame(() =>
            {
                if (!Input.IsDown && !Input.WentUp)
                {
                    waiting!.End();
                    show();
                }
            });
        });
    }

    /// <summary>What a form has below it that only tells something.</summary>
    protected FaceButton OkButton() => Ui.Button(Texts.Get("Common/Btn/Confirm"), Theme.Go, Close).Named("BtnConfirm");

    /// <summary>Makes the content a panel that opens and closes with a motion.</summary>
    protected UINode PopUp(UINode panel)
    {
        targetObject = panel;
        return panel;
    }

    protected override void OnInit(object? userData)
    {
        UIFormId = Enum.Parse<UIFormId>(Name);
        DRUIForm = GameEntry.ConfigTable.Tables.DTUIForm.GetByAssetName(Name)!;
        Add(m_ClosingMask.Over());
    }

    protected override void OnOpen(object? userData)
    {
        m_ClosingMask.ActiveSelf = !IsTapped && UIGroup.Name is (nameof(UIGroupId.Default) or nameof(UIGroupId.Dialog));
        if (m_ClosingMask.ActiveSelf)
        {
            m_Surprise = WhileOpen.Tween(0, 1, c_Surprise, static _ => { }).OnRealTime().OnComplete(() => m_ClosingMask.ActiveSelf = false);
        }
        if (!DRUIForm.MaskUnble)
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
        TakeJump(ChannelListManager.Instance);
        // However it left.
        Alpha = 1;
        if (IsPlace)
        {
            Alpha = 0;
            WhileOpen.Tween(0, 1, c_CloseTime, alpha => Alpha = alpha).OnRealTime();
        }
        if (targetObject != null)
        {
            FormAnimator = OpenAniPanel(new UIAnimator(targetObject)
            {
                Type = animationType, SlideDirection = directionType, Duration = duration, EaseType = easeType
            }, OpenAnimCallBack);
        }
    }

    protected override void OnLeave()
    {
        if (IsPlace)
        {
            Afterimage.Leave(this, c_CloseTime);
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            GameEntry.UIPopupMgr.CloseCurrentPopup(DRUIForm);
            FormAnimator?.CleanUp();
            PlayMusic(m_LastMusicConfigId);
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

    /// <summary>Shows the currencies that this form always has.</summary>
    protected void ShowCurrencyDisplay()
    {
        var row = DRUIForm;
        SetCurrencyDisplay(row.CurrencyDisplay, row.AnchorMin ?? default, row.AnchorMax ?? default, row.OffsetCoordinate ?? default);
    }

    /// <summary>Shows these currencies in a row above the form, in place of others.</summary>
    protected internal void SetCurrencyDisplay(IReadOnlyList<int> currencies, Vector2 anchorMin, Vector2 anchorMax, Vector2 offset)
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
                (CurrencyType)currencies[i], parent, anchorMin, anchorMax, place, m_CommonCurrencyOrPropsColumns.Add);
            m_CommonCurrencyOrPropsColumnIds.Add(GameEntry.UISubView.OpenUISubView(UISubViewId.CommonCurrencyOrPropsColumn, column));
        }
    }

    protected internal void ClearCurrencyDisplay()
    {
        m_CommonCurrencyOrPropsColumnIds.ForEach(id => GameEntry.UISubView.TryCloseUISubView(id));
        m_CommonCurrencyOrPropsColumnIds.Clear();
        m_CommonCurrencyOrPropsColumns.Clear();
    }

    // Fills the screen, and has no motion of its own.
    private bool IsPlace => targetObject == null && GetBelow<Place>() != null;

    // The next form that opens is the one that a jump led to.
    private void TakeJump(ChannelListManager jumps)
    {
        UICurrentListJump.AddRange(jumps.CurrentListJump);
        jumps.CurrentListJump.Clear();
        if (jumps.CurrentGuideIDJump is not GuideID.None and var guide)
        {
            jumps.CurrentGuideIDJump = GuideID.None;
            GuideManager.Instance.CheckGuide(guide, GuideID.ModelGuide_Shop);
        }
    }
}
