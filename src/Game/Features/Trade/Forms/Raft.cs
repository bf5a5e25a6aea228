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
        return Ui.Box(
                750,
                600,
                new SpriteView(Sprites.Get("Entrance/TradeRaft/base"), zoom).FromTopLeft(375, 470),
                new FigureView(merchant, height, height).StandingAt(375, 506)
            )
            .Bobbing(4, 2.6f);
    }
}
