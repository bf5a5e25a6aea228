namespace Vantry.Game;

internal sealed class HomeFeature : Feature
{
    private const float c_CameraTime = 0.4f;

    public HomeFeature()
    {
        AddResourceCounter(ConfigIdType.HomeItemId, static id => BuildingMgr.Instance.WarehouseInfo?.GetPropCount(id) ?? 0);
        AddConditions(
            static () => new TechTreeConditionItem(),
            static () => new MockBuildLevelConditionItem(),
            static () => new UnlockMockBuildConditionItem(),
            static () => new OrderConditionItem(),
            static () => new TrainConditionItem(),
            static () => new FoodDevelopConditionItem(),
            static () => new KitchenLevelConditionItem(Condition.KitchenLevel, BuildType.Kitchen),
            static () => new KitchenLevelConditionItem(Condition.KitchenLevel1, BuildType.CookieKitchen),
            static () => new GetCopperCoinConditionItem()
        );
        AddItemFactory(
            MapType.Mock,
            static info => FurnishRules.IsBuilding(info.ItemDef) ? BuildItemCtrl.Create(info) : new DecorateItemCtrl(info)
        );
        OnMapLoading(MapType.Mock, StreetScene.Prepare);
        FogArea.UseSpeedUp = OperateMgr.UseSpeedUp_FogUnlock;
        GameEntityMoverManager.GetEditMode = static () => (OperateMgr.Instance.EnabledEditMode, OperateMgr.Instance.EnabledMultiSelect);
        MapMgr.SetHouses = static houses =>
        {
            if (houses == null)
            {
                BuildingMgr.Instance.RemoveAllBuild();
            }
            else
            {
                BuildingMgr.Instance.AddBuildingInfo(houses);
            }
        };
        CurrencyOrPropAcquisitionEffectForm.Warehouse = static () =>
            BuildingMgr.Instance.WarehouseInfo is { } house ? (house.CurrCapacity, house.MaxCapacity) : null;
        AddEntityTemplate("Item/BuildItem/", HouseBody.Create);
        EntityUITemplates.Add("UIMockItemEdit", UIMockItemEditEntity.Build);
        AddFormOpener(UIFormId.ProductForm, static (data, open) => OpenHouse(UIFormId.ProductForm, BuildType.ProductBuild, data, open));
        AddFormOpener(UIFormId.RestaurantForm, static (data, open) => OpenHouse(UIFormId.RestaurantForm, BuildType.Restaurant, data, open));
        AddFormOpener(UIFormId.TrainForm, static (data, open) => OpenHouse(UIFormId.TrainForm, BuildType.Train, data, open));
        AddFormOpener(UIFormId.FeastForm, static (data, open) => OpenHouse(UIFormId.FeastForm, BuildType.Restaurant, data, open));
        AddFormOpener(UIFormId.KitchenForm, static (data, open) => OpenHouse(UIFormId.KitchenForm, BuildType.Kitchen, data, open));
        AddFormOpener(UIFormId.WarehouseForm, static (data, open) => OpenHouse(UIFormId.WarehouseForm, BuildType.Warehouse, data, open));
        AddFormOpener(UIFormId.TechTreeForm, static (data, open) => OpenHouse(UIFormId.TechTreeForm, BuildType.TechTree, data, open));
        AddFormOpener(UIFormId.BuildLevelUpForm, static (data, open) => OpenHouse(UIFormId.BuildLevelUpForm, BuildType.Home, data, open));
        ElfMgr.PlayerHut = static () => BuildingMgr.Instance.PlayerHut;
        GameTaskMgr.AddOwner(
            TaskOwner.ProductionManual,
            static () =>
                ProductionManualMgr.Instance.Open.Select(static row => (row.TaskCondition, (BuildId: row.BuildID, SortId: row.SortID))),
            static sent => ManualRules.Split(sent.TaskId),
            static (task, count) => ProductionManualMgr.Instance.VerifyTaskByServer(task.BuildId, task.SortId, count)
        );
        AddFormOpener(
            UIFormId.OperateMapEditorForm,
            static (data, open) =>
            {
                // Edit mode works only on the player's own home island.
                bool isHome = MapMgr.Instance is { IsInHomeMap: true, isFriendMap: false };
                if (isHome)
                {
                    open(UIFormId.OperateMapEditorForm, data);
                }

                return isHome;
            }
        );
        OnChangeSet(
            GainStep.Home,
            static all =>
            {
                if (all.Resource.ChangeHomeProps.Count > 0)
                {
                    BuildingMgr.Instance.WarehouseInfo?.UpdateWarehouseProp(all.Resource.ChangeHomeProps);
                }
            }
        );
    }

    // A ruin opens its repair form, as it does after a tap. Before that, the cloud over it is shown. The data may be a building, its id or its kind.
    private static bool OpenHouse(UIFormId form, BuildType kind, object? data, Action<UIFormId, object?> open)
    {
        var street = BuildingMgr.Instance;
        var house = data switch
        {
            BuildItemCtrl build => build,
            int asked => Enum.IsDefined((BuildType)asked) ? street.GetBuild<BuildItemCtrl>((BuildType)asked) : street.GetBuild(asked),
            _ => street.GetBuild<BuildItemCtrl>(kind),
        };
        if (house == null)
        {
            GameTaskMgr.Instance.ShowFog(Texts.Translate("它还在云里。先把云拨开。"));
            return true;
        }

        bool isRuin = house.Info.IsBuildingToBeRepaired;
        if (isRuin && house.Entity is { } ruin)
        {
            // Whoever comes from elsewhere should see the repair.
            GameEntry.CameraManager.SetCameraMove(ruin.Node.Position.ToVector2(), c_CameraTime);
        }

        open(isRuin ? UIFormId.BuildingRestorationForm : form, house);
        return true;
    }
}
