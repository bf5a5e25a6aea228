/*
 * Plays wishing lanterns through the requests that a game client sends, and checks the replies. A
 * test lets its players in with Enter, changes their state on the server with Act where playing up
 * to it would take too long, and then sends requests with Ask, which gives back a reply and an
 * error number. The order counts: a lantern must be made or given before it is released, released
 * before others read and bless it, and a day must pass before it pays. That day passes by adding
 * to World.ClockOffset, which moves the time for both players at once.
 */
using GameExpand;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Wishing lanterns, from the release until the reward.</summary>
public sealed class LanternsTest : TownTest
{
    /// <summary>
    /// The refusals stand between the successes on purpose. What is refused must leave the state as
    /// it was, because the next step relies on it.
    /// </summary>
    [Fact]
    public async Task One_lantern_a_night_flies_for_a_day_and_pays_once()
    {
        var owner = await Enter("owner", "Ada");
        var reader = await Enter("reader", "Ben");
        // Gives back the error next to the reply instead of checking it, so that the same helper
        // serves wishes that fly and wishes that are refused.
        Task<(S_FESTIVE_LANTERN_EXILE? Reply, int Error)> Release(string wish) =>
            owner.Ask<S_FESTIVE_LANTERN_EXILE>(new C_FESTIVE_LANTERN_EXILE { ConfigId = ThingId.RoundLantern, Content = wish });
        // The owner has made no lantern yet, so even a fit wish is refused.
        Assert.NotEqual(0, (await Release("A chair")).Error);
        Assert.NotEqual(0, (await owner.Ask<S_FESTIVE_LANTERN_MAKE>(new C_FESTIVE_LANTERN_MAKE { ConfigId = ThingId.RoundLantern })).Error);
        await Act(
            owner,
            static player =>
            {
                // The next test shows that a lantern is worth three things of kind 270201 and 100
                // gold, so this is enough for one.
                player[CurrencyType.Gold] = 150;
                for (int i = 0; i < 3; i++)
                {
                    // Three entries with ids of their own, because the reply to the making names
                    // the ids of the things that were used up.
                    player
                        .Get<BagData>()
                        .Things.Add(
                            new PackedData
                            {
                                Item = new CommonMap.ITEM { ItemId = player.NewId(), ConfigId = 270201 },
                            }
                        );
                }

                // Act hands back what the function returns. Nothing is needed here, so the value
                // is ignored.
                return true;
            }
        );
        Assert.Equal(
            3,
            (await owner.Ask<S_FESTIVE_LANTERN_MAKE>(new C_FESTIVE_LANTERN_MAKE { ConfigId = ThingId.RoundLantern }))
                .Reply!
                .Resource
                .DeleteItemIds
                .Count
        );
        Assert.Contains(ThingId.RoundLantern, (await owner.Ask<S_GET_HANDBOOK_INFO>(new C_GET_HANDBOOK_INFO())).Reply!.Collect);
        // A wish of blanks, one with a line break and one of 61 letters. The one lantern that was
        // made must survive these three refusals, as it is released right after them.
        foreach (string unfit in (string[])["  ", "a\nb", new string('a', 61)])
        {
            Assert.NotEqual(0, (await Release(unfit)).Error);
        }

        // This uses up the lantern. The id names it in the requests of both players from here on.
        string id = (await Release("A chair")).Reply!.ReleaseId;
        // With a second lantern ready, the next refusal can't come from the lack of one, but from
        // the rule of one lantern a night.
        await Act(
            owner,
            static player =>
            {
                player.Get<LanternsData>().Made.Add(ThingId.RoundLantern);
                return true;
            }
        );
        Assert.NotEqual(0, (await Release("Two chairs")).Error);
        Assert.Equal(1, (await Info(owner)).IsTodayRecordLantern);

        // Lanterns of players come before those of neighbours. Reading and blessing are each rewarded once.
        var hanging = (await reader.Ask<S_FESTIVE_LANTERN_REFRESH>(new C_FESTIVE_LANTERN_REFRESH())).Reply!.LanternInfo;
        // Four hang there: the one of Ada at the front, and three of neighbours behind it.
        Assert.Equal((4, id, "Ada", "A chair"), (hanging.Count, hanging[0].ReleaseId, hanging[0].NickName, hanging[0].Content));
        // Positions count from 1, in the order of the list.
        Assert.Equal([1, 2, 3, 4], hanging.Select(static each => each.Position));
        // Sent three times: the reader's first blessing is paid, the second is refused, and so is
        // the owner's blessing of the own lantern.
        var bless = new C_FESTIVE_LANTERN_LIKE { LampHolderUserId = owner.UserId, ReleaseId = id };
        // A message whose fields are all unset takes no bytes, so a size above 0 means that the
        // blessing brought something, whatever it is.
        Assert.True((await reader.Ask<S_FESTIVE_LANTERN_LIKE>(bless)).Reply!.Resource.CalculateSize() > 0);
        Assert.NotEqual(0, (await reader.Ask<S_FESTIVE_LANTERN_LIKE>(bless)).Error);
        Assert.NotEqual(0, (await owner.Ask<S_FESTIVE_LANTERN_LIKE>(bless)).Error);
        var note = new C_FESTIVE_LANTERN_MESSAGE
        {
            LampHolderUserId = owner.UserId,
            ReleaseId = id,
            Message = "Mine is free",
        };
        // One note for each reader: the same request succeeds once and is then refused.
        Assert.Equal(0, (await reader.Ask<S_FESTIVE_LANTERN_MESSAGE>(note)).Error);
        Assert.NotEqual(0, (await reader.Ask<S_FESTIVE_LANTERN_MESSAGE>(note)).Error);
        // The owner hears of it without asking, through a push that names the lantern.
        Assert.Equal(id, (await owner.WaitForPush<S_FESTIVE_LANTERN_PUSH>()).ReleaseId);
        // A blessing and a note have come by now, but the lantern stands in the list once.
        Assert.Equal([id], (await Info(owner)).HaveRedDotList.LikeList);
        await owner.Ask<S_FESTIVE_LANTERN_ELIMINATE_RED_HOT>(new C_FESTIVE_LANTERN_ELIMINATE_RED_HOT { ReleaseId = id });
        Assert.Empty((await Info(owner)).HaveRedDotList.LikeList);
        // Lanterns that were already read come later.
        Assert.DoesNotContain(
            (await reader.Ask<S_FESTIVE_LANTERN_REFRESH>(new C_FESTIVE_LANTERN_REFRESH())).Reply!.LanternInfo,
            each => each.ReleaseId == id
        );
        // The owner opens the lantern to find the note, with its writer and its words.
        var own = (
            await owner.Ask<S_FESTIVE_LANTERN_SINGLE_INFO>(
                new C_FESTIVE_LANTERN_SINGLE_INFO { LampHolderUserId = owner.UserId, ReleaseId = id }
            )
        )
            .Reply!
            .LanternSingleInfo;
        Assert.Contains(
            own.MessageData.ReleaseMessageList,
            each => each.MessageUserId == reader.UserId && each.MessageContent == "Mine is free"
        );

        // Sent three times: refused while the lantern flies, paid after a day, and refused once it
        // was paid.
        var reward = new C_FESTIVE_LANTERN_SETTLEMENT_REWARD { ReleaseId = id };
        Assert.NotEqual(0, (await owner.Ask<S_FESTIVE_LANTERN_SETTLEMENT_REWARD>(reward)).Error);
        World.ClockOffset += World.Day;
        // Single fails unless there is exactly one record, so the refused releases above must not
        // have left any.
        var record = (await owner.Ask<S_FESTIVE_LANTERN_RECORD>(new C_FESTIVE_LANTERN_RECORD())).Reply!.ExileRecordInfo.Single();
        // Neighbours have looked at the lantern too.
        Assert.True(record is { Status: LanternRules.Landed, LikeNum: > 10, TaleNum: > 5 } && record.SeenNum >= record.LikeNum);
        Assert.NotEqual(0, (await reader.Ask<S_FESTIVE_LANTERN_MESSAGE>(note)).Error);
        // Landing brings a new mark in another list: nothing under blessings, and this lantern
        // under rewards to be claimed.
        var dots = (await Info(owner)).HaveRedDotList;
        Assert.Equal((0, id), (dots.LikeList.Count, Assert.Single(dots.SettlementList)));
        Assert.Equal(0, (await owner.Ask<S_FESTIVE_LANTERN_SETTLEMENT_REWARD>(reward)).Error);
        Assert.NotEqual(0, (await owner.Ask<S_FESTIVE_LANTERN_SETTLEMENT_REWARD>(reward)).Error);
        // Pays 10 and one more for each blessing up to 30: 12 blessings bring 22, and 45 bring 40.
        // The whole balance is compared, so the owner must have had none of this currency before.
        Assert.Equal(10 + Math.Min(30, record.LikeNum), await Act(owner, static player => player[CurrencyType.Bless]));
        // There are enough blessings to unlock another kind.
        Assert.Equal([(uint)ThingId.RoundLantern, (uint)ThingId.BambooLantern], (await Info(owner)).LanternUnlockList);
    }

