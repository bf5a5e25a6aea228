/*
 * Checks the letters of a player on a running server: when they come, what they pay, how long they
 * stay and in which language they are read. A test connects a player, changes the player's state
 * inside Act, and then reads the box with Letters, as a client would. Time is moved with
 * World.ClockOffset, which is added to step by step where several days matter. Expected counts
 * usually include the first letter, which every new player has and which pays 10 diamonds.
 */
using System.Text.Json.Nodes;
using GameExpand;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

public sealed class MailTest : TownTest
{
    private const int c_One = 1;
    /// <summary>
    /// Used for taking gifts as well as for deleting; no single letter is named with it.
    /// </summary>
    private const int c_All = 2;

    [Fact]
    public async Task What_is_in_letters_is_paid_once()
    {
        var player = await ConnectPlayer("one");
        // The first letter is sent automatically.
        var first = Assert.Single(await Letters(player));
        Assert.Equal(("The post works", 10), (first.Title, first.Reward[0].Quantity));
        await Act(
            player,
            static to =>
            {
                // The braces belong to the club's name. They must reach the reader unchanged, so a
                // name that is filled in may not be treated as a pattern itself. Goods with id 3
                // are paid as diamonds, which gives the 5 below.
                Mail.Send(to, 7, [new Goods(3, 5), new Goods(1, 70)], null, "Kettle {0} Club", 2);
                Mail.Send(to, 10, null, null, "Kettle", "Pond");
                return true;
            }
        );
        int Diamonds(Player who) => who[CurrencyType.Diamond];
        // Taken before any gift is claimed, so that the sum at the end covers all payments.
        int before = await Act(player, Diamonds);
        Assert.Equal(10, (await player.Ask<S_GET_MAIL_REWARD>(Take(c_One, first.MailId))).Reply!.Resource.ChangeCurrency.Diamond);
        // A letter that has paid refuses by name, whereas taking all with nothing left is answered
        // without a Resource, as shown further down.
        Assert.Equal(Refusal.NotNow, (await player.Ask<S_GET_MAIL_REWARD>(Take(c_One, first.MailId))).Error);
        Assert.Contains("Kettle {0} Club is in place 2", (await Letters(player))[1].Content);
        // Letters that weren't read, or whose gifts weren't taken, are kept.
        await player.Ask<S_GET_MAIL_DELETE>(new C_GET_MAIL_DELETE { Type = c_All });
        // Of three letters only the first is gone, because its gift was taken.
        Assert.Equal(2, (await Letters(player)).Count);
        Assert.Equal(5, (await player.Ask<S_GET_MAIL_REWARD>(Take(c_All, ""))).Reply!.Resource.ChangeCurrency.Diamond);
        Assert.Null((await player.Ask<S_GET_MAIL_REWARD>(Take(c_All, ""))).Reply!.Resource);
        // 10 from the first letter and 5 from the second; the repeated requests paid nothing.
        Assert.Equal(before + 15, await Act(player, Diamonds));
        await player.Ask<S_GET_MAIL_DELETE>(new C_GET_MAIL_DELETE { Type = c_All });
        // The letter sent without gifts goes as well, so taking all also settles letters that have
        // nothing to take.
        Assert.Empty(await Letters(player));
    }

    [Fact]
    public async Task They_come_when_something_is_reached_and_go_with_their_time()
    {
        var player = await ConnectPlayer("one");
        await Act(player, static who => who.Data.Level = 9);
        Assert.Equal(["The post works", "Thirty other islands"], (await Letters(player)).Select(static letter => letter.Title));
        // The letter about the world chat is sent when the chat opens.
        await Act(player, static who => who.Data.Level = Levels.Of(GameFunctionType.WorldChat));
        // The id is kept because the letter can't be looked up once its time is over.
        string id = (await Letters(player)).Single(static letter => letter.Title == "Voices over the water").MailId;
        World.ClockOffset = 30 * World.Day;
        Assert.Empty(await Letters(player));
        Assert.Equal(Refusal.NotNow, (await player.Ask<S_GET_MAIL_REWARD>(Take(c_One, id))).Error);
    }

