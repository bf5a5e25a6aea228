namespace Vantry.Game;

/// <summary>Shows one text letter by letter. A tap completes it, and the next one closes the form.</summary>
public abstract class ImageTextForm : UGuiForm
{
    private const float charDelay = 0.1f;

    private readonly Typewriter m_Typewriter = new(charDelay);

    protected abstract Text targetText { get; }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The form needs the id of a story with a text. Otherwise it closes at once.
        if (
            userData is not PlotStoryParams param
            || GameEntry.ConfigTable.Tables.DTPlot.GetOrDefault(param.StoryId) is not { Dialogue: not "" } line
        )
        {
            WhileOpen.Delay(0, Close);
            return;
        }

        m_Typewriter.Type(WhileOpen, targetText, Texts.Get(line.Dialogue));
    }

    protected Button SkipButton() =>
        new Button("skipButton") { Sound = 0 }
            .OnClicked(SkipTyping)
            .Stretched();

    private void SkipTyping()
    {
        if (m_Typewriter.IsTyping)
        {
            m_Typewriter.Finish();
        }
        else
        {
            Close();
        }
    }
}

/// <summary>A text below a picture.</summary>
public sealed class SpecImageTextForm : ImageTextForm
{
    private Text m_Text = null!;

    protected override Text targetText => m_Text;

    protected override UINode Build() =>
        Ui.Stack(
                Backdrops.Picture("PackageBigImg1/workshop"),
                Ui.Picture("Activity/ClawMachine/wwj_wwj_1", 640).AtAnchor(0.5f, 0.5f, 0, 170),
                Ui.Panel()
                    .Sized(690, 300)
                    .AtAnchor(0.5f, 0, 0, 90)
                    .With(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_Text).Stretched(52, 40, 52, 40)),
                SkipButton()
            )
            .Stretched();
}

/// <summary>A text on a black background.</summary>
public sealed class BlackImageTextForm : ImageTextForm
{
    private Text m_Text = null!;

    protected override Text targetText => m_Text;

    protected override UINode Build()
    {
        var form = Ui.Stack(
                new Backdrop("Dark", Theme.Veil, static (canvas, rect) => canvas.DrawRect(rect, Pen.Fill(Theme.Veil.WithAlpha(255)))),
                Ui.Paragraph("", Role.Heading, 0.5f).As(out m_Text).Sized(610, 500).AtAnchor(0.5f, 0.5f),
                SkipButton()
            )
            .Stretched();
        m_Text.Color = Theme.Cream;
        return form;
    }
}
