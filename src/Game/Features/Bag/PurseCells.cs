namespace Vantry.Game;

/// <summary>Lists what needs no room in the bag: currencies, and some goods of Cloudrow.</summary>
public static class PurseCells
{
    /// <param name="map">The map to which the currencies belong.</param>
    /// <param name="goods">The goods in the warehouse, in the order in which they are shown.</param>
    public static IEnumerable<CommonEntityUIItemParams> Of(MapType map, IEnumerable<(int ConfigId, int Num)> goods) =>
        [
            .. GameEntry
                .ConfigTable.Tables.DTItemCurrencyDef.DataList.Where(row =>
                    !row.UnshowEnable && row.BelongsTo == (int)map && GameResourceMgr.GetResourceNum((int)row.CurrencyType) > 0
                )
                .Select(static row =>
                    Describe(
                        row.ID,
                        GameResourceMgr.GetResourceNum((int)row.CurrencyType),
                        row.Categories.Contains(Categories.OptionalChest2) || row.Categories.Contains(Categories.RandomChest),
                        canBeChest: true
                    )
                ),
            .. goods
                .Where(good => map == MapType.Mock && !GameEntry.ConfigTable.Tables.DTHomeItemDef[good.ConfigId].TakeUpSpace)
                .Select(static good => Describe(good.ConfigId, good.Num, isChest: false, canBeChest: false)),
        ];

    private static CommonEntityUIItemParams Describe(int configId, int count, bool isChest, bool canBeChest) =>
        new()
        {
            ConfigId = configId,
            EntityNum = count,
            EntityNumTextAnchor = new Vector2(0.5f, 0),
            TxtEntityNumFontSize = 22,
            IsShowQualityBg = true,
            IsClickable = true,
            isShowRedDot = isChest,
            OnClick = _ =>
                GameEntry.UI.OpenUIForm(
                    UIFormId.ItemAccessForm,
                    new ItemAccessFormParam(configId, ItemAccessManager.Instance.GetMode(configId, 0, canBeChest))
                ),
        };
}
