namespace Vantry.Game;

public static class Needs
{
    /// <summary>A thing that is needed, and how many of it there are.</summary>
    /// <param name="clicked">Without it, a tap tells where to get more.</param>
    public static Need Of(int configId, int have, int needed, float size = 104, Action? clicked = null)
    {
        var need = new Need(UIExtension.GetUIEntityAssetName(configId), have, needed, size);
        need.Clicked += clicked ?? (() => GameEntry.UI.OpenItemAccessForm(configId));
        return need;
    }
}
