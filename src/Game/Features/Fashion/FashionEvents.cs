/*
 * Declares the messages that the wardrobe's pages and managers exchange through the event system.
 * Most wrap one number under a clearer name; the selection event carries three values, so its
 * Create fills an acquired instance before the caller fires it.
 */
namespace Vantry.Game;

public sealed class DressSelecElftEventArgs : ValueEvent<DressSelecElftEventArgs, int>
{
    public int ElfId => Value;
}

public sealed class DressSkinSelecElftEventArgs : ValueEvent<DressSkinSelecElftEventArgs, int>
{
    public int ElfClothId => Value;
}

public sealed class HandDressUnLockRewardEventArgs : PlainEvent<HandDressUnLockRewardEventArgs>;

public sealed class FashionSelelctedElfRedTipEventArgs : GameEvent<FashionSelelctedElfRedTipEventArgs>
{
    public int ConfigId { get; private set; }
    public string ClothName { get; private set; } = "";
    public Quality Quality { get; private set; }

    public static FashionSelelctedElfRedTipEventArgs Create(int configId, string clothName, Quality quality)
    {
        var e = Acquire();
        e.ConfigId = configId;
        e.ClothName = clothName;
        e.Quality = quality;
        return e;
    }

    /// <summary>
    /// Create assigns all three properties, so resetting the number alone is enough before the next
    /// use.
    /// </summary>
    public override void Clear() => ConfigId = 0;
}

public sealed class FashionStoryEventArgs : ValueEvent<FashionStoryEventArgs, int>
{
    public int ConfigId => Value;
}
