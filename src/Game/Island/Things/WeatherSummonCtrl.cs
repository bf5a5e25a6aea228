namespace Vantry.Game;

/// <summary>An item with which the player calls a weather.</summary>
public sealed class WeatherSummonCtrl(ItemInfo info) : MergeItemCtrl(info)
{
    public new WeatherSummonEntity? Entity => base.Entity as WeatherSummonEntity;
}
