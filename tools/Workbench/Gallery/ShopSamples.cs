using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.ShopForm)]
    private static object? Mall()
    {
        ShopManager.Instance.UnlockShop();
        return null;
    }

    [Sample(UIFormId.ShopPreviewForm)]
    private static object PackPreview() => new ShopPreviewParam(new SeverShopData(20015, 0) { Image = "Crate" }, null);

    [Sample(UIFormId.PackShopForm)]
    private static object PackShop() => new PackShopFormParam(Texts.Get("Function/Shop"), (int)TimeUtility.GetClientEpochTimestamp() + 90000,
        [.. new[] { 58001, 58002, 58003, 20001 }.Select(static (id, i) => new SeverShopData(id, i / 3) { Image = i > 1 ? "Parcel" : "" })], null, "", "", static (_, _) => { });

    [Sample(UIFormId.UserPrivilegeVipLevelUpgradeForm)]
    private static object GuestBook() => 2;
}
