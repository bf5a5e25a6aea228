namespace Vantry.Config;

/// <summary>The rules for a player's name, and for the elves that others see.</summary>
public static class ProfileRules
{
    /// <summary>How many elves a player can show.</summary>
    public const int MaxShownElves = 5;

    /// <summary>Whether a name can have this letter: Chinese and Korean characters, Latin letters, and digits.</summary>
    public static bool IsNameLetter(char letter) =>
        letter is >= '\u4E00' and <= '\u9FA5' or >= '\uAC00' and <= '\uD7A3' or >= 'a' and <= 'z' or >= 'A' and <= 'Z' or >= '0' and <= '9';

    public static bool IsValidName(Tables tables, string text) =>
        text.Length > 0 && text.Length <= tables.DTGlobalConstant.Data.MaxNameLength && text.All(IsNameLetter);

    /// <summary>The price in diamonds for the next change of the name. The first ones are free.</summary>
    public static int PriceOfName(Tables tables, int changes) =>
        changes < tables.DTGlobalConstant.Data.ChangeNameFree ? 0 : tables.DTGlobalConstant.Data.ChangeName;
}