    [Fact]
    public async Task What_comes_while_somebody_is_away_waits_as_long_as_there_is_room()
    {
        var player = await ConnectPlayer("one");
        int most = World.Tables.DTGlobalConstant.Data.MailCap;
        player.Dispose();
        // The server notices a closed connection a little later. Letters sent before that would go
        // to somebody who is still there, and the test is about somebody who is away.
        while (Server.People.IsConnected(player.UserId))
        {
            await Task.Delay(10);
        }

        await Act(
            player,
            who =>
            {
                // Letters that came at the start would take up room and spoil the count.
                who.Get<MailData>().Letters.Clear();
                // Letters that were read don't count for the limit.
                who.Get<MailData>().Letters.Add(new MAIL_INFO { MailId = "read", IsRead = 1 });
                // This sends one letter more than there is room for: with a limit of 50, i runs
                // from 0 to 50, which is 51 letters, and 50 must be left.
                for (int i = 0; i <= most; i++)
                {
                    Mail.Send(who, LetterId.ContestPlace, null, null, "Kettle", 2);
                }

                return true;
            }
        );
        World.ClockOffset = 60 * World.Day;
        // Sixty days away haven't cost any of the letters. They are counted by title, since others
        // may arrive on connecting.
        Assert.Equal(most, (await Letters(await ConnectPlayer("one"))).Count(static letter => letter.Title == "The contest is counted"));
    }

    [Fact]
    public async Task Whatever_a_letter_waits_for_brings_it()
    {
        var player = await ConnectPlayer("one");
        await Act(
            player,
            static who =>
            {
                who.Data.Level = 100;
                who.Get<TreeData>().Level = 9;
                who.Get<StallData>().Level = 9;
                who.Get<ClubberData>().FinishedEver = 9;
                // Select does nothing until it is run through; Count() does that and so makes the
                // nine ties.
                return Neighbours.Ids.Take(9).Select(id => Friends.TieOf(who, id).Since = World.Now).Count();
            }
        );
        string[] titles = [.. (await Letters(player)).Select(static letter => letter.Title)];
        // The rows come from the table, so a new letter is checked without touching this test. If
        // its Count is higher than the values set above, or it waits for something else, those
        // must be extended.
        Assert.All(
            World.Rows<Letter>().Where(static row => row.Count > 0),
            row => Assert.Contains(World.TextsIn("en")($"Letters/{row.ID}"), titles)
        );
    }

    [Fact]
    public async Task Friends_write_once_a_day()
    {
        const int peachy = 900001;
        var player = await ConnectPlayer("one");
        await Act(player, static who => Friends.TieOf(who, peachy).Since = World.Now);
        // A friendship that has just begun brings nothing, so only the first letter is there.
        Assert.Single(await Letters(player));
        await Act(player, static who => Friends.TieOf(who, peachy).Since = World.Now - 2 * World.Day);
        Assert.Equal(
            1,
            (await Letters(player)).Count(static letter =>
                letter is { Title: "From Peachy", Reward.Count: 1, Content: "Three of these came up. This one wanted to travel." }
            )
        );
        // Reading again on the same day brings no second one: the first letter and one from
        // Peachy.
        Assert.Equal(2, (await Letters(player)).Count);
        World.ClockOffset = World.Day;
        Assert.Equal(2, (await Letters(player)).Count(static letter => letter.Title == "From Peachy"));
        // Blocked friends don't write letters.
        await Act(player, static who => Friends.TieOf(who, peachy).IsBlocked = true);
        // Added to the day that has already passed, so a third letter would be due if the friend
        // weren't blocked.
        World.ClockOffset += World.Day;
        Assert.Equal(2, (await Letters(player)).Count(static letter => letter.Title == "From Peachy"));
    }

