namespace Vantry.Game;

/// <summary>Chooses the elves who come along into a stage. Each needs a ticket. The player may also go alone.</summary>
public sealed class LevelElfSelectionForm : UGuiForm
{
    private readonly List<ElfInfo> m_SelectedElfInfos = [];
    private UINode m_Door = null!;
    private UINode m_World = null!;
    private GridBox m_Grid = null!;
    private LinearBox m_Qualities = null!;
    private LinearBox m_Nobody = null!;
    private TextButton m_BtnConfirm = null!;
    private DRStageList m_CurDRStageList = null!;
    private int m_Quality;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Stage/Who"), Scenery.Garden, 700)
        {
            MinHeight = 440,
            MaxZoom = 1.15f,
            Close = Close,
        };
        page.Scene.With(
            new Rays(Theme.Lamp, 720).CenteredAt(375, 300),
            new UINode().As(out m_World).Stretched(),
            new UINode().As(out m_Door).Stretched()
        );
        m_Qualities = Ui.Tabs(
            quality =>
            {
                m_Quality = quality;
                RefreshElfList();
            },
            Texts.Get("Common/All"),
            "SS",
            "S",
            "A",
            "B",
            "C"
        );
        var inside = Ui.Column(
            m_Qualities,
            ElfView.EmptyListHint().As(out m_Nobody),
            Ui.Scroll(Ui.Grid(162, 168).As(out m_Grid)).Flexible()
        );
        m_Grid.Padding = new Padding(0, ElfView.HatRoom, 0, 0);
        page.SetContent(inside);
        page.SetButtons(Ui.Button("", Theme.Go, OnBtnConfirm).As(out m_BtnConfirm));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_CurDRStageList = userData as DRStageList ?? GameEntry.ConfigTable.Tables.DTStageList.DataList[0];
        m_SelectedElfInfos.Clear();
        m_World.DestroyChildren();
        m_World.Add(new StageWorld(m_CurDRStageList.ChapterID_Ref!, 360, hasDome: true).CenteredAt(375, 290));
        m_Quality = 0;
        ((Toggle)m_Qualities.Children[0]).SetSilently(true);
        Refresh();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Grid.DestroyChildren();
        m_Door.DestroyChildren();
        m_World.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    // Elves who work in a house or play can come, too.
    private static bool CanCome(ElfInfo elf) =>
        !elf.IsInStage && elf.ActionStatusValue != ElfAction.Travelling && elf.ElfWorkCapacityLeft > 0;

    private static string VitalityOf(ElfInfo elf)
    {
        int energy = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.StageElfEnergy;
        return $"{elf.ElfWorkCapacityLeft * energy}/{elf.DRElf.WorkCapacity * energy}";
    }

    private void Refresh()
    {
        RefreshElfSelectedField();
        RefreshElfList();
        int count = m_SelectedElfInfos.Count;
        if (count == 0)
        {
            m_BtnConfirm.ShowWord(Texts.Get("Stage/Alone"));
        }
        else
        {
            m_BtnConfirm.ShowPrice(Texts.Get("Stage/Enter", count), (int)CurrencyType.StageTicket, count);
        }
    }

    private void RefreshElfSelectedField()
    {
        m_Door.DestroyChildren();
        float step = 620f / m_CurDRStageList.ElfCount;
        for (int i = 0; i < m_CurDRStageList.ElfCount; i++)
        {
            float x = 375 + (i - (m_CurDRStageList.ElfCount - 1) / 2f) * step;
            m_Door.Add(
                new Surface("Free", PageSurfaces.Dish) { Color = Theme.Lamp, Variant = 1 }
                    .Sized(150, 56)
                    .CenteredAt(x, 560)
            );
            if (i >= m_SelectedElfInfos.Count)
            {
                m_Door.Add(new Surface("Plus", Surfaces.Plus, 4).Sized(44).CenteredAt(x, 552));
                continue;
            }

            var elf = m_SelectedElfInfos[i];
            m_Door.Add(
                new Button($"Chosen{i}")
                    .OnClicked(() =>
                    {
                        m_SelectedElfInfos.Remove(elf);
                        Refresh();
                    })
                    .Sized(160, 230)
                    .CenteredAt(x, 470)
                    .With(
                        new ElfView(elf.Figure, ElfBody.Cute, 220).AtAnchor(0.5f, 0, 0, 20),
                        Ui.Pill("MainUI/main_wpxx_bq_icon_3", VitalityOf(elf), 40).AtAnchor(0.5f, 0, 0, -22)
                    )
            );
        }
    }

