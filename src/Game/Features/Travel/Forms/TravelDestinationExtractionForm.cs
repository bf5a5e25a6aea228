/*
 * Plays the departure for a journey whose destination is read from TravelMgr. OnOpen resets the
 * scene, stands the elves in a row and starts loading them; the callback of the last one runs
 * OnElfLoaded, which shows the destination sign and fades in the confirm button. OnBtnConfirm lets
 * the elves jump onto the turtle and then moves them all to the left. The end of that walk and the
 * skip button both lead to Leave, which closes the form and opens TravelingForm. Animations and
 * delays hang on WhileOpen or on the nodes themselves.
 */
namespace Vantry.Game;

/// <param name="DRElfConfigs">The travellers, in the order in which they were chosen.</param>
public sealed record TravelDestinationExtractionFormParam(List<ElfInfo> DRElfConfigs);

/// <summary>The elves meet the turtle, who learns the destination, takes them on her back and walks off.</summary>
public sealed class TravelDestinationExtractionForm : UGuiForm
{
    private const float c_SheetHeight = 160;
    private const float c_Ground = 1090;
    private const float c_TurtleY = 940;
    private const float c_TurtleX = 430;
    private const float c_ElfSize = 190;
    private const float c_Gap = 120;
    private const float c_ButtonDelaySeconds = 0.2f;
    private const float c_FadeTime = 0.4f;
    private const float c_JumpTime = 0.4f;
    /// <summary>
    /// Must stay longer than c_JumpTime, because the walk takes the elves' positions at its start
    /// as the places where they sit on the turtle.
    /// </summary>
    private const float c_DepartureDelaySeconds = 0.5f;
    private const float c_WalkTime = 2.5f;

    /// <summary>
    /// Grows to the largest party so far and is reused at later openings, so it can hold more
    /// entries than there are travellers now. Travellers fill it from index 0.
    /// </summary>
    private readonly List<UIEntityAnchoring> m_UIEntityAnchorings = [];
    private readonly TravelParallaxBackground m_Country = new();
    private TurtleView m_MoveObj = null!;
    private UINode m_Light = null!;
    private UINode m_Container = null!;
    private UINode m_Stage = null!;
    private UINode m_Exclusive = null!;
    private TextButton m_BtnConfirm = null!;
    private TextButton m_BtnSkip = null!;
    private Image m_ImgIcon = null!;
    private Text m_TxtName = null!;
    private int m_Loading;
    private bool m_HasLeft;

