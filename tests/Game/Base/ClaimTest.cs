/*
 * Checks that Claim sends no second request while the first is unanswered, and that the server
 * pays for a letter once.
 */
using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class ClaimTest : PlayTest
{
    [Fact]
    public void A_second_tap_asks_nothing_until_the_first_is_answered()
    {
        StartGameAfter(static player => Vantry.Server.Mail.Send(player, 1));
        Hand.WaitForIsland();
        int diamonds = UserDataManager.Instance.GetDiamond();
        int refused = 0;
        string letter = "";
        // The letter's ID is known only from the server's reply; until then the empty string means
        // that it hasn't come.
        Scope.Program.Ask(new C_GET_MAIL_INFO(), (S_GET_MAIL_INFO reply) => letter = reply.UserMailData[0].MailId);
        Hand.WaitFor("the letter", () => letter != "");
        bool Take() =>
            Scope.Program.Claim<S_GET_MAIL_REWARD>(new C_GET_MAIL_REWARD { Type = 1, MailId = letter }, onFailed: () => refused++);
        // The three calls run in order within one frame, so the last two meet an open request and
        // return false.
        Assert.Equal([true, false, false], [Take(), Take(), Take()]);
        Hand.WaitFor(
            "the gift",
            () => UserDataManager.Instance.GetDiamond() == diamonds + 10 && GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm)
        );
        // After the answer a claim goes out again. Now the server refuses it, and the diamonds
        // stay at 10 more.
        Assert.True(Take());
        Hand.WaitFor("the refusal", () => refused == 1);
        Assert.Equal(diamonds + 10, UserDataManager.Instance.GetDiamond());
        Assert.Equal("Mine", Ui.Box().Named("Mine").As(out UINode _).Name);
    }
}
