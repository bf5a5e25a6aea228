namespace Vantry.Game;

/// <summary>Finds the elves that can work in a building.</summary>
internal static class WorkElves
{
    /// <summary>The player's elves that can work in a building: first the one that works there, then the idle ones.</summary>
    public static List<ElfInfo> Of(BuildItemCtrl build) =>
        [
            .. ElfMgr
                .Instance.AllElfDic.Values.Where(elf => elf.DRElf.WorkPlace == build.BuildDef.BuildID)
                .OrderByDescending(elf => elf.WorkBuildItemId == build.ItemId)
                .ThenByDescending(static elf => elf.IsCommonActionStatus)
                .ThenBy(static elf => elf.ActionStatusValue)
                .ThenBy(static elf => elf.DRElf.ID),
        ];

    /// <summary>The kinds of elves that can work in a building, each at its highest level, and whether the player has met one.</summary>
    public static List<(DRElfConfig Elf, bool IsUnlock)> KindsOf(BuildItemCtrl build) =>
        [
            .. build
                .BuildDef.WorkElf.Select(static chain => ConfigDataManager.Instance.ChainElfDefDicts.GetValueOrDefault(chain, []))
                .Where(static kinds => kinds.Count > 0)
                .Select(kinds =>
                    (
                        kinds.MaxBy(static kind => kind.Level)!,
                        kinds.Exists(kind =>
                            kind.WorkPlace == build.BuildDef.BuildID
                            && IllustratedManager.Instance.m_HandbookCollectedConfigIds.Contains(kind.ID)
                        )
                    )
                )
                .OrderBy(static kind => kind.Item1.ID),
        ];

    /// <summary>A card that shows a kind of elf. A tap tells where to find it.</summary>
    public static UINode CardOf(DRElfConfig elf, bool isUnlock)
    {
        var card = new Button("Kind").OnClicked(() => GameEntry.UI.OpenItemAccessForm(elf.ID));
        var portrait = new Portrait($"Elf/{elf.KeyChain}").Stretched(14, 40, 14, 4);
        portrait.Alpha = isUnlock ? 1 : 0.45f;
        return card.With(Ui.Card().Stretched(), portrait, Ui.Text(elf.Name, Role.Note, 0.5f).Sized(150, 34).AtAnchor(0.5f, 0, 0, 8));
    }
}