    /// <summary>
    /// Lanterns are given directly here and not made by request, because what Give reports about
    /// them is what is tested.
    /// </summary>
    [Fact]
    public async Task A_lantern_that_is_earned_while_one_is_ready_brings_what_it_is_made_of()
    {
        var owner = await Enter("owner", "Ada");
        Task<CommonMap.RESOURCE> Earn(int count) =>
            Act(
                owner,
                player =>
                {
                    // Give writes what the player received into this message, which is then the
                    // result of Earn.
                    var gains = new CommonMap.RESOURCE();
                    player.Give(ThingId.RoundLantern, count, gains);
                    return gains;
                }
            );
        // No lantern is ready yet, so the first one is kept as a lantern.
        Assert.Equal([(uint)ThingId.RoundLantern], (await Earn(1)).AddLanternId);
        // Releasing it leaves none ready, so that the next gift starts from nothing again.
        await owner.Ask<S_FESTIVE_LANTERN_EXILE>(new C_FESTIVE_LANTERN_EXILE { ConfigId = ThingId.RoundLantern, Content = "A chair" });
        // Two at once show both cases: the first becomes the lantern that is ready, and the second
        // finds it there and is turned into what it is made of.
        var gains = await Earn(2);
        Assert.Equal([(uint)ThingId.RoundLantern], gains.AddLanternId);
        // The things wait to be placed, while the gold is reported as a change of currency. Both
        // are for one lantern, not for two.
        Assert.Equal((3, 100), (gains.WaitPlaceItems.Count(static item => item.ConfigId == 270201), gains.ChangeCurrency.Gold));
    }

