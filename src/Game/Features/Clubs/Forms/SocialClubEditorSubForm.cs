/*
 * One window for several small edits; the parameter's type decides what OnOpen puts on the page
 * and what Save does with it. Choices are kept in m_Chosen, while texts are read from m_Input. For
 * the player's own club a change is sent to the server and the callback runs after the reply;
 * otherwise the value goes straight to the callback. Positions are sent in either case. Both ways
 * finish in End, which calls back and closes. New names, and new descriptions that aren't empty,
 * pass through Check first, which answers later.
 */
namespace Vantry.Game;

/// <summary>Edits one property of a club: its badge, tag, name or description, or the position of a member.</summary>
public sealed class SocialClubEditorSubForm : UGuiForm
{
    /// <summary>
    /// The value of enditorType that makes Save send the change to the server instead of only
    /// handing it back.
    /// </summary>
    private const int c_Own = 1;

    private Window m_Window = null!;
    /// <summary>
    /// Emptied and filled again on each opening, while the window and its button stay.
    /// </summary>
    private UINode m_Page = null!;
    /// <summary>
    /// Replaced by AddInputField, since the field of the last opening goes with the page's
    /// children.
    /// </summary>
    private InputField m_Input = new();
    /// <summary>
    /// Starts as a text outside the page because Check also resets the count for names, which show
    /// none.
    /// </summary>
    private Text m_Count = new();
    private SocialClubEditorSubParam _param = null!;
    /// <summary>
    /// A badge id, a tag id or a position, depending on the parameter's type. It must be set before
    /// AddChoices, which switches on the matching toggle.
    /// </summary>
    private int m_Chosen;

    private static SocialClubMgr Clubs => SocialClubMgr.Instance;
    private static DRGlobalConstant Constants => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;
    private bool IsOwn => _param.enditorType == c_Own;

