/*
 * Stacks the server tabs above a field for the device id, which starts with the last account in
 * the preferences and writes edits back there as they are made.
 */
namespace Vantry.Game;

/// <summary>Lets testers choose the server and the device id for the next login.</summary>
public sealed class TestView : UINode
{
    public TestView()
        : base("TestView")
    {
        var device = new InputField(Texts.Get("UI/Login/Device")) { Value = DataFolder.Preferences.GetString(AccountCtrl.LastAccount) }
            .Named(AccountCtrl.LastAccount)
            .Sized(0, 70);
        device.Changed += OnValueChangeInputFiled;
        var servers = new ServerChoice();
        servers.Refresh();
        Add(Ui.Column(servers, device).Stretched());
    }

    private static void OnValueChangeInputFiled(string text)
    {
        // An emptied field leaves the id saved before it in place.
        if (text != "")
        {
            DataFolder.Preferences.Set(AccountCtrl.LastAccount, text);
        }
    }
}
