namespace Vantry.Game;

internal sealed class TravelFeature : Feature
{
    public TravelFeature() =>
        Measures(static () => new TravelConditionItem(), static () => new TravelLevelConditionItem(), static () => new PostCardConditionItem());
}
