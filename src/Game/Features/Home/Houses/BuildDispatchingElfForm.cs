namespace Vantry.Game;

/// <summary>Chooses the elf that works in a building. A player who has none for it sees which kinds could.</summary>
public sealed class BuildDispatchingElfForm : UGuiForm
{
    private const float c_Ground = 590;

    private List<ElfInfo> m_Models = [];
    private List<(DRElfConfig Elf, bool IsUnlock)> m_Kinds = [];
    private BuildItemCtrl m_BuildCtrl = null!;
    private ScenePage m_Page = null!;
    private UINode m_Details = null!;
    private UINode m_BtnDetails = null!;
    private Text m_TxtNotElfStateTitle = null!;
    private ListView m_Adapter = null!;
    private TextButton m_CanConfirmState = null!;
    private Text m_CantConfirmState = null!;
    private int m_LastSelectedIndex;

    private ElfInfo Selected => m_Models[m_LastSelectedIndex];
    private bool IsWorkingHere => Selected.ElfServerId == m_BuildCtrl.BuildInfo.WorkInBuildElfId;

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", Backdrops.Country("house", 1.38f), 660, SheetStyle.Wood)
        {
            MinHeight = 400,
            MaxZoom = 1,
            Close = Close,
        };
        m_Details = m_Page.Scene.Add(new UINode("Details").Stretched());
        m_Adapter = new ListView(static () => new UINode("Cell"), Bind) { Columns = 4, CellSize = new Vector2(162, 176) };
        m_Page.SetContent(Ui.Column(Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtNotElfStateTitle).Sized(0, 64), m_Adapter.Flexible()));
        m_BtnDetails = m_Page.Overlay.Add(
            new RoundButton("HUD/help", "", Theme.Calm, 72)
                .OnClicked(() => GameEntry.UI.OpenUIForm(UIFormId.BuildCanDispatchedElfForm, m_BuildCtrl))
                .Named("BtnDetails")
                .AtAnchor(1, 0, -26, 690)
        );
        m_CanConfirmState = m_Page.SetButtons(Ui.Button("", Theme.Go, OnBtnConfirm).Named("BtnConfirm"));
        m_CantConfirmState = m_Page.Sheet.Add(Ui.Text("", Role.Heading, 0.5f).Sized(640, 60).AtAnchor(0.5f, 0, 0, 44));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_BuildCtrl = (BuildItemCtrl)userData!;
        m_Page.Sign.SetTitle(m_BuildCtrl.ItemDef.Name);
        m_Models = WorkElves.Of(m_BuildCtrl);
        m_LastSelectedIndex = 0;
        bool hasElves = m_Models.Count > 0;
        m_Kinds = hasElves ? [] : WorkElves.KindsOf(m_BuildCtrl);
        string? why = hasElves
            ? m_BuildCtrl.BuildInfo.WorkerLockReason
            : Texts.Get("UI/BuildDispatchingElf/Desc2", m_BuildCtrl.ItemDef.Name);
        m_Details.ActiveSelf = hasElves;
        m_BtnDetails.ActiveSelf = hasElves;
        m_TxtNotElfStateTitle.ActiveSelf = why != null;
        m_TxtNotElfStateTitle.Value = why ?? "";
        m_Adapter.SetCount(hasElves ? m_Models.Count : m_Kinds.Count);
        RefreshDetails();
        CheckGuide();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Details.DestroyChildren();
        m_Adapter.SetCount(0);
        base.OnClose(isShutdown, userData);
    }

    private void Bind(UINode cell, int index)
    {
        cell.DestroyChildren();
        if (m_Models.Count == 0)
        {
            cell.Add(WorkElves.CardOf(m_Kinds[index].Elf, m_Kinds[index].IsUnlock).Stretched());
            return;
        }

        var elf = m_Models[index];
        cell.Add(new Button("Elf").OnClicked(() => OnElfClick(index)).Stretched())
            .With(
                Ui.Card(index == m_LastSelectedIndex).Stretched(),
                new Portrait($"Elf/{elf.Figure}").Sized(122).AtAnchor(0.5f, 1, 0, -8),
                Ui.Text(elf.DRElf.Name, Role.Note, 0.5f).Sized(144, 34).AtAnchor(0.5f, 0, 0, 6),
                Ui.QualityBadge((int)elf.DRElf.Quality, 26).AtAnchor(0, 1, 8, -8)
            );
        if (!elf.IsCommonActionStatus)
        {
            cell.Add(new Badge(elf.GetActionStatusDesc(), Theme.Title).Sized(110, 30).AtAnchor(0.5f, 0, 0, 40));
        }
    }

    private void OnElfClick(int index)
    {
        if (index != m_LastSelectedIndex)
        {
            m_LastSelectedIndex = index;
            m_Adapter.Rebind();
            RefreshDetails();
        }
    }

    private void RefreshDetails()
    {
        m_Details.DestroyChildren();
        bool canConfirm = m_Models.Count > 0 && (Selected.IsCommonActionStatus || IsWorkingHere);
        m_CanConfirmState.ActiveSelf = canConfirm;
        m_CantConfirmState.Value = "";
        if (m_Models.Count == 0)
        {
            return;
        }

        var elf = Selected.DRElf;
        m_CanConfirmState.Color = m_BuildCtrl.BuildInfo.WorkerLockReason == null ? Theme.Go : Theme.Off;
        m_CanConfirmState.Label = IsWorkingHere ? Texts.Get("UI/Operate/CallHome") : Texts.Get("Common/Btn/Confirm");
        if (!canConfirm)
        {
            m_CantConfirmState.Value =
                Selected.ActionStatusValue == ElfAction.Working && BuildingMgr.Instance.GetBuild(Selected.WorkBuildItemId) is { } other
                    ? Texts.Get("UI/Operate/WorksAt", other.ItemDef.Name)
                    : Selected.GetActionStatusDesc();
        }

        m_Details.Add(Ui.Plinth(300, (int)elf.Quality).CenteredAt(215, c_Ground));
        m_Details.Add(new ElfView(Selected.Figure, ElfBody.Cute, 360).StandingAt(215, c_Ground));
        var facts = Ui.Column(
            Ui.Row(Ui.QualityBadge((int)elf.Quality, 44), Ui.Text(elf.Name, Role.Heading)),
            Ui.Text(Texts.Get("Common/Level1", elf.Level), Role.Soft)
        );
        foreach (var attr in elf.WorkAttr)
        {
            facts.Add(
                Ui.Row(Ui.Picture(attr.Attr_Ref!.TypeIcon, 44), Ui.Paragraph(attr.Attr_Ref.GetDesc((float)attr.Num), Role.Note).Flexible())
                    .Sized(0, 56)
            );
        }

        m_Details.Add(Ui.Card().FromTopLeft(400, 290, 330, facts.Measure(294).Y + 36)).Add(facts.Stretched(20, 16, 16, 20));
    }

    private void OnBtnConfirm()
    {
        if (m_BuildCtrl.BuildInfo.WorkerLockReason is { } reason)
        {
            TipsForm.ShowMessage(reason);
            return;
        }

        if (!IsWorkingHere)
        {
            GameEntry.Sound.PlayUISound(SoundId.ElfToWork);
        }

        m_BuildCtrl.ChangeWorkElf(IsWorkingHere ? "" : Selected.ElfServerId);
        Close();
    }

    // The guide for assigning an elf takes place at the vegetable patch.
    private void CheckGuide()
    {
        if (m_BuildCtrl.BuildDef.BuildID != HouseId.Patch)
        {
            return;
        }

        var guides = GuideManager.Instance;
        if (!m_Models.Exists(static elf => elf.WorkBuildItemId == ""))
        {
            guides.CheckGuideAfterCurrent(GuideID.BuildGuide_HuaPu3, WhileOpen);
        }
        else if (guides.JustCheckGuide(GuideID.BuildGuide_HuaPu4) != GuideID.None)
        {
            guides.GuideSave(GuideID.BuildGuide_HuaPu2, GuideID.BuildGuide_HuaPu2);
            guides.CheckGuideAfterCurrent(GuideID.BuildGuide_HuaPu4, WhileOpen);
        }
    }
}
