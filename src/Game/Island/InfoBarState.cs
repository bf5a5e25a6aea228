namespace Vantry.Game;

/// <summary>What happens to the bar about the selected item or elf.</summary>
public static class InfoBarState
{
    public const int Shown = 0;
    public const int Updated = 1;
    public const int Hidden = 2;
}