    /// <summary>
    /// Both players bless and are blessed, so what they earn as readers must be kept apart from
    /// what their own lanterns pay.
    /// </summary>
    [Fact]
    public async Task Two_players_bless_each_other_and_nobody_is_paid_for_more_than_thirty()
    {
        // Written out and not read from the tables, so that a change of the rule makes this test
        // fail.
        const int Basic = 10;
        const int Most = 30;
        // The places in this array match those in ids, and 1 - i is the other player.
        TestPlayer[] both = [await Enter("ada", "Ada"), await Enter("ben", "Ben")];
        List<string> ids = [];
        foreach (var player in both)
        {
            await Act(
                player,
                static each =>
                {
                    each.Get<LanternsData>().Made.Add(ThingId.RoundLantern);
                    return true;
                }
            );
            // Added in the order of the players, as ids[i] must be the lantern of both[i].
            ids.Add(
                (
                    await player.Ask<S_FESTIVE_LANTERN_EXILE>(
                        new C_FESTIVE_LANTERN_EXILE { ConfigId = ThingId.RoundLantern, Content = "A chair" }
                    )
                )
                    .Reply!
                    .ReleaseId
            );
        }

        for (int i = 0; i < both.Length; i++)
        {
            var reader = both[i];
            var owner = both[1 - i];
            // For i = 0, Ada blesses the lantern of Ben, which is ids[1].
            var bless = new C_FESTIVE_LANTERN_LIKE { LampHolderUserId = owner.UserId, ReleaseId = ids[1 - i] };
            // The pattern always matches. It just names the answer, so that error and number can
            // be compared together. The number is 1 right after the release: no neighbour has
            // blessed the lantern yet.
            Assert.Equal(
                (0, 1),
                ((await reader.Ask<S_FESTIVE_LANTERN_LIKE>(bless)) is var answer ? (answer.Error, answer.Reply!.LikeNum) : default)
            );
        }

        // The first lantern has already been blessed by the largest number that counts.
        await Act(
            both[0],
            player =>
            {
                // Thirty more looks with blessings join the one from Ben, which makes at least 31
                // and so passes the limit. The user ids 1 to 30 just have to differ.
                player
                    .Get<LanternsData>()
                    .Lanterns[0]
                    .Looks.AddRange(
                        Enumerable
                            .Range(1, Most)
                            .Select(static id => new LookData
                            {
                                UserId = id,
                                At = World.Now,
                                BlessedAt = World.Now,
                            })
                    );
                return true;
            }
        );
        World.ClockOffset += World.Day;
        for (int i = 0; i < both.Length; i++)
        {
            // Read before the claim, so that whatever blessing the other lantern has brought
            // doesn't count as part of the reward.
            int before = await Act(both[i], static player => player[CurrencyType.Bless]);
            int blessings = (await both[i].Ask<S_FESTIVE_LANTERN_RECORD>(new C_FESTIVE_LANTERN_RECORD()))
                .Reply!.ExileRecordInfo.Single()
                .LikeNum;
            // The lantern of Ada must be above the limit and that of Ben at or below it, or one of
            // the two cases wouldn't be tested.
            Assert.Equal(i == 0, blessings > Most);
            Assert.Equal(
                0,
                (
                    await both[i].Ask<S_FESTIVE_LANTERN_SETTLEMENT_REWARD>(new C_FESTIVE_LANTERN_SETTLEMENT_REWARD { ReleaseId = ids[i] })
                ).Error
            );
            // Ada gets 10 + 30 however many blessings there are. Ben gets 10 and one for each, so
            // 12 blessings bring 22.
            Assert.Equal(before + Basic + (i == 0 ? Most : blessings), await Act(both[i], static player => player[CurrencyType.Bless]));
        }
    }

