/*
 * Takes a screenshot of what lies under the form and shows it in a photo frame with a share
 * button. OnOpen hides the frame, prepares the reward line and starts the capture while the form
 * is transparent. RefreshUI receives the picture, makes the form visible again and fills the
 * frame. OnBtnShare then opens ShareView on top of this form, which saves the framed picture or
 * shares a text.
 */
namespace Vantry.Game;

/// <summary>Shares a screenshot of what the player has just seen.</summary>
public sealed class ShareForm : UGuiForm
{
    private const float c_Width = 440;
    private const float c_Height = 740;
    /// <summary>
    /// The captured area is 704 by 1184, which is 440 and 740 times 1.6. It has the proportions of
    /// the 440 by 740 Cut, so the picture fills Cut without bars although its aspect is preserved.
    /// </summary>
    private const float c_CaptureScale = 1.6f;

    private UINode m_ShareImg = null!;
    private UINode m_Photo = null!;
    private UINode m_Img_reward = null!;
    private UINode m_ShareItemImg = null!;
    private UINode m_btn_Share = null!;
    private UINode m_Cut = null!;
    private Text m_ShareText = null!;
    private Image m_ShareRawImg = null!;

    protected override UINode Build() =>
        Ui.Box(
                Screen.DesignSize.X,
                Screen.DesignSize.Y,
                new UINode("ShareImg")
                    .As(out m_ShareImg)
                    .FromTopLeft(
                        (Screen.DesignSize.X - c_Width * c_CaptureScale) / 2,
                        56,
                        c_Width * c_CaptureScale,
                        c_Height * c_CaptureScale
                    ),
                new UINode("Photo")
                    .As(out m_Photo)
                    .FromTopLeft((Screen.DesignSize.X - c_Width) / 2 - 30, 150, c_Width + 60, c_Height + 230)
                    .With(
                        Ui.Panel(false).Stretched(),
                        new UINode("Cut") { ClipsChildren = true }
                            .As(out m_Cut)
                            .FromTopLeft(30, 30, c_Width, c_Height)
                            .With(
                                new Image { PreserveAspect = true }
                                    .As(out m_ShareRawImg)
                                    .Stretched()
                            ),
                        new UINode("Reward")
                            .As(out m_Img_reward)
                            .FromTopLeft(30, c_Height + 42, c_Width, 50)
                            .With(
                                new UINode("Item").As(out m_ShareItemImg).FromTopLeft(0, 0, 110, 48),
                                Ui.Text("", Role.Note).As(out m_ShareText).FromTopLeft(120, 6, c_Width - 120, 36)
                            ),
                        Ui.Button(Texts.Get("UI/Share/ShowAround"), Theme.Go, OnBtnShare)
                            .As(out m_btn_Share)
                            .FromTopLeft(50, c_Height + 112, c_Width - 40, 84),
                        new CloseButton().Named("BtnClose").AtAnchor(1, 1, 14, 18).OnClicked(Close)
                    )
            )
            .AtAnchor(0.5f, 0.5f);

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Photo.ActiveSelf = false;
        m_Img_reward.ActiveSelf = false;
        // Without a row or a reward, the reward line stays hidden. Otherwise it is filled at once,
        // but appears only when the answer says that the reward hasn't been taken.
        if (GameEntry.ConfigTable.Tables.DTShare.GetOrDefault(Share.Picture) is { ShareReward: { } reward } share)
        {
            m_ShareText.Value = Texts.Get(share.RewardTxt);
            m_ShareItemImg.DestroyChildren();
            m_ShareItemImg.Add(Ui.Pill(UIExtension.GetUIEntityAssetName(reward.ID), $"+{reward.Num}"));
            RegularSignInMgr.Notify_ACTIVITY_POINT_SHARE_INFO(isTaken => m_Img_reward.ActiveSelf = !isTaken, Share.Picture, WhileOpen);
        }

        // The form and its veil aren't in the screenshot.
        Alpha = 0;
        ToolsManager.Capture(m_ShareImg, RefreshUI);
    }

    private void RefreshUI(SKImage? picture)
    {
        // The capture may finish after the form has closed, and then nothing may be shown any
        // more.
        if (!Available)
        {
            return;
        }

        Alpha = 1;
        m_ShareRawImg.Sprite = picture.ToSprite(0.5f, 0.5f);
        m_Photo.ActiveSelf = true;
        // Without a picture there is nothing to share, so the button goes, while the frame and its
        // close button stay.
        m_btn_Share.ActiveSelf = m_ShareRawImg.Sprite != null;
    }

    /// <summary>
    /// The empty list means that no elves are shared, so ShareView counts the reward once and shows
    /// it only if it hasn't been taken. m_Cut limits the saved picture to the screenshot, without
    /// the frame, the reward line and the buttons.
    /// </summary>
    private void OnBtnShare() =>
        WhileOpen.OpenUISubView(
            UISubViewId.ShareView,
            new ShareParam(this, Share.Picture, [], () => m_Img_reward.ActiveSelf = false, m_Cut)
        );
}
