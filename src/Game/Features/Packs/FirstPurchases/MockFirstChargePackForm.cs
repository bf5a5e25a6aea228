/*
 * Shows the pack that FirstTimeTopUpMgr holds as MockPack on the page the base form builds, adds
 * one bobbing picture, and refreshes the page at each opening.
 */
using Pack;

namespace Vantry.Game;

/// <summary>The first purchase of Cloudrow.</summary>
public sealed class MockFirstChargePackForm : FirstPurchaseForm
{
    protected override SIGN_PACK? Pack => FirstTimeTopUpMgr.Instance.MockPack;

    protected override UINode Build()
    {
        base.Build();
        Page.Scene.Add(Ui.Picture("Banner/Street", 170).CenteredAt(104, 566).Bobbing(7, 2.2f));
        return Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Refresh();
    }
}
