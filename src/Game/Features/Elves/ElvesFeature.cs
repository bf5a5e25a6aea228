/*
 * Initializes the elf list at login and gives tasks two measures of friendship: how many species
 * have reached a level, and the level of one species.
 */
namespace Vantry.Game;

internal sealed class ElvesFeature : Feature
{
    public ElvesFeature()
    {
        OnLogin(nameof(ElfListManager), static done => ElfListManager.Instance.Initialization(done));
        GameTaskMgr.AddMeasure(
            Condition.ElfFavor,
            static asked =>
                ElfListManager.Instance.ChainElfFavorServerData.Values.Count(species => asked.A is { } level && species.FavorLevel >= level)
        );
        // A species without an entry counts as level 0.
        GameTaskMgr.AddMeasure(
            Condition.CategoryElfFavor,
            static asked => ElfListManager.Instance.ChainElfFavorServerData.GetValueOrDefault(asked.GetConditionParamA)?.FavorLevel ?? 0
        );
    }
}
