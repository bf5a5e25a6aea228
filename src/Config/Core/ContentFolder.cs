namespace Vantry.Config;

/// <summary>Finds the packed content of the game: beside the program, or in the source folder where it was built.</summary>
public static class ContentFolder
{
    /// <summary>The folder that only the server reads has the name of the content folder with this suffix.</summary>
    public const string ServerSuffix = ".server";

    private const string c_ResourceList = "resources.json";

    private static readonly Lazy<string> s_Path = new(Find);

    public static string Path => s_Path.Value;

    private static string Find()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
        {
            foreach (string below in (ReadOnlySpan<string>)["content", "artifacts/content"])
            {
                string path = System.IO.Path.Combine(folder.FullName, below);
                if (File.Exists(System.IO.Path.Combine(path, c_ResourceList)))
                {
                    return path;
                }
            }
        }

        throw new DirectoryNotFoundException(
            "The game's files aren't beside the program. Please unpack the whole folder first, and start the game in there."
        );
    }
}
