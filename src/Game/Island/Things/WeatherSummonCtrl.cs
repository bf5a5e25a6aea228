namespace Vantry.Game;

/// <summary>It calls the weather.</summary>
public sealed class WeatherSummonCtrl(ItemInfo info) : MergeItemCtrl(info)
{
    public new WeatherSummonEntity? Entity => base.Entity as WeatherSummonEntity;
}
