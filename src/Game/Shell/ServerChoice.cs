/*
 * Builds a row of tabs in one toggle group, where a tab's place in the table is the index that is
 * saved as a preference and turned into the socket's address. Reordering the table therefore
 * changes which server a saved number means. Refresh marks the saved choice, clamped to the table.
 */
namespace Vantry.Game;

/// <summary>Buttons for the servers that testers can choose.</summary>
public sealed class ServerChoice : UINode
{
    private static readonly (string Name, string Term)[] s_Servers =
    [
        ("Test_ServerTog", "UI/Login/Server/Test"),
        ("Pre_Release_ServerTog", "UI/Login/Server/Staging"),
        ("Formal_ServerTog", "UI/Login/Server/Live"),
        ("cehua_ServerTog", "UI/Login/Server/Design"),
    ];

    private readonly Tab[] toggles;

    public ServerChoice()
        : base("m_ObjServerPart")
    {
        Preferred = new Vector2(0, 64);
        var group = new ToggleGroup();
        var row = Add(Ui.Row().Stretched());
        toggles =
        [
            .. s_Servers.Select(server =>
                row.Add(
                    new Tab(Texts.Get(server.Term)) { Group = group }
                        .Named(server.Name)
                        .Flexible()
                )
            ),
        ];
        for (int i = 0; i < toggles.Length; i++)
        {
            // Each handler needs its own copy, because the closures would share the loop variable
            // and all see its final value, toggles.Length.
            int index = i;
            toggles[i].Changed += isOn => OnToggleClick(index, isOn);
        }
    }

    /// <summary>Selects the server that this device uses.</summary>
    public void Refresh() => toggles[Math.Clamp(PackageConfigurationManager.TestServerIndex, 0, toggles.Length - 1)].SetSilently(true);

    private static void OnToggleClick(int index, bool isOn)
    {
        // A tab that goes off must not save its index over that of the tab that goes on.
        if (isOn)
        {
            DataFolder.Preferences.Set("ServerTog", index);
            GameEntry.WebSocket.m_address = AccountCtrl.GetAddress(index);
        }
    }
}
