/*
 * Shows a prize wheel, turns it to a result that is known on opening, and reports the settlement
 * to TravelMgr. OnOpen takes the winning slot and fills the items; OnBtnClick works out the
 * distance and starts a tween, which moves the wheel through GetProgress and SetAngle; Stop then
 * highlights the prize and closes the form after a delay. The settlement is sent from OnClose, so
 * an early close and a finished spin take the same path. The place of prize i, the slice i and the
 * stopping angle of i times 60 degrees must agree, or the pointer shows the wrong prize.
 */
namespace Vantry.Game;

/// <summary>A wheel with six prizes. The server has already decided where it stops. The player can turn it once.</summary>
public sealed class TravelTurntableForm : UGuiForm
{
    private const int wheelSections = 6;
    private const int baseRotations = 5;
    private const float maxAngularSpeed = 720;
    private const float accelerationDuration = 1;
    /// <summary>
    /// In degrees to either side of the middle of a slice. Half a slice is 30, so the wheel stops
    /// at least 15 degrees from a border; a value above 30 could show the neighbouring prize.
    /// </summary>
    private const float randomOffset = 15;
    private const float sectionAngle = 360f / wheelSections;
    private const float c_WheelSize = 600;
    private const float c_ResultSeconds = 2;

    private readonly TravelTurntableItem[] rewardItems = new TravelTurntableItem[wheelSections];
    private UINode m_Turntable = null!;
    private UINode m_SelectIndicator = null!;
    private TextButton m_BtnSpin = null!;
    private int targetIndex;
    private float currentAngle;
    private bool IsTurntable;
    private bool m_IsSettled;

