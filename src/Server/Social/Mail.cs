using GameExpand;

namespace Vantry.Server;

/// <summary>Letters, which wait for their players whether those are there or not.</summary>
internal sealed class Mail : Feature
{
    private const int c_Day = 86400, c_Taken = 1;

    public Mail()
    {
        Answers<C_GET_MAIL_INFO, S_GET_MAIL_INFO>(static (player, _) =>
        {
            var letters = player.Of<MailData>().Letters;
            return new S_GET_MAIL_INFO { UserMailData = { letters }, UserMailCount = letters.Count };
        });
        Answers<C_GET_MAIL_REWARD, S_GET_MAIL_REWARD>(static (player, request) =>
        {
            var letter = player.Of<MailData>().Letters.FirstOrDefault(letter => letter.MailId == request.MailId);
            Refused.Unless(letter is { RewardStatus: not c_Taken }, Refused.NotNow, "There is nothing in it.");
            (letter!.RewardStatus, letter.IsRead) = (c_Taken, 1);
            var reply = new S_GET_MAIL_REWARD { Resource = new RESOURCE() };
            foreach (var gift in letter.Reward)
            {
                player.Give(gift.ConfigId, gift.Quantity, reply.Resource);
            }
            return reply;
        });
    }

    /// <param name="letter">A row of Letters.json, with its title and words in Letters.tsv.</param>
    /// <param name="gifts">In place of what the row lays into it.</param>
    /// <param name="words">In place of those of the row.</param>
    /// <param name="values">For {0}, {1} ... in the words.</param>
    public static void Send(Player to, int letter, IEnumerable<Goods>? gifts = null, string? words = null, params ReadOnlySpan<object> values)
    {
        if (Neighbours.Are(to.UserId))
        {
            return;
        }
        var row = World.Rows<Letter>().First(row => row.ID == letter);
        var info = new MAIL_INFO
        {
            MailId = to.NewId(), Title = to.Say($"Letters/{letter}", values), Content = words ?? to.Say($"Letters/{letter}/Text", values), Timed = World.Now,
            ExpiryAt = row.Days > 0 ? World.Now + row.Days * c_Day : 0,
            Reward = { (gifts ?? row.Reward).Select(static gift => new REWARD_INFO { ConfigId = gift.ID, Quantity = gift.Count }) }
        };
        to.Of<MailData>().Letters.Add(info);
        to.Pushes.Add(new S_USER_NEW_MAIL { UserMailData = { info }, NewMailCount = 1 });
    }
}
