/*
 * Gives a tester a window to search categories, add or remove things, change the time and zoom,
 * and reset parts of the map. Build creates the controls once and OnOpen refreshes their values.
 * Two lists share one place: typing shows matching category names through ShowNames, and OnSearch
 * swaps in the rows that GMManager has put into listPar. Choosing a row only fills in the id; the
 * plus and minus buttons then send the request through GMManager.
 */
namespace Vantry.Game;

/// <summary>The tester's panel.</summary>
public sealed class GMForm : UGuiForm
{
    private const string c_TimePattern = "yyyy-MM-dd HH:mm:ss";
    private InputField m_Id = null!, m_Num = null!, m_Search = null!, m_Time = null!, m_Zoom = null!;
    private Text m_Clock = null!;
    private ListView m_List = null!, m_Names = null!;
    /// <summary>
    /// Backs the rows of m_Names, which look names up here by index.
    /// </summary>
    private List<string> m_Found = [];

    private static string Now => TimeUtility.GetClientCurrentDate().ToString(c_TimePattern, CultureInfo.InvariantCulture);

    protected override UINode Build()
    {
        // Comes first because the rows and searches below go through GMManager.Instance.
        GMManager.Startup();
        m_List = List((row, index) =>
        {
            var item = GMManager.Instance.listPar[index];
            row.Show($"{item.ConfigId}  {item.Name}  {item.Level}  x{item.Num}", () => m_Id.Value = item.ConfigId.ToString(CultureInfo.InvariantCulture));
        });
        // OnSearch runs after the assignment, so the result list ends up visible even if setting
        // the text raises Changed and shows the names again.
        m_Names = List((row, index) => row.Show(m_Found[index], () =>
        {
            m_Search.Value = m_Found[index];
            OnSearch();
        }));
        // The As calls fill the control fields while this expression is evaluated, so code that
        // uses those fields has to follow it.
        var form = PopUp(Ui.Window("GM", 700, 1000, Ui.Column(
            Ui.Row(new InputField("id").As(out m_Id, "Id").Growing(), new InputField("1").As(out m_Num, "Num").Growing(),
                Button("+", () => Reward(GMManager.Add)), Button("-", () => Reward(GMManager.Remove))).Sized(0, 60),
            Ui.Row(new InputField("HuoBi").As(out m_Search, "Search").Growing(), Button("?", OnSearch)).Sized(0, 60),
            m_Names.Named("Names").Growing(),
            m_List.Named("List").Growing(),
            Ui.Row(Ui.Text().As(out m_Clock, "Clock").Growing(), Button("Copy", OnCopyTime)).Sized(0, 60),
            Ui.Row(new InputField(c_TimePattern).As(out m_Time, "Time").Growing(), Button("Time", OnTime)).Sized(0, 60),
            Ui.Row(new InputField().As(out m_Zoom, "ZoomValue").Growing(), Button("Zoom", OnZoom), Button("Pop", BubbleMgr.Instance.OpenAllBubble)).Sized(0, 60),
            Ui.Row(Button("Fog", GMManager.C_GM_UNLOCK_FOG), Button("Items", static () => GMManager.C_GM_CLEAN(1)), Button("Bubbles", static () => GMManager.C_GM_CLEAN(3))).Sized(0, 60)), Close).At(0.5f, 0.5f));
        m_Search.Changed += ShowNames;
        m_Clock.Scope.EachFrame(() => m_Clock.Value = Now);
        return form;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Prefilled in the pattern that GetTimeStamp parses, so the tester can edit a valid time.
        m_Time.Value = Now;
        m_Zoom.Value = GameEntry.CameraManager.ZoomValue.ToString(CultureInfo.InvariantCulture);
        // The list needs its width to place the names.
        LayoutBox.Refresh(this);
        ShowNames(m_Search.Value);
    }

    private static ListView List(Action<Row, int> show) => new(static () => new Row(), (cell, index) => show((Row)cell, index)) { Cell = new Vector2(0, 56) };

    /// <summary>
    /// One-character labels such as "+" get a width of 70, longer ones such as "Copy" 150.
    /// </summary>
    private static FaceButton Button(string text, Action clicked) => Ui.Button(text, Theme.Calm, clicked).Named(text).Sized(text.Length > 1 ? 150 : 70, 56);

    private void Reward(int operation)
    {
        if (int.TryParse(m_Id.Value, CultureInfo.InvariantCulture, out int id))
        {
            // An empty or unreadable number counts as 1, whereas an unreadable id sends nothing
            // and shows a tip.
            GMManager.C_GM_Reward(id, int.TryParse(m_Num.Value, CultureInfo.InvariantCulture, out int num) ? num : 1, operation);
        }
        else
        {
            TipsForm.ShowMessage(Texts.Get("Tips/GM/NoSelect"));
        }
    }

    // The names that fit what is typed stand where the rows will.
    private void ShowNames(string typed)
    {
        // Replaced before SetCount, since rows built for the new count read from this list.
        m_Found = GMManager.GetCategoryNames(typed);
        m_Names.SetCount(m_Found.Count);
        (m_Names.ActiveSelf, m_List.ActiveSelf) = (true, false);
    }

    private void OnSearch()
    {
        // Part of a name is enough when it fits one category only.
        var names = GMManager.GetCategoryNames(m_Search.Value);
        // An exact name is taken even when it is also part of others: with names "Elf" and
        // "ElfEgg", typing "Elf" finds two but still searches "Elf". With several or no matches
        // and no exact one, the typed text goes on unchanged and GetSearchList deals with it.
        GMManager.Instance.GetSearchList(names.Contains(m_Search.Value) || names.Count != 1 ? m_Search.Value : names[0]);
        m_List.SetCount(GMManager.Instance.listPar.Count);
        (m_Names.ActiveSelf, m_List.ActiveSelf) = (false, true);
    }

    private void OnTime() => GMManager.C_GM_TIME((int)GMManager.GetTimeStamp(m_Time.Value));
    private void OnCopyTime() => CommonUtility.SetClipboardData(m_Clock.Value, static () => TipsForm.ShowMessage(Texts.Get("UI/UserInfo/Tip/IDCopy")));

    private void OnZoom()
    {
        // The parser also accepts texts such as "NaN" and "Infinity", which the second test keeps
        // away from the camera. Rejected input leaves the zoom as it is.
        if (float.TryParse(m_Zoom.Value, CultureInfo.InvariantCulture, out float zoom) && float.IsFinite(zoom))
        {
            GameEntry.CameraManager.ZoomValue = zoom;
        }
    }

    private sealed class Row : Button
    {
        private readonly Text m_Text;
        private Action? m_Chosen;

        public Row() : base("GMItem")
        {
            Add(Ui.Card().Over());
            m_Text = Add(Ui.Text("", Role.Note).Over(16, 0, 16));
            // Subscribed once for the row's life. Show only swaps m_Chosen, so a cell reused for
            // another index doesn't collect old actions.
            Clicked += () => m_Chosen?.Invoke();
        }

        public void Show(string text, Action chosen) => (m_Text.Value, m_Chosen) = (text, chosen);
    }
}
