using System.Globalization;

namespace Vantry.Packing;

/// <summary>Checks the lists of items and elves for things that can't be drawn, before the painters read them.</summary>
internal static class PictureCheck
{
    public static void Run(string content, Problems problems)
    {
        string pictures = Path.Combine(content, "Pictures");
        Try("elves.tsv", static look => ElfDress.Parse(look));
        Try("clothes.tsv", static look => _ = Clothes.PartsOf(look).Count(), "can't be worn");
        foreach (
            var twice in ((string[])["items.tsv", "ui.tsv", "elves.tsv", "clothes.tsv"])
                .SelectMany(file => Tsv.Read(Path.Combine(pictures, file)))
                .GroupBy(static row => (row.File, row["name"]))
                .SelectMany(static rows => rows.Skip(1))
        )
        {
            Tell(twice, "name", "stands there twice");
        }

        var houses = Tsv.Read(Path.Combine(pictures, "houses.tsv")).Select(house => house["name"]).ToHashSet();
        foreach (var item in Tsv.Read(Path.Combine(pictures, "items.tsv")))
        {
            if (!int.TryParse(item["rank"], NumberStyles.Integer, CultureInfo.InvariantCulture, out _))
            {
                Tell(item, "rank", "is no rank");
            }

            string name = item["name"];
            string picture = item["picture"];
            if (picture == "painted" ? !Decorations.All.ContainsKey(name) : picture == "house" && !houses.Contains(name))
            {
                Tell(item, "picture", $"has no drawing for {name}");
            }
            else if (picture is not ("painted" or "house") && Colors.Parse(item["tint"]) == null)
            {
                Tell(item, "tint", "is no colour");
            }
        }

        void Try(string file, Action<string> read, string? fault = null)
        {
            foreach (var row in Tsv.Read(Path.Combine(pictures, file)))
            {
                try
                {
                    read(row["look"]);
                }
                catch (Exception error) when (error is FormatException or OverflowException or IndexOutOfRangeException)
                {
                    Tell(row, "look", fault ?? error.Message);
                }
            }
        }

        void Tell(TsvRow row, string column, string fault) =>
            problems.Add($"{row.File}:{row["name"]}:{column}", $"'{row[column]}' {fault}.");
    }
}
