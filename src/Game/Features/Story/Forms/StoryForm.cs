namespace Vantry.Game;

/// <summary>
/// The base class of forms that tell a story line by line, with the speaker, the text box, and buttons to go on and to skip.
/// </summary>
public abstract class StoryForm : UGuiForm
{
    protected const float c_BoxBottom = 60;
    protected const float c_SmallSpeakerScale = 0.5f;
    protected const float c_ReactionSeconds = 0.4f;
    private const string c_SceneFolder = "PackageBigImg1/";
    private const string c_DefaultScene = "hgd_dh_bg";
    private const float c_NearScale = 1.5f;
    private const float c_BoxTop = 330;
    private const float c_HiddenFeetHeight = 100;
    private const float c_MinSpeakerX = 175;
    private const float c_MaxSpeakerX = 250;
    private const float c_HintSkipButtonX = -94;

    private readonly Speaker?[] m_SpeakerLists = new Speaker?[2];
    private readonly UINode[] m_Expressions = new UINode[2];
    private readonly Typewriter m_Typewriter;
    private UINode m_SpeakerNameBg = null!;
    private Text m_TxtSpeakerName = null!;
    private Text m_TxtConversationContent = null!;
    private Image RolePic = null!;
    private Speaker? m_Talking;
    private bool m_IsFirstBox;
    private Owned? m_Inviting;

    protected StoryForm() => m_Typewriter = new Typewriter(onEnd: OnTyped);

    protected PlotStoryParams? Param { get; private set; }
    protected UINode m_ImagePlotMask { get; private set; } = null!;
    protected UINode m_ImageDialogBg { get; private set; } = null!;
    protected UINode m_Stage { get; private set; } = null!;
    protected UINode m_ObjDialogBox { get; private set; } = null!;
    protected UINode m_BtnContinue { get; private set; } = null!;
    protected UINode m_ObjSkipBtn { get; private set; } = null!;
    protected Text m_TxtContinue { get; private set; } = null!;
    private UINode m_Continue = null!;

    /// <summary>The size of the speakers. Those who explain something are small, and stand aside, so that it can be seen.</summary>
    protected float SpeakerScale
    {
        get;
        set
        {
            field = value;
            // If a form is explained, the button is beside that form's X. Otherwise the X would be below the finger as soon as the button
            // disappears.
            m_ObjSkipBtn.AtAnchor(1, 1, IsHint ? c_HintSkipButtonX : -20, -26);
        }
    } = 1;

    /// <summary>Whether the current line is the last.</summary>
    protected abstract bool IsLastLine { get; }

    // Small speakers explain a form, which stays open behind them.
    protected override bool IsHint => SpeakerScale < 1;

    /// <summary>Builds the parts that all stories share.</summary>
    /// <param name="scenes">Nodes behind the speakers.</param>
    /// <param name="panels">Further text boxes.</param>
    /// <param name="choices">Nodes above the button that goes on.</param>
    protected UINode BuildStory(UINode[] scenes, UINode[] panels, UINode[] choices)
    {
        m_ImagePlotMask = Night().Named(nameof(m_ImagePlotMask));
        m_ImageDialogBg = new UINode(nameof(m_ImageDialogBg)).Stretched();
        m_Stage = new UINode(nameof(m_Stage)).Stretched().With(new Image().As(out RolePic).Sized(300));
        for (int i = 0; i < m_Expressions.Length; i++)
        {
            m_Expressions[i] = m_Stage.Add(new Surface("Speech", PageSurfaces.SpeechBubble, 34) { Variant = i }.Sized(124, 112));
        }

        m_TxtContinue = Ui.Text("", Role.Note, 0.5f).Stretched(14, 0, 14);
        // The hint has a background of its own, because the picture behind it may have any colour.
        m_Continue = new Surface("Pill", PageSurfaces.Pill).Sized(230, 40).AtAnchor(0.5f, 0, 0, 10).With(m_TxtContinue);
        m_BtnContinue = new TapArea(nameof(m_BtnContinue)) { Sound = 0 }
            .OnClicked(ClickContinueBtn)
            .Stretched();
        m_ObjSkipBtn = Ui.Button(Texts.Get("Common/Btn/Skip"), Theme.Calm, Close)
            .Named(nameof(m_ObjSkipBtn))
            .Sized(112, 60)
            .AtAnchor(1, 1, -20, -26);
        return Ui.Stack([
                m_ImagePlotMask,
                m_ImageDialogBg,
                .. scenes,
                m_Stage,
                .. panels,
                BuildDialogBox(),
                m_Continue,
                m_BtnContinue,
                .. choices,
                m_ObjSkipBtn,
            ])
            .Stretched();
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Param = userData as PlotStoryParams;
        m_IsFirstBox = true;
        m_ImagePlotMask.ActiveSelf = true;
        m_Continue.ActiveSelf = m_ObjSkipBtn.ActiveSelf = m_ObjDialogBox.ActiveSelf = m_Stage.ActiveSelf = false;
        m_ImageDialogBg.LocalScale = Vector3.One;
        EndWithFormBelow(Close);
        Param?.OnOpenComplete?.Invoke();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_Typewriter.Finish();
        m_Inviting = null;
        for (int side = 0; side < m_SpeakerLists.Length; side++)
        {
            PutSpeaker(side, 0, "", isLookingRight: false, null);
        }

        m_ImageDialogBg.DestroyChildren();
        m_ObjDialogBox.LocalScale = Vector3.One;
        var param = Param;
        Param = null;
        if (!isShutdown)
        {
            param?.OnCloseComplete?.Invoke();
        }
    }

