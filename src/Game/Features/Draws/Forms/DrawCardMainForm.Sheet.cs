namespace Vantry.Game;

// The lower part of the form: the draws of a pool, and the player's progress.
public sealed partial class DrawCardMainForm
{
    private const float c_AnimationSeconds = 2;
    private const float c_GrowTime = 0.5f;
    private const float c_TrembleTime = 0.09f;

    private TextButton btnTenDraw = null!;
    private TextButton btnSingleDraw = null!;
    private Text FindNum = null!;
    private Text RemaingCount = null!;
    private Text m_TxtFreeDraw = null!;
    private Image m_ImgRarity = null!;
    private Image itemParent = null!;
    private Bar txtProgress = null!;
    private UINode progressDone = null!;
    private UINode m_Marks = null!;
    private Check OnTogSkip = null!;
    private Button m_Show = null!;
    private Owned? m_Showing;

    private LinearBox BuildCounters() =>
        Ui.Row(
                Ui.Text("", Role.Note).As(out FindNum),
                new Image().As(out m_ImgRarity).Sized(50, 36),
                Ui.Spacer(),
                Ui.Text("", Role.Soft, 1).As(out RemaingCount)
            )
            .Sized(0, 38);

    private Button BuildTask()
    {
        var task = new Button("BtnProgress").OnClicked(OnShowPoolTaskUIForm);
        task.With(
            new Bar(Theme.Buy).As(out txtProgress).Stretched(0, 17, 40, 17),
            new Surface("Disc", PageSurfaces.Disc, 14) { Color = Theme.PaperLine }
                .Sized(64, 64)
                .AtAnchor(1, 0.5f)
                .With(new Image().As(out itemParent).Stretched(11, 11, 11, 11), Ui.Tick(30).As(out progressDone).AtAnchor(1, 1, 4, 4)),
            new UINode("Marks").As(out m_Marks).Stretched()
        );
        return task.Sized(0, 64);
    }

    private LinearBox BuildChoices()
    {
        var odds = new TextUnderline(Texts.Get("UI/DrawCard/RulesAndOdds"), Ui.StyleOf(Role.Note) with { Color = Theme.Title }).Named(
            "BtnPoolDetails"
        );
        odds.Clicked += static () =>
        {
            if (Pool is { } pool)
            {
                GameEntry.UI.OpenUIForm(UIFormId.DrawCardPoolDetailsForm, PoolDetails.Of(pool));
            }
        };
        OnTogSkip = new Check(Texts.Get("UI/DrawCard/SkipShow")).Named(nameof(OnTogSkip));
        OnTogSkip.SetSilently(DrawCardManager.IsAma);
        OnTogSkip.Changed += static isOn => DrawCardManager.IsAma = isOn;
        return Ui.Row(OnTogSkip, Ui.Spacer(), Ui.Text("", Role.Soft, 0.5f).As(out m_TxtFreeDraw), Ui.Spacer(), odds).Sized(0, 36);
    }

    private void ShowCounters()
    {
        if (Pool is not { } pool || Draws.prizePoolInfo.GetValueOrDefault(pool.ID) is not { } info)
        {
            return;
        }

        FindNum.Value = Texts.Get(pool.KeyFloors, pool.LuckyPoint - info.DrawCardNum);
        m_ImgRarity.Sprite = Sprites.Get("Common/" + pool.IconFloors);
        RemaingCount.Value = pool.DayLimit < 1 ? "" : $"{Texts.Get("UI/DrawCard/DailyLimit")}{info.DayCount}/{pool.DayLimit}";
        m_Marks.DestroyChildren();
        m_Marks.Add(new DrawCardDot($"{pool.Tab}.{pool.ID}.Task").AtAnchor(1, 1));
        foreach (var (button, count) in new[] { (btnSingleDraw, 1), (btnTenDraw, DrawRules.LargeDrawCount) })
        {
            if (Draws.IsFree(pool, count))
            {
                button.ShowWord(Texts.Get("UI/DrawCard/DrawFree", count));
            }
            else
            {
                button.ShowPrice(Texts.Get("UI/DrawCard/Draw", count), pool.Tickets, count);
            }

            button.Offer = $"{pool.ID} {button.Label}";

            button.GetInChildren<DrawCardDot>()?.Destroy();
            button.Add(new DrawCardDot($"{pool.Tab}.{pool.ID}.{count}").AtAnchor(1, 1, 4, 4));
        }

        ShowTimes();
    }