    /// <summary>
    /// Two rules in one test: a gap between nights starts the count anew, and a reader is rewarded
    /// for a limited number of thanks a day.
    /// </summary>
    [Fact]
    public async Task Only_nights_that_follow_each_other_count_and_thanks_end_for_the_day()
    {
        const int Thanks = 8;
        var owner = await Enter("owner", "Ada");
        var reader = await Enter("reader", "Ben");
        string id = "";
        // How many days ago the last lantern flew: first two, which leaves a gap, then one. The
        // gap comes first, while no star lantern can have been unlocked by the other case.
        foreach (int last in (int[])[2, 1])
        {
            await Act(
                owner,
                player =>
                {
                    var data = player.Get<LanternsData>();
                    // Six nights are counted, so tonight is the seventh in a row if the last was
                    // yesterday. Setting the day back also allows a second release tonight, in the
                    // second pass.
                    data.Day = World.Today - last;
                    data.Nights = 6;
                    data.Made.Add(ThingId.RoundLantern);
                    // The list of lanterns is full. The one whose reward wasn't claimed must be kept.
                    data.Lanterns.Clear();
                    // Ids run from 1 up to the limit, oldest first. Lantern 1 has landed without
                    // being paid, and the others are done with.
                    data.Lanterns.AddRange(
                        Enumerable
                            .Range(1, World.Tables.DTGlobalConstant.Data.LanternSaveLimit)
                            .Select(static i => new LanternData
                            {
                                Id = $"{i}",
                                Kind = ThingId.RoundLantern,
                                Status = i == 1 ? LanternRules.Landed : LanternRules.Thanked,
                            })
                    );
                    return true;
                }
            );
            var released = (
                await owner.Ask<S_FESTIVE_LANTERN_EXILE>(
                    new C_FESTIVE_LANTERN_EXILE { ConfigId = ThingId.RoundLantern, Content = "A chair" }
                )
            ).Reply!;
            // The second pass clears the list, so the id that remains is the one of a lantern that
            // still exists.
            id = released.ReleaseId;
            // Lantern 2 is the oldest that may go. The reply names it, and it must be gone from
            // the list too.
            Assert.Equal(
                ("2", false),
                (
                    released.DeleteReleaseId,
                    await Act(owner, static player => player.Get<LanternsData>().Lanterns.Any(static each => each.Id == "2"))
                )
            );
            // The star lantern is unlocked after the night that follows the last one, and stays
            // locked after the gap.
            Assert.Equal(last == 1, (await Info(owner)).LanternUnlockList.Contains(ThingId.StarLantern));
        }

        // Seven of eight thanks are used up. The day must be today, or the count would belong to
        // an earlier one.
        await Act(
            reader,
            static player => (player.Get<LanternsData>().Thanked, player.Get<LanternsData>().ThankedDay) = (Thanks - 1, World.Today)
        );
        // The eighth thanks of the day still brings something.
        Assert.NotEqual(
            0,
            (
                await reader.Ask<S_FESTIVE_LANTERN_LIKE>(new C_FESTIVE_LANTERN_LIKE { LampHolderUserId = owner.UserId, ReleaseId = id })
            ).Reply!.Resource.CalculateSize()
        );
        // A note counts toward the same number as a blessing. It would be the ninth, so it is
        // answered as usual, but with nothing in it.
        Assert.Equal(
            0,
            (
                await reader.Ask<S_FESTIVE_LANTERN_MESSAGE>(
                    new C_FESTIVE_LANTERN_MESSAGE
                    {
                        LampHolderUserId = owner.UserId,
                        ReleaseId = id,
                        Message = "Mine is free",
                    }
                )
            ).Reply!.Resource.CalculateSize()
        );
    }

