/*
 * Presents a won pillow with its name, gift code and picture, and lets the player copy the code.
 * Build creates the layout once; each OnOpen fills in the texts and starts a download through
 * Load, whose result arrives later in a callback. A picture that can't be addressed, fetched or
 * decoded leads to a tip, while the code stays usable.
 */
using Activity;

namespace Vantry.Game;

/// <summary>A pillow that was won.</summary>
/// <param name="PillowImg">The address of its picture; a relative one belongs to the game's own server.</param>
public sealed record ClawRreward(string RedemptionCode, string PillowName, int EndAt, string PillowImg)
{
    public static ClawRreward Of(ONESELF_AWARD_INFO own) => new(own.RedemptionCode, own.PillowName, own.EndAt, own.PillowImg);
}

/// <summary>Shows a pillow that was won, with its gift code.</summary>
public sealed class ClawRrewardForm : UGuiForm
{
    private const float c_PictureSize = 320;

    private Celebration m_Place = null!;
    private Text m_DataText = null!;
    private Text m_CDK = null!;
    /// <summary>
    /// Kept without markup escaping, because this exact text goes to the clipboard; only the label
    /// shows the escaped form.
    /// </summary>
    private string CDKCode = "";

    protected override UINode Build() =>
        m_Place = new Celebration(
            Scenery.Parlour,
            Texts.Get("Function/ClawMachine"),
            OkButton(),
            Ui.Paragraph("", Role.Heading, 0.5f).As(out m_DataText),
            Ui.Text("", Role.Body, 0.5f).As(out m_CDK).Sized(0, 44),
            Ui.Row(
                Ui.Spacer(),
                Ui.Button(Texts.Get("Common/Btn/Copy"), Theme.Calm, OnBtnCopyUID).Named("BtnCopy").Sized(240, 72),
                Ui.Spacer()
            )
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The form must be opened with a ClawRreward; any other type throws here.
        var prize = (ClawRreward)userData!;
        CDKCode = prize.RedemptionCode;
        m_DataText.Value = Texts.Get("UI/ClawMainchView/CongratulationsOWp", Markup.Escape(prize.PillowName));
        m_CDK.Value = Texts.Get("UI/ClawMainchView/CDKTxt") + Markup.Escape(CDKCode);
        // The form removes the picture of the last prize when it closes, so each prize gets a new one.
        var image = new Image { Name = "m_Image" }.Sized(c_PictureSize);
        m_Place.Show(image.AtAnchor(0.5f, 0));
        m_Place.Number = 0;
        Load(prize, image);
    }

    private void Load(ClawRreward prize, Image image)
    {
        void Fail() => TipsForm.ShowMessage(Texts.Get("UI/ClawMainchView/ImgUnLoad"));
        // A relative address is combined with the server's base address, while an absolute one
        // replaces the base entirely.
        if (!Uri.TryCreate(new Uri(AccountCtrl.GetHttpUrl(PackageConfigurationManager.TestServerIndex)), prize.PillowImg, out var address))
        {
            Fail();
            return;
        }

        Http.GetFile(
            address.AbsoluteUri,
            picture =>
            {
                // The form may have closed, or moved on to another prize, during the download.
                // Each Load holds its own image, so a late answer can't land in the picture of a
                // newer prize.
                if (image.IsDestroyed)
                {
                    return;
                }

                if (ObjectUtility.BytesToSprite(picture) is { } sprite)
                {
                    image.Sprite = sprite;
                    Log.Info("图片加载并设置成功");
                }
                else
                {
                    Fail();
                }
            },
            _ => Fail()
        );
    }

    private void OnBtnCopyUID() =>
        CommonUtility.SetClipboardData(CDKCode, static () => TipsForm.ShowMessage(Texts.Get("UI/ClawMainchView/Tip/CDKCopy")));
}
