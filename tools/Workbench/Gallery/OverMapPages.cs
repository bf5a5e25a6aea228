using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    /// <summary>Buttons over things, and the wheel about one.</summary>
    [OverMap("buttons")]
    private static void Buttons()
    {
        GameEntry.CameraManager.UpdateMainCameraOrthographicSize(30);
        ShowButton(-12, 14, static data => data.IsShowClickToUseInteractiveUI = true);
        ShowButton(-10, 12, static data => (data.IsShowClickToHarvestInteractiveUI, data.ClickToUseInteractiveUIText) = (true, Texts.Get("Common/Btn/Harvest")));
        ShowButton(-11, 13, static data => data.IsShowAdInteractiveUI = true);
        ShowButton(-9, 11, static data => data.IsShowRoleInteractiveUI = true);
        ShowButton(-10, 14, static data => (data.IsShowElfInteractiveUI, data.ElfInteractiveUIText) = (true, Texts.Get("UI/ElfInteract/CollectEnble")));
        ShowCharge(-14, 12, false, 210101);
        ShowCharge(-12, 10, false, 1);
        ShowCharge(-13, 11, true, 210101);
    }

    /// <summary>What can be done with a thing, all at once.</summary>
    [OverMap("wheel")]
    private static void Wheel()
    {
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Magnet);
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Backpack);
        var item = ItemMgr.Instance.ItemDic.Values.First(static item => !item.Info.Dead && item.Entity != null).Entity!;
        var wheel = new UIItemInteractionWheelEntityData(NewId(), item.Node.LocalPosition, default, SortingLayers.ItemAndElf, 9) { OwnerItem = item };
        Over<UIItemInteractionWheelEntity>("UIItemInteractionWheel", wheel);
        Over<UIElfInteractEntity>("UIElfInteract", new UIElfInteractEntityData(NewId(), At(-10, 12), default, SortingLayers.ItemAndElf, 9)
        {
            ItemEntity = item, BtnOffset = new Vector2(0, 6)
        });
        Over<UIStarUpInteractiveEntity>("UIStarUpInteractive", new UIStarUpInteractiveEntityData(NewId(), At(-12, 14), default, SortingLayers.ItemAndElf, 9)
        {
            ItemEntity = item, BtnOffset = new Vector2(0, 6)
        });
        Over<UIMockItemEditEntity>("UIMockItemEdit", new UIMockItemEditEntityData(NewId(), At(-18, 8), default, SortingLayers.ItemAndElf, 9)
        {
            ItemEntity = new MockItemEntity { Ctrl = item.Ctrl }
        });
    }

    /// <summary>Numbers, labels, marks, and what points at things.</summary>
    [OverMap("marks")]
    private static void Marks()
    {
        int layer = SortingLayers.ItemAndElf;
        var above = new Vector2(0, 5);
        Over<UINumberEntity>("UINumber_Merge", new UINumberEntityData(NewId(), At(-15, 12), above, layer, 9) { Number = 5 });
        Over<UINumberEntity>("UINumber_Selected", new UINumberEntityData(NewId(), At(-14, 11), above, layer, 9) { Number = 12345 });
        Over<UINumberEntity>("UINumber_Feast", new UINumberEntityData(NewId(), At(-13, 10), above, layer, 9) { Number = 3 });
        Over<UIFoundationTextEntity>("UIFoundationText", new UIFoundationTextEntityData(NewId(), At(-12, 9), above, layer, 9) { Text = Texts.Say("公告") });
        var node = GameEntry.RedDot.GetOrAddNode("Gallery");
        GameEntry.RedDot.ChangeValue("Gallery", 1);
        Over<UIBuildRedDotEntity>("UIBuildRedDot", new UIBuildRedDotEntityData(NewId(), At(-13, 14), above, layer, 9) { RedDotNode = node, Text = "3" });
        Over<UIStageKeyEntity>("UIStageKeyUI", new UIStageKeyEntityData(NewId(), At(-12, 13), above, layer, 9) { itemID = 210103 });
        Over<UICurrencyFetchEntity>("UICurrencyFetch", new UICurrencyFetchEntityData(NewId(), At(-11, 12), above, layer, 9) { CurrencyId = 1, CurrencyCount = 25 });
        Over<UIEntityGuideEntity>("UIEntityGuide", new UIEntityGuideData(NewId(), At(-11, 14), above, layer, 9) { showString = Texts.Say("公告") });
        Over<UIEntityGuideEntity>("UIEntityGuide", new UIEntityGuideData(NewId(), At(-15, 10), above, layer, 9) { showType = 1 });
    }

    /// <summary>How far things are.</summary>
    [OverMap("meters")]
    private static void Meters()
    {
        int layer = SortingLayers.ItemAndElf, now = (int)TimeUtility.GetClientEpochTimestamp();
        var above = new Vector2(0, 5);
        int row = 0;
        foreach (var type in Enum.GetValues<UIProgressMeterType>())
        {
            var place = At(-16 + row, 16 - row);
            var data = new UIProgressMeterCommonEntityData(NewId(), new Vector3(place.X, 22 - row++ * 4, 0), above, layer, 8) { UIProgressMeterType = type };
            data.ClickBtn = type == UIProgressMeterType.Sleeping ? static () => { } : null;
            data.OnShow = type switch
            {
                UIProgressMeterType.Sleeping => meter => meter.UpdateUIProgress_Sleeping(3, now - 200, 600, null),
                UIProgressMeterType.Building or UIProgressMeterType.Dead => static meter => meter.UpdateUIProgress_Value(12, 30),
                _ => static meter => meter.UpdateUIProgress_TimeDifferenceCalculation(25, 60)
            };
            Over<UIProgressMeterCommonEntity>("UIProgressMeter_Common", data);
        }
        Over<UIProgressMeterDeadEntity>("UIProgressMeter_Dead", new UIProgressMeterDeadEntityData(NewId(), At(-13, 9), above, layer, 8)
        {
            OnShow = static meter => meter.UpdateInfo(3, 20, 16)
        });
        Over<UIProgressMeterAutoMachineEntity>("UIProgressMeterAutoMachine", new UIProgressMeterAutoMachineEntityData(NewId(), At(-15, 8), above, layer, 8)
        {
            OnShow = static meter => meter.UpdateUIProgress(2, 5, 210103)
        });
        Over<UIProgressMeterEnabledEditEntity>("UIProgressMeterEnabledEdit", new UIProgressMeterEnabledEditEntityData(NewId(), At(-16, 9), above, layer, 8)
        {
            OnShow = static meter => meter.UpdateProgress(0.6f)
        });
        Over<UITimerEntity>("UITimer", new UITimerEntityData(NewId(), At(-14, 8), above, layer, 8)
        {
            StartTime = now - 1500, EndTime = now + 2100, IsCountdown = true, BgColor = "#62C9BE"
        });
        WeatherMgr.Instance.UpdateSummmonData(GameEntry.ConfigTable.Tables.DTWeather.DataList[3].ID, now + 300, now + 900);
        Over<UIWeatherSummonTimerEntity>("UIWeatherSummonTimer", new UIWeatherSummonTimerEntityData(NewId(), At(-17, 7), above, layer, 8));
    }

    /// <summary>The sign on an area whose fog is being cleared.</summary>
    [OverMap("fog")]
    private static void FogSign() => FogMgr.Instance.GetFogArea(1)!.StartWaitUnlock((int)TimeUtility.GetClientEpochTimestamp() - 60, 100);

    /// <summary>The sign on an area that the player may clear.</summary>
    [OverMap("fog-ready")]
    private static void ReadyFogSign() => UserDataManager.Instance.SetElfPower(50);

    /// <summary>Land under things, things in things, and effects that stay.</summary>
    [OverMap("entities")]
    private static void Entities()
    {
        ReadOnlySpan<(int W, int H, SKColor Color)> lands = [(1, 1, new SKColor(212, 255, 183)), (2, 2, new SKColor(140, 140, 140)), (2, 1, Theme.Quality[3])];
        for (int i = 0; i < lands.Length; i++)
        {
            var (w, h, color) = lands[i];
            var place = (At(-15 + i * 2, 12) + At(-15 + i * 2 + w - 1, 12 + h - 1)) / 2;
            GameEntry.Entity.ShowEntity<HighlightEntity>($"Tile/TileViewGrid{w}x{h}Entity", "Tile", 90, new HighlightEntityData(NewId(), place)
            {
                Color = color, OnShow = ShowContent
            });
        }
        GameEntry.Entity.ShowEntity<EffectEntity>("Effect/MockFieldUnlockEff", "ItemAndElfEffect", 100, new EffectEntityData(NewId(), At(-13, 9)) { ExistenceTime = 0 });

        static void ShowContent(HighlightEntity parent) => GameEntry.Entity.ShowEntity<CommonContentEntity>("Item/210103", "Item", 110, new CommonContentEntityData(NewId(), default)
        {
            ParentEntity = parent, LimitingBounds = new SKRect(-2, -2, 2, 2), Offset = new Vector2(0, 6), IsPlayMountProduct = true, SortingOrder = 20
        });
    }

    private static void ShowButton(int x, int y, Action<UIInteractiveEntityData> fill)
    {
        var data = new UIInteractiveEntityData(NewId(), At(x, y), new Vector2(0, 4), SortingLayers.ItemAndElf, 9);
        fill(data);
        Over<UIInteractiveEntity>("UIInteractive", data);
    }

    private static void ShowCharge(int x, int y, bool isFull, int need) =>
        Over<UIChargeInteractiveEntity>("ChargeUIInteractive", new UIChargeInteractiveEntityData(NewId(), At(x, y), new Vector2(0, 4), SortingLayers.ItemAndElf, 9)
        {
            IsFull = isFull, NeedChargeItemData = new CommonRewardInfo(need, 5), ChargeRewardItemData = new CommonRewardInfo(210103, 1)
        });

    private static int NewId() => GameEntry.Entity.GenerateSerialId();

    private static Vector3 At(int x, int y) => GameUtility.GetTileV3PosByCoord(x, y, true);

    private static void Over<T>(string template, UIEntityData data) where T : Entity
    {
        GameEntry.Entity.ShowEntity<T>($"EntityUI/{template}", "ItemUI", 90, data);
    }
}
