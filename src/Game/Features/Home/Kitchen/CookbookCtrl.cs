using HomeBuild;

namespace Vantry.Game;

/// <summary>A recipe that the player has discovered. Its ingredients are found out first; copies raise its stars, and cooking raises its mastery.</summary>
public sealed class CookbookCtrl
{
    private const string c_NewUnlock = "NewUnlock";
    private const string c_CanStarUp = "CanStarUp";

    public CookbookCtrl(int cookbookId, int star, int exp, RedDotNode startNode)
    {
        var tables = GameEntry.ConfigTable.Tables;
        CookbookDef = tables.DTCookbook.GetByCookbookID(cookbookId)!;
        HomeItemDef = tables.DTHomeItemDef[cookbookId];
        RedDot = GameEntry.RedDot.GetOrAddNode($"{startNode.RelativePath}.{CookbookDef.CookbookType}.{CookbookDef.SubSort}.{cookbookId}");
        Correct(star, exp);
    }

    public DRCookbook CookbookDef { get; }

    /// <summary>The dish as an item of the warehouse, with its ingredients.</summary>
    public DRHomeItemDef HomeItemDef { get; }

    /// <summary>The number of stars; 0 until the ingredients are found out.</summary>
    public int Star { get; private set; }

    /// <summary>The row of the current star, or of the first one while there is none.</summary>
    public DRCookbookStarUp? StarDef { get; private set; }
    public int Exp { get; private set; }
    public RedDotNode RedDot { get; }

    public bool IsDevelopment => Star > 0;
    public bool IsMaxStar => !KitchenRules.TakesCopies(StarDef);
    public bool IsMastery => Exp >= CookbookDef.ProficiencyNeeded;
    public bool CanStarUp => KitchenRules.CanStarUp(StarDef, Star, GameResourceMgr.GetResourceNum);

    public void SetStar(int star)
    {
        Star = star;
        StarDef = GameEntry.ConfigTable.Tables.DTCookbookStarUp.Get(CookbookDef.CookbookID, Math.Max(1, star));
    }

    public void SetExp(int exp) => Exp = exp;

    /// <summary>Takes over the values from the server.</summary>
    public void Correct(int star, int exp)
    {
        Exp = exp;
        SetStar(star);
        RefreshNewUnlockRedDot();
        RefreshCanStarUpRedDot();
    }

    /// <summary>How many portions the ingredients in the warehouse are enough for.</summary>
    public int GetMaxCookingNum() =>
        KitchenRules.MaxPortions(HomeItemDef, static id => BuildingMgr.Instance.WarehouseInfo?.GetPropCount(id) ?? 0);

    public void StarUp()
    {
        if (CanStarUp)
        {
            BuildingMgr.Instance.Claim<S_HOME_BOOK_STAR_UP>(
                new C_HOME_BOOK_STAR_UP { BookId = CookbookDef.CookbookID },
                CookingMgr.Instance.OnHOME_BOOK_STAR_UP
            );
        }
    }

    public void OnStarUp(int star)
    {
        SetStar(star);
        RefreshCanStarUpRedDot();
        GameEntry.Event.Fire(this, CookbookStarUpEventArgs.Create(this));
    }

    /// <summary>Shows the red dot of a recipe that is new in the handbook, until the player has looked at it there.</summary>
    public void RefreshNewUnlockRedDot()
    {
        var leaf = RedDot.GetOrAddChild(c_NewUnlock);
        leaf.ChangeValue(Star < 1 ? 0 : SettingManager.GetRedDotValue(leaf.RelativePath, 1));
    }

    /// <summary>Removes the red dot permanently.</summary>
    public void HideNewUnlockRedDot()
    {
        var leaf = RedDot.GetOrAddChild(c_NewUnlock);
        if (leaf.Value != 0)
        {
            leaf.ChangeValue(0);
            SettingManager.SetRedDotValue(leaf.RelativePath, 0);
        }
    }

    public void RefreshCanStarUpRedDot() => RedDot.GetOrAddChild(c_CanStarUp).ChangeValue(CanStarUp ? 1 : 0);
}
