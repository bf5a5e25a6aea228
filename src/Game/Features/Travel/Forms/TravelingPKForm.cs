/*
 * Plays a duel whose outcome is settled before the rope moves. OnOpen reads the event, StartBattle
 * works out both strengths and runs the animation, and its end calls Close, which the player can
 * also do earlier. Close opens the story for the victory or the defeat and gives it the next step:
 * the accepted answer for a special challenge, TravelComboEventArgs for any other duel. OnOpen
 * sets travelPKData and Close empties it, so that each opening hands on its result only once.
 */
namespace Vantry.Game;

/// <param name="TravelID">The event.</param>
/// <param name="IsTravelSpecialChallenge">Whether the player could decline the duel.</param>
public sealed record TravelingPKFormParm(int TravelID, bool IsTravelSpecialChallenge);

/// <summary>A tug-of-war between the travellers and an opponent. The stronger side wins.</summary>
public sealed class TravelingPKForm : UGuiForm
{
    private const float battleDuration = 2.5f;
    private const float moveDuration = 1;
    private const float shakeOffsetRange = 30;
    private const float shakeOneWayTime = 0.25f;
    private const float c_RopeWidth = 560;
    private const float c_ResultSeconds = 0.6f;

    private readonly UIEntityAnchoring m_Elf = new();
    private readonly UIEntityAnchoring m_Opponent = new();
    private Text redValueText = null!;
    private Text blueValueText = null!;
    private Image RedIcon = null!;
    private Image BuleIcon = null!;
    private UINode hitEffect = null!;
    private Rope m_Rope = null!;
    private TravelingPKFormParm? travelPKData;
    /// <summary>
    /// The strength of the travellers, with that of the opponent below. StartBattle sets both
    /// before the animation, so Close can judge the duel at any moment.
    /// </summary>
    private int _redValue;
    private int _blueValue;

    /// <summary>The player can close the form early. The duel then ends with the same result.</summary>
    public override void Close()
    {
        if (!Available || travelPKData is not { } param)
        {
            return;
        }

        // Emptied first, so that a second call, such as the end of the animation after an early
        // close, returns above.
        travelPKData = null;
        var (won, lost) = StoriesOf(param);
        // Static, because the step runs after this form has closed and must not depend on its
        // fields.
        Action next = param.IsTravelSpecialChallenge
            ? static () => TravelMgr.Instance.USER_TRAVEL_EVENT_SPECIAL_CHALLENGE(ChallengeAnswer.Accepted)
            : static () => GameEntry.Event.Fire(null, TravelComboEventArgs.Create());
        // The travellers also win if both sides are equally strong.
        bool isTold =
            GameEntry.UI.OpenUIForm(
                UIFormId.PlotStoryForm,
                new PlotStoryParams(PlotStoryMode.OnItsOwn, _redValue >= _blueValue ? won : lost)
                {
                    Place = TravelLooks.CurrentCountry,
                    OnCloseComplete = next,
                }
            ) != null;
        GameEntry.UI.CloseUIForm(this);
        // Without a story nothing would call OnCloseComplete, and the journey would stay at this
        // event. So the next step is taken directly.
        if (!isTold)
        {
            next();
        }
    }

    protected override UINode Build()
    {
        var panel = Ui.Panel().Named("PK").Sized(690, 620).AtAnchor(0.5f, 0.5f);
        panel.Add(Ui.Ribbon(Texts.Get("UI/Travel/Duel"), 500, 38).AtAnchor(0.5f, 1, 0, 36));
        panel.With(
            m_Elf.Sized(230).FromTopLeft(50, 90),
            m_Opponent.Sized(190).FromTopLeft(430, 126),
            Ui.OutlinedText("VS", 64, Theme.Stop.Darken(0.35f)).FromTopLeft(285, 180, 120, 90),
            new Rope().As(out m_Rope).FromTopLeft((690 - c_RopeWidth) / 2, 372, c_RopeWidth, 62)
        );
        // Anchored at the left end of the rope, so that MoveRope can place it by its distance from
        // there.
        m_Rope.Add(Ui.Box().Named("hitEffect").AtAnchor(0, 0.5f).Sized(1, 1)).As(out hitEffect);
        hitEffect.Pivot = new Vector2(0.5f);
        hitEffect.Add(Ui.Glow(130, Theme.Lamp).AtAnchor(0.5f, 0.5f));
        hitEffect.Add(
            new Surface("Star", static (canvas, r, _) => canvas.DrawShaded(Pen.Star(r.MidX, r.MidY, 40, 0.6f, 9), Theme.Buy), 6)
                .Sized(84)
                .AtAnchor(0.5f, 0.5f)
        );
        panel.With(
            new Image().As(out RedIcon).Sized(60).FromTopLeft(65, 452),
            new Text("0") { Style = new TextStyle(50, Theme.Ink) }
                .As(out redValueText)
                .FromTopLeft(136, 450, 130, 64),
            new Image().As(out BuleIcon).Sized(60).FromTopLeft(565, 452),
            new Text("0") { Style = new TextStyle(50, Theme.Ink) { Align = 1 } }
                .As(out blueValueText)
                .FromTopLeft(424, 450, 130, 64)
        );
        return AnimatePanel(panel);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The form must be opened with a TravelingPKFormParm, as the cast and the lines below rely
        // on it.
        travelPKData = (TravelingPKFormParm)userData!;
        var tables = GameEntry.ConfigTable.Tables;
        // The two kinds of duel have their own tables. A missing row leaves an empty
        // configuration.
        string configuration =
            (
                travelPKData.IsTravelSpecialChallenge
                    ? tables.DTTravelSpecialChallengeEvent.GetOrDefault(travelPKData.TravelID)?.ChallengeConfiguration
                    : tables.DTTravelChallengeEvent.GetOrDefault(travelPKData.TravelID)?.ChallengeConfiguration
            ) ?? "";
        StartBattle(TravelRules.ChallengeOf(configuration));
        // The first traveller whose elf is found stands for the whole party.
        if (TravelMgr.Instance.TravelIngElfIds.Select(ElfMgr.Instance.GetElf).FirstOrDefault(static elf => elf != null) is { } first)
        {
            m_Elf.Show(first.GetDressIdOrConfigId());
        }

        // The opponent's look comes from the general event table for both kinds of duel. Without a
        // row, or with 0, the place stays empty.
        int opponent = tables.DTTravelEvent.GetOrDefault(travelPKData.TravelID)?.EventPerf ?? 0;
        if (opponent > 0)
        {
            m_Opponent.Show(opponent);
        }

        WhileOpen.OnEnd(() =>
        {
            m_Elf.Clear();
            m_Opponent.Clear();
        });
    }

