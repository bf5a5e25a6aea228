/*
 * Runs the claw machine game on an activity page. The constructor makes the nodes once; each
 * opening gives them a new physics board, claw and ball bodies. OnBtnInsertCoin starts the
 * countdown, OnUpdate reads the arrows, and OnBtnGet, by press or timeout, sends the claw down.
 * Move then detects the bottom and calls PrizeClaw, and later the top and calls GrabBall, whose
 * answer resets the controls. m_MoveDir, m_IsInsertCoin and m_IsGetting carry the state between
 * these steps.
 */
namespace Vantry.Game;

/// <summary>
/// The page of the claw machine: the player pays a coin, steers the claw for some seconds, and gets the capsule that it holds.
/// </summary>
public sealed class ClawMachineView : ActivityUISubView
{
    private const int c_Coin = (int)CurrencyType.EggCoin;
    private const int c_Balls = 15;
    private const int c_BallsPerRow = 6;
    private const int c_Pictures = 4;
    /// <summary>
    /// Scales both speeds below: 1 * 120 = 120 sideways and 2 * 120 = 240 up or down.
    /// </summary>
    private const float c_SpeedFactor = 120;
    private const float m_MoveSpeed = 1;
    private const float m_DownMoveSpeed = 2;
    private const float m_PauseTimeAtBottom = 2;
    private const float c_CoinFallTime = 0.5f;
    private const float c_PictureTime = 2;
    /// <summary>
    /// Bounds for the claw's centre, narrower than the glass, which reaches from -299 to 299.
    /// </summary>
    private const float c_Left = -235;
    private const float c_Right = 240;
    /// <summary>
    /// Heights at which the claw turns: it closes at 100 at the latest, and the try is settled once
    /// it is back at 430. The start at 443 lies above both.
    /// </summary>
    private const float c_Lowest = 100;
    private const float c_Highest = 430;
    private const float c_HalfWidth = 299;
    private const float c_Height = 578;

    private static readonly Vector2 s_Start = new(9.5f, 443);

    private readonly List<ClawMachineViewBall> m_Balls = [];
    /// <summary>
    /// Finds the ball for a body that the claw touches. A ball taken out must leave this map, or it
    /// could be grabbed again.
    /// </summary>
    private readonly Dictionary<PhysicsBoard.PhysicsBody, ClawMachineViewBall> m_BallOf = [];
    private readonly UINode m_BallContainer;
    private readonly UINode m_EggCoin;
    private readonly UINode m_BtnHighlights;
    private readonly UINode m_Rope;
    private readonly UINode[] m_Fingers = new UINode[2];
    private readonly Text m_TxtActivityTime;
    private readonly Text m_TxtCountdown;
    private readonly Image m_ImgReward;
    private readonly RoundButton m_BtnLeft;
    private readonly RoundButton m_BtnRight;
    private readonly TextButton m_BtnInsertCoin;
    private readonly TextButton m_BtnCoinInserted;
    private readonly TextButton m_BtnGet;
    private readonly Button m_BtnRewardRcoard;
    private readonly ClawMessageScroller m_Winners = new();
    /// <summary>
    /// Replaced at each opening. Its identity also tells a late server answer whether it still
    /// belongs to the present opening.
    /// </summary>
    private PhysicsBoard m_Physics = new();
    private ClawMachineViewClaw m_Claw;
    /// <summary>
    /// The capsule in the claw, from GrabBall until the server has answered.
    /// </summary>
    private ClawMachineViewBall? m_BallOnClaw;
    /// <summary>
    /// The pending step of the coin or the countdown; each step stores its successor here, so
    /// ending this one stops the chain.
    /// </summary>
    private Delay? m_Countdown;
    /// <summary>
    /// True from paying until the answer to the try, thus also while the claw goes down and up.
    /// </summary>
    private bool m_IsInsertCoin;
    /// <summary>
    /// True from the drop until the answer; it locks steering for that time.
    /// </summary>
    private bool m_IsGetting;
    /// <summary>
    /// X comes from the arrow buttons in each frame, Y from the course of the drop. The physics
    /// step reads both.
    /// </summary>
    private Vector2 m_MoveDir;
    private float m_Timer;
    private int m_CurrItemIdListIndex;

