/*
 * Shows a journey in progress on a scene page whose sheet has two faces: the journal with energy
 * and buttons, and an ending with the results. Build creates the nodes, OnOpen fills them from
 * TravelMgr, which holds the state of the journey, and subscribes to its events. Restore is the
 * common way to show that state, on opening as well as after TravelRestoredEventArgs: it starts
 * Walk if an event waits, and checks the energy otherwise. Tiredness or a confirmed early end
 * leads to Over, which only swaps the faces; the request to end the journey is sent by
 * GoEndingView.
 */
namespace Vantry.Game;

/// <summary>The current journey: the travellers on the road, their attributes, and the journal. Each step leads to an event.</summary>
public sealed partial class TravelingForm : UGuiForm
{
    private const float c_SheetHeight = 726;
    private const float c_SheetEdge = 18;
    private const float c_MaxGap = 164;
    private const float c_PartyWidth = 520;
    private const float c_ElfSize = 170;

    /// <summary>
    /// One slot for each traveller. The list only grows: OnInitElf reuses the slots on the next
    /// opening and hides those beyond the current party.
    /// </summary>
    private readonly List<(UIEntityAnchoring Anchor, SpriteView Bundle)> m_Travellers = [];
    /// <summary>
    /// Holds an elf only once the callback of Show has delivered it, so Play doesn't reach one that
    /// is still on its way.
    /// </summary>
    private readonly List<UIEntityItem> ElfItem = [];
    private readonly TravelAttribute[] Att = [.. TravelLooks.Attributes.Select(static type => new TravelAttribute(type))];
    private readonly TravelResult[] m_Results = [.. TravelLooks.Attributes.Select(static type => new TravelResult(type))];
    private ScenePage m_Page = null!;
    private TravelParallaxBackground m_ParallaxBackground = null!;
    private TravelLoadingLevel m_LoadingLevel = null!;
    private TravelingFormListAdapter m_Adapter = null!;
    private UINode m_Down = null!;
    private UINode EndingView = null!;
    private UINode rewardparentObj = null!;
    private UINode BtnOvere = null!;
    private UINode uiText = null!;
    private TextButton BtnGo = null!;
    private TextButton BtnGoInstern = null!;
    private Bar m_EnegryLoad = null!;
    private Text m_TxtTickets = null!;
    private Text m_TxtEnd = null!;
    /// <summary>
    /// The energy that the bar was last drawn with, which can differ from Travel.Energy until
    /// OnEnegryUpdate runs again.
    /// </summary>
    private int m_ShownEnergy;

    private static TravelMgr Travel => TravelMgr.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    /// <summary>Whether the travellers have neither free steps nor enough energy for another one.</summary>
    private static bool IsTired => Travel.ActionTicketCount <= 0 && Travel.Energy < Tables.DTGlobalConstant.Data.TravelEnergyConsume;

    protected override UINode Build()
    {
        m_ParallaxBackground = new TravelParallaxBackground().Stretched(0, c_SheetHeight - c_SheetEdge);
        m_ParallaxBackground.Add(new Landscape().OnClicked(OnTapLandscape).Stretched());
        m_Page = new ScenePage("...", m_ParallaxBackground, c_SheetHeight, SheetStyle.Wood) { Close = Close };
        m_Page.CloseButton.Name = "BtnClsoe";
        m_Page.Add(new TravelLoadingLevel().As(out m_LoadingLevel).AtAnchor(0.5f, 1, 0, -123));
        BuildEvents();
        BuildSheet(m_Page.Sheet);
        BuildEnding(m_Page.Sheet);
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // One more log entry than completed steps, such as 4 entries at process 3, marks a result
        // that wasn't seen. This is settled before the progress and the journal are read below.
        if (Travel.TravelLogList.Count > Travel.m_CurrentTravelProcess)
        {
            // The event was already finished when the form was closed.
            Travel.OnResultSeen();
        }

        var place = TravelLooks.DestinationOf(Travel.DestinationId);
        m_Page.Sign.SetTitle(place?.Name ?? Texts.Get("Function/Travel"));
        m_ParallaxBackground.SetCountry(TravelLooks.CountryOf(place));
        m_ParallaxBackground.ResetSpeed();
        m_LoadingLevel.SetProgress(Travel.m_CurrentTravelProcess, 0);
        WhileOpen.EachFrame(Advance);
        WhileOpen.Subscribe<TravelEnegryEventArgs>(_ => OnTravelEnegryUpdate());
        // A duel that couldn't be declined reports back here: TravelingPKForm fires this event
        // when its story has closed.
        WhileOpen.Subscribe<TravelComboEventArgs>(_ =>
        {
            // The answer may come when the form was closed and opened again, and the event begins anew or is asked already.
            m_Walk?.End();
            GameEntry.UI.CloseUIForm(UIFormId.TravelingEventForm);
            PkBtnGroup.ActiveSelf = false;
            OnComBoInit();
        });
        WhileOpen.Subscribe<TravelRestoredEventArgs>(_ =>
        {
            GameEntry.UI.CloseUIForm(UIFormId.TravelingEventForm);
            // Destination 0 means that there is no journey to show, so the form closes instead of
            // restoring.
            if (Travel.DestinationId != 0)
            {
                Restore();
            }
            else
            {
                GameEntry.UI.CloseUIForm(this);
            }
        });
        // Comes before Restore, which sets the elves walking. Those that arrive later start to
        // walk in their own callback.
        OnInitElf();
        Restore();
        WhileOpen.Delay(TravelLooks.AtRest, static () => GuideManager.Instance.CheckGuide(GuideID.ModelGuide_TravelEnter));
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        EndSteps();
        // The slots stay for the next opening and only their elves are cleared. ElfItem has to be
        // emptied too, because OnInitElf adds the elves anew.
        m_Travellers.ForEach(static traveller => traveller.Anchor.Clear());
        ElfItem.Clear();
        m_Adapter.SetItems([]);
        base.OnClose(isShutdown, userData);
    }

