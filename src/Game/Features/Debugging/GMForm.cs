/*
 * Builds a tabbed window from which testers give or take items, and keeps the results of its
 * search in step with what the player has. GMManager.Instance holds the suggested names, the
 * results and the selected id, so a list here has to be refreshed after its data has changed
 * there. Typing or tapping in the search field shows suggestions; choosing one fires
 * DropCellEventArgs, and the form answers with a search whose results take their place. Build has
 * to run before OnOpen, because it assigns the fields that OnOpen reads.
 */
namespace Vantry.Game;

/// <summary>Fired when one of the suggested names was chosen.</summary>
public sealed class DropCellEventArgs : ValueEvent<DropCellEventArgs, string>
{
    public string SearchStr => Value;
}

/// <summary>Fired when an input field gets the focus.</summary>
public sealed class ShowKeyBoardEventArgs : ValueEvent<ShowKeyBoardEventArgs, bool>
{
    public bool RefreshList => Value;
}

/// <summary>The panel for testers: items to give, the island, and the player's progress.</summary>
public sealed class GMForm : UGuiForm
{
    private const float c_RowHeight = 60;

    private InputField Pro_IDInputField = null!;
    private InputField Pro_NumInputField = null!;
    private InputField Search_InputField = null!;
    private InputField Cacle_NumInputField = null!;
    private ListView m_Adapter = null!;
    private ListView m_Items = null!;

    protected override UINode Build()
    {
        // Runs before the pages are built, and so before this form first reads GMManager.Instance.
        GMManager.Startup();
        UINode[] pages = [BuildThings().Stretched(), new GMIslandPage().Stretched(), new GMProgressPage().Stretched()];
        void ShowPage(int chosen)
        {
            // Leaves exactly one page active: for chosen = 1, page 1 is on and pages 0 and 2 are
            // off.
            for (int i = 0; i < pages.Length; i++)
            {
                pages[i].ActiveSelf = i == chosen;
            }
        }

        ShowPage(0);
        return AnimatePanel(
            Ui.Window(
                    "GM",
                    700,
                    780,
                    Ui.Column(
                        Ui.Tabs(ShowPage, Texts.Get("UI/Backpack/Things"), Texts.Get("Function/MainMap"), Texts.Get("UI/GM/Progress")),
                        Ui.Stack(pages).Flexible()
                    ),
                    Close
                )
                .AtAnchor(0.5f, 0.5f)
        );
    }

    /// <summary>A row of input fields and buttons.</summary>
    internal static LinearBox Line(params ReadOnlySpan<UINode> children) => Ui.Row(children).Sized(0, c_RowHeight);

    /// <summary>
    /// A one-character caption such as "+" gets a width of 70, a longer one 150. The caption also
    /// becomes the node's name, so callers that repeat "+" and "-" set a distinct name afterwards.
    /// </summary>
    internal static TextButton Button(string text, Action clicked) =>
        Ui.Button(text, Theme.Calm, clicked).Named(text).Sized(text.Length > 1 ? 150 : 70, 56);

