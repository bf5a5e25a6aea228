/*
 * Shows the player's elves and eggs on shelves, with a list of chains on the left and a row of
 * qualities on top, and starts merges. A change of quality or a jump goes through
 * OnValueChangeQuality, which refills the chains and then the entries; a tap on a chain refills
 * only the entries. The two ListViews read m_SortQualityChainList and m_Entries by index, so these
 * must be filled before SetCount. The chosen quality and chain are kept in ElfListManager, not in
 * the form.
 */
namespace Vantry.Game;

/// <summary>Lists the player's elves and eggs, and merges those of a kind.</summary>
public sealed class ElfListForm : UGuiForm
{
    /// <summary>
    /// It also lies below c_LastSpecialChain, so BindChain has to test for it first.
    /// </summary>
    private const int c_AllChains = -1;
    private const int c_EntriesPerShelf = 3;
    /// <summary>
    /// Chains with an ID up to this one are drawn with the picture of one of their eggs, the others
    /// with a portrait.
    /// </summary>
    private const int c_LastSpecialChain = 10;
    private const float c_ShelfHeight = 250;
    private const float c_MergeButtonHeight = 54;
    private const float c_HatMargin = 16;

    // The heights on a shelf at which the elves stand and at which signs begin. The names of the row above need some distance.
    private const float c_Ground = 204;
    private const float c_Top = 34;

    /// <summary>
    /// Index 0 is the button for all qualities, and index i stands for QualityWords.BestFirst[i -
    /// 1]. OnValueChangeQuality takes the same index.
    /// </summary>
    private readonly List<Badge> m_ButtonLists = [];
    /// <summary>
    /// Row i of the left list shows the chain at i. FindEntries also walks through it for the view
    /// of all chains.
    /// </summary>
    private readonly List<int> m_SortQualityChainList = [];
    /// <summary>
    /// Each three entries in a row make a shelf. Those that can merge must come first, since the
    /// height of the shelves relies on it.
    /// </summary>
    private List<Entry> m_Entries = [];
    private TextButton m_BtnDetail = null!;
    private Text m_Merging = null!;
    private ListView m_LeftChainList = null!;
    private ListView m_LoopScrollInit_Elf = null!;
    /// <summary>
    /// The entry whose facts are shown, or null. Entry is a record, so == compares values, and the
    /// selection outlives a rebuild of the list as long as the new entry has the same content.
    /// </summary>
    private Entry? m_Selected;

    private static ElfListManager Elves => ElfListManager.Instance;
    private static int MergeCount => SettingManager.Instance.Elf_FiveMergerSetting ? 5 : 3;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/ElfList"), Scenery.Hollow, 182) { Close = Close };
        var chips = Ui.Row();
        chips.Gap = 8;
        for (int i = 0; i <= QualityWords.BestFirst.Length; i++)
        {
            // A copy for each round: the handlers would otherwise share i and see its last value.
            int index = i;
            var chip = new Badge(
                i == 0 ? Texts.Get("Common/All") : QualityWords.BestFirst[i - 1].ToString(),
                i == 0 ? Theme.Title : Theme.Quality[(int)QualityWords.BestFirst[i - 1]]
            );
            m_ButtonLists.Add(chip);
            chips.Add(
                new Button($"Quality{i}")
                    .OnClicked(() => OnValueChangeQuality(index, isJump: false, c_AllChains))
                    .Sized(84, 54)
                    .With(chip.Stretched(2, 2, 2, 2))
            );
        }

