namespace Vantry.Game;

/// <summary>The recipes of one level, or of one country.</summary>
public sealed class KitchenFormCategoryModel(int key, List<KitchenFormCellModel> cells)
{
    public int Key => key;
    public List<KitchenFormCellModel> items { get; } = cells;
    public string Name { get; set; } = "";
    public bool IsExpand { get; set; } = true;
}

public sealed class KitchenFormCellModel(DRCookbook cookbookDef)
{
    public const int Locked = 0;
    public const int Undeveloped = 1;
    public const int Known = 2;

    public DRCookbook CookbookDef => cookbookDef;

    /// <summary>The recipe's state; null until the player has discovered it.</summary>
    public CookbookCtrl? CookbookCtrl { get; set; }

    /// <summary><see cref="Locked"/>, <see cref="Undeveloped"/> while its ingredients are unknown, or <see cref="Known"/>.</summary>
    public int Status { get; set; }
    public bool IsSelected { get; set; }
}

/// <summary>The list of recipes, below headings that fold them.</summary>
public sealed class KitchenFormAdapter : UINode
{
    private const int c_Columns = 6;
    private const float c_HeaderHeight = 40;
    private const float c_RowHeight = 98;

    private readonly Action<KitchenFormCellModel> m_OnClick;
    private readonly ListView m_List;

    // A row is a heading, or a line of recipes, given by the index of its first recipe.
    private readonly List<(KitchenFormCategoryModel Category, int First)> m_Rows = [];
    private List<KitchenFormCategoryModel> m_Categories = [];

    public KitchenFormAdapter(Action<KitchenFormCellModel> onClick)
        : base("Recipes")
    {
        m_OnClick = onClick;
        m_List = Add(
            new ListView(CreateRow, Bind)
            {
                Gap = 4,
                HeightOf = index => m_Rows[index].First < 0 ? c_HeaderHeight : c_RowHeight,
            }.Stretched()
        );
    }

    public void ResetData(List<KitchenFormCategoryModel> categories)
    {
        bool isSame = categories == m_Categories;
        m_Categories = categories;
        m_Rows.Clear();
        foreach (var category in categories)
        {
            m_Rows.Add((category, -1));
            for (int first = 0; first < category.items.Count && category.IsExpand; first += c_Columns)
            {
                m_Rows.Add((category, first));
            }
        }

        m_List.SetCount(m_Rows.Count, isSame);
    }

    /// <summary>Updates the visible recipes.</summary>
    public void Refresh() => m_List.Rebind();

    private static UINode CreateRow() => new("Row");

    private void Bind(UINode node, int index)
    {
        node.DestroyChildren();
        var (category, first) = m_Rows[index];
        if (first < 0)
        {
            node.Add(new Button("BtnPullDown").OnClicked(() => Fold(category)).Stretched())
                .With(Ui.Text(category.Name, Role.Note).Stretched(8, 0, 60), Ui.FoldArrow(category.IsExpand, 34).AtAnchor(1, 0.5f, -12));
            return;
        }

        for (int i = first; i < Math.Min(first + c_Columns, category.items.Count); i++)
        {
            node.Add(CreateCell(category.items[i]).AtAnchor(0, 0.5f, (i - first) * 108));
        }
    }

    private void Fold(KitchenFormCategoryModel category)
    {
        category.IsExpand = !category.IsExpand;
        ResetData(m_Categories);
        m_List.BringRowsIntoSight(m_Rows.FindIndex(row => row.Category == category), m_Rows.FindLastIndex(row => row.Category == category));
    }

    private Button CreateCell(KitchenFormCellModel cell)
    {
        var button = new Button($"{cell.CookbookDef.CookbookID}").Sized(104, 96);
        if (cell.IsSelected)
        {
            button.Add(Ui.Card(true).Stretched());
        }

        string dish = UIExtension.GetUIEntityAssetName(cell.CookbookDef.FoodID);
        button.Add(
            cell.Status == KitchenFormCellModel.Locked
                ? Ui.Locked(dish, 78).AtAnchor(0.5f, 0.5f)
                : Ui.Picture(dish, 78).AtAnchor(0.5f, 0.5f)
        );
        if (cell.Status == KitchenFormCellModel.Undeveloped)
        {
            button
                .Add(
                    new Surface("LevelStar", PageSurfaces.LevelStar, 12) { Color = Theme.Buy }
                        .Sized(36)
                        .AtAnchor(1, 1, -4, -2)
                )
                .Add(Ui.OutlinedText("?", 24, Theme.Buy.Darken(0.55f)).Stretched(0, 2));
        }

        button.Clicked += () =>
        {
            if (cell.Status == KitchenFormCellModel.Locked)
            {
                GameEntry.UI.OpenItemAccessForm(cell.CookbookDef.CookbookID);
                if (cell.CookbookCtrl != null)
                {
                    // The player has the recipe, but the cooking level is too low.
                    TipsForm.ShowMessage(Texts.Get("UI/Kitchen/SkillNeeded", cell.CookbookDef.Level));
                }
            }
            else if (!cell.IsSelected)
            {
                m_OnClick(cell);
            }
        };
        return button;
    }
}