    /// <summary>Ends the journey early, after a question.</summary>
    private void OnTravelOver() =>
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get("UI/Travel/End"),
                OnClickConfirm = _ => Over(),
            }
        );

    private void Advance()
    {
        // The road moves first, since the signposts are placed by the distance it has travelled
        // and would otherwise lag one frame behind.
        m_ParallaxBackground.Advance(Clock.Delta);
        foreach (var signpost in m_Signposts)
        {
            if (signpost.ActiveSelf)
            {
                signpost.MoveWithRoad(m_ParallaxBackground.Travelled);
            }
        }
    }

    // Shows the current state, after the form was opened or an answer was lost. An event that waits for the player is shown again.
    private void Restore()
    {
        // Earlier steps end first, so that a second Walk never runs beside the one started below.
        EndSteps();
        ShowSheet(true);
        OnEnegryUpdate();
        Array.ForEach(Att, static attribute => attribute.Refresh());
        InitEventLog();
        RefreshTickets();
        bool isWaiting = Travel.EventId != 0;
        ShowButtons(!isWaiting);
        Play(ElfBody.Walk, 1);
        m_ParallaxBackground.ResetSpeed();
        if (isWaiting)
        {
            m_Walk = WhileOpen.Run(Walk());
        }
        else
        {
            // Energy is only checked when no event waits, so a tired party still plays its last
            // event before the ending appears.
            CheckEnergy();
        }
    }

    private void BuildSheet(UINode sheet)
    {
        m_Down = sheet.Add(Ui.Box().Named("Down").Stretched());
        var attributes = Ui.Row(Att).Named("Att").FromTopLeft(30, 34, 690, 96);
        foreach (var attribute in Att)
        {
            attribute.Flexible().Sized(0, 96);
        }

        m_Down.Add(attributes);
        m_Down.Add(new TravelingFormListAdapter().As(out m_Adapter).FromTopLeft(30, 142, 690, 396));
        m_Down.Add(Ui.Picture("Travel/boots", 66).FromTopLeft(30, 540));
        m_Down.Add(Ui.Bar(Theme.Go, 590, 40).As(out m_EnegryLoad).FromTopLeft(112, 552));
        uiText = m_Down
            .Add(Ui.OutlinedText($"-{Tables.DTGlobalConstant.Data.TravelEnergyConsume}", 34, Theme.Stop.Darken(0.4f)).Named("uiText"))
            .Sized(100, 44)
            .Hidden();
        rewardparentObj = m_Down.Add(
            Ui.Pill(CurrencyType.TravelSpecialTicket.Picture, "00", 52).Named("rewardparentObj").FromTopLeft(596, 546)
        );
        // Finds the text that the pill was built with. RefreshTickets replaces its "00" with the
        // real count.
        m_TxtTickets = rewardparentObj.GetInChildren<Text>()!;
        m_Down.Add(Ui.Button(Texts.Get("UI/Travel/HeadHome"), Theme.Calm, OnTravelOver).As(out BtnOvere).FromTopLeft(30, 606, 192, 90));
        m_Down.Add(Ui.Button(Texts.Get("UI/Travel/Onwards"), Theme.Go, OnBtnForward).As(out BtnGo).FromTopLeft(240, 606, 480, 90));
        // Lies exactly over BtnGo. ShowButtons keeps one of the two visible, so a change of place
        // must be made to both.
        m_Down.Add(Ui.Button(Texts.Get("UI/Travel/OnTheWay"), Theme.Off, OnBtnForward).As(out BtnGoInstern).FromTopLeft(240, 606, 480, 90));
    }

    private void BuildEnding(UINode sheet)
    {
        EndingView = sheet.Add(Ui.Box().Named("EndingView").Stretched());
        EndingView.Add(Ui.Paragraph("", Role.Heading, 0.5f).As(out m_TxtEnd).FromTopLeft(75, 56, 600, 96));
        for (int i = 0; i < m_Results.Length; i++)
        {
            // Cards of 218 stand 226 apart, which leaves 8 between them. The card with i = 2 runs
            // from 492 to 710.
            EndingView.Add(m_Results[i].FromTopLeft(40 + i * 226, 170, 218, 300));
        }

        EndingView.Add(
            Ui.Button(Texts.Get("UI/Travel/GoHome"), Theme.Go, GoEndingView)
                .Named("BtnEnd")
                .OnEscape(LeaveEnding)
                .FromTopLeft(165, 606, 420, 90)
        );
    }

    private void ShowSheet(bool isGoingOn)
    {
        m_Down.ActiveSelf = isGoingOn;
        EndingView.ActiveSelf = !isGoingOn;
    }

    /// <summary>
    /// While an event is under way, the player can neither go on, head home nor use the close
    /// button.
    /// </summary>
    private void ShowButtons(bool canGo)
    {
        BtnGo.ActiveSelf = canGo;
        BtnGoInstern.ActiveSelf = !canGo;
        BtnOvere.ActiveSelf = m_Page.CloseButton.ActiveSelf = canGo;
    }

    private void OnEnegryUpdate()
    {
        m_ShownEnergy = Travel.Energy;
        // A starting energy of 0 gives an empty bar instead of a division by zero. With 50 of 40
        // the bar is just full, but the caption still says 50/40.
        m_EnegryLoad.FillAmount = Travel.InitEnergy > 0 ? Math.Clamp((float)Travel.Energy / Travel.InitEnergy, 0, 1) : 0;
        m_EnegryLoad.Caption = $"{Travel.Energy}/{Travel.InitEnergy}";
    }

    private void RefreshTickets()
    {
        rewardparentObj.ActiveSelf = Travel.ActionTicketCount > 0;
        rewardparentObj.Alpha = 1;
        m_TxtTickets.Value = Travel.ActionTicketCount.ToString(CultureInfo.InvariantCulture);
        // Beside the tickets the bar ends at 112 + 470 = 582, short of the pill at 596. Without
        // them it reaches 702.
        m_EnegryLoad.Sized(rewardparentObj.ActiveSelf ? 470 : 590, 40);
    }

    // Each traveller carries a swinging bundle.
    private void OnInitElf()
    {
        // Ids without an elf drop out here, so the slots are filled without holes.
        ElfInfo[] elves = [.. Travel.TravelIngElfIds.Select(ElfMgr.Instance.GetElf).OfType<ElfInfo>()];
        // Three travellers stand 164 apart, because 520 / 3 is more than the limit, and four stand
        // 130 apart. The lower bound of 1 avoids dividing by zero for an empty party.
        float gap = MathF.Min(c_MaxGap, c_PartyWidth / Math.Max(1, elves.Length));
        while (m_Travellers.Count < elves.Length)
        {
            int i = m_Travellers.Count;
            var bundle = m_ParallaxBackground.Party.Add(new SpriteView(Sprites.Get(TravelLooks.BundleOf(i)), 0.84f)).Swinging(3, 0.9f);
            m_Travellers.Add((m_ParallaxBackground.Party.Add(new UIEntityAnchoring().Named($"{i}").Sized(c_ElfSize)), bundle));
        }

        for (int i = 0; i < m_Travellers.Count; i++)
        {
            var (anchor, bundle) = m_Travellers[i];
            anchor.ActiveSelf = bundle.ActiveSelf = i < elves.Length;
            if (i < elves.Length)
            {
                float x = 112 + i * gap;
                // Every second traveller stands 8 units off the line, so the party doesn't look
                // like a straight row.
                float y = TravelParallaxBackground.RoadY + i % 2 * 8;
                anchor.StandingAt(x, y + 8);
                bundle.CenteredAt(x, y);
                anchor.Show(
                    elves[i].GetDressIdOrConfigId(),
                    elf =>
                    {
                        ElfItem.Add(elf);
                        elf.ChangeAnima(ElfBody.Walk);
                    }
                );
            }
        }
    }

    private void Play(string movement, float speed)
    {
        foreach (var elf in ElfItem)
        {
            elf.ChangeAnima(movement);
            elf.ChangeScale(speed);
        }
    }

    private void CheckEnergy()
    {
        if (IsTired)
        {
            Over();
        }
    }

    private void Over()
    {
        ShowSheet(false);
        // ShowButtons may have hidden the close button, and the ending must offer it again.
        m_Page.CloseButton.ActiveSelf = true;
        // The text follows the energy and not the way here: a player who confirms the early end
        // while tired also reads the tired text.
        m_TxtEnd.Value = Texts.Get(IsTired ? "UI/Travel/Tired" : "UI/Travel/TurnBack");
        Array.ForEach(m_Results, static result => result.Refresh());
    }

    // A player who turns back early can still continue the journey later.
    private void LeaveEnding()
    {
        // Tired travellers can't take another step, so leaving does the same as the button and
        // ends the journey.
        if (IsTired)
        {
            GoEndingView();
        }
        else
        {
            Close();
        }
    }

    /// <summary>
    /// The forms change only in the callback, so this one stays open until the end of the journey
    /// is answered.
    /// </summary>
    private void GoEndingView() =>
        Travel.C_USER_TRAVEL_END(() =>
        {
            GameEntry.UI.CloseUIForm(this);
            GameEntry.UI.OpenUIForm(UIFormId.TravelEndingForm);
        });
}
