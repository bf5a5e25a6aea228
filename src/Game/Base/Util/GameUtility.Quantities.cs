namespace Vantry.Game;

/// <summary>A kind of item that gives experience.</summary>
public sealed record ExpBookInfo(object Self, int Exp, int Count);

public static partial class GameUtility
{
    private static readonly (int Amount, string Term)[] s_Units = [(100_000_000, "Common/Unit/Large"), (10_000, "Common/Unit/Small")];
    private static readonly (int Amount, string Term)[] s_WesternUnits = [(1_000_000, "Common/Unit/Large"), (1_000, "Common/Unit/Small")];

    /// <summary>Writes a number with at most <c>maxLength</c> characters, if necessary with the units for ten thousand and a hundred million.</summary>
    public static string ConversionUnitOfQuantity(int value, int maxLength)
    {
        string plain = value.ToString(CultureInfo.InvariantCulture);
        if (plain.Length <= maxLength)
        {
            return plain;
        }

        foreach (var (amount, term) in Framework.Get<LocalizationComponent>().Language == Language.English ? s_WesternUnits : s_Units)
        {
            if (amount > value)
            {
                continue;
            }

            string word = Texts.Get(term);
            string whole = (value / amount).ToString(CultureInfo.InvariantCulture) + word;
            if (whole.Length > maxLength)
            {
                continue;
            }

            return maxLength < whole.Length + 2
                ? whole
                : Math.Round(value / (double)amount, 1).ToString("0.#", CultureInfo.InvariantCulture) + word;
        }

        return plain;
    }

    /// <summary>
    /// Chooses items that give at least the required experience, larger ones first, with as little surplus as possible. The surplus is negative
    /// if all items together aren't enough.
    /// </summary>
    public static Dictionary<object, int> CalculateAutoAddExp(ExpBookInfo[] expBooks, int requiredExp, out int surplusExp)
    {
        ExpBookInfo[] books = [.. expBooks.Where(book => book.Exp > 0).OrderByDescending(book => book.Exp)];
        var result = new Dictionary<object, int>();
        int remaining = requiredExp;
        foreach (var book in books)
        {
            Take(book, Math.Min(book.Count, Math.Max(0, remaining) / book.Exp));
        }

        int last = books.Length - 1;
        for (; last >= 0 && remaining > 0; last--)
        {
            var book = books[last];
            Take(book, Math.Min(book.Count - result.GetValueOrDefault(book.Self), remaining / book.Exp + 1));
            if (remaining <= 0)
            {
                break;
            }
        }

        for (int i = last + 1; i < books.Length && remaining < 0; i++)
        {
            int returned = Math.Min(result.GetValueOrDefault(books[i].Self), -remaining / books[i].Exp);
            Take(books[i], -returned);
        }

        surplusExp = -remaining;
        return result;

        void Take(ExpBookInfo book, int count)
        {
            int newCount = result.GetValueOrDefault(book.Self) + count;
            result[book.Self] = newCount;
            remaining -= count * book.Exp;
            if (newCount <= 0)
            {
                result.Remove(book.Self);
            }
        }
    }

    /// <summary>Rounds down. Grids use it to find the row of an item.</summary>
    public static int CustomValue(double x)
    {
        if (x < 0)
        {
            Log.Error("不支持负数");
        }

        return (int)Math.Floor(x);
    }

    /// <summary>The text between two others; "" if it isn't found.</summary>
    public static string GetMidStrEx(string sourse, string startStr, string endStr)
    {
        int start = sourse.IndexOf(startStr, StringComparison.Ordinal);
        int end = start < 0 ? -1 : sourse.IndexOf(endStr, start + startStr.Length, StringComparison.Ordinal);
        return end < 0 ? "" : sourse[(start + startStr.Length)..end];
    }
}
