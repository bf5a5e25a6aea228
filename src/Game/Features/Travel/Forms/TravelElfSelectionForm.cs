/*
 * Lets the player fill the seats for a journey from a grid of all elves. The selection itself
 * lives in TravelMgr; this form changes it through taps on cells and seats and then redraws both
 * from it with RefreshStrength. OnOpen empties the selection and sorts the elves once into
 * m_GridItemModels, and RefreshElfList copies those that match the quality tab into
 * m_CurrGridItemModels, which the grid reads by index. OnBtnConfirm checks the party size and the
 * ticket before it opens SelectItemsCarryForm, which gets no parameter because the travellers stay
 * in TravelMgr.
 */
namespace Vantry.Game;

/// <summary>Chooses the travellers: at least two elves who are awake and accepted at the destination.</summary>
public sealed class TravelElfSelectionForm : UGuiForm
{
    private const int c_Slots = 5;
    private const float c_SheetHeight = 720;
    private const float c_ElfSize = 190;

    private readonly Slot[] m_Slots = new Slot[c_Slots];
    /// <summary>
    /// All elves in the order made by OnOpen. It isn't sorted again while the form is open, so
    /// cells keep their places when strength or selection changes.
    /// </summary>
    private readonly List<ElfInfo> m_GridItemModels = [];
    /// <summary>
    /// The elves that pass the quality filter. Cell indices point into this list, so the grid's
    /// count has to be set whenever its length changes.
    /// </summary>
    private readonly List<ElfInfo> m_CurrGridItemModels = [];
    private readonly TravelParallaxBackground m_Country = new();
    private ScenePage m_Page = null!;
    private ListView m_GridAdapter = null!;
    private LinearBox m_ToggleQualitys = null!;
    private Text EnegryText = null!;
    private Text ConditionTips = null!;
    private UINode m_Destination = null!;
    /// <summary>
    /// The quality to show, compared with the numeric value of DRElf.Quality; -1 shows all.
    /// </summary>
    private int m_CurrSelectedQualityIndex;

    private static TravelMgr Travel => TravelMgr.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;
    /// <summary>
    /// Looked up at each use and null if the id has no configuration, so callers have to allow for
    /// null.
    /// </summary>
    private static DRTravelDestination? Destination => TravelLooks.DestinationOf(Travel.CurrentSelectAddressId);

    protected override UINode Build()
    {
        m_Page = new ScenePage("...", m_Country.Stretched(0, c_SheetHeight - 18), c_SheetHeight, SheetStyle.Awning, Theme.Calm)
        {
            MinHeight = 480,
            MaxZoom = 1,
            Close = Close,
        };
        for (int i = 0; i < c_Slots; i++)
        {
            // A copy for the lambda: all iterations share the variable i, so every seat would
            // otherwise report 5 when tapped.
            int slot = i;
            m_Slots[i] = m_Page.Scene.Add(new Slot(() => BtnUnselectElf(slot)) { Name = $"Slot{i}" }.Sized(c_ElfSize, 230));
        }

        m_Destination = m_Page.Scene.Add(Ui.Box(150, 150).FromTopLeft(34, 100));
        // The first tab stands for all qualities, so the letters start at index 1;
        // OnClickQualityToggle subtracts that 1 again.
        m_ToggleQualitys = Ui.Tabs(OnClickQualityToggle, [Texts.Get("Common/All"), .. Ui.QualityLetters]);
        // The index is resolved against the filtered list, both when a cell is filled and when it
        // is tapped. Changing the filter therefore needs SetCount, while a changed selection needs
        // just Rebind.
        m_GridAdapter = new ListView(
            static () => new Cell(),
            (cell, index) => ((Cell)cell).UpdateData(m_CurrGridItemModels[index], () => OnBtnClick(index))
        )
        {
            Columns = 4,
            CellSize = new Vector2(162, 168),
            Gap = 12,
            ContentPadding = new Padding(0, ElfView.HatRoom, 0, 0),
            EmptyState = ElfView.EmptyListHint(),
            Recycled = static cell => ((Cell)cell).Clear(),
        };
        var inside = Ui.Column(
            Ui.Row(
                    Ui.Text("", Role.Note).As(out ConditionTips),
                    Ui.Spacer(),
                    Ui.Picture("Travel/boots", 44),
                    Ui.Text("", Role.Heading).As(out EnegryText)
                )
                .Sized(0, 44),
            m_ToggleQualitys,
            m_GridAdapter.Flexible()
        );
        inside.Gap = 10;
        m_Page.SetContent(inside);
        m_Page.SetButtons(Ui.Button(Texts.Get("UI/Travel/PackBundles"), Theme.Go, OnBtnConfirm).Named("BtnConfirm"));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Page.Sign.SetTitle(Destination?.Name ?? Texts.Get("Function/Travel"));
        m_Country.SetCountry(TravelLooks.CountryOf(Destination));
        // Has to come before RefreshElfSelectedField and RefreshElfList, which read the selection;
        // otherwise travellers from an earlier visit would still be seated.
        Travel.ClearTravellers();
        m_GridItemModels.Clear();
        // GroupOf decides first; within a group, higher levels come first, and equal levels are
        // ordered by higher quality.
        m_GridItemModels.AddRange(
            ElfMgr
                .Instance.AllElfDic.Values.OrderBy(GroupOf)
                .ThenByDescending(static elf => elf.DRElf.Level)
                .ThenByDescending(static elf => elf.DRElf.Quality)
        );
        ConditionTips.Value = ConditionDescriptionHelper.GetRequirementsDescription(Destination?.GoCondition);
        ((Toggle)m_ToggleQualitys.Children[0]).SetSilently(true);
        // Set by hand to match the first tab, which was just switched on silently.
        m_CurrSelectedQualityIndex = -1;
        WhileOpen.OpenUISubView(
            UISubViewId.TravelElfSelectionFormDestination,
            new TravelElfSelectionFormDestinationParam(m_Destination, Travel.CurrentSelectAddressId)
        );
        // Strength can change while the form is open, which affects the seats, the energy sum and
        // the reasons shown in the cells.
        Follow<ElfStrengthUpdateEventArgs>(RefreshStrength);
        RefreshElfSelectedField();
        RefreshElfList();
        GuideManager.Instance.CheckGuide(GuideID.ModelGuide_TravelChoiceElf, GuideID.ModelGuide_TravelEnterTheMap);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        // Also makes each seat forget its elf, so that the next opening loads the figures again.
        Array.ForEach(m_Slots, static slot => slot.Clear());
        m_CurrGridItemModels.Clear();
        m_GridAdapter.SetCount(0);
        base.OnClose(isShutdown, userData);
    }