    /// <summary>
    /// False for empty text, for "1.5" and for numbers beyond the range of int; a sign is accepted,
    /// so "-3" gives -3.
    /// </summary>
    internal static bool TryRead(InputField field, out int number) => int.TryParse(field.Value, CultureInfo.InvariantCulture, out number);

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The lists need their width to place the rows.
        LayoutBox.Refresh(this);
        // Starts with suggestions for the text that is still in the field, not with results.
        OnValueChange_Search_InputField(Search_InputField.Value);
        WhileOpen.Subscribe<DropCellEventArgs>(e => DropCellEvent(e.SearchStr));
        WhileOpen.Subscribe<ShowKeyBoardEventArgs>(e => ShowKeyBoardEvent(e.RefreshList));
        // These five events can change the numbers shown in the rows, so each one leads to a new
        // count.
        WhileOpen.Subscribe<CreatItemDefEventArgs>(_ => UpdateItem());
        WhileOpen.Subscribe<RemoveItemDefEventArgs>(_ => UpdateItem());
        WhileOpen.Subscribe<CreatElfDefEventArgs>(_ => UpdateItem());
        WhileOpen.Subscribe<CurrencyUpdateEventArgs>(_ => UpdateItem());
        WhileOpen.Subscribe<HomePropUpdateEventArgs>(_ => UpdateItem());
    }

    private UINode BuildThings()
    {
        // Rows get RefreshMarks as their callback, because a newly chosen row must also take the
        // mark off the row chosen before.
        m_Items = new ListView(() => new GMItem(RefreshMarks), static (cell, index) => ((GMItem)cell).ScrollCellIndex(index))
        {
            CellSize = new Vector2(0, 70),
            Gap = 8,
            Recycled = static cell => ((GMItem)cell).ScrollCellReturn(),
        };
        // Reads dropItemeModels by index without a range check, so the count set in ShowNames must
        // match that list.
        m_Adapter = new ListView(
            static () => new DropItemHolder(),
            static (cell, index) => ((DropItemHolder)cell).UpdataData(GMManager.Instance.dropItemeModels[index])
        )
        {
            CellSize = new Vector2(0, 52),
            Gap = 6,
        };
        var page = Ui.Column(
            Line(
                new InputField("id").As(out Pro_IDInputField).Flexible(),
                new InputField("1").As(out Pro_NumInputField).Flexible(),
                Button("+", OnIncrease).Named("BtnProincrease"),
                Button("-", OnBreduce).Named("BtnProreduce")
            ),
            Line(new InputField(nameof(Categories.HuoBi)).As(out Search_InputField).Flexible(), Button("?", OnSearch).Named("BtnSearch")),
            Ui.Stack(m_Items.Named("List").Stretched(), m_Adapter.Named("Names").Stretched()).Flexible(),
            Line(
                new InputField("1").As(out Cacle_NumInputField).Flexible(),
                Button("+", OnCacleIncrease).Named("BtnCacleIncrease"),
                Button("-", OnCacleReduce).Named("BtnCacleReduce")
            )
        );
        // Subscribed only now, because the field is assigned by As(out ...) while the page above
        // is put together.
        Search_InputField.Changed += OnValueChange_Search_InputField;
        Search_InputField.Tapped += () => GameEntry.Event.Fire(this, ShowKeyBoardEventArgs.Create(true));
        return page;
    }

    /// <summary>
    /// Falls back to 1 if the text is no number: "" gives 1, "12" gives 12, and "0" stays 0.
    /// </summary>
    private static int CountOf(InputField field) => TryRead(field, out int count) ? count : 1;

    private void OnIncrease() => GiveById(GMManager.Add);

    private void OnBreduce() => GiveById(GMManager.Remove);

    private void OnCacleIncrease() => GiveChosen(GMManager.Add);

    private void OnCacleReduce() => GiveChosen(GMManager.Remove);

    /// <summary>
    /// Works on the typed id and needs no selected row; without a readable id nothing happens.
    /// </summary>
    private void GiveById(int operation)
    {
        if (TryRead(Pro_IDInputField, out int id))
        {
            GMManager.C_GM_Reward(id, CountOf(Pro_NumInputField), operation);
        }
    }

    /// <summary>
    /// Works on the row that was tapped last; an id of 0 means that none is selected, and a message
    /// says so.
    /// </summary>
    private void GiveChosen(int operation)
    {
        if (GMManager.Instance.CurrentConfigId != 0)
        {
            GMManager.C_GM_Reward(GMManager.Instance.CurrentConfigId, CountOf(Cacle_NumInputField), operation);
        }
        else
        {
            TipsForm.ShowMessage(Texts.Get("Tips/GM/NoSelect"));
        }
    }

    /// <summary>
    /// Empty text gets the fixed choice of categories, other text the names that contain it. Either
    /// way the results are hidden.
    /// </summary>
    private void OnValueChange_Search_InputField(string value)
    {
        if (value == "")
        {
            GMManager.Instance.UpdateList();
        }
        else
        {
            GMManager.Instance.UpdateList(value);
        }

        ShowNames(true);
    }

    /// <summary>
    /// The search comes last, so the results end up visible whatever the change of the text has
    /// shown.
    /// </summary>
    private void DropCellEvent(string name)
    {
        Search_InputField.Value = name;
        OnSearch();
    }

    /// <summary>
    /// Brings the suggestions back after a search has hidden them, even if the text is unchanged.
    /// </summary>
    private void ShowKeyBoardEvent(bool refreshList)
    {
        if (refreshList)
        {
            OnValueChange_Search_InputField(Search_InputField.Value);
        }
    }

    /// <summary>
    /// The results must be in listPar before the count is taken from it. With an empty field
    /// GetSearchList changes nothing, so the previous results are shown again.
    /// </summary>
    private void OnSearch()
    {
        GMManager.Instance.GetSearchList(Search_InputField.Value);
        m_Items.SetCount(GMManager.Instance.listPar.Count);
        ShowNames(false);
    }

    // The suggested names take the place of the list.
    private void ShowNames(bool isShown)
    {
        // Hidden suggestions have a count of 0; when they are shown, the count is taken afresh
        // from the list that was just refilled.
        m_Adapter.SetCount(isShown ? GMManager.Instance.dropItemeModels.Count : 0);
        m_Adapter.ActiveSelf = isShown;
        m_Items.ActiveSelf = !isShown;
    }

    /// <summary>
    /// Repeats the search, because an ItemParam keeps the number from the time it was made. Hidden
    /// results are skipped; the next search counts anew anyway.
    /// </summary>
    private void UpdateItem()
    {
        if (m_Items.ActiveSelf)
        {
            GMManager.Instance.GetSearchList(Search_InputField.Value);
            m_Items.Rebind();
        }
    }

    /// <summary>
    /// Repaints only the marks of the current cells, without binding the rows or opening their
    /// icons again.
    /// </summary>
    private void RefreshMarks()
    {
        foreach (var cell in m_Items.Cells.Values)
        {
            ((GMItem)cell).RefreshMark();
        }
    }

    private sealed class DropItemHolder : Button
    {
        private readonly Text m_Text;
        /// <summary>
        /// Read at the time of the click, so a reused row fires the name that it was given last.
        /// </summary>
        private string m_Name = "";

        public DropItemHolder()
            : base("bg")
        {
            Add(Ui.Card().Stretched());
            m_Text = Add(Ui.Text("", Role.Note).Stretched(16, 0, 16));
            Clicked += () => GameEntry.Event.Fire(this, DropCellEventArgs.Create(m_Name));
        }

        public void UpdataData(string name) => m_Text.Value = m_Name = name;
    }
}
