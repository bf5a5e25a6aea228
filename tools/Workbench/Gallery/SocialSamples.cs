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
            (T("Thirty other islands", "还有三十座岛"), 0, false, [(260001, 3), (3, 10), (810203, 1), (25, 20), (210102, 2), (1, 600)]), (T("From <Corn & Again>", "来自<又是玉米>"), 5, false, []),
            (T("Second in the regatta", "赛舟第二名"), 1, true, [(31, 80)]), (T("A small tree has come", "来了棵小树"), 0, true, [])
        ];
        var box = MailManager.Instance.mailList;
        for (int i = 0; i < letters.Length; i++)
        {
            var (title, days, isRead, gifts) = letters[i];
            box.Add(new MAIL_INFO
            {
                MailId = $"sample{i}", Title = title, Content = title, Timed = now - i * 100000, ExpiryAt = days > 0 ? now + days * 86400 - 60 : 0, IsRead = isRead ? 1 : 0,
                RewardStatus = isRead ? 1 : 0, Reward = { gifts.Select(static gift => new REWARD_INFO { ConfigId = gift.Item1, Quantity = gift.Item2 }) }
            });
        }
        return null;
    }
}
