namespace Vantry.Game;

public static class Needs
{
    /// <summary>Shows how many items of a kind are needed, and how many the player has.</summary>
    /// <param name="clicked">Called for a tap; null to say where to get more.</param>
    public static RequiredItem Create(int configId, int have, int needed, float size = 104, Action? clicked = null)
    {
        var need = new RequiredItem(UIExtension.GetUIEntityAssetName(configId), have, needed, size);
        need.Clicked += clicked ?? (() => GameEntry.UI.OpenItemAccessForm(configId));
        need.Show(have, needed);
        return need;
    }

    /// <summary>Long numbers are shortened.</summary>
    public static void Show(this RequiredItem need, int have, int needed) =>
        need.SetCount(GameUtility.ConversionUnitOfQuantity(have, 4), GameUtility.ConversionUnitOfQuantity(needed, 4), have >= needed);
}