        page.Overlay.Add(chips.FromTopLeft(130, 116, 590, 56));
        // A shelf is 250 high, or 304 if its first entry can merge, which is enough to test
        // because merging entries are sorted to the front. With 7 entries of which 4 merge,
        // shelves 0 and 1 start with entries 0 and 3 and get 304, while shelf 2 starts with entry
        // 6 and gets 250. The bounds check is for shelves without entries.
        m_LoopScrollInit_Elf = page.Overlay.Add(
            new ListView(static () => new UINode("Shelf"), BindShelf)
            {
                CellSize = new Vector2(0, c_ShelfHeight),
                Gap = 0,
                ContentPadding = new Padding(0, c_HatMargin, 0, 0),
                HeightOf = shelf =>
                    c_ShelfHeight
                    + (
                        shelf * c_EntriesPerShelf < m_Entries.Count && m_Entries[shelf * c_EntriesPerShelf].Merge > 0
                            ? c_MergeButtonHeight
                            : 0
                    ),
            }.FromTopLeft(126, 190 - c_HatMargin, 616, 958 + c_HatMargin)
        );
        page.Sheet.Add(Ui.Text("", Role.Soft, 0.5f).As(out m_Merging).FromTopLeft(37, 18, 676, 36));
        page.SetButtons(
            Ui.Button("", Theme.Go, static () => Elves.OpenDetailForm()).As(out m_BtnDetail),
            Ui.Button("", Theme.Calm, static () => GameEntry.UI.OpenUIForm(UIFormId.ElfMergeSettingForm), "HUD/setting")
                .Named("BtnSetting")
                .Sized(92, 78),
            Ui.Button(
                    Texts.Get("UI/ElfList/Overview"),
                    Theme.Calm,
                    static () => GameEntry.UI.OpenUIForm(UIFormId.OverviewForm),
                    "MainUI/Function/Overview"
                )
                .Named("m_Btnzonglan")
                .Sized(232, 78)
        );
        m_LeftChainList = page
            .Overlay.Add(Ui.Card().FromTopLeft(10, 190, 112, 948))
            .Add(
                new ListView(static () => new UINode("Chain"), BindChain)
                {
                    CellSize = new Vector2(0, 92),
                    Gap = 14,
                    ContentPadding = new Padding(8, 6),
                    ShowsBar = false,
                }.Stretched(2, 6, 2, 6)
            );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Selected = null;
        Elves.GetElfAllList();
        // A change redraws the shelves if it concerns the selected elf, whose facts are open, or
        // if it alters the status of an elf in the list.
        Follow<ElfStrengthUpdateEventArgs>(
            () => m_LoopScrollInit_Elf.Rebind(),
            e => e.ElfInfo == m_Selected?.Elf || e.ChangesStatus && m_Entries.Exists(entry => entry.Elf == e.ElfInfo)
        );
        // Lets code outside the form rebuild the open list. It counts as a jump, so the rebuild
        // takes place even if the quality stays the same.
        Elves.ShowInList = (index, chain) => OnValueChangeQuality(index, isJump: true, chain);
        var guide = GuideManager.Instance;
        if (
            FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Favor)
            && guide.JustCheckGuide(GuideID.ModelGuide_Favor_1) != GuideID.None
        )
        {
            // The jump comes before CheckGuide, so the guide starts with this chain on the
            // shelves.
            OnValueChangeQuality(0, isJump: true, Chain.Petalpip);
            guide.CheckGuide(GuideID.ModelGuide_Favor_1, GuideID.ModelGuide_Favor);
        }
        else if (userData is int chain and > 0)
        {
            // If the jump names a tab of the details, the player was sent here to give presents, so the elf must still accept some.
            int tab = UICurrentListJump.ElementAtOrDefault(1);
            // OpenDetailForm gets a tab but no chain, so the jump that sets Elves.CurrentKeyID
            // comes before it. Without a second value in the jump, the tab is 0 and the chain is
            // taken as it is.
            OnValueChangeQuality(0, isJump: true, tab == 0 ? chain : Elves.FindPresentTaker(chain));
            Elves.OpenDetailForm(tab);
            CloseAfterDetails();
        }
        else
        {
            OnValueChangeQuality(0, isJump: true, c_AllChains);
            guide.CheckGuide(GuideID.ModelGuide_ElfList_Plot);
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        Elves.ShowInList = null;
        m_LeftChainList.SetCount(0);
        m_LoopScrollInit_Elf.SetCount(0);
    }

    // The player wanted to see one kind of elf, so the list closes together with its page.
    private void CloseAfterDetails()
    {
        // If the details aren't open or loading, no closing of them would follow, so the list
        // stays open.
        if (GameEntry.UI.IsOpenOrLoading(UIFormId.ElfDetailForm))
        {
            WhileOpen.Subscribe<CloseUGuiFormEventArgs>(e =>
            {
                if (e.UIFormId == UIFormId.ElfDetailForm)
                {
                    Close();
                }
            });
        }
    }

    /// <param name="index">The index of the quality's button; 0 for all qualities.</param>
    /// <param name="isJump">Whether the list is rebuilt even if the quality is already selected.</param>
    /// <param name="defaultChainId">The chain that is shown; a negative number for all.</param>
    public void OnValueChangeQuality(int index, bool isJump, int defaultChainId)
    {
        // A tap on the quality already chosen changes nothing, whereas a jump goes on.
        if (index == Elves.CurrentQuality_Index && !isJump)
        {
            return;
        }

        var chains = Elves.EggAndElfQualityChainDic;
        if (index > 0 && !chains.ContainsKey(QualityWords.BestFirst[index - 1]))
        {
            if (!isJump)
            {
                TipsForm.ShowMessage(Texts.Get("Tips/NoSelectQualityElf"));
                return;
            }

            // The last elf or egg of this quality has merged into one of a higher quality.
            index = 0;
        }

        // Compared before the new values are stored and after the fallback above. If quality 2 has
        // just become empty, (0, -1) differs from (2, -1), so the lists start afresh; a refresh of
        // the same view keeps its place and its selection.
        bool isSame = (index, defaultChainId) == (Elves.CurrentQuality_Index, Elves.CurrentKeyID);
        Elves.CurrentQuality_Index = index;
        Elves.CurrentKeyID = defaultChainId;
        for (int i = 0; i < m_ButtonLists.Count; i++)
        {
            m_ButtonLists[i].SetChosen(i == index);
        }

        // The left list goes first, since it may reset Elves.CurrentKeyID, which UpdateScrollLoop
        // reads.
        UpdateLeftContent(index, isSame);
        UpdateScrollLoop(isSame);
    }

    private void UpdateLeftContent(int index, bool keepsPlace)
    {
        m_SortQualityChainList.Clear();
        m_SortQualityChainList.Add(c_AllChains);
        // The special eggs get a row only in the view of all qualities and only if there are some,
        // on which SpecialOf relies.
        if (index == 0)
        {
            m_SortQualityChainList.AddRange(Elves.UniversalEggDic.Count > 0 ? [ElfListManager.GetUniversalEggChainId] : []);
            m_SortQualityChainList.AddRange(Elves.MysteryEggDic.Count > 0 ? [ElfListManager.GetMysteryEggChainId] : []);
        }

        m_SortQualityChainList.AddRange(
            Elves
                .EggAndElfQualityChainDic.Where(each => index == 0 || each.Key == QualityWords.BestFirst[index - 1])
                .OrderBy(static each => each.Key)
                .SelectMany(static each => each.Value)
        );
        // The chain asked for may be missing here, for example because it doesn't belong to the
        // chosen quality.
        if (!m_SortQualityChainList.Contains(Elves.CurrentKeyID))
        {
            Elves.CurrentKeyID = c_AllChains;
        }

        m_LeftChainList.SetCount(m_SortQualityChainList.Count, keepsPlace);
        if (!keepsPlace)
        {
            m_LeftChainList.ScrollToRow(m_SortQualityChainList.IndexOf(Elves.CurrentKeyID), 0, 0);
        }
    }

    private void UpdateScrollLoop(bool keepsPlace)
    {
        m_Merging.Value = Texts.Get(
            SettingManager.Instance.Elf_FiveMergerSetting ? "UI/SetOptions/SynthesisFiveElfDetails" : "UI/ElfList/Note"
        );
        int shown = Elves.CurrentKeyID;
        m_Selected = keepsPlace ? m_Selected : null;
        // Within a group, larger merges come first. Merging entries then go from the lowest level
        // up and the rest from the highest down: levels 2 and 5 give the keys 2 and 5 in the first
        // case, -2 and -5 in the second. The config ID at the end keeps a kind together.
        m_Entries =
        [
            .. FindEntries(shown)
                .OrderBy(GroupOf)
                .ThenByDescending(static each => each.Merge)
                .ThenBy(static each => each.Merge > 0 ? each.Level : -each.Level)
                .ThenByDescending(static each => each.Quality)
                .ThenByDescending(static each => each.ConfigId),
        ];
        // Only a chain with elves can be visited, so the button is hidden if the chain has none in
        // ElfDic. The button is used for one chain after another, so the red dot of the last one
        // must be removed.
        m_BtnDetail.ActiveSelf = Elves.ElfDic.TryGetValue(shown, out var elves);
        m_BtnDetail.RemoveRedDot();
        if (elves != null)
        {
            m_BtnDetail.Label = Texts.Get("UI/ElfList/Visit", elves[0].DRElf.Name);
            m_BtnDetail.WithRedDot(4, 4, $"{shown}", ElfListManager.Form);
        }

        // Rounds up to whole shelves and shows at least four: 13 entries need (13 + 2) / 3 = 5,
        // while 7 need 3 and get an empty shelf below them.
        m_LoopScrollInit_Elf.SetCount(Math.Max(4, (m_Entries.Count + c_EntriesPerShelf - 1) / c_EntriesPerShelf), keepsPlace);
    }

    // First eggs that can merge, then elves that can, then other elves, then eggs that are too few.
    private static int GroupOf(Entry entry) =>
        (entry.Merge > 0, entry.Elf != null) switch
        {
            (true, false) => 0,
            (true, true) => 1,
            (false, true) => 2,
            _ => 3,
        };

    private List<Entry> FindEntries(int shown)
    {
        List<Entry> entries = [];
        // An ID without common eggs or elves adds nothing here. Universal and mystery eggs are
        // added further down, when their own row is chosen, and not in the view of all chains.
        foreach (int chain in shown == c_AllChains ? m_SortQualityChainList : [shown])
        {
            if (Elves.CommonEggDic.TryGetValue(chain, out var eggs))
            {
                entries.AddRange(EntriesOf(eggs));
            }

            // A merge takes elves of one kind, so the chain is split by DRElf and each kind is
            // counted alone.
            foreach (var kind in Elves.ElfDic.GetValueOrDefault(chain, []).GroupBy(static elf => elf.DRElf))
            {
                entries.AddRange(EntriesOf(kind.Key, [.. kind]));
            }
        }

        if (shown == ElfListManager.GetUniversalEggChainId)
        {
            // Universal eggs get a merge of 0 and so no button of their own.
            entries.AddRange(
                Elves
                    .UniversalEggDic.Values.SelectMany(static eggs => eggs)
                    .Select(static egg => new Entry(egg.ID, egg.Level, egg.Quality, 0, null, 0))
            );
        }

        if (shown == ElfListManager.GetMysteryEggChainId)
        {
            entries.AddRange(Elves.MysteryEggDic.Values.SelectMany(EntriesOf));
        }

        return entries;
    }

    /// <summary>
    /// Only elves with the common action status count towards a merge. Of five elves with one busy,
    /// four count; if that reaches MergeCount, those four carry the result of GetElfMergeCount(4),
    /// and the fifth stays in the list with 0.
    /// </summary>
    private static IEnumerable<Entry> EntriesOf(DRElfConfig kind, ElfInfo[] elves)
    {
        int free = elves.Count(static elf => elf.IsCommonActionStatus);
        int merge = kind.Mergable && free >= MergeCount ? ElfListManager.GetElfMergeCount(free) : 0;
        return elves.Select(elf => new Entry(kind.ID, kind.Level, kind.Quality, elf.IsCommonActionStatus ? merge : 0, elf, 0));
    }

    // If exactly one egg is missing for a merge, a universal egg of the same quality can take its place.
    private static IEnumerable<Entry> EntriesOf(List<DRItemDef> eggs)
    {
        int standIn = 0;
        // One egg is missing if one more would be used up completely: two eggs pass if
        // GetElfMergeCount(3) is 3. The list must not be empty, since its first egg gives the
        // quality.
        if (
            SettingManager.Instance.Universal_MergeSetting
            && Elves.UniversalEggDic.TryGetValue(eggs[0].Quality, out var universal)
            && ElfListManager.GetElfMergeCount(eggs.Count + 1) == eggs.Count + 1
        )
        {
            standIn = universal[0].ID;
        }

        int count = eggs.Count + (standIn > 0 ? 1 : 0);
        int merge = count >= MergeCount ? ElfListManager.GetElfMergeCount(count) : 0;
        return eggs.Select(egg => new Entry(egg.ID, egg.Level, egg.Quality, egg.Mergable ? merge : 0, null, merge > 0 ? standIn : 0));
    }

    private void BindChain(UINode cell, int index)
    {
        int chain = m_SortQualityChainList[index];
        cell.DestroyChildren();
        cell.Add(Ui.Card(true).Stretched(-6, -6, -6, -6).Hidden(chain != Elves.CurrentKeyID));
        cell.Add(new Surface("Pill", PageSurfaces.Pill).Stretched());
        cell.Add<UINode>(
            chain == c_AllChains ? Ui.Text(Texts.Get("Common/All"), Role.Note, 0.5f).Stretched(6, 0, 6, 0)
            : chain <= c_LastSpecialChain ? Ui.Picture(UIExtension.GetUIEntityAssetName(SpecialOf(chain))).Stretched(14, 14, 14, 14)
            : new Portrait($"Elf/{chain}").Stretched(2, 2, 2, 2)
        );
        cell.Add(new Button().OnClicked(() => ChooseChain(chain)).Stretched());
        cell.WithRedDot(-2, -2, chain == c_AllChains ? [] : [$"{chain}"]);
    }

    private void ChooseChain(int chain)
    {
        if (chain != Elves.CurrentKeyID)
        {
            Elves.CurrentKeyID = chain;
            // The rebind moves the mark to the chosen chain. The shelves start afresh and lose
            // their selection.
            m_LeftChainList.Rebind();
            UpdateScrollLoop(false);
        }
    }

    /// <summary>
    /// Takes the first egg under the highest key. Any chain but the universal one is treated as the
    /// mystery eggs, and the dictionary must not be empty, or MaxBy would throw.
    /// </summary>
    private static int SpecialOf(int chain) =>
        (chain == ElfListManager.GetUniversalEggChainId ? Elves.UniversalEggDic : Elves.MysteryEggDic)
            .MaxBy(static each => each.Key)
            .Value[0]
            .ID;

    private void BindShelf(UINode shelf, int index)
    {
        shelf.DestroyChildren();
        shelf.Add(new Surface("Shelf", PageSurfaces.Shelf, 16).FromTopLeft(4, 188, 604, 58));
        // The places are at 110, 310 and 510. The second condition leaves the rest of the last
        // shelf empty: with 7 entries, shelf 2 shows only entry 6.
        for (int i = 0; i < c_EntriesPerShelf && index * c_EntriesPerShelf + i < m_Entries.Count; i++)
        {
            Show(shelf, m_Entries[index * c_EntriesPerShelf + i], 110 + i * 200);
        }
    }

    private void Show(UINode shelf, Entry entry, float x)
    {
        var elf = entry.Elf;
        string name = GameEntry.ConfigTable.Tables.GetItemName(entry.ConfigId);
        if (entry.Merge > 0)
        {
            // Added before the figure, so the glow lies behind it.
            shelf.Add(Ui.Glow(230, Theme.Lamp.Lighten(0.4f)).FromTopLeft(x - 115, 0));
        }

        if (elf == null)
        {
            shelf.Add(Ui.Picture(UIExtension.GetUIEntityAssetName(entry.ConfigId), 130).CenteredAt(x, c_Ground - 66));
        }
        else
        {
            shelf.Add(
                IsAsleep(elf)
                    ? new ElfView(elf.Figure, ElfBody.Sleep, 130).StandingAt(x - 26, c_Ground - 4)
                    : new ElfView(elf.Figure, ElfBody.Idle, 176).StandingAt(x, c_Ground)
            );
            shelf.Add(new Button("Info").OnClicked(() => OnBtnSelectedCell(entry)).FromTopLeft(x - 90, 20, 180, 180));
        }

        shelf.Add(Ui.QualityBadge((int)entry.Quality).FromTopLeft(x - 96, 40));
        shelf.Add(
            new Surface("Pill", PageSurfaces.Pill)
                .FromTopLeft(x - 94, c_Ground + 2, 188, 36)
                .With(Ui.Text(entry.Level > 0 ? $"{name} {entry.Level}" : name, Role.Note, 0.5f).Stretched(10, 0, 10, 0))
        );
        if (m_Selected == entry && elf != null)
        {
            shelf.Add(CreateFacts(elf).FromTopLeft(x - 86, 84, 172, 92));
        }

        if (entry.Merge > 0)
        {
            AddMergeButton(shelf, entry, x);
        }
        else if (elf?.GetActionStatusDesc() is { Length: > 0 } status)
        {
            // The status of a sleeping elf is at the top, beside the quality, where it doesn't cover the elf.
            var pill = new Surface("Pill", PageSurfaces.Pill).With(Ui.Text(status, Role.Note, 0.5f).Stretched(10, 0, 10, 0));
            shelf.Add(IsAsleep(elf) ? pill.FromTopLeft(x - 34, c_Top + 8, 128, 36) : pill.FromTopLeft(x - 94, c_Ground - 36, 188, 36));
        }
    }

    private static UINode CreateFacts(ElfInfo elf) =>
        Ui.Card()
            .With(
                Ui.Row(Ui.Picture(CurrencyType.Power.Picture, 34), Ui.Text($"{elf.DRElf.Power}", Role.Note)).FromTopLeft(12, 6, 150, 40),
                Ui.Row(
                        Ui.Picture("MainUI/main_wpxx_bq_icon_3", 34),
                        Ui.Text($"{elf.ElfWorkCapacityLeft}/{elf.DRElf.WorkCapacity}", Role.Note)
                    )
                    .FromTopLeft(12, 46, 150, 40)
            );

    private void AddMergeButton(UINode shelf, Entry entry, float x)
    {
        // A merge of five gives more, so its button has another colour.
        var merge = shelf.Add(
            Ui.Button(Texts.Get("UI/ElfList/Btn/Merge", entry.Merge), entry.Merge > 3 ? Theme.Buy : Theme.Go)
                .Costly()
                .Named($"Merge{entry.ConfigId}")
                .FromTopLeft(x - 78, c_Ground + 42, 156, 52)
        );
        merge.Clicked += () =>
        {
            // The others of this kind stay in the list until the merge is shown.
            List<TextButton> buttons = [];
            m_LoopScrollInit_Elf.GetAllInChildren(buttons);
            // The request names the number and the kind but no single elf, so a tap on another of
            // these buttons would ask for the same merge again.
            buttons.FindAll(button => button.Name == merge.Name).ForEach(static button => button.IsEnabled = false);
            ElfMgr.Instance.NotifyELF_MERGE(entry.Merge, entry.ConfigId, "");
        };
        if (entry.StandIn > 0)
        {
            shelf.Add(
                new Surface("Pill", PageSurfaces.Pill)
                    .FromTopLeft(x - 92, c_Top, 184, 40)
                    .With(
                        Ui.Picture(UIExtension.GetUIEntityAssetName(entry.StandIn), 36).AtAnchor(0, 0.5f, 8),
                        Ui.Text(Texts.Get("UI/ElfList/Universal/UseOne"), Role.Note, 0.5f).Stretched(44, 0, 10)
                    )
            );
        }
    }

    /// <summary>
    /// Being idle isn't enough: an elf sleeps when it also has no work capacity left.
    /// </summary>
    private static bool IsAsleep(ElfInfo elf) => elf is { ActionStatusValue: ElfAction.Idle, ElfWorkCapacityLeft: 0 };

    private void OnBtnSelectedCell(Entry entry)
    {
        // A second tap on the same elf closes its facts, and a tap on another moves them there.
        m_Selected = m_Selected == entry ? null : entry;
        m_LoopScrollInit_Elf.Rebind();
    }

    /// <param name="Merge">How many of the kind merge at a time; 0 if there are too few.</param>
    /// <param name="StandIn">The universal egg that replaces a missing one; 0 for none.</param>
    private sealed record Entry(int ConfigId, int Level, Quality Quality, int Merge, ElfInfo? Elf, int StandIn);
}