    /// <summary>Whether an elf has something else to do. One who is only playing can come along at once.</summary>
    public static bool IsBusy(ElfInfo elf) => elf.IsInStage || elf.ActionStatusValue is ElfAction.Working or ElfAction.Travelling;

    // Sorts elves who can travel first, then tired ones, then those who aren't accepted, then those who work.
    private static int GroupOf(ElfInfo elf) =>
        elf.ElfWorkCapacityLeft < 1 ? 1
        : elf.DRElf.TravelUnenable || !TravelRules.CanGo(elf.DRElf, Destination) ? 2
        : IsBusy(elf) ? 3
        : 0;

    private void OnClickQualityToggle(int index)
    {
        // Tab 0 gives -1, which lets all elves through; tab 1 gives quality 0, tab 2 gives quality
        // 1.
        m_CurrSelectedQualityIndex = index - 1;
        RefreshElfList();
    }

    private void RefreshElfList()
    {
        m_CurrGridItemModels.Clear();
        m_CurrGridItemModels.AddRange(
            m_GridItemModels.Where(elf => m_CurrSelectedQualityIndex < 0 || (int)elf.DRElf.Quality == m_CurrSelectedQualityIndex)
        );
        m_GridAdapter.SetCount(m_CurrGridItemModels.Count);
    }

    /// <summary>
    /// Redraws after a change of selection or strength. The filtered list keeps its length and
    /// order, so the cells are bound again in place instead of being rebuilt through
    /// RefreshElfList.
    /// </summary>
    private void RefreshStrength()
    {
        RefreshElfSelectedField();
        m_GridAdapter.Rebind();
    }

    private void RefreshElfSelectedField()
    {
        // Keeps the layout within the seats that exist, and at least one open even if the limit is
        // 0.
        int room = Math.Clamp(Travel.MaxElfCount, 1, c_Slots);
        // Shows one locked seat beyond the open ones as long as there is space. With room for 3,
        // four seats appear 175 apart, at x = 112.5 to 637.5, and the last is locked; with room
        // for 5, none is locked.
        int shown = Math.Min(c_Slots, room + 1);
        float gap = 700f / shown;
        for (int i = 0; i < c_Slots; i++)
        {
            m_Slots[i].ActiveSelf = i < shown;
            m_Slots[i].StandingAt(375 + (i - (shown - 1) / 2f) * gap, 566);
            // Seat i shows traveller i. Past the end of the selection this passes null, which
            // makes the seat free or locked.
            m_Slots[i].Show(Travel.m_SelectedElfInfos.ElementAtOrDefault(i), i, i >= room);
        }

        EnegryText.Value = Travel.EnSum.ToString(CultureInfo.InvariantCulture);
    }

