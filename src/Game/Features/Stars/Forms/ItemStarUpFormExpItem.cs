using MergeItem;

namespace Vantry.Game;

/// <summary>Materials of one kind, and how many of them were selected.</summary>
public sealed class ItemStarUpFormExpItem : Surface
{
    private readonly List<MATERIAL_ITEM_DATA> m_Materials;
    private readonly Func<bool> m_OnCanAddExpItem;
    private readonly Action m_OnSelectedNumChange;
    private readonly Text m_TxtSelected;
    private readonly TextButton m_BtnSubtract;
    private readonly TextButton m_BtnSelect;

    public ItemStarUpFormExpItem(DRItemDef row, List<MATERIAL_ITEM_DATA> materials, Func<bool> canAdd, Action onChange)
        : base("Food", Surfaces.Card)
    {
        ItemDef = row;
        m_Materials = materials;
        m_OnCanAddExpItem = canAdd;
        m_OnSelectedNumChange = onChange;
        this.With(
            Ui.Picture(UIExtension.GetUIEntityAssetName(row.ID), 98).AtAnchor(0.5f, 1, 0, -12),
            Ui.Text(Texts.Get("UI/UpgradeMiracleForm/Exp", Exp), Role.Soft, 0.5f).Sized(116, 30).AtAnchor(0.5f, 1, 0, -116),
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtSelected).Sized(116, 40).AtAnchor(0.5f, 1, 0, -144),
            Ui.Button("−", Theme.Calm, OnBtnSubtract).As(out m_BtnSubtract).Sized(52, 48).AtAnchor(0, 0, 8, 10),
            Ui.Button("+", Theme.Go, OnBtnSelect).As(out m_BtnSelect).Sized(52, 48).AtAnchor(1, 0, -8, 10)
        );
        SetSelectedNum(0);
    }

    public DRItemDef ItemDef { get; }
    public int Exp => ItemDef.StarUpExp;
    public int Count => m_Materials.Count;
    public int SelectedNum { get; private set; }
    public IEnumerable<MATERIAL_ITEM_DATA> Selected => m_Materials.Take(SelectedNum);

    public void SetSelectedNum(int count)
    {
        SelectedNum = Math.Max(0, count);
        m_TxtSelected.Value = $"{SelectedNum}/{Count}";
        Variant = SelectedNum > 0 ? 1 : 0;
        m_BtnSubtract.Color = SelectedNum > 0 ? Theme.Calm : Theme.Off;
        m_BtnSelect.Color = SelectedNum < Count ? Theme.Go : Theme.Off;
    }

    private void OnBtnSelect()
    {
        if (SelectedNum >= Count)
        {
            return;
        }

        if (!m_OnCanAddExpItem())
        {
            TipsForm.ShowMessage(Texts.Get("Tips/MiracleLevelMax"));
            return;
        }

        SetSelectedNum(SelectedNum + 1);
        m_OnSelectedNumChange();
    }

    private void OnBtnSubtract()
    {
        if (SelectedNum > 0)
        {
            SetSelectedNum(SelectedNum - 1);
            m_OnSelectedNumChange();
        }
    }
}
