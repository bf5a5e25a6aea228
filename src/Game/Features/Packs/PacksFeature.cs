namespace Vantry.Game;

internal sealed class PacksFeature : Feature
{
    public PacksFeature()
    {
        foreach (string effect in PackFigures.All)
        {
            Plays(effect, static effect => PackFigures.Create(effect));
        }
    }
}
