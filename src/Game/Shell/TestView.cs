namespace Vantry.Game;

/// <summary>Lets testers choose the server and the device id for the next login.</summary>
public sealed class TestView : UINode
{
    private const string c_Device = "IDInputFiled";

    public TestView() : base("TestView")
    {
        var device = new InputField(Texts.Get("UI/Login/Device")) { Value = DataFolder.Prefs.GetString(c_Device) }.Named(c_Device).Sized(0, 70);
        device.Changed += OnValueChangeInputFiled;
        var servers = new ServerChoice();
        servers.Refresh();
        Add(Ui.Column(servers, device).Over());
    }

    private static void OnValueChangeInputFiled(string text)
    {
        if (text != "")
        {
            DataFolder.Prefs.Set(c_Device, text);
        }
    }
}
