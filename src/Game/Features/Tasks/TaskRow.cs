namespace Vantry.Game;

/// <summary>A task in a list: its condition, its progress, its rewards, and a button that leads to it or claims it.</summary>
internal sealed class TaskRow : Surface
{
    public const float c_Height = 124;
    private const float c_RewardWidth = 60;
    private const float c_InlinePictureSize = 34;
    private const float c_InlineRewardWidth = 78;
    private const float c_ButtonWidth = 142;
    private const float c_PriceButtonWidth = 186;
    private const int c_FewRewards = 2;
    private readonly Image m_Picture;
    private readonly Text m_Words;
    private readonly Bar m_Bar;
    private readonly UINode m_Rewards;
    private readonly TextButton m_BtnReceive;
    private readonly TextButton m_BtnJumpGo;
    private readonly Surface m_Complete;
    private TextButton? m_BtnBuy;
    private Badge? m_Rebate;
    private Action? m_OnReceive;
    private Action? m_OnJump;

    public TaskRow()
        : base("Card", Surfaces.Card)
    {
        m_Picture = Add(new Image().Sized(92).AtAnchor(0, 0.5f, 10, 4));
        m_Words = Add(Ui.Paragraph("", Role.Note).Stretched(114, 44, 264, 12));
        m_Bar = Add(new Bar(Theme.Go).Stretched(114, 18, 264, 88));
        m_Rewards = Add(
            new LinearBox(true)
            {
                Name = "Rewards",
                Gap = 2,
                MainAlign = Align.Center,
            }.AtAnchor(1, 0.5f, -166)
        );
        m_BtnReceive = Add(
            Ui.Button(Texts.Get("Common/Btn/TakeIt"), Theme.Buy, Receive).Named("BtnReceive").Sized(142, 62).AtAnchor(1, 0.5f, -16)
        );
        m_BtnReceive.Add(new RedDot().AtAnchor(1, 1, 6, 6));
        m_BtnJumpGo = Add(Ui.Button(Texts.Get("Common/Btn/Go"), Theme.Go, Jump).Named("BtnJumpGo").Sized(142, 62).AtAnchor(1, 0.5f, -16));
        m_Complete = Add(Ui.Tick(44).AtAnchor(1, 0.5f, -64));
    }

    /// <param name="completed">The current count; ignored once the task is done.</param>
    /// <param name="rewards">The rewards.</param>
    /// <param name="jump">Leads to where the task can be done; null if there is no such place.</param>
    /// <param name="target">Replaces the count that the task asks for.</param>
    public void Show(
        DRTaskDef task,
        int completed,
        RewardState progress,
        IEnumerable<(int ConfigId, int Count)> rewards,
        Action receive,
        Action? jump,
        int target = 0
    )
    {
        int goal = target > 0 ? target : task.TaskCondition?.C ?? 0;
        bool isDone = progress is RewardState.Claimable or RewardState.Claimed;
        m_Picture.Sprite = Sprites.Get(TaskRewards.PictureOf(task));
        m_Words.Value = TaskRewards.Describe(task, isDone ? null : completed, goal);
        m_Bar.FillAmount = isDone ? 1 : Math.Clamp((float)completed / Math.Max(1, goal), 0, 1);
        m_Bar.ActiveSelf = true;
        m_Rewards.ActiveSelf = true;
        ShowRewards([.. rewards]);
        ClearPack();
        m_OnReceive = receive;
        m_OnJump = jump;
        m_BtnReceive.ActiveSelf = progress == RewardState.Claimable;
        m_BtnJumpGo.ActiveSelf = progress == RewardState.Open && jump != null;
        m_Complete.ActiveSelf = progress == RewardState.Claimed;
        Variant = progress == RewardState.Claimable ? 1 : 0;
        Alpha = progress == RewardState.Claimed ? 0.62f : 1;
    }

