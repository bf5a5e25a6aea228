namespace Vantry.Game;

/// <summary>
/// The base of every form: its row, the mask behind it, currencies above it, music, sounds and the motion of its panel. A form is called like its
/// <see cref="Config.UIFormId"/>.
/// </summary>
public abstract class UGuiForm : UIForm
{
    public const int DepthFactor = 100, UIGroupDepthFactor = 5000;

    /// <summary>Stops the music.</summary>
    private const int c_NoMusic = 10000;

    private readonly List<int> m_CommonCurrencyOrPropsColumnIds = [];
    private int m_LastMusicConfigId, m_MaskSerialId;

    public UIFormId UIFormId { get; private set; }
    public DRUIForm DRUIForm { get; private set; } = null!;
    public int Depth { get; private set; }

    /// <summary>The counters above the form, to which gains fly.</summary>
    public List<CommonCurrencyOrPropsColumn> m_CommonCurrencyOrPropsColumns { get; } = [];

    /// <summary>The panel that comes and goes with a motion; none for forms that just appear.</summary>
    protected UINode? targetObject { get; set; }
    protected UIAnimator.AnimationType animationType { get; set; }
    protected UIAnimator? FormAnimator { get; private set; }

    /// <summary>When the opening motion has ended.</summary>
    protected Action? OpenAnimCallBack { get; set; }

    protected virtual UINode CurrencyParent => this;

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
        (FormAnimator.Duration, FormAnimator.EaseType) = (0.1f, Eases.Linear);
        FormAnimator.PlayClose(() => GameEntry.UI.CloseUIForm(this));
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
    }

    protected override void OnOpen(object? userData)
    {
        if (!DRUIForm.MaskUnble)
        {
            m_MaskSerialId = GameEntry.UISubView.OpenUISubView(UISubViewId.MaskInstance, new MaskParam(this, DRUIForm));
        }
        SetCurrencyDisplay(DRUIForm.CurrencyDisplay);
        if (DRUIForm.Music != 0)
        {
            m_LastMusicConfigId = SoundExtension.MusicConfigId;
            PlayMusic(DRUIForm.Music);
        }
        if (DRUIForm.OpenAudio != 0)
        {
            GameEntry.Sound.PlayUISound(DRUIForm.OpenAudio);
        }
        if (targetObject != null)
        {
            FormAnimator = new UIAnimator(targetObject) { Type = animationType };
            FormAnimator.PlayOpen(OpenAnimCallBack);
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
        m_LastMusicConfigId = 0;
        GameEntry.UISubView.TryCloseUISubView(m_MaskSerialId);
        m_MaskSerialId = 0;
        ClearCurrencyDisplay();
    }

    protected override void OnDepthChanged(int uiGroupDepth, int depthInUIGroup) => Depth = uiGroupDepth * UIGroupDepthFactor + depthInUIGroup * DepthFactor;

    /// <summary>Shows these currencies in a row above the form.</summary>
    protected void SetCurrencyDisplay(IReadOnlyList<int> currencies)
    {
        ClearCurrencyDisplay();
        for (int i = 0; i < currencies.Count; i++)
        {
            var offset = DRUIForm.OffsetCoordinate ?? default;
            m_CommonCurrencyOrPropsColumnIds.Add(GameEntry.UISubView.OpenUISubView(UISubViewId.CommonCurrencyOrPropsColumn, new CommonCurrencyOrPropsColumnParam(
                (CurrencyType)currencies[i], CurrencyParent, DRUIForm.AnchorMin ?? default, DRUIForm.AnchorMax ?? default,
                new Vector2(offset.X + i * 150, offset.Y - 34 - (DRUIForm.ScreenAdapterUnable ? 0 : 60)), m_CommonCurrencyOrPropsColumns.Add)));
        }
    }

    private void ClearCurrencyDisplay()
    {
        m_CommonCurrencyOrPropsColumnIds.ForEach(id => GameEntry.UISubView.TryCloseUISubView(id));
        m_CommonCurrencyOrPropsColumnIds.Clear();
        m_CommonCurrencyOrPropsColumns.Clear();
    }
}
