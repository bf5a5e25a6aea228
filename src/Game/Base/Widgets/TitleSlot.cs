namespace Vantry.Game;

/// <summary>A place for a player's title in a row. It takes no room if the player has none.</summary>
public sealed class TitleSlot : UINode
{
    private const float c_AspectRatio = 5;

    public TitleSlot(float height = 32)
        : base(nameof(TitleSlot), height * c_AspectRatio, height) => Preferred = SizeDelta;

    public TitleSlot Show(int epithetId)
    {
        DestroyChildren();
        var row = GameEntry.ConfigTable.Tables.DTUserPersonality.GetOrDefault(epithetId);
        ActiveSelf = row != null;
        if (row != null)
        {
            Add(new TitlePlate(row).Stretched());
        }

        return this;
    }
}
