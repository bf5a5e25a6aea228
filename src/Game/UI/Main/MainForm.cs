/*
 * Moves the HUD around the player's maps in and out. Build stacks four stretched regions, which
 * subclasses fill through the protected properties; OnOpen subscribes to form and animation events
 * and starts the first slide in. PlayOpenAnim and PlayOutAnim both drive Slide and share
 * m_Sequence, so each calls KillAnim before it starts. A form opening in the Default group sends
 * the regions out and holds pop-ups back; once that group is idle they return, and pop-ups go on.
 */
namespace Vantry.Game;

/// <summary>
/// What frames the player's maps: four regions that slide out of the way together when a form opens, and back when the last one has closed.
/// </summary>
public abstract class MainForm : UGuiForm
{
    private const float c_SlideTime = 0.5f;
    private readonly UINode m_SafeAreaContainer = new("SafeArea"), m_Top = new("Top"), m_Bottom = new("Bottom"), m_Left = new("Left"), m_Right = new("Right");
    private UINode m_BtnShowUI = null!;
    private Owned? m_Sequence;
    /// <summary>
    /// True during the slide in, its waiting time included, so that OnFormClosed doesn't start it
    /// anew. The slide out leaves it false.
    /// </summary>
    private bool m_IsAnimPlaying;

    /// <summary>Out of the way, for a form or for a story.</summary>
    public bool IsOut { get; private set; }

    protected UINode Top => m_Top;
    protected UINode Bottom => m_Bottom;
    protected UINode Left => m_Left;
    protected UINode Right => m_Right;

    public void PlayOpenAnim(float frontInterval)
    {
        KillAnim();
        (m_SafeAreaContainer.ActiveSelf, m_IsAnimPlaying, m_BtnShowUI.ActiveSelf) = (true, true, false);
        // Puts the regions outside before the wait, or they would stand in place until the slide
        // begins.
        Slide(1);
        m_Sequence = WhileOpen.Sequence().AppendInterval(frontInterval).Append(WhileOpen.Tween(1, 0, c_SlideTime, Slide).SetEase(Eases.OutBack)).OnComplete(() =>
        {
            // IsOut stays true until the regions are back in place, and pop-ups are let go only
            // then.
            m_IsAnimPlaying = IsOut = false;
            GameEntry.CameraManager.ProhibitZooming = false;
            UpdatePopup(true);
        });
    }

    public void PlayOutAnim()
    {
        KillAnim();
        // The container goes inactive only after the slide, so the movement can be seen.
        m_Sequence = WhileOpen.Tween(0, 1, c_SlideTime, Slide).SetEase(Eases.InQuad).OnComplete(() => (m_SafeAreaContainer.ActiveSelf, IsOut) = (false, true));
    }

    /// <summary>Lets pop-ups come, or keeps them waiting.</summary>
    public static void UpdatePopup(bool isShow)
    {
        GameEntry.UIPopupMgr.SetPopupStatus(isShow);
        if (isShow)
        {
            GameEntry.UIPopupMgr.TryShowNextPopup();
        }
    }

    protected override UINode Build()
    {
        m_SafeAreaContainer.Stretch();
        foreach (var region in (ReadOnlySpan<UINode>)[m_Left, m_Right, m_Bottom, m_Top])
        {
            region.Stretch();
            m_SafeAreaContainer.Add(region);
        }
        var form = new UINode("Hud");
        form.Stretch();
        form.Add(m_SafeAreaContainer);
        // The show button hangs on the form itself: inside the container it would be switched off
        // together with the regions. The hide button sits in the left region and slides away with
        // it.
        m_BtnShowUI = form.Add(Eyes("BtnShowUI", () => PlayOpenAnim(0)).Hidden());
        m_Left.Add(Eyes("BtnHideUI", OnBtnHideUI));
        return form;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        WhileOpen.Subscribe(OpenUIFormSuccessEventArgs.EventId, OnFormOpened);
        WhileOpen.Subscribe(CloseUIFormCompleteEventArgs.EventId, OnFormClosed);
        WhileOpen.Subscribe<PlayOpenAnimEventArgs>(_ => PlayOpenAnim(0));
        WhileOpen.Subscribe<PlayCloseAnimEventArgs>(_ => PlayOutAnim());
        // Waits 1.2 and slides for 0.5, so the regions stand after 1.7.
        PlayOpenAnim(1.2f);
    }

    // For looking at the island alone.
    private static Button Eyes(string name, Action clicked) =>
        new Button(name).OnClicked(clicked).Sized(56, 56).At(0, 1, 10, -134).With(Ui.Picture("HUD/hide", 46).At(0.5f, 0.5f));

    private void OnBtnHideUI()
    {
        UpdatePopup(false);
        PlayOutAnim();
        m_BtnShowUI.ActiveSelf = true;
    }

    /// <summary>
    /// Only forms in the Default group move the regions; those in other groups leave them where
    /// they are.
    /// </summary>
    private static bool IsPopup(UIGroup group) => group.Name == nameof(UIGroupId.Default);

    private void OnFormOpened(object? sender, GameEventArgs args)
    {
        if (IsPopup(((OpenUIFormSuccessEventArgs)args).UIForm.UIGroup))
        {
            UpdatePopup(false);
            PlayOutAnim();
        }
    }

    private void OnFormClosed(object? sender, GameEventArgs args)
    {
        // With two forms open, closing the first changes nothing, because the group isn't idle
        // yet.
        if (!m_IsAnimPlaying && IsPopup(((CloseUIFormCompleteEventArgs)args).UIGroup) && GameEntry.UI.IsIdle(UIGroupId.Default))
        {
            PlayOpenAnim(0);
        }
    }

    // 0 in place, 1 outside.
    private void Slide(float away)
    {
        // At 0.5 the top is 125 up and the bottom 230 down. OutBack overshoots, so on the way in
        // the value dips below 0 and the regions pass their places slightly before settling.
        m_Top.AnchoredPosition = new Vector2(0, 250 * away);
        m_Bottom.AnchoredPosition = new Vector2(0, -460 * away);
        m_Left.AnchoredPosition = new Vector2(-250 * away, 0);
        m_Right.AnchoredPosition = new Vector2(250 * away, 0);
    }

    private void KillAnim()
    {
        m_Sequence?.End();
        m_IsAnimPlaying = false;
    }
}