    /// <summary>Completes the current line, or goes on to the next.</summary>
    protected void ClickContinueBtn()
    {
        if (m_Typewriter.IsTyping)
        {
            m_Typewriter.Finish();
        }
        else if (m_Inviting == null)
        {
            OnContinue();
        }
    }

    /// <summary>Called for a tap after the line is complete.</summary>
    protected abstract void OnContinue();

    protected void Type(Text field, string text) => Type([(field, text)]);

    protected void Type(IReadOnlyList<(Text Field, string Text)> texts)
    {
        m_Typewriter.Finish();
        m_Inviting?.End();
        m_Inviting = null;
        m_Typewriter.Type(WhileOpen, texts);
    }

    protected static string WordsOf(DRPlot line) => line.Dialogue == "" ? "" : Texts.Get(line.Dialogue);

    /// <summary>Stops the speaker's mouth.</summary>
    protected void EndTalking()
    {
        m_Talking = null;
        m_Continue.ActiveSelf = false;
    }

    /// <summary>Shows the place in which a line is spoken: a painted scene, or the one that the caller has given.</summary>
    protected void ShowBehindDialog(string scene)
    {
        if (scene != "" || Param?.Place is not { } place)
        {
            ShowBehind(m_ImageDialogBg, scene == "" ? c_DefaultScene : scene);
        }
        else if (place.Parent != m_ImageDialogBg)
        {
            m_ImageDialogBg.DestroyChildren();
            m_ImageDialogBg.Add(place.Stretched());
        }
    }

    /// <summary>Shows a painted scene, or the map behind a veil.</summary>
    protected static void ShowBehind(UINode place, string scene)
    {
        string name = "Scene" + scene;
        if (place.ChildCount > 0 && place.Children[0].Name == name)
        {
            return;
        }

        place.DestroyChildren();
        place.Add((scene == "" ? Night(0.5f) : Backdrops.Picture(c_SceneFolder + scene)).Named(name));
    }

    /// <param name="hasRoles">Whether figures are shown, too.</param>
    /// <param name="wait">Seconds before the text box appears, while the camera approaches.</param>
    protected void ShowDialog(DRPlot line, bool hasRoles, float wait, Action? onBox = null)
    {
        bool isRight = line.SpeakerPlace == 2;
        ShowSpeakers(line, isRight, hasRoles);
        m_TxtSpeakerName.Value = line.SpeakerName == "" ? "" : Texts.Get(line.SpeakerName);
        m_SpeakerNameBg.ActiveSelf = line.SpeakerPlace is 1 or 2 && m_TxtSpeakerName.Value != "";
        m_SpeakerNameBg.AtAnchor(isRight ? 1 : 0, 1, isRight ? -28 : 28, 32);
        if (m_IsFirstBox)
        {
            m_IsFirstBox = false;
            m_ObjDialogBox.LocalScale = Vector3.Zero;
            if (wait > 0)
            {
                WhileOpen.Own(m_ImageDialogBg.ScaleTo(c_NearScale, wait).SetEase(Eases.OutQuad));
            }

            WhileOpen.Delay(
                wait,
                () =>
                {
                    m_ObjDialogBox.ScaleTo(1, 0.35f).SetEase(Eases.OutBack);
                    onBox?.Invoke();
                }
            );
        }

        Type(m_TxtConversationContent, WordsOf(line));
        m_Talking?.SetTalking(true);
    }

    protected static Backdrop Night(float depth = 1) =>
        new($"Night {depth}", Theme.Veil.Fade(depth), (canvas, rect) => canvas.DrawRect(rect, Pen.Fill(Theme.Veil.Fade(depth))));