    protected override UINode Build()
    {
        var page = new ScenePage("", Scenery.Shore with { HorizonHeight = 300 }, 190);
        page.Scene.Add(new Rays(Theme.Lamp.Lighten(0.4f), 1300).CenteredAt(375, 590));
        page.Scene.Add(Ui.Ribbon(Texts.Get("UI/Travel/Wheel"), 600, 40).CenteredAt(375, 130));
        m_Turntable = page.Scene.Add(new Surface("TravelWheel", Paint, 30).Sized(c_WheelSize).CenteredAt(375, 590));
        // The wheel must turn about its own middle, or it would swing around another point.
        m_Turntable.Pivot = new Vector2(0.5f);
        m_Turntable.AnchoredPosition = new Vector2(375, -590);
        for (int i = 0; i < wheelSections; i++)
        {
            rewardItems[i] = m_Turntable.Add(new TravelTurntableItem(i, sectionAngle));
        }

        m_SelectIndicator = page.Scene.Add(
            new Surface(
                "Pointer",
                static (canvas, r, _) =>
                    canvas.DrawShaded(Pen.RoundedPolygon(10, r.Left, r.Top, r.Right, r.Top, r.MidX, r.Bottom), Theme.Stop),
                8
            )
                .Named("SelectIndicator")
                .Sized(70, 84)
                .CenteredAt(375, 296)
        );
        page.SetButtons(Ui.Button(Texts.Get("UI/Travel/Spin"), Theme.Go, OnBtnClick).As(out m_BtnSpin));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The slot counts from 0. A number outside 0 to 5 moves to the nearest slot, and data that
        // is not an int selects slot 0.
        targetIndex = userData is int winKey ? Math.Clamp(winKey, 0, wheelSections - 1) : 0;
        IsTurntable = true;
        m_IsSettled = false;
        m_BtnSpin.ActiveSelf = true;
        // A missing row or list becomes an empty list, and ElementAtOrDefault gives null for slots
        // beyond its end, so a short list does not throw.
        var prizes = GameEntry.ConfigTable.Tables.DTTravelTurntableEvent.GetOrDefault(TravelMgr.Instance.EventId)?.ProgressReward ?? [];
        for (int i = 0; i < wheelSections; i++)
        {
            rewardItems[i].Setreward(isopen: false, prizes.ElementAtOrDefault(i));
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        Array.ForEach(rewardItems, static item => item.Clear());
        base.OnClose(isShutdown, userData);
        // Nothing is sent on shutdown. Only OnOpen resets the flag, so there is at most one
        // settlement for each opening.
        if (!isShutdown && !m_IsSettled)
        {
            // The player gets the prize even if the form is closed before the wheel stops.
            m_IsSettled = true;
            TravelMgr.Instance.OnSettlementTurntable();
        }
    }

    private void OnBtnClick()
    {
        if (!IsTurntable)
        {
            return;
        }

        IsTurntable = m_BtnSpin.ActiveSelf = false;
        // The wheel makes several whole turns from its current angle and stops at a random point within the prize.
        float stop = targetIndex * sectionAngle + (Random.Shared.NextSingle() * 2 - 1) * randomOffset;
        // Copied because SetAngle changes currentAngle during the turn, while the tween needs the
        // fixed start.
        float from = currentAngle;
        // The double remainder makes the difference positive, as % keeps the sign in C#. From 300
        // to a stop at 130: -170 becomes 190, so the wheel turns 1800 + 190 = 1990 degrees and
        // ends at 2290, which is 130 again.
        float distance = baseRotations * 360 + ((stop - from) % 360 + 360) % 360;
        // Speeding up and slowing down cover 360 degrees each, half of what full speed would in a
        // second. For 1990 degrees, 1270 remain for full speed, which takes about 1.76 seconds, so
        // the whole spin lasts about 3.76.
        float cruise = MathF.Max(0, distance - maxAngularSpeed * accelerationDuration) / maxAngularSpeed;
        float all = cruise + accelerationDuration * 2;
        // The tween runs linearly from 0 to its own duration, so its value is the elapsed time in
        // seconds. GetProgress does the easing, and another ease on top would distort it.
        WhileOpen
            .Tween(0, all, all, time => SetAngle(from + distance * GetProgress(time, cruise, all)))
            .SetEase(Eases.Linear)
            .OnComplete(() => Stop((from + distance) % 360));
    }

    /// <summary>The share of the way after a given time: the wheel accelerates, turns evenly, and slows down.</summary>
    private static float GetProgress(float time, float cruise, float all)
    {
        // Distances are counted in seconds at full speed, so the whole way is cruise + 1. The
        // three formulas meet at the seams: after the first second both give 0.5, and one second
        // before the end both give cruise + 0.5. At the end left is 0 and the result is 1.
        float left = all - time;
        float whole = cruise + accelerationDuration;
        float distance = time - accelerationDuration / 2;
        if (time < accelerationDuration)
        {
            distance = time * time / (2 * accelerationDuration);
        }
        else if (left < accelerationDuration)
        {
            distance = whole - left * left / (2 * accelerationDuration);
        }

        return distance / whole;
    }

    private static void Paint(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        // Needs a colour for each section, as the loop below indexes it by section.
        SKColor[] colors =
        [
            Theme.Buy.Lighten(0.45f),
            Theme.Calm.Lighten(0.5f),
            Theme.Go.Lighten(0.5f),
            Theme.Stop.Lighten(0.5f),
            Theme.Quality[2].Lighten(0.5f),
            Theme.Lamp.Lighten(0.3f),
        ];
        float radius = rect.Width / 2;
        canvas.DrawShaded(Pen.Oval(rect.MidX, rect.MidY, radius, radius), Theme.Wood, 5, 6);
        var inner = rect.Inset(28);
        for (int i = 0; i < wheelSections; i++)
        {
            using var slice = Pen.Shape(path =>
            {
                path.MoveTo(rect.MidX, rect.MidY);
                // Skia measures angles clockwise from the right, so -90 is the top. Half a slice
                // is taken off to centre slice 0 there, from -120 to -60 degrees.
                path.ArcTo(inner, -90 - sectionAngle / 2 + i * sectionAngle, sectionAngle, forceMoveTo: false);
                path.Close();
            });
            canvas.DrawPath(slice, Pen.Fill(colors[i]));
            canvas.DrawPath(slice, Pen.Line(Theme.Cream, 5));
        }

        // Drawn last, so that the hub covers the point where the slices meet.
        canvas.DrawShaded(Pen.Oval(rect.MidX, rect.MidY, 46, 46), Theme.Buy, 4, 5);
    }

    private void SetAngle(float angle)
    {
        // The wheel clicks whenever a border between two prizes passes the pointer.
        if ((int)(angle / sectionAngle) != (int)(currentAngle / sectionAngle))
        {
            PlayUISound(SoundId.Letter);
        }

        // Keeps growing past 360 during a spin; only the displayed angle is reduced. Stop passes
        // in the reduced angle, from which the next spin starts.
        currentAngle = angle;
        m_Turntable.LocalEulerAngles = new Vector3(0, 0, angle % 360);
    }

    private void Stop(float angle)
    {
        SetAngle(angle);
        PlayUISound(SoundId.Win);
        rewardItems[targetIndex].ShowRewardInfo();
        Effects.PlayInForm("MergeFiveEff", m_SelectIndicator);
        WhileOpen.Delay(c_ResultSeconds, () => GameEntry.UI.CloseUIForm(this));
    }
}

/// <summary>A prize on the wheel.</summary>
public sealed class TravelTurntableItem : UINode
{
    private const float blinkTotalDuration = 1.5f;
    private const float blinkInterval = 0.2f;
    private const float c_Radius = 184;