    protected override UINode Build()
    {
        var page = new ScenePage("", m_Country.Stretched(0, c_SheetHeight - 18), c_SheetHeight, SheetStyle.Wood);
        m_Stage = page.Scene;
        m_MoveObj = m_Stage.Add(new TurtleView());
        m_Light = page.Scene.Add(new Rays(Theme.Lamp, 900).Named("Light").CenteredAt(375, 330));
        m_Container = page.Scene.Add(Ui.Panel(false).Named("Container").Sized(400, 380).CenteredAt(375, 330));
        m_Container.With(
            new Image().As(out m_ImgIcon).AtAnchor(0.5f, 1, 0, -24).Sized(230),
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtName).AtAnchor(0.5f, 0, 0, 36).Sized(360, 60),
            new Badge(Texts.Get("UI/Travel/SecretPlaces"), Theme.Stop).As(out m_Exclusive).Sized(220, 50).AtAnchor(0.5f, 1, 0, 26)
        );
        page.Sheet.Add(
            Ui.Button(Texts.Get("UI/Travel/OffWeGo"), Theme.Go, OnBtnConfirm).As(out m_BtnConfirm).AtAnchor(0.5f, 0, 0, 24).Sized(420, 90)
        );
        // Takes the place of the confirm button once that has faded out; at most one of the two is
        // active at a time.
        page.Sheet.Add(
            Ui.Button(Texts.Get("Common/Btn/Skip"), Theme.Calm, Leave).As(out m_BtnSkip).AtAnchor(0.5f, 0, 0, 34).Sized(200, 70)
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var elves = ((TravelDestinationExtractionFormParam)userData!).DRElfConfigs;
        var place = TravelLooks.DestinationOf(TravelMgr.Instance.DestinationId);
        // An unknown destination is logged but doesn't stop the scene: the name stays empty, which
        // makes OnElfLoaded leave the sign hidden, and the journey can still go on.
        if (place == null)
        {
            Log.Error($"不存在配置id为{TravelMgr.Instance.DestinationId}的旅行地点配置");
        }

        m_Country.SetCountry("bath");
        m_HasLeft = m_MoveObj.IsWalking = false;
        m_MoveObj.StandingAt(c_TurtleX, c_TurtleY);
        m_BtnConfirm.ActiveSelf = m_BtnSkip.ActiveSelf = m_Light.ActiveSelf = m_Container.ActiveSelf = false;
        m_ImgIcon.Sprite = place == null ? null : Sprites.Get("Travel/Destination/Icon/" + place.IconPath);
        m_TxtName.Value = place?.Name ?? "";
        m_Exclusive.ActiveSelf = place != null && TravelMgr.KindOf(place.Area) == TravelEnum.SpecialTravel;
        WhileOpen.EachFrame(m_MoveObj.Advance);
        // Set to the full count before the first Show, so that a callback that runs at once can't
        // bring it to 0 while other elves are still to come. At least one elf is needed, since the
        // confirm button appears only after the last callback.
        m_Loading = elves.Count;
        while (m_UIEntityAnchorings.Count < elves.Count)
        {
            m_UIEntityAnchorings.Add(m_Stage.Add(new UIEntityAnchoring().Sized(c_ElfSize)));
        }

        // The row is centred on x = 375: three elves stand at 255, 375 and 495, each shifted by -8
        // to 8.
        for (int i = 0; i < elves.Count; i++)
        {
            // The elves stand in a row with small random offsets.
            float x = 375 + (i - (elves.Count - 1) * 0.5f) * c_Gap + Random.Shared.Next(-8, 9);
            // Alternates between two uneven rows: even indices get 14 to 24 less than c_Ground,
            // odd ones 14 to 24 more.
            float y = c_Ground + (i % 2 - 0.5f) * 40 * (0.7f + Random.Shared.NextSingle() * 0.5f);
            m_UIEntityAnchorings[i].StandingAt(x, y);
            m_UIEntityAnchorings[i]
                .Show(
                    elves[i].GetDressIdOrConfigId(),
                    _ =>
                    {
                        if (--m_Loading == 0)
                        {
                            OnElfLoaded();
                        }
                    }
                );
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_UIEntityAnchorings.ForEach(static elf => elf.Clear());
        base.OnClose(isShutdown, userData);
    }

    private void OnElfLoaded()
    {
        m_Light.ActiveSelf = m_Container.ActiveSelf = m_TxtName.Value != "";
        // Sets the starting scale anew each time, because OnBtnConfirm shrinks both nodes to 0.
        m_Light.LocalScale = m_Container.LocalScale = new Vector3(0.6f);
        m_Light.ScaleTo(1, 0.5f).SetEase(Eases.OutCubic);
        m_Container.ScaleTo(1, 0.5f).SetEase(Eases.OutBack).OnComplete(() => Effects.PlayInForm("Travel/SelectedLightEff", m_Container));
        WhileOpen.Delay(
            c_ButtonDelaySeconds,
            () =>
            {
                m_BtnConfirm.ActiveSelf = true;
                m_BtnConfirm.Alpha = 0;
                // Stays disabled until the fade has ended, so that an early tap can't start the
                // departure.
                m_BtnConfirm.IsEnabled = false;
                m_BtnConfirm.FadeTo(1, c_FadeTime).SetEase(Eases.InCubic).OnComplete(() => m_BtnConfirm.IsEnabled = true);
                // Spare entries of the list may hold no elf, hence the null check.
                m_UIEntityAnchorings.ForEach(static elf => elf.GetInChildren<UIEntityItem>()?.SpecialAnimLoopPlayBack(ElfBody.Cute, 1));
            }
        );
    }

    private void OnBtnConfirm()
    {
        // Disabled at once, as a second tap during the fade would start another jump and another
        // walk.
        m_BtnConfirm.IsEnabled = false;
        m_BtnConfirm
            .FadeTo(0, c_FadeTime)
            .SetEase(Eases.OutCubic)
            .OnComplete(() =>
            {
                m_BtnConfirm.ActiveSelf = false;
                m_BtnSkip.ActiveSelf = true;
            });
        m_Light.ScaleTo(0, c_FadeTime);
        m_Container.ScaleTo(0, c_FadeTime);
        PlayUISound(SoundId.Push);
        // Leaves out spare entries without an elf. As the list is filled from the front, the count
        // also serves as the end of the index range.
        int count = m_UIEntityAnchorings.Count(static elf => elf.ChildCount > 0);
        for (int i = 0; i < count; i++)
        {
            var elf = m_UIEntityAnchorings[i];
            var start = m_UIEntityAnchorings[i].AnchoredPosition;
            // Spreads the elves around x = 335 (430 less half an elf), 90 apart for up to three
            // and closer for more: five sit 60 apart, from 215 to 455. The y value is negated
            // because anchored positions count upwards here, unlike those for StandingAt.
            var end = new Vector2(
                c_TurtleX - c_ElfSize / 2 + (i - (count - 1) * 0.5f) * MathF.Min(90, 300f / count),
                -c_TurtleY + 225 + c_ElfSize
            );
            // The sine adds an arc to the straight path: 0 at both ends and 110 at the middle.
            WhileOpen.Tween(
                0,
                1,
                c_JumpTime,
                t => elf.AnchoredPosition = Vector2.Lerp(start, end, t) + new Vector2(0, MathF.Sin(t * MathF.PI) * 110)
            );
        }

        WhileOpen.Delay(
            c_DepartureDelaySeconds,
            () =>
            {
                m_MoveObj.IsWalking = true;
                // ToArray fixes the starting positions. Without it the query would run again in
                // each frame and read positions already moved, so that the distance would add up.
                var nodes = m_UIEntityAnchorings
                    .Take(count)
                    .Append<UINode>(m_MoveObj)
                    .Select(static node => (node, node.AnchoredPosition))
                    .ToArray();
                WhileOpen
                    .Tween(
                        0,
                        960,
                        c_WalkTime,
                        way =>
                        {
                            foreach (var (node, from) in nodes)
                            {
                                node.AnchoredPosition = from - new Vector2(way, 0);
                            }
                        }
                    )
                    .SetEase(Eases.InSine)
                    .OnComplete(Leave);
            }
        );
    }

    private void Leave()
    {
        // Skipping during the walk and the end of the walk can both arrive here; the flag lets
        // just the first one switch forms.
        if (!m_HasLeft)
        {
            m_HasLeft = true;
            GameEntry.UI.CloseUIForm(this);
            GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        }
    }
}
