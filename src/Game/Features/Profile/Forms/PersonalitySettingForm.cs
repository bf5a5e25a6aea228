namespace Vantry.Game;

/// <summary>Chooses the player's head, frame and title, each on a tab of its own.</summary>
public sealed class PersonalitySettingForm : UGuiForm
{
    private static readonly UserPersonalityType[] s_Types =
    [
        UserPersonalityType.Head,
        UserPersonalityType.HeadFrame,
        UserPersonalityType.Epithet,
    ];

    private readonly UIEntityAnchoring m_HeadParent = new();
    private readonly UIEntityAnchoring m_HeadFrameParent = new();
    private readonly UIEntityAnchoring m_EpithetParent = new();
    private readonly UINode[] m_SubTabRedTips = [.. s_Types.Select(static _ => new RedDot())];
    private readonly ListView[] m_LoopScrollInits = new ListView[s_Types.Length];
    private readonly List<int>[] m_Ids = [.. s_Types.Select(static _ => new List<int>())];

    // The index of the selected entry in each list, or -1.
    private readonly int[] m_SelectedIndexes = [-1, -1, -1];
    private Tab[] m_SubTabBtns = null!;
    private Text m_TxtName = null!;
    private Text m_TxtDesc = null!;
    private Text m_TxtLifeSpan = null!;
    private Text m_TxtUseState = null!;
    private UserPersonalityType m_CurrPersonalityType;

    // The selected entry, if the player owns it and it hasn't expired.
    private UserPersonalityInfo? m_PersonalityInfo;

    private static UserDataManager Player => UserDataManager.Instance;

    protected override UINode Build()
    {
        var tabs = Ui.Tabs(
            index => OnBtnSwitchSubtab(s_Types[index]),
            Texts.Get("UI/UserInfo/Personality/Faces"),
            Texts.Get("UI/UserInfo/Personality/Frames"),
            Texts.Get("UI/UserInfo/Personality/Titles")
        );
        m_SubTabBtns = [.. tabs.Children.Cast<Tab>()];
        for (int i = 0; i < s_Types.Length; i++)
        {
            m_SubTabBtns[i].Named($"SubTab{s_Types[i]}").Add(m_SubTabRedTips[i].AtAnchor(1, 1, 4, 4));
            m_LoopScrollInits[i] = CreateList(i);
        }

        return AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/UserInfo/Personality/FaceAndTitle"),
                    690,
                    1110,
                    Ui.Column([
                        Preview(),
                        tabs,
                        .. m_LoopScrollInits,
                        Ui.Button(Texts.Get("UI/UserInfo/Personality/Wear"), Theme.Go, OnBtnSave).Named("BtnSave").Sized(0, 72),
                    ]),
                    Close
                )
                .FitHeight(820, 1110)
                .AtAnchor(0.5f, 0.5f)
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        for (int i = 0; i < s_Types.Length; i++)
        {
            var type = s_Types[i];
            m_Ids[i].AddRange(Player.GetUnlockedUserPersonalityConfigIds(type).Order());
            m_Ids[i]
                .AddRange(
                    GameEntry
                        .ConfigTable.Tables.DTUserPersonality.DataList.Where(row => row.PersonalityType == type)
                        .Select(static row => row.ID)
                        .Except(m_Ids[i])
                        .ToArray()
                );
            m_SubTabRedTips[i].ActiveSelf = Player.GetUnlockedUserPersonalityIsNew(type);
            SetPersonality(Player.GetPersonalityId(type));
        }

        OpenSubtab(userData as UserPersonalityType? ?? UserPersonalityType.None);
        WhileOpen.Repeat(1, OnSecond);
        WhileOpen.Subscribe<UserPersonalityUpdateEventArgs>(OnUserPersonalityUpdate);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        for (int i = 0; i < s_Types.Length; i++)
        {
            m_LoopScrollInits[i].SetCount(0);
            m_Ids[i].Clear();
            m_SelectedIndexes[i] = -1;
            PreviewOf(s_Types[i])!.Clear();
        }

