using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

internal sealed class CloudrowPromises : Promises
{
    private const int c_Halt = 600002, c_Restaurant = 600003, c_Kitchen = 600004, c_Cupboard = 600006, c_Bakery = 600012, c_Tree = 600011, c_Soup = 721001;

    public CloudrowPromises()
    {
        Shows(UIFormId.WarehouseForm, c_Cupboard);
        Shows(UIFormId.KitchenForm, c_Kitchen);
        Shows(UIFormId.ProductForm, c_Bakery);
        Shows(UIFormId.TrainForm, c_Halt);
        Shows(UIFormId.FeastForm, c_Restaurant);
        Shows(UIFormId.BuildLevelUpForm, c_Bakery);
        Retries(UIFormId.BuildLevelUpForm, "BtnLevelUp", static () => BuildingMgr.Instance.GetBuild(c_Bakery)!.BuildInfo.Level,
            static () => BuildingMgr.Instance.GetBuild(c_Bakery), isOnCloudrow: true);
        Retries(UIFormId.ProductForm, "BtnProduction", static () => BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(c_Bakery)!.ProductInfo.ProductQueue.Count,
            static () => BuildingMgr.Instance.GetBuild(c_Bakery), isOnCloudrow: true);
        Retries(UIFormId.YaoQianShuForm, "m_BtnYaoQian", static () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.CopperCoin),
            static () => BuildingMgr.Instance.GetBuild(c_Tree), isOnCloudrow: true);
        Retries(UIFormId.CookbookStarUpForm, "BtnStarUp", static () => CookingMgr.Instance.GetCookbook(c_Soup)!.Star, static () => CookingMgr.Instance.GetCookbook(c_Soup), isOnCloudrow: true);
        Keeps("the cupboard", static () => GameEntry.ConfigTable.Tables.DTHomeItemDef.DataList.Select(static row => (row.ID, GameResourceMgr.GetResourceNum(row.ID))));
        Keeps("the houses", static () => BuildingMgr.Instance.BuildInfos.Values.Select(static house => (house.BuildDef.BuildID, house.Level, house.WorkInBuildElfId)));
        Keeps("the recipes", static () => CookingMgr.Instance.Cookbooks.Select(static book => (book.Key, book.Value.Star, book.Value.Exp)));
    }

    // Goods arrive while somebody looks.
    private void Shows(UIFormId form, int house) => Follows(form, static (player, gains) =>
    {
        foreach (int good in player.Of<HomeData>().Goods.Keys.ToArray())
        {
            player.Give(good, 1, gains);
        }
    }, () => BuildingMgr.Instance.GetBuild(house), isOnCloudrow: true);
}
