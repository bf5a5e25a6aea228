namespace Vantry.Game;

/// <summary>Makes sure that forms with small news are shown one after another, and only while no other form is open.</summary>
internal static class News
{
    private static UGuiForm? s_Teller;

    /// <summary>Whether a form can be shown now. If so, others wait until it is closed.</summary>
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
