namespace Vantry.Game;

/// <summary>A recipe that the player has heard of.</summary>
public sealed class CookbookCtrl(DRCookbook cookbookDef, int star = 0, int exp = 0)
{
    public DRCookbook CookbookDef => cookbookDef;

    /// <summary>0 until its ingredients are found out.</summary>
    public int Star { get; private set; } = star;
    public int Exp { get; private set; } = exp;
    public bool IsDevelopment => Star > 0;
    public bool IsMastery => Exp >= cookbookDef.ProficiencyNeeded;

    public void SetExp(int exp) => Exp = exp;
}
