namespace Vantry.Game;

/// <summary>Prices in the player's currencies.</summary>
public static class Prices
{
    // A dark red that is readable on all buttons with prices.
    private static readonly SKColor s_UnaffordableColor = Theme.Alarm.Darken(0.6f);

    /// <summary>Shows a price on a button, in dark red if the player can't pay it.</summary>
    public static void ShowPrice(this TextButton button, int coin, float price)
    {
        button.Icon = Sprites.Get(UIExtension.GetUIEntityAssetName(coin));
        button.Label = $"{price}";
        button.Ink = GameResourceMgr.GetResourceNum(coin) < price ? s_UnaffordableColor : default;
    }

    /// <summary>Calls back when the player has paid with a coin since now, maybe for the very thing that still shows its old price.</summary>
    public static void OnPaid(this Scope scope, int coin, Action paid)
    {
        int before = GameResourceMgr.GetResourceNum(coin);
        scope.Subscribe<GameResourceUpdateEventArgs>(e =>
        {
            if (e.ConfigId == coin && GameResourceMgr.GetResourceNum(coin) < before)
            {
                paid();
            }
        });
    }

    /// <summary>Whether the player can pay. If not, a message says what is missing, and where to get it.</summary>
    public static bool EnsureCanPay(int coin, float price)
    {
        if (GameResourceMgr.GetResourceNum(coin) >= price)
        {
            return true;
        }

        GameEntry.UI.OpenItemAccessForm(coin);
        GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.TooFew, false, "", GameResourceMgr.GetResourceName(coin));
        return false;
    }
}
