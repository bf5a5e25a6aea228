/*
 * Runs one step of a journey from the tap on the forward button to the next rest. OnBtnForward
 * sends the request; OnTravelEnegryUpdate then starts Walk, which ends in OpenEevent. That hands
 * over to a form, a story, a game or a short wait, and the step resumes when OnComBoInit shows the
 * rating and the gains. ShowGains waits, and FinishStep writes the journal, sends the gains flying
 * and schedules CheckEnergy. The running stage is held in m_Walk and m_GainsRoutine, so that
 * EndSteps can stop it, and the current event and its gains are read from Travel.
 */
namespace Vantry.Game;

// One step of the journey: the walk, the event, and its result.
public sealed partial class TravelingForm
{
    private const float c_WalkTime = 2;
    private const float c_WalkSpeed = 2;
    private const float c_WalkPace = 3;
    private const float c_NameTime = 1.5f;
    private const float c_RandomTime = 3;
    private const float c_GainsTime = 2;
    private const float c_GainsFadeTime = 1;

    // A tap so soon was meant for what was there before.
    private const float c_ReactionSeconds = 0.4f;
    /// <summary>
    /// Where the sign should stand on the screen when the walk ends.
    /// </summary>
    private const float c_SignX = 640;
    private const float c_FlightTime = 0.55f;
    private const float c_FloatTime = 1.5f;
    private const int c_LostGameRating = 4;

    /// <summary>
    /// Used in turn, so signs of earlier walks can still slide out of sight. The seventh walk takes
    /// the first sign again.
    /// </summary>
    private readonly TravelSignpost[] m_Signposts = [new(), new(), new(), new(), new(), new()];
    /// <summary>
    /// Index i belongs to TravelLooks.Attributes[i]. FlyGain relies on the same order in Att.
    /// </summary>
    private readonly UINode[] m_Gains = new UINode[TravelLooks.Attributes.Length];
    private UINode Combo = null!;
    private UINode PkBtnGroup = null!;
    private UINode m_Banner = null!;
    private Text m_TxtBanner = null!;
    private Text m_Text_des = null!;
    private Image m_Img_buleIcon = null!;
    private Image m_Img_redIcon = null!;
    /// <summary>
    /// Holds whichever stage is running: Walk, LookAround or the delayed CheckEnergy.
    /// </summary>
    private Owned? m_Walk;
    private Owned? m_GainsRoutine;
    private double m_PauseBegan;
    private bool m_IsPauseEnded;
    private int m_NextSignpost;

    private void BuildEvents()
    {
        foreach (var signpost in m_Signposts)
        {
            // The signs are on the road, behind the travellers.
            m_ParallaxBackground.Road.Add(signpost.Hidden()).SiblingIndex = 0;
        }

        m_Banner = m_Page.Add(Ui.Ribbon("...", 560, 40).Named("Banner").AtAnchor(0.5f, 1, 0, -186)).Hidden();
        m_TxtBanner = m_Banner.GetInChildren<Text>(true)!;
        Combo = m_Page.Add(Ui.Row().Named("Combo").AtAnchor(0.5f, 1, 0, -286).Sized(520, 120)).Hidden();
        ((LinearBox)Combo).MainAlign = Align.Center;
        ((LinearBox)Combo).Gap = 20;
        for (int i = 0; i < m_Gains.Length; i++)
        {
            m_Gains[i] = Combo.Add(
                new Surface($"{i}", PageSurfaces.Pill)
                    .Sized(150, 84)
                    .With(
                        Ui.Picture(TravelLooks.IconOf(TravelLooks.Attributes[i]), 64).AtAnchor(0, 0.5f, 10, 0),
                        Ui.OutlinedText("", 42, Theme.Ink).Stretched(70, 0, 10)
                    )
            );
        }

        // Asks whether to accept a special challenge. OpenEevent fills and shows it, and both
        // buttons lead to OnBtnPK, which hides it.
        PkBtnGroup = m_Page.Overlay.Add(Ui.Panel().Named("PkBtnGroup").AtAnchor(0.5f, 0, 0, 130).Sized(650, 400)).Hidden();
        PkBtnGroup.With(
            Ui.Picture("Travel/cy_swbz_1b", 84).As(out m_Img_redIcon).AtAnchor(0, 1, 60, -36),
            Ui.OutlinedText("VS", 44, Theme.Stop.Darken(0.3f)).AtAnchor(0.5f, 1, 0, -48).Sized(120, 60),
            Ui.Picture("Travel/cy_swbz_1b", 84).As(out m_Img_buleIcon).AtAnchor(1, 1, -60, -36),
            Ui.Paragraph("", Role.Body, 0.5f).As(out m_Text_des).Stretched(46, 128, 46, 130),
            Ui.Button(Texts.Get("UI/Travel/Decline"), Theme.Calm, () => OnBtnPK(false))
                .Named("BtnDecline")
                .AtAnchor(0, 0, 40, 34)
                .Sized(230, 80),
            Ui.Button(Texts.Get("UI/Travel/Accept"), Theme.Go, () => OnBtnPK(true))
                .Named("BtnAccept")
                .AtAnchor(1, 0, -40, 34)
                .Sized(320, 80)
        );
    }

