using HomeBuild;

namespace Vantry.Game;

/// <summary>A recipe that the player has heard of. It is found out, gets stars from copies of itself, and is known by heart in the end.</summary>
public sealed class CookbookCtrl
{
    private const string c_NewUnlock = "NewUnlock", c_CanStarUp = "CanStarUp";

    public CookbookCtrl(int cookbookId, int star, int exp, RedDotNode startNode)
    {
        var tables = GameEntry.ConfigTable.Tables;
        (CookbookDef, HomeItemDef) = (tables.DTCookbook.GetByCookbookID(cookbookId)!, tables.DTHomeItemDef[cookbookId]);
        RedDot = GameEntry.RedDot.GetOrAddNode($"{startNode.RelativePath}.{CookbookDef.CookbookType}.{CookbookDef.SubSort}.{cookbookId}");
        Correct(star, exp);
    }

    public DRCookbook CookbookDef { get; }

    /// <summary>The recipe as a thing in the cupboard, with what goes in.</summary>
    public DRHomeItemDef HomeItemDef { get; }

    /// <summary>0 until its ingredients are found out.</summary>
    public int Star { get; private set; }

    /// <summary>What its star is worth; until it has one, what the first will be.</summary>
    public DRCookbookStarUp? StarDef { get; private set; }
    public int Exp { get; private set; }
    public RedDotNode RedDot { get; }

    public bool IsDevelopment => Star > 0;
    public bool IsMaxStar => StarDef is not { ConsumedBook: not 0 };
    public bool IsMastery => Exp >= CookbookDef.ProficiencyNeeded;
    public bool CanStarUp => KitchenRules.CanStarUp(StarDef, Star, GameResourceMgr.GetResourceNum);

    public void SetStar(int star) =>
        (Star, StarDef) = (star, GameEntry.ConfigTable.Tables.DTCookbookStarUp.Get(CookbookDef.CookbookID, Math.Max(1, star)));

    public void SetExp(int exp) => Exp = exp;

    /// <summary>What the server says of it.</summary>
    public void Correct(int star, int exp)
    {
        Exp = exp;
        SetStar(star);
        RefreshNewUnlockRedDot();
        RefreshCanStarUpRedDot();
    }

    /// <summary>How many portions the cupboard has enough for.</summary>
    public int GetMaxCookingNum() => KitchenRules.MostPortions(HomeItemDef, static id => BuildingMgr.Instance.WarehouseInfo?.GetPropCount(id) ?? 0);

    public void StarUp()
    {
        if (CanStarUp)
        {
            BuildingMgr.Instance.Claim<S_HOME_BOOK_STAR_UP>(new C_HOME_BOOK_STAR_UP { BookId = CookbookDef.CookbookID }, CookingMgr.Instance.OnHOME_BOOK_STAR_UP);
        }
    }

    public void OnStarUp(int star)
    {
        SetStar(star);
        RefreshCanStarUpRedDot();
        GameEntry.Event.Fire(this, CookbookStarUpEventArgs.Create(this));
    }

    /// <summary>It is in the handbook, and the player hasn't looked at it there.</summary>
    public void RefreshNewUnlockRedDot()
    {
        var leaf = RedDot.GetOrAddChild(c_NewUnlock);
        leaf.ChangeValue(Star < 1 ? 0 : SettingManager.GetRedDotValue(leaf.RelativePath, 1));
    }

    /// <summary>For good.</summary>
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