    /// <summary>
    /// A missing row gives story 0 for both outcomes.
    /// </summary>
    private static (int Won, int Lost) StoriesOf(TravelingPKFormParm param)
    {
        var tables = GameEntry.ConfigTable.Tables;
        if (param.IsTravelSpecialChallenge)
        {
            var duel = tables.DTTravelSpecialChallengeEvent.GetOrDefault(param.TravelID);
            return (duel?.WinAfterEventStoryID ?? 0, duel?.FailAfterEventStoryID ?? 0);
        }

        var challenge = tables.DTTravelChallengeEvent.GetOrDefault(param.TravelID);
        return (challenge?.WinAfterEventStoryID ?? 0, challenge?.FailAfterEventStoryID ?? 0);
    }

    private void StartBattle((int Asked, int Needed) challenge)
    {
        bool isAttribute = challenge.Asked is >= 1 and <= 3;
        // Asked has two meanings: 1 to 3 names an attribute, whose value in TravelMgr is the
        // strength, and any other number is the strength itself. So (2, 30) sets the value of
        // attribute 2 against 30, and (40, 30) sets 40 against 30. Negative strengths count as 0.
        _redValue = Math.Max(0, isAttribute ? TravelMgr.Instance.ValueBefore((TravelAttributeType)challenge.Asked) : challenge.Asked);
        _blueValue = challenge.Needed;
        if (isAttribute)
        {
            RedIcon.Sprite = BuleIcon.Sprite = Sprites.Get(TravelLooks.IconOf((TravelAttributeType)challenge.Asked));
        }

        redValueText.Value = $"{_redValue}";
        blueValueText.Value = $"{_blueValue}";
        // The travellers' part of the rope: 40 against 30 gives 40 / 70, about 0.57. If both are 0
        // the rope stays in the middle.
        float share = _redValue + _blueValue > 0 ? (float)_redValue / (_redValue + _blueValue) : 0.5f;
        float shake = shakeOffsetRange / c_RopeWidth;
        // The rope first sways around the middle, then moves to the share. One sway there and back
        // takes 0.5 seconds, so 2.5 seconds hold five whole ones and end at 0.5, where the second
        // part begins without a jump.
        WhileOpen
            .Sequence()
            .Append(
                WhileOpen
                    .Tween(0, battleDuration, battleDuration, time => MoveRope(0.5f + shake * MathF.Sin(time * MathF.PI / shakeOneWayTime)))
                    .SetEase(Eases.Linear)
            )
            .Append(WhileOpen.Tween(0, 1, moveDuration, t => MoveRope(0.5f + (share - 0.5f) * t)).SetEase(Eases.OutCubic))
            .AppendCallback(() =>
            {
                Effects.PlayInForm("MergeEff", hitEffect);
                // The same comparison as in Close, so that sound and story agree, even on a tie.
                PlayUISound(_redValue >= _blueValue ? SoundId.Win : SoundId.Lose);
            })
            .AppendInterval(c_ResultSeconds)
            .OnComplete(Close);
    }

    private void MoveRope(float share)
    {
        m_Rope.Share = share;
        hitEffect.AnchoredPosition = new Vector2(c_RopeWidth * share, 0);
    }

    private sealed class Rope() : UINode("Rope")
    {
        public float Share { get; set; } = 0.5f;

        protected override void OnDraw(SKCanvas canvas, float alpha)
        {
            var rect = Rect;
            float radius = rect.Height / 2;
            // Measured on the full width and not on the inset one, so that the split lies under
            // the star, which MoveRope places by c_RopeWidth.
            float split = rect.Left + rect.Width * Share;
            canvas.DrawRoundRect(rect, radius, radius, Pen.Fill(Theme.Ink.Fade(alpha)));
            var inner = rect.Inset(5);
            // Paired with Restore below, so that the clip doesn't cut what is drawn afterwards,
            // such as the star that reaches beyond the rope.
            canvas.Save();
            canvas.ClipRoundRect(new SKRoundRect(inner, radius - 5), antialias: true);
            canvas.DrawRect(new SKRect(inner.Left, inner.Top, split, inner.Bottom), Pen.Fill(Theme.Stop.Fade(alpha)));
            canvas.DrawRect(new SKRect(split, inner.Top, inner.Right, inner.Bottom), Pen.Fill(Theme.Calm.Fade(alpha)));
            canvas.DrawRect(new SKRect(inner.Left, inner.Top, inner.Right, inner.Top + 12), Pen.Fill(SKColors.White.Fade(0.3f * alpha)));
            canvas.Restore();
        }
    }
}
