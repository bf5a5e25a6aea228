using HomeBuild;

namespace Vantry.Game;

/// <summary>Chooses the dishes for a feast, plain or perfect ones. Perfect dishes bring an additional reward.</summary>
public sealed class FeastDetailsForm : UGuiForm
{
    private const float c_Cell = 116;
    private const float c_RewardsWidth = 630;
    private const float c_MaxRewardSize = 88;

    private readonly List<Plate> m_Plates = [];
    private RestaurantBuildItemCtrl? m_RestaurantBuild;
    private FeastOrder m_FeastOrder = null!;
    private UINode m_UIEntityAnchoring = null!;
    private Text m_TxtTitle = null!;
    private Text m_TxtTip = null!;
    private Text m_TxtTip2 = null!;
    private LinearBox m_NeedItemContainer = null!;
    private LinearBox m_BasicReward = null!;
    private LinearBox m_PerfectReward = null!;
    private GridBox m_SelectItemContainer = null!;
    private TextButton m_BtnSubmit = null!;
    private TextButton m_BtnAutoSelect = null!;
    private decimal m_CopperCoinAttrBonus;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/Feast"), Backdrops.Country("house", 1.38f), 850, SheetStyle.Wood)
        {
            MinHeight = 480,
            Close = Close,
        };
        m_UIEntityAnchoring = page.Scene.Add(new UINode("Guest").Stretched());
        m_SelectItemContainer = Ui.Grid(c_Cell, c_Cell);
        m_SelectItemContainer.MainAlign = Align.Center;
        page.SetContent(
            Ui.Column(
                Ui.Text("", Role.Heading, 0.5f).As(out m_TxtTitle),
                Ui.Row().As(out m_NeedItemContainer).Sized(0, 126),
                m_SelectItemContainer,
                Ui.BalancedText(Texts.Get("UI/FeastDetails/AutoSelectTip"), 600, Role.Soft).As(out m_TxtTip2),
                Ui.Box(
                    0,
                    116,
                    Ui.Card(true).Stretched(),
                    Ui.Row(
                            Ui.Row().As(out m_BasicReward),
                            Ui.Paragraph(Texts.Get("UI/FeastDetails/PerfectTip"), Role.Soft, 1).As(out m_TxtTip).Flexible(),
                            Ui.Row().As(out m_PerfectReward)
                        )
                        .Stretched(16, 8, 16, 8)
                )
            )
        );
        m_NeedItemContainer.MainAlign = Align.Center;
        m_BtnSubmit = Ui.Button(Texts.Get("UI/Restaurant/Serve"), Theme.Go, OnBtnSubmit);
        m_BtnAutoSelect = Ui.Button(Texts.Get("UI/FeastDetails/ChooseForMe"), Theme.Buy, OnBtnAutoSelect);
        page.SetButtons(
            Ui.Stack(m_BtnSubmit.Named("BtnSubmit").Stretched(), m_BtnAutoSelect.Named("BtnAutoSelect").Stretched()),
            Ui.Button(Texts.Get("UI/Restaurant/SendAway"), Theme.Calm, OnBtnRefreshOrder).Named("BtnRefreshOrder").Sized(270, 90)
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_RestaurantBuild = BuildingMgr.Instance.GetBuild<RestaurantBuildItemCtrl>(BuildType.Restaurant);
        m_FeastOrder = (FeastOrder)userData!;
        var tables = GameEntry.ConfigTable.Tables;
        m_CopperCoinAttrBonus = (m_RestaurantBuild?.BuildInfo.Bonuses ?? UserDataManager.Instance.Bonuses)
            .Of(AttrType.FeastCopperCoin)
            .ExactShare;
        m_TxtTitle.Value = m_FeastOrder.OrderName;
        m_UIEntityAnchoring.Add(
            new ElfView(
                tables.DTElfConfig[m_FeastOrder.ElfConfigId].KeyChain.ToString(CultureInfo.InvariantCulture),
                ElfBody.Cute,
                360
            ).StandingAt(375, 520)
        );
        foreach (var dish in m_FeastOrder.OrderItemInfos)
        {
            m_Plates.Add(new Plate(dish, CookingMgr.Instance.GetCookbook(dish.DRCookbook.CookbookID)?.StarDef));
        }

        Refresh();
        WhileOpen.Subscribe<HomePropUpdateEventArgs>(_ => Refresh());
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Plates.Clear();
        m_UIEntityAnchoring.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    // There are so few dishes that all are built again after each tap.
    private void Refresh()
    {
        m_NeedItemContainer.DestroyChildren();
        m_SelectItemContainer.DestroyChildren();
        foreach (var plate in m_Plates)
        {
            m_NeedItemContainer.Add(Needs.Create(plate.Recipe.FoodID, plate.SelectedNum, plate.TargetNum, 108));
            AddChoice(plate, isPerfect: false);
            AddChoice(plate, isPerfect: true);
        }

        m_TxtTip2.ActiveSelf = m_SelectItemContainer.ChildCount == 0;
        m_SelectItemContainer.ActiveSelf = m_SelectItemContainer.ChildCount > 0;
        bool isFull = m_Plates.TrueForAll(static plate => plate.SelectedNum == plate.TargetNum);
        m_BtnSubmit.ActiveSelf = isFull;
        m_BtnAutoSelect.ActiveSelf = !isFull;
        var basic = WithoutEmpty([
            .. m_FeastOrder.RewardInfos,
            new CommonRewardInfo(
                (int)CurrencyType.CopperCoin,
                HomeRules.FeastCopper(m_Plates.Sum(static plate => (plate.Star?.SellValue ?? 0) * plate.TargetNum), m_CopperCoinAttrBonus)
            ),
        ]);
        var perfect = WithoutEmpty(
            RewardInfoManager
                .Merge(m_Plates.SelectMany(static plate => plate.PerfectRewardInfos))
                .Select(reward =>
                    reward.configId == (int)CurrencyType.CopperCoin
                        ? new CommonRewardInfo(reward.configId, HomeRules.FeastCopper(reward.Count, m_CopperCoinAttrBonus))
                        : reward
                )
        );
        // The rewards shrink until all of them fit side by side.
        float size = MathF.Min(c_MaxRewardSize, c_RewardsWidth / (basic.Length + perfect.Length) - m_BasicReward.Gap);
        ShowRewards(m_BasicReward, basic, size);
        ShowRewards(m_PerfectReward, perfect, size);
        m_TxtTip.ActiveSelf = m_PerfectReward.ChildCount == 0;
    }

    private void AddChoice(Plate plate, bool isPerfect)
    {
        int food = isPerfect ? plate.Recipe.PerfectFoodID : plate.Recipe.FoodID;
        int held = GameResourceMgr.GetResourceNum(food);
        int chosen = plate[isPerfect];
        if (held <= 0)
        {
            return;
        }

        var slot = new Slot(
            Sprites.Get(UIExtension.GetUIEntityAssetName(food)),
            (int)GameEntry.ConfigTable.Tables.DTHomeItemDef[food].Quality,
            $"{held}"
        );
        m_SelectItemContainer
            .Add(new UINode($"Dish{food}", c_Cell, c_Cell))
            .With(
                slot.OnClicked(() =>
                    {
                        if (plate[isPerfect] < held && plate.SelectedNum < plate.TargetNum)
                        {
                            plate[isPerfect]++;
                            Refresh();
                        }
                    })
                    .Stretched()
            );
        if (isPerfect)
        {
            slot.Add(Ui.Picture("Common/jy_cp_wmgl_icon", 40).AtAnchor(0, 0, 2, 4));
        }

        if (chosen > 0)
        {
            slot.Add(new Badge($"{chosen}", Theme.Go).Sized(48, 34).AtAnchor(0, 1, -2, 4));
            slot.Add(
                Ui.Button(
                        "−",
                        Theme.Stop,
                        () =>
                        {
                            plate[isPerfect]--;
                            Refresh();
                        }
                    )
                    .Named("BtnSubtract")
                    .Sized(48, 48)
                    .AtAnchor(1, 1, 6, 6)
            );
        }
    }

    private static CommonRewardInfo[] WithoutEmpty(IEnumerable<CommonRewardInfo> rewards) =>
        [.. rewards.Where(static reward => reward.Count > 0)];

    private static void ShowRewards(LinearBox row, CommonRewardInfo[] rewards, float size)
    {
        row.DestroyChildren();
        foreach (var reward in rewards)
        {
            row.Add(UIExtension.Gift(reward, size));
        }
    }

    // Perfect dishes are chosen first, since they bring more.
    private void OnBtnAutoSelect()
    {
        foreach (var plate in m_Plates)
        {
            plate[true] = Math.Min(GameResourceMgr.GetResourceNum(plate.Recipe.PerfectFoodID), plate.TargetNum);
            plate[false] = Math.Min(GameResourceMgr.GetResourceNum(plate.Recipe.FoodID), plate.TargetNum - plate[true]);
        }

        Refresh();
        if (m_BtnAutoSelect.ActiveSelf)
        {
            TipsForm.ShowMessage(Texts.Get("UI/FeastDetails/AutoSelectTip"));
        }
    }

    private void OnBtnSubmit()
    {
        if (m_Plates.Exists(static plate => plate.SelectedNum < plate.TargetNum))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/EmptyPlates"));
            return;
        }

        if (m_RestaurantBuild?.RestaurantInfo.RemainingFeastNum < 1)
        {
            TipsForm.ShowMessage(Texts.Get("UI/Feast/NoneLeft"));
            return;
        }

        m_RestaurantBuild?.SubmitFeastOrder(
            m_FeastOrder.OrderId,
            [
                .. m_Plates.Select(static plate => new FETE_RECEPTION_ITEM
                {
                    ProdId = plate.Recipe.CookbookID,
                    OrdinaryQuantity = plate[false],
                    PerfectQuantity = plate[true],
                }),
            ]
        );
        Close();
    }

