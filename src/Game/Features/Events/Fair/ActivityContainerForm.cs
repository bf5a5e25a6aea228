/*
 * Shows the open activities of one entrance as booths and switches between them and the
 * activities' own pages. ShowBooths builds booths and tabs from one list of models, so a position
 * in m_ItemModels is also the position of a tab and the value of m_CurrActivityIndex. A click on a
 * booth or a tab ends in OnSelectedAdapterItem, which loads the page behind a mask and swaps it in
 * by callback; BackCollectPage returns to the booths. A timer adds new activities every second,
 * while CloseViewOrFormByActivityType takes out ended ones.
 */
namespace Vantry.Game;

/// <summary>The fair: a booth for each open activity behind one entrance, and the activities' pages.</summary>
public abstract class ActivityContainerForm(GameFunctionType entrance) : UGuiForm
{
    private const float c_BarTime = 0.3f;
    private const float c_HiddenBarY = -190;
    private const int c_BoothsPerRow = 3;
    /// <summary>
    /// The same -1 that FindIndex returns for no match. ElementAtOrDefault turns it into null, and
    /// ActivityTabs.Show into no selected tab.
    /// </summary>
    private const int c_None = -1;

    private readonly List<ActivityCollect_ActivityItem> m_Booths = [];

    // The pages that are open or loading.
    private readonly List<int> m_Pages = [];
    /// <summary>
    /// Holds the red dots of the present booths. It is apart from WhileOpen because the booths can
    /// be rebuilt several times during one opening.
    /// </summary>
    private readonly Scope m_BoothScope = new("Booths");
    private List<ActivityContainerFormItemModel> m_ItemModels = [];
    private ScenePage m_collectPage = null!;
    private UINode m_activityPage = null!;
    private UINode m_Container = null!;
    private UINode m_Mask = null!;
    private UINode m_Sections = null!;
    private ActivityTabs m_Bottom = null!;
    private int m_CurrActivityIndex = c_None;
    /// <summary>
    /// The music that was set when the form opened. It plays at the booths and on pages without
    /// their own, and again after closing.
    /// </summary>
    private int m_Music;

