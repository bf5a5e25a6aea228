namespace Vantry.Game;

/// <summary>Describes an item: how many the player has, what produces it, and where to get more.</summary>
public sealed class ItemAccessForm : UGuiForm
{
    private const float c_Width = 620;
    private const float c_HeaderHeight = 320;
    private const float c_MinContentHeight = 78;
    private const float c_MinHeightWithTip = 130;
    private const float c_MaxContentHeight = 580;
    private const float c_MinChestHeight = 380;
    private const float c_MaxChestHeight = 720;

    private readonly ChestContent m_Chest = new();
    private Window m_Window = null!;
    private UINode m_Parent = null!;
    private Text m_TxtNum = null!;
    private Text m_TxtNote = null!;
    private Text m_TxtMax = null!;
    private Text m_TxtDesc = null!;
    private Text m_TxtTip = null!;
    private LinearBox m_MaxLine = null!;
    private Surface m_MaxTip = null!;
    private ScrollView m_Content = null!;
    private UIAnimator? m_TipAnimator;
    private int m_ConfigId;

    private static ItemAccessManager Access => ItemAccessManager.Instance;

    protected override UINode Build()
    {
        m_Window = Ui.Window(
            "",
            c_Width,
            c_HeaderHeight,
            Ui.Column(
                Ui.Row(
                        Ui.Box(136, 133).As(out m_Parent),
                        Ui.Column(
                                Ui.Paragraph().As(out m_TxtDesc),
                                Ui.Text("", Role.Soft).As(out m_TxtNum),
                                Ui.Text("", Role.Soft).As(out m_TxtNote),
                                Ui.Row(
                                        Ui.Text("", Role.Soft).As(out m_TxtMax),
                                        Ui.Button("?", Theme.Calm, OnBtnTip).Named("BtnTip").Sized(48, 44)
                                    )
                                    .As(out m_MaxLine)
                            )
                            .Flexible()
                    )
                    .Sized(0, 190),
                Ui.Scroll().As(out m_Content).Flexible(),
                m_Chest.Flexible()
            ),
            Close
        );
        m_MaxTip = m_Window.Add(Ui.Card(true).OnEscape(CloseTip).Named("MaxTip").FromTopLeft(190, 250, 396, 150));
        m_MaxTip.IsPressTarget = true;
        m_MaxTip.With(
            Ui.Column(
                    Ui.Paragraph("", Role.Note, 0.5f).As(out m_TxtTip).Flexible(),
                    Ui.Button(Texts.Get("Channel/31001"), Theme.Go, OnJumpCurrencyMax).Named("BtnJumpCurrencyMax").Sized(0, 54)
                )
                .Stretched(16, 14, 16, 14)
        );
        return AnimatePanel(m_Window.AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (ItemAccessFormParam)userData!;
        int id = param.ConfigId;
        m_ConfigId = id;
        m_Content.Content.DestroyChildren();
        m_Chest.ActiveSelf = false;
        m_Content.ActiveSelf = true;
        m_MaxTip.ActiveSelf = false;
        m_MaxLine.ActiveSelf = false;
        m_Window.SizeDelta = new Vector2(c_Width, c_HeaderHeight);
        if (ThingFacts.Of(id, param.ChildId, param.RewardPoint) is not { } facts)
        {
            return;
        }

        m_Window.Title = facts.Name.TrimEnd();
        m_TxtDesc.Value = facts.Desc;
        m_TxtNote.Value = facts.Note;
        m_TxtNote.ActiveSelf = facts.Note != "";
        m_TxtNum.Value = "";
        ShowCount(param);
        Follow<GameResourceUpdateEventArgs>(() => ShowCount(param), e => e.ConfigId == id);
        ShowCapacity(id);
        Follow<CurrencyLimitUpdateEventArgs>(() => ShowCapacity(id));
        WhileOpen.OpenUISubView(
            UISubViewId.CommonEntityUIItem,
            new CommonEntityUIItemParams
            {
                ConfigId = id,
                Parent = m_Parent,
                IsShowQualityBg = true,
                UIEnumType = param.UIEnumType,
                EntityNum = MapMgr.Instance.isFriendMap ? 0 : param.RewardNum,
            }
        );
        if (param.Mode is ItemAccessManager.RandomChest or ItemAccessManager.OptionalChest)
        {
            m_Chest.ActiveSelf = true;
            m_Content.ActiveSelf = false;
            m_Chest.Show(GameEntry.ConfigTable.Tables.DTItemCurrencyDef.Get(id), Close);
            WhileOpen.OnEnd(m_Chest.Clear);
            m_Window.SizeDelta = new Vector2(
                c_Width,
                c_HeaderHeight + Math.Clamp(m_Chest.HeightAt(c_Width - 100), c_MinChestHeight, c_MaxChestHeight)
            );
        }
        else if (Access.channel is { } channel)
        {
            ShowContent(param, channel);
        }

        CheckGuide();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_TipAnimator?.CleanUp();
        m_TipAnimator = null;
        base.OnClose(isShutdown, userData);
    }

    private void ShowCount(ItemAccessFormParam param)
    {
        int id = param.ConfigId;
        // There is one house of each kind, which may still be a ruin.
        bool isHouse = GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(id) is { } row && FurnishRules.IsBuilding(row);
        string ownedText = isHouse || MapMgr.Instance.isFriendMap ? "" : ThingFacts.Of(id, param.ChildId, param.RewardPoint)!.Count;
        m_TxtNum.ActiveSelf = ownedText != "";
        if (ownedText == "" || GameEntry.ConfigTable.Tables.GetConfigIdType(id) != ConfigIdType.ItemId)
        {
            m_TxtNum.Value = ownedText;
            return;
        }

        // On Cloudrow, only the server can count the items on the island. Those on this map are added to its count.
        ItemMgr.Instance.CountElsewhere(
            [id],
            counts =>
            {
                // The form may show another item by now.
                if (m_ConfigId == id)
                {
                    m_TxtNum.Value = counts.TryGetValue(id, out int count)
                        ? Texts.Get("Common/HaveCount", count + ItemMgr.Instance.GetUsableCount(id))
                        : ownedText;
                }
            }
        );
    }

    private void ShowContent(ItemAccessFormParam param, Channel channel)
    {
        var rows = m_Content.Content;
        if (param.Mode == ItemAccessManager.Use && channel.UseChannel is { } use)
        {
            rows.Add(Heading("UI/ItemAccess/Use"));
            ChannelRows.Add(WhileOpen, rows, param.ConfigId, use);
            rows.Add(Heading("UI/ItemAccess/Get"));
        }

        if (param.Mode == ItemAccessManager.Output)
        {
            ShowOutput(channel.OutputList ?? []);
            rows.Add(Heading("UI/ItemAccess/Get"));
        }

        ChannelRows.AddWays(
            WhileOpen,
            rows,
            param.ConfigId,
            channel.GetChannel,
            param.isShowExchange && !MapMgr.Instance.isFriendMap,
            param.needCount
        );
        if (param.Mode == ItemAccessManager.Work)
        {
            ShowWork();
        }

        m_Content.Offset = 0;
        // The form is as high as its content, within limits.
        float height = Math.Clamp(
            rows.Measure(c_Width - 100).Y,
            m_MaxLine.ActiveSelf ? c_MinHeightWithTip : c_MinContentHeight,
            c_MaxContentHeight
        );
        m_Window.SizeDelta = new Vector2(c_Width, c_HeaderHeight + height);
    }

    private static Text Heading(string term) => Ui.Text(Texts.Get(term), Role.Soft).Sized(0, 34);

    private void ShowOutput(List<OutputWays> outputs)
    {
        m_Content.Content.Add(Heading("UI/ItemAccess/From"));
        var products = m_Content.Content.Add(Ui.Grid(126, 150));
        foreach (var (id, ways) in outputs.Select(static output => (output.ID, output.Ways)))
        {
            var place = Ui.Box(110, 108);
            products.Add(
                Ui.Box(
                        126,
                        150,
                        place.AtAnchor(0.5f, 1),
                        Ui.Picture(ItemAccessManager.GetSpritePath(ways), 40).AtAnchor(0, 1, 0, 4),
                        Ui.Text(ItemAccessManager.GetEnumStr(ways), Role.Tiny, 0.5f).Sized(126, 34).AtAnchor(0.5f, 0)
                    )
                    .Named(id.ToString(CultureInfo.InvariantCulture))
            );
            WhileOpen.OpenUISubView(
                UISubViewId.CommonEntityUIItem,
                new CommonEntityUIItemParams
                {
                    ConfigId = id,
                    Parent = place,
                    IsShowQualityBg = true,
                    IsClickable = true,
                    ItemTransfDeltaSize = new Vector2(110),
                    OnClick = _ => ShowInstead(id),
                }
            );
        }
    }

    // Closes this form and opens it again for another item.
    private void ShowInstead(int id)
    {
        GameEntry.UI.CloseUIForm(this);
        GameEntry.UI.OpenItemAccessForm(id);
    }

    private void ShowWork()
    {
        m_Content.Content.Add(Heading("UI/ItemAccess/Work"));
        var tip = Ui.Paragraph("", Role.Note).Hidden();
        var work = m_Content.Content.Add(Ui.Grid(250, 60));
        foreach (var each in Access.AttrNumGroups)
        {
            if (each.Attr_Ref is { } attribute)
            {
                work.Add(
                    new Button("Attr")
                        .OnClicked(() =>
                        {
                            tip.Value = attribute.GetDesc(each.Num);
                            tip.ActiveSelf = true;
                        })
                        .With(Ui.Row(Ui.Picture(attribute.Icon, 48), Ui.Text(attribute.Name).Flexible()).Stretched())
                );
            }
        }

        m_Content.Content.Add(tip.Sized(0, 60));
    }

    private void ShowCapacity(int id)
    {
        if ((CurrencyType)id is not (CurrencyType.Gold or CurrencyType.Wood))
        {
            return;
        }

        m_MaxLine.ActiveSelf = true;
        m_TxtMax.Value = Texts.Get("Common/Capacity", UserDataManager.Instance.GetMaxCurrencyOrProps(id));
        m_TxtTip.Value = UserDataManager.GetCapacityTip((CurrencyType)id);
    }

    private void OnBtnTip()
    {
        if (m_MaxTip.ActiveSelf)
        {
            CloseTip();
        }
        else
        {
            OpenTip();
        }
    }

    private void OpenTip()
    {
        m_TipAnimator?.CleanUp();
        m_MaxTip.ActiveSelf = true;
        m_TipAnimator = OpenAniPanel(
            new UIAnimator(m_MaxTip)
            {
                Type = UIAnimator.AnimationType.Diagonal,
                DiagonalType = UIAnimator.DiagonalDirection.TopLeftToBottomRight,
                Duration = 0.1f,
                EaseType = Eases.OutQuart,
            }
        );
    }

    private void CloseTip() => CloseAniPanel(m_TipAnimator, () => m_MaxTip.ActiveSelf = false);

    private void OnJumpCurrencyMax()
    {
        int store = GameResourceMgr.GetConfigIDByCategories(
            m_ConfigId == (int)CurrencyType.Wood ? Categories.SongMuHouse : Categories.ZhenZhuHouse
        )[0];
        if (FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.ItemShop))
        {
            ChannelListManager.Instance.JumpUIForm(Way.Shop, store, 0);
        }
        else
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.ShopClosed);
            // There are other ways to get the building that raises the limit, so the form shows that building.
            ShowInstead(store);
        }
    }

    // If the guide about a full purse has led here, it continues with the button that raises the limit.
    private void CheckGuide()
    {
        var guides = GuideManager.Instance;
        if (guides is { IsGuideRunning: true, currentGuideId: GuideID.Trigger_GoldOverflow or GuideID.Trigger_WoodOverflow })
        {
            OpenTip();
            guides.CheckGuide(
                guides.currentGuideId == GuideID.Trigger_GoldOverflow ? GuideID.Trigger_GoldOverflow_1 : GuideID.Trigger_WoodOverflow_1,
                guides.currentGuideId
            );
        }
    }
}