    [Fact]
    public async Task Columns_on_the_notice_board_have_something_new_every_day()
    {
        var player = await ConnectPlayer("one");
        await player.Ask<S_USER_WECHAT_SUBSCRIBE_AUTH>(new C_USER_WECHAT_SUBSCRIBE_AUTH { TemplateIds = { NewsRules.Columns } });
        using var http = new HttpClient();
        string[] yesterday = [];
        // The clock moves on together with the counter. LoginDays is set by hand to match, 1 in
        // the first round, where day is 0.
        for (int day = 0; day < 8; day++, World.ClockOffset += World.Day)
        {
            int played = day + 1;
            await Act(player, who => who.Data.LoginDays = played);
            using var form = new FormUrlEncodedContent(new Dictionary<string, string> { ["token"] = player.Token, ["language"] = "en" });
            using var reply = await http.PostAsync(Server.Url + "v1/gameExpand/getAnnouncementInfo", form);
            Assert.Equal(System.Net.HttpStatusCode.OK, reply.StatusCode);
            var notices = JsonNode.Parse(await reply.Content.ReadAsStringAsync())!["data"]!.AsArray();
            // The letter of the first day is only shown on that day, and the letters open by themselves only on the fourth.
            Assert.Equal(
                (day == 0, day == 3),
                (notices.Any(static notice => (int)notice!["id"]! == 1), notices.Any(static notice => (int)notice!["frequencyType"]! != 0))
            );
            // The columns are the last notices in the list, so anything new must be put before
            // them.
            string[] today = [.. notices.TakeLast(NewsRules.Columns.Length).Select(static notice => (string)notice!["content"]!)];
            // A text is compared with all columns of the day before, not only with its own. On the
            // first day there is nothing to compare with.
            Assert.DoesNotContain(today, text => text == "" || yesterday.Contains(text));
            yesterday = today;
        }
    }

    [Fact]
    public async Task What_is_said_at_once_in_the_same_words_comes_in_one_letter()
    {
        var player = await ConnectPlayer("one");
        await Letters(player);
        // The words end up in the content, which is how the letters are told apart below.
        static void Send(Player to, string words, params Goods[] gifts) => Mail.SendUnclaimed(to, LetterId.PassOver, gifts, null, words);
        for (int moment = 0; moment < 2; moment++)
        {
            await Act(
                player,
                static to =>
                {
                    Send(to, "Spring", new Goods(1, 70), new Goods(3, 5));
                    Send(to, "Autumn", new Goods(3, 1));
                    Send(to, "Spring", new Goods(3, 2), new Goods(2, 9));
                    return to.Pushes.Count;
                }
            );
        }

        // A letter that the client knows doesn't change any more.
        var letters = (await Letters(player)).Where(static letter => letter.Content.Contains("Spring")).ToArray();
        // One for each call of Act: the same words are joined within a call, even with another
        // letter between them, but not across calls.
        Assert.Equal(2, letters.Length);
        Assert.All(
            letters,
            static letter => Assert.Equal([(1, 70), (3, 7), (2, 9)], letter.Reward.Select(static gift => (gift.ConfigId, gift.Quantity)))
        );
        Assert.Equal(7, (await player.Ask<S_GET_MAIL_REWARD>(Take(c_One, letters[0].MailId))).Reply!.Resource.ChangeCurrency.Diamond);
        // What is left is 7 from the other spring letter and 1 from each of the two autumn
        // sendings, together 9. The 10 taken off are from the first letter.
        Assert.Equal(9, (await player.Ask<S_GET_MAIL_REWARD>(Take(c_All, ""))).Reply!.Resource.ChangeCurrency.Diamond - 10);
    }

    private static C_GET_MAIL_REWARD Take(int type, string id) => new() { Type = type, MailId = id };

    [Fact]
    public async Task They_are_read_in_the_language_of_today()
    {
        var player = await ConnectPlayer("one");
        await Act(
            player,
            static who =>
            {
                // One from a friend comes by itself.
                World
                    .Rows<Letter>()
                    .Where(static row => row.ID != LetterId.FromFriend)
                    .ToList()
                    .ForEach(row => Mail.Send(who, row.ID, null, null, "Clubs/1001", "UI/GuildCompete/Rank1"));
                return Friends.TieOf(who, Neighbours.Ids.First()).Since = World.Now - 2 * World.Day;
            }
        );
        // Counted before the language changes, because the change may neither add letters nor lose
        // any.
        int count = (await Letters(player)).Count;
        await Act(player, static who => who.Data.Language = "ko");
        var letters = await Letters(player);
        Assert.Equal(count, letters.Count);
        // Three Latin letters in a row would betray a text that stayed English or a key that was
        // never looked up. Shorter runs are allowed.
        Assert.All(letters, static letter => Assert.DoesNotMatch("[A-Za-z]{3}", letter.Title + letter.Content));
    }

    /// <summary>
    /// Asks the server anew on each call, so a list from an earlier call doesn't show later
    /// changes. It counts on getting a reply; where a refusal is expected, use Ask directly and
    /// look at Error.
    /// </summary>
    private static async Task<IList<MAIL_INFO>> Letters(TestPlayer player) =>
        (await player.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO())).Reply!.UserMailData;
}
