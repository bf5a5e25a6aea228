using CommonMap;

namespace Vantry.Game;

/// <summary>Selects the elves that appear on the map first, if there isn't room for all.</summary>
public sealed class PrioritySpawnElfSelectForm : UGuiForm
{
    private const int c_Columns = 4;
    private const int c_AllQualities = -1;

    private readonly Dictionary<int, ElfInfo> m_ElfInfoDicts = [];
    private readonly List<Badge> m_ToggleQualitys = [];
    private List<ElfInfo> m_Waiting = [];
    private ElfPodium m_ElfSelectedAdapter = null!;
    private ListView m_ElfWaitSelectAdapter = null!;
    private Text m_TxtElfSelectedCount = null!;
    private int m_CurrSelectedQualityIndex;

    private static ElfMgr Elves => ElfMgr.Instance;
    private static int SlotCount => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.OverviewDisplayElfNum;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Overview/DisplayElf/SelectTitle"), Scenery.Garden, 890)
        {
            MinHeight = 620,
            MaxZoom = 1.06f,
            Close = OnBtnClose,
        };
        page.Scene.Add(new ElfPodium().As(out m_ElfSelectedAdapter).Stretched());
        var chips = Ui.Row();
        chips.Gap = 8;
        for (int i = 0; i <= (int)Quality.SS + 1; i++)
        {
            int index = i;
            var chip = new Badge(
                i == 0 ? Texts.Get("Common/All") : ((Quality)(i - 1)).ToString(),
                i == 0 ? Theme.Title : Theme.Quality[i - 1]
            );
            m_ToggleQualitys.Add(chip);
            chips.Add(
                new Button($"Quality{i}").OnClicked(() => OnClickQualityToggle(index)).Sized(76, 50).With(chip.Stretched(2, 2, 2, 2))
            );
        }

        page.SetContent(
            Ui.Column(
                Ui.Text(Texts.Get("UI/Overview/DisplayElf/Des", SlotCount), Role.Body, 0.5f),
                Ui.Row(chips, Ui.Text("", Role.Note, 1).As(out m_TxtElfSelectedCount).Flexible()).Sized(0, 54),
                new ListView(static () => new UINode("Elf"), BindWaiting)
                {
                    CellSize = new Vector2(162, 206),
                    Columns = c_Columns,
                    Gap = 8,
                    ContentPadding = new Padding(0, ElfView.HatRoom, 0, 0),
                    ShowsBar = false,
                    EmptyState = ElfView.EmptyListHint(),
                }
                    .As(out m_ElfWaitSelectAdapter)
                    .Flexible()
            )
        );
        return page;
    }

    public override void UIMaskClose() => OnBtnClose();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_ElfInfoDicts.Clear();
        foreach (var sort in Elves.PrioritySpawnElfSortDicts.Values)
        {
            if (Elves.GetElf(sort.ElfId) is { IsCommonActionStatus: true } elf)
            {
                m_ElfInfoDicts[sort.SortId] = elf;
            }
        }

        OnClickQualityToggle(0);
        RefreshElfSelectedList();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_ElfInfoDicts.Clear();
        m_ElfSelectedAdapter.DestroyChildren();
        m_ElfWaitSelectAdapter.SetCount(0);
    }

    private void OnClickQualityToggle(int index)
    {
        m_CurrSelectedQualityIndex = index + c_AllQualities;
        for (int i = 0; i < m_ToggleQualitys.Count; i++)
        {
            m_ToggleQualitys[i].SetChosen(i == index);
        }

        RefreshElfList(false);
    }

    // Elves that are available come before those that are away.
    private void RefreshElfList(bool keepsPlace)
    {
        m_TxtElfSelectedCount.Value = Texts.Get("UI/Overview/DisplayElf/SelectNum", m_ElfInfoDicts.Count, SlotCount);
        m_Waiting =
        [
            .. Elves
                .AllElfDic.Values.Where(elf =>
                    !m_ElfInfoDicts.ContainsValue(elf)
                    && (m_CurrSelectedQualityIndex == c_AllQualities || (int)elf.DRElf.Quality == m_CurrSelectedQualityIndex)
                )
                .Order(Comparer<ElfInfo>.Create(ElfMgr.ElfCommonSelectedComparison))
                .OrderBy(static elf => !elf.IsCommonActionStatus),
        ];
        m_ElfWaitSelectAdapter.SetCount(m_Waiting.Count, keepsPlace);
    }

    private void RefreshElfSelectedList() =>
        m_ElfSelectedAdapter.Show(
            [.. Enumerable.Range(1, SlotCount).Select(slot => m_ElfInfoDicts.TryGetValue(slot, out var elf) ? SpeciesOf(elf) : null)],
            place => Release(place + 1),
            isInOrder: true
        );

    private void BindWaiting(UINode cell, int index)
    {
        var elf = m_Waiting[index];
        bool isFull = m_ElfInfoDicts.Count >= SlotCount;
        bool isFree = elf.IsCommonActionStatus;
        cell.DestroyChildren();
        var card = cell.Add(Ui.Card().Stretched());
        card.Alpha = isFree && !isFull ? 1 : 0.6f;
        string status = elf.GetActionStatusDesc();
        card.With(
            new ElfView(SpeciesOf(elf), ElfBody.Idle, 138).StandingAt(81, 156),
            Ui.QualityBadge((int)elf.DRElf.Quality, 34).FromTopLeft(8, 8),
            Ui.Pill(CurrencyType.Exp.Picture, $"{elf.DRElf.Level}", 34).AtAnchor(1, 1, -4, -6),
            Ui.Text(status != "" ? status : $"{elf.ElfWorkCapacityLeft}/{elf.DRElf.WorkCapacity}", Role.Note, 0.5f)
                .FromTopLeft(6, 162, 150, 36)
        );
        cell.Add(new Button("BtnSelect").OnClicked(() => Choose(elf)).Stretched());
    }

    private static string SpeciesOf(ElfInfo elf) =>
        elf.ElfDressId != 0 ? GameEntry.ConfigTable.Tables.DTElfCloth[elf.ElfDressId].Prefab : elf.DRElf.FigureName;

    private void Choose(ElfInfo elf)
    {
        if (!elf.IsCommonActionStatus)
        {
            return;
        }

        int free = Enumerable.Range(1, SlotCount).FirstOrDefault(slot => !m_ElfInfoDicts.ContainsKey(slot));
        if (free == 0)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/SelectNumMax"));
            return;
        }

        m_ElfInfoDicts.Add(free, elf);
        RefreshElfList(true);
        RefreshElfSelectedList();
    }

    private void Release(int slot)
    {
        m_ElfInfoDicts.Remove(slot);
        RefreshElfList(true);
        RefreshElfSelectedList();
    }

    // Only the changes are sent. Elves that were busy when the form opened lose their priority.
    private void OnBtnClose()
    {
        var before = Elves.PrioritySpawnElfSortDicts;
        string[] gone = [.. before.Keys.Where(id => m_ElfInfoDicts.Values.All(elf => elf.ElfServerId != id))];
        ELF_SORT_LIST[] changed =
        [
            .. m_ElfInfoDicts
                .Where(each => before.GetValueOrDefault(each.Value.ElfServerId)?.SortId != each.Key)
                .Select(static each => new ELF_SORT_LIST { ElfId = each.Value.ElfServerId, SortId = each.Key }),
        ];
        if (gone.Length + changed.Length > 0)
        {
            Elves.NotifyELF_SET_PRIORITY_DISPLAY(gone, changed);
        }

        Close();
    }
}
