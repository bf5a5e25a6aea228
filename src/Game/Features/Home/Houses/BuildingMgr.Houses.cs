using HomeBuild;

namespace Vantry.Game;

// Answers that concern every building: levels, repairs and working elves.
public sealed partial class BuildingMgr
{
    /// <summary>Called when the server has raised a building's level.</summary>
    public void OnBuildLevelUp(string itemId, int level)
    {
        if (GetBuildingInfo(itemId) is not { } info)
        {
            return;
        }

        info.Level = level;
        if (GetBuild(itemId) is { } build)
        {
            build.OnBuildLevelUp(level);
            GameEntry.Event.Fire(this, BuildLevelUpdateEventArgs.Create(build));
            GameEntry.UI.OpenUIForm(UIFormId.BuildCongratulationLevelUpForm, info.DRBuildLevel);
        }

        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.MockBuildLevel));
    }

    public void OnHOME_BUILD_UP_LEVEL(S_HOME_BUILD_UP_LEVEL reply) => OnBuildLevelUp(reply.ItemId, reply.Level);

    public void OnHOME_BUILD_MAKE(S_HOME_BUILD_MAKE reply)
    {
        GetBuildingInfo(reply.BuildItemId)?.IsBuildingToBeRepaired = false;
        // The controller may already know of the repair from the answer's gains.
        if (GetBuild(reply.BuildItemId) is { Info.IsBuildingToBeRepaired: true } build)
        {
            build.Info.SetRepaired();
            build.OnRestorationBuild();
        }

        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.UnlockMockBuild));
    }

    public void OnHOME_BUILD_SET_ELF(S_HOME_BUILD_SET_ELF reply)
    {
        GetBuildingInfo(reply.BuildItemId)?.WorkInBuildElfId = reply.ElfId;
        GetBuildingInfo<ProductBuildingInfo>(reply.BuildItemId)?.UpdateQueue(reply.ProductQueue);
        // The elf is removed from the place where it walked, since it appears at its new work.
        ElfMgr.Instance.SetElfEntityDelToChangeSkin(reply.ElfId);
        GetBuild(reply.BuildItemId)?.OnChangeWorkElf(reply);
    }
}
