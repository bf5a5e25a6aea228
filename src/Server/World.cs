using System.Collections.Concurrent;

namespace Vantry.Server;

/// <summary>What is the same for all players: tables, texts, the clock, and how a new island looks.</summary>
internal static class World
{
    public const int Hour = 3600;
    public const int Day = 24 * Hour;

    /// <summary>How many seconds a player's clock may be ahead of the server's.</summary>
    public const int ClockTolerance = 2;

    private static readonly ConcurrentDictionary<string, Dictionary<string, string>> s_Texts = [];
    private static readonly ConcurrentDictionary<Type, object> s_Rows = [];
    private static Tables? s_Tables;
    private static Vantry.Config.DTMap? s_Cloudrow;
    private static string[] s_UnwantedWords = [];
    private static string[] s_Languages = [];
    private static string s_Content = "";

    public static Tables Tables => s_Tables ?? throw new InvalidOperationException("The tables aren't loaded.");

    /// <summary>The cells of the street above the island.</summary>
    public static Vantry.Config.DTMap Cloudrow => s_Cloudrow ?? throw new InvalidOperationException("The tables aren't loaded.");

    public static int Now => (int)(WallClock.UtcNow - DateTime.UnixEpoch).TotalSeconds + ClockOffset + s_ThreadClockOffset;

    /// <summary>When something began, but never later than now. Otherwise a player would wait long after the clock was set back.</summary>
    public static int CapAtNow(int time) => Math.Min(time, Now);

    /// <summary>Whether a pause that began then is over. One that begins in the future counts as over, because the clock was set back.</summary>
    public static bool HasElapsed(int time, int pause) => time > Now || time + pause <= Now + ClockTolerance;

    /// <summary>The current day in this machine's local time. Days are counted from the beginning of 1970.</summary>
    public static int Today => DayOf(Now);

    public static int DayOf(int time) => (WallClock.ToLocal(DateTime.UnixEpoch.AddSeconds(time)).Date - DateTime.UnixEpoch).Days;

    /// <summary>The day with which the week of a day begins.</summary>
    public static int MondayOf(int day) => day - (day + 3) % 7;

    /// <summary>When a day begins, in Unix time.</summary>
    public static int StartOf(int day) =>
        (int)(WallClock.ToUtc(DateTime.SpecifyKind(DateOf(day), DateTimeKind.Unspecified)) - DateTime.UnixEpoch).TotalSeconds;

    public static DateTime DateOf(int day) => DateTime.UnixEpoch.AddDays(day);

    /// <summary>Whether testers may change players and the time.</summary>
    public static bool IsDebug { get; set; }
    public static int ClockOffset { get; set; }

    [ThreadStatic]
    private static int s_ThreadClockOffset;

    /// <summary>Answers a question as of another time, while others go on in theirs.</summary>
    public static T WithClockOffset<T>(int seconds, Func<T> ask)
    {
        s_ThreadClockOffset += seconds;
        try
        {
            return ask();
        }
        finally
        {
            s_ThreadClockOffset -= seconds;
        }
    }

    /// <summary>The special rights of an account.</summary>
    public static object FuncTagOf(Player player) => new { IsOpenGM = IsDebug ? 1 : 0, IsInternal = player.Data.IsStaff ? 1 : 0 };

    public static void Load(string content)
    {
        s_Content = content.TrimEnd(Path.DirectorySeparatorChar);
        s_Tables ??= new Tables(file => File.ReadAllBytes(Path.Combine(content, "Assets/GameMain/ConfigTables/Json", file + ".json")));
        s_Cloudrow ??= s_Tables.ReadMap(
            "Cloudrow",
            File.ReadAllBytes(Path.Combine(content, "Assets/GameMain/ConfigTables/OtherMapData/Json/Cloudrow.json"))
        );
        s_Languages =
        [
            .. Directory.GetFiles(Path.Combine(content, "Texts"), "*.tsv").Select(static file => Path.GetFileNameWithoutExtension(file)),
        ];
        s_UnwantedWords = File.ReadAllText(Path.Combine(content, "Assets/GameMain/SensitiveWords/sensitive.txt"))
            .Split('@', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
    }

    /// <summary>The rows of a file that only the server reads: see content/Server.</summary>
    public static IReadOnlyList<T> Rows<T>() =>
        (IReadOnlyList<T>)
            s_Rows.GetOrAdd(
                typeof(T),
                static type =>
                    new ServerRows().Read<T>(
                        File.ReadAllText(Path.Combine(s_Content + ContentFolder.ServerSuffix, ServerRows.FileOf(type) + ".json"))
                    )
            );

    /// <summary>The language itself if the game has it, otherwise English.</summary>
    public static string LanguageOf(string language) => s_Languages.Contains(language) ? language : "en";

    /// <summary>The texts of a language. For an unknown term it returns the term.</summary>
    public static Func<string, string> TextsIn(string language) => term => AllTextsIn(language).GetValueOrDefault(term, term);

    /// <summary>The texts of a language by their terms.</summary>
    public static IReadOnlyDictionary<string, string> AllTextsIn(string language) =>
        s_Texts.GetOrAdd(
            LanguageOf(language),
            static language =>
            {
                string file = $"Texts/{language}.tsv";
                return File.ReadLines(Path.Combine(s_Content, file))
                    .Concat(File.ReadLines(Path.Combine(s_Content + ContentFolder.ServerSuffix, file)))
                    .Select(static line => line.Split('\t', 2))
                    .GroupBy(static line => line[0])
                    .ToDictionary(static line => line.Key, static line => line.Last()[1].Replace("\\n", "\n", StringComparison.Ordinal));
            }
        );

    public static DRItemDef ItemDefOf(uint configId) =>
        Tables.DTItemDef.GetOrDefault((int)configId) ?? throw new Refused(Refusal.Mismatch, $"There is no item {configId}.");

    /// <summary>The row of anything that stands on a board, including the items of stages.</summary>
    public static IItemRow ItemRowOf(uint configId) => Tables.GetItemRow((int)configId) ?? ItemDefOf(configId);

    /// <summary>Reads the layout of a stage from its file.</summary>
    public static DTStageMap ReadStageMap(string name) =>
        Tables.ReadStageMap(
            name,
            File.ReadAllBytes(Path.Combine(s_Content, "Assets/GameMain/ConfigTables/OtherMapData/Json", name + ".json"))
        );

    /// <summary>Whether a text has no unwanted words, so that others may read it.</summary>
    public static bool IsDecent(string text) => ChatRules.UnwantedIn(text, s_UnwantedWords) == null;

    /// <summary>For tests: changes each new player.</summary>
    internal static Action<Player> OnNewPlayer { get; set; } = static _ => { };

    public static PlayerData NewPlayerData()
    {
        var data = new PlayerData
        {
            NickName = "",
            Level = 1,
            RegisteredAt = Now,
            Setting = new User.USER_SETTING
            {
                IsContinuousMerge = 1,
                IsShowMergeCount = 1,
                IsAutoHarvest = 1,
            },
        };
        var player = new Player(0, data);
        // Given before there is land, so that the gifts wait in the bar instead of lying on the island.
        player.Give(RewardId.Welcome, 1, new RESOURCE());
        player.Island.OpenArea(0, []);
        OnNewPlayer(player);
        return player.GetSaveData();
    }
}
