/*
 * Checks that the rows of a list keep their places while the player acts on them, and that a price
 * button shows whether it can be paid. Expect carries the first test: it reads the names of the
 * rows, runs a deed, reads them again while the form is still open, and then opens the form anew
 * to find another order. NamesIn opens a form and a tab and leaves the reading to Names, which
 * takes the first active list with rows that it finds. Other forms with lists must therefore be
 * out of the way before anything is read.
 */
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>What a list shows, and what it costs.</summary>
public sealed class KeepPlacesTest : PlayTest
{
    private const int c_Baker = 850002;
    private const int c_Letters = 4;
    private const int c_FirstOfClub = 20101;
    /// <summary>
    /// Pause between the answer to the first tap and the second tap at the same point.
    /// </summary>
    private const float c_NextTap = 0.4f;

    [Fact]
    public void Whatever_a_list_shows_stays_where_it_is_while_somebody_taps_there()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 30;
            player[CurrencyType.Diamond] = 5000;
            player[CurrencyType.DonateCoin] = 100;
            player.Give(c_Baker, 1, new CommonMap.RESOURCE());
            for (int i = 0; i < c_Letters; i++)
            {
                Mail.Send(player, 7, [new Goods(1, 70)], null, $"{i}", 2);
            }
        });
        ActOnServer(static player => player.ReportDeed(Condition.Match, ThingId.Shell, 300));
        Expect(
            UIFormId.ShopForm,
            "Looks",
            static () => ShopManager.Instance.C_ACTIVITY_MALL_BUY_PRODUCT(ShopManager.Instance.GetTabData()[0].Product.ProductId, 0, 1)
        );
        Expect(
            UIFormId.MailForm,
            null,
            static () => MailManager.Instance.RequestMailReward(LetterScope.One, MailManager.Instance.mailList[0].MailId, static () => { })
        );
        Expect(
            UIFormId.BattlePassForm,
            "Tasks",
            static () => BattlePassMgr.Instance.C_ACTIVITY_BP_GET_TASK_REWARD(PassRules.Season, PassRules.Daily)
        );
        Expect(
            UIFormId.RoleDressForm,
            null,
            () =>
            {
                Hand.Tap(GameEntry.ConfigTable.Tables.GetItemName(c_Baker));
                Hand.Wait(1);
                Hand.Tap("m_BtnConfirm");
            }
        );
        // The price of a club is added to whatever the earlier deeds left, so their spending
        // doesn't matter. The club has to exist before its shop is opened in the next step.
        ActOnServer(static player =>
        {
            player[CurrencyType.Diamond] += World.Tables.DTGlobalConstant.Data.CreateGuildCost;
            var club = new Club.C_CREATE_CLUB
            {
                Name = "Kettle",
                BadgeId = 1,
                ApplyType = ClubRules.JoinAtOnce,
            };
            Vantry.Server.Feature.Answer(player, MessageTypes.IdOf(club.GetType()), club.ToByteArray());
        });
        Expect(UIFormId.SocialClubExchangeForm, null, static () => ExchangeMgr.Instance.C_GET_STORE_SHOP_BUY(c_FirstOfClub, 3));
        // Some weathers come only at night.
        Expect(
            UIFormId.WeatherSummonForm,
            null,
            static () => WallClock.Skip(TimeSpan.FromHours(12.0 / World.Tables.DTGlobalConstant.Data.TimeRatio))
        );
        Assert.Empty(Errors);
    }

    /// <summary>
    /// With goals A, B and C, claiming A must give A, B, C, D at first, and only a newly opened
    /// page shows three again, without A.
    /// </summary>
    [Fact]
    public void A_claimed_goal_stays_below_the_finger_until_the_page_is_opened_again()
    {
        EnterIslandAfter(static player => player.Data.Level = 20);
        ActOnServer(static player => player.ReportDeed(Condition.Match, ThingId.PetalpipEgg, 300));
        string[] before = NamesIn(UIFormId.GoalPlanTaskForm, "Elves");
        // Taken once, so that the second tap hits the same spot whatever has moved there by then.
        var ready = Hand.ScreenPointOf("BtnReceive");
        Hand.TapImmediately(ready);
        WaitForAnswers();
        Hand.Wait(c_NextTap);
        Hand.TapImmediately(ready);
        Hand.Wait(1);
        string[] after = Names();
        Assert.Equal(before, after[..before.Length]);
        Assert.Equal(before.Length + 1, after.Length);
        GameEntry.UI.CloseUIForm(UIFormId.GoalPlanTaskForm);
        string[] again = NamesIn(UIFormId.GoalPlanTaskForm, "Elves");
        Assert.Equal(before.Length, again.Length);
        Assert.Single(before.Except(again));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_price_is_red_as_long_as_nobody_can_pay_it()
    {
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.Diamond]) = (30, 10));
        GameEntry.UI.OpenUIForm(UIFormId.SocialClubStartForm);
        Hand.Tap(Texts.Get("UI/Guild/StartOne"));
        var button = (TextButton)Hand.WaitForNode("CreateBtn");
        // The condition belongs to the button and is null unless a price has been set.
        Assert.True(button.IsTooDear!());
        // 10 diamonds become 1010 and the price can be paid, then 10 again and it can't.
        foreach (int gained in (int[])[1000, -1000])
        {
            ActOnServer(player =>
            {
                var gains = new CommonMap.RESOURCE();
                player.Give((int)CurrencyType.Diamond, gained, gains);
                // Give changes the player on the server; the push tells the open form about it.
                player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = gains });
            });
            Hand.WaitFor("its colour", () => button.IsTooDear() == gained < 0);
        }

        Assert.Empty(Errors);
    }

    // Whoever opens it again may find another order.
    private void Expect(UIFormId form, string? tab, Action deed)
    {
        string[] before = NamesIn(form, tab);
        deed();
        WaitForAnswers();
        Hand.Wait(2);
        // Names could otherwise read a list in the form that shows the reward.
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
        string[] after = Names();
        GameEntry.UI.CloseUIForm(form);
        string[] again = NamesIn(form, tab);
        GameEntry.UI.CloseUIForm(form);
        Hand.Wait(0.5f);
        // The form is part of both sides so that a failure names it.
        Assert.Equal((form, string.Join('\n', before)), (form, string.Join('\n', after)));
        // Without another order after reopening, the check above would also pass for a deed that
        // changed nothing.
        Assert.NotEqual((form, string.Join('\n', before)), (form, string.Join('\n', again)));
    }

    private string[] NamesIn(UIFormId form, string? tab)
    {
        GameEntry.UI.OpenUIForm(form);
        Hand.WaitForNode($"{form}");
        Hand.Wait(1);
        if (tab != null)
        {
            Hand.Tap(tab);
            Hand.Wait(1);
        }

        return Names();
    }

    /// <summary>
    /// Sorted by key, because the order in which cells are kept needn't be the order of the rows.
    /// Fails if no active list has a row.
    /// </summary>
    private static string[] Names() =>
        [
            .. MiniGamePlayer
                .FindNodes<ListView>()
                .Find(static list => list is { Active: true, Count: > 0 })!
                .Cells.OrderBy(static cell => cell.Key)
                .Select(static cell => NameOf(cell.Value)),
        ];

    /// <summary>
    /// The first text with more than three characters once everything from a bracket on is cut off:
    /// "x3" is passed over, and "Shells (1/3)" counts as "Shells " whatever its progress. A row
    /// without such a text gives an empty name.
    /// </summary>
    private static string NameOf(UINode row)
    {
        List<Text> words = [];
        row.GetAllInChildren(words);
        return words.Select(static text => text.Value.Split('(')[0]).FirstOrDefault(static name => name.Length > 3, "");
    }
}
