using CommonMap;
using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private static FRIEND_FESTIVE_INFO Tree(int level, int waterings, int owner) =>
        new()
        {
            Level = level,
            WateringQuantity = waterings,
            WateredQuantity = 4,
            FlowerOwnerUserId = owner,
            ExpressionInfo =
            {
                ((int, int)[])[(4, 24), (1, 21), (8, 8), (6, 5)] is var tags
                    ? tags.Select(static tag => new EXPRESSION_INFO { ExpressionId = tag.Item1, Count = tag.Item2 })
                    : [],
            },
            MessageData = new FRIEND_FESTIVE_MESSAGE_DATA
            {
                Total = 7,
                Page = 1,
                PageSize = 10,
                TotalPages = 1,
                MessageList =
                {
                    Neighbours.Select(
                        static (neighbour, i) =>
                            new RELEASE_MESSAGE_LIST
                            {
                                MessageUserId = 900001 + i,
                                MessageIndexId = $"{i}",
                                NickName = neighbour,
                                HeadId = 801001 + i,
                                HeadFrameId = 802001 + i % 3,
                                MessageCreateAt = (int)TimeUtility.GetClientEpochTimestamp() - i * 40000,
                                MessageContent =
                                    i % 2 == 0
                                        ? Localize("Watered at six. It yawned.", "六点浇的水，它打了个哈欠。")
                                        : Localize(
                                            "Eleven leaves on the left, twelve on the right. I wait.",
                                            "左边十一片叶子，右边十二片。我等等。"
                                        ),
                            }
                    ),
                },
            },
        };

    [Sample(UIFormId.FriendTreeForm)]
    private static object OwnTree() => Tree(4, 72, UserDataManager.Instance.GetUserId());

    [Sample(UIFormId.FriendTreeFriendForm)]
    private static object SomebodysTree() => Tree(7, 260, 900001);

    [Sample(UIFormId.FriendGiftForm)]
    private static object Gifts() =>
        new FriendGiftFormParam(
            new USER_DETAIL_INFO
            {
                UserId = 900001,
                NickName = Localize("Peachy", "小桃子"),
                IsFriend = true,
                Intimacy = 620,
                IntimacyLevel = 4,
                GiftCount = 2,
                DressIds = { 840201, 840202, 840103, 840104 },
                IntimacyLevelReward = { 2, 3 },
            }
        );

    [Sample(UIFormId.FriendIntimacyLevelUpForm)]
    private static object Closer() => new FriendIntimacyLevelUpParam(4, 4, Localize("Peachy", "小桃子"), [840201, 840202, 840103, 840104]);
}
