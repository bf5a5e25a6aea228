/*
 * Plays through the question for an identity number at the start of the game, and tries the check
 * of such numbers by itself. The first test works through a static switch, which has to be on
 * before its game starts and off again when it ends.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Where the law wants to know who plays, nobody comes to the island without having told.</summary>
public sealed class MinorsTest : PlayTest
{
    private const string c_GrownUp = "11010519491231002X";

    [Fact]
    public void Only_those_play_who_are_known()
    {
        MinorProtection.IsOn = true;
        try
        {
            StartGame();
            Agree();
            Hand.Wait(1);
            // Ends in a letter other than X, so it is refused with a dialog, and no connection is
            // made for it.
            Answer("11010519491231002A");
            Hand.WaitFor("a word about the number", static () => GameEntry.UI.HasUIForm(UIFormId.DialogForm));
            GameEntry.UI.CloseUIForm(UIFormId.DialogForm);
            Hand.Wait(1);
            Assert.False(GameEntry.WebSocket.IsConnected);
            Answer(c_GrownUp);
            Hand.WaitForIsland();
            // From now on the server knows. A tap beside the notice leads on, too.
            StartGame();
            Hand.WaitForNode("BtnConfirm");
            Hand.Wait(1);
            Hand.Tap("0.5,0.05");
            Hand.WaitForIsland();
        }
        finally
        {
            // The switch outlives this test, so it is turned back even if a wait or an assertion
            // fails.
            MinorProtection.IsOn = false;
        }
    }

    /// <summary>
    /// The numbers tell apart a small x for a large one, a last character that doesn't fit (1 for
    /// X), the 30th of February as a date, and 16 characters instead of 18.
    /// </summary>
    [Theory]
    [InlineData(c_GrownUp, true)]
    [InlineData("11010519491231002x", true)]
    [InlineData("110105194912310021", false)]
    [InlineData("11010519490230002X", false)]
    [InlineData("1101051949123100", false)]
    public void A_number_has_to_add_up(string number, bool isOne) => Assert.Equal(isOne, IDCardValidator.Validate(number));

    private void Agree()
    {
        Hand.WaitForNode("BtnConfirm");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
    }

    private void Answer(string number)
    {
        ((Vantry.Engine.InputField)Hand.WaitForNode("nameInput")).Value = "T";
        ((Vantry.Engine.InputField)Hand.WaitForNode("idInput")).Value = number;
        Hand.Tap("Confirm");
    }
}
