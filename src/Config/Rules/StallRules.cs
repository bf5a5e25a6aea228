namespace Vantry.Config;

/// <summary>The prices at the market's stalls. They rise with each purchase.</summary>
public static class StallRules
{
    public const int OnSale = 1;
    public const int Openable = 2;
    public const int Locked = 3;

    /// <summary>How new goods for a stall are paid.</summary>
    public const int ForDiamonds = 1;
    public const int ForRight = 2;
    public const int ForTicket = 3;

    /// <summary>The price after a number of purchases.</summary>
    public static int PriceAfter(int price, int count, int increase, int limit)
    {
        long next = price + (long)count * increase;
        return (int)Math.Min(limit > 0 ? Math.Min(next, limit) : next, int.MaxValue);
    }

    public static int TotalPrice(int price, int count, int increase, int limit)
    {
        long sum = 0;
        for (int i = 0; i < count && sum < int.MaxValue; i++)
        {
            sum += PriceAfter(price, i, increase, limit);
        }

        return (int)Math.Min(sum, int.MaxValue);
    }

    /// <summary>How many pieces the player can pay for.</summary>
    /// <param name="available">The number that is left.</param>
    public static int AffordableCount(int purse, int available, int price, int increase, int limit)
    {
        if (price <= 0)
        {
            return 0;
        }

        int count = 0;
        long left = purse;
        while (count < available)
        {
            left -= PriceAfter(price, count, increase, limit);
            if (left < 0)
            {
                break;
            }

            count++;
        }

        return count;
    }

    /// <summary>The price with a discount. Halves are rounded to the even number.</summary>
    public static int Discounted(int price, int percent) => (int)Math.Round((100 - percent) * price / 100m);
}
