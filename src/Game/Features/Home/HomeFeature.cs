/*
 * Connects the home island to the general systems of the game, which know its managers only
 * through the delegates registered here. The constructor does all the registering: counters,
 * conditions, tasks, resource changes, the street and the forms. Most delegates look up a
 * manager's instance when they are called, so they follow its current state. At run time, requests
 * for a building's form go through OpenHouse, which picks the building and may show its repair or
 * the fog instead.
 */
namespace Vantry.Game;

internal sealed class HomeFeature : Feature
{
    private const float c_CameraSeconds = 0.4f;

    public HomeFeature()
    {
        // Home items are counted in the warehouse; before its info exists, the count is 0.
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
        AddStreet();
        AddForms();
        ElfMgr.PlayerHut = static () => BuildingMgr.Instance.PlayerHut;
        // A task is identified by the pair of building id and sort id. The list of open tasks and
        // the split of the server's task id must yield the same pair, or the server's count would
        // reach the wrong row.
        GameTaskMgr.AddOwner(
            TaskOwner.ProductionManual,
            static () =>
                ProductionManualMgr.Instance.Open.Select(static row => (row.TaskCondition, (BuildId: row.BuildID, SortId: row.SortID))),
            static sent => ManualRules.Split(sent.TaskId),
            static (task, count) => ProductionManualMgr.Instance.VerifyTaskByServer(task.BuildId, task.SortId, count)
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

    // What the island's code asks of the street.
    private void AddStreet()
    {
        AddItemFactory(
            MapType.Mock,
            static info => FurnishRules.IsBuilding(info.ItemDef) ? BuildItemCtrl.Create(info) : new DecorateItemCtrl(info)
        );
        OnMapLoading(MapType.Mock, StreetScene.Prepare);
        FogArea.UseSpeedUp = OperateMgr.UseSpeedUp_FogUnlock;
        // The order of the four flags matters to the reader of the tuple. The last one is derived:
        // paving is on as long as an item for it is chosen.
        GameEntityMoverManager.GetEditMode = static () =>
            (
                OperateMgr.Instance.EnabledEditMode,
                OperateMgr.Instance.EnabledQuickEdit,
                OperateMgr.Instance.EnabledMultiSelect,
                OperateMgr.Instance.PavingItem != null
            );
        // Null is the signal to clear the street. An empty list isn't, and goes the same way as a
        // full one.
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
        // Null says that there is no warehouse yet, which differs from a warehouse with a capacity
        // of 0.
        CurrencyOrPropAcquisitionEffectForm.Warehouse = static () =>
            BuildingMgr.Instance.WarehouseInfo is { } house ? (house.CurrCapacity, house.MaxCapacity) : null;
        AddEntityTemplate("Item/BuildItem/", HouseBody.Create);
        EntityUITemplates.Add("UIMockItemEdit", UIMockItemEditEntity.Build);
    }

    private void AddForms()
    {
        AddHouseForm(UIFormId.ProductForm, BuildType.ProductBuild);
        AddHouseForm(UIFormId.RestaurantForm, BuildType.Restaurant);
        AddHouseForm(UIFormId.TrainForm, BuildType.Train);
        // The feast belongs to the restaurant's building, so two forms share one type. The type
        // only matters if the caller's data names no building.
        AddHouseForm(UIFormId.FeastForm, BuildType.Restaurant);
        AddHouseForm(UIFormId.KitchenForm, BuildType.Kitchen);
        AddHouseForm(UIFormId.WarehouseForm, BuildType.Warehouse);
        AddHouseForm(UIFormId.TechTreeForm, BuildType.TechTree);
        AddHouseForm(UIFormId.BuildLevelUpForm, BuildType.Home);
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

                // False reports that nothing was opened, whereas OpenHouse returns true even if it
                // only shows the fog.
                return isHome;
            }
        );
    }

    private void AddHouseForm(UIFormId form, BuildType buildType) =>
        AddFormOpener(form, (data, open) => OpenHouse(form, buildType, data, open));

    // Opens the form of a building, or the repair form of a ruin. If fog still hides the building, the way to the fog is shown instead.
    // The data may be a building, its id or its kind; without it, the first building of the given kind is opened.
    private static bool OpenHouse(UIFormId form, BuildType buildType, object? data, Action<UIFormId, object?> open)
    {
        var street = BuildingMgr.Instance;
        // The order of the cases matters: a number that is a defined BuildType is taken as a kind
        // before it can be taken as an id. An id that finds nothing gives null and doesn't fall
        // back to the default kind.
        var house = data switch
        {
            BuildItemCtrl build => build,
            int type when Enum.IsDefined((BuildType)type) => street.GetBuild<BuildItemCtrl>((BuildType)type),
            int id => street.GetBuild(id),
            _ => street.GetBuild<BuildItemCtrl>(buildType),
        };
        if (house == null)
        {
            GameTaskMgr.Instance.ShowFog(Texts.Get("Tips/StillInClouds"));
            return true;
        }

        bool isRuin = house.Info.IsBuildingToBeRepaired;
        // Only the camera needs the entity; a ruin without one still gets its repair form.
        if (isRuin && house.Entity is { } ruin)
        {
            // The form may be opened from elsewhere, and the player should see the repair.
            GameEntry.CameraManager.SetCameraMove(ruin.Node.Position.ToVector2(), c_CameraSeconds);
        }

        // The form receives the building itself, whatever the caller passed, so it needn't repeat
        // the search.
        open(isRuin ? UIFormId.BuildingRestorationForm : form, house);
        return true;
    }
}
