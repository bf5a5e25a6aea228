using Vantry.Config;

namespace Vantry.Tests.Config;

/// <summary>The tables that the build packed.</summary>
internal static class Content
{
    private static readonly Lazy<Tables> s_Tables = new(() =>
    {
        ConfigDataManager.Instance.ClearConfigData();
        var tables = new Tables(Files(), ConfigDataManager.Instance.FetchConfigData);
        ConfigEnv.Tables = () => tables;
        ConfigDataManager.Instance.UpdateConfigData(tables);
        return tables;
    });

    public static Tables Tables => s_Tables.Value;

    public static Func<string, ReadOnlyMemory<byte>> Files() =>
        file => File.ReadAllBytes(Path.Combine(ContentFolder.Path, $"Assets/GameMain/ConfigTables/Json/{file}.json"));
}
