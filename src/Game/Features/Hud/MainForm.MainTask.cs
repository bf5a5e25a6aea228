namespace Vantry.Game;

// The main task with its progress, and a button that leads to it or claims the reward.
public abstract partial class MainForm
{
    private const float c_ClaimLockSeconds = 3;
    private const float c_BarWidth = 184;
    private const float c_WideBarWidth = 280;

    private UINode m_Bottom_MainTaskCompleteObj = null!;
    private UINode m_Bottom_MainTaskNotCompleteObj = null!;
    private UINode m_Bottom_MainTaskNotCompleteTaskTargetTransfUIParent = null!;
    private Image m_Bottom_MainTaskImage = null!;
    private Text m_Bottom_MainTaskCompleteTxtTask = null!;
    private Text m_Bottom_MainTaskNotCompleteTxtTask = null!;
    private Text m_Bottom_MainTaskNotCompleteTxtCount = null!;
    private Button m_Bottom_MainTaskButton = null!;
    private Bar m_TaskProgress = null!;
    private int m_Bottom_MainTaskEntityUIId;
    private bool m_CanClickMainTaskBtn = true;

    // The form stays open while the player visits others, maybe on another kind of map.
    private MapType m_MapType;
    private Owned? m_ClaimLock;

    /// <summary>The panel of the main task. Guides check whether it is visible.</summary>
    public UINode MainTaskTrans { get; } = new("MainTask", 530, 84);

    private void OnMainTaskUpdate(MainTaskUpdateEventArgs e)
    {
        if (e.MapType == m_MapType)
        {
            UpdateUIMainTaskPartShow();
        }
    }

