using GameExpand;

namespace Vantry.Server;

/// <summary>Letters. Players find them at their next login if they aren't connected.</summary>
internal sealed class Mail : Feature
{
    private const int c_Taken = 1;
    private const int c_Read = 1;
    private static readonly Dictionary<string, Func<Player, int>> s_Triggers = [];

    public Mail()
    {
        OnQuery<C_GET_MAIL_INFO, S_GET_MAIL_INFO>(
            static (player, _) =>
            {
                var letters = LettersOf(player);
                return new S_GET_MAIL_INFO { UserMailData = { letters }, UserMailCount = letters.Length };
            }
        );
        OnCommand<C_GET_MAIL_READ, S_GET_MAIL_READ>(MarkRead);
        OnCommand<C_GET_MAIL_REWARD, S_GET_MAIL_REWARD>(ClaimGifts);
        OnCommand<C_GET_MAIL_DELETE, S_GET_MAIL_DELETE>(
            static (player, request) =>
            {
                RemoveLetters(player, letter => request.Type == LetterScope.One ? letter.MailId == request.MailId : CanBeRemoved(letter));
                return new S_GET_MAIL_DELETE { IsDelete = 1 };
            }
        );
        AddTrigger("Level", static player => player.Data.Level);
        Schedule(
            static player => Earned(player).Any() ? 1 : 0,
            static player =>
            {
                foreach (var row in Earned(player).ToArray())
                {
                    player.Get<MailData>().Sent.Add(row.ID);
                    Send(player, row.ID);
                }
            }
        );
        Schedule(
            static player => WritersTo(player).Length == 0 ? 0 : player.NextDailyTime(player.Get<MailData>().Day),
            static player =>
            {
                player.Get<MailData>().Day = player.Today;
                var row = World.Rows<Letter>().First(static row => row.ID == LetterId.FromFriend);
                int[] friends = WritersTo(player);
                var dice = Neighbours.SeededRandom(player.UserId, player.Today);
                int friend = friends[dice.Next(friends.Length)];
                Send(player, row.ID, [row.Reward[dice.Next(row.Reward.Count)]], $"Neighbours/{friend}/Gift", $"Neighbours/{friend}");
            }
        );
    }

    private static S_GET_MAIL_READ MarkRead(Player player, C_GET_MAIL_READ request)
    {
        foreach (var letter in LettersOf(player, request.MailId))
        {
            letter.IsRead = c_Read;
        }

        return new S_GET_MAIL_READ { IsRead = c_Read };
    }

    /// <summary>Adds something that letters can wait for, and how it is counted. Rows of Letters.json name it in the column When.</summary>
    public static void AddTrigger(string when, Func<Player, int> count) => s_Triggers.Add(when, count);

    /// <param name="letter">A row of Letters.json, with its title and words in Letters.tsv.</param>
    /// <param name="gifts">Gifts that replace those of the row.</param>
    /// <param name="words">The term of a text that replaces the one of the row.</param>
    /// <param name="values">Values for {0}, {1} ... in the text: numbers, names or terms.</param>
    public static void Send(
        Player to,
        int letter,
        IEnumerable<Goods>? gifts = null,
        string? words = null,
        params ReadOnlySpan<object> values
    )
    {
        if (Neighbours.Contains(to.UserId))
        {
            return;
        }

        RemoveLetters(to, static _ => false);
        var row = World.Rows<Letter>().First(row => row.ID == letter);
        // Letters that come while the player is away don't expire, as long as the box has room for more.
        bool waits =
            !to.People.IsConnected(to.UserId)
            && to.Get<MailData>().Letters.Count(static each => !CanBeRemoved(each)) < World.Tables.DTGlobalConstant.Data.MailCap;
        var info = new MAIL_INFO
        {
            MailId = to.NewId(),
            Timed = World.Now,
            ExpiryAt = row.Days > 0 && !waits ? World.Now + row.Days * World.Day : 0,
            Reward = { (gifts ?? row.Reward).Select(Enclose) },
        };
        to.Get<MailData>().Words[info.MailId] = WordsOf(letter, words, values);
        Translate(to, info);
        to.Get<MailData>().Letters.Add(info);
        to.Pushes.Add(new S_USER_NEW_MAIL { UserMailData = { info }, NewMailCount = 1 });
    }

    /// <summary>
    /// Sends rewards that were earned and not claimed in one letter. Sends nothing if there are none. If several events end at once, all that
    /// is said in the same words comes in the same letter.
    /// </summary>
    public static void SendUnclaimed(
        Player to,
        int letter,
        IEnumerable<Goods> left,
        string? words = null,
        params ReadOnlySpan<object> values
    )
    {
        var gifts = AddUp(left);
        if (gifts.Length == 0)
        {
            return;
        }

        if (FindUnsent(to, WordsOf(letter, words, values)) is not { } unsent)
        {
            Send(to, letter, gifts, words, values);
            return;
        }

        gifts = AddUp([.. unsent.Reward.Select(static gift => new Goods(gift.ConfigId, gift.Quantity)), .. gifts]);
        unsent.Reward.Clear();
        unsent.Reward.Add(gifts.Select(Enclose));
    }