    protected override UINode Build()
    {
        // The title is only a blank here, as each case in OnOpen sets its own.
        m_Window = Ui.Window(
            " ",
            650,
            620,
            Ui.Column(
                Ui.Column().As(out m_Page),
                Ui.Row(Ui.Spacer(), Ui.Button(Texts.Get("Common/Btn/Confirm"), Theme.Go, Save).Named("SaveBtn").Sized(300, 76), Ui.Spacer())
                    .Sized(0, 90)
            ),
            Close
        );
        return AnimatePanel(m_Window.FitHeight(280).AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        _param = (SocialClubEditorSubParam)userData!;
        m_Page.DestroyChildren();
        switch (_param.type)
        {
            case SocialClubEditorType.clubIcon:
                m_Chosen = _param.chooseIconID;
                m_Window.Title = Texts.Get("UI/Guild/Badge");
                AddChoices(1, ClubRules.BadgeCount, 4, static id => new Choice(new SocialClubIcon(104, id), "", 134, 130));
                break;
            case SocialClubEditorType.clubTag:
                // A negative id becomes 0, so the first tag is preselected: -1 gives 0, and 3
                // stays 3.
                m_Chosen = Math.Max(0, _param.chooseTagID);
                m_Window.Title = Texts.Get("UI/Guild/Motto");
                AddChoices(0, ClubRules.TagCount, 2, static id => new Tab(UIExtension.GetSocialClubTag(id)).Sized(270, 62));
                break;
            case SocialClubEditorType.clubName:
                m_Window.Title = Texts.Get("UI/Guild/Rename");
                AddInputField(_param.oldName, ClubRules.MaxNameLength);
                // Only renaming the player's own club costs diamonds, so the price is left out
                // otherwise.
                if (IsOwn)
                {
                    m_Page
                        .Add(Ui.Text(Texts.Get("UI/Guild/RenamePrice", Constants.ChangeGuildNameCost), Role.Body, 0.5f).Sized(0, 40))
                        .Add(Ui.Picture(CurrencyType.Diamond.Picture, 34).AtAnchor(0.5f, 0.5f, 6));
                }

                break;
            case SocialClubEditorType.clubDecs:
                m_Window.Title = Texts.Get("UI/Guild/Board");
                AddInputField(_param.oldDesc, ClubRules.MaxNoticeLength);
                m_Count = Ui.Text("", Role.Tiny, 1).Sized(0, 28);
                m_Page.Add(m_Count);
                m_Input.Changed += Count;
                // The old text was put in before Count was attached, so the first count has to be
                // made here.
                Count(_param.oldDesc);
                break;
            default:
                m_Chosen = _param.oldPosition;
                m_Window.Title = Texts.Get("UI/Guild/Appoint");
                // The name is escaped so that characters in it are not read as markup.
                m_Page.Add(Ui.Paragraph(Texts.Get("UI/Guild/ChangePosition/ChangeTo", Markup.Escape(_param.userName)), Role.Body, 0.5f));
                AddChoices(
                    ClubRules.Member,
                    ClubRules.President,
                    1,
                    static position => new Tab(SocialClubMemberHolder.TitleOf(position)).Sized(400, 64)
                );
                break;
        }

        base.OnOpen(userData);
    }

    // Lets the player choose one of several numbered options.
    private void AddChoices(int first, int last, int columns, Func<int, Toggle> make)
    {
        var group = new ToggleGroup();
        var rows = Ui.Column();
        for (int i = first; i <= last; i++)
        {
            // A for loop has one variable for all its rounds. Without this copy each handler would
            // see the value that i has after the loop.
            int id = i;
            var toggle = make(id);
            toggle.Group = group;
            toggle.SetSilently(id == m_Chosen);
            // Switching to another toggle can also report the old one as off. That must not change
            // the choice, so only a toggle that goes on sets it.
            toggle.Changed += isOn => m_Chosen = isOn ? id : m_Chosen;
            // Begins a row after every full set of columns. Badges start at 1 and stand in fours,
            // so 1, 5 and 9 begin rows; subtracting first keeps this right for any start.
            if ((i - first) % columns == 0)
            {
                rows.Add(
                    new LinearBox(true)
                    {
                        Name = "Row",
                        Gap = 8,
                        MainAlign = Align.Center,
                    }.Sized(0, toggle is Choice ? 132 : 66)
                );
            }

            // The last child is the row begun most recently, and the first round always begins
            // one.
            rows.Children[^1].Add(toggle);
        }

        m_Page.Add(rows);
    }

    private void AddInputField(string old, int longest)
    {
        m_Input = new InputField { CharacterLimit = longest, Value = old };
        m_Page.Add(Ui.Box(0, 84, m_Input.Stretched(0, 12, 0, 8)));
    }

    private void Count(string text) => m_Count.Value = $"{text.Length}/{ClubRules.MaxNoticeLength}";

    private void Save()
    {
        switch (_param.type)
        {
            // Must stand before the other badge cases, or an unchanged badge would be sent or
            // handed back.
            case SocialClubEditorType.clubIcon when m_Chosen == _param.chooseIconID:
                Close();
                break;
            case SocialClubEditorType.clubIcon when IsOwn:
                // The callback gets the badge from the reply, not the one that was chosen.
                Clubs.C_CLUB_UPDATE_badgeId(m_Chosen, reply => End(_param.clubIconCallback, reply.BadgeId));
                break;
            case SocialClubEditorType.clubIcon:
                End(_param.clubIconCallback, m_Chosen);
                break;
            case SocialClubEditorType.clubTag when IsOwn:
                Clubs.C_CLUB_UPDATE_tagId(m_Chosen, reply => End(_param.clubTagCallback, reply.TagId));
                break;
            case SocialClubEditorType.clubTag:
                End(_param.clubTagCallback, m_Chosen);
                break;
            case SocialClubEditorType.clubName:
                SaveName(m_Input.Value);
                break;
            case SocialClubEditorType.clubDecs:
                SaveDesc(m_Input.Value);
                break;
            default:
                SavePosition();
                break;
        }
    }

    /// <summary>
    /// The callback is optional; the form closes with or without it.
    /// </summary>
    private void End<T>(Action<T>? callback, T value)
    {
        callback?.Invoke(value);
        Close();
    }

    /// <summary>
    /// The tests that can be made at once come first, and the word check, which answers later,
    /// comes last. A name that is empty, invalid or too dear leaves the form open.
    /// </summary>
    private void SaveName(string name)
    {
        if (name == "")
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NullName"));
            // Puts the old name back, so the player doesn't go on from an empty field.
            m_Input.Value = _param.oldName;
        }
        else if (name == _param.oldName)
        {
            Close();
        }
        else if (!ClubRules.IsValidName(name))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/GuildNameIllegality"));
        }
        else if (IsOwn && UserDataManager.Instance.GetDiamond() < Constants.ChangeGuildNameCost)
        {
            GameEntry.UI.OpenItemAccessForm((int)CurrencyType.Diamond);
        }
        else
        {
            Check(
                name,
                "Tips/GuildNameSensitive",
                () =>
                {
                    if (!IsOwn)
                    {
                        End(_param.clubNameCallback, name);
                        return;
                    }

                    // The price is confirmed only after the name has passed the check. The
                    // confirmed name is the one that was checked, even if the field has changed
                    // since.
                    GameEntry.UI.OpenDialog(
                        new DialogParams
                        {
                            ContentMode = DialogContent.Price,
                            Title = Texts.Get("UI/ModifyName/Title"),
                            Message = Texts.Get("UI/ModifyName/Ask", Texts.Get("UI/ModifyName/Title")),
                            Amount = Constants.ChangeGuildNameCost.ToString(CultureInfo.InvariantCulture),
                            ItemEntityID = (int)CurrencyType.Diamond,
                            OnClickConfirm = _ => Clubs.C_CLUB_UPDATE_name(name, _ => End(_param.clubNameCallback, name)),
                        }
                    );
                }
            );
        }
    }

    private void SaveDesc(string text)
    {
        // Shared by the two ways to save: directly for an empty text, and after the check for
        // others.
        void Keep()
        {
            if (IsOwn)
            {
                Clubs.C_CLUB_UPDATE_announcement(text, _ => End(_param.clubDecsCallback, text));
            }
            else
            {
                End(_param.clubDecsCallback, text);
            }
        }

        if (text == _param.oldDesc)
        {
            Close();
        }
        else if (text == "")
        {
            // Unlike a name, a description may be empty, and there are no words to check then.
            Keep();
        }
        else
        {
            Check(text, "Tips/GuildAnnouncementSensitive", Keep);
        }
    }

    /// <summary>
    /// Runs keep only for a text that passes while the form is still available. A refused text is
    /// cleared from the field and the given tip is shown.
    /// </summary>
    private void Check(string text, string tip, Action keep) =>
        SensitiveWords.Instance.AsyncSensitiveCheck(
            text,
            isClean =>
            {
                // The answer may arrive after the player has closed the form.
                if (!Available)
                {
                    return;
                }

                if (isClean)
                {
                    keep();
                    return;
                }

                m_Input.Value = "";
                Count("");
                TipsForm.ShowMessage(Texts.Get(tip));
            }
        );

    private void SavePosition()
    {
        void Appoint() =>
            Clubs.C_CLUB_UPDATE_POSITION(_param.userId, m_Chosen, (_, position) => End(_param.clubPositionCallback, position));
        // An unchanged position sends nothing. The club is needed below to count its vice
        // presidents.
        if (m_Chosen == _param.oldPosition || Clubs.SelfClubInfo is not { } club)
        {
            return;
        }

        // Handing over the presidency is the one appointment that asks for confirmation first.
        if (m_Chosen == ClubRules.President)
        {
            GameEntry.UI.OpenDialog(
                new DialogParams
                {
                    Mode = DialogButtons.CancelConfirm,
                    Title = Texts.Get("Common/Tips"),
                    Message = Texts.Get("UI/Guild/ChangePosition/President/Tips", Markup.Escape(_param.userName)),
                    OnClickConfirm = _ => Appoint(),
                }
            );
        }
        else if (
            m_Chosen == ClubRules.VicePresident
            && club.UserList.Count(static member => member.Position == ClubRules.VicePresident)
                >= (GameEntry.ConfigTable.Tables.DTGuildLevel.GetOrDefault(club.Level)?.VicePresidentLimit ?? 0)
        )
        {
            // Reached when the places are taken: with a limit of 2, a second vice president is
            // accepted and a third is refused. A level without a row counts as limit 0, which
            // refuses any.
            TipsForm.ShowMessage(Texts.Get("UI/Guild/ChangePosition/VicePresident/Tips"));
        }
        else
        {
            Appoint();
        }
    }
}
