/*
 * Shared course of the games in which a button is held for the right time. OnOpen resets the state
 * and offers the ingredients; once all have been tapped in, OnPutDowmMaterial swaps the
 * preparation view for the bar and button. While the button is held, UpdateHold turns the time
 * into progress each frame, and OnBtnEnd freezes it and reports whether it lies in the right zone.
 * Subclasses supply the scenery, tools and sound, and draw m_Progress in ShowTools.
 */
namespace Vantry.Game;

/// <summary>
/// The game for pastries and drinks that the player hasn't mastered: each ingredient is added with a tap, then a button is held down for the right time.
/// Held too long or too briefly, the result is still a dish, but not a perfect one.
/// </summary>
public abstract class HoldMiniGameForm : UGuiForm
{
    /// <summary>
    /// Holding for this long yields no progress yet.
    /// </summary>
    private const float c_LeadInSeconds = 0.5f;
    /// <summary>
    /// Time to fill the bar at a LineSpeed of 1, after the lead-in; at 2 it takes 1.5 seconds.
    /// </summary>
    private const float c_FullBarSeconds = 3;
    private const float c_ResultSeconds = 0.7f;
    private const float c_PutInSeconds = 0.35f;
    private const float c_BarWidth = 620;
    private const float c_WordGap = 16;

    // The zones of the bar.
    private const int c_TooLittle = 0;
    private const int c_Right = 1;
    private const int c_TooMuch = 2;

    private static readonly SKColor s_TooLittleColor = Colors.Rgb(0xF5E284);
    private static readonly SKColor s_RightColor = Colors.Rgb(0xCFECA7);
    private static readonly SKColor s_TooMuchColor = Colors.Rgb(0xFF8886);

    private readonly UINode[] m_Delimiter = new UINode[2];
    private readonly Text[] m_IntervalDesc = new Text[3];
    private CookingMiniGameFormParam m_Param = null!;
    private DRCookbook m_CookbookDef = null!;
    private int m_PutDowmMaterialNum;
    /// <summary>
    /// What PlayUISound returned, needed to stop the sound; null when there is none to stop.
    /// </summary>
    private int? m_Sound;
    /// <summary>
    /// Seconds the button has been held; negative means it isn't held.
    /// </summary>
    private float m_Held = -1;
    /// <summary>
    /// Set once a hold ends by a real release, and blocks another one until the form is opened
    /// again.
    /// </summary>
    private bool m_HasEnded;

    private ScenePage m_Page = null!;
    private UINode m_PreparedStatus = null!;
    private UINode m_MakeStatus = null!;
    private LinearBox m_Materials = null!;
    private Bar m_ImgProgress = null!;
    private TextButton m_BtnHold = null!;

    /// <summary>The progress; 1 is the end of the bar, and the value can go beyond it.</summary>
    protected float m_Progress { get; private set; }

    /// <summary>The sound that plays while the button is held.</summary>
    protected abstract int HoldSound { get; }

    protected abstract UINode BuildScenery();

    /// <summary>Adds the tools to the stage.</summary>
    protected abstract void BuildTools(UINode stage);

    /// <summary>Shows the current progress on the tools.</summary>
    /// <param name="isHeld">Whether the button is held.</param>
    protected abstract void ShowTools(bool isHeld);

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", BuildScenery(), 470, SheetStyle.Wood) { Close = Close };
        BuildTools(m_Page.Scene);
        m_Page.Overlay.Add(Ui.Stack().As(out m_PreparedStatus).FromTopLeft(0, 900, 750, 400));
        m_PreparedStatus.Add(Ui.Text(Texts.Get("UI/Kitchen/Game/PutIn"), Role.Heading, 0.5f).Sized(640, 40).AtAnchor(0.5f, 1, 0, -20));
        m_PreparedStatus.Add(Ui.Row().As(out m_Materials).Sized(700, 230).AtAnchor(0.5f, 1, 0, -90));
        m_Materials.MainAlign = Align.Center;
        m_Materials.Gap = 20;
        m_Page.Overlay.Add(Ui.Stack().As(out m_MakeStatus).FromTopLeft(0, 900, 750, 400));
        var bar = m_MakeStatus.Add(new Bar(s_TooLittleColor).As(out m_ImgProgress).Sized(c_BarWidth, 48).AtAnchor(0.5f, 1, 0, -84));
        string[] words = ["Little", "Right", "Much"];
        for (int i = 0; i < m_IntervalDesc.Length; i++)
        {
            m_IntervalDesc[i] = bar.Add(
                Ui.Text(Texts.Get("UI/Kitchen/Game/" + words[i]), Role.Note, 0.5f).Sized(200, 32).AtAnchor(0, 1, 0, 40)
            );
        }

