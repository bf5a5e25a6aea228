/*
 * Carries the player from the login request to the map. The open connection triggers a query for
 * penalties; unless a ban is running, payment, user data and buildings are then initialized one
 * after the other, and the feature managers are started. OnInitComplete counts the managers marked
 * as reporting, and the report that reaches m_InitializeCount opens the last map. m_Run numbers
 * these passes, so that a new connection can begin again without counting old reports.
 */
using User;

namespace Vantry.Game;

/// <summary>Logs the player in, starts the managers of all features, and goes to the map where the player was last.</summary>
public sealed class ProcedureLogin : ProcedureBase
{
    /// <summary>The number of reports that the login waits for. It is one less than there are, so that a single missing one can't block it.</summary>
    private const int m_InitializeCount = 25;

    // These managers start first, in this order. The login waits only for those that report.
    private static readonly (string Manager, bool Reports)[] s_Managers =
    [
        ("GuideManager", true),
        ("StarUpMgr", true),
        ("MiniGameMgr", true),
        ("ShopManager", false),
        ("StoreManager", false),
        ("GameTimeMgr", true),
        ("IllustratedManager", true),
        ("ElfListManager", true),
        ("BackpackMgr", true),
        ("MainTaskMgr", true),
        ("DailyTaskMgr", true),
        ("AchievementMgr", true),
        ("TravelMgr", true),
        ("WeatherMgr", false),
        ("DrawCardManager", false),
        ("SevenDaysTaskMgr", true),
        ("FriendManager", false),
        ("SocialClubMgr", false),
        ("LanternManager", false),
        ("TriggerPackMgr", true),
        ("AnnouncementMgr", true),
        ("MailManager", true),
        ("ProductionOverViewManager", false),
        ("GrowthPathMgr", false),
        ("FirstTimeTopUpMgr", true),
        ("PopUpEventMgr", true),
        ("SocialTradeMgr", true),
        ("SensitiveWords", true),
        ("LandparcelGiftManager", false),
        ("RegularSignInMgr", false),
        ("BattlePassMgr", false),
        ("BattlePassMgr, new", false),
        ("TimeLimitPackMgr", true),
        ("ChatManager", false),
        ("MainPlotMgr", true),
        ("ActivityMgr", true),
        ("MonthCardMgr", true),
        ("UnlimitPackMgr", true),
        ("SelectCollectionManager", false),
        ("RedPointManager", false),
        ("StageChapterMgr", false),
        ("PiggyBankManager", false),
        ("CourseManager", false),
        ("ElfDressManager", false),
        ("FashionCatalogManager", false),
        ("CookingMgr", true),
        ("DrawCardManager, pools", false),
        ("GoalPlanTaskMgr", true),
        ("GuestTideMgr", false),
    ];

    /// <summary>
    /// Reports of the current run. It goes on past the limit, which is how late ones are
    /// recognised.
    /// </summary>
    private int m_InitializedCount;
    /// <summary>
    /// Raised by each AfterPenaltyHandle. A Done callback that carries an older number has no
    /// effect.
    /// </summary>
    private int m_Run;

    public override bool UseNativeDialog => false;
    public override bool IsEnteringGame => true;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        // Subscribed before the login starts, so that the connection can't be missed. The Scope
        // ends with the phase, and a reconnection before that asks for penalties again.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => UserDataManager.Instance.C_USER_PENALTY_INFO(OnPenalty));
        Log.Info("ProcedureLogin---OnEnter");
        LoginManager.Instance.ToQuickLogin();
        GameEntry.UI.OpenUIForm(UIFormId.CurrencyOrPropAcquisitionEffectForm);
        GameEntry.UI.OpenUIForm(UIFormId.SpecialEffectForm);
    }

    private void OnPenalty(S_USER_PENALTY_INFO penalty)
    {
        bool isRunning = TimeUtility.GetClientEpochTimestamp() < penalty.EndAt;
        string until = TimeUtility.FormatDate(penalty.EndAt, "yyyy-MM-dd HH:mm:ss");
        string reason = "\n" + Texts.Get("UI/Login/Reason") + penalty.PenaltyInstructions;
        // Checked before FirstPopUpStatus, so a running ban is announced whatever that says. With
        // null as the next step, the login stops here.
        if (isRunning && penalty.Type == 2)
        {
            Notify(Texts.Get("UI/Login/ClosedUntil", until) + reason, null);
            return;
        }

        if (!isRunning || penalty.FirstPopUpStatus < 2)
        {
            AfterPenaltyHandle();
            return;
        }

        // The steps are chained from the end. With Type 1 and ForcedNameChange 1, the notice of
        // silence comes first, closing it opens the notice about the name, and closing that goes
        // on with the login.
        Action next =
            penalty.ForcedNameChange == 1
                ? () => Notify(Texts.Get("UI/Login/NameRefused") + reason, AfterPenaltyHandle)
                : AfterPenaltyHandle;
        if (penalty.Type == 1)
        {
            Notify(Texts.Get("UI/Login/SilentUntil", until) + reason, next);
        }
        else
        {
            next();
        }
    }

    // The login goes on when the player closes the notice, except after a ban.
    private static void Notify(string message, Action? next) =>
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Title = Texts.Get("Common/Tips"),
                Message = message,
                OnClosed = () => next?.Invoke(),
            }
        );

    // Called again if the connection breaks during the login. Reports of an earlier run are ignored.
    private void AfterPenaltyHandle()
    {
        // If the connection breaks in run 1 and run 2 begins, a report still pending from run 1
        // carries 1, finds 2 in m_Run and isn't counted.
        int run = ++m_Run;
        m_InitializedCount = 0;
        PaymentManager.Instance.Initialization(() =>
            UserDataManager.Instance.Initialization(() => BuildingMgr.Instance.Initialization(() => StartManagers(run)))
        );
    }

    private void StartManagers(int run)
    {
        // Login managers that the table doesn't name are started after it and marked as not
        // reporting, so they can't affect the count.
        var others = Feature
            .LoginManagers.Except(s_Managers.Select(static each => each.Manager))
            .Select(static manager => (manager, false));
        foreach (var (manager, reports) in s_Managers.Concat(others))
        {
            void Done()
            {
                if (reports && run == m_Run)
                {
                    OnInitComplete();
                }
            }

            if (Feature.LoginOf(manager) is { } start)
            {
                start(Done);
            }
            else
            {
                // A manager without a start function is done at once, since otherwise its report
                // would be missing from the count.
                Done();
            }
        }
    }

    private void OnInitComplete()
    {
        // The 25th report completes the login; a 26th gives 26 > 25 and returns, so the map is
        // opened once per run. Owner is null when the phase has been left, and a late report must
        // not change the map then.
        if (++m_InitializedCount > m_InitializeCount || Owner == null)
        {
            return;
        }

        bool isComplete = m_InitializedCount == m_InitializeCount;
        LoadingManager.Instance.SetProgress(0.02f, Texts.Get(isComplete ? "UI/Loading/PlayerKnown" : "UI/Loading/ReadingPlayer"));
        if (isComplete)
        {
            MapMgr.Instance.ChangeMap(UserDataManager.Instance.LastMapId);
            GameEntry.WebSocket.SendAsync(new C_INIT_USER_INFO2());
            GameEntry.Event.Fire(this, PlayerInfoInitCompleteEventArgs.Create());
            GameTaskMgr.Instance.EnableTaskListener();
        }
    }
}