        m_PersonalityInfo = null;
        var type = m_CurrPersonalityType;
        m_CurrPersonalityType = UserPersonalityType.None;
        if (!isShutdown && type != UserPersonalityType.None)
        {
            Player.SetUnlockedUserPersonalityOld(type);
        }

        base.OnClose(isShutdown, userData);
    }

    private Surface Preview() =>
        Ui.Card()
            .Sized(0, 218)
            .With(
                m_HeadParent.Sized(150, 150).AtAnchor(0, 1, 30, -16),
                m_HeadFrameParent.Sized(150, 150).AtAnchor(0, 1, 30, -16),
                m_EpithetParent.Sized(190, 42).AtAnchor(0, 0, 10, 10),
                Ui.Text("", Role.Heading).As(out m_TxtName).Sized(280, 42).AtAnchor(0, 1, 216, -16),
                Ui.Text("", Role.Label, 0.5f).As(out m_TxtUseState).Sized(110, 36).AtAnchor(1, 1, -14, -18),
                Ui.Paragraph("", Role.Note).As(out m_TxtDesc).Sized(380, 84).AtAnchor(0, 1, 216, -62),
                Ui.Text("", Role.Soft).As(out m_TxtLifeSpan).Sized(380, 32).AtAnchor(0, 0, 216, 16)
            );

    private ListView CreateList(int index)
    {
        bool isTitle = s_Types[index] == UserPersonalityType.Epithet;
        PersonalitySettingFormCell Create() => new(isTitle, cell => OnBtnSelectedCell(cell, index));
        return new ListView(Create, (cell, place) => OnCellInit((PersonalitySettingFormCell)cell, index, place))
        {
            Columns = isTitle ? 2 : 4,
            CellSize = isTitle ? new Vector2(288, 92) : new Vector2(138, 146),
            ContentPadding = new Padding(2, 4),
            Recycled = static cell => ((PersonalitySettingFormCell)cell).Close(),
        }
            .Named($"List{s_Types[index]}")
            .Flexible();
    }

    private UIEntityAnchoring? PreviewOf(UserPersonalityType type) =>
        type switch
        {
            UserPersonalityType.Head => m_HeadParent,
            UserPersonalityType.HeadFrame => m_HeadFrameParent,
            UserPersonalityType.Epithet => m_EpithetParent,
            _ => null,
        };

    private void SetPersonality(int configId)
    {
        if (GameEntry.ConfigTable.Tables.DTUserPersonality.GetOrDefault(configId) is not { } row)
        {
            Log.Error($"用户个性配置表不存在配置id为 {configId} 的配置信息");
            return;
        }

        var info = Player.GetUnlockedUserPersonalityInfo(configId);
        bool isOwned = info is { IsExpired: false };
        m_PersonalityInfo = isOwned && info!.ExpirationTime > 0 ? info : null;
        m_TxtName.Value = row.Name;
        m_TxtDesc.Value = isOwned ? row.Desc : row.UnlockDesc;
        m_TxtLifeSpan.ActiveSelf = isOwned;
        m_TxtLifeSpan.Value = Texts.Get("UI/UserInfo/Personality/LifeSpan", Texts.Get("UI/UserInfo/Personality/LifeSpan/Forever"));
        RefreshLifeSpan();
        m_TxtUseState.Value = Texts.Get("Common/InLock");
        m_TxtUseState.ActiveSelf = !isOwned;
        PreviewOf(row.PersonalityType)?.Show(configId);
    }

    private void RefreshLifeSpan()
    {
        if (m_PersonalityInfo != null)
        {
            m_TxtLifeSpan.Value = TimeUtility.FormatTimeLeft(m_PersonalityInfo.ExpirationTime);
        }
    }

    private void OnBtnSwitchSubtab(UserPersonalityType subtab) => OpenSubtab(subtab);

    private void OpenSubtab(UserPersonalityType type)
    {
        type = type == UserPersonalityType.None ? UserPersonalityType.Head : type;
        if (m_CurrPersonalityType != UserPersonalityType.None)
        {
            Player.SetUnlockedUserPersonalityOld(m_CurrPersonalityType);
            m_SubTabRedTips[IndexOf(m_CurrPersonalityType)].ActiveSelf = false;
            if (type == m_CurrPersonalityType)
            {
                return;
            }
        }

        int index = IndexOf(type);
        m_SubTabBtns[index].SetSilently(true);
        for (int i = 0; i < s_Types.Length; i++)
        {
            m_LoopScrollInits[i].ActiveSelf = i == index;
        }

        m_CurrPersonalityType = type;
        m_LoopScrollInits[index].SetCount(m_Ids[index].Count);
        LayoutBox.Refresh(this);
        int selected = SelectedIn(index);
        SetPersonality(selected > 0 ? selected : Player.GetPersonalityId(type));
    }

    private void OnCellInit(PersonalitySettingFormCell cell, int list, int place)
    {
        int id = m_Ids[list][place];
        var info = Player.GetUnlockedUserPersonalityInfo(id);
        bool isUsed = id == Player.GetPersonalityId(s_Types[list]);
        cell.Init(id, info is { IsExpired: false }, info is { IsNew: true }, isUsed, place == m_SelectedIndexes[list]);
    }

    private void OnBtnSelectedCell(PersonalitySettingFormCell cell, int list)
    {
        int place = m_Ids[list].IndexOf(cell.ConfigId);
        if (place == m_SelectedIndexes[list])
        {
            return;
        }

        m_SelectedIndexes[list] = place;
        foreach (var other in m_LoopScrollInits[list].Cells.Values.Cast<PersonalitySettingFormCell>())
        {
            other.SetSelected(other == cell);
        }

        SetPersonality(cell.ConfigId);
        if (cell.IsNew)
        {
            Player.SetUnlockedUserPersonalityOld(cell.ConfigId);
            m_SubTabRedTips[list].ActiveSelf = Player.GetUnlockedUserPersonalityIsNew(s_Types[list]);
        }
    }

    private void OnBtnSave()
    {
        int[] worn = [.. s_Types.Select(static type => Player.GetPersonalityId(type))];
        int[] wanted = [.. worn];
        for (int i = 0; i < s_Types.Length; i++)
        {
            if (Player.GetUnlockedUserPersonalityInfo(SelectedIn(i)) is { IsExpired: false } info)
            {
                wanted[i] = info.ConfigId;
            }
        }

        if (wanted.SequenceEqual(worn))
        {
            if (m_TxtUseState.ActiveSelf)
            {
                // Tells how to get the selected entry.
                TipsForm.ShowMessage(m_TxtDesc.Value);
            }

            Close();
            return;
        }

        Player.C_UPDATE_PERSONALITY(wanted[0], wanted[1], wanted[2]);
    }

    private void OnSecond()
    {
        if (m_PersonalityInfo is { IsExpired: true } over)
        {
            SetPersonality(Player.GetDefaultPersonalityTypeId(over.PersonalityType));
        }

        RefreshLifeSpan();
        Player.CheckUserPersonalityExpiration();
    }

    private void OnUserPersonalityUpdate(UserPersonalityUpdateEventArgs e)
    {
        int list = IndexOf(e.UserPersonalityType);
        if (list < 0)
        {
            return;
        }

        if (e.UserPersonalityType == m_CurrPersonalityType && SelectedIn(list) == e.ConfigId)
        {
            m_SelectedIndexes[list] = -1;
        }

        m_LoopScrollInits[list].Rebind();
    }

    // The id of the selected entry of a list; 0 if there is none.
    private int SelectedIn(int list) => m_SelectedIndexes[list] < 0 ? 0 : m_Ids[list][m_SelectedIndexes[list]];

    private static int IndexOf(UserPersonalityType type) => Array.IndexOf(s_Types, type);
}