    private void UpdateUIMainTaskPartShow()
    {
        bool hasTasks = FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Task) && !MainTaskMgr.Instance.IsCompleteAllTask();
        UpdateUIMainTaskPartShow(hasTasks ? MainTaskMgr.Instance.GetTaskInfo(m_MapType) : null);
    }

    private void UpdateUIMainTaskPartShow(MainTaskInfo? info)
    {
        MainTaskTrans.ActiveSelf = info != null;
        if (info == null)
        {
            return;
        }

        var task = info.TaskDef;
        int goal = info.TaskDef.TaskCondition?.C ?? 0;
        // A large merge counts several times, so the count may exceed the goal.
        int done = Math.Min(info.TaskCompletedNum, goal);
        m_Bottom_MainTaskCompleteObj.ActiveSelf = info.TaskCompleteCheck;
        m_Bottom_MainTaskNotCompleteObj.ActiveSelf = !info.TaskCompleteCheck;
        if (info.TaskCompleteCheck)
        {
            string finished = Texts.Get(task.TaskDescription, $"<color=#79C051>{done}", $"{goal}</color>");
            m_Bottom_MainTaskCompleteTxtTask.Value = $"<color=#946242>{finished}</color>";
            Bottom_ClearMainTaskTargetUI();
            return;
        }

        Bottom_ClickMainTaskBtnShowDetail();
        string open = Texts.Get(task.TaskDescription, $"<color=#FF6C6C>{done}</color>", goal);
        m_Bottom_MainTaskNotCompleteTxtTask.Value = open;
        m_Bottom_MainTaskNotCompleteTxtCount.Value = $"<color=#FF6C6C>{done}</color>/{goal}";
        // Some descriptions contain the count. Then the bar also takes the place of the separate count.
        bool isCounted = open != Texts.Get(task.TaskDescription, "", goal);
        m_Bottom_MainTaskNotCompleteTxtCount.ActiveSelf = !isCounted;
        m_TaskProgress.Sized(isCounted ? c_WideBarWidth : c_BarWidth, m_TaskProgress.Height);
        m_TaskProgress.FillAmount = (float)done / Math.Max(goal, 1);
        if (task.Icon != "")
        {
            Bottom_RefreshMainTaskTargetUI("TaskAndAchieve/" + task.Icon);
        }
        else if (task.TaskCondition?.A is { } configId)
        {
            Bottom_RefreshMainTaskTargetUI(configId);
        }
        else if (task.TaskCondition?.B is { } category && GameEntry.ConfigTable.Tables.DTCategoriesConfig.GetOrDefault(category) is { } row)
        {
            Bottom_RefreshMainTaskTargetUI(row);
        }
    }

    private void BuildMainTask()
    {
        MainTaskTrans.Add(
            Ui.Stack(
                    new Button()
                        .OnClicked(Bottom_ClickMainTaskBtnShowForm)
                        .As(out m_Bottom_MainTaskButton)
                        .Stretched()
                        .With(TaskPlate().Stretched()),
                    new Slot { IsPressTarget = false }
                        .Sized(66, 64)
                        .AtAnchor(0, 0.5f, 12)
                        .With(
                            new UINode().As(out m_Bottom_MainTaskNotCompleteTaskTargetTransfUIParent).Stretched(6, 6, 6, 6),
                            new Image().As(out m_Bottom_MainTaskImage).Stretched(9, 9, 9, 9)
                        ),
                    Ui.Paragraph("", Role.Note).As(out m_Bottom_MainTaskNotCompleteTxtTask).Stretched(90, 29, 156, 5),
                    Ui.Bar(Theme.Go, c_BarWidth, 14).As(out m_TaskProgress).AtAnchor(0, 0, 90, 10),
                    Ui.Text("", Role.Tiny).As(out m_Bottom_MainTaskNotCompleteTxtCount).Sized(96, 24).AtAnchor(0, 0, 284, 5),
                    TaskButton("Common/Btn/Go", Theme.Go, Bottom_ClickMainTaskBtnJump, "m_Bottom_MainTaskButton_Jump").LeadingAway()
                )
                .As(out m_Bottom_MainTaskNotCompleteObj)
                .Stretched()
        );
        MainTaskTrans.Add(
            Ui.Stack(
                    TaskPlate(1).Stretched(),
                    Ui.Paragraph("", Role.Note).As(out m_Bottom_MainTaskCompleteTxtTask).Stretched(24, 8, 156, 8),
                    TaskButton("Common/Btn/TakeIt", Theme.Buy, Bottom_ClickMainTaskBtnGetReward, "m_Bottom_MainTaskCompleteButton")
                )
                .As(out m_Bottom_MainTaskCompleteObj)
                .Stretched()
        );
        MainTaskTrans.Add(
            new UINode("MainTaskDeed") { IsPressTarget = false }
                .Sized(132, 52)
                .AtAnchor(1, 0.5f, -14)
        );
        // Two lines have room at their full size.
        m_Bottom_MainTaskNotCompleteTxtTask.Style = m_Bottom_MainTaskNotCompleteTxtTask.Style with
        {
            Size = 20,
            LineSpacing = 1.25f,
        };
        // The text may contain a tag that ends its colour too early, so the label has the same colour.
        m_Bottom_MainTaskCompleteTxtTask.Color = SKColor.Parse("946242");
        m_Bottom.Add(MainTaskTrans.AtAnchor(0.5f, 0, 0, InfoPanel.Top + 8));
    }

    private static TextButton TaskButton(string term, SKColor color, Action clicked, string name) =>
        Ui.Button(Texts.Get(term), color, clicked).Named(name).Sized(132, 52).AtAnchor(1, 0.5f, -14);

    private static Surface TaskPlate(int variant = 0) =>
        new(
            "TaskPlate",
            static (canvas, rect, key) =>
            {
                canvas.DrawRoundRect(rect.Left, rect.Top + 5, rect.Width, rect.Height - 2, 26, 26, Pen.Fill(Theme.Veil.Fade(0.25f)));
                var (top, bottom) =
                    key.Variant == 1 ? (Theme.Lamp.Lighten(0.7f), Theme.Lamp.Lighten(0.25f)) : (Theme.Paper, Theme.PaperDeep);
                canvas.DrawPlate(rect, 26, top, bottom, Theme.Frame.Darken(0.12f), 3.5f);
            }
        )
        {
            Variant = variant,
        };

    private void Bottom_ClickMainTaskBtnShowDetail() => m_Bottom_MainTaskButton.ActiveSelf = true;

    private void Bottom_RefreshMainTaskTargetUI(string spritePath)
    {
        Bottom_ClearMainTaskTargetUI();
        m_Bottom_MainTaskImage.Sprite = Sprites.Get(spritePath);
        m_Bottom_MainTaskImage.ActiveSelf = true;
    }

    private void Bottom_RefreshMainTaskTargetUI(int configId)
    {
        Bottom_ClearMainTaskTargetUI();
        m_Bottom_MainTaskEntityUIId = GameEntry.UIEntity.OpenUIEntity(configId, TargetParam(configId));
    }

    private void Bottom_RefreshMainTaskTargetUI(DRCategoriesConfig category)
    {
        Bottom_ClearMainTaskTargetUI();
        var param = TargetParam((int)category.CategoriesID);
        param.ScaleFactor = category.UIScale;
        m_Bottom_MainTaskEntityUIId = GameEntry.UIEntity.OpenUIEntity(category.Prefab, param);
    }

    private UIEntityItemParam TargetParam(int configId) =>
        new() { configID = configId, parent = m_Bottom_MainTaskNotCompleteTaskTargetTransfUIParent };

    private void Bottom_ClearMainTaskTargetUI()
    {
        GameEntry.UIEntity.TryCloseUIEntity(m_Bottom_MainTaskEntityUIId);
        m_Bottom_MainTaskEntityUIId = 0;
        m_Bottom_MainTaskImage.Sprite = null;
        m_Bottom_MainTaskImage.ActiveSelf = false;
    }

    private static void Bottom_ClickMainTaskBtnShowForm() => GameEntry.UI.OpenUIForm(UIFormId.MainTaskForm);

    private static void Bottom_ClickMainTaskBtnJump()
    {
        if (MainTaskMgr.Instance.GetTaskInfo() is { } info)
        {
            // Tasks about the player's level lead nowhere, so the player sees how to get experience.
            if (info.TaskDef.JumpID < 1)
            {
                GameTaskMgr.Instance.ShowWayTo((int)CurrencyType.Exp);
            }

            GameTaskMgr.Instance.TaskJump(info.TaskDef);
            GameEntry.Event.Fire(TryHideGuideEventArgs.EventId, TryHideGuideEventArgs.Create());
        }
    }

    private void Bottom_ClickMainTaskBtnGetReward()
    {
        if (!m_CanClickMainTaskBtn)
        {
            return;
        }

        m_CanClickMainTaskBtn = false;
        m_ClaimLock?.End();
        m_ClaimLock = Scope.Delay(c_ClaimLockSeconds, SetCanClickMainTaskBtn);
        MainTaskMgr.Instance.Notify_GET_CHAPTER_REWARD(MapMgr.Instance.MapDef!.MapType, SetCanClickMainTaskBtn);
    }

    private void SetCanClickMainTaskBtn() => m_CanClickMainTaskBtn = true;
}
