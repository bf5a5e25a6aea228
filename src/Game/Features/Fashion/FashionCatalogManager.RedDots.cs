namespace Vantry.Game;

// The red dots for rewards that can be taken, from the catalogue's button down to each entry.
public partial class FashionCatalogManager
{
    private const string c_Root = nameof(GameFunctionType.ClothBook);
    private const string c_Receive = "Receive";

    /// <summary>All dresses for each chain of elves.</summary>
    public Dictionary<int, List<int>> DicElfList { get; } = [];

    private static bool IsOpen => FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.ClothBook);

    public void SetRedTips()
    {
        foreach (var view in (ReadOnlySpan<OpenViewEnum>)[OpenViewEnum.Main, OpenViewEnum.Suit])
        {
            OnUpdatebookDressCollectedRedPoint(view);
            OnUpdateClothItemRedPoint(view);
        }

        OnUpdateCollectRedPoint();
        SetKeyChainElf();
        foreach (var view in (ReadOnlySpan<OpenViewEnum>)[OpenViewEnum.Main, OpenViewEnum.Series])
        {
            OnUpdateElfDressCollectedRedPoint(view);
            OnUpdateElfListRedPoint(view);
        }
    }

    /// <summary>Updates the red dots of the player's suits.</summary>
    public void OnUpdatebookDressCollectedRedPoint(OpenViewEnum view) =>
        SetRedDot(m_HandbookDressCollectedConfigIds, suit => $"{view}.{ClothType_Local.LeftCloth}.0.{suit}.{c_Receive}");

    /// <summary>Updates the red dots of single pieces.</summary>
    public void OnUpdateClothItemRedPoint(OpenViewEnum view) =>
        SetRedDot(
            m_HandbookClothItemCollectedConfigIds,
            piece =>
                $"{view}.{(view == OpenViewEnum.Main ? ClothType_Local.LeftCloth : ClothType_Local.RightCloth)}.1.{Tables.DTClothItem.GetOrDefault(piece)?.ClothType}.{piece}"
        );

    /// <summary>Updates the red dot of the catalogue's next level.</summary>
    public void OnUpdateCollectRedPoint()
    {
        foreach (var row in Tables.DTClothbookLevel.DataList)
        {
            SetRedDot($"{OpenViewEnum.Collect}.{row.Level}", Score >= row.Point && row.Level == userDressHandbookLevel + 1);
        }
    }

    /// <summary>Updates the red dots of elves' dresses.</summary>
    public void OnUpdateElfDressCollectedRedPoint(OpenViewEnum view) =>
        SetRedDot(
            m_HandbookElfDressCollectedConfigIds,
            dress => $"{view}.{ClothType_Local.RightCloth}.1.{ChainOf(dress)}.{dress}.{c_Receive}"
        );

    public void SetKeyChainElf()
    {
        DicElfList.Clear();
        foreach (var chain in Tables.DTElfCloth.DataList.GroupBy(static row => row.ElfChainID))
        {
            DicElfList.Add(chain.Key, [.. chain.Select(static row => row.ElfClothID)]);
        }
    }

    /// <summary>Updates the red dots of elves that have a new dress.</summary>
    public void OnUpdateElfListRedPoint(OpenViewEnum view) =>
        SetRedDot(
            m_HandbookElfDressCollectedConfigIds,
            dress =>
                $"{view}.{(view == OpenViewEnum.Main ? ClothType_Local.RightCloth : ClothType_Local.LeftCloth)}.0.{ChainOf(dress)}.{dress}.{c_Receive}"
        );

    private static int ChainOf(int dress) => Tables.DTElfCloth.GetOrDefault(dress)?.ElfChainID ?? 0;

    private static void SetRedDot(string path, bool isLit) => GameEntry.RedDot.GetOrAddNode($"{c_Root}.{path}").ChangeValue(isLit ? 1 : 0);

    private void SetRedDot(List<int> collected, Func<int, string> pathOf)
    {
        if (IsOpen)
        {
            collected.ForEach(id => SetRedDot(pathOf(id), !m_HandbookDressRewardConfigIds.Contains(id)));
        }
    }
}