    /// <summary>Shows a pack for sale in the place of a task.</summary>
    /// <param name="rebate">The worth in percent of the price; "" to hide it.</param>
    public void ShowPack(string name, string rebate, IReadOnlyList<CommonRewardInfo> contents, DRProduct product, bool isSold, Action buy)
    {
        ClearPack();
        m_Picture.Sprite = Sprites.Get("MainUI/Function/FirstTimeTopUp");
        m_Words.Value = name;
        m_Bar.ActiveSelf = false;
        bool isForMoney = product.PurchaseType == PurchaseType.YuanType;
        float width = isForMoney ? c_PriceButtonWidth : c_ButtonWidth;
        ShowRewards([.. contents.Take(4).Select(static each => (each.configId, each.Count))], width);
        m_OnReceive = null;
        m_OnJump = null;
        if (rebate != "")
        {
            m_Rebate = Add(new Badge(Texts.Get("UI/ShopTag/Rebates", rebate), Theme.Stop).Sized(170, 36));
            // Many contents lie below the name, and the badge beside it.
            if (contents.Count > c_FewRewards)
            {
                m_Rebate.AtAnchor(1, 1, -width - 28, -17);
            }
            else
            {
                m_Rebate.AtAnchor(0, 0, 112, 16);
            }
        }

        m_BtnBuy = isSold
            ? null
            : Add(
                Ui.Button(Texts.Get("Common/YuanCount", product.Count), Theme.Buy, buy)
                    .Named("BtnBuy")
                    .Sized(width, 62)
                    .AtAnchor(1, 0.5f, -16)
            );
        if (!isForMoney)
        {
            m_BtnBuy?.ShowPrice(product.CurrencyType, product.Count);
        }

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
        else if (ClaimStreak.IsOver)
        {
            GameEntry.UI.OpenItemAccessForm(reward);
        }
    }

    private void Jump()
    {
        if (ClaimStreak.IsOver)
        {
            m_OnJump?.Invoke();
        }
    }

    private void ClearPack()
    {
        m_BtnBuy?.Destroy();
        m_Rebate?.Destroy();
        m_BtnBuy = null;
        m_Rebate = null;
    }

    private void ShowRewards((int ConfigId, int Count)[] gains, float right = c_ButtonWidth)
    {
        m_Rewards.DestroyChildren();
        bool isFew = gains.Length <= c_FewRewards;
        if (isFew)
        {
            float edge = right + 32 + gains.Length * c_RewardWidth;
            m_Words.Stretched(114, 44, edge, 12);
            m_Bar.Stretched(114, 18, edge, 88);
            m_Rewards.Sized(gains.Length * c_RewardWidth, 92).AtAnchor(1, 0.5f, -right - 24);
        }
        else
        {
            // Many rewards are shown below the text, so that it keeps its width.
            m_Words.Stretched(114, 62, right + 28, 8);
            m_Bar.Stretched(114, 46, right + 28, 64);
            m_Rewards.Sized(gains.Length * c_InlineRewardWidth, 38).AtAnchor(0, 0, 110, 6);
        }

        foreach (var (id, count) in gains)
        {
            int reward = id;
            var button = m_Rewards.Add(new Button("Reward").OnClicked(() => TakeOrDescribe(reward)));
            string amount = GameResourceMgr.GetResourceNumText(id, count);
            if (isFew)
            {
                button
                    .Sized(c_RewardWidth - 2, 88)
                    .With(
                        UIExtension.ItemPicture(id, c_RewardWidth - 6).AtAnchor(0.5f, 1, 0, -4),
                        Ui.Text(amount, Role.Note, 0.5f).Sized(c_RewardWidth + 10, 26).AtAnchor(0.5f, 0, 0, 4)
                    );
            }
            else
            {
                button
                    .Sized(c_InlineRewardWidth - 2, 36)
                    .With(
                        UIExtension.ItemPicture(id, c_InlinePictureSize).AtAnchor(0, 0.5f, 2),
                        Ui.Text(amount, Role.Note).Sized(c_InlineRewardWidth - c_InlinePictureSize - 6, 30).AtAnchor(1, 0.5f)
                    );
            }
        }
    }
}
