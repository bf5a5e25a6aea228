/*
 * Drives the sharing features through the game's own forms and checks the pictures, messages and
 * currency that come of them. The tests enter an island through PlayTest, tap nodes by name with
 * Hand, and read the outcome from the shared game managers. Pictures are compared with a capture
 * of the display at single pixels, to prove that a node is missing from them. Answers and
 * animations take frames, so a wait stands between a tap and the check that depends on it.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class SharingTest : PlayTest
{
    private const int c_Anything = 10203;
    private const int c_Gold = 1;

    protected override bool HasElves => true;

    [Fact]
    public void A_picture_of_a_form_is_kept_and_pays_once()
    {
        EnterIsland();
        // Add returns false for a path that is already in the set, so the second picture fails the
        // test if it is written to the path of the first.
        HashSet<string> kept = [];
        int gold = UserDataManager.Instance.GetCurrencyOrProps(c_Gold);
        for (int i = 0; i < 2; i++)
        {
            var form = Hand.Open(UIFormId.UserInfoForm);
            GameEntry.UISubView.OpenUISubView(UISubViewId.ShareView, new ShareParam(form, c_Anything, []));
            Hand.Wait(1);
            Hand.Tap("BtnShare");
            Hand.Wait(1);
            using var picture = SKBitmap.Decode(GameEntry.ToolsManager.savePath);
            Assert.Equal((Screen.Width, Screen.Height), (picture.Width, picture.Height));
            Assert.True(kept.Add(GameEntry.ToolsManager.savePath));
            // The way out and the pencil are no part of the picture.
            using var seen = SKBitmap.FromImage(Display.Capture());
            foreach (string button in (string[])["BtnClose", "BtnModifyNickName"])
            {
                var place = Hand.ScreenPointOf(button);
                // The Y of a screen point grows upwards while the rows of a bitmap count from the
                // top. With a height of 1000, a Y of 900 is row 100.
                Assert.NotEqual(
                    seen.GetPixel((int)place.X, Screen.Height - (int)place.Y),
                    picture.GetPixel((int)place.X, Screen.Height - (int)place.Y)
                );
            }

            // The sum from before the loop is used in both rounds: the first share brings 50, and
            // after the second it is still gold + 50.
            Hand.WaitFor("its pay", () => UserDataManager.Instance.GetCurrencyOrProps(c_Gold) == gold + 50);
            GameEntry.UI.CloseUIForm(UIGroupId.Default);
            Hand.Wait(1);
        }

        Assert.All(kept, static path => Assert.True(File.Exists(path)));
        // Whoever has told a friend sees the page again, and the words themselves where they couldn't be copied.
        foreach (bool isCopied in (bool[])[false, true])
        {
            string words = "";
            // The getter returns "" while isCopied is false, as if copying had failed, but words
            // still keeps the text that the game tried to copy.
            InputField.Clipboard = (() => isCopied ? words : "", text => words = text);
            var page = Hand.Open(UIFormId.UserInfoForm);
            GameEntry.UISubView.OpenUISubView(UISubViewId.ShareView, new ShareParam(page, c_Anything, []));
            Hand.Wait(1);
            Hand.Tap("BtnWxShare");
            Hand.Tap("BtnConfirm");
            Hand.WaitFor("the page alone", () => page.GetInChildren<ShareView>() == null);
            Hand.WaitForNode(isCopied ? "Copied." : words);
            GameEntry.UI.CloseUIForm(UIGroupId.Default);
            Hand.Wait(1);
        }
    }

    [Fact]
    public void Messages_get_into_no_picture()
    {
        EnterIsland();
        var form = Hand.Open(UIFormId.UserInfoForm);
        Hand.Wait(1);
        TipsForm.ShowMessage("MMMMMMMMMMMM");
        Hand.Wait(0.5f);
        var place = Hand.ScreenPointOf("Toast");
        using var seen = SKBitmap.FromImage(Display.Capture());
        SKBitmap? kept = null;
        // The picture comes through a callback, so kept stays null until then. It is copied into a
        // bitmap of its own there.
        ToolsManager.Capture(form, picture => kept = SKBitmap.FromImage(picture));
        Hand.WaitFor("the picture", () => kept != null);
        Assert.NotEqual(
            seen.GetPixel((int)place.X, Screen.Height - (int)place.Y),
            kept!.GetPixel((int)place.X, Screen.Height - (int)place.Y)
        );
        // It is still there.
        Hand.WaitForNode("Toast");
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData("UI/Share/Keep", false)]
    [InlineData("UI/Share/All", true)]
    public void The_card_of_an_elf_makes_way_for_what_showing_it_brings(string way, bool isAsked)
    {
        const int petalpip = 100502;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 2;
            Vantry.Server.Elves.Add(player, petalpip, new CommonMap.RESOURCE());
        });
        GameEntry.UI.OpenUIForm(UIFormId.DiscoverNewElfForm, GameEntry.ConfigTable.Tables.DTElfConfig[petalpip]);
        Hand.Wait(1);
        var card = Hand.WaitForNode("m_Card");
        Hand.Tap("BtnShare");
        Hand.Tap(Texts.Get(way));
        if (!isAsked)
        {
            // Without the page or the island behind it.
            Hand.WaitFor("the picture", static () => File.Exists(GameEntry.ToolsManager.savePath));
            using var picture = SKBitmap.Decode(GameEntry.ToolsManager.savePath);
            // The size of the card is in UI units, and UIScale turns it into pixels.
            Assert.Equal(card.Size * Screen.UIScale, new System.Numerics.Vector2(picture.Width, picture.Height));
        }
        else
        {
            // The question lies above the card, which waits for the answer.
            Hand.Wait(4);
            Hand.Tap("BtnConfirm");
        }

        // Both ways end alike: the reward shows and the form with the card has closed.
        Hand.WaitForNode(nameof(RewardInfoForm));
        Hand.Wait(0.5f);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.DiscoverNewElfForm));
        Assert.Empty(Errors);
    }
}
