/*
 * Keeps the player's recipes, handbook points and handbook level in step with the server, and
 * keeps the red dots that depend on them up to date. Initialization asks for the full state, and
 * OnHOME_BOOK_INFO merges it into Cookbooks. Level-ups are sent as requests and change values here
 * when the reply comes, whereas CookbookDevelopmen changes them first and sends afterwards. Init
 * subscribes to prop, currency and map events, which add a recipe or refresh its star-up dot.
 */
using HomeBuild;

namespace Vantry.Game;

/// <summary>The player's recipes, the level of the recipe handbook, and the cooking skill of each kitchen.</summary>
public sealed class CookingMgr : MonoSingLeton<CookingMgr>
{
    /// <summary>The points of the recipe handbook, counted from the first recipe on.</summary>
    public int IllustratedPoint { get; private set; }
    /// <summary>
    /// Comes only from server replies. It is never counted up here.
    /// </summary>
    public int IllustratedLevel { get; private set; }

    /// <summary>The known recipes by id.</summary>
    public Dictionary<int, CookbookCtrl> Cookbooks { get; } = [];

    public RedDotNode RedDot { get; } = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.CookBook));

    /// <summary>
    /// Worked out anew on each read and announces nothing, so code that changes the level or the
    /// points calls RefreshIllustratedLevelUpRedDot afterwards.
    /// </summary>
    public bool CanIllustratedLevelUp => KitchenRules.CanRaiseHandbook(GameEntry.ConfigTable.Tables, IllustratedLevel, IllustratedPoint);

    public override void Init()
    {
        Scope.Subscribe<HomePropUpdateEventArgs>(OnHomePropUpdate);
        Scope.Subscribe<CurrencyUpdateEventArgs>(OnCurrencyUpdate);
        Scope.Subscribe<MapLoadingStatusEventArgs>(OnMapLoadingStatus);
    }

    /// <summary>
    /// The callback is handed over for success and for failure alike, so a caller that waits for it
    /// goes on either way and can't take it as proof that the recipes were loaded.
    /// </summary>
    public void Initialization(Action? onComplete) =>
        Scope.Ask(
            new C_HOME_BOOK_INFO(),
            (S_HOME_BOOK_INFO reply) =>
            {
                OnHOME_BOOK_INFO(reply);
                onComplete?.Invoke();
            },
            onComplete
        );

    public CookbookCtrl? GetCookbook(int cookbookId) => Cookbooks.GetValueOrDefault(cookbookId);

    /// <summary>Marks a recipe's ingredients as found out, and tells the server.</summary>
    public void CookbookDevelopmen(int cookbookId)
    {
        // The pattern fails for an unknown id as well as for a recipe already found out, so
        // neither adds points or sends a request.
        if (GetCookbook(cookbookId) is not { IsDevelopment: false } cookbook)
        {
            return;
        }

        cookbook.SetStar(1);
        cookbook.RefreshNewUnlockRedDot();
        cookbook.RefreshCanStarUpRedDot();
        // Counted ahead of the server. If the request below fails, Initialization overwrites the
        // sum with the server's total, which takes these points back.
        IllustratedPoint += cookbook.StarDef?.BookPoint ?? 0;
        GameEntry.Event.Fire(this, CookbookDevelopmentEventArgs.Create(cookbook));
        RefreshIllustratedLevelUpRedDot();
        // The recipe already shows as found out. If the request fails, the server's state is read again.
        Scope.Ask<S_HOME_BOOK_RB>(new C_HOME_BOOK_RB { BookId = cookbookId }, static _ => { }, () => Initialization(null));
    }

    public void ReceiveIllustratedLevelReward(Action? onReceive) =>
        BuildingMgr.Instance.Claim<S_HOME_BOOK_HANDBOOK_LEVEL_REWARD>(
            new C_HOME_BOOK_HANDBOOK_LEVEL_REWARD(),
            reply =>
            {
                // The level, the red dot and the form are dealt with before the caller's callback
                // runs, so the callback already sees the new level.
                OnHOME_BOOK_HANDBOOK_LEVEL_REWARD(reply);
                onReceive?.Invoke();
            }
        );

    public void KitchenCookingLevelUp(string buildItemId)
    {
        // Claim returning false shows the tip. The skill level itself changes in
        // OnHOME_CULINARY_LEVEL_UP, when the reply is there.
        if (
            !BuildingMgr.Instance.Claim<S_HOME_CULINARY_LEVEL_UP>(
                new C_HOME_CULINARY_LEVEL_UP { BuildItemId = buildItemId },
                OnHOME_CULINARY_LEVEL_UP
            )
        )
        {
            TipsForm.ShowMessage(Texts.Get("Tips/BeingUpgraded"));
        }
    }

    public void RefreshIllustratedLevelUpRedDot() => RedDot.GetOrAddChild("IllustratedLevelUp").ChangeValue(CanIllustratedLevelUp ? 1 : 0);

    public void OnHOME_BOOK_STAR_UP(S_HOME_BOOK_STAR_UP reply)
    {
        if (GetCookbook(reply.BookId) is { } cookbook)
        {
            // Adds only the points of the star just reached: a reply with star 3 adds the
            // BookPoint of row 3, not those of rows 1 to 3. A missing row adds nothing.
            IllustratedPoint += GameEntry.ConfigTable.Tables.DTCookbookStarUp.Get(reply.BookId, reply.Star)?.BookPoint ?? 0;
            cookbook.OnStarUp(reply.Star);
            RefreshIllustratedLevelUpRedDot();
            GameEntry.UI.OpenUIForm(UIFormId.CookbookCongratulationsStarUpForm, cookbook);
        }
    }

    private void OnHOME_BOOK_INFO(S_HOME_BOOK_INFO reply)
    {
        // These are totals and replace whatever was added locally. Recipes that the reply leaves
        // out stay in Cookbooks.
        IllustratedPoint = reply.BookHandbookPoint;
        IllustratedLevel = reply.BookLevel;
        foreach (var book in reply.BookInfo)
        {
            // An existing object is updated rather than replaced, since open forms hold it.
            if (GetCookbook(book.BookId) is { } known)
            {
                known.Correct(book.Star, book.Exp);
            }
            else
            {
                Add(book.BookId, book.Star, book.Exp);
            }
        }

        RefreshIllustratedLevelUpRedDot();
    }

    private void OnHOME_CULINARY_LEVEL_UP(S_HOME_CULINARY_LEVEL_UP reply)
    {
        if (BuildingMgr.Instance.GetBuildingInfo<KitchenBuildingInfo>(reply.BuildItemId) is { } kitchen)
        {
            kitchen.SetCookingSkillLevel(reply.Level);
            GameEntry.UI.OpenUIForm(UIFormId.KitchenCookingCongratulationLevelUpForm, kitchen);
        }
    }

    private void OnHOME_BOOK_HANDBOOK_LEVEL_REWARD(S_HOME_BOOK_HANDBOOK_LEVEL_REWARD reply)
    {
        // Read before the level is overwritten, because the form is given the old level too: going
        // from 4 to 5, it gets 4.
        int before = IllustratedLevel;
        IllustratedLevel = reply.BookLevel;
        RefreshIllustratedLevelUpRedDot();
        GameEntry.UI.OpenUIForm(
            UIFormId.CookbookIllustratedCongratulationsLevelUpForm,
            new ParamReward(RewardInfoManager.GetRewardInfo(reply.Resource), extraParam: before)
        );
    }

    // The first copy of a recipe makes the recipe known.
    private void OnHomePropUpdate(HomePropUpdateEventArgs e)
    {
        if (e.HomeItemDef is not { HomeItemType: HomeItemType.Cookbook } row)
        {
            return;
        }

        // The prop's row id serves as the recipe id. A new recipe starts with star 0 and exp 0;
        // for a known one, only the star-up dot may change.
        if (GetCookbook(row.ID) is not { } cookbook)
        {
            Add(row.ID, 0, 0);
        }
        else if (!cookbook.IsMaxStar)
        {
            cookbook.RefreshCanStarUpRedDot();
        }
    }

    // A recipe that is no longer in the tables is skipped, so that the others still load.
    private void Add(int id, int star, int exp)
    {
        if (GameEntry.ConfigTable.Tables.DTCookbook.GetByCookbookID(id) != null)
        {
            // Would replace an object already held under this id, so both callers first make sure
            // that the recipe is unknown.
            Cookbooks[id] = new CookbookCtrl(id, star, exp, RedDot);
        }
    }

    private void OnCurrencyUpdate(CurrencyUpdateEventArgs e)
    {
        if (e.CurrencyType == CurrencyType.CopperCoin)
        {
            RefreshStarUps(static cookbook => !cookbook.IsMaxStar);
        }
    }

    private void OnMapLoadingStatus(MapLoadingStatusEventArgs e)
    {
        if (e.IsLoadingComplete && !MapMgr.Instance.isFriendMap)
        {
            // Takes in recipes at their highest star too, unlike the refresh after a change of
            // coins. A friend's map is passed over, as the dots concern the player's own recipes.
            RefreshStarUps(static _ => true);
        }
    }

    /// <summary>
    /// The filter runs while Cookbooks is being enumerated, so neither it nor the refresh may add a
    /// recipe.
    /// </summary>
    private void RefreshStarUps(Func<CookbookCtrl, bool> filter)
    {
        foreach (var cookbook in Cookbooks.Values.Where(filter))
        {
            cookbook.RefreshCanStarUpRedDot();
        }
    }
}