    public ClawMachineView()
    {
        var page = Add(
            new ScenePage(
                Texts.Get("Function/ClawMachine"),
                Scenery.Parlour with
                {
                    Sky = Colors.Rgb(0x8FCBD0),
                    LowerSky = Colors.Rgb(0xD8F2E6),
                    Horizon = Colors.Rgb(0x7DBFC0),
                    HorizonHeight = 260,
                },
                Foot
            )
            {
                Close = CloseForm,
            }
        );
        var machine = page.Scene.Add(
            new Surface("Case", ActivitySurfaces.Case, 30) { Color = Colors.Rgb(0xFF8F8A) }.FromTopLeft(45, 108, 660, 900)
        );
        var glass = machine.Add(new UINode("Glass") { ClipsChildren = true }.FromTopLeft(31, 83, c_HalfWidth * 2, c_Height));
        AddCushions(glass);

        m_BallContainer = glass.Add(Ui.Box(10, 10).AtAnchor(0.5f, 0, 0, -5));
        for (int i = 0; i < c_Balls; i++)
        {
            // Six balls fill a row, and odd rows are shifted by 40 so that balls lie in the gaps.
            // Ball 7 is in row 1, column 1: x = -240 + 92 + 40 = -108, y = 44 + 84 = 128.
            int row = i / c_BallsPerRow;
            m_Balls.Add(
                m_BallContainer.Add(new ClawMachineViewBall(i, new Vector2(-240 + i % c_BallsPerRow * 92 + row % 2 * 40, 44 + row * 84)))
            );
        }

        for (int i = 0; i < m_Fingers.Length; i++)
        {
            m_Fingers[i] = m_BallContainer.Add(
                new Surface("Finger", ClawMachineViewClaw.Finger, 10) { Variant = i }
                    .Sized(150, 180)
                    .AtAnchor(0.5f, 0.5f)
            );
        }

        m_Rope = m_BallContainer.Add(new Surface("Rope", ClawMachineViewClaw.Rope, 10).Sized(80, 1000).AtAnchor(0.5f, 0.5f));
        machine.With(
            new Surface("Gleam", ActivitySurfaces.Gleam).FromTopLeft(31, 83, c_HalfWidth * 2, c_Height),
            Ui.Pill(CurrencyType.SpeedUpTime.Picture, "", 54).As(out Surface time).FromTopLeft(44, 94, 130, 54),
            Ui.Glow(130, Theme.Lamp).FromTopLeft(488, 92, 130),
            Ui.Picture("Activity/ClawMachine/wwj_wwjl_jl_1", 96).As(out m_ImgReward).FromTopLeft(505, 109, 96),
            Ui.Glow(0, Theme.Lamp).As(out Surface glow).FromTopLeft(24, 664, 300),
            new RoundButton("HUD/packLeft", "", Theme.Calm, 106) { Sound = SoundId.ClawMoves }
                .Named("BtnLeft")
                .As(out m_BtnLeft)
                .FromTopLeft(56, 694),
            new RoundButton("HUD/layRight", "", Theme.Calm, 106) { Sound = SoundId.ClawMoves }
                .Named("BtnRight")
                .As(out m_BtnRight)
                .FromTopLeft(186, 694),
            Ui.Button(Texts.Get("UI/ClawMainchView/LetDown"), Theme.Buy, OnBtnGet).As(out m_BtnGet).FromTopLeft(330, 698, 270, 98),
            Ui.Button("", Theme.Go, OnBtnInsertCoin)
                .ShowPrice(Texts.Get("UI/ClawMainchView/InsertCoin"), c_Coin, 1)
                .As(out m_BtnInsertCoin)
                .FromTopLeft(160, 806, 340, 64),
            Ui.Button(Texts.Get("UI/ClawMainchView/CoinIsIn"), Theme.Stone).As(out m_BtnCoinInserted).FromTopLeft(160, 806, 340, 64),
            Ui.Picture(CurrencyType.EggCoin.Picture, 60).As(out Image coin).FromTopLeft(300, 740, 60)
        );
        m_TxtCountdown = time.GetInChildren<Text>()!;
        m_EggCoin = coin;
        m_BtnHighlights = glow;
        // Only a label that takes the place of the pay button during a try, so it is disabled for
        // good.
        m_BtnCoinInserted.IsEnabled = false;
        page.Scene.With(m_Winners.FromTopLeft(45, 1018, 660, 134));
        m_TxtActivityTime = machine.Add(Ui.Text("", Role.Label).FromTopLeft(44, 38, 400, 36));
        m_TxtActivityTime.Style = Ui.StyleOf(Role.Label) with { Align = 0 };
        page.With(
            new RoundButton("UserInfo/help", "", Theme.PaperLine, 56) { Name = "BtnTips" }
                .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.ClawTipsForm))
                .AtAnchor(0, 1, 22, -26),
            new RoundButton("Activity/ClawMachine/wwj_wwjl_jl_1", "", Theme.Buy, 56)
                .As(out RoundButton record)
                .OnClicked(OnBtnRewardRcoard)
                .AtAnchor(1, 1, -94, -26)
        );
        m_BtnRewardRcoard = record;
        m_BtnLeft.Clicked += OnBtnSelectTips;
        m_BtnRight.Clicked += OnBtnSelectTips;
        // Gives the field a value before the first opening; OnOpen replaces claw and board
        // together.
        m_Claw = new ClawMachineViewClaw(m_Physics, s_Start);
    }

    private static void AddCushions(UINode glass)
    {
        (int Picture, float X, float Y, float Size, float Angle)[] cushions =
        [
            (4, 430, 404, 164, 10),
            (1, 134, 412, 158, -8),
            (3, 540, 466, 146, 14),
            (2, 290, 400, 158, -24),
            (1, 40, 484, 150, 16),
        ];
        foreach (var (picture, x, y, size, angle) in cushions)
        {
            // The table counts from a corner of the glass, while FromCenter counts from its
            // middle: (430, 404) becomes (131, 115).
            glass.Add(
                Ui.Picture($"Activity/ClawMachine/wwj_wwjl_jl_{picture}", size).FromCenter(x - c_HalfWidth, y - c_Height / 2).Rotated(angle)
            );
        }
    }

    private static ClawMachineActivity Activity => ActivityMgr.Instance.Get<ClawMachineActivity>();
    private static int TimeLimit => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.ClawMachineTimeLimit;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The page must be opened only while the activity has info.
        var info = Activity.ActivityInfo!;
        // The end is exclusive, so one second is taken off: an end at midnight on the 10th is
        // shown as the 9th.
        m_TxtActivityTime.Value =
            $"{Texts.Get("UI/ClawMainchView/ActivityTime")}{TimeUtility.FormatM_D(info.StartTime)}-{TimeUtility.FormatM_D(info.EndTime - 1)}";
        m_ViewParam.ActivityContainerForm.SetCurrencyDisplay([c_Coin], new Vector2(1), new Vector2(1), new Vector2(-150, -70));
        WhileOpen.OnEnd(m_ViewParam.ActivityContainerForm.ClearCurrencyDisplay);
        m_Physics = new PhysicsBoard();
        // Floor and side walls. Taken as centre and full size, the floor's top lies at 0 and the
        // walls' inner faces at -299 and 299, flush with the glass.
        m_Physics.AddGround(new Vector2(0, -50), new Vector2(900, 100));
        m_Physics.AddGround(new Vector2(-c_HalfWidth - 50, 500), new Vector2(100, 2000));
        m_Physics.AddGround(new Vector2(c_HalfWidth + 50, 500), new Vector2(100, 2000));
        // The handler hangs on the new board alone; the former board is no longer simulated, so
        // Move doesn't run twice per step.
        m_Physics.Stepped += Move;
        m_Claw = new ClawMachineViewClaw(m_Physics, s_Start);
        m_Claw.ClawOpeningAmdClosing(true);
        m_BallOf.Clear();
        foreach (var ball in m_Balls)
        {
            // Opening the ball gives it its body, which must exist before it can serve as a key in
            // the next line. A ball won earlier is back as well.
            ball.OnOpen(m_Physics, Random.Shared.Next(360));
            m_BallOf[ball.Body!] = ball;
        }

        // Clears what a page closed in the middle of a try left behind.
        m_MoveDir = default;
        m_BallOnClaw = null;
        m_CurrItemIdListIndex = 0;
        ShowImage(1);
        RefreshCountdown(TimeLimit);
        ResetControls();
        RefreshView();
        WhileOpen.EachFrame(OnUpdate);
    }

    protected override void RefreshView()
    {
        // Without info the last state stays visible.
        if (Activity.ActivityInfo is { } info)
        {
            m_BtnRewardRcoard.ActiveSelf = info.ONESELF_AWARD_INFO != null;
            m_Winners.UpdateUIState(info.m_ENTITY_AWARD_LIST);
        }
    }

    private void OnUpdate()
    {
        // Right minus left, so pressing both stands still. Before paying and during the drop the
        // arrows have no effect; Y is left alone.
        m_MoveDir.X = m_IsGetting || !m_IsInsertCoin ? 0 : (m_BtnRight.IsPressed ? 1 : 0) - (m_BtnLeft.IsPressed ? 1 : 0);
        ShowBtnHighlight(m_IsInsertCoin && !m_IsGetting && m_MoveDir.X == 0);
        // Simulating comes first, since it runs Move through Stepped. Balls, rope and fingers are
        // then placed where this frame's steps have left them.
        m_Physics.Simulate(Clock.Delta);
        m_Balls.ForEach(static ball => ball.SyncWithBody());
        m_Rope.AnchoredPosition = m_Claw.Place;
        Follow(m_Fingers[0], m_Claw.m_ClawLeftJoint);
        Follow(m_Fingers[1], m_Claw.m_ClawRightJoint);
        m_Winners.ScrollItems(Clock.Delta);
        AutoPlay();

        static void Follow(UINode finger, ClawMachineViewClawJoint joint)
        {
            finger.AnchoredPosition = joint.Joint.Place;
            finger.Rotated(joint.Joint.Degrees);
        }
    }

    private void Move()
    {
        var place = m_Claw.Place;
        // Blocks only movement towards the wall: at x = -235 the claw can't go left, but can still
        // go right.
        bool isAtWall = m_MoveDir.X < 0 && place.X <= c_Left || m_MoveDir.X > 0 && place.X >= c_Right;
        if (m_MoveDir.Y < 0 && (place.Y <= c_Lowest || m_Claw.m_ClawSphericalJoint.FindTouched(m_BallOf) != null))
        {
            // Direction is cleared before closing, so that the next step doesn't count as reaching
            // the bottom again and start a second pause.
            m_MoveDir.Y = 0;
            PrizeClaw();
        }
        else if (m_MoveDir.Y > 0 && place.Y >= c_Highest)
        {
            // Cleared first here too, so that one try is reported to the server only once.
            m_MoveDir.Y = 0;
            GrabBall();
        }

        m_Claw.Move(isAtWall ? default : m_MoveDir * new Vector2(m_MoveSpeed, m_DownMoveSpeed) * c_SpeedFactor);
    }

    /// <summary>
    /// Only checks that a coin is there; nothing is deducted here. The try that GrabBall reports is
    /// what costs it.
    /// </summary>
    private void OnBtnInsertCoin()
    {
        if (GameResourceMgr.GetResourceNum(c_Coin) < 1)
        {
            TipsForm.ShowMessage(Texts.Get("UI/ClawMainchView/NotEnogthProp"));
            return;
        }

        m_IsInsertCoin = true;
        m_BtnInsertCoin.ActiveSelf = false;
        m_BtnCoinInserted.ActiveSelf = true;
        m_EggCoin.ActiveSelf = true;
        m_EggCoin.LocalScale = Vector3.One;
        m_EggCoin.ScaleTo(0, c_CoinFallTime).SetEase(Eases.InBack);
        // The countdown starts after the coin's fall. The player may let the claw down before
        // that, which ends this delay.
        m_Countdown = WhileOpen.Delay(c_CoinFallTime, () => StartCountdown(TimeLimit));
    }

    // When the time is over, the claw goes down by itself.
    private void StartCountdown(int remaining)
    {
        // Zero is still shown for a second: a limit of 3 shows 3, 2, 1, 0, and the claw drops four
        // seconds after the countdown began.
        if (remaining < 0)
        {
            OnBtnGet();
            return;
        }

        RefreshCountdown(remaining);
        m_Countdown = WhileOpen.Delay(1, () => StartCountdown(remaining - 1));
    }

    /// <summary>
    /// Reminds the player to pay when an arrow or the drop button is pressed without a coin; during
    /// a try it stays silent.
    /// </summary>
    private void OnBtnSelectTips()
    {
        if (!m_IsInsertCoin && !m_IsGetting)
        {
            TipsForm.ShowMessage(Texts.Get("UI/ClawMainchView/DeliverProp"));
        }
    }

    private void OnBtnGet()
    {
        if (!m_IsInsertCoin)
        {
            OnBtnSelectTips();
            return;
        }

        // Without this the countdown would run on after a press and start a second drop.
        m_Countdown?.End();
        m_IsGetting = true;
        m_BtnGet.IsEnabled = false;
        // Replaces the whole direction, so sideways movement stops as well.
        m_MoveDir = new Vector2(0, -1);
        m_Claw.ClawOpeningAmdClosing(true);
        UGuiForm.PlayUISound(SoundId.ClawDrops);
    }

    /// <summary>
    /// Closes the claw and waits two seconds before lifting. Y is 0 in the meantime, so the claw
    /// rests.
    /// </summary>
    private void PrizeClaw()
    {
        m_Claw.ClawOpeningAmdClosing(false);
        UGuiForm.PlayUISound(SoundId.ClawGrabs);
        WhileOpen.Delay(m_PauseTimeAtBottom, () => m_MoveDir.Y = 1);
    }

    private void GrabBall()
    {
        // The middle joint has priority, then the right and the left finger, so at most one
        // capsule is taken even if several are touched.
        m_BallOnClaw =
            m_Claw.m_ClawSphericalJoint.FindTouched(m_BallOf)
            ?? m_Claw.m_ClawRightJoint.FindTouched(m_BallOf)
            ?? m_Claw.m_ClawLeftJoint.FindTouched(m_BallOf);
        if (m_BallOnClaw == null)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/ClawCameEmpty"));
            UGuiForm.PlayUISound(SoundId.ClawSlips);
        }

        var physics = m_Physics;
        // An empty claw is reported as well, since it costs a coin too. Until the answer comes the
        // flags stay set, so a new try can't start.
        Activity.C_ACTIVITY_ENTITY_PILLOW_LOTTERY(
            m_BallOnClaw != null,
            isPlayed =>
            {
                // The page may have been closed and opened again before the answer came.
                if (Available && physics == m_Physics)
                {
                    // If the server has refused the try, the capsule falls back.
                    if (isPlayed && m_BallOnClaw is { Body: { } body } ball)
                    {
                        // Both the map and the board forget the body, so the claw can't find or
                        // push the capsule any more. It stays away until the next opening.
                        m_BallOf.Remove(body);
                        m_Physics.Remove(body);
                        ball.OnClose();
                    }

                    m_BallOnClaw = null;
                    // Opening the claw and resetting follow each answer, also a refusal, so that
                    // the player is not stuck.
                    m_Claw.ClawOpeningAmdClosing(true);
                    ResetControls();
                    // The reply may have brought a pillow, in which case the record button has to
                    // appear.
                    RefreshView();
                }
            }
        );
    }

    /// <summary>
    /// The state before paying, used at opening and after each try.
    /// </summary>
    private void ResetControls()
    {
        m_IsInsertCoin = false;
        m_IsGetting = false;
        m_BtnGet.IsEnabled = true;
        m_BtnInsertCoin.ActiveSelf = true;
        m_BtnCoinInserted.ActiveSelf = false;
        m_EggCoin.ActiveSelf = false;
    }

    private void OnBtnRewardRcoard()
    {
        if (Activity.ActivityInfo?.ONESELF_AWARD_INFO is { } own)
        {
            GameEntry.UI.OpenUIForm(UIFormId.ClawRrewardForm, ClawRreward.Of(own));
        }
        else
        {
            TipsForm.ShowMessage(Texts.Get("UI/ClawMainchView/NotRewardRecord"));
        }
    }

    private void AutoPlay()
    {
        m_Timer += Clock.Delta;
        if (m_Timer >= c_PictureTime)
        {
            m_Timer = 0;
            // The index runs from 0 to 3 and the pictures from 1 to 4: after index 3 comes (3 + 1)
            // % 4 = 0, which shows picture 1.
            m_CurrItemIdListIndex = (m_CurrItemIdListIndex + 1) % c_Pictures;
            ShowImage(m_CurrItemIdListIndex + 1);
        }
    }

    private void RefreshCountdown(int seconds) => m_TxtCountdown.Value = $"{seconds}";

    private void ShowImage(int number) => m_ImgReward.Sprite = Sprites.Get($"Activity/ClawMachine/wwj_wwjl_jl_{number}");

    private void ShowBtnHighlight(bool isShown) => m_BtnHighlights.ActiveSelf = isShown;
}
