using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class LoginFormTest : PlayTest
{
    [Fact]
    public void Testers_play_under_any_name()
    {
        EnterIsland();
        int owner = UserDataManager.Instance.GetUserId();
        Game.AsksWhoPlays = true;
        int tester = LogIn("secret");
        Assert.NotEqual(owner, tester);
        Assert.Equal(tester, LogIn("secret"));
        // A wrong password leads back to the form, which remembers how the tester came in last.
        StartGame();
        Assert.True(((Switch)Hand.WaitForNode("m_toggleType")).IsOn);
        Type("wrong");
        Hand.Wait(1);
        Assert.True(((TextButton)Hand.WaitForNode("m_BtnLogin")).IsEnabled);
        StartGame();
        Assert.True(((Switch)Hand.WaitForNode("m_toggleType")).IsOn);
        Type("secret");
        Hand.WaitForIsland();
        Assert.DoesNotContain("secret", File.ReadAllText(Path.Combine(Folder, "prefs.json")));
    }

    [Fact]
    public void Another_server_can_be_chosen_when_one_is_gone()
    {
        Game.AsksWhoPlays = true;
        StartGame();
        Hand.WaitForNode("LoginForm");
        Hand.Wait(1);
        Hand.Tap("cehua_ServerTog");
        Type("secret");
        Hand.WaitForNode("DialogForm");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitForNode("LoginForm");
        Hand.Wait(1);
        Hand.Tap("Test_ServerTog");
        Type("secret");
        Hand.WaitForIsland();
    }

    [Fact]
    public void The_keyboard_alone_leads_in()
    {
        Game.AsksWhoPlays = true;
        StartGame();
        ((Switch)Hand.WaitForNode("m_toggleType")).IsOn = true;
        Hand.Wait(0.5f);
        Hand.Tap("IDInputFiled");
        Hand.Type("Tester");
        Hand.Press(Key.Tab);
        Hand.Type("secret");
        Assert.Equal(
            ("Tester", "secret"),
            (((InputField)Hand.WaitForNode("IDInputFiled")).Value, ((InputField)Hand.WaitForNode("PasswordInputFiled")).Value)
        );
        Hand.Press(Key.Enter);
        Hand.WaitForIsland();
    }

    private int LogIn(string password)
    {
        StartGame();
        Type(password);
        Hand.WaitForIsland();
        return UserDataManager.Instance.GetUserId();
    }

    private void Type(string password)
    {
        var byName = (Switch)Hand.WaitForNode("m_toggleType");
        byName.IsOn = true;
        Hand.Wait(0.5f);
        Write("IDInputFiled", "Tester");
        Write("PasswordInputFiled", password);
        Hand.Tap("m_BtnLogin");
    }

    private void Write(string field, string text)
    {
        ((InputField)Hand.WaitForNode(field)).Value = "";
        Hand.Tap(field);
        Hand.Type(text);
        Hand.Wait(0.2f);
    }
}
