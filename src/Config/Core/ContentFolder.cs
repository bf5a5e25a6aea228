namespace Vantry.Config;

/// <summary>Where the build packed the game's content: beside the program, or in the checkout that it was built in.</summary>
public static class ContentFolder
{
    /// <summary>Follows the name of the folder: what only the server reads lies beside it.</summary>
    public const string ForServer = ".server";

    private const string c_List = "resources.json";

    private static readonly Lazy<string> s_Path = new(Find);

    public static string Path => s_Path.Value;

    private static string Find()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
        {
            foreach (string below in (ReadOnlySpan<string>)["content", "artifacts/content"])
            {
                string path = System.IO.Path.Combine(folder.FullName, below);
                if (File.Exists(System.IO.Path.Combine(path, c_List)))
                {
                    return path;
                }
            }
        }
        throw new DirectoryNotFoundException("The game's content isn't there. Building the program packs it into artifacts/content.");
    }
}
