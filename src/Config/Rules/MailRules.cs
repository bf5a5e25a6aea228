namespace Vantry.Config;

/// <summary>How long letters are kept.</summary>
public static class MailRules
{
    public static bool IsExpired(int expiryAt, int now) => expiryAt > 0 && expiryAt <= now;

    /// <summary>Whether a letter can be removed together with others: its gifts were taken, or, without gifts, it was read.</summary>
    public static bool CanBeRemoved(bool hasGifts, bool isTaken, bool isRead) => hasGifts ? isTaken : isRead;
}

/// <summary>Whether a request is about one letter or all of them.</summary>
public static class LetterScope
{
    public const int One = 1;
    public const int All = 2;
}
