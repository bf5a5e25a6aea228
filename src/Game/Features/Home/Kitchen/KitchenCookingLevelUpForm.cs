namespace Vantry.Game;

/// <summary>Shows the price and the effects of a kitchen's next cooking level.</summary>
public sealed class KitchenCookingLevelUpForm : CommonLevelUpForm
{
    private KitchenBuildItemCtrl m_KitchenBuild = null!;

    protected override UINode BuildScenery() =>
        Ui.Stack(
                Backdrops.Country("house", 1.38f).Stretched(),
                new Rays(Theme.Lamp, 700).AtAnchor(0.5f, 1, 0, -40),
                new Surface("Pot", KitchenSurfaces.Pot, 30).Sized(400, 320).AtAnchor(0.5f, 1, 0, -300)
            )
            .Stretched();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_KitchenBuild = (KitchenBuildItemCtrl)userData!;
        m_CurrLevel = m_KitchenBuild.KitchenInfo.CookingSkillLevel;
        for (m_MaxLevel = m_CurrLevel; m_KitchenBuild.KitchenInfo.LevelRow(m_MaxLevel + 1) != null; m_MaxLevel++) { }

        RefreshToCurrLevel();
        WhileOpen.Subscribe<KitchenCookingLevelUpdateEventArgs>(_ =>
        {
            m_CurrLevel = m_KitchenBuild.KitchenInfo.CookingSkillLevel;
            RefreshToCurrLevel();
        });
        WhileOpen.Subscribe<HomePropUpdateEventArgs>(_ => RefreshMaterials());
    }

    protected override void RefreshLevel(int level)
    {
        base.RefreshLevel(level);
        var kitchen = m_KitchenBuild.KitchenInfo;
        if (kitchen.LevelRow(level) is not { } current || kitchen.LevelRow(level + 1) is not { } next)
        {
            return;
        }

        Page.Sign.SetTitle(Texts.Get("UI/Kitchen/KitchenLevel", level + 1));
        if (next.Attr is { } gain)
        {
            ShowLevelUpObtainedAttr([gain]);
        }

        bool isMet = kitchen.Exp >= current.KitchenExp;
        ShowLevelUpCondition(
            new CommonConditionItem(
                Texts.Get(
                    "UI/Kitchen/KitchenLevel/ConditionDesc",
                    isMet ? ConditionColors.Met : ConditionColors.Unmet,
                    kitchen.Exp,
                    current.KitchenExp
                ),
                "TaskAndAchieve/KitchenLevel",
                isMet
            )
        );
        ShowLevelUpConditionMaterialsAndCurrency(current.LvUpCondition, current.ConsumedItem, current.ConsumedCurrency);
    }

    protected override void OnBtnLevelUp()
    {
        if (CheckLevelUpAndShowTip())
        {
            CookingMgr.Instance.KitchenCookingLevelUp(m_KitchenBuild.Info.ItemId);
        }
    }
}
