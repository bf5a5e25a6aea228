using System.Diagnostics;

namespace Vantry.Game;

/// <summary>Shows the announcements: a letter for each, and a list of all.</summary>
public sealed class AnnouncementForm : UGuiForm
{
    private const float c_BodyWidth = 546;
    private const float c_TabWidth = 206;
    private const float c_Width = 700;
    private const float c_HeaderHeight = 190;
    private const float c_FooterHeight = 182;
    private const float c_MinBodyHeight = 190;
    private const float c_MaxBodyHeight = 620;
    private const float c_LinkHeight = 76;

    private UINode m_Window = null!;
    private UINode m_ContentLayout = null!;
    private UINode m_NotNotice = null!;
    private ScrollView m_Container = null!;
    private ScrollView m_AnnouncementRect = null!;
    private Image m_Image = null!;
    private Text m_TxtTitle = null!;
    private Text m_TxtContent = null!;
    private TextButton m_BtnJumpLink = null!;
    private int m_CurrIndex = -1;

    // Identifies the picture that is being loaded for the current announcement.
    private object? m_TransferData;
    private Action? m_OnClose;

    private static List<AnnouncementInfo> Infos => AnnouncementMgr.Instance.AnnouncementInfos;

    protected override UINode Build()
    {
        m_ContentLayout = Ui.Stack(
                Ui.Scroll(Ui.Paragraph().As(out m_TxtContent), new Image().As(out m_Image)).As(out m_AnnouncementRect).AtAnchor(0, 1),
                Ui.Button("", Theme.Calm, OnBtnJumpLink).As(out m_BtnJumpLink).Sized(c_BodyWidth, 62).AtAnchor(0, 0)
            )
            .AtAnchor(0.5f, 1, 0, -c_HeaderHeight);
        var letter = new Surface("Letter", SocialSurfaces.Letter, 24) { IsPressTarget = true }
            .Stretched(30, 70, 30)
            .With(
                Ui.Paragraph("", Role.Heading).As(out m_TxtTitle).FromTopLeft(47, 66, 380, 92),
                new Surface("Stamp", SocialSurfaces.Stamp, 8) { Color = Theme.Sea }
                    .FromTopLeft(478, 40, 122, 134)
                    .With(new Portrait($"Elf/{Species.Lilybell}").Stretched(15, 17, 15, 25)),
                new Surface("Postmark", SocialSurfaces.Postmark, 4) { Color = Theme.Dusk }.FromTopLeft(392, 104, 150, 84),
                m_ContentLayout,
                Ui.Text(Texts.Get("UI/Announcement/NoNews"), Role.Soft, 0.5f).As(out m_NotNotice).Stretched(0, 90, 0, c_HeaderHeight)
            );
        m_Container = new ScrollView(false).Stretched(26, 20, 26, 30);
        // The padding leaves room for the selected tab, which is larger.
        ((LinearBox)m_Container.Content).Padding = new Padding(4, 8);
        ((LinearBox)m_Container.Content).Gap = 12;
        m_Window = new UINode("Window", c_Width, c_MaxBodyHeight).With(
            letter,
            new Surface("Envelope", SocialSurfaces.Envelope) { IsPressTarget = true }
                .Sized(c_Width, 150)
                .AtAnchor(0.5f, 0)
                .With(m_Container),
            Ui.Ribbon(Texts.Get("UI/Announcement/Title"), 330, Theme.BannerSize).AtAnchor(0.5f, 1, 0, 28),
            new CloseButton().OnClicked(Close).AtAnchor(1, 1, -4, 14)
        );
        return AnimatePanel(m_Window.AtAnchor(0.5f, 0.5f));
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        // Selects the first tab after the animation, unless the player has already chosen one.
        OpenAnimCallBack = () => Select(Math.Max(m_CurrIndex, 0));
    }

