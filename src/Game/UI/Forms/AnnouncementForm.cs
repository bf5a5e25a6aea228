/*
 * Shows the notices of AnnouncementMgr one at a time, with text, picture and link button. OnOpen
 * selects the first, or a substitute when there is none, and the tabs lead to Select as well.
 * Select keeps the notice in m_Shown and starts the download of its picture; the download's
 * callback and the link button both go by that field. OnClose clears it and then runs the action
 * that the opener may have passed as user data.
 */
namespace Vantry.Game;

/// <summary>The notice board: a tab for each notice.</summary>
public sealed class AnnouncementForm : UGuiForm
{
    private const float c_Widest = 600;
    private UINode m_Container = null!;
    private Image m_Image = null!;
    private Text m_TxtTitle = null!, m_TxtContent = null!;
    private FaceButton m_BtnJumpLink = null!;
    private ScrollView m_Scroll = null!;
    private Action? m_OnClose;
    private AnnouncementInfo? m_Shown;

    protected override UINode Build() => PopUp(Ui.Window(Texts.Say("公告"), 690, 920, Ui.Column(
        Ui.Box(0, 64).As(out m_Container),
        Ui.Text("", Role.Heading, 0.5f).As(out m_TxtTitle),
        Ui.Scroll(Ui.Paragraph().As(out m_TxtContent), new Image().As(out m_Image).Hidden()).As(out m_Scroll).Growing(),
        Ui.Button("", Theme.Calm, OnBtnJumpLink).As(out m_BtnJumpLink).Sized(0, 66)), Close).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_OnClose = userData as Action;
        var infos = AnnouncementMgr.Instance.AnnouncementInfos;
        m_Container.DestroyChildren();
        m_Container.ActiveSelf = infos.Count > 1;
        if (infos.Count > 1)
        {
            m_Container.Add(Ui.Tabs(index => Select(infos[index]), [.. infos.Select(static info => info.title)]).Over());
        }
        Select(infos.Count > 0 ? infos[0] : new AnnouncementInfo { content = Texts.Say("今天没有公告") });
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        // With this cleared, a picture that arrives after closing matches no notice and is
        // dropped.
        m_Shown = null;
        ShowPicture(null);
        // The field is emptied before the call, so a callback that opens this form again doesn't
        // lose the new action it passes.
        var onClose = m_OnClose;
        m_OnClose = null;
        if (!isShutdown)
        {
            onClose?.Invoke();
        }
    }

    private void Select(AnnouncementInfo info)
    {
        m_Shown = info;
        m_TxtTitle.Value = Markup.Escape(info.title);
        m_TxtContent.Value = Markup.Escape(info.content);
        m_BtnJumpLink.ActiveSelf = LinkOf(info.jump_url) != null;
        m_BtnJumpLink.Label = info.jump_title ?? "";
        m_Scroll.Offset = 0;
        // The last notice's picture goes at once, since the new one may have none or take a while
        // to load.
        ShowPicture(null);
        if (LinkOf(info.url) is { } picture)
        {
            Http.GetFile(picture.AbsoluteUri, file =>
            {
                // The player may have gone on to another notice by now.
                if (m_Shown == info)
                {
                    ShowPicture(ObjectUtility.BytesToTexture(file));
                }
            });
        }
    }

    private void ShowPicture(SKImage? picture)
    {
        // The form owns the picture it shows and frees it here, so whoever passes one in must not
        // use it afterwards.
        m_Image.Picture?.Dispose();
        m_Image.Picture = picture;
        m_Image.ActiveSelf = picture != null;
        if (picture != null)
        {
            // Wide pictures shrink to 600 and keep their proportions: 1200 by 800 gets a height of
            // 400. Narrower ones keep their own height.
            m_Image.Sized(0, picture.Height * MathF.Min(1, c_Widest / picture.Width));
        }
    }

    private void OnBtnJumpLink()
    {
        if (m_Shown is { } info && LinkOf(info.jump_url) is { } link)
        {
            GameEntry.UI.OpenDialog(new DialogParams
            {
                Mode = 2, Message = Texts.Say("是否跳转至{0}？", Markup.Escape(info.jump_title ?? link.Host)),
                OnClickConfirm = _ => System.Diagnostics.Process.Start(new System.Diagnostics.ProcessStartInfo(link.AbsoluteUri) { UseShellExecute = true })
            });
        }
    }

    // Opening anything else could run a file of this machine.
    private static Uri? LinkOf(string? address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var link) && (link.Scheme == Uri.UriSchemeHttp || link.Scheme == Uri.UriSchemeHttps) ? link : null;
}