    private void BtnUnselectElf(int slot)
    {
        // Covers free and locked seats alike: neither has a traveller at its index, so the tap
        // gives a hint instead of removing someone.
        if (slot >= Travel.m_SelectedElfInfos.Count)
        {
            TipsForm.ShowMessage(Texts.Get("UI/Travel/ChooseItem/GridTips"));
            return;
        }

        Travel.RemoveTraveller(slot);
        RefreshStrength();
    }

    /// <summary>
    /// Tests the same conditions in the same order as Cell.FindReasonToStay, so that the message
    /// fits the text in the cell. GroupOf uses these conditions too; a new reason to stay belongs
    /// in all three. A chosen elf can't be added twice, as its cell has no click action.
    /// </summary>
    private void OnBtnClick(int index)
    {
        var elf = m_CurrGridItemModels[index];
        if (!TravelRules.CanGo(elf.DRElf, Destination))
        {
            TipsForm.ShowMessage(ConditionDescriptionHelper.GetRequirementsDescription(Destination!.GoCondition));
        }
        else if (elf.DRElf.TravelUnenable || elf.ElfWorkCapacityLeft < 1)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(elf.DRElf.TravelUnenable ? Prompt.Seasick : Prompt.Sleepy);
        }
        else if (IsBusy(elf))
        {
            // An elf who is busy but doesn't work in a house is in a stage.
            string where = BuildingMgr.Instance.GetBuild(elf.WorkBuildItemId)?.ItemDef.Name ?? Texts.Get("Stage/Worlds");
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.BusyElsewhere, false, "", where);
        }
        else if (Travel.m_SelectedElfInfos.Count < Travel.MaxElfCount)
        {
            Travel.AddTraveller(elf);
            RefreshStrength();
        }
        else
        {
            TipsForm.ShowMessage(Texts.Get("UI/Travel/SeatsTaken"));
        }
    }

    private void OnBtnConfirm()
    {
        if (Travel.m_SelectedElfInfos.Count < TravelRules.MinElves)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NobodyTravelsAlone);
            return;
        }

        // A ticket matters only if a destination has been assigned, that is, if its id isn't 0.
        // This step checks that one is there but doesn't spend it.
        if (
            Travel.m_AssignedDestinationConfigId != 0
            && UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.TravelDirectTicket) <= 0
        )
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoDirectTicket);
            return;
        }

        GameEntry.UI.CloseUIForm(this);
        GameEntry.UI.OpenUIForm(UIFormId.SelectItemsCarryForm);
    }

    /// <summary>A seat in the boat: taken, free, or not available yet.</summary>
    private sealed class Slot : Button
    {
        private readonly UIEntityAnchoring m_Elf = new();
        private readonly UINode m_Free;
        private readonly UINode m_Lock;
        private readonly UINode m_Bundle;
        private readonly UINode m_Vit;
        private readonly Text m_TxtVit;
        /// <summary>
        /// The elf whose figure is loaded, or null. Show compares against it to avoid loading the
        /// same figure again at each refresh.
        /// </summary>
        private ElfInfo? m_Shown;

        public Slot(Action clicked)
        {
            Clicked += clicked;
            m_Free = Add(
                new Surface("Free", PageSurfaces.Dish) { Color = Theme.Lamp, Variant = 1 }
                    .Sized(136, 52)
                    .AtAnchor(0.5f, 0, 0, 6)
                    .With(new Surface("Plus", Surfaces.Plus, 4).Sized(40).AtAnchor(0.5f, 0.5f, 0, 6))
            );
            m_Lock = Add(
                new Surface("Free", PageSurfaces.Dish) { Color = Theme.Mist }
                    .Sized(136, 52)
                    .AtAnchor(0.5f, 0, 0, 6)
                    .With(Ui.Padlock(44).AtAnchor(0.5f, 0.5f, 0, 8))
            );
            m_Bundle = Add(Ui.Box().AtAnchor(0.5f, 0));
            Add(m_Elf.Sized(c_ElfSize).AtAnchor(0.5f, 0, 0, 20));
            m_Vit = Add(Ui.Pill("Travel/boots", "00", 40).AtAnchor(0.5f, 0, 0, -18));
            m_TxtVit = m_Vit.GetInChildren<Text>()!;
        }

        /// <summary>
        /// Runs for every seat at each refresh. The states and the energy are set before the early
        /// return, because they can change while the elf stays the same. The bundle can wait behind
        /// it, since a seat is given the same number each time.
        /// </summary>
        public void Show(ElfInfo? elf, int number, bool isLocked)
        {
            m_Free.ActiveSelf = elf == null && !isLocked;
            m_Lock.ActiveSelf = isLocked;
            m_Vit.ActiveSelf = elf != null;
            m_TxtVit.Value = $"{TravelRules.EnergyOf(Tables, elf?.ElfWorkCapacityLeft ?? 0)}";
            if (elf == m_Shown)
            {
                return;
            }

            // Must precede the assignment to m_Shown, which Clear resets to null.
            Clear();
            m_Shown = elf;
            if (elf != null)
            {
                m_Bundle.Add(new SpriteView(Sprites.Get(TravelLooks.BundleOf(number)), 0.9f).AtAnchor(0.5f, 0.5f, -20, 26));
                m_Elf.Show(elf.GetDressIdOrConfigId(), static each => each.SetElfAnimCuteToIdle());
            }
        }

        public void Clear()
        {
            m_Shown = null;
            m_Elf.Clear();
            m_Bundle.DestroyChildren();
        }
    }

    /// <summary>
    /// An elf in the list, with its strength or the reason why it can't travel. The cell of a chosen elf stays there, but empty, so that
    /// the next tap hits the elf for which it is meant.
    /// </summary>
    private sealed class Cell : Button
    {
        private readonly UINode m_Card = Ui.Card().Stretched();
        private readonly UIEntityAnchoring m_Elf = new();
        private readonly Bar m_Vit = new(Theme.Go);
        private readonly Text m_TxtTip;
        /// <summary>
        /// The action for the elf now shown; null while the cell stands empty for a chosen elf, so
        /// that a tap does nothing.
        /// </summary>
        private Action? m_OnClick;

        public Cell()
            : base("Cell")
        {
            Add(m_Card);
            Add(m_Elf.Sized(116).AtAnchor(0.5f, 0, 0, 38));
            Add(m_Vit.Named("Vit").Sized(128, 24).AtAnchor(0.5f, 0, 0, 10));
            m_TxtTip = Add(Ui.Text("", Role.Tiny, 0.5f).Named("TxtTip").Sized(150, 26).AtAnchor(0.5f, 0, 0, 10));
            // Subscribed once and led through the field, because a cell is bound again and again.
            // Subscribing in UpdateData would pile up handlers for earlier elves.
            Clicked += () => m_OnClick?.Invoke();
        }

        /// <summary>
        /// Has to set everything that an earlier binding may have left, as the same cell shows
        /// other elves after scrolling, filtering or a tap. This is why both branches set the name
        /// and the action, and the card's alpha is set before the early return.
        /// </summary>
        public void UpdateData(ElfInfo elf, Action onClick)
        {
            bool isHere = !Travel.m_SelectedElfInfos.Contains(elf);
            if (isHere)
            {
                Name = "Cell";
                m_OnClick = onClick;
            }
            else
            {
                Name = "Empty";
                m_OnClick = null;
            }

            m_Card.Alpha = isHere ? 1 : 0.4f;
            if (!isHere)
            {
                Clear();
                m_Vit.ActiveSelf = false;
                m_TxtTip.ActiveSelf = false;
                return;
            }

            string reason = FindReasonToStay(elf);

            // The strength bar and the tip share one place at the bottom of the cell, so exactly
            // one of them is active.
            m_Vit.ActiveSelf = reason == "";
            m_TxtTip.ActiveSelf = reason != "";
            m_TxtTip.Value = reason;
            // A capacity of 0 gives an empty bar instead of a division by zero, and the clamp
            // holds strength above the capacity at a full bar. With 30 left of 40 the bar is
            // filled to 0.75.
            m_Vit.FillAmount = elf.DRElf.WorkCapacity > 0 ? Math.Clamp((float)elf.ElfWorkCapacityLeft / elf.DRElf.WorkCapacity, 0, 1) : 0;
            m_Vit.Caption = TravelRules.EnergyOf(Tables, elf.ElfWorkCapacityLeft).ToString(CultureInfo.InvariantCulture);
            m_Elf.Alpha = reason == "" ? 1 : 0.4f;
            m_Elf.Show(elf.GetDressIdOrConfigId());
        }

        public void Clear() => m_Elf.Clear();

        // The text that tells why the elf can't travel; "" if it can.
        private static string FindReasonToStay(ElfInfo elf)
        {
            // The first reason that applies wins: an elf that is both refused by the destination
            // and tired shows the destination's reason.
            if (!TravelRules.CanGo(elf.DRElf, Destination))
            {
                return TravelRules.BlockingReason(elf.DRElf, Destination);
            }

            if (elf.DRElf.TravelUnenable)
            {
                return Texts.Get("UI/Travel/LevelUnable");
            }

            if (elf.ElfWorkCapacityLeft < 1)
            {
                return Texts.Get("UI/Travel/NoEnergy");
            }

            return IsBusy(elf) ? elf.GetActionStatusDesc() : "";
        }
    }
}
