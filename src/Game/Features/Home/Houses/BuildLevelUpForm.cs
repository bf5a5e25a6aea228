namespace Vantry.Game;

/// <summary>Shows the price and the effects of a building's next level.</summary>
public sealed class BuildLevelUpForm : CommonLevelUpForm
{
    private BuildItemCtrl m_BuildItemCtrl = null!;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_BuildItemCtrl = (BuildItemCtrl)userData!;
        m_MaxLevel = m_BuildItemCtrl.BuildDef.MaxLevel;
        m_CurrLevel = m_BuildItemCtrl.BuildInfo.Level;
        RefreshToCurrLevel();
        WhileOpen.Subscribe<BuildLevelUpdateEventArgs>(e =>
        {
            if (e.BuildItemCtrl == m_BuildItemCtrl)
            {
                m_CurrLevel = m_BuildItemCtrl.BuildInfo.Level;
                RefreshToCurrLevel();
            }
        });
        WhileOpen.Subscribe<HomePropUpdateEventArgs>(_ => RefreshMaterials());
    }

    protected override void RefreshLevel(int level)
    {
        base.RefreshLevel(level);
        var tables = GameEntry.ConfigTable.Tables;
        int build = m_BuildItemCtrl.BuildDef.BuildID;
        // A building without levels has no effects to show.
        if (tables.DTBuildLevel.Get(build, level) is not { } current || tables.DTBuildLevel.Get(build, level + 1) is not { } next)
        {
            return;
        }

        Page.Sign.SetTitle(m_BuildItemCtrl.ItemDef.Name, level + 1);
        if (m_BuildItemCtrl.BuildDef.BuildType == BuildType.YaoQianShu)
        {
            ShowLevelUpCoverAttr(current.Attr, next.Attr);
        }
        else
        {
            ShowLevelUpObtainedAttr(next.Attr);
        }

        ShowLevelUpUnlockItem(next.UnlockItem);
        if (OrderBlockOf(build, next.Level) is { } block)
        {
            ShowLevelUpUnlockOrderBlock(block);
        }

        ShowLevelUpConditionMaterialsAndCurrency(current.LvUpCondition, current.ConsumedItem, current.ConsumedCurrency);
    }

    protected override void OnBtnLevelUp()
    {
        if (CheckLevelUpAndShowTip())
        {
            m_BuildItemCtrl.BuildLevelUp();
        }
    }

    /// <summary>The restaurant table or train track that opens at a level; null if there is none.</summary>
    internal static DROrderBlock? OrderBlockOf(int buildId, int level)
    {
        var blocks = GameEntry.ConfigTable.Tables.DTOrderBlock;
        for (int id = 1; blocks.Get(buildId, id) is { } block; id++)
        {
            if (block.UnlockCondition == level)
            {
                return block;
            }
        }

        return null;
    }

    // The money tree's output at the next level replaces the current output, so both are shown.
    private void ShowLevelUpCoverAttr(List<AttrNumGroup> currents, List<AttrNumGroup> targets)
    {
        foreach (var target in targets.Where(static target => target.Attr_Ref != null))
        {
            string last = Amount(currents.Find(current => current.Attr == target.Attr));
            OpenResult(target.Attr_Ref!.Icon, target.Attr_Ref.Name, last, Amount(target));
        }
    }

    private static string Amount(AttrNumGroup? attr) =>
        GameUtility.ConversionUnitOfQuantity((int)(attr?.Attr_Ref?.Value((float)attr.Num) ?? 0), 4);
}
