/*
 * Shows banners for finished tasks one at a time and closes itself when none is left. OnOpen and
 * OnRefocus both add to m_Queue through SetInfoDic, which starts the routine ShowTips if it isn't
 * running. ShowTips waits until no guide or other form is in the way, fills the banner, moves it
 * in, holds it and fades it out. A tap runs JumpToTypePage, which opens the form for the first
 * entry and sets m_IsSeen to end the hold early.
 */
namespace Vantry.Game;

/// <summary>
/// A banner that appears below the coins when a task is done. A tap leads to the reward. Several banners follow one another.
/// </summary>
public sealed class TaskTipForm : UGuiForm
{
    private const float c_HiddenY = -90;
    private const float c_ShownY = -120;
    private const float fadeInDuration = 0.75f;
    private const float fadeOutDelay = 3;
    private const float fadeOutDuration = 0.5f;
    /// <summary>
    /// Added to the fade-in, so taps count after 1.55 of the 3.75 seconds that a banner stays at
    /// most.
    /// </summary>
    private const float c_ReactionSeconds = 0.8f;

    // The banner for main tasks is small, since their progress bar shows the same.
    private const float c_SmallScale = 0.85f;

    /// <summary>
    /// The first entry is the banner on show. It is removed after its fade-out, so that a tap can
    /// still find it and the same task isn't queued twice.
    /// </summary>
    private readonly List<TaskTipParams> m_Queue = [];
    private Button m_Banner = null!;
    private Text m_Title = null!;
    private Text m_Desc = null!;
    private Image m_Icon = null!;
    /// <summary>
    /// Not null from the first tip until the form closes.
    /// </summary>
    private Routine? m_Telling;
    private bool m_IsSeen;

    protected override UINode Build()
    {
        m_Banner = new Button().OnClicked(JumpToTypePage).Named("Banner").Sized(560, 104).AtAnchor(0.5f, 1, 0, c_HiddenY);
        m_Banner.With(
            Ui.Card(true).Stretched(),
            new Image().Sized(84).As(out m_Icon).AtAnchor(0, 0.5f, 14),
            Ui.Text("", Role.Body).As(out m_Title).Stretched(112, 52, 70, 10),
            Ui.Paragraph("", Role.Note).As(out m_Desc).Stretched(112, 10, 70, 46),
            Ui.Tick(40).AtAnchor(1, 0.5f, -18)
        );
        // Two lines have room at their full size.
        m_Desc.Style = m_Desc.Style with
        {
            LineSpacing = 1.05f,
        };
        var form = new UINode("Tip").With(m_Banner);
        form.Stretch();
        return form;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The form must be opened with TaskTipParams, while OnRefocus ignores anything else.
        SetInfoDic((TaskTipParams)userData!);
    }

    protected override void OnRefocus(object? userData)
    {
        base.OnRefocus(userData);
        if (userData is TaskTipParams param)
        {
            SetInfoDic(param);
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Queue.Clear();
        // If the finished routine were kept, SetInfoDic would start no new one at the next
        // opening.
        m_Telling = null;
        base.OnClose(isShutdown, userData);
    }

    private void SetInfoDic(TaskTipParams param)
    {
        if (!m_Queue.Exists(each => each.TaskID == param.TaskID))
        {
            m_Queue.Add(param);
        }

        // A running routine picks up the new entry by itself, because it checks the queue after
        // each banner.
        m_Telling ??= WhileOpen.Run(ShowTips());
    }

    private IEnumerator<Wait> ShowTips()
    {
        Move(0);
        bool hadToWait = !CanShowTip;
        // Removal is part of the loop's header, so a skipped tip is removed as well.
        for (; m_Queue.Count > 0; m_Queue.RemoveAt(0))
        {
            yield return Wait.Until(static () => CanShowTip);
            var tip = m_Queue[0];
            bool wasClaimed = IsClaimed(tip);
            // A reward may be claimed while its tip waits, and the tip is then pointless. A tip
            // that can appear at once is shown even if its reward is already claimed.
            if (hadToWait && wasClaimed)
            {
                continue;
            }

            // The others wait behind this one.
            hadToWait = true;
            Fill(tip);
            m_IsSeen = false;
            var coming = WhileOpen.Tween(0, 1, fadeInDuration, Move).SetEase(Eases.OutCubic);
            // Ends early on a tap, when a guide or form gets in the way, or when the reward is
            // claimed meanwhile. Comparing with wasClaimed, not with false, keeps a tip on show
            // that was claimed from the start.
            for (
                float time = 0;
                time < fadeInDuration + fadeOutDelay && !m_IsSeen && CanShowTip && IsClaimed(tip) == wasClaimed;
                time += Clock.Delta
            )
            {
                // Earlier taps were meant for what is behind the banner.
                m_Banner.IsPressTarget = time > fadeInDuration + c_ReactionSeconds;
                yield return Wait.Frame;
            }

            // The fade-in may still be running, and both tweens drive Move. The fade-out starts
            // from the alpha reached, such as 0.4, so the banner doesn't flash.
            coming.End();
            yield return Wait.For(WhileOpen.Tween(m_Banner.Alpha, 0, fadeOutDuration, Move).SetEase(Eases.OutCubic));
        }

        GameEntry.UI.CloseUIForm(this);
    }

    private static bool CanShowTip =>
        !GuideManager.Instance.IsGuideRunning && GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog);

