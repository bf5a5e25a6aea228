namespace Vantry.Engine;

/// <summary>The folder of the files that the program writes, which belong to this user alone.</summary>
public static class DataFolder
{
    private static KeyValueStore? s_Prefs;
    private static KeyValueStore? s_Settings;
    private static CredentialStore? s_Credentials;

    public static string Root { get; private set; } =
        Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
            "Vantry"
        );

    /// <summary>Preferences of this device.</summary>
    public static KeyValueStore Preferences => s_Prefs ??= new KeyValueStore(Path.Combine(Root, "prefs.json"));

    public static KeyValueStore Settings => s_Settings ??= new KeyValueStore(Path.Combine(Root, "settings.json"));

    /// <summary>The logins, which nobody else may read.</summary>
    public static CredentialStore Credentials => s_Credentials ??= new CredentialStore(Root);

    /// <summary>Uses another folder, as tests and second players do.</summary>
    public static void UseFolder(string folder)
    {
        Root = Path.GetFullPath(folder);
        if (!OperatingSystem.IsWindows())
        {
            // The key to the logins lies here. A folder that exists keeps its rights.
            Directory.CreateDirectory(Root, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        }

        s_Prefs = null;
        s_Settings = null;
        s_Credentials = null;
    }
}