    private UINode BuildDialogBox()
    {
        var box = Ui.Panel().Named(nameof(m_ObjDialogBox)).Sized(712, 266).AtAnchor(0.5f, 0, 0, c_BoxBottom);
        m_ObjDialogBox = box;
        box.IsPressTarget = false;
        return box.With(
            Ui.Paragraph("", Role.Heading).As(out m_TxtConversationContent).Stretched(46, 52, 46, 44),
            new Surface("NamePlate", NamePlate, 10)
                .As(out m_SpeakerNameBg)
                .Sized(266, 62)
                .With(Ui.OutlinedText("", 28, Theme.Title.Darken(0.55f)).As(out m_TxtSpeakerName).Stretched(16, 8, 16, 2)),
            new Surface("Onward", Onward, 6).Sized(40, 32).AtAnchor(1, 0, -42, 28).Bobbing(7, 0.4f)
        );
    }

    // The speaker leaves with the line. Figures stay until others take their places.
    private void ShowSpeakers(DRPlot line, bool isRight, bool hasRoles)
    {
        RolePic.Sprite = line is { SpeakerID: 0, SpeakerPic: not "" } ? Sprites.Find(line.SpeakerPic) : null;
        RolePic.AtAnchor(0.5f, 0, isRight ? 180 : -180, c_BoxTop);
        if (line.SpeakerID != 0)
        {
            PutSpeaker(isRight ? 1 : 0, line.SpeakerID, line.Role1Act, !isRight, null);
            PutSpeaker(isRight ? 0 : 1, 0, "", isLookingRight: false, null);
        }
        else if (RolePic.Sprite != null)
        {
            PutSpeaker(isRight ? 1 : 0, 0, "", isLookingRight: false, null);
        }

        if (hasRoles)
        {
            PutRole(0, line.Role1ID, line.Role1Act, line.Role1Towards, line.Role1Posit);
            PutRole(1, line.Role2ID, line.Role2Act, line.Role2Towards, line.Role2Posit);
        }

        ShowExpression(0, line.Role1Emoji);
        ShowExpression(1, line.Role2Emoji);
        m_Talking = RolePic.Sprite == null ? m_SpeakerLists[isRight ? 1 : 0] : null;
    }

    private void PutRole(int side, int configId, string mood, int towards, Vector2? place)
    {
        if (configId > 0)
        {
            PutSpeaker(side, configId, mood, towards != 1, place);
        }
    }

    private void PutSpeaker(int side, int configId, string mood, bool isLookingRight, Vector2? place)
    {
        m_SpeakerLists[side]?.Destroy();
        m_SpeakerLists[side] = null;
        if (configId > 0)
        {
            var speaker = m_Stage.Add(new Speaker(configId, mood, isLookingRight));
            m_SpeakerLists[side] = speaker;
            speaker.SiblingIndex = 0;
            float aside = float.Lerp(c_MaxSpeakerX, c_MinSpeakerX, SpeakerScale);
            speaker.AtAnchor(0.5f, 0, place?.X ?? (side == 0 ? -aside : aside), c_BoxTop - c_HiddenFeetHeight * SpeakerScale);
            speaker.LocalScale = new Vector3(SpeakerScale);
        }
    }

    private void ShowExpression(int side, string emoji)
    {
        var bubble = m_Expressions[side];
        bubble.ActiveSelf = emoji != "" && m_SpeakerLists[side] != null;
        if (!bubble.ActiveSelf)
        {
            return;
        }

        bubble.DestroyChildren();
        bubble.Add(Ui.Picture(UIExtension.GetElfExpressionSpritePath(emoji), 74).AtAnchor(0.5f, 0.5f));
        var speaker = m_SpeakerLists[side]!.AnchoredPosition;
        bubble.AtAnchor(0.5f, 0, speaker.X + (side == 0 ? 190 : -190) * SpeakerScale, speaker.Y + 470 * SpeakerScale);
        bubble.LocalScale = Vector3.Zero;
        bubble.ScaleTo(1, 0.3f).SetEase(Eases.OutBack);
    }

    private void OnTyped()
    {
        m_Talking?.SetTalking(false);
        // For a moment taps are ignored, because they were still meant to complete the line.
        m_Inviting = WhileOpen.Delay(c_ReactionSeconds, ShowContinueHint);
    }

    // From now on a tap goes on, and the hint says so.
    private void ShowContinueHint()
    {
        m_Inviting?.End();
        m_Inviting = null;
        m_TxtContinue.Value = Texts.Get(IsLastLine ? "Common/TapToFinish" : "Common/TapToGoOn");
        m_Continue.ActiveSelf = true;
        m_ObjSkipBtn.ActiveSelf &= !IsLastLine;
    }

    private static void NamePlate(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawPlate(rect, 14, Theme.Title.Lighten(0.12f), Theme.Title.Darken(0.08f), Theme.Title.Darken(0.45f), 4);

    private static void Onward(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawShaded(Pen.RoundedPolygon(6, rect.Left, rect.Top, rect.Right, rect.Top, rect.MidX, rect.Bottom), Theme.Buy, 3, 3);
}
