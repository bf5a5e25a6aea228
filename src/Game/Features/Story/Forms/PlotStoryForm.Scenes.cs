/*
 * Builds the nodes for a story's scenes and switches between them according to the SceneType of
 * each line. Build runs first and fills m_Scenes, the list from which ShowOnly activates the nodes
 * it is given and deactivates the rest. The story's progress then calls Show, which stops the
 * former speaker, picks background and nodes, and hands the words to Type or ShowDialog. A choice
 * types nothing: its buttons call OnOptionSelected, which moves the story on.
 */
namespace Vantry.Game;

// How each kind of line is shown.
public sealed partial class PlotStoryForm
{
    /// <summary>
    /// Seconds before the text box appears, while the background grows. ShowDialog uses the value
    /// only for the first box since opening, so a UIDialog line that comes after a Monologue line
    /// gets no approach.
    /// </summary>
    private const float c_ApproachTime = 1;
    private const float c_OptionStep = 150;
    /// <summary>
    /// In the inset, this shrinks an item's picture from 660 by 460 to 264 by 184.
    /// </summary>
    private const float c_ThingScale = 0.4f;

    private UINode[] m_Scenes = [];
    private UINode InnermonologuePlot = null!;
    private UINode NarrationPlot = null!;
    private UINode VoiceOverPlot = null!;
    private UINode BlackPlot = null!;
    private UINode InSetPlot = null!;
    private UINode SpecImageTextPlot = null!;
    private UINode AnimPlot = null!;
    private UINode m_SelectedPlot = null!;
    private LinearBox m_Pieces = null!;
    private Text NarratioText = null!;
    private Text VoiceOverTxt = null!;
    private Text m_TxtBlackContent = null!;
    private Text InSetPlotTxt = null!;
    private Image InSetPlotImg = null!;