        for (int i = 0; i < m_Delimiter.Length; i++)
        {
            m_Delimiter[i] = bar.Add(
                new Surface("Mark", static (canvas, rect, _) => canvas.DrawRoundRect(rect, 4, 4, Pen.Fill(Theme.Ink)), 0)
                    .Sized(8, 66)
                    .AtAnchor(0, 0.5f)
            );
        }

        m_MakeStatus.Add(
            Ui.Button(Texts.Get("UI/Kitchen/Game/Hold"), Theme.Go).As(out m_BtnHold).Sized(420, 110).AtAnchor(0.5f, 1, 0, -210)
        );
        // The form handles the touch itself to notice its beginning; the button is only drawn.
        m_BtnHold.IsPressTarget = false;
        // The pad reaches beyond the drawn button, 480 by 150 against 420 by 110, so touches just
        // outside it count as well.
        var pad = m_MakeStatus.Add(new TouchPad("HoldPad").Sized(480, 150).AtAnchor(0.5f, 1, 0, -190));
        pad.Pressed += _ => OnBtnBegin();
        pad.Released += () => OnBtnEnd(pad.WasInterrupted);
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (CookingMiniGameFormParam)userData!;
        m_CookbookDef = GameEntry.ConfigTable.Tables.DTCookbook.GetByCookbookID(m_Param.ConfigId)!;
        m_Page.Sign.SetTitle(m_CookbookDef.FoodID_Ref!.Name);
        m_PutDowmMaterialNum = 0;
        m_Held = -1;
        m_Progress = 0;
        m_HasEnded = false;
        m_PreparedStatus.ActiveSelf = true;
        m_MakeStatus.ActiveSelf = false;
        m_BtnHold.SetPressed(false);
        float low = m_CookbookDef.PerfectLength[0];
        float high = m_CookbookDef.PerfectLength[1];
        // Each word goes to the middle of its zone. With limits of 0.6 and 0.8 the words are
        // centred at 0.3, 0.7 and 0.9 of the bar.
        float[] words = [low / 2, (low + high) / 2, (high + 1) / 2];
        PlaceAlong(m_Delimiter, low, high);
        PlaceAlong(m_IntervalDesc, words);
        KeepWordsApart();
        foreach (var material in m_CookbookDef.CookbookID_Ref!.ProductNeeded)
        {
            AddMaterial(material.ID);
        }

        // Draws the reset state; progress must already be 0, as both calls read it.
        ShowProgress();
        ShowTools(false);
        WhileOpen.EachFrame(UpdateHold);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        // The form can be closed during a hold, and the sound would otherwise go on.
        StopSound();
        m_Materials.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private static void PlaceAlong(UINode[] nodes, params ReadOnlySpan<float> shares)
    {
        for (int i = 0; i < nodes.Length; i++)
        {
            // Turns a share of the bar into the node's left edge. A mark 8 wide at 0.5 gets 620 *
            // 0.5 - 4 = 306. There must be at least as many shares as nodes.
            nodes[i].AnchoredPosition = nodes[i].AnchoredPosition with { X = c_BarWidth * shares[i] - nodes[i].Width / 2 };
        }
    }

    // Towards the end of the bar there is no room for two words above each other's zones, so that the earlier one moves aside.
    private void KeepWordsApart()
    {
        // Goes from right to left so that each word is measured against the final place of its
        // neighbour; the last word stays put.
        for (int i = m_IntervalDesc.Length - 2; i >= 0; i--)
        {
            var (word, next) = (m_IntervalDesc[i], m_IntervalDesc[i + 1]);
            // The distance between centres that leaves a gap of 16: texts 80 and 100 wide need
            // 106. The nodes are equally wide, so their X values can stand in for the centres.
            float distance = (word.PreferredSize.X + next.PreferredSize.X) / 2 + c_WordGap;
            word.AnchoredPosition = word.AnchoredPosition with
            {
                X = MathF.Min(word.AnchoredPosition.X, next.AnchoredPosition.X - distance),
            };
        }
    }

