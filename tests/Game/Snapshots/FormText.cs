using System.Text.RegularExpressions;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>What a player sees of a form, in words.</summary>
internal static partial class FormText
{
    public const string Gap = " | ";
    private const float c_LineHeight = 30;

    /// <summary>Words, pictures and buttons, line by line, but for times and versions.</summary>
    /// <param name="isWhole">Otherwise without what changes by itself: bars that fill, and red dots.</param>
    public static string Of(UINode? form, bool isWhole = true)
    {
        List<UINode> nodes = [];
        form?.GetAllInChildren(nodes);
        return Of(nodes, isWhole);
    }

    /// <summary>The same with all rows of its lists, in whatever order: they keep their places until it is opened again.</summary>
    public static string WithAllRows(UINode form, bool isWhole = true)
    {
        List<UINode> nodes = [];
        form.GetAllInChildren(nodes);
        string rest = Of(nodes.Where(static node => node.GetInParent<ListView>() == null), isWhole);
        List<string> rows = [];
        foreach (var list in nodes.OfType<ListView>())
        {
            for (int i = 0; i < list.Count; i++)
            {
                list.ScrollToRow(i, 0, 0);
                // Their words are ordered by lines of the screen, which a row meets elsewhere when it has moved.
                rows.Add(string.Join(Gap, Of(list.Cells[i], isWhole).Split(Gap).Order(StringComparer.Ordinal)));
            }

            list.ScrollToRow(0, 0, 0);
        }

        return string.Join('\n', rows.Order(StringComparer.Ordinal).Prepend(rest));
    }

    private static string Of(IEnumerable<UINode> nodes, bool isWhole) =>
        string.Join(
            Gap,
            nodes
                .OrderBy(static node => (int)(-node.Position.Y / c_LineHeight))
                .ThenBy(static node => node.Position.X)
                .Select(node => WithoutTimes(Describe(node, isWhole)))
                .Where(static word => word != "")
        );

    /// <summary>What is there now besides what was known, each as often as it is new.</summary>
    public static IEnumerable<string> FindAdded(string[] known, string[] now)
    {
        List<string> left = [.. now];
        Array.ForEach(known, part => left.Remove(part));
        return left;
    }

    public static string WithoutTimes(string words) => Times().Replace(words, "…");

    private static string Describe(UINode node, bool isWhole) =>
        node switch
        {
            Text text => BeingTyped().Replace(text.Value, "$1"),
            Bar bar => isWhole ? $"{bar.Caption} {bar.FillAmount:0%}" : bar.Caption,
            Image { Sprite: { } sprite } image => $"<{sprite.Name}{(image.IsGray || image.IsSilhouette ? " grey" : "")}>",
            Toggle { IsOn: true } => $"[{node.Name} on]",
            Button { IsEnabled: false } => $"[{node.Name} off]",
            TextButton button => $"[{node.Name}{(button.Color == Theme.Off ? " grey" : "")}]",
            Button => $"[{node.Name}]",
            RedDot => !isWhole ? "" : "!",
            _ => "",
        };

    // The rest of it is there already, but can't be seen yet.
    [GeneratedRegex(@"<color=#00000000>(.*?)</color>", RegexOptions.Singleline)]
    private static partial Regex BeingTyped();

    [GeneratedRegex(@"\d+\.\d+\.\d+|\d+:\d\d(:\d\d)?|(\d+ ?(d|h|min|m|s)(?![a-z]) ?)+")]
    private static partial Regex Times();
}
