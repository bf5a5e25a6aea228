/*
 * Registers checks on the shop's diamonds, its VIP rewards and its stock, with 900 diamonds set
 * beforehand.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

internal sealed class ShopPromises : Promises
{
    private const int c_BagPatches = 20601;

    private static ShopManager Mall => ShopManager.Instance;

    public ShopPromises()
    {
        AddSetup(static player => player[CurrencyType.Diamond] = 900);
        ExpectFormUpdate(UIFormId.ShopForm, static (player, gains) => player.Give((int)CurrencyType.Diamond, 500, gains), tab: "Looks");
        ExpectRetryWorks(
            UIFormId.ShopForm,
            "BtnTake",
            static () => Mall.UserPrivilegeVipLevelReceivedList.Count,
            tab: "VIP",
            isNextShown: true
        );
        ExpectRetryWorks(UIFormId.ShopForm, "BtnDaily", static () => Mall.UserPrivilegeVipLevelDailyReceivedStatus, tab: "VIP");
        AddPlayerAction(static () => Mall.C_ACTIVITY_MALL_BUY_PRODUCT(c_BagPatches, 0, 1));
        // The closing ToArray runs the whole walk before the lambda returns, so no tab is switched
        // later while somebody reads the result.
        ExpectStateKept(
            "what the mall sells, and what was bought there",
            static () =>
                Mall
                    .Types.SelectMany(static type => Mall.LabelsOf(type.ID))
                    .SelectMany(static label =>
                    {
                        // GetTabData takes no label and goes by the selected tab, so the selection
                        // has to come first. The last label stays selected afterwards.
                        Mall.SelectTab(label.Mall, label.ID);
                        // The label's id leads its packs, so a label without packs still leaves an
                        // entry.
                        return Mall.GetTabData()
                            .Select(static pack => $"{pack.Product.ProductId}, {pack.Product.BuyCount}, {pack.IsUnLock}")
                            .Prepend($"{label.ID}");
                    })
                    .ToArray()
        );
    }
}
