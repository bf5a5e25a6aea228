namespace Vantry.Game;

// The list of recipes, and the selected one.
public sealed partial class KitchenForm
{
    private readonly Dictionary<CookbookType, List<KitchenFormCategoryModel>> m_Models = [];

    private List<KitchenFormCategoryModel> m_CurrModels => m_Models.GetValueOrDefault(m_CurrCookbookType, []);

    private void BuildModels()
    {
        var kitchen = m_KitchenBuildCtrl.KitchenInfo;
        foreach (var type in Enum.GetValues<CookbookType>())
        {
            m_Models[type] =
            [
                .. GameEntry
                    .ConfigTable.Tables.DTCookbook.DataList.Where(row =>
                        row.CookbookType == type && kitchen.FoodTypes.Contains(row.FoodType)
                    )
                    .GroupBy(KeyOf)
                    .OrderBy(static group => group.Key)
                    .Select(group => new KitchenFormCategoryModel(
                        group.Key,
                        [.. group.OrderBy(static row => row.SortOrder).Select(static row => new KitchenFormCellModel(row))]
                    )),
            ];
            m_Models[type].ForEach(Refresh);
            var cells = m_Models[type].SelectMany(static category => category.items).ToArray();
            var selected =
                cells.FirstOrDefault(cell => cell.CookbookDef.CookbookID == m_KitchenBuildCtrl.LastSelectedCookbookId)
                ?? cells.FirstOrDefault();
            m_SelectedCookBooks[type] = selected;
            if (selected != null)
            {
                selected.IsSelected = true;
            }
        }
    }

    private static int KeyOf(DRCookbook row) => row.CookbookType == CookbookType.Travel ? row.BookBelongsTo : row.Level;

    // Updates the status of each recipe, and the number of known ones.
    private void Refresh(KitchenFormCategoryModel category)
    {
        foreach (var cell in category.items)
        {
            cell.CookbookCtrl = CookingMgr.Instance.GetCookbook(cell.CookbookDef.CookbookID);
            cell.Status = StatusOf(cell);
        }

        int known = category.items.Count(static cell => cell.Status == KitchenFormCellModel.Known);
        category.Name = category.items[0].CookbookDef.BookBelongsTo_Ref is { } area
            ? Texts.Get("UI/Kitchen/CookbookArea", area.Name, known, category.items.Count)
            : Texts.Get("UI/Kitchen/CookbookLevel", category.Key, known, category.items.Count);
    }

    private int StatusOf(KitchenFormCellModel cell)
    {
        if (cell.CookbookCtrl == null || m_KitchenBuildCtrl.KitchenInfo.CookingSkillLevel < cell.CookbookDef.Level)
        {
            return KitchenFormCellModel.Locked;
        }

        return cell.CookbookCtrl.IsDevelopment ? KitchenFormCellModel.Known : KitchenFormCellModel.Undeveloped;
    }

    private void OnBtnSwitchCookbookType(CookbookType type)
    {
        m_CurrCookbookType = type;
        m_Adapter.ResetData(m_CurrModels);
        Select(Selected);
    }

    private void OnCookBookClick(KitchenFormCellModel cell)
    {
        if (Selected is { } last)
        {
            last.IsSelected = false;
        }

        cell.IsSelected = true;
        Select(cell);
        m_Adapter.Refresh();
    }

    private void Select(KitchenFormCellModel? cell)
    {
        m_SelectedCookBooks[m_CurrCookbookType] = cell;
        if (cell != null)
        {
            m_KitchenBuildCtrl.LastSelectedCookbookId = cell.CookbookDef.CookbookID;
        }

        m_SelectNum = 1;
        RefreshDetails();
        RefreshMaterial();
        m_SliderSelectNum.SetSilently(0);
        OnSliderValueChanged();
    }

    private void RefreshModels()
    {
        foreach (var category in m_Models.Values.SelectMany(static all => all))
        {
            Refresh(category);
        }

        m_Adapter.ResetData(m_CurrModels);
        // The selected recipe may have been unlocked.
        Select(Selected);
    }
}
