namespace Vantry.Game;

// What each kind of line shows.
public sealed partial class PlotStoryForm
{
    private const string c_Scenes = "PackageBigImg1/", c_UsualScene = "hgd_dh_bg";
    private const float c_Near = 1.5f, c_Approach = 1, c_Below = 60, c_BoxTop = 330, c_OptionStep = 150;

    private readonly Speaker?[] m_SpeakerLists = new Speaker?[2];
    private readonly UINode[] m_Expressions = new UINode[2];
    private UINode[] m_Scenes = [];
    private UINode m_ImagePlotMask = null!, m_ImageDialogBg = null!, InnermonologuePlot = null!, m_Stage = null!, m_ObjDialogBox = null!;
    private UINode m_SpeakerNameBg = null!, NarrationPlot = null!, VoiceOverPlot = null!, BlackPlot = null!, InSetPlot = null!;
    private UINode SpecImageTextPlot = null!, AnimPlot = null!, m_SelectedPlot = null!;
    private LinearBox m_Pieces = null!;
    private Text m_TxtSpeakerName = null!, m_TxtConversationContent = null!, m_TxtContinue = null!, NarratioText = null!, VoiceOverTxt = null!;
    private Text m_TxtBlackContent = null!, InSetPlotTxt = null!;
    private Image InSetPlotImg = null!, RolePic = null!;
    private Button m_BtnContinue = null!, m_ObjSkipBtn = null!;
    private Speaker? m_Talking;
    private bool m_IsFirstBox;

