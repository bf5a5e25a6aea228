/*
 * Lets the player launch the minigame that belongs to an item with stars and claim the reward for
 * the next rating. OnOpen takes the StarUpCtrl from the user data and looks up the minigame's row,
 * then RefreshDailyTask derives the target rating from the last claimed one and redraws text,
 * button and gifts. Claiming and playing go through the StarUpCtrl, which is handed RefreshIfOpen
 * as a callback, so the window is redrawn from the controller's Info and keeps no progress of its
 * own. A smaller enum value is a better rating, and A ends the row.
 */
namespace Vantry.Game;

/// <summary>The minigame of an item with stars. Each rating brings a reward once.</summary>
public sealed class StarUpMinigameEntranceForm : UGuiForm
{
    private StarUpCtrl m_StarUpCtrl = null!;
    private Window m_Window = null!;
    private Image m_ImgIcon = null!;
    private Text m_TxtTask = null!;
    private LinearBox m_TaskRewardContainer = null!;
    private TextButton m_BtnDailyTask = null!;
    /// <summary>
    /// Null when the table has no row for the minigame. The window still opens then, but it shows
    /// no gifts and the play button does nothing.
    /// </summary>
    private DRMiniGameInfo? m_Minigame;
    private MiniGameRating m_TargetRating;

    /// <summary>
    /// The best rating must reach the target and also beat the last claimed one. If the last
    /// claimed has the value 3, the target is 2, so a best of 2 passes and a best of 3 fails. Once
    /// A is claimed, both the target and the claimed rating are A, and the strict second comparison
    /// stops another claim.
    /// </summary>
    private bool CanReceive =>
        m_StarUpCtrl.Info.HighestMinigameRating <= m_TargetRating
        && m_StarUpCtrl.Info.HighestMinigameRating < m_StarUpCtrl.Info.ReceivedRewardMinigameRating;

    protected override UINode Build()
    {
        m_Window = Ui.Window(
                " ",
                580,
                700,
                Ui.Column(
                    Ui.Box(0, 170, new Image().As(out m_ImgIcon).Sized(160).AtAnchor(0.5f, 0.5f)),
                    Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtTask).Sized(0, 70),
                    Ui.Row().As(out m_TaskRewardContainer).Sized(0, 130),
                    Ui.Button(Texts.Get("UI/StarUp/Claim"), Theme.Buy, OnBtnDailyTask).As(out m_BtnDailyTask).Sized(0, 72),
                    Ui.Box(0, 4),
                    Ui.Button(Texts.Get("UI/StarUp/Play"), Theme.Go, OnStartGame).Named("BtnStart").Sized(0, 80)
                ),
                Close
            )
            .FitHeight(220)
            .AtAnchor(0.5f, 0.5f);
        return AnimatePanel(m_Window);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_StarUpCtrl = (StarUpCtrl)userData!;
        m_TaskRewardContainer.MainAlign = Align.Center;
        m_Minigame = GameEntry.ConfigTable.Tables.DTMiniGameInfo.GetOrDefault(m_StarUpCtrl.GetMinigameId());
        m_ImgIcon.Sprite = Sprites.Find($"PackageMiniGameBig/yxhj_xyx_{(int)(m_Minigame?.GameType ?? 0)}");
        m_Window.Title = Texts.Get("UI/MinigameStart/Title", Texts.Get($"UI/MiniGameHouse/{m_Minigame?.GameType}"));
        RefreshDailyTask();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_TaskRewardContainer.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private void RefreshDailyTask()
    {
        var received = m_StarUpCtrl.Info.ReceivedRewardMinigameRating;
        // Nothing lies beyond A, so the target stays there. CanReceive compares with this field,
        // so it has to be set before the button and the gifts are drawn.
        m_TargetRating = received == MiniGameRating.A ? MiniGameRating.A : received - 1;
        m_TxtTask.Value = Texts.Get("UI/StarUp/ReachRank", $"<color=#FC938B>{Texts.Get($"Common/MiniGameRate/{m_TargetRating}")}</color>");
        m_BtnDailyTask.ActiveSelf = CanReceive;
        // This runs again after each claim or reported game, so the former gifts have to go first.
        m_TaskRewardContainer.DestroyChildren();
        var rewards = m_Minigame == null ? null : GameEntry.ConfigTable.Tables.DTBuildingGameReward.GetOrDefault(m_Minigame.GameType)?.Rank;
        if (rewards?.Find(each => each.MiniGameRating == m_TargetRating) is not { } reward)
        {
            return;
        }

        foreach (var gain in RewardInfoManager.GetRewardInfoByRewardGroupId(reward.ID))
        {
            m_TaskRewardContainer.Add(
                new GiftTap(
                    gain,
                    120,
                    received == MiniGameRating.A ? RewardState.Claimed
                        : CanReceive ? RewardState.Claimable
                        : RewardState.Open,
                    OnBtnDailyTask
                )
            );
        }
    }

    private void OnBtnDailyTask()
    {
        if (CanReceive)
        {
            m_StarUpCtrl.ReceiveMinigameReward(m_TargetRating, RefreshIfOpen);
        }
    }

    private void OnStartGame()
    {
        if (m_Minigame != null)
        {
            MiniGameMgr.LaunchMiniGame(
                m_Minigame.ID,
                null,
                null,
                rating =>
                {
                    // A D is not reported, nor is any rating once the reward for A is claimed,
                    // because no target is left then.
                    if (rating != MiniGameRating.D && m_StarUpCtrl.Info.ReceivedRewardMinigameRating != MiniGameRating.A)
                    {
                        m_StarUpCtrl.PlayMinigame(rating, RefreshIfOpen);
                    }
                }
            );
        }
    }

    private void RefreshIfOpen()
    {
        // The callback can arrive after the player has closed the window.
        if (Available)
        {
            RefreshDailyTask();
        }
    }
}
