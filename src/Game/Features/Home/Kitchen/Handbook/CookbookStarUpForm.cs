namespace Vantry.Game;

/// <summary>Shows the value of a known recipe, and raises its stars with copies of it.</summary>
public sealed class CookbookStarUpForm : UGuiForm
{
    private ScenePage m_Page = null!;
    private DishShow m_Dish = null!;
    private UINode m_Stars = null!;
    private UINode m_Price = null!;
    private UINode m_Percent = null!;
    private LinearBox m_Materials = null!;
    private Text m_TxtDesc = null!;
    private Text m_TxtIllustratedPoint = null!;
    private Text m_StarMaxStatus = null!;
    private Bar m_CookbookProgress = null!;
    private UINode m_Copies = null!;
    private TextButton m_BtnStarUp = null!;
    private CookbookCtrl m_CookbookCtrl = null!;

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", Scenery.Study, 620)
        {
            MinHeight = 300,
            MaxZoom = 1,
            Close = Close,
        };
        m_Dish = m_Page.Scene.Add(new DishShow(false)).FromTopLeft(0, 10, 750, 700);
        m_Page.Scene.Add(Ui.Box(400, 60).As(out m_Stars).CenteredAt(375, 655));
        m_Page.Scene.Add(Ui.Column().As(out m_Materials).FromTopLeft(20, 190, 120, 480));
        m_Page.SetContent(
            Ui.Column(
                Ui.Paragraph("", Role.Soft, 0.5f).As(out m_TxtDesc),
                Line(UIExtension.GetUIEntityAssetName((int)CurrencyType.CopperCoin), "UI/Kitchen/Price", out m_Price),
                Line("Common/jy_cp_wmgl_icon", "UI/Kitchen/Chance", out m_Percent),
                Ui.CardRow(
                        92,
                        Ui.Picture("MainUI/Function/CookBook", 70),
                        Ui.Text(Texts.Get("UI/Kitchen/Copies")).Sized(150, 40),
                        new Bar(Theme.Buy).As(out m_CookbookProgress).Sized(0, 34).Flexible(),
                        Ui.Text("", Role.Soft, 1).As(out m_TxtIllustratedPoint).Sized(150, 40)
                    )
                    .As(out m_Copies)
            )
        );
        m_BtnStarUp = m_Page.SetButtons(Ui.Button("", Theme.Buy, OnBtnStarUp).Named("BtnStarUp"));
        m_StarMaxStatus = m_Page.Sheet.Add(
            Ui.Text(Texts.Get("UI/Kitchen/MaxStar"), Role.Heading, 0.5f).Sized(600, 60).AtAnchor(0.5f, 0, 0, 44)
        );
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_CookbookCtrl = (CookbookCtrl)userData!;
        var row = m_CookbookCtrl.CookbookDef;
        m_Page.Sign.SetTitle(row.FoodID_Ref!.Name);
        m_TxtDesc.Value = row.FoodID_Ref.Desc;
        m_Dish.Show(row);
        m_Materials.DestroyChildren();
        foreach (var need in m_CookbookCtrl.HomeItemDef.ProductNeeded)
        {
            m_Materials.Add(CookbookDevelopmentSuccessForm.Ingredient(need));
        }

        m_CookbookCtrl.HideNewUnlockRedDot();
        Refresh();
        WhileOpen.Subscribe<GameResourceUpdateEventArgs>(_ => Refresh());
        WhileOpen.Subscribe<CookbookStarUpEventArgs>(e =>
        {
            if (e.CookbookCtrl == m_CookbookCtrl)
            {
                Refresh();
            }
        });
    }

    /// <summary>The chance that a dish is perfect, as text.</summary>
    internal static string PercentOf(DRCookbookStarUp? row) =>
        $"{MathF.Round(100 * (row?.PerfectPercent ?? 0), 2).ToString(CultureInfo.InvariantCulture)}%";

    private static UINode Line(string picture, string name, out UINode value) =>
        Ui.CardRow(64, Ui.Picture(picture, 44), Ui.Text(Texts.Get(name)).Flexible(), value = Ui.Box(300, 44));

    private static void Show(UINode line, string now, string? next)
    {
        line.DestroyChildren();
        line.Add<UINode>(next == null ? Ui.Text(now, Role.Heading, 1).Stretched() : Ui.ValueChange(now, next).AtAnchor(1, 0.5f));
    }

    private void Refresh()
    {
        int star = m_CookbookCtrl.Star;
        var row = m_CookbookCtrl.StarDef;
        var next = GameEntry.ConfigTable.Tables.DTCookbookStarUp.Get(m_CookbookCtrl.CookbookDef.CookbookID, star + 1);
        m_Stars.DestroyChildren();
        m_Stars.Add(CookbookStars.Create(star, 54).AtAnchor(0.5f, 0.5f));
        Show(m_Price, $"{row?.SellValue}", next == null ? null : $"{next.SellValue}");
        Show(m_Percent, PercentOf(row), next == null ? null : PercentOf(next));
        m_Copies.ActiveSelf = next != null;
        m_BtnStarUp.ActiveSelf = next != null;
        m_StarMaxStatus.ActiveSelf = next == null;
        if (next == null || row == null)
        {
            return;
        }

        int have = GameResourceMgr.GetResourceNum(m_CookbookCtrl.HomeItemDef.ID);
        m_CookbookProgress.FillAmount = (float)have / row.ConsumedBook;
        m_CookbookProgress.Caption = $"{have}/{row.ConsumedBook}";
        m_TxtIllustratedPoint.Value = Texts.Get("UI/Kitchen/Points", next.BookPoint);
        m_BtnStarUp.Color = m_CookbookCtrl.CanStarUp ? Theme.Buy : Theme.Off;
        m_BtnStarUp.ShowPrice(Texts.Get("UI/Kitchen/StarUp"), row.ConsumedCurrency);
    }

    // If copies are missing, the form tells where to get them.
    private void OnBtnStarUp()
    {
        if (
            m_CookbookCtrl.StarDef is { } row
            && GameResourceMgr.SatisfyResourceNum(m_CookbookCtrl.HomeItemDef.ID, row.ConsumedBook, isShowTip: true, isShowItemAccess: true)
            && (
                row.ConsumedCurrency is not { } price
                || GameResourceMgr.SatisfyResourceNum(price.ID, price.Num, isShowTip: true, isShowItemAccess: true)
            )
        )
        {
            m_CookbookCtrl.StarUp();
        }
    }
}
