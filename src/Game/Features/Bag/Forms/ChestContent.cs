namespace Vantry.Game;

/// <summary>The possible contents of a chest that the player owns, and the number of chests to open.</summary>
public sealed class ChestContent : UINode
{
    private const float c_FooterHeight = 164;

    private readonly Scope m_WhileShown = new(nameof(ChestContent));
    private readonly List<CommonEntityUIItem> m_Items = [];
    private readonly GridBox m_Rewards = Ui.Grid(104, 104);
    private readonly Text m_TxtSelectNum;
    private readonly TextButton m_BtnMax;
    private readonly AmountPicker m_SelectNum = new();
    private int m_ConfigId;
    private int m_Num;
    private int m_Chosen;
    private bool m_IsOptional;
    private Action m_OnOpened = static () => { };

    public ChestContent()
        : base(nameof(ChestContent))
    {
        var list = Ui.Scroll();
        list.Content.Add(m_Rewards).MainAlign = Align.Center;
        Add(
            Ui.Column(
                    list.Flexible(),
                    Ui.Row(
                            m_SelectNum.Flexible(),
                            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtSelectNum).Sized(70, 52),
                            Ui.Button(Texts.Get("Common/All"), Theme.Calm, () => m_SelectNum.Set(m_Num, m_Num, 1))
                                .As(out m_BtnMax)
                                .Sized(84, 52)
                        )
                        .Sized(0, 60),
                    Ui.Button(Texts.Get("Common/Btn/Open"), Theme.Buy, OnBtnUse).Named("BtnUse").Sized(0, 72)
                )
                .Stretched()
        );
        m_SelectNum.Changed += count =>
        {
            m_TxtSelectNum.Value = count.ToString(CultureInfo.InvariantCulture);
            m_BtnMax.IsEnabled = count < m_Num;
        };
    }

    /// <summary>The height at which all rewards are visible without scrolling.</summary>
    public float HeightAt(float width) => m_Rewards.Measure(width).Y + c_FooterHeight;

    public void Show(DRItemCurrencyDef row, Action onOpened)
    {
        Clear();
        m_ConfigId = row.ID;
        m_Num = UserDataManager.Instance.GetCurrencyOrProps(row.ID);
        m_OnOpened = onOpened;
        m_Chosen = -1;
        m_IsOptional = row.Categories.Contains(Categories.OptionalChest2);
        var rewards = RewardInfoManager.ParseRewardStringWithWight(row.CustomParameter);
        for (int i = 0; i < rewards.Count; i++)
        {
            int index = i;
            m_WhileShown.OpenUISubView(
                UISubViewId.CommonEntityUIItem,
                new CommonEntityUIItemParams
                {
                    Index = i,
                    ConfigId = rewards[i].configId,
                    EntityNum = rewards[i].Count,
                    TxtEntityNumFontSize = 18,
                    IsShowQualityBg = true,
                    IsClickable = true,
                    ItemTransfDeltaSize = new Vector2(100),
                    Parent = m_Rewards.Add(Ui.Box(104, 104)),
                    OnOpen = m_Items.Add,
                    OnClick = _ => OnReward(index, rewards[index].configId),
                }
            );
        }

        m_SelectNum.Set(m_Num, 1, 1);
    }

    public void Clear()
    {
        m_WhileShown.Restart();
        m_Items.Clear();
        m_Rewards.DestroyChildren();
    }

    protected override void OnDestroy()
    {
        m_WhileShown.End();
        base.OnDestroy();
    }

    // A tap selects a reward, and a second tap shows its details. If there is no choice, the first tap shows them.
    private void OnReward(int index, int configId)
    {
        if (!m_IsOptional || m_Chosen == index)
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.ItemAccessForm,
                new ItemAccessFormParam(configId, ItemAccessManager.Instance.GetMode(configId, 0, needChackChest: false))
            );
            return;
        }

        m_Chosen = index;
        foreach (var item in m_Items)
        {
            item.SetChooseObjActive(item.Params.Index == index);
        }
    }

    private void OnBtnUse()
    {
        int count = m_SelectNum.Count;
        if (m_Num < 1)
        {
            return;
        }

        if (!m_IsOptional)
        {
            BackpackMgr.Instance.USE_CURRENCY_RANDOM_CHEST(m_ConfigId, count, m_OnOpened);
        }
        else if (m_Chosen < 0)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.ChooseFirst);
        }
        else
        {
            BackpackMgr.Instance.USE_CURRENCY_OPTIONAL_CHEST(m_ConfigId, count, m_Chosen, m_OnOpened);
        }
    }
}
