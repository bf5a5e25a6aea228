/*
 * Reports texts, pictures, effects, constants and sounds that nothing seems to use, and coins that
 * are spent but not given. The constructor collects the evidence: ReadCode takes string literals
 * and member names from the source, ReadTable takes texts and certain numbers from the JSON files.
 * Report then compares the content's names with it. IsUsed, MatchesPattern and IsWord call one
 * another to decide whether a name could be put together from known words. Answers are cached in
 * m_Known, so no evidence may be added once Report has begun.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Vantry.Config;

namespace Vantry.Packing;

/// <summary>
/// Finds content that neither code nor tables ask for. They may put names together of words that stand somewhere: <c>$"Pack/{id}"</c> asks for "Pack/7",
/// and if there is a "Coins", for "Pack/Coins", too. Of coins it finds those that are asked for, but come from nowhere.
/// </summary>
internal sealed partial class UnusedContent
{
    /// <summary>
    /// Stands in a pattern for a part that is known only when the program runs.
    /// </summary>
    private const char c_Gap = '\0';
    private const string c_Effects = "Effects.json";

    private readonly HashSet<string> m_Words = [];
    /// <summary>
    /// Holds three kinds of entries: ".Name" for a member, "SoundId.Name" for a sound named in
    /// code, and "Audio:12" for a sound that a table plays by its number.
    /// </summary>
    private readonly HashSet<string> m_Members = new(StringComparer.OrdinalIgnoreCase);
    private readonly HashSet<string> m_Patterns = [];
    private readonly HashSet<int> m_Prices = [];
    private readonly HashSet<int> m_Rewards = [];
    private readonly Dictionary<string, bool> m_Known = [];
    private readonly string m_Content;

    /// <param name="packed">The folder with the packed tables, whose rows have all their columns.</param>
    public UnusedContent(string content, string packed, string code)
    {
        m_Content = content;
        foreach (
            string file in Directory
                .EnumerateFiles(code, "*.cs", SearchOption.AllDirectories)
                .Where(static file => !file.Split(Path.DirectorySeparatorChar).Contains("obj"))
        )
        {
            ReadCode(File.ReadAllText(file));
        }

        foreach (
            string file in ((string[])[content, packed]).SelectMany(static folder =>
                Directory.EnumerateFiles(folder, "*.json", SearchOption.AllDirectories)
            )
        )
        {
            // The column Name of the effects file defines the effects. If it were read as a use,
            // each effect would ask for itself.
            ReadTable(File.ReadAllBytes(file), Path.GetFileName(file) == c_Effects ? "Name" : "");
        }
    }

    public void Report(Problems problems)
    {
        foreach (string folder in (ReadOnlySpan<string>)["Texts", "Server/Texts"])
        {
            foreach (string file in Directory.EnumerateFiles(Path.Combine(m_Content, folder), "*.tsv"))
            {
                string category = Path.GetFileNameWithoutExtension(file);
                Names(Path.GetFileName(file), Tsv.Read(file).Select(static row => row["key"]), key => IsUsed($"{category}/{key}"));
            }
        }

        Names("ui.tsv", Tsv.Read(Path.Combine(m_Content, "Pictures/ui.tsv")).Select(static row => row["name"]), IsUsed);
        Names(c_Effects, Rows(c_Effects).Select(static row => $"{row["Name"]}"), name => IsUsed(name) || IsUsed($"Effect/{name}"));
        // Underscores and case don't count: a column MAX_LEVEL is used if the code has ".MaxLevel"
        // somewhere.
        Names(
            "GlobalConstant.json",
            Rows("Tables/GlobalConstant.json").SelectMany(static row => row).Select(static column => column.Key),
            column => m_Members.Contains("." + column.Replace("_", "", StringComparison.Ordinal))
        );
        // Coins that are no reward in any table may be given by code, which then names them.
        foreach (
            var coin in m_Prices.Except(m_Rewards).Select(static id => (CurrencyType)id).Where(coin => !m_Members.Contains($".{coin}"))
        )
        {
            problems.Add($"ItemCurrencyDef.json:{coin}", "things cost it, but nobody gives it.");
        }

        // "story-2" and "coin-2" are heard with the first of their kind.
        var heard = Rows("Tables/Sound.json")
            .Select(static row => (Id: $"{row["Id"]}", Name: $"{row["AssetName"]}"))
            .Where(row =>
                m_Members.Contains("SoundId." + row.Name.Replace("-", "", StringComparison.Ordinal))
                || m_Members.Contains("Audio:" + row.Id)
            )
            .Select(static row => WithoutNumber(row.Name))
            .ToHashSet();
        Names("Sound.json", Rows("Tables/Sound.json").Select(static row => $"{row["AssetName"]}"), IsHeard);
        Names(
            "Sounds",
            Directory
                .EnumerateFiles(Path.Combine(m_Content, "Sounds"), "*.ogg")
                .Select(static file => Path.GetFileNameWithoutExtension(file)),
            IsHeard
        );

        bool IsHeard(string sound) => heard.Contains(WithoutNumber(sound));

        void Names(string place, IEnumerable<string> names, Func<string, bool> isAsked)
        {
            foreach (string name in names.Where(name => !isAsked(name)))
            {
                problems.Add($"{place}:{name}", "nobody asks for it.");
            }
        }

        IEnumerable<JsonObject> Rows(string file) =>
            (RelaxedJson.Read(Path.Combine(m_Content, file), problems) as JsonArray ?? []).Select(static row => row!.AsObject());
    }

    /// <summary>
    /// Cuts the last number and the separators before it: "coin-2" gives "coin", "Item/12/3" gives
    /// "Item/12". A name without a number at its end loses just trailing separators.
    /// </summary>
    private static string WithoutNumber(string name) => name.TrimEnd("0123456789").TrimEnd("/_-").ToString();

    private void ReadCode(string code)
    {
        foreach (Match text in Literal().Matches(code))
        {
            string written = text.Groups["text"].Value;
            // Texts inside a hole are words of their own: $"Pack/{(big ? "Big" : "Small")}" adds
            // Big and Small.
            foreach (Match inner in Inner().Matches(written))
            {
                m_Words.Add(inner.Groups[1].Value);
            }

            m_Words.Add(written);
            string pattern = Hole().Replace(written, $"{c_Gap}");
            // A text joined with + has a gap on that side, so "Pack/" + id gives the same pattern
            // as $"Pack/{id}". A text that ends with a slash gets a gap even without a +, since
            // something is expected to follow.
            pattern =
                $"{(text.Groups["before"].Success ? c_Gap : "")}{pattern}{(text.Groups["after"].Success || pattern.EndsWith('/') ? c_Gap : "")}";
            if (pattern.Contains(c_Gap) && MeaningfulText().IsMatch(pattern))
            {
                m_Patterns.Add(pattern);
            }
        }

        foreach (Match member in Member().Matches(code))
        {
            m_Members.Add(member.Value);
            // Member names are words too, because an enumeration's member can fill a gap by its
            // name.
            m_Words.Add(member.Groups[1].Value);
        }
    }

    private void ReadTable(ReadOnlySpan<byte> json, string ownName)
    {
        var reader = new Utf8JsonReader(
            json,
            new JsonReaderOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true }
        );
        string column = "";
        // How deep the column with rewards lies that is being read. There a list begins with what it gives.
        int rewards = int.MaxValue;
        // True while the token just after the start of a list is handled.
        bool isFirst = false;
        for (; reader.Read(); isFirst = reader.TokenType == JsonTokenType.StartArray)
        {
            if (reader.TokenType == JsonTokenType.PropertyName)
            {
                column = reader.GetString()!;
                // Properties deeper than the reward column leave the mark alone; the next one at
                // its depth or above sets it anew.
                if (reader.CurrentDepth <= rewards)
                {
                    rewards =
                        column == "Prizes"
                        || column.Contains("Reward", StringComparison.Ordinal) && !column.EndsWith("Group", StringComparison.Ordinal)
                            ? reader.CurrentDepth
                            : int.MaxValue;
                }
            }
            else if (reader.TokenType == JsonTokenType.String && column != ownName)
            {
                string text = reader.GetString()!;
                m_Words.Add(text);
                // One text can list several names, so "a,b;c" adds a, b and c besides the whole.
                m_Words.UnionWith(text.Split(',', ';'));
            }
            else if (reader.TokenType == JsonTokenType.Number && column.EndsWith("Audio", StringComparison.Ordinal))
            {
                m_Members.Add($"Audio:{reader.GetInt32()}");
            }
            else if (reader.TokenType == JsonTokenType.Number && column == "CostCurrency")
            {
                m_Prices.Add(reader.GetInt32());
            }
            else if (
                reader.TokenType == JsonTokenType.Number
                && reader.CurrentDepth > rewards
                && (isFirst || column == "ID")
                && reader.TryGetInt32(out int gift)
            )
            {
                m_Rewards.Add(gift);
            }
        }
    }

    // What is numbered is asked for by its name without the number.
    private bool IsUsed(string name)
    {
        if (!m_Known.TryGetValue(name, out bool isAsked))
        {
            string series = WithoutNumber(name);
            // The slash keeps a bare category from vouching for its entries: "Item/Coin_2" is used
            // if "Item/Coin" is, but "Pack/7" isn't used just because "Pack" is a word.
            isAsked =
                m_Words.Contains(name)
                || m_Patterns.Any(pattern => MatchesPattern(pattern, name))
                || series != name && series.Contains('/') && IsUsed(series);
            m_Known[name] = isAsked;
        }

        return isAsked;
    }

    // Whether words can fill the gaps of the pattern so that it becomes this name.
    private bool MatchesPattern(ReadOnlySpan<char> pattern, ReadOnlySpan<char> name)
    {
        int gap = pattern.IndexOf(c_Gap);
        if (gap < 0)
        {
            return pattern.SequenceEqual(name);
        }

        if (!name.StartsWith(pattern[..gap]))
        {
            return false;
        }

        // A gap takes at least one character, so the search starts one behind it and tries longer
        // fillings in turn.
        for (int end = gap + 1; end <= name.Length; end++)
        {
            // The rest of the pattern must be tested first. A pattern has at least two letters of
            // its own, so once the rest fits, the filling is shorter than the name and the
            // recursion ends. The other way round, IsWord could be asked about the whole name
            // again, which isn't in m_Known yet, and would go on without end.
            if (MatchesPattern(pattern[(gap + 1)..], name[end..]) && IsWord(name[gap..end].ToString()))
            {
                return true;
            }
        }

        return false;
    }

    /// <summary>
    /// A filling is a used name, a number, or several of these joined by slashes: "7/Coins" passes
    /// if "Coins" is used.
    /// </summary>
    private bool IsWord(string text) =>
        IsUsed(text) || text.Length > 0 && text.All(char.IsAsciiDigit) || text.Contains('/') && text.Split('/').All(IsWord);

    /// <summary>
    /// A hole may contain quoted texts, so that the literal doesn't end at the first inner quote.
    /// Escaped quotes and doubled braces are passed over as well.
    /// </summary>
    [GeneratedRegex("""(?<before>\+\s*)?\$?"(?<text>(?:[^"\\{\n]|\\.|\{\{|\{(?:[^{}"\n]|"[^"\n]*")*\}|\{)*)"(?<after>\s*\+)?""")]
    private static partial Regex Literal();

    [GeneratedRegex("\"([^\"]*)\"")]
    private static partial Regex Inner();

    /// <summary>
    /// Neighbouring holes such as "{a}{b}" become a single gap, because two would demand at least
    /// two characters.
    /// </summary>
    [GeneratedRegex("""(\{([^{}"]|"[^"]*")*\})+""")]
    private static partial Regex Hole();

    // A pattern that is hardly more than gaps would fit everything.
    [GeneratedRegex("[A-Za-z]{2}")]
    private static partial Regex MeaningfulText();

    // Whoever asks for a coin's picture doesn't give that coin.
    [GeneratedRegex(@"(?:SoundId)?\.(\w+)\b(?!\.Picture\b)")]
    private static partial Regex Member();
}