    protected override UINode Build()
    {
        var fair = Scenery.Garden with
        {
            Props =
                "Thing/PinkTree@0.02,236*1.7 Thing/AppleTree@0.98,236*1.8 Fair/tent@0.17,206*1 Fair/booth@0.85,202*1 Thing/Flowers@0.06,130*1.5 Thing/Flowers@0.95,120*1.5",
        };
        m_collectPage = new ScenePage(Texts.Get("UI/Fair/Title"), fair, 900) { MinHeight = 480, Close = Close };
        m_collectPage.Scene.With(
            Ui.Glow(0, Theme.Lamp.Lighten(0.4f)).FromTopLeft(205, 110, 340),
            new SpriteView(Sprites.Get("Fair/stand")).FromTopLeft(375, 274),
            new SpriteView(Sprites.Get("Fair/wheel")) { RotationAt = static now => now * 9 % 360 }.FromTopLeft(375, 274),
            new ElfView(Species.Sootsel, ElfBody.Cute, 170).StandingAt(206, 440),
            new ElfView(Species.Skeinlet, ElfBody.Walk, 170).StandingAt(556, 440)
        );
        m_collectPage.SetContent(Ui.Scroll(new LinearBox(false) { Gap = 22, Padding = new Padding(10, 0, 10, 0) }.As(out m_Sections)));
        m_Bottom = new ActivityTabs(BackCollectPage);
        m_activityPage = new UINode("ActivityPage")
            .Stretched()
            .With(
                new UINode().As(out m_Container).Stretched(),
                m_Bottom.Sized(Screen.DesignSize.X, ActivityUISubView.Foot).AtAnchor(0.5f, 0)
            );
        m_Bottom.OnSelected += OnSelectedAdapterItem;
        return new UINode("Fair")
            .Stretched()
            .With(
                m_collectPage,
                m_activityPage,
                new UINode { IsPressTarget = true }
                    .As(out m_Mask)
                    .Stretched()
            );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Must be read before BackCollectPage below, which already plays m_Music.
        m_Music = SoundExtension.MusicConfigId;
        // The form may have been closed while the tabs were moved away.
        m_Bottom.AnchoredPosition = Vector2.Zero;
        ShowBooths(OpenActivities);
        BackCollectPage();
        WhileOpen.Repeat(
            1,
            () =>
            {
                OpenBooths();
                ItemCountDown();
            }
        );
        if (userData is ActivityBaseViewParam start)
        {
            // With a ChildActivityId of 0, Matches accepts each booth of the activity, so the last
            // of them opens. If none matches, the index is -1 and OnSelectedAdapterItem does
            // nothing, which leaves the booths in view.
            OnSelectedAdapterItem(m_ItemModels.FindLastIndex(each => each.Matches(start.ActivityType, start.ChildActivityId)));
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        // A copy is passed, as ClosePages removes entries from m_Pages while it walks through its
        // argument.
        ClosePages([.. m_Pages]);
        m_BoothScope.End();
        m_Bottom.Clear();
        if (!isShutdown)
        {
            PlayMusic(m_Music);
        }

        base.OnClose(isShutdown, userData);
    }

    /// <summary>
    /// Collects the list anew at each access. Models from two accesses needn't be equal even for
    /// the same booth, since a record compares its RedDotPath array by reference; compare them with
    /// Matches instead.
    /// </summary>
    private List<ActivityContainerFormItemModel> OpenActivities =>
        [.. ActivityMgr.Instance.GetActivities(entrance).SelectMany(static each => each.GetActivityContainerFormItemModel())];

    /// <summary>Removes the booths of an activity that has ended. If its page is open, the nearest other one opens.</summary>
    public void CloseViewOrFormByActivityType(GameFunctionType type, int childActivityId = 0)
    {
        // Model and position are both taken before RemoveAll, which shifts the indexes.
        var current = m_ItemModels.ElementAtOrDefault(m_CurrActivityIndex);
        int place = m_CurrActivityIndex;
        if (m_ItemModels.RemoveAll(each => each.Matches(type, childActivityId)) == 0)
        {
            return;
        }

        if (m_ItemModels.Count == 0)
        {
            Close();
            return;
        }

        ShowBooths(m_ItemModels);
        // Without this reset, the next page might not open. If the page at 2 ends, the booth after
        // it moves to 2, and OnSelectedAdapterItem(2) would take it for the page that is already
        // open.
        m_CurrActivityIndex = c_None;
        if (current == null)
        {
            return;
        }

        // Another activity has ended, so the open page stays and just its index is corrected: if
        // booth 1 of 0 to 4 goes, a page at 3 is now at 2. The models are the same instances as
        // before, so IndexOf finds them.
        int index = m_ItemModels.IndexOf(current);
        if (index >= 0)
        {
            m_CurrActivityIndex = index;
            m_Bottom.Show(index);
            return;
        }

        // The position from before the removal still serves as the centre of the search. If no
        // remaining booth has a page, the form closes.
        int next = GetNextActivityIndex(place);
        if (next >= 0)
        {
            OnSelectedAdapterItem(next);
        }
        else
        {
            Close();
        }
    }

    /// <summary>Moves the tabs away while something fills the screen.</summary>
    public void SetUIOut() => MoveBar(c_HiddenBarY);

    public void SetUIIn() => MoveBar(0);

    /// <summary>Blocks all input, or allows it again.</summary>
    public void SetMask(bool isShown) => m_Mask.ActiveSelf = isShown;

    /// <summary>
    /// Starts from the present height, so a move that is reversed halfway goes on without a jump.
    /// </summary>
    private void MoveBar(float y) =>
        WhileOpen.Tween(m_Bottom.AnchoredPosition.Y, y, c_BarTime, height => m_Bottom.AnchoredPosition = new Vector2(0, height));

    /// <summary>
    /// The common way in for booths, tabs, scrolling and the start parameter. An index outside the
    /// list, or a model whose activity no longer exists, is ignored.
    /// </summary>
    private void OnSelectedAdapterItem(int index)
    {
        if (m_ItemModels.ElementAtOrDefault(index) is not { } model || model.Activity is not { } activity)
        {
            return;
        }

        // A tap may have switched on a tab whose page isn't going to open, so the selection is put
        // back to the current one. An activity without a page then runs its own click action
        // instead.
        if (!model.HasPage || index == m_CurrActivityIndex)
        {
            m_Bottom.Show(m_CurrActivityIndex);
            if (!model.HasPage)
            {
                activity.ActivityContainerFormItemClickAction(model.ChildActivityId);
            }

            return;
        }

        var row = activity.DRActivity!;
        // The former pages stay open until the next one is visible.
        int[] former = [.. m_Pages];
        m_CurrActivityIndex = index;
        SetMask(true);
        // The new id joins m_Pages after the former ones were copied, so the callback closes the
        // old pages and not this one. Until then both are listed, and leaving closes both.
        m_Pages.Add(
            GameEntry.UISubView.OpenUISubView(
                row.UISubViewId[row.IsReskin ? Math.Max(1, activity.Info!.ReskinType) - 1 : 0],
                new ActivityUISubViewParam(
                    model.ActivityType,
                    model.ChildActivityId,
                    this,
                    m_Container,
                    _ =>
                    {
                        ClosePages(former);
                        SetMask(false);
                        PlayMusic(row.Music == 0 ? m_Music : row.Music);
                        m_collectPage.ActiveSelf = false;
                        m_activityPage.ActiveSelf = true;
                        // Reads the field rather than the captured index, because OpenBooths may
                        // have moved the activity to another position while the page was loading.
                        m_Bottom.Show(m_CurrActivityIndex);
                    }
                )
            )
        );
    }

    private void ClosePages(int[] pages)
    {
        foreach (int page in pages)
        {
            m_Pages.Remove(page);
            GameEntry.UISubView.TryCloseUISubView(page);
        }
    }

    /// <summary>
    /// Also closes a page that is still loading, and therefore lifts the mask itself instead of
    /// relying on that page's callback.
    /// </summary>
    private void BackCollectPage()
    {
        ClosePages([.. m_Pages]);
        m_CurrActivityIndex = c_None;
        m_collectPage.ActiveSelf = true;
        m_activityPage.ActiveSelf = false;
        SetMask(false);
        PlayMusic(m_Music);
    }

    // The nearest booth that has a page; of two at the same distance, the earlier one.
    private int GetNextActivityIndex(int place) =>
        Enumerable
            .Range(0, m_ItemModels.Count)
            .OrderBy(i => Math.Abs(i - place))
            .ThenBy(static i => i)
            .FirstOrDefault(i => m_ItemModels[i].HasPage, c_None);

    /// <summary>
    /// Replaces the list, the tabs and the booths, but leaves m_CurrActivityIndex alone. Callers
    /// must set it again for the new list and call m_Bottom.Show, because the new tabs start
    /// without a selection from here.
    /// </summary>
    private void ShowBooths(List<ActivityContainerFormItemModel> models)
    {
        m_ItemModels = models;
        m_Bottom.Fill(m_ItemModels);
        // Ends the red dots of the old booths before their nodes are destroyed.
        m_BoothScope.Restart();
        m_Booths.Clear();
        m_Sections.DestroyChildren();
        // True sorts after false, so the descending order puts the activities of limited time on
        // top.
        foreach (var section in m_ItemModels.GroupBy(static each => each.IsTimeLimited).OrderByDescending(static section => section.Key))
        {
            m_Sections.Add(Ui.Text(Texts.Get(section.Key ? "UI/Fair/FewDays" : "UI/Fair/AlwaysHere"), Role.Heading));
            var grid = m_Sections.Add(Ui.Grid(206, 290));
            grid.Columns = c_BoothsPerRow;
            grid.Gap = 20;
            foreach (var model in section)
            {
                // The index in the whole list, not in the section. In a list of permanent,
                // limited, permanent, the limited booth stands first but must select 1, the
                // position of its tab.
                int index = m_ItemModels.IndexOf(model);
                m_Booths.Add(
                    grid.Add(new ActivityCollect_ActivityItem(model, m_Booths.Count, m_BoothScope, () => OnSelectedAdapterItem(index)))
                );
            }
        }

        if (m_ItemModels.Count == 0)
        {
            m_Sections.Add(Ui.EmptyState(new ElfView(Species.Buttonby, ElfBody.Idle, 200), Texts.Get("UI/Fair/NothingOn")));
        }
    }

    // Adds the booths of activities that have just begun.
    private void OpenBooths()
    {
        var all = OpenActivities;
        if (all.Exists(each => !m_ItemModels.Exists(other => other.Matches(each.ActivityType, each.ChildActivityId))))
        {
            // Taken before ShowBooths replaces the list to which m_CurrActivityIndex refers.
            var current = m_ItemModels.ElementAtOrDefault(m_CurrActivityIndex);
            ShowBooths(all);
            // Looks for the open activity by type and child, as its model in the new list may be
            // another instance.
            m_CurrActivityIndex =
                current == null ? c_None : m_ItemModels.FindIndex(each => each.Matches(current.ActivityType, current.ChildActivityId));
            m_Bottom.Show(m_CurrActivityIndex);
        }
    }

    private void ItemCountDown()
    {
        m_Booths.ForEach(static booth => booth.RefreshCountDown());
        m_Bottom.RefreshCountDown();
    }
}

/// <summary>
/// The fair for the RegularActivity entrance. It notes the opening in the settings before the base
/// class builds the booths.
/// </summary>
public sealed class ActivityRegularContainerForm() : ActivityContainerForm(GameFunctionType.RegularActivity)
{
    protected override void OnOpen(object? userData)
    {
        SettingManager.SetActivityPageOpenTimes();
        base.OnOpen(userData);
    }
}
