/*
 * Shows the event page in one of two states, chosen by Activity.IsPlayable: running, with tasks,
 * packs and the start button, or ended, with the exchange button and a disabled button. The
 * constructor builds all controls once, and RefreshView only shows, hides or moves them. OnOpen
 * resets the fields that last for one opening, attaches the red dots and starts RefreshCountdown
 * for each frame. That method also notices the moment play ends, and then CloseGameForms clears
 * the forms above the page and refreshes it.
 */
namespace Vantry.Game;

/// <summary>The page of the ball game. After the game's end only the exchange shop is left.</summary>
public sealed class MatchSuperElevenView : ActivityUISubView
{
    private const string c_BallFolder = "Activity/MatchSuperEleven/Small/";

    private readonly Text m_TxtCountdown;
    private readonly Text m_TxtVit;
    private readonly RoundButton m_BtnTask;
    private readonly RoundButton m_BtnGiftBag;
    private readonly RoundButton m_BtnExchange;
    private readonly TextButton m_BtnStartGame;
    private readonly TextButton m_BtnGameEnd;
    private readonly Button m_VitObj;
    /// <summary>
    /// Whole second in which the countdown text was last written. Zero makes the first frame after
    /// opening write it at once.
    /// </summary>
    private int m_LastRefreshTime;
    /// <summary>
    /// Playable state at the previous countdown update. Comparing it with the current state finds
    /// the change from running to ended exactly once.
    /// </summary>
    private bool m_WasPlayable;

