namespace Vantry.Game;

/// <summary>Shows the tasks of any feature.</summary>
public sealed class CommonTaskForm : UGuiForm
{
    private ScenePage m_Page = null!;
    private Text m_TxtDesc1 = null!;
    private Text m_TxtDesc2 = null!;
    private ListView m_Adapter = null!;
    private CommonTaskFormParam? m_FormParam;

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("Function/DailyTask"), Scenery.Study, 860)
        {
            MinHeight = 500,
            MaxZoom = 1.1f,
            Close = Close,
        };
        m_Page.Scene.Add(new ElfView(Species.OldStarlace, ElfBody.Idle, 330).StandingAt(185, 500));
        var speech = m_Page.Overlay.Add(new Surface("Speech", PageSurfaces.SpeechBubble, 34).FromTopLeft(300, 150, 420, 190));
        speech.With(
            Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtDesc1).Stretched(24, 96, 24, 14),
            Ui.Paragraph("", Role.Note, 0.5f).As(out m_TxtDesc2).Stretched(24, 16, 24, 98)
        );
        m_Adapter = m_Page.SetContent(
            new ListView(static () => new TaskRow(), Bind)
            {
                CellSize = new Vector2(0, TaskRow.c_Height),
                Gap = 10,
                ContentPadding = new Padding(0, 6, 14, 6),
            }
        );
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_FormParam = (CommonTaskFormParam)userData!;
        m_Page.Sign.SetTitle(Texts.Get(m_FormParam.Title));
        m_TxtDesc1.Value = Texts.Get(m_FormParam.Desc1);
        m_TxtDesc2.Value = Texts.Get(m_FormParam.Desc2);
        SortTask();
        m_Adapter.SetCount(m_FormParam.TaskInfos.Count);
        Follow<TasksCountedEventArgs>(Refresh);
        CloseAtEnd();
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => CloseAtEnd());
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_FormParam = null;
        m_Adapter.SetCount(0);
        base.OnClose(isShutdown, userData);
    }

    private void CloseAtEnd()
    {
        if (m_FormParam is { EndTime: > 0 } param && TimeUtility.GetClientEpochTimestamp() >= param.EndTime)
        {
            Close();
        }
    }

    // Tasks that can be claimed come first, claimed ones last.
    private void SortTask()
    {
        var tasks = m_FormParam!.TaskInfos;
        CommonTaskInfo[] sorted =
        [
            .. tasks
                .Where(static task => task.Status is TaskState.Open or TaskState.Done or TaskState.Claimed)
                .OrderBy(static task =>
                    task.Status switch
                    {
                        TaskState.Done => 0,
                        TaskState.Open => 1,
                        _ => 2,
                    }
                )
                .ThenBy(static task => task.TaskDef.ID),
        ];
        tasks.Clear();
        tasks.AddRange(sorted);
    }

    private void Bind(UINode cell, int index)
    {
        var task = m_FormParam!.TaskInfos[index];
        var progress = task.Status switch
        {
            TaskState.Done => RewardState.Claimable,
            TaskState.Open => RewardState.Open,
            _ => RewardState.Claimed,
        };
        ((TaskRow)cell).Show(
            task.TaskDef,
            task.CompletedNum,
            progress,
            TaskRewards.Of(task.TaskDef.TaskReward).Select(static reward => (reward.ID, reward.Num)),
            () => m_FormParam?.OnReceive?.Invoke(task, Refresh),
            task.TaskDef.JumpID > 0 ? () => GameTaskMgr.Instance.TaskJump(task.TaskDef) : null,
            task.TargetNum
        );
    }

    private void Refresh()
    {
        if (Available && m_FormParam != null)
        {
            // The tasks keep their order while the form is open, so that the player's next tap hits the task for which it is meant.
            m_Adapter.SetCount(m_FormParam.TaskInfos.Count, keepsPlace: true);
        }
    }
}