    /// <summary>The things in groups of rewards, to be sent by letter.</summary>
    public static IEnumerable<Goods> GoodsOf(params int[] groups) =>
        groups
            .SelectMany(static group => World.Tables.DTRewardGroup[group].RewardList)
            .GroupBy(static draw => draw[0].ID)
            .Select(static same => new Goods(same.Key, same.Sum(static draw => draw[0].Num)));

    private static Goods[] AddUp(IEnumerable<Goods> gifts) =>
        [.. gifts.GroupBy(static gift => gift.ID).Select(static same => new Goods(same.Key, same.Sum(static gift => gift.Count)))];

    private static REWARD_INFO Enclose(Goods gift) => new() { ConfigId = gift.ID, Quantity = gift.Count };

    private static LetterWords WordsOf(int letter, string? words, ReadOnlySpan<object> values)
    {
        var texts = new LetterWords { Title = $"Letters/{letter}", Text = words ?? $"Letters/{letter}/Text" };
        foreach (object value in values)
        {
            texts.Values.Add($"{value}");
        }

        return texts;
    }

    // A letter with these words that is still to be told to the client. Those that the client knows don't change any more. If another event
    // was undone since, the message holds a copy of the letter, which isn't the one to add to.
    private static MAIL_INFO? FindUnsent(Player to, LetterWords words)
    {
        var data = to.Get<MailData>();
        return to
            .Pushes.OfType<S_USER_NEW_MAIL>()
            .SelectMany(static push => push.UserMailData)
            .FirstOrDefault(letter =>
                letter.IsRead != c_Read
                && words.Equals(data.Words.GetValueOrDefault(letter.MailId))
                && data.Letters.Any(stored => ReferenceEquals(stored, letter))
            );
    }

    // The neighbours of whom one writes a letter today: friends since yesterday or earlier, whom the player hasn't blocked.
    private static int[] WritersTo(Player player) =>
        [
            .. player
                .Get<FriendsData>()
                .Ties.Where(static tie =>
                    Neighbours.Contains(tie.Key)
                    && tie.Value.Since > 0
                    && !tie.Value.IsBlocked
                    && World.DayOf(tie.Value.Since) < World.Today
                )
                .Select(static tie => tie.Key),
        ];

    // Letters whose condition is met. Each is sent only once.
    private static IEnumerable<Letter> Earned(Player player) =>
        World
            .Rows<Letter>()
            .Where(row =>
                row.Count > 0
                && s_Triggers.GetValueOrDefault(row.When) is { } count
                && !player.Get<MailData>().Sent.Contains(row.ID)
                && count(player) >= row.Count
            );

    private static MAIL_INFO[] LettersOf(Player player, string? id = null) =>
        [
            .. player
                .Get<MailData>()
                .Letters.Where(letter => !MailRules.IsExpired(letter.ExpiryAt, World.Now) && (id == null || letter.MailId == id))
                .Select(letter => Translate(player, letter)),
        ];

    // Fills in the letter's texts in the player's present language.
    private static MAIL_INFO Translate(Player player, MAIL_INFO letter)
    {
        if (player.Get<MailData>().Words.TryGetValue(letter.MailId, out var words))
        {
            object[] values = [.. words.Values.Select(World.TextsIn(player.Data.Language))];
            letter.Title = player.Text(words.Title, values);
            letter.Content = player.Text(words.Text, values);
        }

        return letter;
    }

    private static S_GET_MAIL_REWARD ClaimGifts(Player player, C_GET_MAIL_REWARD request)
    {
        var letters = LettersOf(player, request.Type == LetterScope.One ? request.MailId : null);
        REWARD_INFO[] gifts =
        [
            .. letters.Where(static letter => letter.RewardStatus != c_Taken).SelectMany(static letter => letter.Reward),
        ];
        Refused.Unless(
            request.Type != LetterScope.One || gifts.Length > 0,
            Refusal.NotNow,
            $"Letter '{request.MailId}' doesn't exist, or its gifts were taken."
        );
        foreach (var letter in letters)
        {
            letter.RewardStatus = c_Taken;
            letter.IsRead = c_Read;
        }

        var resource = new RESOURCE();
        foreach (var gift in gifts)
        {
            player.Give(gift.ConfigId, gift.Quantity, resource);
        }

        return new S_GET_MAIL_REWARD { Resource = gifts.Length > 0 ? resource : null };
    }

    private static bool CanBeRemoved(MAIL_INFO letter) =>
        MailRules.CanBeRemoved(letter.Reward.Count > 0, letter.RewardStatus == c_Taken, letter.IsRead == c_Read);

    // Removes unwanted letters, and those that have expired.
    private static void RemoveLetters(Player player, Func<MAIL_INFO, bool> isUnwanted)
    {
        var letters = player.Get<MailData>().Letters;
        for (int i = letters.Count - 1; i >= 0; i--)
        {
            if (MailRules.IsExpired(letters[i].ExpiryAt, World.Now) || isUnwanted(letters[i]))
            {
                player.Get<MailData>().Words.Remove(letters[i].MailId);
                letters.RemoveAt(i);
            }
        }
    }
}
