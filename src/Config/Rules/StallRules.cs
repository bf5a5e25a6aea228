namespace Vantry.Config;

/// <summary>What goods of the stalls cost: each one more than the last.</summary>
public static class StallRules
{
    public const int OnSale = 1, Openable = 2, Locked = 3;

    /// <summary>Who pays for a stall's new goods.</summary>
    public const int ForDiamonds = 1, ForRight = 2, ForTicket = 3;

    /// <summary>What the next one costs after so many.</summary>
    public static int PriceAfter(int price, int count, int increase, int limit)
    {
        long next = price + (long)count * increase;
        return (int)Math.Min(limit > 0 ? Math.Min(next, limit) : next, int.MaxValue);
    }

    public static int SumOf(int price, int count, int increase, int limit)
    {
        long sum = 0;
        for (int i = 0; i < count && sum < int.MaxValue; i++)
        {
            sum += PriceAfter(price, i, increase, limit);
        }
        return (int)Math.Min(sum, int.MaxValue);
    }

    /// <summary>How many can be had with so much in the purse.</summary>
    /// <param name="most">More aren't there.</param>
    public static int MostFor(int purse, int most, int price, int increase, int limit)
    {
        int count = 0;
        for (long left = purse; price > 0 && count < most && (left -= PriceAfter(price, count, increase, limit)) >= 0;)
        {
            count++;
        }
        return count;
    }

    /// <summary>So many percent less; halves go to the even number.</summary>
    public static int Discounted(int price, int percent) => (int)Math.Round((100 - percent) * price / 100m);
}
