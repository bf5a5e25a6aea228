namespace Vantry.Game;

/// <summary>Prices in the player's currencies.</summary>
public static class Prices
{
    /// <summary>Shows a price on a button, in dark red as long as the player can't pay it.</summary>
    public static TextButton ShowPrice(this TextButton button, int coin, float price) => button.ShowPrice($"{price}", coin, price);

    /// <summary>Shows what a button does and costs, in dark red as long as the player can't pay.</summary>
    /// <param name="label">A word, with the price or without.</param>
    public static TextButton ShowPrice(this TextButton button, string label, int coin, float price)
    {
        button.ShowWord(label, Sprites.Get(UIExtension.GetUIEntityAssetName(coin)));
        button.IsTooDear = () => GameResourceMgr.GetResourceNum(coin) < price;
        return button;
    }

    /// <summary>Shows what a button does and, behind the word, what it costs; null if it is free.</summary>
    public static TextButton ShowPrice(this TextButton button, string word, ItemNumGroup? price) =>
        price == null
            ? button.ShowWord(word)
            : button.ShowPrice($"{word}  {GameUtility.ConversionUnitOfQuantity(price.Num, 4)}", price.ID, price.Num);

    /// <summary>Shows a word in place of a price.</summary>
    public static TextButton ShowWord(this TextButton button, string word, Sprite? icon = null)
    {
        button.Label = word;
        button.Icon = icon;
        button.IsTooDear = null;
        return button;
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
