/*
 * Follows one run of the claw machine with two players, from before its start until after its end.
 * The steps build on each other: the clock only moves forward, and the coins, codes and letters of
 * one step are checked in later ones. Info fetches the machine, Play makes one try, and Win
 * repeats Play until a code comes, while Act reads or sets a player's data directly.
 */
using Activity;
using GameExpand;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>A weekend at the claw machine.</summary>
public sealed class ClawMachineTest : TownTest
{
    [Fact]
    public async Task A_coin_buys_a_try_and_everybody_hears_of_a_pillow()
    {
        // Skip to a day on which the event isn't on.
        while (Calendar.RunOf(GameFunctionType.ClawMachine) is { IsOn: true })
        {
            // A missing run ends the loop as well, because null doesn't match the pattern.
            World.ClockOffset += World.Day;
        }

        var ada = await Enter("ada", "Ada");
        var ben = await Enter("ben", "Ben");
        var next = (await Info(ada))!;
        Assert.True(next.StartAt > World.Now);
        // The machine is already shown before it starts, but a try must be answered with an error.
        Assert.NotEqual(0, (await Play(ada, next.ActivityId, 1)).Error);
        World.ClockOffset += next.StartAt + World.Day / 2 - World.Now;
        Assert.Equal(next.StartAt, (await Info(ada))!.StartAt);
        await Info(ben);
        // Without a coin the player can't play. A try without a ball costs a coin too.
        Assert.NotEqual(0, (await Play(ada, next.ActivityId, 1)).Error);
        // The first coin comes by letter, and only once.
        await Info(ada);
        // Info has been asked more than once by now. Comparing the whole list fails both when the
        // coin is missing and when a second one has come.
        Assert.Equal(
            [((int)CurrencyType.EggCoin, 1)],
            await Act(
                ada,
                static player =>
                    player
                        .Get<MailData>()
                        .Letters.Where(letter => letter.Title == player.Text("Letters/62"))
                        .SelectMany(static letter => letter.Reward)
                        .Select(static gift => (gift.ConfigId, gift.Quantity))
                        .ToArray()
            )
        );
        // One coin goes on the try without a ball, and 2000 are left. That is enough for Win,
        // which makes 1902 tries at most.
        await Act(ada, static player => player[CurrencyType.EggCoin] = 2001);
        Assert.Equal(0, (await Play(ada, next.ActivityId, 0)).Error);
        Assert.Equal(2000, await Act(ada, static player => player[CurrencyType.EggCoin]));

        var won = await Win(ada, next.ActivityId);
        var heard = await ben.WaitForPush<S_ACTIVITY_ENTITY_PILLOW_AWARD_PUSH>();
        while (heard.UserId != ada.UserId)
        {
            // Wins of others are pushed too, so those are skipped until Ada's arrives.
            heard = await ben.WaitForPush<S_ACTIVITY_ENTITY_PILLOW_AWARD_PUSH>();
        }

        Assert.Equal(("Ada", won.PillowName), (heard.NickName, heard.PillowName));
        var later = (await Info(ada))!;
        Assert.Equal(won.RedemptionCode, later.OneselfAwardInfo.RedemptionCode);
        Assert.Contains((await Info(ben))!.EntityAwardList, static winner => winner.NickName == "Ada");
        // Another player wins at the same machine, and gets a code of his own.
        await Act(ben, static player => player[CurrencyType.EggCoin] = 2001);
        var other = await Win(ben, next.ActivityId);
        Assert.NotEqual(won.RedemptionCode, other.RedemptionCode);
        // The list may name other winners as well, so only these two are picked out, and sorted
        // because their order doesn't matter here.
        Assert.Equal(
            ["Ada", "Ben"],
            (await Info(ada))!.EntityAwardList.Select(static winner => winner.NickName).Intersect(["Ada", "Ben"]).Order()
        );
        Assert.Equal(won.RedemptionCode, (await Info(ada))!.OneselfAwardInfo.RedemptionCode);
        using var http = new HttpClient();
        // A PNG file begins with the byte 0x89, so the path in PillowImg must lead to a real
        // picture.
        Assert.Equal(0x89, (await http.GetByteArrayAsync(Server.Url + won.PillowImg))[0]);

        // Only the player who has won the code can redeem it, and only once.
        var code = new C_GET_CODE_REWARD { Code = won.RedemptionCode.ToLowerInvariant() };
        // The calls run from left to right. Ben's comes first, and must not use up the code that
        // Ada then redeems. The code is sent in lower case, so case must not matter.
        Assert.Equal((2, 1, 3), (await Redeem(ben), await Redeem(ada), await Redeem(ada)));
        // After the event a letter has the code that wasn't redeemed, which is still valid.
        World.ClockOffset += (await Info(ben))!.EndAt - World.Now;
        // WhenAll keeps the order of the players, so told[0] is Ada's and told[1] is Ben's. Each
        // asks for Info before the letters are read.
        string[] told = await Task.WhenAll(
            ((TestPlayer[])[ada, ben]).Select(async who =>
            {
                await Info(who);
                return await Act(
                    who,
                    static player =>
                        string.Concat(
                            player
                                .Get<MailData>()
                                .Letters.Where(letter => letter.Title == player.Text("Letters/63"))
                                .Select(static letter => letter.Content)
                        )
                );
            })
        );
        Assert.Equal("", told[0]);
        Assert.Contains(other.RedemptionCode, told[1]);
        // Redeem sends this same request object, so the new code takes effect in the next call.
        code.Code = other.RedemptionCode;
        Assert.Equal(1, await Redeem(ben));

        async Task<int> Redeem(TestPlayer who) => (int)(await who.Ask<S_GET_CODE_REWARD>(code)).Reply!.Status;
    }

    /// <summary>
    /// Plays until a try brings a code. Each try must bring some Resource, with or without a code.
    /// The count starts at 0, so the 1902nd try is returned whatever it brought.
    /// </summary>
    private static async Task<S_ACTIVITY_ENTITY_PILLOW_LOTTERY> Win(TestPlayer player, int machine)
    {
        for (int tries = 0; ; tries++)
        {
            var won = (await Play(player, machine, 1)).Reply!;
            Assert.True(won.Resource.CalculateSize() > 0);
            if (won.RedemptionCode != "" || tries > 1900)
            {
                return won;
            }
        }
    }

    private static Task<(S_ACTIVITY_ENTITY_PILLOW_LOTTERY? Reply, int Error)> Play(TestPlayer player, int machine, int isCaught) =>
        player.Ask<S_ACTIVITY_ENTITY_PILLOW_LOTTERY>(new C_ACTIVITY_ENTITY_PILLOW_LOTTERY { ActivityId = machine, AwardStatus = isCaught });

    /// <summary>
    /// Returns the first machine in the list, or null if the list is empty.
    /// </summary>
    private static async Task<ACTIVITY_ENTITY_PILLOW_LIST?> Info(TestPlayer player) =>
        (
            await player.Ask<S_ACTIVITY_ENTITY_PILLOW_INFO>(new C_ACTIVITY_ENTITY_PILLOW_INFO())
        ).Reply!.ActivityEntityPillowList.FirstOrDefault();

    /// <summary>
    /// Connects a player, then sets the name that winners are listed under and the level that
    /// Levels.Of gives for the claw machine.
    /// </summary>
    private async Task<TestPlayer> Enter(string channel, string name)
    {
        var player = await ConnectPlayer(channel);
        await Act(player, each => (each.Data.NickName, each.Data.Level) = (name, Levels.Of(GameFunctionType.ClawMachine)));
        return player;
    }
}