    /// <summary>
    /// No other player is there, so what hangs are lanterns of neighbours.
    /// </summary>
    [Fact]
    public async Task Neighbours_wishes_hang_for_everybody_and_are_read_page_by_page()
    {
        var player = await Enter("reader", "Ben");
        var lantern = (await player.Ask<S_FESTIVE_LANTERN_REFRESH>(new C_FESTIVE_LANTERN_REFRESH())).Reply!.LanternInfo[0];
        // The reader must see the words of the wish, not a key of the form Lantern/ and so on.
        Assert.DoesNotContain("Lantern/", lantern.Content);
        string id = lantern.ReleaseId;
        int owner = lantern.LampHolderUserId;
        Assert.Equal(
            0,
            (await player.Ask<S_FESTIVE_LANTERN_LIKE>(new C_FESTIVE_LANTERN_LIKE { LampHolderUserId = owner, ReleaseId = id })).Error
        );
        // Opened after the blessing, so that the number of blessings and of pages already includes
        // it.
        var shown = (
            await player.Ask<S_FESTIVE_LANTERN_SINGLE_INFO>(new C_FESTIVE_LANTERN_SINGLE_INFO { LampHolderUserId = owner, ReleaseId = id })
        )
            .Reply!
            .LanternSingleInfo;
        Assert.Equal((1, 0), (shown.IsLike, shown.IsMessage));
        List<int> blessed = [];
        // Pages count from 1. Type 2 asks for the blessings, which come back in LikeData.
        for (int page = 1; page <= shown.LikeData.TotalPages; page++)
        {
            blessed.AddRange(
                (
                    await player.Ask<S_FESTIVE_LANTERN_PAGING>(
                        new C_FESTIVE_LANTERN_PAGING
                        {
                            LampHolderUserId = owner,
                            ReleaseId = id,
                            Page = page,
                            Type = 2,
                        }
                    )
                ).Reply!.LikeData.ReleaseLikeList.Select(static each => each.LikeUserId)
            );
        }

        // As many as the lantern claims, and nobody twice: a page that was left out or that
        // overlaps another would break one of the two.
        Assert.Equal((shown.LikeNum, shown.LikeNum), (blessed.Count, blessed.Distinct().Count()));
        Assert.Contains(player.UserId, blessed);
        // Reading enough lanterns unlocks another kind.
        var next = (await Info(player)).LanternInfo[1];
        // Nineteen are noted as read, so that the next lantern, which is opened and blessed below,
        // makes twenty.
        await Act(player, static each => each.Get<LanternsData>().Read = 19);
        await player.Ask<S_FESTIVE_LANTERN_SINGLE_INFO>(
            new C_FESTIVE_LANTERN_SINGLE_INFO { LampHolderUserId = next.LampHolderUserId, ReleaseId = next.ReleaseId }
        );
        await player.Ask<S_FESTIVE_LANTERN_LIKE>(
            new C_FESTIVE_LANTERN_LIKE { LampHolderUserId = next.LampHolderUserId, ReleaseId = next.ReleaseId }
        );
        Assert.Contains(580004u, (await Info(player)).LanternUnlockList);
        // The lantern is still there after a new login.
        Assert.Contains((await Info(player)).LanternInfo, each => each.ReleaseId == id && each.IsLike == 1);
    }

    /// <summary>
    /// Connects a player over a channel, which must differ between the players of a test, and sets
    /// the name that others see.
    /// </summary>
    private async Task<TestPlayer> Enter(string channel, string name)
    {
        var player = await ConnectPlayer(channel);
        // Raises the player to the level at which lanterns begin. The assignment of both values is
        // one expression, which is what Act needs as a result.
        await Act(player, each => (each.Data.NickName, each.Data.Level) = (name, Levels.Of(GameFunctionType.Lantern)));
        return player;
    }

    /// <summary>
    /// The state of lanterns as the client sees it. A refusal has no reply to read, so the test
    /// fails at the first use of it.
    /// </summary>
    private static async Task<S_FESTIVE_LANTERN_INFO> Info(TestPlayer player) =>
        (await player.Ask<S_FESTIVE_LANTERN_INFO>(new C_FESTIVE_LANTERN_INFO())).Reply!;
}