    private void RefreshElfList()
    {
        m_Grid.DestroyChildren();
        // Elves who can come are listed first, sorted by strength.
        var elves = ElfMgr
            .Instance.AllElfDic.Values.Where(elf => m_Quality == 0 || (int)elf.DRElf.Quality == 5 - m_Quality)
            .OrderByDescending(static elf => elf.CanGoStageLevel)
            .ThenByDescending(CanCome)
            .ThenByDescending(static elf => elf.DRElf.WorkCapacity)
            .ThenBy(static elf => elf.DRElf.Quality)
            .ThenByDescending(static elf => elf.DRElf.ID);
        foreach (var elf in elves)
        {
            AddCell(elf);
        }

        m_Nobody.ActiveSelf = m_Grid.ChildCount == 0;
    }

    private void AddCell(ElfInfo elf)
    {
        if (m_SelectedElfInfos.Contains(elf))
        {
            // The cell of a chosen elf stays empty, so that the others keep their places and the next tap hits the elf it is meant for.
            m_Grid.Add(new UINode("Empty")).Add(Ui.Card().Stretched()).Alpha = 0.4f;
            return;
        }

        var cell = m_Grid.Add(new Button($"Elf{elf.ElfServerId}").OnClicked(() => OnCellClick(elf)));
        cell.Add(Ui.Card().Stretched());
        bool canCome = CanCome(elf);
        var figure = cell.Add(new ElfView(elf.Figure, canCome ? ElfBody.Idle : ElfBody.Sleep, 124).StandingAt(81, 132));
        figure.Alpha = canCome ? 1 : 0.5f;
        if (elf.CanGoStageLevel)
        {
            float left = (float)elf.ElfWorkCapacityLeft / Math.Max(1, elf.DRElf.WorkCapacity);
            cell.Add(
                new Bar(Theme.Go) { FillAmount = left, Caption = VitalityOf(elf) }
                    .Sized(128, 24)
                    .AtAnchor(0.5f, 0, 0, 10)
            );
        }
        else
        {
            cell.Add(Ui.Text(elf.GetActionStatusDesc(), Role.Tiny, 0.5f).Sized(146, 26).AtAnchor(0.5f, 0, 0, 8));
        }
    }

    private void OnCellClick(ElfInfo elf)
    {
        if (!CanCome(elf))
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.ElfCannotCome);
        }
        else if (
            elf.ActionStatusValue == ElfAction.Working
            && BuildingMgr.Instance.GetBuild(elf.WorkBuildItemId)?.BuildInfo.WorkerLockReason is { } reason
        )
        {
            TipsForm.ShowMessage(reason);
        }
        else if (m_SelectedElfInfos.Count >= m_CurDRStageList.ElfCount)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.ElvesFull);
        }
        else
        {
            m_SelectedElfInfos.Add(elf);
            Refresh();
        }
    }

    private void OnBtnConfirm()
    {
        if (m_SelectedElfInfos.Count > 0 && !GameResourceMgr.SatisfyResourceNum((int)CurrencyType.StageTicket, m_SelectedElfInfos.Count))
        {
            TipsForm.ShowMessage(Texts.Get("Stage/NoTickets"));
            return;
        }

        // Elves who work in a house leave it first.
        foreach (var worker in m_SelectedElfInfos.Where(static elf => elf.ActionStatusValue == ElfAction.Working))
        {
            BuildingMgr.Instance.GetBuild(worker.WorkBuildItemId)?.ChangeWorkElf("");
        }

        StageChapterMgr.Instance.C_STAGE_MAP(m_CurDRStageList.ID, m_SelectedElfInfos.Select(static elf => elf.ElfServerId));
        Close();
    }
}