    protected override void OnOpen(object? userData)
    {
        m_OnClose = userData as Action;
        m_NotNotice.ActiveSelf = Infos.Count == 0;
        m_ContentLayout.ActiveSelf = m_Container.ActiveSelf = Infos.Count > 0;
        m_Container.Offset = 0;
        m_TxtTitle.ActiveSelf = Infos.Count > 0;
        var group = new ToggleGroup();
        for (int i = 0; i < Infos.Count; i++)
        {
            int index = i;
            var tab = m_Container.Content.Add(new Tab(Markup.Escape(Infos[i].title)) { Group = group }.Sized(c_TabWidth - 4, 62));
            tab.Changed += isOn => Select(isOn ? index : m_CurrIndex);
        }

        m_CurrIndex = -1;
        float height = Infos.Select(HeightOf).Append(c_MinBodyHeight).Max();
        m_Window.Sized(c_Width, c_HeaderHeight + height + c_FooterHeight);
        m_ContentLayout.Sized(c_BodyWidth, height);
        if (Infos.Count > 0)
        {
            // The text was last used to measure the announcements.
            ShowText(Infos[0]);
        }

        base.OnOpen(userData);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_TransferData = null;
        ShowPicture(null);
        m_Container.Content.DestroyChildren();
        var onClose = m_OnClose;
        m_OnClose = null;
        if (!isShutdown)
        {
            onClose?.Invoke();
        }

        base.OnClose(isShutdown, userData);
    }

    // The paper has the height of the longest announcement. The heights of pictures aren't known yet.
    private float HeightOf(AnnouncementInfo info)
    {
        ShowText(info);
        float text = m_AnnouncementRect.Content.Measure(c_BodyWidth).Y + (LinkOf(info.jump_url) == null ? 0 : c_LinkHeight);
        return LinkOf(info.url) == null ? MathF.Min(text, c_MaxBodyHeight) : c_MaxBodyHeight;
    }

    private void ShowText(AnnouncementInfo info)
    {
        m_TxtTitle.Value = Markup.Escape(info.title);
        m_TxtContent.Value = Markup.Escape(info.content);
    }

    private void Select(int index)
    {
        if (index == m_CurrIndex || Infos.Count == 0)
        {
            return;
        }

        m_CurrIndex = index;
        ((Tab)m_Container.Content.Children[index]).SetSilently(true);
        var info = Infos[index];
        ShowText(info);
        m_BtnJumpLink.ActiveSelf = LinkOf(info.jump_url) != null;
        m_BtnJumpLink.Label = Markup.Escape(info.jump_title ?? "");
        m_AnnouncementRect.SizeDelta = new Vector2(
            c_BodyWidth,
            m_ContentLayout.SizeDelta.Y - (m_BtnJumpLink.ActiveSelf ? c_LinkHeight : 0)
        );
        m_AnnouncementRect.Offset = 0;
        ShowPicture(null);
        m_TransferData = null;
        if (LinkOf(info.url) is { } picture)
        {
            object tag = new();
            m_TransferData = tag;
            Http.GetFile(
                picture.AbsoluteUri,
                file =>
                {
                    // The player may have selected another announcement while the picture was loading.
                    if (m_TransferData == tag)
                    {
                        ShowPicture(ObjectUtility.BytesToTexture(file));
                    }
                }
            );
        }
    }

    private void ShowPicture(SKImage? picture)
    {
        m_Image.Picture?.Dispose();
        m_Image.Picture = picture;
        m_Image.ActiveSelf = picture != null;
        if (picture != null)
        {
            m_Image.Sized(0, picture.Height * MathF.Min(1, c_BodyWidth / picture.Width));
        }
    }

    private void OnBtnJumpLink()
    {
        if (m_CurrIndex >= 0 && LinkOf(Infos[m_CurrIndex].jump_url) is { } link)
        {
            GameEntry.UI.OpenDialog(
                new DialogParams
                {
                    Title = Texts.Get("Common/Tips"),
                    Message = Texts.Get("UI/Announcement/AskGoTo", Markup.Escape(Infos[m_CurrIndex].jump_title ?? link.Host)),
                    OnClickConfirm = _ => Process.Start(new ProcessStartInfo(link.AbsoluteUri) { UseShellExecute = true }),
                }
            );
        }
    }

    // Only web addresses are opened, because any other could run a file on this computer.
    private static Uri? LinkOf(string? address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var link) && (link.Scheme == Uri.UriSchemeHttp || link.Scheme == Uri.UriSchemeHttps)
            ? link
            : null;
}