    private void ShowTimes()
    {
        if (Pool is not { } pool || Draws.prizePoolInfo.GetValueOrDefault(pool.ID) is not { } info)
        {
            return;
        }

        RemaingTime.ActiveSelf = info.EndTime > 0;
        m_TimeText.Value = info.EndTime > 0 ? TimeUtility.FormatNowLeftTime_DayCh(info.EndTime) : "";
        m_TxtFreeDraw.Value =
            pool.FreeDrawCount < 1 ? ""
            : Draws.FreeAt(pool) is { } next && TimeUtility.JudgeTime(next)
                ? Texts.Get("UI/DrawCard/FreeDrawTime") + TimeUtility.FormatNowLeftTime_DayCh(next)
            : Texts.Get("UI/DrawCard/FreeDraw", $"{pool.FreeDrawCount - info.NewFreeDrawCount}/{pool.FreeDrawCount}");
    }

    private void RefreshPoolTaskProgress()
    {
        var task = Draws.GetShowTaskInfo(Draws.CurrentPoolId);
        if (task == null)
        {
            txtProgress.Caption = "";
            txtProgress.FillAmount = 0;
        }
        else
        {
            txtProgress.Caption = $"{task.CompletedNum}/{task.TargetNum}";
            txtProgress.FillAmount = task.CompletedNum / (float)Math.Max(1, task.TargetNum);
        }

        int reward = TaskRewards.Of(task?.TaskDef.TaskReward ?? []).Select(static each => each.ID).FirstOrDefault(static id => id > 0);
        itemParent.Sprite = reward == 0 ? null : Sprites.Get(UIExtension.GetUIEntityAssetName(reward));
        progressDone.ActiveSelf = task != null && task.Status != TaskState.Open;
    }

    private static void OnShowPoolTaskUIForm()
    {
        int pool = Draws.CurrentPoolId;
        if (Draws.prizePoolInfo.TryGetValue(pool, out var info) && Draws.GetAllPoolTask(pool) is { } tasks)
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.CommonTaskForm,
                new CommonTaskFormParam
                {
                    Title = "UI/DrawCardMission/Title",
                    Desc1 = "UI/DrawCardMission/Details",
                    Desc2 = "UI/DrawCardMission/Refresh",
                    EndTime = Math.Max(0, info.EndTime),
                    TaskInfos = tasks,
                    OnReceive = (task, done) => Draws.ReceiveTaskReward(pool, task.TaskDef.ID, done),
                }
            );
        }
    }

    // Hides everything except the pool's animation. A tap skips it.
    private void OnUpdateLuck(DRPrizePool pool)
    {
        m_Showing = WhileOpen.Delay(DrawCardManager.IsAma ? 0 : c_AnimationSeconds, OpenDrawCardReward);
        if (DrawCardManager.IsAma)
        {
            return;
        }

        PlayUISound(SoundId.Draw);
        ActiveAll(false);
        var thing = m_Show.Add(Ui.Picture("DrawCards/" + pool.PoolsIcon, 330).AtAnchor(0.5f, 0.5f, 0, 160));
        thing.LocalScale = Vector3.Zero;
        thing.ScaleTo(1, c_GrowTime).SetEase(Eases.OutBack);
        thing.Swinging(5, c_TrembleTime);
        PlayPoolEffect(pool.DrawEffect, m_Page.Scene);
    }

    private void OpenDrawCardReward()
    {
        if (m_Showing is { } showing)
        {
            m_Showing = null;
            showing.End();
            ActiveAll(true);
            GameEntry.UI.OpenUIForm(UIFormId.DrawCardRewardForm);
        }
    }

    private void ActiveAll(bool isOn)
    {
        m_Content.ActiveSelf =
            m_Page.Sheet.ActiveSelf =
            m_Page.Overlay.ActiveSelf =
            m_Page.Sign.ActiveSelf =
            m_Page.CloseButton.ActiveSelf =
                isOn;
        m_CommonCurrencyOrPropsColumns.ForEach(column => column.Visible = isOn);
        m_Show.ActiveSelf = !isOn;
        m_Show.DestroyChildren();
    }
}
