using System.Security.Cryptography;
using System.Text;

namespace Vantry.Config;

/// <summary>How the payment service proves to a game server that an order was paid.</summary>
public static class PaymentRules
{
    // Each program has a random key, unless the environment gives both the same one.
    private static readonly byte[] s_Key = Environment.GetEnvironmentVariable("VANTRY_PAYMENT_KEY") is { Length: > 0 } key
        ? Encoding.UTF8.GetBytes(key)
        : RandomNumberGenerator.GetBytes(32);

    public static string Sign(string order, string amount) =>
        Convert.ToHexString(HMACSHA256.HashData(s_Key, Encoding.UTF8.GetBytes($"{order}\n{amount}")));

    public static bool IsSigned(string order, string amount, string sign) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(Sign(order, amount)), Encoding.UTF8.GetBytes(sign));
}
