namespace Vantry.Game;

/// <summary>The raft with the merchant, for the forms of the market.</summary>
internal static class Raft
{
    /// <param name="zoom">The scale of the raft. The merchant has the same.</param>
    public static UINode Create(float zoom, bool isAsleep = false)
    {
        var merchant = MerchantBody.Create();
        if (isAsleep)
        {
            merchant.SetAnimation(MerchantBody.Empty, loops: true);
        }

        float height = zoom * 107;
        return Ui.Box(750, 600, new Standee(Sprites.Get("Entrance/TradeRaft/base"), zoom).Put(375, 470), new FigureView(merchant, height, height).Stand(375, 506)).Afloat(4, 2.6f);
    }
}
