namespace Vantry.Game;

/// <summary>Opens a chest, and lets the player choose from its contents.</summary>
public sealed class TreasureChestForm : UGuiForm
{
    private readonly List<CommonEntityUIItem> m_RewardItems = [];
    private readonly HashSet<int> m_Selected = [];
    private TreasureChestEntity m_TreasureChestEntity = null!;
    private Window m_Window = null!;
    private Text m_TxtDesc = null!;
    private Text m_TxtSelectNum = null!;
    private UINode m_RewardItemContainer = null!;
    private TextButton m_BtnBuy = null!;
    private TextButton m_BtnAd = null!;
    private TextButton m_BtnOpen = null!;

    private TreasureChestInfo? Info => m_TreasureChestEntity.ItemDef.TreasureChestInfo;
    private bool IsChosen => m_Selected.Count >= (Info?.OptionalNum ?? 0);

    protected override UINode Build()
    {
        m_Window = Ui.Window(
                " ",
                640,
                540,
                Ui.Column(
                    Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtDesc).Sized(0, 90),
                    Ui.Grid(122, 150).As(out m_RewardItemContainer).Flexible(),
                    Ui.Text("", Role.Heading, 0.5f).As(out m_TxtSelectNum).Sized(0, 44),
                    Ui.Button("", Theme.Buy, OnBtnBuy).As(out m_BtnBuy).Sized(0, 72),
                    Ui.Button(Texts.Get("UI/Backpack/Watch"), Theme.Buy, OnBtnAd, AdMgr.Sign).As(out m_BtnAd).Sized(0, 72),
                    Ui.Button(Texts.Get("Common/Btn/Open"), Theme.Buy, OnBtnOpen).As(out m_BtnOpen).Sized(0, 72)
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
        m_TreasureChestEntity = (TreasureChestEntity)userData!;
        var row = m_TreasureChestEntity.ItemDef;
        foreach (var reward in Info?.RewardInfos ?? [])
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonEntityUIItem,
                new CommonEntityUIItemParams
                {
                    Index = reward.Index,
                    ConfigId = reward.ConfigId,
                    EntityNum = reward.Num,
                    IsShowQualityBg = true,
                    IsClickable = true,
                    IsShowEntityName = true,
                    ItemTransfDeltaSize = new Vector2(112),
                    Parent = m_RewardItemContainer.Add(Ui.Box(122, 150)),
                    OnOpen = m_RewardItems.Add,
                    IsShowTxtEntityNameOutline = false,
                    TxtEntityNameColor = Theme.Ink,
                    TxtEntityNameOffsetMin = new Vector2(-4, -32),
                    TxtEntityNameOffestMax = new Vector2(4, 0),
                    OnClick = _ => Select(reward.Index),
                }
            );
        }

        m_Window.Title = row.Name;
        bool isOptional = row.CustomFunction == Categories.OptionalChest;
        int type = isOptional ? Info?.OpenType ?? 0 : ChestOpening.ForDiamonds;
        m_TxtDesc.Value = isOptional ? Texts.Get("UI/OptionalChest/Desc") : row.Desc;
        m_BtnOpen.ActiveSelf = type == ChestOpening.Free;
        m_BtnBuy.ActiveSelf = type == ChestOpening.ForDiamonds;
        m_BtnAd.ActiveSelf = type == ChestOpening.ForAdvert;
        m_BtnBuy.ShowPrice((int)CurrencyType.Diamond, Info?.Price ?? 0);
        m_TxtSelectNum.ActiveSelf = isOptional;
        RefreshSelection();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_RewardItems.Clear();
        m_Selected.Clear();
        m_RewardItemContainer.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private void Select(int index)
    {
        if (!m_Selected.Remove(index) && m_Selected.Count < (Info?.OptionalNum ?? 0))
        {
            m_Selected.Add(index);
        }

        RefreshSelection();
    }

    private void RefreshSelection()
    {
        m_TxtSelectNum.Value = Texts.Get("UI/TreasureChest/SelectNum", m_Selected.Count, Info?.OptionalNum ?? 0);
        foreach (var item in m_RewardItems)
        {
            item.SetChooseObjActive(m_Selected.Contains(item.Params.Index));
        }

        m_BtnOpen.Color = m_BtnAd.Color = m_BtnBuy.Color = IsChosen ? Theme.Buy : Theme.Off;
    }

    private void OnBtnOpen()
    {
        if (IsChosen)
        {
            m_TreasureChestEntity.NotifyServerOpenChest(m_Selected.Order());
            Close();
        }
    }

    private void OnBtnBuy()
    {
        if (IsChosen && Prices.EnsureCanPay((int)CurrencyType.Diamond, Info?.Price ?? 0))
        {
            OnBtnOpen();
        }
    }

    private void OnBtnAd()
    {
        if (IsChosen)
        {
            GameEntry.AdMgr.ShowRewardedVideo(
                "BoxAds",
                isWatched =>
                {
                    ThinkingAnalyticsMgr.PlayAds("BoxAds", m_TreasureChestEntity.ItemDef.ID, isWatched);
                    if (isWatched && Available)
                    {
                        OnBtnOpen();
                    }
                }
            );
        }
    }
}
