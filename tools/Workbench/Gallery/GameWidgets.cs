using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private static readonly Scope s_Scope = new("Gallery");

    private static void ShowOnPanel(params ReadOnlySpan<UINode> rows)
    {
        var column = Ui.Column(rows);
        column.CrossAlign = Align.Start;
        GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Node.Add(Ui.Panel().Stretched(20, 60, 20, 60).With(column.Stretched(40, 40, 40, 40)));
    }

    [OverMap("currencies")]
    private static void Currencies()
    {
        UserDataManager.Instance.SetCurrencyOrProps((int)CurrencyType.Gold, 123456);
        UserDataManager.Instance.SetCurrencyOrProps((int)CurrencyType.Wood, 700);
        UINode purses = Ui.Box(620, 60);
        UINode rows = Ui.Column().Sized(620, 0);
        CurrencyType[] types = [CurrencyType.Gold, CurrencyType.Wood, CurrencyType.Diamond, CurrencyType.TravelTicket];
        for (int i = 0; i < types.Length; i++)
        {
            var at = new Vector2(0.14f + i * 0.25f, 0.5f);
            var purse = new CommonCurrencyOrPropsColumnParam(types[i], purses, at, at, Vector2.Zero);
            s_Scope.OpenUISubView(UISubViewId.CommonCurrencyOrPropsColumn, purse);
        }

        ChannelRows.AddWays(s_Scope, rows, 1, GameEntry.ConfigTable.Tables.DTItemCurrencyDef[1].GetChannel, isShowExchange: true, 20);
        ShowOnPanel(purses, rows);
    }

    [OverMap("tiles")]
    private static void Tiles()
    {
        var grid = Ui.Grid(136, 176).Sized(630, 800);
        var list = new CommonEntityUIItemGridAdapter { CellSize = new Vector2(100, 98) }.Sized(630, 220);
        ShowOnPanel(grid, list);
        LayoutBox.Refresh(Roots.UI);
        Tile(210101, "plain", static _ => { });
        Tile(210102, "quality", static tile => (tile.IsShowQualityBg, tile.EntityNum, tile.isShowRedDot) = (true, 12345, true));
        Tile(210103, "", static tile => (tile.IsShowQualityBg, tile.EntityNum, tile.IsGot) = (true, 3, true));
        Tile(210104, "light", static tile => (tile.IsShowHighlightBg, tile.OnOpen) = (true, static open => open.SetLockObjActive(true)));
        Tile(210105, "to take", static tile => (tile.IsShowCanReceiveBg, tile.EntityNum) = (true, 20));
        Tile(3, "unknown", static tile => (tile.IsQuestionMark, tile.IsShowQualityBg) = (true, true));
        Tile(53, "time", static tile => (tile.EntityNum, tile.IsShowTxtEntityNumOutline) = (5400, false));
        Tile(1, "bare", static tile => (tile.IsNotShowBg, tile.EntityNum) = (true, 0));
        Tile(1, "SS", static tile => (tile.NormalBgIndex, tile.EntityNum, tile.isShowQualityEffect) = (4, 7, true));
        list.SetItems(
            Enumerable
                .Range(1, 200)
                .Select(static i => new CommonEntityUIItemParams
                {
                    ConfigId = 210101 + i % 8,
                    EntityNum = i,
                    IsShowQualityBg = true,
                    ItemTransfDeltaSize = new Vector2(100, 98),
                    IsClickable = true,
                })
        );

        void Tile(int configId, string name, Action<CommonEntityUIItemParams> look)
        {
            var tile = new CommonEntityUIItemParams
            {
                ConfigId = configId,
                Parent = grid.Add(new UINode("Tile")),
                IsShowEntityName = true,
                EntityName = name,
                TxtEntityNameOffsetMin = new Vector2(0, -32),
            };
            look(tile);
            s_Scope.OpenUISubView(UISubViewId.CommonEntityUIItem, tile);
        }
    }

    [OverMap("entries")]
    private static void Entries()
    {
        GameEntry.RedDot.GetOrAddNode("Gallery").ChangeValue(12);
        GameEntry.RedDot.GetOrAddNode("Shop").ChangeValue(1);
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.MainMap);
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Stage);
        UINode marks = Ui.Box(100, 60);
        UINode pictures = Ui.Row().Sized(630, 104);
        UINode names = Ui.Row().Sized(630, 104);
        var buttons = Ui.Row().Sized(630, 104);
        ShowOnPanel(buttons, marks, Ui.Box(630, 104, pictures.Stretched(), names.Stretched()));
        s_Scope.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(marks, "Gallery", "Shop") { IsShowNum = true });
        int soon = (int)TimeUtility.GetClientEpochTimestamp() + 90;
        foreach (var (parent, texts) in ((UINode, UINode?)[])[(buttons, null), (pictures, names)])
        {
            Open(UISubViewId.CommonEntryButton, new CommonEntryButtonParam(parent, GameFunctionType.MainMap, 20) { TextParent = texts });
            Open(UISubViewId.CommonEntryButton, new CommonEntryButtonParam(parent, GameFunctionType.Stage, 10) { TextParent = texts });
            var news = new CommonFormEntryBtnParam(parent, "HUD/letter", "News", 15, null, soon, "Shop") { TextParent = texts };
            Open(UISubViewId.CommonFormEntryBtn, news);
            Open(UISubViewId.CommonFormEntryBtn, new CommonFormEntryBtnParam(parent, "HUD/help", "Help", 5, null) { TextParent = texts });
        }

        static void Open(UISubViewId id, object param) => s_Scope.OpenUISubView(id, param);
    }

    [OverMap("carousel")]
    private static void Carousel()
    {
        var line = new Carousel { CellSize = new Vector2(210, 300) };
        ShowOnPanel(
            new RotationPageView(static () =>
                GameEntry
                    .ConfigTable.Tables.DTElfCloth.DataList.Take(5)
                    .Select(static cloth => new ElfStoryPageItem(cloth.ElfClothID, cloth.ElfClothName, cloth.Quality, cloth.ClothPic))
            )
            {
                ItemSize = new Vector2(170, 300),
                OffSetX = 0,
            }.Sized(630, 360),
            line.Sized(630, 320)
        );
        line.SetCells(
            Enumerable.Range(1, 6).Select(static i => Ui.Card().With(Ui.Picture($"WeatherIcon/Summon_{i}", 180).AtAnchor(0.5f, 0.5f))),
            2
        );
    }

    [OverMap("flotage")]
    private static void Flotage()
    {
        foreach (var row in GameEntry.ConfigTable.Tables.DTFlotage.DataList)
        {
            FlotageMgr.Instance.CreateFlotage($"{row.ID}", row.ID, 0);
        }

        s_Scope.Delay(
            0.6f,
            static () =>
            {
                int place = 0;
                foreach (var flotage in FlotageMgr.Instance.All)
                {
                    flotage.m_IsStopMotion = true;
                    flotage.Node.LocalPosition =
                        GameEntry.CameraManager.Position2D.ToVector3() + new Vector3(place % 4 * 8 - 12, place++ / 4 * 12 - 6, 0);
                }

                FlotageMgr.Instance.All.First().ShowHighlight();
            }
        );
    }

    [OverMap("things")]
    private static void Things()
    {
        var grid = Ui.Grid(180, 180).Sized(630, 800);
        ShowOnPanel(grid);
        var tables = GameEntry.ConfigTable.Tables;
        Entity(210105, static _ => { });
        Entity(100101, static item => item.EmojiName = "love");
        Entity(100101, static item => item.OnOpen = static open => open.CenterAtBone("head", 2));
        Entity(100101, static item => item.OnOpen = static open => open.SetAlphaTranslucent(true));
        Entity(UserDataManager.Instance.GetHeadId(), static _ => { });
        Entity(tables.DTGlobalConstant.Data.DefaultHeadFrameID, static _ => { });
        Entity(tables.DTClothItem.DataList[0].ItemID, static _ => { });
        Entity(tables.DTClothSuit.DataList[0].SuitID, static _ => { });
        Entity(tables.DTElfCloth.DataList[0].ElfClothID, static item => (item.IsPlaySpecialLoopAnim, item.AnimStateName) = (true, "Cute"));
        Entity(tables.DTEmoji.DataList[0].ID, static _ => { });
        Entity(tables.DTHomeItemDef.DataList.First(static row => row.HomeItemType == HomeItemType.Cookbook).ID, static _ => { });
        Entity(1, static item => item.RotationVec = new Vector3(0, 0, 30));

        void Entity(int configId, Action<UIEntityItemParam> look)
        {
            var item = new UIEntityItemParam { parent = grid.Add(new UINode("Anchor")) };
            look(item);
            s_Scope.OpenUIEntity(configId, item);
        }
    }
}