    // A tap moves the ingredient from the counter into the bubble of those that were added.
    private void AddMaterial(int id)
    {
        var picture = Ui.Picture(UIExtension.GetUIEntityAssetName(id), 110);
        var inside = Ui.Picture(UIExtension.GetUIEntityAssetName(id), 64);
        var question = Ui.Text("?", Role.Heading, 0.5f).Sized(60, 44);
        var button = new Button($"{id}").Sized(150, 230);
        button
            .Add(
                new Surface("Speech", PageSurfaces.SpeechBubble, 34) { Variant = 2 }
                    .Sized(110, 84)
                    .AtAnchor(0.5f, 1)
            )
            .With(question.AtAnchor(0.5f, 0.5f), inside.AtAnchor(0.5f, 0.5f));
        button.Add(
            new Surface("Dish", PageSurfaces.Dish) { Color = Theme.Cream }
                .Sized(140, 100)
                .AtAnchor(0.5f, 0)
        );
        button.Add(picture.AtAnchor(0.5f, 0, 0, 22));
        inside.LocalScale = Vector3.Zero;
        button.Sound = SoundId.Tap;
        button.Clicked += () =>
        {
            // Keeps a second tap from counting the same ingredient twice.
            button.IsEnabled = false;
            question.ActiveSelf = false;
            picture.ScaleTo(0, c_PutInSeconds).SetEase(Eases.InOutBack);
            // The ingredient is counted when the animation completes, so the last one is seen
            // arriving before the view changes.
            inside.ScaleTo(1, c_PutInSeconds).SetEase(Eases.InOutBack).OnComplete(OnPutDowmMaterial);
        };
        m_Materials.Add(button);
    }

    private void OnPutDowmMaterial()
    {
        if (++m_PutDowmMaterialNum == m_CookbookDef.CookbookID_Ref!.ProductNeeded.Count)
        {
            m_PreparedStatus.ActiveSelf = false;
            m_MakeStatus.ActiveSelf = true;
        }
    }

    // The button can be held only once for each portion.
    private void OnBtnBegin()
    {
        if (m_Held < 0 && !m_HasEnded)
        {
            m_BtnHold.SetPressed(true);
            m_Held = 0;
            m_Sound = GameEntry.Sound.PlayUISound(HoldSound);
        }
    }

    private void UpdateHold()
    {
        if (m_Held < 0)
        {
            return;
        }

        m_Held += Clock.Delta;
        // With a LineSpeed of 1, holding for 2 seconds gives (2 - 0.5) / 3 = 0.5. The maximum with
        // 0 covers the lead-in.
        m_Progress = MathF.Max(0, m_Held - c_LeadInSeconds) * m_CookbookDef.LineSpeed / c_FullBarSeconds;
        ShowProgress();
        ShowTools(true);
    }

    // If the touch was interrupted, the player can begin again.
    private void OnBtnEnd(bool isInterrupted)
    {
        // A release without a running hold, such as one after the game has ended, must not
        // schedule a second result.
        if (m_Held < 0)
        {
            return;
        }

        StopSound();
        m_BtnHold.SetPressed(false);
        m_Held = -1;
        // A real release is final even during the lead-in, where progress is still 0 and the
        // result is too little.
        m_HasEnded = !isInterrupted;
        m_Progress = isInterrupted ? 0 : m_Progress;
        ShowProgress();
        ShowTools(false);
        if (m_HasEnded)
        {
            WhileOpen.Delay(
                c_ResultSeconds,
                () =>
                {
                    // Judged after the pause, but the progress can't have changed: m_Held is
                    // negative and m_HasEnded blocks a new hold.
                    m_Param.OnComplete?.Invoke(GetZone() == c_Right);
                    Close();
                }
            );
        }
    }

    private int GetZone()
    {
        // Both limits lie outside the right zone. With 0.6 and 0.8, exactly 0.6 is too little and
        // exactly 0.8 is too much.
        if (m_Progress <= m_CookbookDef.PerfectLength[0])
        {
            return c_TooLittle;
        }

        return m_Progress < m_CookbookDef.PerfectLength[1] ? c_Right : c_TooMuch;
    }

    private void ShowProgress()
    {
        // Only the drawn bar is capped; m_Progress keeps growing past 1.
        m_ImgProgress.FillAmount = MathF.Min(1, m_Progress);
        m_ImgProgress.Color = GetZone() switch
        {
            c_TooLittle => s_TooLittleColor,
            c_Right => s_RightColor,
            _ => s_TooMuchColor,
        };
    }

    private void StopSound()
    {
        if (m_Sound is { } sound)
        {
            GameEntry.Sound.StopSound(sound);
            // Forgetting the sound makes the later call from OnClose do nothing.
            m_Sound = null;
        }
    }
}
