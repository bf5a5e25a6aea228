namespace Vantry.Server;

/// <summary>The rules by which everybody plays, and how a new island looks.</summary>
internal static class World
{
    private static Tables? s_Tables;

    public static Tables Tables => s_Tables ?? throw new InvalidOperationException("The tables aren't loaded.");
    public static int Now => (int)DateTimeOffset.UtcNow.ToUnixTimeSeconds();

    public static void Load(string content) =>
        s_Tables ??= new Tables(file => File.ReadAllBytes(Path.Combine(content, "Assets/GameMain/ConfigTables/Json", file + ".json")));

    public static DRItemDef ItemOf(uint configId) => Tables.DTItemDef.GetOrDefault((int)configId) ?? throw new Refused(Refused.Mismatch, $"There is no item {configId}.");

    public static PlayerData NewPlayer()
    {
        var data = new PlayerData { NickName = "", Level = 1, RegisteredAt = Now, Setting = new User.USER_SETTING
        {
            IsContinuousMerge = 1, IsShowMergeCount = 1, IsAutoHarvest = 1, IsMagnet = 1, IsStorage = 1
        } };
        foreach (var (type, amount) in (ReadOnlySpan<(CurrencyType, int)>)[(CurrencyType.Gold, 200), (CurrencyType.Wood, 60), (CurrencyType.Diamond, 20), (CurrencyType.Power, 30)])
        {
            data.Amounts[(int)type] = amount;
        }
        new Player(0, data).OpenArea(0, []);
        return data;
    }
}
