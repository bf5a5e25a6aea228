/*
 * Holds a club's editable details and shows them as tappable fields. Show loads the values and
 * enables what the player's position allows. A tap goes to Edit, which opens the editor with the
 * current values and with setters as callbacks, so a change comes back into this node. Nothing is
 * sent to the server here; the owner reads the result from the public properties.
 */
namespace Vantry.Game;

/// <summary>A club's badge, name, tag and description. A player who may change one of them taps it to open a small form for it.</summary>
internal sealed class ClubSignboard : UINode
{
    private const float c_FieldHeight = 78;

    private readonly int m_EnditorType;
    private readonly SocialClubIcon icon = new(150);
    private readonly Button m_IconEnter;
    private readonly (Button Enter, Text Value) nameInput;
    private readonly (Button Enter, Text Value) tagInput;
    private readonly (Button Enter, Text Value) decsInput;
    private readonly Text decsStrCount;
    /// <summary>
    /// The order carries meaning: index 0 is joining at once, index 1 joining by application.
    /// JoinType and Show rely on it, and joinTypeChange gets the index plus 1.
    /// </summary>
    private readonly Toggle[] joinTypeToggles = [new Tab(Texts.Get("UI/Guild/OpenDoor")), new Tab(Texts.Get("UI/Guild/PleaseKnock"))];
    private string m_Name = "";
    private string m_Decs = "";
    /// <summary>
    /// A negative value means that no tag is chosen, and the field is then left empty.
    /// </summary>
    private int tagID;

    /// <param name="enditorType">0 for a club that is being founded, 1 for the player's club.</param>
    public ClubSignboard(int enditorType, Action<int>? joinTypeChange = null)
        : base(nameof(ClubSignboard))
    {
        m_EnditorType = enditorType;
        Preferred = SizeDelta = new Vector2(0, 400);
        m_IconEnter = new Button("IconEditorEnter")
            .OnClicked(() => Edit(SocialClubEditorType.clubIcon))
            .Sized(164, 168)
            .With(icon.AtAnchor(0.5f, 0.5f), Ui.Picture("UserInfo/edit", 46).AtAnchor(1, 0));
        nameInput = Field("UI/Guild/Name", SocialClubEditorType.clubName);
        tagInput = Field("UI/Guild/Motto", SocialClubEditorType.clubTag);
        decsInput = Field("UI/Guild/Board", SocialClubEditorType.clubDecs);
        // The counter is moved to the front of the children so that the pencil stays last.
        // SetEditable hides the last child, and would otherwise hide the counter and leave the
        // pencil.
        decsInput.Enter.Add(Ui.Text("", Role.Tiny, 1).As(out decsStrCount).Sized(120, 24).AtAnchor(1, 1, -16, -6)).SiblingIndex = 0;
        foreach (var door in joinTypeToggles)
        {
            door.FlexGrow = 1;
            door.Preferred = new Vector2(1, 58);
        }

        Add(
            Ui.Column(
                    Ui.Row(m_IconEnter, Ui.Column(nameInput.Enter, tagInput.Enter).Flexible()).Sized(0, 170),
                    decsInput.Enter,
                    Ui.ToggleRow(0, index => joinTypeChange?.Invoke(index + 1), joinTypeToggles).Sized(0, 64)
                )
                .Stretched()
        );
    }

    public int BadgeId => icon.ID;
    public int TagId => tagID;
    public string ClubName => m_Name;
    public string Description => m_Decs;
    public int JoinType => joinTypeToggles[0].IsOn ? ClubRules.JoinAtOnce : ClubRules.JoinByApplication;

    /// <param name="position">The player's position in the club, which decides what can be changed.</param>
    public void Show(int badgeId, string name, int tagId, string decs, int joinType, int position)
    {
        icon.Init(badgeId);
        SetName(name);
        SetTag(tagId);
        SetDescription(decs);
        // Set silently so that loading a club doesn't count as the player's choice.
        joinTypeToggles[joinType == ClubRules.JoinAtOnce ? 0 : 1].SetSilently(true);
        // The badge, the name and the way of joining are for the president only. The tag and the
        // description are open to each position whose number is above Member.
        SetEditable(position == ClubRules.President, m_IconEnter, nameInput.Enter, joinTypeToggles[0], joinTypeToggles[1]);
        SetEditable(position > ClubRules.Member, tagInput.Enter, decsInput.Enter);
    }

    private static void SetEditable(bool isAllowed, params ReadOnlySpan<Button> buttons)
    {
        foreach (var button in buttons)
        {
            button.IsEnabled = isAllowed;
            if (button is not Toggle)
            {
                // The last child is the pencil, both on the badge and in each field. Toggles have
                // none, so they are only enabled or disabled.
                button.Children[^1].ActiveSelf = isAllowed;
            }
        }
    }

    /// <summary>
    /// Builds the button and returns it with its value text, so that the setters can change the
    /// text later. The pencil has to be added last for SetEditable.
    /// </summary>
    private (Button, Text) Field(string term, SocialClubEditorType type)
    {
        var value = Ui.Text();
        var field = new Button(type.ToString())
            .OnClicked(() => Edit(type))
            .Sized(0, c_FieldHeight)
            .With(
                new Surface("Input", Surfaces.Input, 2).Stretched(),
                Ui.Text(Texts.Get(term), Role.Tiny).Sized(300, 24).AtAnchor(0, 1, 18, -6),
                value.Stretched(18, 6, 60, 28),
                Ui.Picture("UserInfo/edit", 40).AtAnchor(1, 0.5f, -12)
            );
        return (field, value);
    }

    /// <summary>
    /// m_Name keeps the name as typed, for ClubName and the editor; only the displayed text is
    /// escaped. Storing the escaped form would escape it again after each edit.
    /// </summary>
    private void SetName(string name)
    {
        m_Name = name;
        nameInput.Value.Value = Markup.Escape(name);
    }

    private void SetTag(int tagId)
    {
        tagID = tagId;
        tagInput.Value.Value = tagId < 0 ? "" : UIExtension.GetSocialClubTag(tagId);
    }

    private void SetDescription(string decs)
    {
        m_Decs = decs;
        decsInput.Value.Value = Markup.Escape(decs);
        // Counts the unescaped text, so characters added by escaping don't use up the limit.
        decsStrCount.Value = $"{decs.Length}/{ClubRules.MaxNoticeLength}";
    }

    /// <summary>
    /// The values are read at the tap, so the editor starts from the latest ones. It gets the
    /// values and callbacks of all four details, and the type tells it which one was tapped.
    /// </summary>
    private void Edit(SocialClubEditorType type) =>
        GameEntry.UI.OpenUIForm(
            UIFormId.SocialClubEditorSubForm,
            new SocialClubEditorSubParam(type)
            {
                enditorType = m_EnditorType,
                chooseIconID = icon.ID,
                clubIconCallback = icon.Init,
                chooseTagID = tagID,
                clubTagCallback = SetTag,
                oldName = m_Name,
                clubNameCallback = SetName,
                oldDesc = m_Decs,
                clubDecsCallback = SetDescription,
            }
        );
}
