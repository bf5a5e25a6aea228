namespace Vantry.Game;

/// <summary>Small news over the map: told one at a time, and never over a form, least of all a celebration.</summary>
internal static class News
{
    private static UGuiForm? s_Teller;

    /// <summary>Whether it is this form's turn, which then lasts until it closes.</summary>
    public static bool MayTell(UGuiForm teller)
    {
        if (s_Teller is { Available: true } other && other != teller || !GameEntry.UI.IsIdle(UIGroupId.Default) || !GameEntry.UI.IsIdle(UIGroupId.Dialog))
        {
            return false;
        }
        s_Teller = teller;
        return true;
    }
}