    protected override UINode Build()
    {
        var form = Ui.Stack(
            Night().As(out m_ImagePlotMask),
            new UINode().As(out m_ImageDialogBg).Over(),
            new UINode().As(out InnermonologuePlot).Over(),
            new UINode().As(out AnimPlot).Over(),
            new UINode().As(out m_Stage).Over().With(new Image().As(out RolePic).Sized(300)),
            Ui.Stack(Page().With(Ui.Paragraph("", Role.Heading, 0.5f).As(out NarratioText).Over(52, 44, 52, 44))).As(out NarrationPlot).Over(),
            Ui.Stack(new Surface("Veil", Shade).At(0.5f, 0).Sized(750, 360).With(
                Ui.Paragraph("", Role.Heading, 0.5f).As(out VoiceOverTxt).Over(60, 110, 60, 60))).As(out VoiceOverPlot).Over(),
            Ui.Stack(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_TxtBlackContent).Sized(610, 500).At(0.5f, 0.5f)).As(out BlackPlot).Over(),
            Ui.Stack(
                new Image().As(out InSetPlotImg).Sized(660, 460).At(0.5f, 0.5f, 0, 190),
                Page().With(Ui.Paragraph("", Role.Heading, 0.5f).As(out InSetPlotTxt).Over(52, 44, 52, 44))).As(out InSetPlot).Over(),
            Ui.Stack(Ui.Column().As(out m_Pieces).Sized(620, 900).At(0.5f, 0.5f)).As(out SpecImageTextPlot).Over(),
            BuildDialogBox(),
            Ui.Text("", Role.Label, 0.5f).As(out m_TxtContinue).Sized(400, 34).At(0.5f, 0, 0, 16),
            new Button { Sound = 0 }.As(out m_BtnContinue).OnClicked(ClickContinueBtn).Over(),
            new UINode().As(out m_SelectedPlot).Over(),
            Ui.Button(Texts.Say("跳过"), Theme.Calm, ClickSkipBtn).As(out m_ObjSkipBtn).Sized(112, 60).At(1, 1, -20, -26)).Over();
        m_Scenes =
        [
            m_ImagePlotMask, m_ImageDialogBg, InnermonologuePlot, AnimPlot, m_Stage, NarrationPlot, VoiceOverPlot, BlackPlot, InSetPlot,
            SpecImageTextPlot, m_ObjDialogBox, m_SelectedPlot
        ];
        m_TxtBlackContent.Color = VoiceOverTxt.Color = Theme.Cream;
        m_Pieces.Main = Align.Center;
        m_Pieces.Gap = 40;
        for (int i = 0; i < m_Expressions.Length; i++)
        {
            m_Expressions[i] = m_Stage.Add(new Surface("Speech", Furniture.Speech, 34) { Variant = i }.Sized(124, 112));
        }
        return form;
    }

    private UINode BuildDialogBox()
    {
        var box = Ui.Panel().As(out m_ObjDialogBox).Sized(712, 266).At(0.5f, 0, 0, c_Below);
        box.IsTarget = false;
        Ui.Paragraph("", Role.Heading).As(out m_TxtConversationContent).Over(46, 52, 46, 44);
        return box.With(
            m_TxtConversationContent,
            new Surface("NamePlate", NamePlate, 10).As(out m_SpeakerNameBg).Sized(266, 62).With(
                Ui.Shout("", 28, Theme.Title.Dark(0.55f)).As(out m_TxtSpeakerName).Over(16, 8, 16, 2)),
            new Surface("Onward", Onward, 6).Sized(40, 32).At(1, 0, -42, 28).Afloat(7, 0.4f));
    }

    private void HideAll()
    {
        foreach (var scene in m_Scenes)
        {
            scene.ActiveSelf = false;
        }
        m_ImagePlotMask.ActiveSelf = true;
        m_TxtContinue.ActiveSelf = m_ObjSkipBtn.ActiveSelf = false;
        m_ImageDialogBg.LocalScale = Vector3.One;
    }

    /// <summary>Shows a line of the story or of one of its side stories.</summary>
    private void Show(DRPlot line)
    {
        string text = line.Dialogue == "" ? "" : Texts.Get(line.Dialogue);
        // Nobody passes a choice by.
        (m_TxtContinue.Value, m_BtnContinue.ActiveSelf) = ("", line.SceneType != SceneType.ChoiceDialog);
        m_Talking = null;
        switch (line.SceneType)
        {
            case SceneType.UIDialog when line is { SpeakerID: 0, SpeakerPic: "", SpeakerPlace: 0 }:
                ShowBehind(m_ImageDialogBg, line.SceneBg == "" ? c_UsualScene : line.SceneBg);
                ShowOnly(true, m_ImageDialogBg, NarrationPlot);
                Type(NarratioText, text);
                break;
            case SceneType.UIDialog:
                ShowBehind(m_ImageDialogBg, line.SceneBg == "" ? c_UsualScene : line.SceneBg);
                ShowOnly(true, m_ImageDialogBg, m_Stage, m_ObjDialogBox);
                ShowDialog(line, text, m_IsFirstBox ? c_Approach : 0);
                break;
            case SceneType.GuideDialog:
                ShowOnly(true, m_Stage, m_ObjDialogBox);
                ShowDialog(line, text, 0);
                break;
            case SceneType.Monologue:
                ShowBehind(InnermonologuePlot, line.SceneBg);
                ShowOnly(true, InnermonologuePlot, m_Stage, m_ObjDialogBox);
                ShowDialog(line, text, 0);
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

    private void ShowOnly(bool canSkip, params ReadOnlySpan<UINode> shown)
    {
        foreach (var scene in m_Scenes)
        {
            scene.ActiveSelf = shown.Contains(scene);
        }
        m_ObjSkipBtn.ActiveSelf = canSkip;
    }

    /// <summary>A painted scene, or the map through a veil.</summary>
    private static void ShowBehind(UINode place, string scene)
    {
        string name = "Scene" + scene;
        if (place.ChildCount > 0 && place.Children[0].Name == name)
        {
            return;
        }
        place.DestroyChildren();
        place.Add((scene == "" ? Night(0.5f) : Backdrops.Picture(c_Scenes + scene)).Named(name));
    }

    /// <param name="wait">The place comes nearer before the box appears.</param>
    private void ShowDialog(DRPlot line, string text, float wait)
    {
        bool isRight = line.SpeakerPlace == 2;
        ShowSpeakers(line, isRight);
        m_TxtSpeakerName.Value = line.SpeakerName == "" ? "" : Texts.Get(line.SpeakerName);
        m_SpeakerNameBg.ActiveSelf = line.SpeakerPlace is 1 or 2 && m_TxtSpeakerName.Value != "";
        m_SpeakerNameBg.At(isRight ? 1 : 0, 1, isRight ? -28 : 28, 32);
        if (m_IsFirstBox)
        {
            m_IsFirstBox = false;
            m_ObjDialogBox.LocalScale = Vector3.Zero;
            if (wait > 0)
            {
                WhileOpen.Own(m_ImageDialogBg.ScaleTo(c_Near, wait).SetEase(Eases.OutQuad));
            }
            WhileOpen.Delay(wait, ShowDialogBox);
        }
        Type(m_TxtConversationContent, text);
        m_Talking?.Talk(true);
    }

    private void ShowDialogBox() => m_ObjDialogBox.ScaleTo(1, 0.35f).SetEase(Eases.OutBack);

    // A speaker leaves with the line; who plays a role stays until somebody else takes the place.
    private void ShowSpeakers(DRPlot line, bool isRight)
    {
        RolePic.Sprite = line is { SpeakerID: 0, SpeakerPic: not "" } ? Sprites.Find(line.SpeakerPic) : null;
        RolePic.At(0.5f, 0, isRight ? 180 : -180, c_BoxTop);
        if (line.SpeakerID != 0)
        {
            PutSpeaker(isRight ? 1 : 0, line.SpeakerID, line.Role1Act, !isRight, null);
            PutSpeaker(isRight ? 0 : 1, 0, "", false, null);
        }
        else if (RolePic.Sprite != null)
        {
            PutSpeaker(isRight ? 1 : 0, 0, "", false, null);
        }
        if (line.SceneType == SceneType.UIDialog)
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
            var speaker = m_SpeakerLists[side] = m_Stage.Add(new Speaker(configId, mood, isLookingRight));
            speaker.SiblingIndex = 0;
            speaker.At(0.5f, 0, place?.X ?? (side == 0 ? -175 : 175), c_Below + 170);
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
        bubble.Add(Ui.Picture(UIExtension.GetElfExpressionSpritePath(emoji), 74).At(0.5f, 0.5f));
        bubble.At(0.5f, 0, m_SpeakerLists[side]!.AnchoredPosition.X + (side == 0 ? 190 : -190), c_Below + 640);
        bubble.LocalScale = Vector3.Zero;
        bubble.ScaleTo(1, 0.3f).SetEase(Eases.OutBack);
    }

    private void ShowSpecDialog(string text)
    {
        m_Pieces.DestroyChildren();
        List<(Text, string)> texts = [];
        foreach (string piece in text.Split('_'))
        {
            var card = m_Pieces.Add(Ui.Card().Sized(0, 130));
            texts.Add((card.Add(Ui.Paragraph("", Role.Heading, 0.5f).Over(30, 14, 30, 14)), piece));
        }
        Type(texts);
    }

    private void ShowSelected(DRPlot line)
    {
        m_SelectedPlot.DestroyChildren();
        foreach (var (place, term, storyId) in OptionsOf(line))
        {
            bool isChosen = m_Chosen.Contains(place);
            if (isChosen && !line.ChooseAll)
            {
                continue;
            }
            var button = Ui.Button(Texts.Get(term), isChosen ? Theme.Off : Theme.Calm, () => OnOptionSelected(place, storyId));
            button.IsEnabled = !isChosen;
            m_SelectedPlot.Add(button.Sized(600, 104).At(0.5f, 0.5f, 0, c_OptionStep * (1 - place)));
        }
    }

    private void UpdateContinueText()
    {
        bool isEnd = IsLastLine;
        m_TxtContinue.Value = Texts.Say(isEnd ? "点击结束" : "点击继续");
        m_TxtContinue.ActiveSelf = true;
        m_ObjSkipBtn.ActiveSelf &= !isEnd;
    }

    private void EndScene()
    {
        EndAnimation();
        for (int side = 0; side < m_SpeakerLists.Length; side++)
        {
            PutSpeaker(side, 0, "", false, null);
        }
        foreach (var place in (UINode[])[m_ImageDialogBg, InnermonologuePlot, AnimPlot, m_SelectedPlot])
        {
            place.DestroyChildren();
        }
        m_ObjDialogBox.LocalScale = Vector3.One;
    }

    private static Backdrop Night(float depth = 1) =>
        new($"Night {depth}", Theme.Veil.Fade(depth), (canvas, rect) => canvas.DrawRect(rect, Pen.Fill(Theme.Veil.Fade(depth))));

    private static Surface Page()
    {
        var page = Ui.Panel().Sized(712, 266).At(0.5f, 0, 0, c_Below);
        page.IsTarget = false;
        return page;
    }

    private static void Shade(SKCanvas canvas, SKRect rect, Baked.Key key) =>
        canvas.DrawRoundRect(rect.Inside(20), 40, 40, Pen.Fill(Theme.Veil.Fade(0.72f)));

    private static void NamePlate(SKCanvas canvas, SKRect rect, Baked.Key key) =>
        canvas.Plate(rect, 14, Theme.Title.Light(0.12f), Theme.Title.Dark(0.08f), Theme.Title.Dark(0.45f), 4);

    private static void Onward(SKCanvas canvas, SKRect rect, Baked.Key key) =>
        canvas.Toy(Pen.Soft(6, rect.Left, rect.Top, rect.Right, rect.Top, rect.MidX, rect.Bottom), Theme.Buy, 3, 3);
}