    private void EndSteps()
    {
        // The routines end before the nodes are hidden, or they could show them again and continue
        // a step that is over.
        m_Walk?.End();
        m_GainsRoutine?.End();
        m_Walk = null;
        m_GainsRoutine = null;
        Combo.ActiveSelf = PkBtnGroup.ActiveSelf = m_Banner.ActiveSelf = uiText.ActiveSelf = false;
        Array.ForEach(m_Signposts, static signpost => signpost.Clear());
    }

    private void OnBtnForward()
    {
        // Only a resting party can set out, so a second tap during a step gives a message and no
        // second request.
        if (Travel.State != JourneyState.Resting)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/WalkingAlready"));
            return;
        }

        Travel.C_USER_TRAVEL_GO();
        ShowButtons(false);
    }

    private void OnTravelEnegryUpdate()
    {
        // Compared before OnEnegryUpdate refreshes the display. If the energy has not fallen, no
        // number floats up.
        if (Travel.Energy < m_ShownEnergy)
        {
            ShowSpentEnergy();
        }

        OnEnegryUpdate();
        rewardparentObj.ActiveSelf = false;
        ShowButtons(false);
        // Ends what is left of the previous step, so that two walks do not move the road at once.
        m_Walk?.End();
        m_Walk = WhileOpen.Run(Walk());
    }

    private void ShowSpentEnergy()
    {
        // A float that is still running would fight with the new one over position and opacity.
        // SetTarget below is what ties the tween to uiText, so that EndAll finds it.
        Motions.EndAll(uiText);
        uiText.ActiveSelf = true;
        uiText.Alpha = 1;
        // Each float leaves the text 50 higher, so it has to start from its place again.
        uiText.CenteredAt(400, 560);
        float from = uiText.AnchoredPosition.Y;
        WhileOpen
            .Tween(
                0,
                1,
                c_FloatTime,
                t =>
                {
                    uiText.AnchoredPosition = uiText.AnchoredPosition with { Y = from + t * 50 };
                    uiText.Alpha = 1 - t;
                }
            )
            .SetTarget(uiText)
            .OnComplete(() => uiText.ActiveSelf = false);
    }

    private IEnumerator<Wait> Walk()
    {
        if (Tables.DTTravelEvent.GetOrDefault(Travel.EventId) is not { } travelEvent)
        {
            Log.Error($"There is no event {Travel.EventId}.");
            // Without a row there is nothing to meet, but the step must still finish, or the party
            // would stand still for good.
            OnComBoInit();
            yield break;
        }

        Play(ElfBody.Walk, c_WalkPace);
        m_ParallaxBackground.Accelerate(c_WalkSpeed);
        var signpost = m_Signposts[m_NextSignpost++ % m_Signposts.Length];
        // The sign's place on the road is the wanted screen position plus the distance still to be
        // walked. MoveWithRoad subtracts the distance travelled, so the sign reaches c_SignX just
        // as the party stops.
        float at =
            m_ParallaxBackground.Travelled
            + m_ParallaxBackground.ScreenToRoad(c_SignX)
            + TravelParallaxBackground.DistanceOf(c_WalkTime, c_WalkSpeed);
        signpost.Show(travelEvent, at, m_ParallaxBackground.Party.LocalScale.X);
        // Counts frame times and ends on the first frame at or after two seconds. Unlike Pause, a
        // tap does not shorten it, as the sign would not have arrived.
        for (float time = 0; time < c_WalkTime; time += Clock.Delta)
        {
            yield return Wait.Frame;
        }

        m_ParallaxBackground.StopMovement();
        Play(ElfBody.Idle, 1);
        PlayUISound(SoundId.Notice);
        ShowBanner(Texts.Get(travelEvent.KeyName));
        Effects.PlayInForm("MiniGame/EventAppearEff", m_Banner);
        yield return Pause(c_NameTime);
        m_Banner.ActiveSelf = false;
        OpenEevent(travelEvent);
    }

    // A pause in which there is something to see. Whoever has seen enough ends it with a tap on the landscape.
    private Wait Pause(float seconds)
    {
        // One pair of fields serves the current pause, and the condition reads them afresh. Pauses
        // must not overlap, since a second one would restart the first.
        m_PauseBegan = Clock.Now;
        m_IsPauseEnded = false;
        return Wait.Until(() => m_IsPauseEnded || Clock.Now - m_PauseBegan >= seconds);
    }

    /// <summary>
    /// A tap after 0.2 seconds changes nothing, one after 0.5 ends the pause. Taps between pauses
    /// have no effect, because Pause resets the flag.
    /// </summary>
    private void OnTapLandscape() => m_IsPauseEnded = Clock.Now - m_PauseBegan >= c_ReactionSeconds;

    private void ShowBanner(string text)
    {
        m_TxtBanner.Value = text;
        m_Banner.ActiveSelf = true;
        m_Banner.LocalScale = new Vector3(0.4f);
        m_Banner.ScaleTo(1, 0.3f).SetEase(Eases.OutBack);
    }

    /// <summary>
    /// Opens whatever the event consists of. The cases with a row in their condition fall through
    /// to the default if the row is missing, so the party looks around for a while and the journey
    /// goes on.
    /// </summary>
    private void OpenEevent(DRTravelEvent travelEvent)
    {
        int id = travelEvent.ID;
        switch (travelEvent.EventType)
        {
            case TravelEventType.Choice:
                GameEntry.UI.OpenUIForm(UIFormId.TravelingEventForm);
                break;
            case TravelEventType.Story:
                PlayStory(Tables.DTTravelStoryEvent.GetOrDefault(id)?.TravelStoryID, OnComBoInit);
                break;
            case TravelEventType.SpecialStory:
                PlayStory(Tables.DTTravelSpecialStoryEvent.GetOrDefault(id)?.TravelStoryID, OnComBoInit);
                break;
            case TravelEventType.Challenge:
                GameEntry.UI.OpenUIForm(UIFormId.TravelingPKForm, new TravelingPKFormParm(id, IsTravelSpecialChallenge: false));
                break;
            case TravelEventType.Turntable:
                // The winning slot is asked for first, and the wheel opens only with the answer,
                // because it needs its target on opening.
                Travel.USER_TRAVEL_EVENT_TRUNTABLE(static winKey => GameEntry.UI.OpenUIForm(UIFormId.TravelTurntableForm, winKey));
                break;
            case TravelEventType.MiNiGame when Tables.DTTravelGameEvent.GetOrDefault(id) is { } game:
                PlayGame(game.GameID, game.MiniGameRatingInfos);
                break;
            case TravelEventType.Encounter when Tables.DTTravelEncounterEvent.GetOrDefault(id) is { } met:
                // The game starts once the story is closed. It gets no ratings of its own, unlike
                // a plain game event.
                PlayStory(met.TravelStoryID, () => PlayGame(met.GameID, null));
                break;
            case TravelEventType.SpecialEncounter when Tables.DTTravelSpecialEncounterEvent.GetOrDefault(id) is { } met:
                PlayStory(met.TravelStoryID, () => PlayGame(met.GameID, null));
                break;
            case TravelEventType.SpecialChallenge when Tables.DTTravelSpecialChallengeEvent.GetOrDefault(id) is { } duel:
                // Only 1 to 3 are turned into an attribute, whose icon then stands on both sides.
                int asked = TravelRules.ChallengeOf(duel.ChallengeConfiguration).Asked;
                if (asked is >= 1 and <= 3)
                {
                    m_Text_des.Value = Texts.Get(duel.EventDetails);
                    m_Img_buleIcon.Sprite = m_Img_redIcon.Sprite = Sprites.Get(TravelLooks.IconOf((TravelAttributeType)asked));
                }

                PkBtnGroup.ActiveSelf = true;
                break;
            default:
                // Walk has nothing left to do after this call, so its handle can be replaced.
                m_Walk = WhileOpen.Run(LookAround());
                break;
        }

        // Comes before the result line even if a story fails to open and OnComBoInit runs at once,
        // since ShowGains still waits before FinishStep adds that line.
        AddDayEventLog(id);
    }

    private IEnumerator<Wait> LookAround()
    {
        yield return Pause(c_RandomTime);
        OnComBoInit();
    }

    // If the story can't be opened, the journey goes on without it.
    private static void PlayStory(int? story, Action next)
    {
        // The next stage runs either when the story closes or, if no form was opened, immediately.
        // A missing story number is passed as 0.
        if (
            GameEntry.UI.OpenUIForm(
                UIFormId.PlotStoryForm,
                new PlotStoryParams(PlotStoryMode.OnItsOwn, story ?? 0) { Place = TravelLooks.CurrentCountry, OnCloseComplete = next }
            ) == null
        )
        {
            next();
        }
    }

    private static void PlayGame(int game, List<MiniGameRatingInfo>? ratings)
    {
        // An unknown game counts as lost, so that the event still gets a result and the step can
        // end.
        if (Tables.DTMiniGameInfo.GetOrDefault(game) == null)
        {
            Travel.C_USER_TRAVEL_EVENT_GAME_FINISH(c_LostGameRating);
            return;
        }

        MiniGameMgr.LaunchMiniGame(game, ratings, static rating => Travel.C_USER_TRAVEL_EVENT_GAME_FINISH((int)rating));
    }

    private void OnBtnPK(bool ispk)
    {
        PkBtnGroup.ActiveSelf = false;
        // Read before the story starts, so that the duel opens for the event that was accepted.
        int id = Travel.EventId;
        if (ispk && Tables.DTTravelSpecialChallengeEvent.GetOrDefault(id) is { } duel)
        {
            PlayStory(
                duel.FrontEventStoryID,
                () => GameEntry.UI.OpenUIForm(UIFormId.TravelingPKForm, new TravelingPKFormParm(id, IsTravelSpecialChallenge: true))
            );
        }
        else
        {
            // Also reached by accepting when the row is missing. A declined duel has no outcome,
            // so it gets no result line in the journal.
            Travel.USER_TRAVEL_EVENT_SPECIAL_CHALLENGE(ChallengeAnswer.Declined);
        }
    }

    /// <summary>Shows the result of the event, and lets the travellers go on.</summary>
    private void OnComBoInit()
    {
        // This often runs as a late callback, for instance when a story closes. By then the form
        // or the journey may be gone.
        if (!Available || Travel.DestinationId == 0)
        {
            return;
        }

        m_GainsRoutine?.End();
        // The last log is taken as the result of this event, so it must be in the list before this
        // method runs. Without a log the gains are still shown, but no rating.
        var row = Travel.TravelLogList.Count > 0 ? JournalInfoToItemModel(Travel.TravelLogList[^1]) : null;
        if (row != null)
        {
            ShowEventRating(row.Rating);
        }

        Combo.ActiveSelf = true;
        // Stops the previous fade, which a tap may have left unfinished, before the opacity is
        // restored.
        Motions.EndAll(Combo);
        Combo.Alpha = 1;
        GuideManager.Instance.CheckGuide(GuideID.ModelGuide_TravelEnter_2);
        for (int i = 0; i < m_Gains.Length; i++)
        {
            var type = TravelLooks.Attributes[i];
            // Only attributes with an entry get a pill, even if the entry is 0. A positive gain
            // gets a plus, as in +5; a negative one brings its own sign.
            m_Gains[i].ActiveSelf = Travel.Dic_GO.TryGetValue(type, out int gain);
            if (m_Gains[i].ActiveSelf)
            {
                m_Gains[i].GetInChildren<Text>()!.Value = gain > 0 ? $"+{gain}" : $"{gain}";
                m_Gains[i].LocalScale = new Vector3(0.5f);
                m_Gains[i].ScaleTo(1, 0.3f).SetEase(Eases.OutBack);
                GameEntry.Event.Fire(this, TravelAttributeUpdateEventArgs.Create(type, gain));
            }
        }

        m_GainsRoutine = WhileOpen.Run(ShowGains(row));
    }

    private IEnumerator<Wait> ShowGains(TravelingFormListItemModel? row)
    {
        // The delay and the fade take 2 + 1 seconds, the same as the pause below, so the step goes
        // on just when the pills have vanished. A tap ends the pause sooner, and FinishStep then
        // hides them at once.
        Combo.FadeTo(0, c_GainsFadeTime).SetEase(Eases.InCubic).SetDelay(c_GainsTime);
        yield return Pause(c_GainsTime + c_GainsFadeTime);
        FinishStep(row);
    }

    private void ShowEventRating(Quality rating)
    {
        // This rating gets no banner; the gains appear alone.
        if (rating == Quality.C)
        {
            return;
        }

        // The top rating is replaced by the level of the event itself, so the banner shows how
        // rare the event was. Without a row it stays as it is.
        if (rating == Quality.SS)
        {
            rating = Tables.DTTravelEvent.GetOrDefault(Travel.EventId)?.EventLevel ?? rating;
        }

        ShowBanner(UIExtension.GetEventLevelWord((int)rating));
        // Cuts off the leading folder, as PlayInForm gets its names without it: "Effect/X" becomes
        // "X". A name shorter than that prefix would throw.
        Effects.PlayInForm(UIExtension.GetEventLevel((int)rating)["Effect/".Length..], m_Banner);
    }

    private void FinishStep(TravelingFormListItemModel? row)
    {
        m_Banner.ActiveSelf = Combo.ActiveSelf = false;
        // Dic_GO is read again below for the flying gains, so this call must leave its entries in
        // place.
        Travel.OnResultSeen();
        m_LoadingLevel.SetProgress(Travel.m_CurrentTravelProcess);
        GameEntry.Event.Fire(this, ShowTravelSettleEventArgs.Create());
        m_ParallaxBackground.ResetSpeed();
        Play(ElfBody.Walk, 1);
        foreach (var type in Travel.Dic_GO.Keys)
        {
            // The attributes count from 1 and the arrays from 0, so attribute 1 uses index 0. This
            // holds only while the enum and TravelLooks.Attributes have the same order.
            FlyGain((int)type - 1);
        }

        if (row != null)
        {
            m_Adapter.AddLast(row);
        }

        // A tired party skips FlyItem, so its buttons do not come back here. CheckEnergy follows
        // in either case.
        if (!IsTired)
        {
            FlyItem();
        }

        // Waits until the flying gains have arrived.
        m_Walk = WhileOpen.Delay(c_FlightTime + 0.4f, CheckEnergy);
    }

    // Lets a gain fly from the banner to the attribute's icon.
    private void FlyGain(int index)
    {
        var from = PlaceOf(m_Gains[index]);
        var to = PlaceOf(Att[index].Icon);
        // Read at the start of the flight, so the icon shows the value of this step on arrival.
        int value = Travel.ValueOf(TravelLooks.Attributes[index]);
        Fly(
            TravelLooks.IconOf(TravelLooks.Attributes[index]),
            64,
            from,
            to,
            () =>
            {
                PlayUISound(SoundId.Star);
                Effects.PlayInForm("Travel3/ResultAttributeSettlement", Att[index].Icon);
                Att[index].ShowGained(value);
            }
        );
    }

    // Updates the display of free steps before the next one.
    private void FlyItem()
    {
        // With no free step left there is nothing to fly, so the buttons return at once.
        if (Travel.ActionTicketCount < 1)
        {
            RefreshTickets();
            ShowButtons(true);
            return;
        }

        // The player can already leave during the flight, while the remaining buttons wait for its
        // end.
        BtnOvere.ActiveSelf = m_Page.CloseButton.ActiveSelf = true;
        RefreshTickets();
        // Transparent rather than inactive, so that the ticket display keeps its place as the
        // target and appears when the icon arrives.
        rewardparentObj.Alpha = 0;
        Fly(
            CurrencyType.TravelSpecialTicket.Picture,
            90,
            new Vector2(0, 300),
            PlaceOf(rewardparentObj),
            () =>
            {
                rewardparentObj.Alpha = 1;
                ShowButtons(true);
            }
        );
    }

    private void Fly(string picture, float size, Vector2 from, Vector2 to, Action arrived)
    {
        var icon = m_Page.Add(Ui.Picture(picture, size).AtAnchor(0.5f, 0.5f, from.X, from.Y));
        // On arrival the icon is only hidden. It is destroyed when WhileOpen ends, also if that
        // cuts the flight short.
        WhileOpen.OnEnd(icon.Destroy);
        WhileOpen
            .Tween(
                0,
                1,
                c_FlightTime,
                t =>
                {
                    // A half sine lifts the straight path into an arc, 90 above it at the middle
                    // and 0 at both ends. Meanwhile the icon shrinks from 1.2 to 0.6.
                    icon.AnchoredPosition = Vector2.Lerp(from, to, t) + new Vector2(0, MathF.Sin(t * MathF.PI) * 90);
                    icon.LocalScale = new Vector3(1.2f - t * 0.6f);
                }
            )
            .SetEase(Eases.InOutSine)
            .OnComplete(() =>
            {
                icon.ActiveSelf = false;
                arrived();
            });
    }

    // Returns the position of a node, measured from the middle of the form.
    private Vector2 PlaceOf(UINode node)
    {
        // Local coordinates start at the pivot, so the way to the middle is added: with pivot 0
        // and size 100 it is 50. The line below takes off the same for the page, which gives
        // offsets that fit the centre anchor in Fly.
        var place = m_Page.ToLocal(node.ToWorld((new Vector2(0.5f) - node.Pivot) * node.Size));
        return place - (new Vector2(0.5f) - m_Page.Pivot) * m_Page.Size;
    }

    // Takes taps down to the sheet, and in a wide window also beside the interface.
    private sealed class Landscape : Button
    {
        public Landscape()
            : base("Landscape") => Sound = 0;

        /// <summary>
        /// Replaces X by the middle of the node, so only the height decides, and a tap far to the
        /// left or right still counts.
        /// </summary>
        protected override bool HitTest(Vector2 local) => base.HitTest(local with { X = (0.5f - Pivot.X) * Size.X });

        /// <summary>
        /// Empty, so that the landscape does not change its look when it is tapped.
        /// </summary>
        protected override void ShowPressed(bool isPressed) { }
    }
}
