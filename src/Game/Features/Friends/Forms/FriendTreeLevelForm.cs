/*
 * Shows what the next level of the player's friend tree costs and brings, and asks the manager to
 * raise it. ShowLevel takes the level from FriendManager and starts a refresh on opening, when the
 * tree changes and when gains are applied. RefreshLevel compares two neighbouring rows of the
 * table, and OnBtnLevelUp sends the request once the base check has passed.
 */
namespace Vantry.Game;

/// <summary>Shows the price and the effects of the tree's next level.</summary>
public sealed class FriendTreeLevelForm : CommonLevelUpForm
{
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode BuildScenery() =>
        Ui.Stack(
                SocialPlaces.Sky.Stretched(),
                FriendTreeBody.CreateView(FriendManager.LookOf(FriendManager.Instance.friendTreeLevel + 1), 520).AtAnchor(0.5f, 1, 0, -110)
            )
            .Stretched();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The last row's ID serves as the highest level, so the table must be sorted by level and
        // hold at least one row.
        m_MaxLevel = Tables.DTFriendFlower.DataList[^1].ID;
        ShowLevel();
        WhileOpen.Subscribe<FriendTreeChangedEventArgs>(_ => ShowLevel());
        Follow<GainsAppliedEventArgs>(ShowLevel);
    }

    protected override void RefreshLevel(int level)
    {
        base.RefreshLevel(level);
        // The last level has no next row, so nothing beyond the base refresh happens there.
        if (Tables.DTFriendFlower.GetOrDefault(level) is not { } current || Tables.DTFriendFlower.GetOrDefault(level + 1) is not { } next)
        {
            return;
        }

        Page.Sign.SetTitle(Texts.Get("UI/Friends/LevelTitle", level + 1));
        if (current.PerfbLevel < next.PerfbLevel)
        {
            OpenResult("MainUI/Function/FriendTree", Texts.Get("UI/Friends/FlowerLevelUp"));
        }

        if (next.StoreField > current.StoreField)
        {
            // The gain is shown and not the total: 20 now and 25 next gives +5.
            OpenResult("MainUI/Function/ItemShop", $"{Texts.Get("UI/Friends/FriendStore")}+{next.StoreField - current.StoreField}");
        }

        ShowLevelUpObtainedAttr(next.RewardAttr);
        ShowLevelUpConditionMaterialsAndCurrency(current.LvUpCondition, TreeRules.PriceOf(Tables, current), null);
    }

    protected override void OnBtnLevelUp()
    {
        if (CheckLevelUpAndShowTip())
        {
            FriendManager.Instance.C_FRIEND_FESTIVE_UP_LEVEL(
                (_, isNewLook) =>
                {
                    // Closes the form if the tree has another look, so that the player sees it.
                    if (isNewLook)
                    {
                        Close();
                    }
                }
            );
        }
    }

    private void ShowLevel()
    {
        // A level of 0 is treated as level 1.
        m_CurrLevel = Math.Max(1, FriendManager.Instance.friendTreeLevel);
        RefreshToCurrLevel();
        if (Tables.DTFriendFlower.GetOrDefault(m_CurrLevel) is { } row)
        {
            ItemMgr.Instance.CountElsewhere(TreeRules.PriceOf(Tables, row).Select(static part => part.ID), RecountMaterials);
        }
    }
}
