namespace Vantry.Game;

/// <summary>
/// The how-to book: tabs with courses, and pages with a picture and a short text. The last page of a course has a reward.
/// </summary>
public sealed class CourseForm : UGuiForm
{
    private readonly List<int> m_Tabs = [];
    private ScenePage m_Page = null!;
    private LinearBox m_TabCourse_Parent = null!;
    private LinearBox m_LeftGroup_Parent = null!;
    private Image m_BgIMG = null!;
    private Text m_Title = null!;
    private Text m_Desc = null!;
    private Text m_PageNum = null!;
    private RoundButton m_PageBtnLeft = null!;
    private RoundButton m_PageBtnRight = null!;
    private TextButton m_Receive = null!;
    private UINode m_UNReceive = null!;
    private UINode m_RightRedPoint = null!;
    private List<DRCourse> m_CurrentCourseGroup = [];
    private int m_CurrentTabID;
    private int m_CurrentPage;
    private int m_UIEffectId;

    private static CourseManager Book => CourseManager.Instance;

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("Function/Course"), Scenery.Study with { HorizonHeight = 230 }, 660)
        {
            MinHeight = 330,
            Close = Close,
        };
        m_Page.Scene.With(
            new Surface("Board", SchoolBoard.Paint, 24)
                .FromTopLeft(130, 118, 490, 336)
                .With(
                    new Surface("Sheet", PageSurfaces.Slip, 24)
                        .Stretched(34, 34, 34, 34)
                        .With(new Image().As(out m_BgIMG).Stretched(24, 20, 24, 16))
                ),
            new ElfView(Species.OldStarlace, ElfBody.Cute, 230).StandingAt(200, 640)
        );
        m_TabCourse_Parent = m_Page.Overlay.Add(new LinearBox(true) { Name = "Tabs" }.FromTopLeft(58, 586, 640, 94));
        m_PageBtnLeft = m_Page.Overlay.Add(PageArrow.Create(-1, TurnPage).Named("BtnPageLeft").AtAnchor(0, 1, 20, -270));
        m_PageBtnRight = m_Page.Overlay.Add(PageArrow.Create(1, TurnPage).Named("BtnPageRight").AtAnchor(1, 1, -20, -270));
        m_RightRedPoint = m_PageBtnRight.Add(new RedDot().AtAnchor(1, 1, 2, 2));
        m_Receive = Ui.Button(Texts.Get("Common/Btn/TakeIt"), Theme.Buy, OnReceive).Named("BtnReceive").Sized(380, 86);
        m_Receive.Add(new RedDot().AtAnchor(1, 1, 6, 6));
        m_UNReceive = Ui.Tick(72);
        var words = m_Page.SetContent(
            Ui.Column(
                new LinearBox(true) { Gap = 10, MainAlign = Align.Center }
                    .As(out m_LeftGroup_Parent, "Courses")
                    .Sized(0, 76),
                Ui.Text("", Role.Heading, 0.5f).As(out m_Title),
                Ui.Paragraph("", Role.Body, 0.5f).As(out m_Desc),
                Ui.Text("", Role.Soft, 0.5f).As(out m_PageNum),
                Ui.Row(Ui.Spacer(), m_Receive, m_UNReceive, Ui.Spacer())
            )
        );
        words.Gap = 14;
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Tabs.Clear();
        m_Tabs.AddRange(Book.dicCourse_Page.Keys);
        m_TabCourse_Parent.DestroyChildren();
        if (m_Tabs.Count > 0)
        {
            (string, string)[] tabs =
            [
                .. m_Tabs.Select(static id =>
                    Book.dicCourseTable[id] is { } row
                        ? ("PackageGuideBig/" + row.TableIcon, Texts.Get(row.TableTxt))
                        : ("MainUI/Function/Course", $"{id}")
                ),
            ];
            var bookmarks = m_TabCourse_Parent.Add(Ui.SheetTabs(0, ChooseTab, tabs));
            for (int i = 0; i < m_Tabs.Count; i++)
            {
                WhileOpen.OpenUISubView(
                    UISubViewId.CommonRedDotUI,
                    new CommonRedDotUIParam((UINode)bookmarks.Children[i], $"{nameof(GameFunctionType.Course)}.{m_Tabs[i]}")
                    {
                        Corner = new Vector2(-4, -8),
                    }
                );
            }

            m_CurrentTabID = m_Tabs[0];
            ShowCourse(Book.dicCourse_Page[m_CurrentTabID].Values.First());
        }

        WhileOpen.Subscribe<CourseTabUpdateEventArgs>(_ => ShowCourse(Book.dicCourse_Page[m_CurrentTabID].Values.First()));
        WhileOpen.Subscribe<CourseGroupUpdateEventArgs>(e => ShowCourse(e.lsitDrCourse));
        Follow<CourseReceiveUpdateEventArgs>(() => ShowPage(m_CurrentPage));
    }

    private void ChooseTab(int index)
    {
        m_CurrentTabID = m_Tabs[index];
        GameEntry.Event.Fire(this, CourseTabUpdateEventArgs.Create());
    }

    private void ShowCourse(List<DRCourse> pages)
    {
        m_CurrentCourseGroup = pages;
        ShowPage(1);
    }

    private void ShowCourses()
    {
        m_LeftGroup_Parent.DestroyChildren();
        var courses = Book.dicCourse_Page[m_CurrentTabID].Values;
        float width = MathF.Min(220, 680f / courses.Count - 10);
        foreach (var pages in courses)
        {
            bool isChosen = pages[0].CourseID == m_CurrentCourseGroup[0].CourseID;
            var tab = m_LeftGroup_Parent.Add(
                new Button()
                    .OnClicked(() => GameEntry.Event.Fire(this, CourseGroupUpdateEventArgs.Create(pages)))
                    .Named($"Course{pages[0].CourseID}")
                    .Sized(width, 70)
            );
            tab.Add(new Surface("Tab", Surfaces.Tab, 4) { Variant = isChosen ? 1 : 0 }.Stretched());
            string title = Texts.Get(pages[0].TiTleTXT);
            var name = tab.Add(
                (isChosen ? Ui.OutlinedText(title, 22, Theme.Buy.Darken(0.6f)) : Ui.Paragraph(title, Role.Note, 0.5f)).Stretched(6, 6, 6, 4)
            );
            name.Style = name.Style with { Wraps = true, LineSpacing = 1.1f };
            if (!Book.courseBranchIds.Contains(pages[^1].ID))
            {
                tab.Add(new RedDot().AtAnchor(1, 1, 2, 2));
            }
        }
    }

    private void ShowPage(int number)
    {
        m_CurrentPage = number;
        ShowCourses();
        var page = m_CurrentCourseGroup[number - 1];
        bool isLast = number == m_CurrentCourseGroup.Count;
        bool isClaimed = Book.courseBranchIds.Contains(m_CurrentCourseGroup[^1].ID);
        m_BgIMG.Sprite = page.Icon == "" ? null : Sprites.Get(page.Icon);
        // The animation of the page.
        GameEntry.UIEntity.TryCloseUIEntity(m_UIEffectId);
        m_UIEffectId =
            page.Spine == "" ? 0 : WhileOpen.OpenUIEffect("Effect/Merge/" + page.Spine, new UIEffectItemParam { parent = m_BgIMG });
        m_Title.Value = Texts.Get(page.TiTleTXT);
        m_Desc.Value = Texts.Get(page.DescTXT);
        m_PageNum.Value = $"{number}/{m_CurrentCourseGroup.Count}";
        m_PageBtnLeft.ActiveSelf = number > 1;
        m_PageBtnRight.ActiveSelf = !isLast;
        m_RightRedPoint.ActiveSelf = !isClaimed;
        m_Receive.ActiveSelf = isLast && !isClaimed;
        m_UNReceive.ActiveSelf = isLast && isClaimed;
    }

    private void TurnPage(int by) => ShowPage(Math.Clamp(m_CurrentPage + by, 1, m_CurrentCourseGroup.Count));

    private void OnReceive()
    {
        var last = m_CurrentCourseGroup[^1];
        if (UserDataManager.Instance.GetLevel() < last.LevelLimit)
        {
            return;
        }

        var start = Roots.UI.ToLocal(m_Receive.Position.ToVector2());
        Book.C_COURSE_REWARD(last.ID, gains => TaskRewards.Fly(gains, start));
    }
}