    public MatchSuperElevenView()
    {
        const float floor = 800;
        var page = Add(
            new ScenePage(
                Texts.Get("Function/MatchSuperEleven"),
                Scenery.Parlour with
                {
                    Sky = Colors.Rgb(0x7F86CE),
                    LowerSky = Colors.Rgb(0xD6CDF4),
                    Horizon = Colors.Rgb(0x8E8ACB),
                    Ground = Colors.Rgb(0xB98C86),
                    HorizonHeight = 250,
                },
                Foot
            )
            {
                Close = CloseForm,
            }
        );
        page.Scene.With(
            Ui.Glow(0, Theme.Lamp).FromTopLeft(95, 150, 560),
            new Surface("Cot", WeekSurfaces.Cot, 40) { Color = Colors.Rgb(0x8FA0EA) }.FromTopLeft(
                125,
                260,
                500,
                floor - 260 + WeekSurfaces.Bed
            )
        );
        AddSleepers(page);

        var energy = Ui.Pill(CurrencyType.MatchSuperElevenEnergy.Picture, "", 56);
        // The pill starts with an empty text, which RefreshVit fills. The lookup must find a Text
        // in the pill, as RefreshVit uses it unchecked.
        m_TxtVit = energy.GetInChildren<Text>()!;
        // The start and the end button share the place 165, 980, so RefreshView must keep exactly
        // one of them visible.
        page.Scene.With(
            new ElfView(Species.Honeybop, ElfBody.Sleep, 200).StandingAt(88, 912),
            Ui.Text("", Role.Label, 0.5f).WithBackground().As(out m_TxtCountdown).FromTopLeft(125, 116, 500, 40),
            new Button("BtnVit")
                .With(energy.Stretched())
                .As(out m_VitObj)
                .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.GetMatchSuperElevenPropForm, CurrencyType.MatchSuperElevenEnergy))
                .FromTopLeft(295, 168, 160, 56),
            new RoundButton("MainUI/Function/RankActivity", Texts.Get("UI/MatchSuperEleven/Ranking"), Theme.Calm, 96)
                .Named("BtnRank")
                .OnClicked(static () => Activity.OpenRankForm())
                .FromTopLeft(634, 170),
            new RoundButton("UserInfo/help", Texts.Get("Common/RuleExplain"), Theme.PaperLine, 96)
                .Named("BtnTip")
                .OnClicked(MatchSuperElevenActivity.OpenRules)
                .FromTopLeft(20, 170),
            new RoundButton("TaskAndAchieve/Match", Texts.Get("Common/Task"), Theme.Buy, 96)
                .As(out m_BtnTask)
                .OnClicked(OnBtnTask)
                .FromTopLeft(634, 320),
            new RoundButton("Shop/Parcel", Texts.Get("Pack/Title"), Theme.Buy, 96)
                .As(out m_BtnGiftBag)
                .OnClicked(static () => Activity.OpenPacks(Texts.Get("Function/Name/Shop")))
                .FromTopLeft(634, 470),
            new RoundButton(CurrencyType.MatchSuperElevenCoin.Picture, Texts.Get("Common/Btn/Exchange"), Theme.Go, 96)
                .As(out m_BtnExchange)
                .OnClicked(OnBtnExchange)
                .FromTopLeft(634, 620),
            Ui.Button(
                    Texts.Get("UI/MatchSuperEleven/TuckIn"),
                    Theme.Go,
                    static () => GameEntry.UI.OpenUIForm(UIFormId.SyntheticBigWatermelonForm)
                )
                .As(out m_BtnStartGame)
                .FromTopLeft(165, 980, 420, 100),
            Ui.Button(Texts.Get("UI/MatchSuperEleven/LightsOut"), Theme.Stone).As(out m_BtnGameEnd).FromTopLeft(165, 980, 420, 100)
        );
        // Serves only as a label for the ended state, so it has no click handler.
        m_BtnGameEnd.IsEnabled = false;
    }

    /// <summary>
    /// Kind picks the picture by being appended to c_BallFolder, and X and Y are the centre of the
    /// picture, not its corner.
    /// </summary>
    private static void AddSleepers(ScenePage page)
    {
        (int Kind, float X, float Y, float Size, float Angle)[] sleepers =
        [
            (9, 276, 688, 224, -12),
            (8, 478, 704, 192, 16),
            (6, 388, 562, 146, 8),
            (5, 530, 548, 122, -24),
            (4, 230, 530, 102, 22),
            (2, 308, 492, 66, 14),
        ];
        foreach (var (kind, x, y, size, angle) in sleepers)
        {
            // The second bobbing value grows with the size, so the sleepers don't move in step: 66
            // gives about 1.86 and 224 about 2.5.
            page.Scene.Add(Ui.Picture($"{c_BallFolder}{kind}", size).CenteredAt(x, y).Rotated(angle).Bobbing(3, 1.6f + size * 0.004f));
        }
    }

    /// <summary>
    /// Looked up anew at each use, which also lets the static click handlers reach the activity
    /// without holding the page.
    /// </summary>
    private static MatchSuperElevenActivity Activity => ActivityMgr.Instance.Get<MatchSuperElevenActivity>();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_LastRefreshTime = 0;
        // Taken before the frame callback starts. A page opened after the end therefore starts
        // with false, and no forms are closed and no message appears.
        m_WasPlayable = Activity.IsPlayable;
        OpenRedDot(m_BtnTask, "Task");
        OpenRedDot(m_BtnGiftBag, "Shop");
        WhileOpen.Subscribe<CurrencyUpdateEventArgs>(_ => RefreshVit());
        WhileOpen.EachFrame(RefreshCountdown);
        RefreshView();
    }

    private void OpenRedDot(RoundButton button, string path) =>
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(button, path) { StartNode = Activity.RedDot, Pos = new Vector2(35, 39) }
        );

    protected override void RefreshView()
    {
        bool isPlayable = Activity.IsPlayable;
        m_BtnTask.ActiveSelf = isPlayable;
        m_BtnGiftBag.ActiveSelf = isPlayable;
        m_BtnStartGame.ActiveSelf = isPlayable;
        m_VitObj.ActiveSelf = isPlayable;
        m_BtnGameEnd.ActiveSelf = !isPlayable;
        // After the end the task button is hidden, so the exchange button moves up from 620 into
        // its place at 320.
        m_BtnExchange.FromTopLeft(634, isPlayable ? 620 : 320, 96);
        RefreshVit();
    }

    private void RefreshVit() => m_TxtVit.Value = GameResourceMgr.GetResourceNumText((int)CurrencyType.MatchSuperElevenEnergy);

    private void RefreshCountdown()
    {
        // Runs each frame, but the cast to whole seconds lets the text be built only once per
        // second. Without activity info the time isn't stored, so the next frame tries again.
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        if (now == m_LastRefreshTime || Activity.ActivityInfo is not { } info)
        {
            return;
        }

        m_LastRefreshTime = now;
        bool isPlayable = Activity.IsPlayable;
        if (m_WasPlayable && !isPlayable)
        {
            CloseGameForms();
        }

        m_WasPlayable = isPlayable;
        // While the game runs the text counts down to the settlement. Afterwards it counts to the
        // end of the whole activity, which is how long the shop stays.
        m_TxtCountdown.Value = isPlayable
            ? Texts.Get("UI/MatchSuperEleven/SettlementCountdown", TimeUtility.FormatNowLeftTime_Day_Plus(Activity.SettlementTime))
            : Texts.Get("Common/RemainTime1", TimeUtility.FormatNowLeftTime_Day_Plus(info.EndTime));
    }

    // Closes the game's forms at its end, and tells the player if one was open.
    private void CloseGameForms()
    {
        // Dialogs are closed first and don't set isPlaying. Only forms of the default group decide
        // whether the message appears.
        GameEntry.UI.CloseUIForm(UIGroupId.Dialog);
        bool isPlaying = false;
        // Walks from the last form back to the container of this page and closes what lies after
        // it. With the forms A, container, B, C it closes C, then B. The container must be in this
        // group, or all its forms would be taken. ToArray completes the list before the first form
        // is closed.
        foreach (
            var above in GameEntry
                .UI.GetUIGroup(UIGroupId.Default)
                .Forms.Reverse()
                .TakeWhile(form => form != m_ViewParam.ActivityContainerForm)
                .ToArray()
        )
        {
            GameEntry.UI.CloseUIForm(above);
            isPlaying = true;
        }

        // A player who was only looking at the page gets no message, just the refreshed buttons.
        if (isPlaying)
        {
            GameEntry.UI.OpenDialog(
                new DialogParams { Title = Texts.Get("Common/Tips"), Message = Texts.Get("UI/MatchSuperEleven/TimeOut") }
            );
        }

        RefreshView();
    }

    /// <summary>
    /// Title and descriptions are handed over as text keys, not as texts from Texts.Get. The task
    /// list is copied at the tap, and the end time is the settlement, because the button is hidden
    /// after it.
    /// </summary>
    private static void OnBtnTask() =>
        GameEntry.UI.OpenUIForm(
            UIFormId.CommonTaskForm,
            new CommonTaskFormParam
            {
                Title = "UI/MatchSuperEleven/Title",
                Desc1 = "UI/MatchSuperEleven/Details",
                Desc2 = "UI/MatchSuperEleven/Refresh",
                EndTime = Activity.SettlementTime,
                TaskInfos = [.. Activity.Tasks.Values],
                OnReceive = static (_, onDone) => Activity.ReceiveTaskReward(onDone),
            }
        );

    /// <summary>
    /// Available in both states of the page. ExchangeShopInfo must be set by the time of the tap,
    /// as it isn't checked here.
    /// </summary>
    private static void OnBtnExchange() =>
        GameEntry.UI.OpenUIForm(
            UIFormId.ExchangeShopForm,
            new ExchangeShopFormParam { StoreInfos = [Activity.ExchangeShopInfo!], OnBuy = Activity.ShopBuyItem }
        );
}