    protected override UINode Build()
    {
        var form = BuildStory(
            [new UINode().As(out InnermonologuePlot).Stretched(), new UINode().As(out AnimPlot).Stretched()],
            [
                Ui.Stack(Page().With(Ui.Paragraph("", Role.Heading, 0.5f).As(out NarratioText).Stretched(52, 44, 52, 44)))
                    .As(out NarrationPlot)
                    .Stretched(),
                Ui.Stack(
                        new Surface("Veil", Shade)
                            .AtAnchor(0.5f, 0)
                            .Sized(750, 360)
                            .With(Ui.Paragraph("", Role.Heading, 0.5f).As(out VoiceOverTxt).Stretched(60, 110, 60, 60))
                    )
                    .As(out VoiceOverPlot)
                    .Stretched(),
                Ui.Stack(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_TxtBlackContent).Sized(610, 500).AtAnchor(0.5f, 0.5f))
                    .As(out BlackPlot)
                    .Stretched(),
                Ui.Stack(
                        new Image().As(out InSetPlotImg).Sized(660, 460).AtAnchor(0.5f, 0.5f, 0, 190),
                        Page().With(Ui.Paragraph("", Role.Heading, 0.5f).As(out InSetPlotTxt).Stretched(52, 44, 52, 44))
                    )
                    .As(out InSetPlot)
                    .Stretched(),
                Ui.Stack(Ui.Column().As(out m_Pieces).Sized(620, 900).AtAnchor(0.5f, 0.5f)).As(out SpecImageTextPlot).Stretched(),
            ],
            [
                // Around the choices, a tap must not reach the form behind the story.
                new UINode { IsPressTarget = true }
                    .As(out m_SelectedPlot)
                    .Stretched(),
            ]
        );
        // Filled after BuildStory, because that call creates m_ImagePlotMask, m_ImageDialogBg,
        // m_Stage and m_ObjDialogBox. A new scene node must be listed here as well, or ShowOnly
        // would neither show nor hide it.
        m_Scenes =
        [
            m_ImagePlotMask,
            m_ImageDialogBg,
            InnermonologuePlot,
            AnimPlot,
            m_Stage,
            NarrationPlot,
            VoiceOverPlot,
            BlackPlot,
            InSetPlot,
            SpecImageTextPlot,
            m_ObjDialogBox,
            m_SelectedPlot,
        ];
        m_TxtBlackContent.Color = VoiceOverTxt.Color = Theme.Cream;
        m_Pieces.MainAlign = Align.Center;
        m_Pieces.Gap = 40;
        return form;
    }

    /// <summary>Shows a line of the story or of a side story.</summary>
    private void Show(DRPlot line)
    {
        string text = WordsOf(line);
        // This matters for lines that only type: when their text ends, OnTyped would otherwise
        // still act on the figure of an earlier line.
        EndTalking();
        // Set before ShowDialog, which sizes and places new speakers by it. The setter also moves
        // the skip button, as a scale below 1 makes the form a hint.
        SpeakerScale = line.SceneType == SceneType.GuideDialog ? c_SmallSpeakerScale : 1;
        // A tap can't skip a choice.
        m_BtnContinue.ActiveSelf = line.SceneType != SceneType.ChoiceDialog;
        switch (line.SceneType)
        {
            // Must stand before the plain UIDialog case, which covers these lines too. With no
            // speaker, picture or place, the words go into the narration page instead of the
            // dialog box.
            case SceneType.UIDialog when line is { SpeakerID: 0, SpeakerPic: "", SpeakerPlace: 0 }:
                ShowBehindDialog(line.SceneBg);
                ShowOnly(true, m_ImageDialogBg, NarrationPlot);
                Type(NarratioText, text);
                break;
            case SceneType.UIDialog:
                ShowBehindDialog(line.SceneBg);
                ShowOnly(true, m_ImageDialogBg, m_Stage, m_ObjDialogBox);
                ShowDialog(line, hasRoles: true, c_ApproachTime);
                break;
            case SceneType.GuideDialog:
                // No background is activated, so what lies behind the form stays visible around
                // the small speaker.
                ShowOnly(true, m_Stage, m_ObjDialogBox);
                ShowDialog(line, hasRoles: false, 0);
                break;
            case SceneType.Monologue:
                // An empty SceneBg gives a veil here, whereas ShowBehindDialog falls back to the
                // caller's place or a default scene. Choices, voice-overs and insets share this
                // node, and a background whose name is unchanged is kept rather than rebuilt.
                ShowBehind(InnermonologuePlot, line.SceneBg);
                ShowOnly(true, InnermonologuePlot, m_Stage, m_ObjDialogBox);
                ShowDialog(line, hasRoles: false, 0);
                break;
            case SceneType.ChoiceDialog:
                ShowBehind(InnermonologuePlot, line.SceneBg);
                ShowOnly(false, InnermonologuePlot, m_SelectedPlot);
                ShowSelected(line);
                break;
            case SceneType.Voiceover:
                ShowBehind(InnermonologuePlot, line.SceneBg);
                ShowOnly(false, InnermonologuePlot, VoiceOverPlot);
                Type(VoiceOverTxt, text);
                break;
            case SceneType.BlackSceneTxt:
                ShowOnly(false, m_ImagePlotMask, BlackPlot);
                Type(m_TxtBlackContent, text);
                break;
            case SceneType.InsetTxt:
                ShowBehind(InnermonologuePlot, line.SceneBg);
                ShowOnly(false, InnermonologuePlot, InSetPlot);
                InSetPlotImg.Sprite = Sprites.Find(line.ScenePic);
                // Pictures of items are drawn smaller than scenes, because they would become blurred.
                InSetPlotImg.LocalScale = new Vector3(line.ScenePic.StartsWith("Item/", StringComparison.Ordinal) ? c_ThingScale : 1);
                Type(InSetPlotTxt, text);
                break;
            case SceneType.GraphicTxt:
                ShowBehind(InnermonologuePlot, line.SceneBg);
                ShowOnly(false, InnermonologuePlot, SpecImageTextPlot);
                ShowSpecDialog(text);
                break;
            case SceneType.Animate:
                ShowBehind(AnimPlot, line.SceneBg);
                ShowOnly(false, AnimPlot);
                ShowAnimation(line);
                break;
        }
    }

    /// <summary>
    /// The value of canSkip isn't final: once the text of the last line is typed, ShowContinueHint
    /// hides the skip button even if it was shown here.
    /// </summary>
    private void ShowOnly(bool canSkip, params ReadOnlySpan<UINode> shown)
    {
        foreach (var scene in m_Scenes)
        {
            scene.ActiveSelf = shown.Contains(scene);
        }

        m_ObjSkipBtn.ActiveSelf = canSkip;
    }

    /// <summary>
    /// Each underscore starts a new card: "a_b_c" gives three, and an empty text still gives one
    /// empty card, since Split returns one empty piece. The cards go to Type in one call, because a
    /// call per card would finish the one before at once.
    /// </summary>
    private void ShowSpecDialog(string text)
    {
        m_Pieces.DestroyChildren();
        List<(Text, string)> texts = [];
        foreach (string piece in text.Split('_'))
        {
            var card = m_Pieces.Add(Ui.Card().Sized(0, 130));
            texts.Add((card.Add(Ui.Paragraph("", Role.Heading, 0.5f).Stretched(30, 14, 30, 14)), piece));
        }

        Type(texts);
    }

    private void ShowSelected(DRPlot line)
    {
        m_SelectedPlot.DestroyChildren();
        foreach (var (place, term, storyId) in OptionsOf(line))
        {
            // A ChooseAll line comes back after each side story until m_Chosen is as long as the
            // list of options. With three options and one taken, that one returns disabled and two
            // can be tapped.
            bool isChosen = m_Chosen.Contains(place);
            if (isChosen && !line.ChooseAll)
            {
                continue;
            }

            var button = Ui.Button(Texts.Get(term), isChosen ? Theme.Off : Theme.Calm, () => OnOptionSelected(place, storyId));
            button.IsEnabled = !isChosen;
            // Places count from 0 over the options that have a text, so an empty option leaves no
            // gap. Places 0, 1 and 2 get the offsets 150, 0 and -150.
            m_SelectedPlot.Add(button.Sized(600, 104).AtAnchor(0.5f, 0.5f, 0, c_OptionStep * (1 - place)));
        }
    }

    /// <summary>
    /// Has the size and position of the dialog box, so narration and inset text appear where speech
    /// does. Like that box, it is no press target.
    /// </summary>
    private static Surface Page()
    {
        var page = Ui.Panel().Sized(712, 266).AtAnchor(0.5f, 0, 0, c_BoxBottom);
        page.IsPressTarget = false;
        return page;
    }

    /// <summary>
    /// The plate starts 20 inside the node, so words set in by 60 at the sides keep 40 from its
    /// edge.
    /// </summary>
    private static void Shade(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawRoundRect(rect.Inset(20), 40, 40, Pen.Fill(Theme.Veil.Fade(0.72f)));
}
