namespace Vantry.Config;

/// <summary>What client and server both ask of the name and the elves that others see of a player.</summary>
public static class ProfileRules
{
    /// <summary>Elves that can be shown at once.</summary>
    public const int ShownElfs = 5;

    /// <summary>Chinese and Korean writing, Latin letters and digits.</summary>
    public static bool IsAllowed(char letter) =>
        letter is >= '\u4E00' and <= '\u9FA5' or >= '\uAC00' and <= '\uD7A3' or >= 'a' and <= 'z' or >= 'A' and <= 'Z' or >= '0' and <= '9';

    public static bool IsName(Tables tables, string text) =>
        text.Length > 0 && text.Length <= tables.DTGlobalConstant.Data.MaxNameLength && text.All(IsAllowed);

    /// <summary>Diamonds for the next change of the name; the first ones are free.</summary>
    public static int PriceOfName(Tables tables, int changes) =>
        changes < tables.DTGlobalConstant.Data.ChangeNameFree ? 0 : tables.DTGlobalConstant.Data.ChangeName;
}
