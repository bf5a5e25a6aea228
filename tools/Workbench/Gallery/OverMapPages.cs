using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private const int c_Order = 9;
    private static readonly int s_Layer = SortingLayers.ItemAndElf;

    /// <summary>Buttons over entities.</summary>
    [OverMap("buttons")]
    private static void Buttons()
    {
        GameEntry.CameraManager.UpdateMainCameraOrthographicSize(30);
        ShowButton(-12, 14, "Common/Btn/Use", static data => data.IsShowClickToUseInteractiveUI = true);
        ShowButton(-10, 12, "Common/Btn/Harvest", static data => data.IsShowClickToHarvestInteractiveUI = true);
        ShowButton(-11, 13, "Common/Btn/Use", static data => data.IsShowAdInteractiveUI = true);
        ShowButton(-9, 11, "Common/Btn/Use", static data => data.IsShowRoleInteractiveUI = true);
        ShowButton(-10, 14, "UI/ElfInteract/CollectEnble", static data => data.IsShowElfInteractiveUI = true);
        ShowCharge(-14, 12, isFull: false, 210101);
        ShowCharge(-12, 10, isFull: false, 1);
        ShowCharge(-13, 11, isFull: true, 210101);
    }

    /// <summary>The testers' window.</summary>
    [OverMap("debugger")]
    private static void Debugger() => Framework.Get<DebuggerComponent>().ActiveWindow = true;

    /// <summary>All actions for an item at once.</summary>
    [OverMap("wheel")]
    private static void Wheel()
    {
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Magnet);
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Backpack);
        SettingManager.Instance.InitSettings(new User.USER_SETTING { IsMagnet = 1, IsStorage = 1 });
        var item = ItemMgr.Instance.ItemDic.Values.First(static item => !item.Info.Dead && item.Entity != null).Entity!;
        var offset = new Vector2(0, 6);
        ShowEntityUI<UIItemInteractionWheelEntity>(
            "UIItemInteractionWheel",
            id => new UIItemInteractionWheelEntityData(id, item.Node.LocalPosition, default, s_Layer, c_Order) { OwnerItem = item }
        );
        ShowEntityUI<UIElfInteractEntity>(
            "UIElfInteract",
            id => new UIElfInteractEntityData(id, TilePosition(-10, 12), default, s_Layer, c_Order)
            {
                ItemEntity = item,
                BtnOffset = offset,
            }
        );
        ShowEntityUI<UIStarUpInteractiveEntity>(
            "UIStarUpInteractive",
            id => new UIStarUpInteractiveEntityData(id, TilePosition(-12, 14), default, s_Layer, c_Order)
            {
                ItemEntity = item,
                BtnOffset = offset,
            }
        );
        var decoration = new MockItemEntity();
        decoration.SetCtrl(item.Ctrl);
        ShowEntityUI<UIMockItemEditEntity>(
            "UIMockItemEdit",
            id => new UIMockItemEditEntityData(id, TilePosition(-18, 8), default, s_Layer, c_Order) { ItemEntity = decoration }
        );
    }

    /// <summary>Numbers, labels, marks and pointers.</summary>
    [OverMap("marks")]
    private static void Marks()
    {
        var above = new Vector2(0, 5);
        string words = Texts.Get("UI/Announcement/Title");
        ShowEntityUI<UINumberEntity>(
            "UINumber_Merge",
            id => new UINumberEntityData(id, TilePosition(-15, 12), above, s_Layer, c_Order) { Number = 5 }
        );
        ShowEntityUI<UINumberEntity>(
            "UINumber_Selected",
            id => new UINumberEntityData(id, TilePosition(-14, 11), above, s_Layer, c_Order) { Number = 12345 }
        );
        ShowEntityUI<UINumberEntity>(
            "UINumber_Feast",
            id => new UINumberEntityData(id, TilePosition(-13, 10), above, s_Layer, c_Order) { Number = 3 }
        );
        ShowEntityUI<UIFoundationTextEntity>(
            "UIFoundationText",
            id => new UIFoundationTextEntityData(id, TilePosition(-12, 9), above, s_Layer, c_Order)
            {
                Text = words,
                Room = new Vector2(20, 5),
            }
        );
        GameEntry.RedDot.ChangeValue("Gallery", 1);
        ShowEntityUI<UIBuildRedDotEntity>(
            "UIBuildRedDot",
            id => new UIBuildRedDotEntityData(id, TilePosition(-13, 14), above, s_Layer, c_Order)
            {
                RedDotNode = GameEntry.RedDot.GetOrAddNode("Gallery"),
                Text = "3",
            }
        );
        ShowEntityUI<UIStageKeyEntity>(
            "UIStageKeyUI",
            id => new UIStageKeyEntityData(id, TilePosition(-12, 13), above, s_Layer, c_Order) { itemID = 210103 }
        );
        ShowEntityUI<UICurrencyFetchEntity>(
            "UICurrencyFetch",
            id => new UICurrencyFetchEntityData(id, TilePosition(-11, 12), above, s_Layer, c_Order) { CurrencyId = 1, CurrencyCount = 25 }
        );
        ShowEntityUI<UIEntityGuideEntity>(
            "UIEntityGuide",
            id => new UIEntityGuideData(id, TilePosition(-11, 14), above, s_Layer, c_Order) { showString = words }
        );
        ShowEntityUI<UIEntityGuideEntity>(
            "UIEntityGuide",
            id => new UIEntityGuideData(id, TilePosition(-15, 10), above, s_Layer, c_Order) { showType = 1 }
        );
    }

    /// <summary>Bubbles over buildings with their products and needs.</summary>
    [OverMap("bubbles")]
    private static void Bubbles()
    {
        var above = new Vector2(0, 5);
        ShowEntityUI<UIProductBubbleTipEntity>(
            "UIProductBubbleTip",
            id => new UIProductBubbleTipEntityData(id, TilePosition(-14, 11), above, s_Layer, c_Order)
            {
                ConfigIds = [210103, 200102, 200202, 1],
            }
        );
        ShowEntityUI<UIProductBubbleTipEntity>(
            "UIProductBubbleTip",
            id => new UIProductBubbleTipEntityData(id, TilePosition(-12, 13), above, s_Layer, c_Order) { ConfigIds = [210103] }
        );
        foreach (int status in (int[])[0, 1, 2])
        {
            ShowEntityUI<UITrainBuildBubbleTipEntity>(
                "UITrainBuildBubbleTip",
                id => new UITrainBuildBubbleTipEntityData(id, TilePosition(-17 + status * 2, 7 + status), above, s_Layer, c_Order)
                {
                    Status = status,
                    ConfigId = 200102,
                    NeedHelp = status == 0,
                }
            );
        }

        ShowEntityUI<UIDoubleBubbleEntity>(
            "UIDoubleBubble",
            id => new UIEntityData(id, TilePosition(-10, 11), above, s_Layer, c_Order, null, isUpdateSize: true)
        );
        ShowEntityUI<UIReataurantBuildWorkElfBubbleTipEntity>(
            "UIReataurantBuildWorkElfBubbleTip",
            id => new UIReataurantBuildWorkElfBubbleTipEntityData(id, TilePosition(-15, 14), above, s_Layer, c_Order)
            {
                ConfigId = 210103,
                IsMeet = true,
            }
        );
    }

    /// <summary>The meters that show the progress of entities.</summary>
    [OverMap("meters")]
    private static void Meters()
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        var above = new Vector2(0, 5);
        foreach (var type in Enum.GetValues<UIProgressMeterType>())
        {
            ShowMeter(type, now);
        }

        ShowEntityUI<UIProgressMeterDeadEntity>(
            "UIProgressMeter_Dead",
            id => new UIProgressMeterDeadEntityData(id, TilePosition(-13, 9), above, s_Layer, c_Order)
            {
                OnShow = static meter => meter.UpdateInfo(3, 20, 16),
            }
        );
        ShowEntityUI<UIProgressMeterAutoMachineEntity>(
            "UIProgressMeterAutoMachine",
            id => new UIProgressMeterAutoMachineEntityData(id, TilePosition(-15, 8), above, s_Layer, c_Order)
            {
                OnShow = static meter => meter.UpdateUIProgress(2, 5, 210103),
            }
        );
        ShowEntityUI<UIProgressMeterEnabledEditEntity>(
            "UIProgressMeterEnabledEdit",
            id => new UIProgressMeterEnabledEditEntityData(id, TilePosition(-16, 9), above, s_Layer, c_Order)
            {
                OnShow = static meter => meter.UpdateProgress(0.6f),
            }
        );
        ShowEntityUI<UITimerEntity>(
            "UITimer",
            id => new UITimerEntityData(id, TilePosition(-14, 8), above, s_Layer, c_Order)
            {
                StartTime = now - 1500,
                EndTime = now + 2100,
                IsCountdown = true,
                BgColor = "#62C9BE",
            }
        );
        WeatherMgr.Instance.UpdateSummmonData(GameEntry.ConfigTable.Tables.DTWeather.DataList[3].ID, now + 300, now + 900);
        ShowEntityUI<UIWeatherSummonTimerEntity>(
            "UIWeatherSummonTimer",
            id => new UIWeatherSummonTimerEntityData(id, TilePosition(-17, 7), above, s_Layer, c_Order)
        );
    }

    /// <summary>The sign on an area whose fog is being cleared.</summary>
    [OverMap("fog")]
    private static void FogSign() => FogMgr.Instance.GetFogArea(1)!.StartWaitUnlock((int)TimeUtility.GetClientEpochTimestamp() - 60, 100);

    /// <summary>The sign on an area that the player may clear.</summary>
    [OverMap("fog-ready")]
    private static void ReadyFogSign() => UserDataManager.Instance.SetElfPower(50);

    /// <summary>Land below items, items inside others, and permanent effects.</summary>
    [OverMap("entities")]
    private static void Entities()
    {
        ShowLand(-15, 1, 1, new SKColor(212, 255, 183));
        ShowLand(-13, 2, 2, new SKColor(140, 140, 140));
        ShowLand(-11, 2, 1, Theme.Quality[3]);
        var effect = new EffectEntityData(NewId(), TilePosition(-13, 9)) { ExistenceTime = 0 };
        GameEntry.Entity.ShowEntity<EffectEntity>("Effect/MockFieldUnlockEff", "ItemAndElfEffect", 100, effect);
    }

    private static void ShowLand(int x, int w, int h, SKColor color)
    {
        var place = (TilePosition(x, 12) + TilePosition(x + w - 1, 12 + h - 1)) / 2;
        var land = new HighlightEntityData(NewId(), place) { Color = color, OnShow = ShowContent };
        GameEntry.Entity.ShowEntity<HighlightEntity>($"Tile/TileViewGrid{w}x{h}Entity", "Tile", 90, land);

        static void ShowContent(HighlightEntity parent)
        {
            var content = new CommonContentEntityData(NewId(), default)
            {
                ParentEntity = parent,
                LimitingBounds = new SKRect(-2, -2, 2, 2),
                Offset = new Vector2(0, 6),
                IsPlayMountProduct = true,
            };
            GameEntry.Entity.ShowEntity<CommonContentEntity>("Item/210103", "Item", 110, content);
        }
    }

    private static void ShowMeter(UIProgressMeterType type, int now)
    {
        var place = new Vector3(TilePosition(-17 + (int)type, 17 - (int)type).X, 26 - (int)type * 4, 0);
        ShowEntityUI<UIProgressMeterCommonEntity>(
            "UIProgressMeter_Common",
            id => new UIProgressMeterCommonEntityData(id, place, default, s_Layer, c_Order)
            {
                UIProgressMeterType = type,
                ClickBtn = type == UIProgressMeterType.Sleeping ? static () => { } : null,
                OnShow = type switch
                {
                    UIProgressMeterType.Sleeping => meter => meter.UpdateUIProgress_Sleeping(3, now - 200, 600, null),
                    UIProgressMeterType.Building or UIProgressMeterType.Dead => static meter => meter.UpdateUIProgress_Value(12, 30),
                    _ => static meter => meter.UpdateUIProgress_TimeDifferenceCalculation(25, 60),
                },
            }
        );
    }

    private static void ShowButton(int x, int y, string term, Action<UIInteractiveEntityData> fill)
    {
        var data = new UIInteractiveEntityData(NewId(), TilePosition(x, y), new Vector2(0, 4), s_Layer, c_Order)
        {
            ClickToUseInteractiveUIText = Texts.Get(term),
            ElfInteractiveUIText = Texts.Get(term),
        };
        fill(data);
        ShowEntityUI<UIInteractiveEntity>("UIInteractive", _ => data);
    }

    private static void ShowCharge(int x, int y, bool isFull, int need) =>
        ShowEntityUI<UIChargeInteractiveEntity>(
            "ChargeUIInteractive",
            id => new UIChargeInteractiveEntityData(id, TilePosition(x, y), new Vector2(0, 4), s_Layer, c_Order)
            {
                IsFull = isFull,
                NeedChargeItemData = new CommonRewardInfo(need, 5),
                ChargeRewardItemData = new CommonRewardInfo(210103, 1),
            }
        );

    private static int NewId() => GameEntry.Entity.GenerateSerialId();

    private static Vector3 TilePosition(int x, int y) => GameUtility.GetTileV3PosByCoord(x, y, needPrecise: true);

    private static void ShowEntityUI<T>(string template, Func<int, UIEntityData> describe)
        where T : Entity => GameEntry.Entity.ShowEntity<T>($"EntityUI/{template}", "ItemUI", 90, describe(NewId()));
}
