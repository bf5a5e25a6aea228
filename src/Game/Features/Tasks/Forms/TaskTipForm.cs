namespace Vantry.Game;

/// <summary>A banner that comes in from above when a task is done, and leads to where its reward waits. One after another.</summary>
public sealed class TaskTipForm : UGuiForm
{
    private const float c_Hidden = 130, c_Shown = -120, fadeInDuration = 0.75f, fadeOutDelay = 3, fadeOutDuration = 0.5f;
    private const int c_AllDone = 500001;

    private readonly List<TaskTipParams> m_Queue = [];
    private Button m_Banner = null!;
    private Text m_Title = null!, m_Desc = null!;
    private Image m_Icon = null!;
    private Scope? m_Showing;

    protected override UINode Build()
    {
        m_Banner = new Button().OnClicked(JumpToTypePage).Named("Banner").Sized(560, 104).At(0.5f, 1, 0, c_Hidden);
        m_Banner.With(Ui.Card(true).Over(), new Image().Sized(84).As(out m_Icon).At(0, 0.5f, 14), Ui.Text("", Role.Body).As(out m_Title).Over(112, 52, 70, 10),
            Ui.Paragraph("", Role.Note).As(out m_Desc).Over(112, 10, 70, 46), Ui.Tick(40).At(1, 0.5f, -18));
        var form = new UINode("Tip").With(m_Banner);
        form.Stretch();
        return form;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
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
        m_Showing?.End();
        m_Showing = null;
        base.OnClose(isShutdown, userData);
    }

    private void SetInfoDic(TaskTipParams param)
    {
        if (!m_Queue.Exists(each => each.TaskID == param.TaskID))
        {
            m_Queue.Add(param);
        }
        TryToPop();
    }

    private void TryToPop()
    {
        if (m_Showing != null)
        {
            return;
        }
        if (m_Queue.Count == 0)
        {
            GameEntry.UI.CloseUIForm(this);
            return;
        }
        m_Showing = new Scope(nameof(TaskTipForm));
        var task = GameEntry.ConfigTable.Tables.DTTaskDef.GetOrDefault(m_Queue[0].TaskID);
        (m_Title.Value, string icon) = m_Queue[0].Type switch
        {
            TaskTipEnum.Achieve => ($"<color=#82BFC8>{Texts.Say("成就")}</color>", "MainUI/Function/Achievement"),
            TaskTipEnum.DailyTask => ($"<color=#ED966B>{Texts.Say("每日任务")}</color>", "MainUI/Function/DailyTask"),
            _ => ($"<color=#6E947F>{Texts.Say("主线任务")}</color>", "MainUI/Function/MainMap")
        };
        m_Icon.Sprite = Sprites.Get(icon);
        if (task != null)
        {
            int goal = task.TaskCondition?.C ?? 0;
            m_Desc.Value = $"<color=#A07F68>{Texts.Get(task.TaskDescription, $"<color=#8FCC78>{goal}</color>", goal)}</color>";
        }
        m_Showing.Tween(0, 1, fadeInDuration, time =>
        {
            m_Banner.Alpha = time;
            m_Banner.AnchoredPosition = new Vector2(0, c_Hidden + (c_Shown - c_Hidden) * time);
        }).SetEase(Eases.OutCubic);
        m_Showing.Delay(fadeInDuration + fadeOutDelay, StartFadeOut);
    }

    private void StartFadeOut()
    {
        m_Showing?.End();
        m_Showing = new Scope(nameof(TaskTipForm));
        m_Showing.Tween(1, 0, fadeOutDuration, time =>
        {
            m_Banner.Alpha = time;
            m_Banner.AnchoredPosition = new Vector2(0, c_Hidden + (c_Shown - c_Hidden) * time);
        }).SetEase(Eases.OutCubic).OnComplete(() =>
        {
            m_Showing = null;
            m_Queue.RemoveAt(0);
            TryToPop();
        });
    }

    private void JumpToTypePage()
    {
        if (MapMgr.Instance.isFriendMap || m_Queue.Count == 0)
        {
            return;
        }
        switch (m_Queue[0].Type)
        {
            case TaskTipEnum.Achieve:
                JumpUIForm(UIFormId.DailyTaskForm, 3);
                break;
            case TaskTipEnum.DailyTask:
                JumpUIForm(UIFormId.DailyTaskForm, 1);
                break;
            case TaskTipEnum.MainTask when MainTaskMgr.Instance.IsCompleteAllTask():
                GameEntry.SystemPrompt.ShowSystemPrompt(c_AllDone);
                return;
            case TaskTipEnum.MainTask:
                JumpUIForm(UIFormId.MainTaskForm, null);
                break;
        }
        StartFadeOut();
    }

    private static void JumpUIForm(UIFormId form, object? userData)
    {
        if (!GuideManager.Instance.IsGuideRunning)
        {
            ChannelListManager.Instance.JumpUIForm(form, userData);
        }
    }
}