    /// <summary>
    /// A main task counts as claimed when it is no longer the current one of any map, an
    /// achievement when its step is no longer claimable. A daily task that is missing counts as
    /// claimed, too.
    /// </summary>
    private static bool IsClaimed(TaskTipParams tip) =>
        tip.Type switch
        {
            TaskTipEnum.MainTask => MainTaskMgr.Instance.MainTaskInfos.Values.All(info => info.TaskDef.ID != tip.TaskID),
            // On a new day it is open again.
            TaskTipEnum.DailyTask => DailyTaskMgr.Instance.DayTaskDicts.GetValueOrDefault(tip.TaskID)?.Status != TaskState.Done,
            _ => !AchievementMgr.Instance.AchievementDataDicts.Keys.Any(id =>
                AchievementMgr.Instance.ClaimableSteps(id).Contains(tip.TaskID)
            ),
        };

    // Places the banner: at 0 it is invisible, at 1 fully visible and a little lower. It stays below the coins. While it moves, it takes no
    // taps.
    private void Move(float time)
    {
        m_Banner.Alpha = time;
        m_Banner.IsPressTarget = false;
        // Halfway, at 0.5, the banner is at -90 - 30 * 0.5 = -105.
        m_Banner.AnchoredPosition = new Vector2(0, c_HiddenY + (c_ShownY - c_HiddenY) * time);
    }

    private void Fill(TaskTipParams param)
    {
        var (title, icon) = param.Type switch
        {
            TaskTipEnum.Achieve => ($"<color=#3F7F8A>{Texts.Get("UI/TaskForm/Achievement")}</color>", "MainUI/Function/Achievement"),
            TaskTipEnum.DailyTask => ($"<color=#ED966B>{Texts.Get("UI/TaskForm/DailyTask")}</color>", "MainUI/Function/DailyTask"),
            _ => ($"<color=#6E947F>{Texts.Get("UI/TaskForm/MainTask")}</color>", "MainUI/Function/MainMap"),
        };
        m_Title.Value = title;
        m_Icon.Sprite = Sprites.Get(icon);
        m_Banner.LocalScale = new Vector3(param.Type == TaskTipEnum.MainTask ? c_SmallScale : 1);
        if (GameEntry.ConfigTable.Tables.DTTaskDef.GetOrDefault(param.TaskID) is { } task)
        {
            // The task is done, so the goal also serves as the count reached.
            int goal = task.TaskCondition?.C ?? 0;
            m_Desc.Value = Texts.Get(task.TaskDescription, $"<color=#5E9A3A>{goal}</color>", goal);
        }
    }

    private void JumpToTypePage()
    {
        // On a friend's map a tap does nothing, and the banner stays for its time.
        if (MapMgr.Instance.isFriendMap || m_Queue.Count == 0)
        {
            return;
        }

        // The case with the condition must precede the plain one for main tasks. It returns after
        // its message, so the banner isn't marked as seen.
        switch (m_Queue[0].Type)
        {
            case TaskTipEnum.Achieve:
                JumpUIForm(UIFormId.DailyTaskForm, 3);
                break;
            case TaskTipEnum.DailyTask:
                JumpUIForm(UIFormId.DailyTaskForm, 1);
                break;
            case TaskTipEnum.MainTask when MainTaskMgr.Instance.IsCompleteAllTask():
                GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.AllTasksDone);
                return;
            case TaskTipEnum.MainTask:
                JumpUIForm(UIFormId.MainTaskForm, null);
                break;
        }

        m_IsSeen = true;
    }

    private static void JumpUIForm(UIFormId form, object? userData)
    {
        if (!GuideManager.Instance.IsGuideRunning)
        {
            ChannelListManager.Instance.JumpUIForm(form, userData);
        }
    }
}
