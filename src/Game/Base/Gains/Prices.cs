namespace Vantry.Game;

/// <summary>What something costs in coins of the player.</summary>
public static class Prices
{
    private const int c_Short = 151003;

    // Dark on every colour that asks for money.
    private static readonly SKColor s_TooMuch = Theme.Alarm.Dark(0.6f);

    /// <summary>Writes a price on the button that asks for it; dark red is more than the player has.</summary>
    public static void ShowPrice(this FaceButton button, int coin, float price)
    {
        button.Icon = Sprites.Get(UIExtension.GetUIEntityAssetName(coin));
        button.Label = $"{price}";
        button.Ink = UserDataManager.Instance.GetCurrencyOrProps(coin) < price ? s_TooMuch : default;
    }

    /// <summary>Otherwise the player is told what is missing, and where to get it.</summary>
    public static bool CanPay(int coin, float price)
    {
        if (UserDataManager.Instance.GetCurrencyOrProps(coin) >= price)
        {
            return true;
        }
        GameEntry.UI.OpenItemAccessForm(coin);
        GameEntry.SystemPrompt.ShowSystemPrompt(c_Short, false, "", GameResourceMgr.GetResourceName(coin));
        return false;
    }
}
