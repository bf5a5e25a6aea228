namespace Vantry.Game;

/// <summary>A task in a list: its condition, its progress, its rewards, and a button that leads to it or claims it.</summary>
internal sealed class TaskRow : Surface
{
    public const float c_Height = 124;
    private const float c_Each = 60;
    private const float c_Small = 34;
    private const float c_Beside = 78;
    private const float c_Button = 142;
    private const float c_Price = 186;
    private const int c_Few = 2;
    private readonly Image m_Picture;
    private readonly Text m_Words;
    private readonly Bar m_Bar;
    private readonly UINode m_Rewards;
    private readonly FaceButton m_BtnReceive;
    private readonly FaceButton m_BtnJumpGo;
    private readonly Surface m_Complete;
    private FaceButton? m_BtnBuy;
    private Badge? m_Rebate;
    private Action? m_OnReceive;
    private Action? m_OnJump;

    public TaskRow() : base("Card", Surfaces.Card)
    {
        m_Picture = Add(new Image().Sized(92).At(0, 0.5f, 10, 4));
        m_Words = Add(Ui.Paragraph("", Role.Note).Over(114, 44, 264, 12));
        m_Bar = Add(new Bar(Theme.Go).Over(114, 18, 264, 88));
        m_Rewards = Add(new LinearBox(true) { Name = "Rewards", Gap = 2, Main = Align.Center }.At(1, 0.5f, -166));
        m_BtnReceive = Add(Ui.Button(Texts.Say("领取"), Theme.Buy, Receive).Named("BtnReceive").Sized(142, 62).At(1, 0.5f, -16));
        m_BtnReceive.Add(new RedDot().At(1, 1, 6, 6));
        m_BtnJumpGo = Add(Ui.Button(Texts.Say("前往"), Theme.Go, Jump).Named("BtnJumpGo").Sized(142, 62).At(1, 0.5f, -16));
        m_Complete = Add(Ui.Tick(44).At(1, 0.5f, -64));
    }

    /// <param name="completed">The current count; ignored once the task is done.</param>
    /// <param name="rewards">The rewards.</param>
    /// <param name="jump">Leads to where the task can be done; null if there is no such place.</param>
    /// <param name="target">Replaces the count that the task asks for.</param>
    public void Show(DRTaskDef task, int completed, Progress progress, IEnumerable<(int ConfigId, int Count)> rewards, Action receive, Action? jump,
        int target = 0)
    {
        int goal = target > 0 ? target : task.TaskCondition?.C ?? 0;
        bool isDone = progress is Progress.Ready or Progress.Claimed;
        m_Picture.Sprite = Sprites.Get(TaskRewards.PictureOf(task));
        m_Words.Value = TaskRewards.Describe(task, isDone ? null : completed, goal);
        m_Bar.Value = isDone ? 1 : Math.Clamp((float)completed / Math.Max(1, goal), 0, 1);
        m_Bar.ActiveSelf = true;
        m_Rewards.ActiveSelf = true;
        ShowRewards([.. rewards]);
        ClearOffer();
        m_OnReceive = receive;
        m_OnJump = jump;
        m_BtnReceive.ActiveSelf = progress == Progress.Ready;
        m_BtnJumpGo.ActiveSelf = progress == Progress.Open && jump != null;
        m_Complete.ActiveSelf = progress == Progress.Claimed;
        Variant = progress == Progress.Ready ? 1 : 0;
        Alpha = progress == Progress.Claimed ? 0.62f : 1;
    }

    /// <summary>Shows a pack for sale in the place of a task.</summary>
    /// <param name="rebate">The worth in percent of the price; "" to hide it.</param>
    public void Offer(string name, string rebate, IReadOnlyList<CommonRewardInfo> contents, DRProduct product, bool isSold, Action buy)
    {
        ClearOffer();
        m_Picture.Sprite = Sprites.Get("MainUI/Function/FirstTimeTopUp");
        m_Words.Value = name;
        m_Bar.ActiveSelf = false;
        bool isForMoney = product.PurchaseType == PurchaseType.YuanType;
        float width = isForMoney ? c_Price : c_Button;
        ShowRewards([.. contents.Take(4).Select(static each => (each.configId, each.Count))], width);
        m_OnReceive = null;
        m_OnJump = null;
        if (rebate != "")
        {
            m_Rebate = Add(new Badge(Texts.Get("UI/ShopTag/Rebates", rebate), Theme.Stop).Sized(170, 36));
            // Many contents lie below the name, and the badge beside it.
            _ = contents.Count > c_Few ? m_Rebate.At(1, 1, -width - 28, -17) : m_Rebate.At(0, 0, 112, 16);
        }

        m_BtnBuy = isSold ? null : Add(Ui.Button(isForMoney ? Texts.Get("Common/YuanCount", product.Count) : $"{product.Count}", Theme.Buy, buy,
            isForMoney ? "" : UIExtension.GetUIEntityAssetName(product.CurrencyType)).Named("BtnBuy").Sized(width, 62).At(1, 0.5f, -16));
        m_BtnReceive.ActiveSelf = false;
        m_BtnJumpGo.ActiveSelf = false;
        m_Complete.ActiveSelf = isSold;
        Variant = 0;
        Alpha = isSold ? 0.62f : 1;
    }

    private void Receive() => m_OnReceive?.Invoke();

    private void TakeOrDescribe(int reward)
    {
        if (m_BtnReceive.ActiveSelf)
        {
            Receive();
        }
        else if (TakingHabit.IsOver)
        {
            GameEntry.UI.OpenItemAccessForm(reward);
        }
    }

    private void Jump()
    {
        if (TakingHabit.IsOver)
        {
            m_OnJump?.Invoke();
        }
    }

    private void ClearOffer()
    {
        m_BtnBuy?.Destroy();
        m_Rebate?.Destroy();
        m_BtnBuy = null;
        m_Rebate = null;
    }

    private void ShowRewards((int ConfigId, int Count)[] gains, float right = c_Button)
    {
        m_Rewards.DestroyChildren();
        bool isFew = gains.Length <= c_Few;
        if (isFew)
        {
            float edge = right + 32 + gains.Length * c_Each;
            m_Words.Over(114, 44, edge, 12);
            m_Bar.Over(114, 18, edge, 88);
            m_Rewards.Sized(gains.Length * c_Each, 92).At(1, 0.5f, -right - 24);
        }
        else
        {
            // Many rewards are shown below the text, so that it keeps its width.
            m_Words.Over(114, 62, right + 28, 8);
            m_Bar.Over(114, 46, right + 28, 64);
            m_Rewards.Sized(gains.Length * c_Beside, 38).At(0, 0, 110, 6);
        }

        foreach (var (id, count) in gains)
        {
            int reward = id;
            var button = m_Rewards.Add(new Button("Reward").OnClicked(() => TakeOrDescribe(reward)));
            string amount = GameResourceMgr.GetResourceNumText(id, count);
            if (isFew)
            {
                button.Sized(c_Each - 2, 88).With(UIExtension.Picture(id, c_Each - 6).At(0.5f, 1, 0, -4),
                    Ui.Text(amount, Role.Note, 0.5f).Sized(c_Each + 10, 26).At(0.5f, 0, 0, 4));
            }
            else
            {
                button.Sized(c_Beside - 2, 36).With(UIExtension.Picture(id, c_Small).At(0, 0.5f, 2),
                    Ui.Text(amount, Role.Note).Sized(c_Beside - c_Small - 6, 30).At(1, 0.5f));
            }
        }
    }
}
