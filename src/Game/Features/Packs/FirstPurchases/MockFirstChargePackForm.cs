using Pack;

namespace Vantry.Game;

/// <summary>The first purchase of Cloudrow.</summary>
public sealed class MockFirstChargePackForm : FirstPurchaseForm
{
    protected override SIGN_PACK? Pack => FirstTimeTopUpMgr.Instance.MockPack;

    protected override UINode Build()
    {
        base.Build();
        Place.Stage.Add(Ui.Picture("Banner/Street", 170).Mid(104, 566).Afloat(7, 2.2f));
        return Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Refresh();
    }
}
