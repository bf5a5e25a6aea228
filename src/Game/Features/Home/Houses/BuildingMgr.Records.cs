using Home;

namespace Vantry.Game;

// The records of buildings: from the server, or with initial values if the server hasn't sent any.
public sealed partial class BuildingMgr
{
    /// <summary>Adds the records of all buildings of a street, the player's own or a friend's.</summary>
    public void AddBuildingInfo(BUILD_INFO? server)
    {
        if (server == null)
        {
            return;
        }

        Add(server.WarehouseInfo, static info => new WarehouseBuildingInfo(info));
        Add(server.HomeInfo, static info => new BuildingInfo(info.BuildItemId, info.ConfigId, info.Level, "", info.Location));
        Add(server.TrainInfo, static info => new TrainBuildingInfo(info));
        foreach (var info in server.ProductBuildInfo)
        {
            OnCreateBuildInfo(new ProductBuildingInfo(info));
        }

        Add(server.RestaurantInfo, static info => new RestaurantBuildingInfo(info));
        Add(server.TechTreeInfo, static info => new TechTreeBuildingInfo(info));
        foreach (var info in server.KitchenCookingData)
        {
            OnCreateBuildInfo(new KitchenBuildingInfo(info));
        }

        Add(server.MoneyTreeInfo, static info => new YaoQianShuBuildingInfo(info));

        void Add<T>(T? part, Func<T, BuildingInfo> make)
            where T : class
        {
            if (part != null)
            {
                OnCreateBuildInfo(make(part));
            }
        }
    }

    /// <summary>Adds the record of a building about which the server hasn't sent anything.</summary>
    public BuildingInfo AddBuildingInfo(ItemInfo item)
    {
        var info = BuildKind.Of(item).Record(item);
        OnCreateBuildInfo(info);
        return info;
    }

    // The server may send a building twice; the last record replaces the earlier one.
    private void OnCreateBuildInfo(BuildingInfo info)
    {
        if (MapMgr.Instance.isFriendMap)
        {
            info.IsFriendBuild = true;
            FriendBuildInfos[info.ItemId] = info;
            return;
        }

        if (BuildInfos.TryGetValue(info.ItemId, out var known))
        {
            BuildInfoTypeDic[known.BuildDef.BuildType].Remove(known);
        }

        BuildInfos[info.ItemId] = info;
        BuildInfoConfigIdDic[info.BuildDef.BuildID] = info;
        if (!BuildInfoTypeDic.TryGetValue(info.BuildDef.BuildType, out var infos))
        {
            infos = [];
            BuildInfoTypeDic.Add(info.BuildDef.BuildType, infos);
        }

        infos.Add(info);
        GetBuild(info.ItemId)?.SetBuildInfo(info);
    }
}
