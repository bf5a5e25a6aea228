namespace Vantry.Game;

/// <summary>The tester's panel.</summary>
public sealed class GMForm : UGuiForm
{
    private InputField m_Id = null!, m_Num = null!, m_Search = null!, m_Time = null!;
    private ListView m_List = null!;

    protected override UINode Build()
    {
        GMManager.Startup();
        m_List = new ListView(static () => new Row(), (cell, index) => ((Row)cell).Show(GMManager.Instance.listPar[index], m_Id)) { Cell = new Vector2(0, 56) };
        return PopUp(Ui.Window("GM", 700, 1000, Ui.Column(
            Ui.Row(new InputField("id").As(out m_Id, "Id").Growing(), new InputField("1").As(out m_Num, "Num").Growing(),
                Button("+", () => Reward(GMManager.Add)), Button("-", () => Reward(GMManager.Remove))).Sized(0, 60),
            Ui.Row(new InputField("HuoBi").As(out m_Search, "Search").Growing(), Button("?", OnSearch)).Sized(0, 60),
            m_List.Named("List").Growing(),
            Ui.Row(new InputField("yyyy-MM-dd HH:mm:ss").As(out m_Time, "Time").Growing(), Button("Time", OnTime)).Sized(0, 60),
            Ui.Row(Button("Fog", GMManager.C_GM_UNLOCK_FOG), Button("Items", static () => GMManager.C_GM_CLEAN(1)), Button("Bubbles", static () => GMManager.C_GM_CLEAN(3))).Sized(0, 60)), Close).At(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Time.Value = TimeUtility.GetClientCurrentDate().ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
    }

    private static FaceButton Button(string text, Action clicked) => Ui.Button(text, Theme.Calm, clicked).Named(text).Sized(text.Length > 1 ? 150 : 70, 56);

    private void Reward(int operation)
    {
        if (int.TryParse(m_Id.Value, CultureInfo.InvariantCulture, out int id))
        {
            GMManager.C_GM_Reward(id, int.TryParse(m_Num.Value, CultureInfo.InvariantCulture, out int num) ? num : 1, operation);
        }
        else
        {
            TipsForm.ShowMessage(Texts.Get("Tips/GM/NoSelect"));
        }
    }

    private void OnSearch()
    {
        // Part of a name is enough when it fits one category only.
        var names = GMManager.GetMatchingEnumNames<Categories>(m_Search.Value);
        GMManager.Instance.GetSearchList(names.Contains(m_Search.Value) || names.Count != 1 ? m_Search.Value : names[0]);
        m_List.SetCount(GMManager.Instance.listPar.Count);
    }

    private void OnTime() => GMManager.C_GM_TIME((int)GMManager.GetTimeStamp(m_Time.Value));

    private sealed class Row : Button
    {
        private readonly Text m_Text;
        private InputField? m_Target;
        private int m_ConfigId;

        public Row() : base("GMItem")
        {
            Add(Ui.Card().Over());
            m_Text = Add(Ui.Text("", Role.Note).Over(16, 0, 16));
            Clicked += () => m_Target!.Value = m_ConfigId.ToString(CultureInfo.InvariantCulture);
        }

        public void Show(ItemParam item, InputField target)
        {
            (m_Target, m_ConfigId) = (target, item.ConfigId);
            m_Text.Value = $"{item.ConfigId}  {item.Name}  {item.Level}  x{item.Num}";
        }
    }
}
