namespace Vantry.Game;

/// <summary>What an area of fog in Cloudrow hides and costs, with the button that starts to clear it.</summary>
public sealed class UnlockOperateFogForm : UGuiForm
{
    private const float c_Width = 640;
    private const float c_Height = 486;
    private const float c_MaterialsHeight = 132;
    private const float c_ChannelHeight = 74;

    private readonly List<CommonEntityUIItem> m_CommonEntityUIItem = [];
    private UINode m_Window = null!;
    private UINode m_BG2 = null!;
    private UINode m_BuildObj = null!;
    private UINode m_BuildUIEntityAnchoring = null!;
    private UINode m_GoldUIEntityAnchoring = null!;
    private UINode m_ComfortPart = null!;
    private UINode m_ComfortUIEntityAnchoring = null!;
    private UINode m_MaterialParent = null!;
    private UINode m_ItemChannels = null!;
    private UINode m_CanStartState = null!;
    private UINode m_CantStartState = null!;
    private Text m_TxtBuildName = null!;
    private Text m_TxtBuildDesc = null!;
    private Text m_TxtWaitTime = null!;
    private Text m_TxtGlod = null!;
    private Bar m_ImgProgress = null!;
    private FogArea m_FogArea = null!;

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/Fog/Title"),
                    c_Width,
                    c_Height,
                    Ui.Column(
                        Ui.Row(
                                Ui.Box(120, 120).As(out m_BuildUIEntityAnchoring),
                                Ui.Column(
                                        Ui.Text("", Role.Heading).As(out m_TxtBuildName),
                                        Ui.Paragraph("", Role.Soft).As(out m_TxtBuildDesc)
                                    )
                                    .Flexible()
                            )
                            .Sized(0, 130)
                            .As(out m_BuildObj),
                        Ui.Row(Ui.Picture("Fog/fog5", 120), Ui.Paragraph(Texts.Get("UI/Fog/Cloudrow")).Flexible())
                            .Sized(0, 130)
                            .As(out m_BG2),
                        Ui.CardRow(
                            64,
                            Ui.Text(Texts.Get("UI/Fog/TimeNeeded"), Role.Soft).Flexible(),
                            Ui.Text().As(out m_TxtWaitTime),
                            Ui.Box(44, 44).As(out m_GoldUIEntityAnchoring),
                            Ui.Text().As(out m_TxtGlod)
                        ),
                        Ui.Row().As(out m_MaterialParent).Sized(0, 120),
                        Ui.Row(Ui.Box(50, 50).As(out m_ComfortUIEntityAnchoring), Ui.Bar(Theme.Go, 0, 34).As(out m_ImgProgress).Flexible())
                            .Sized(0, 56)
                            .As(out m_ComfortPart),
                        Ui.Column().As(out m_ItemChannels).Flexible(),
                        Ui.Stack(
                                Ui.Button(Texts.Get("UI/Fog/Clear"), Theme.Go, OnBtnStart)
                                    .Costly()
                                    .Sized(260, 74)
                                    .AtAnchor(0.5f, 0.5f)
                                    .As(out m_CanStartState),
                                Ui.Button(Texts.Get("UI/Fog/Clear"), Theme.Off, OnBtnStart)
                                    .Sized(260, 74)
                                    .AtAnchor(0.5f, 0.5f)
                                    .As(out m_CantStartState)
                            )
                            .Sized(0, 80)
                    ),
                    Close
                )
                .AtAnchor(0.5f, 0.5f)
                .As(out m_Window)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_FogArea = (FogArea)userData!;
        var things = m_FogArea.Tiles.OfType<TileCtrl>().Select(static tile => tile.Info.DRMap?.ItemId_Ref);
        ShowBuilding(things.FirstOrDefault(static item => item != null && FurnishRules.IsBuilding(item)));
        m_TxtWaitTime.Value = TimeUtility.SecondToHHMMSS(m_FogArea.DRFogArea.UnlockTime);
        if (m_FogArea.DRFogArea.ConsumedCoin is { } coin)
        {
            ShowPicture(coin.ID, m_GoldUIEntityAnchoring);
        }

        m_MaterialParent.ActiveSelf = m_FogArea.DRFogArea.ConsumedItem.Count > 0;
        m_FogArea.DRFogArea.ConsumedItem.ForEach(ShowMaterial);
        ShowPicture((int)CurrencyType.Comfort, m_ComfortUIEntityAnchoring);
        ShowAmounts();
        FogChannels.Fill(
            m_ItemChannels,
            CurrencyType.Comfort,
            (channel, i) =>
            {
                var cost = m_FogArea.DRFogArea.ConsumedItem.ElementAtOrDefault(i);
                ChannelListManager.Instance.JumpUIForm(
                    channel.ID,
                    cost?.ID ?? 0,
                    cost == null ? 0 : cost.Num - GameResourceMgr.GetResourceNum(cost.ID)
                );
            }
        );

        m_Window.SizeDelta = new Vector2(
            c_Width,
            c_Height + (m_MaterialParent.ActiveSelf ? c_MaterialsHeight : 0) + c_ChannelHeight * m_ItemChannels.ChildCount
        );
        Follow<GainsAppliedEventArgs>(ShowAmounts);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_CommonEntityUIItem.Clear();
        base.OnClose(isShutdown, userData);
    }

    // The price is coloured if the player can't pay it.
    private static string CostText(ItemNumGroup cost, string colorOfNeed)
    {
        int owned = GameResourceMgr.GetResourceNum(cost.ID);
        string needed = colorOfNeed == "" ? $"/{cost.Num}" : $"<color={colorOfNeed}>/{cost.Num}</color>";
        return $"<color=#{(owned < cost.Num ? ConditionColors.Unmet : ConditionColors.Met)}>{owned}</color>{needed}";
    }

    private static string MaterialText(ItemNumGroup cost) => CostText(cost, "#B89E8B");

    private void ShowPicture(int configId, UINode parent) =>
        WhileOpen.OpenUIEntity(configId, new UIEntityItemParam { configID = configId, parent = parent });

    private void ShowBuilding(DRItemDef? building)
    {
        m_BuildObj.ActiveSelf = building != null;
        m_BG2.ActiveSelf = building == null;
        if (building != null)
        {
            ShowPicture(building.ID, m_BuildUIEntityAnchoring);
            m_TxtBuildName.Value = building.Name;
            m_TxtBuildDesc.Value = building.Desc;
        }
    }

    private void ShowMaterial(ItemNumGroup cost) =>
        WhileOpen.OpenUISubView(
            UISubViewId.CommonEntityUIItem,
            new CommonEntityUIItemParams
            {
                ConfigId = cost.ID,
                Parent = m_MaterialParent,
                IsClickable = true,
                ItemTransfDeltaSize = new Vector2(95.2f, 93.1f),
                IsShowEntityName = true,
                EntityName = MaterialText(cost),
                IsShowTxtEntityNameOutline = false,
                TxtEntityNameColor = SKColors.White,
                TxtEntityNameOffsetMin = new Vector2(0, -23.4f),
                OnOpen = m_CommonEntityUIItem.Add,
                OnClick = _ =>
                {
                    int owned = GameResourceMgr.GetResourceNum(cost.ID);
                    GameEntry.UI.OpenItemAccessForm(cost.ID, owned < cost.Num, cost.Num - owned);
                },
            }
        );

    private void ShowAmounts()
    {
        if (m_FogArea.DRFogArea.ConsumedCoin is { } coin)
        {
            m_TxtGlod.Value = CostText(coin, "");
        }

        m_CommonEntityUIItem.ForEach(item =>
            item.SetName(MaterialText(m_FogArea.DRFogArea.ConsumedItem.First(cost => cost.ID == item.Params.ConfigId)))
        );
        int comfort = UserDataManager.Instance.GetComfort();
        int needed = m_FogArea.DefConditionParam;
        m_ComfortPart.ActiveSelf = needed > 0;
        m_ImgProgress.FillAmount = needed > 0 ? comfort / (float)needed : 1;
        m_ImgProgress.Caption = $"{comfort}/{needed}";
        m_CanStartState.ActiveSelf = comfort >= needed;
        m_CantStartState.ActiveSelf = comfort < needed;
    }

    private void OnBtnStart()
    {
        if (UserDataManager.Instance.GetComfort() < m_FogArea.DefConditionParam)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NotCosyEnough"));
            return;
        }

        var costs = m_FogArea.DRFogArea.ConsumedItem.Prepend(m_FogArea.DRFogArea.ConsumedCoin).OfType<ItemNumGroup>();
        if (GameResourceMgr.SatisfyResourceNum(costs, isShowTip: true, isShowItemAccess: true, isShowExchange: true))
        {
            FogMgr.UnlockFogArea(m_FogArea);
            Close();
        }
    }
}