    private void OnBtnRefreshOrder()
    {
        var restaurant = m_RestaurantBuild;
        int order = m_FeastOrder.OrderId;
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get(
                    "UI/FeastDetails/RefreshTips",
                    GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.FeasterOrderRefreshTime / 60
                ),
                OnClickConfirm = _ =>
                {
                    restaurant?.RefreshFeastOrder(order);
                    Close();
                },
            }
        );
    }

    /// <summary>One dish of the order, and the portions chosen for it.</summary>
    private sealed class Plate(FeastOrderItemInfo dish, DRCookbookStarUp? star)
    {
        private int m_Plain;
        private int m_Perfect;

        public DRCookbook Recipe => dish.DRCookbook;
        public DRCookbookStarUp? Star => star;
        public int TargetNum => dish.NeedNum;
        public int SelectedNum => m_Plain + m_Perfect;

        public IEnumerable<CommonRewardInfo> PerfectRewardInfos =>
            m_Perfect == 0
                ? []
                : Recipe
                    .FeastPerfectReward.Select(extra => new CommonRewardInfo(extra.ID, extra.Num * m_Perfect))
                    .Append(
                        new CommonRewardInfo(
                            (int)CurrencyType.CopperCoin,
                            m_Perfect * ((star?.PerfectSellValue ?? 0) - (star?.SellValue ?? 0))
                        )
                    );

        public int this[bool isPerfect]
        {
            get => isPerfect ? m_Perfect : m_Plain;
            set
            {
                if (isPerfect)
                {
                    m_Perfect = value;
                }
                else
                {
                    m_Plain = value;
                }
            }
        }
    }
}
