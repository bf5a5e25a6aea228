namespace Vantry.Game;

/// <summary>The market's raft with its merchant, afloat wherever a form shows it.</summary>
internal static class Raft
{
    /// <param name="zoom">Of the raft; the merchant fits.</param>
    public static UINode Create(float zoom, bool isAsleep = false)
    {
        var merchant = MerchantBody.Create();
        if (isAsleep)
        {
            merchant.SetAnimation(MerchantBody.Empty, true);
        }
        float height = zoom * 107;
        return Ui.Box(750, 600, new Standee(Sprites.Get("Entrance/TradeRaft/base"), zoom).Put(375, 470), new FigureView(merchant, height, height).Stand(375, 506)).Afloat(4, 2.6f);
    }
}