    private readonly UINode reward;
    private readonly UIEntityAnchoring img_icon = new() { Name = "img_icon" };
    private readonly Text Text_Name;
    private readonly Text Text_Num;

    /// <param name="rewardId">The number of the prize. The first is at the top.</param>
    public TravelTurntableItem(int rewardId, float sectionAngle)
        : base($"Reward{rewardId}", 150, 170)
    {
        // The wheel turns anticlockwise, so the prizes are arranged clockwise.
        float angle = rewardId * sectionAngle * MathF.PI / 180;
        // Prize 1 is at 60 degrees, about 159 to the right and 92 up. Its own turn of -60 degrees
        // cancels the wheel's turn, so a prize stands upright when it reaches the top.
        this.AtAnchor(0.5f, 0.5f, MathF.Sin(angle) * c_Radius, MathF.Cos(angle) * c_Radius).Rotated(-rewardId * sectionAngle);
        reward = Add(Ui.Glow(210, Theme.Buy).Named("reward").AtAnchor(0.5f, 0.5f));
        Add(img_icon.Sized(96).AtAnchor(0.5f, 1, 0, -2));
        Text_Num = Add(Ui.Text("", Role.Label, 0.5f).Named("Num").AtAnchor(0.5f, 1, 22, -68).Sized(110, 32));
        Text_Name = Add(Ui.Text("", Role.Tiny, 0.5f).Named("Name").AtAnchor(0.5f, 1, 0, -102).Sized(128, 26));
    }

    public void Setreward(bool isopen, ItemChanceReward? prize)
    {
        reward.ActiveSelf = isopen;
        img_icon.Clear();
        if (prize != null)
        {
            img_icon.Show(prize.ID);
            Text_Name.Value = GameEntry.ConfigTable.Tables.GetItemName(prize.ID);
            Text_Num.Value = $"x{prize.Num}";
        }
    }

    public void ShowRewardInfo()
    {
        reward.ActiveSelf = true;
        reward.Alpha = 1;
        // Rounded down to an even number, so that the last fade of the yoyo leads back to full
        // brightness: 1.5 / 0.2 / 2 is 3.75, which gives 6 fades. They take 1.2 seconds and end
        // before the form closes.
        int blinks = (int)(blinkTotalDuration / blinkInterval / 2) * 2;
        reward.FadeTo(0, blinkInterval).SetEase(Eases.Linear).SetLoops(blinks, LoopType.Yoyo).OnComplete(() => reward.Alpha = 1);
    }

    public void Clear() => img_icon.Clear();
}
