using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.MiniGameCollectionForm)]
    private static object? House()
    {
        MiniGameMgr.Instance.UnlockMiniGames.UnionWith(GameEntry.ConfigTable.Tables.DTMiniGameHouse.DataList.Select(static row => row.ID));
        return null;
    }

    [Sample(UIFormId.MiniGameSettlementForm)]
    private static object Settlement() => new MiniGameSettlementFormParam(101, MiniGameRating.A, null);

    [Sample(UIFormId.MiniGameStartForm)]
    private static object GameCase()
    {
        var entity = new MiniGameEntity();
        entity.SetCtrl(new MergeItemCtrl(ItemMgr.AnalysisServerItemData(new CommonMap.ITEM { ConfigId = 590001 })!));
        entity.RandomMiniGameId();
        return entity;
    }

    [Sample(UIFormId.FlopMiniGameForm)]
    private static object Pairs() => Level(102);

    [Sample(UIFormId.FindDiffMiniGameForm)]
    private static object WhatIsWanted() => Level(201);

    [Sample(UIFormId.JigsawMiniGameForm)]
    private static object Pieces() => Level(603);

    [Sample(UIFormId.AudioMiniGameForm)]
    private static object Rings() => Level(301);

    [Sample(UIFormId.FindElfMiniGameForm)]
    private static object Bushes() => Level(401);

    [Sample(UIFormId.YuanBaoMiniGameForm)]
    private static object Chestnuts() => Level(701);

    [Sample(UIFormId.BuildMiniGameForm)]
    private static object Tower() => Level(501);

    private static MiniGameFormParam Level(int id)
    {
        var row = GameEntry.ConfigTable.Tables.DTMiniGameInfo[id];
        return new MiniGameFormParam(
            id,
            row,
            row.GameTime,
            row.Rank.ConvertAll(static rank => new MiniGameRatingInfo { Rating = rank.MiniGameRating, TargetScore = rank.Num }),
            null
        );
    }
}
