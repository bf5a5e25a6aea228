namespace Vantry.Packing;

/// <summary>Builds the tables and texts, and checks their references to each other and to pictures and sounds.</summary>
internal static class WorldBuilder
{
    public static void Build(string content, HashSet<string> assets, Output output, Problems problems)
    {
        var texts = new TextBuilder(Path.Combine(content, "Texts"), problems);
        texts.Write(output);
        string folder = Path.Combine(content, "Tables");
        assets.UnionWith(
            Directory.EnumerateFiles(Path.Combine(folder, "Maps"), "*.txt").Select(file => $"Maps/{Path.GetFileNameWithoutExtension(file)}")
        );
        var checks = new RowChecks(folder, problems);
        var constants = new TableBuilder(folder, output, checks, problems).Build();
        checks.CheckReferences(constants, texts, assets);
        string server = Path.Combine(content, "Server");
        if (Directory.Exists(server))
        {
            ServerBuilder.Build(server, texts, checks, assets, output.ForServer, problems);
        }
    }
}
