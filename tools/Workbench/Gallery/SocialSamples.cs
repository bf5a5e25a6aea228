using CommonMap;
using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.MailForm)]
    private static object? Letters()
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        (string Title, int Days, bool IsRead, (int, int)[] Gifts)[] letters =
        [
            (
                Localize("Thirty other islands", "还有三十座岛"),
                0,
                false,
                [(260001, 3), (3, 10), (810203, 1), (25, 20), (210102, 2), (1, 600)]
            ),
            (Localize("From <Corn & Again>", "来自<又是玉米>"), 5, false, []),
            (Localize("Second in the regatta", "赛舟第二名"), 1, true, [(31, 80)]),
            (Localize("A small tree has come", "来了棵小树"), 0, true, []),
        ];
        var box = MailManager.Instance.mailList;
        for (int i = 0; i < letters.Length; i++)
        {
            var (title, days, isRead, gifts) = letters[i];
            box.Add(
                new MAIL_INFO
                {
                    MailId = $"sample{i}",
                    Title = title,
                    Content = title,
                    Timed = now - i * 100000,
                    ExpiryAt = days > 0 ? now + days * 86400 - 60 : 0,
                    IsRead = isRead ? 1 : 0,
                    RewardStatus = isRead ? 1 : 0,
                    Reward = { gifts.Select(static gift => new REWARD_INFO { ConfigId = gift.Item1, Quantity = gift.Item2 }) },
                }
            );
        }

        return null;
    }

    [Sample(UIFormId.ChatForm)]
    private static object Chat()
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        int time = now - 4000;
        CHAT_MESSAGE Line(int who, ClubMessageType type, string text, string card = "") =>
            new()
            {
                Type = (int)type,
                Message = text,
                Message2 = card,
                Time = time += 120,
                UserId = who < 0 ? UserDataManager.Instance.GetUserId() : 900001 + who,
                NickName = who < 0 ? "me" : Neighbours[who],
                HeadId = 801001 + Math.Max(0, who),
                HeadFrameId = 802001 + (who + 3) % 3,
                Position = who == 2 ? 2 : 1,
            };
        ChatManager.Instance.ChatMessageList_World.Clear();
        ChatManager.Instance.ChatMessageList_World.AddRange(
            (
                (CHAT_MESSAGE[])
                    [
                        Line(
                            2,
                            ClubMessageType.Normal,
                            Localize(
                                "Has anybody seen a button? Brown, four holes, answers to Biscuit.",
                                "有谁见过一颗扣子吗？棕色，四个眼，名叫饼干。"
                            )
                        ),
                        Line(
                            5,
                            ClubMessageType.Normal,
                            Localize("Number five says it was like that when she put it on.", "五号说穿上的时候就没有了。")
                        ),
                        Line(-1, ClubMessageType.Normal, "<color=#00FF00>It is warm</color> and smells of nest. " + new string('o', 40)),
                        Line(0, ClubMessageType.Normal, ChatRules.StickerText(810102)),
                        Line(
                            1,
                            ClubMessageType.ClubInvide,
                            Texts.Get("UI/Chat/InvitationFrom", "Teapots") + Texts.Get("UI/Chat/InvitationWords"),
                            "1001"
                        ),
                        Line(
                            3,
                            ClubMessageType.ItemHelp,
                            "a",
                            ChatCards.Write(
                                new ChatData_ItemHelp
                                {
                                    itemId = 703004,
                                    quantity = 10,
                                    installedNum = 5,
                                    donation = [new ChatData_HelpUser(5, Neighbours[4])],
                                }
                            )
                        ),
                        Line(
                            4,
                            ClubMessageType.HomeOrderHelp,
                            "b",
                            ChatCards.Write(new ChatData_HomeOrderHelp { itemId = 701001, quantity = 12 })
                        ),
                        Line(6, ClubMessageType.JoinClub, Neighbours[6]),
                    ]
            ).Reverse()
        );
        return new ChatFormParam(ChatType.World);
    }

    [Sample(UIFormId.ReportForm)]
    private static object Report() => new ReportFormParam(900004, Neighbours[3], "...");

    [Sample(UIFormId.ShareToChatForm)]
    private static object Share() => new ShareToChatParam(ShareModel.ClubInvite);

    [Sample(UIFormId.ChatTipForm)]
    private static object Given() =>
        new ChatData_ItemHelp
        {
            itemId = 703004,
            quantity = 10,
            installedNum = 5,
        };
}
