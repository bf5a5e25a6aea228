using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.WeatherSummonForm)]
    private static object Whistles()
    {
        UserDataManager.Instance.SetCurrencyOrProps(201, 3);
        UserDataManager.Instance.SetCurrencyOrProps(203, 1);
        return new WeatherSummonCtrl(new ItemInfo("", GameEntry.ConfigTable.Tables.DTItemDef[222003]));
    }

    [Sample(UIFormId.WeatherSummonAnimForm)]
    private static object Called() => 5;
}
