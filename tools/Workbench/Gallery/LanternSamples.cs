using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private static string[] WishTexts =>
        [
            Localize("May the long way home get longer.", "愿回家的远路再远一点。"),
            Localize("Milk.", "牛奶。"),
            Localize("Seven ovens, one of me. I wish for corn.", "七个烤炉，一个我。想要玉米。"),
            Localize(
                "Rain at night, sun by day, and somebody to tell about both.",
                "愿夜里下雨白天出太阳，愿两样都有人听我讲，愿听的人也带着自己的天气来，愿我们坐在同一张长凳上，谁也不急着回家，多坐一会儿。"
            ),
        ];

    private static EXILE_RECORD_INFO CreateReleasedLantern(int number, int status) =>
        new()
        {
            ReleaseId = $"sample{number}",
            ConfigId = 580001 + number,
            Content = WishTexts[number % 3],
            LikeNum = 12 + number,
            TaleNum = 3,
            SeenNum = 26,
            Status = status,
            CreateAt = (int)TimeUtility.GetClientEpochTimestamp() - number * 50000,
        };

    [Sample(UIFormId.LanternForm)]
    private static object Lanterns()
    {
        var lanterns = LanternManager.Instance;
        lanterns.LanternUnlockIDList.Clear();
        lanterns.LanternUnlockIDList.AddRange([580001, 580002, 580003]);
        return 1;
    }

    [Sample(UIFormId.LanternInfoForm)]
    private static object Wish()
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        return new FESTIVE_LANTERN_INFO
        {
            LampHolderUserId = 900002,
            HeadId = 801002,
            HeadFrameId = 802002,
            NickName = Neighbours[1],
            ReleaseId = "sample",
            ConfigId = 580004,
            Content = WishTexts[0],
            CreateAt = now - 9000,
            LikeNum = 14,
            TaleNum = 5,
            VipLevel = 3,
            LikeData = new LIKE_DATA { TotalPages = 1 },
            MessageData = new MESSAGE_DATA
            {
                TotalPages = 1,
                ReleaseMessageList =
                {
                    Neighbours
                        .Take(5)
                        .Select(
                            (neighbour, i) =>
                                new RELEASE_MESSAGE_LIST
                                {
                                    MessageUserId = 900001 + i,
                                    NickName = neighbour,
                                    HeadId = 801001 + i,
                                    HeadFrameId = 802001 + i % 3,
                                    VipLevel = i,
                                    MessageCreateAt = now - i * 4000,
                                    MessageContent = WishTexts[(i + 3) % 4],
                                }
                        ),
                },
            },
        };
    }

    [Sample(UIFormId.LanternRecordForm)]
    private static object? Wishes()
    {
        LanternManager.Instance.S_FESTIVE_LANTERN_RECORD(
            new S_FESTIVE_LANTERN_RECORD
            {
                ExileRecordInfo =
                {
                    CreateReleasedLantern(0, 0),
                    CreateReleasedLantern(1, 1),
                    CreateReleasedLantern(2, 2),
                    CreateReleasedLantern(3, 2),
                },
            }
        );
        return null;
    }

    [Sample(UIFormId.LanternSettleForm)]
    private static object BackAgain() => CreateReleasedLantern(3, LanternRules.Landed);
}
