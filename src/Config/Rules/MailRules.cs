namespace Vantry.Config;

/// <summary>How long letters are kept.</summary>
public static class MailRules
{
    public static bool IsOver(int expiryAt, int now) => expiryAt > 0 && expiryAt <= now;

    /// <summary>Whether it may be thrown away with others like it: nothing in it is lost, and nobody still has to read it.</summary>
    public static bool IsDone(bool hasGifts, bool isTaken, bool isRead) => hasGifts ? isTaken : isRead;
}
