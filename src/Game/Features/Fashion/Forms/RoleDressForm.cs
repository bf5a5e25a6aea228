/*
 * Keeps a preview of clothes that is separate from what the player wears, and draws the figure,
 * the slots and the list from it. A tap on a cell goes through ClickItemCell, which changes the
 * preview, compares it with the worn pieces, redraws the figure and rebinds the list. Confirming
 * sends the preview to the server, while reverting marks the types as untouched again.
 * ElfDressManager.DressSelect says which page is in front, and ShowPage and the close button act
 * on it. OnOpen must fill the preview before the list is bound, because the cells look up their
 * type in it directly.
 */
namespace Vantry.Game;

/// <summary>The dressing room: whole suits or single pieces for the player's figure, and dresses for elves.</summary>
public sealed partial class RoleDressForm : UGuiForm
{
    /// <summary>
    /// Differs from 0 so that a piece taken off can be told from a type nobody has touched. If
    /// piece 12 is worn, -1 previews 12 and 0 previews an empty place.
    /// </summary>
    private const int c_Untouched = -1;

    // The piece of each type in the preview; 0 for none, and untouched ones are as the figure wears them.
    private readonly Dictionary<int, int> m_CurrentPartTypeIdDicts = [];
    /// <summary>
    /// Suit ids on the suits tab; on the pieces tab, the piece ids of the selected type with 0 in
    /// front for the cell that resets it. The cells index into this list, so it is set before
    /// UpdateOSA runs.
    /// </summary>
    private List<int> m_CurrentItemList = [];
    private readonly Slot[] m_PartBtns = new Slot[DressRules.TypeCount];
    private readonly UINode[] m_WholeIconMasks = new UINode[DressRules.TypeCount];
    private readonly UINode[] m_PartTypeRedTips = new UINode[DressRules.TypeCount];
    private readonly UIEntityAnchoring m_SelfRole = new();
    private ScenePage m_Page = null!;
    private UINode RoleToggleTop = null!;
    private UINode m_PartCheckmark = null!;
    private TextButton m_BtnConfirm = null!;
    private TextButton m_BtnRefresh = null!;
    private ListView m_OSA = null!;
    private LinearBox m_Tabs = null!;
    private RoundButton m_BtnSuits = null!;
    private Text m_Name = null!;
    private Badge m_Quality = null!;
    private UINode m_Nameplate = null!;
    /// <summary>
    /// The suit that is selected in the preview, or 0. What is really worn is
    /// Player.UserCurrentWholeId, and the two differ until a change is confirmed.
    /// </summary>
    private int m_CurrentWholeId;
    /// <summary>
    /// Counts from 0 like the slot arrays, while the types count from 1; slot 2 therefore stands
    /// for type 3.
    /// </summary>
    private int m_CurrentSelectPartTypeIndex;
    /// <summary>
    /// A stored result of JudgeIsChange. It has to be worked out again after a change to the
    /// preview or to the worn pieces, as the buttons and the question on closing rely on it.
    /// </summary>
    private bool m_IsChanged;
    private bool m_IsSelectedWholeToggle;

    private static UserDataManager Player => UserDataManager.Instance;
    private static ElfDressManager Elves => ElfDressManager.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    /// <summary>The pieces in the preview.</summary>
    private IEnumerable<int> Preview => Enumerable.Range(1, DressRules.TypeCount).Select(PreviewOf).Where(static part => part > 0);

    public override void UIMaskClose() => OnBtnClickClose();

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/RoleDress"), Scenery.Wardrobe with { HorizonHeight = 250 }, 610)
        {
            MinHeight = 300,
            Close = OnBtnClickClose,
        };
        m_Page = page;
        page.Scene.Add(new Rays(SKColors.White).FromTopLeft(115, 170, 520));
        page.Scene.Add(
            Ui.Hero(new UINode("Mirror", 420, 405).With(m_SelfRole.Stretched(), ElfIcon.Stretched()), 3, 320).StandingAt(375, 664)
        );
        RoleToggleTop = page.Overlay.Add(new UINode(nameof(RoleToggleTop)).Stretched());
        m_PartCheckmark = RoleToggleTop.Add(Ui.Card(true));
        for (int i = 0; i < m_PartBtns.Length; i++)
        {
            // The loop variable is shared by the handlers made in the loop, so each needs its own
            // copy; otherwise a tap on a slot would report the index at which the loop ended.
            int index = i;
            m_PartBtns[i] = RoleToggleTop.Add(new Slot { Name = $"m_PartBtns{i}" }.FromTopLeft(ColumnOf(i), RowOf(i), 104, 102));
            m_PartBtns[i].Clicked += () => OnSlot(index);
            m_WholeIconMasks[i] = m_PartBtns[i].Add(Ui.Padlock(36).AtAnchor(1, 0, 4, -4));
            m_PartTypeRedTips[i] = m_PartBtns[i].Add(new UINode("RedTip", 26, 26).AtAnchor(1, 1, 4, 4));
        }

        RoleToggleTop.Add(
            new RoundButton(
                "MainUI/Function/ClothBook",
                Texts.Get("UI/ClothBook/Label/3/1") + Texts.Get("UI/ClothBook/Label/3/2"),
                Theme.Calm
            )
                .As(out m_BtnSuits)
                .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.FashionSuitForm))
                .CenteredAt(668, 598)
        );
        var words = Ui.Row(new Badge("C", Theme.Quality[0]).As(out m_Quality).Sized(56, 40), Ui.Text("", Role.Heading).As(out m_Name));
        words.MainAlign = Align.Center;
        m_Nameplate = page.Scene.Add(
            new Surface("Pill", PageSurfaces.Pill).Sized(360, 56).With(words.Stretched(10, 0, 16)).AtAnchor(0.5f, 1, 0, -108)
        );
        m_Tabs = page.AddTabs(
            0,
            OnTab,
            ("MainUI/Function/RoleDress", Texts.Get("UI/Cloths/Suits")),
            ("ClothItem/840405", Texts.Get("UI/Cloths/Pieces")),
            ("MainUI/Function/ElfDress", Texts.Get("Function/ElfList"))
        );
        m_Tabs.Children[0].Name = "RoleToggle";
        m_Tabs.Children[1].Name = "m_TogglePart";
        m_Tabs.Children[2].Name = "ElfToggle";
        // The lambda reads m_Bind at each call instead of capturing its present value. That lets
        // one list show suits or pieces just by replacing the delegate.
        m_OSA = WardrobeCell.List((cell, i) => m_Bind(cell, i));
        page.SetContent(BuildElfPages());
        page.SetButtons(
            Ui.Button(Texts.Get("UI/Cloths/Wear"), Theme.Go, OnBtnClickConfirm).As(out m_BtnConfirm),
            Ui.Button(Texts.Get("UI/Cloths/PutBack"), Theme.Calm, OnBtnClickRefresh).As(out m_BtnRefresh).Sized(230, 76),
            Ui.Button(Texts.Get("UI/Cloths/DressAll"), Theme.Go, AllElfChangeSkin).As(out m_BtnAll).Sized(420, 90)
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Elves.SelectQuality(ElfDressManager.All);
        Elves.SelectPage(RoleElfDressSelect.ToRoleDress);
        WhileOpen.Subscribe<DressSelecElftEventArgs>(e => DressSelecElftFunc(e.ElfId));
        WhileOpen.Subscribe<DressSkinSelecElftEventArgs>(e => DressSkinSelecElftFunc(e.ElfClothId));
        WhileOpen.Subscribe<DressChangeSkinSucElftEventArgs>(_ => DressChangeSkinSucElftFunc());
        // Fills in the types as untouched, which must come before the figure and the cells read
        // the preview.
        TakeOffAll();
        RefreshPlayerRole(true);
        // In the order of the tabs, since the index picks both the path and the tab.
        string[] paths = ["Whole", "Part", "Elf"];
        for (int i = 0; i < paths.Length; i++)
        {
            OpenRedDot(m_Tabs.Children[i], paths[i], 2);
        }

        for (int i = 0; i < m_PartTypeRedTips.Length; i++)
        {
            // Paths use the type, which is one more than the index. The cells add the piece to the
            // same path, so piece 17 of type 3 sits at Part.3.17, below the slot's Part.3.
            OpenRedDot(m_PartTypeRedTips[i], $"Part.{i + 1}", 0);
        }

        Elves.GetElfAllList();
        ((Toggle)m_Tabs.Children[0]).SetSilently(true);
        ((Toggle)ElfXiyoudBtn.Children[0]).SetSilently(true);
        RoleTogChange(true);
        // Redraws only if a dress, an elf's dress or an elf was gained; other gains leave the page
        // alone.
        Follow<GainsAppliedEventArgs>(
            ShowPage,
            static e => e.Gains.AddUserDress.Count + e.Gains.AddElfDress.Count + e.Gains.AddElf.Count > 0
        );
        Follow<UserInfoUpdateEventArgs>(() =>
        {
            // The worn pieces may have changed, so the comparison comes first; ShowPage then sets
            // the buttons of the dressing page by its result.
            JudgeIsChange();
            ShowPage();
        });
        CheckRoleGuide();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        // Empties the list while the preview still has its entries, because BindPart reads them by
        // key and would throw on a missing one.
        m_OSA.SetCount(0);
        m_SelfRole.Clear();
        ElfIcon.Clear();
        m_CurrentPartTypeIdDicts.Clear();
        m_CurrentWholeId = 0;
        base.OnClose(isShutdown, userData);
    }

    /// <summary>
    /// Does nothing until UpdateOSA or an elf page puts a real binder here, so the list can be
    /// built before there is something to show.
    /// </summary>
    private Action<WardrobeCell, int> m_Bind = static (_, _) => { };

    private void OpenRedDot(Node parent, string path, float corner) =>
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam((UINode)parent, path)
            {
                StartNode = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.RoleDress)),
                Corner = new Vector2(corner),
            }
        );

    /// <summary>
    /// Turns the untouched mark into the worn piece, or 0 if the type has none. An explicit 0 is
    /// returned as it is, so a piece taken off doesn't come back.
    /// </summary>
    private int PreviewOf(int type)
    {
        int part = m_CurrentPartTypeIdDicts.GetValueOrDefault(type, c_Untouched);
        return part == c_Untouched ? Player.UserCurrentPartTypeIdDicts.GetValueOrDefault(type) : part;
    }

    /// <summary>
    /// Resets the preview to what is worn rather than to an empty figure. It draws nothing, so
    /// callers refresh the figure and the list themselves.
    /// </summary>
    private void TakeOffAll()
    {
        m_IsChanged = false;
        m_CurrentWholeId = 0;
        for (int type = 1; type <= DressRules.TypeCount; type++)
        {
            m_CurrentPartTypeIdDicts[type] = c_Untouched;
        }
    }

    private void OnTab(int tab)
    {
        if (tab == 2)
        {
            ElfTogChange();
        }
        else
        {
            // Going between suits and pieces starts at the first type but leaves the preview
            // alone, so unsaved choices carry over without a question.
            m_CurrentSelectPartTypeIndex = 0;
            RoleTogChange(tab == 0);
        }
    }

    private void ShowPage()
    {
        // Reads the elves again first, so that the page is built from the present ones.
        Elves.GetElfAllList();
        switch (Elves.DressSelect)
        {
            case RoleElfDressSelect.ToRoleDress:
                RoleTogChange(m_IsSelectedWholeToggle, keepsPlace: true);
                break;
            case RoleElfDressSelect.ToElfList:
                ToElfList();
                break;
            case RoleElfDressSelect.ToElfSelect:
                OpenSelectElfView();
                break;
            default:
                UpdateElfChangeSkinOSA(keepsPlace: true);
                break;
        }
    }

    // Selects the tab of the page that is open.
    private void ShowTab()
    {
        // A toggle may already have moved when the player cancels a dialog. The tab is therefore
        // taken from the page state, which has not changed.
        int tab = m_IsSelectedWholeToggle ? 0 : 1;
        if (Elves.DressSelect != RoleElfDressSelect.ToRoleDress)
        {
            tab = 2;
        }

        ((Toggle)m_Tabs.Children[tab]).SetSilently(true);
    }

    private void RoleTogChange(bool isWhole, bool keepsPlace = false)
    {
        Elves.SelectPage(RoleElfDressSelect.ToRoleDress);
        HideElfPages();
        m_SelfRole.ActiveSelf = RoleToggleTop.ActiveSelf = m_BtnConfirm.ActiveSelf = m_BtnRefresh.ActiveSelf = m_Page.ShowsButtons = true;
        m_IsSelectedWholeToggle = isWhole;
        // The button for the suit catalogue needs both the suits tab and the unlocked function.
        m_BtnSuits.ActiveSelf = isWhole && FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.ClothBook);
        if (isWhole)
        {
            // Clothes that are worn come first, then those with a higher quality.
            m_CurrentItemList = Player
                .UserCurrentUnLockWholeIds.Keys.OrderByDescending(static suit => suit == Player.UserCurrentWholeId)
                .ThenByDescending(Tables.GetItemQuality)
                .KeepPlaces(keepsPlace ? m_CurrentItemList : [], static suit => suit);
            UpdateOSA(keepsPlace);
        }
        else
        {
            // Falls back to the first type if the player has no pieces of the selected one, which
            // would otherwise end in the message for locked types.
            OnBtnClickType_Part(
                Player.UserCurrentHavePartTypeDicts.ContainsKey(m_CurrentSelectPartTypeIndex + 1) ? m_CurrentSelectPartTypeIndex : 0,
                keepsPlace
            );
        }
    }

    private void OnBtnClickType_Part(int index, bool keepsPlace = false)
    {
        // A type without pieces has no entry. Returning here leaves the selected type and the list
        // as they were.
        if (!Player.UserCurrentHavePartTypeDicts.TryGetValue(index + 1, out var parts))
        {
            TipsForm.ShowMessage(Texts.Get("UI/Cloths/LabelLocked"));
            return;
        }

        m_CurrentSelectPartTypeIndex = index;
        // The 0 is put in front and also sorted first, so the reset cell leads; the worn piece
        // follows, then the rest by falling quality.
        m_CurrentItemList = parts
            .Prepend(0)
            .OrderByDescending(static part => part == 0)
            .ThenByDescending(Player.IsCurrentUsePartById)
            .ThenByDescending(Tables.GetItemQuality)
            .KeepPlaces(keepsPlace ? m_CurrentItemList : [], static part => part);
        UpdateOSA(keepsPlace);
    }

    private void UpdateOSA(bool keepsPlace)
    {
        // Must be set before the cells are counted, since filling them calls this delegate.
        m_Bind = m_IsSelectedWholeToggle ? BindWhole : BindPart;
        WardrobeCell.SetCellCount(m_OSA, m_CurrentItemList.Count, keepsPlace);
        RefreshSlots();
        bool isSuit = m_CurrentWholeId != 0;
        // Only a selected suit has a name here. The empty name hides the plate, so the quality
        // passed with it is never seen.
        ShowName(isSuit ? Tables.GetItemName(m_CurrentWholeId) : "", isSuit ? Tables.GetItemQuality(m_CurrentWholeId) : Quality.C);
        m_BtnConfirm.IsEnabled = m_BtnRefresh.IsEnabled = m_IsChanged;
    }

    private void ShowName(string name, Quality quality)
    {
        m_Nameplate.ActiveSelf = name != "";
        m_Name.Value = name;
        m_Quality.Label.Value = quality.ToString();
        m_Quality.Color = Theme.Quality[(int)quality];
        // The plate grows with the name up to 460: a name 200 wide gives 304, while one of 400
        // would need 504 and is cut to 460. It is anchored again after each change of size.
        m_Nameplate.Sized(Math.Min(460, m_Name.PreferredSize.X + 104), 56).AtAnchor(0.5f, 1, 0, -108);
    }

    private void BindWhole(WardrobeCell cell, int index)
    {
        int suit = m_CurrentItemList[index];
        // The lit frame marks the suit in the preview and the sign below marks the worn one. The
        // count compares unlocked types with the suit's pieces, such as 3/5.
        cell.Show(
                WardrobeCell.CreateStillFigure(AvatarBody.Create(AvatarBody.PartsOf(suit))),
                (int)Tables.GetItemQuality(suit),
                suit == m_CurrentWholeId,
                Tables.GetItemName(suit),
                () => ClickItemCell(isWhole: true, suit)
            )
            .Count($"{Player.UserCurrentUnLockWholeIds[suit].Count}/{AvatarBody.PartsOf(suit).Count}");
        // Show hides the sign and resets the sound, so both have to be set after it.
        cell.Sign.ActiveSelf = suit == Player.UserCurrentWholeId;
        cell.Sound = suit == m_CurrentWholeId ? SoundId.Hanger : SoundId.Cloth;
        cell.ShowRedDot(GameFunctionType.RoleDress, $"Whole.{suit}");
    }

    private void BindPart(WardrobeCell cell, int index)
    {
        int part = m_CurrentItemList[index];
        int type = m_CurrentSelectPartTypeIndex + 1;
        var picture =
            part == 0
                ? new Surface("ResetIcon", Surfaces.Close, 4).Sized(64).AtAnchor(0.5f, 0.5f) as UINode
                : new Image(Sprites.Get("ClothItem/" + Tables.DTClothItem[part].Icon)).Stretched(8, 8, 8, 8);
        // The cell is lit only for an explicit choice. An untouched type holds -1, which matches
        // no piece, so the worn piece then has its sign but no light.
        cell.Show(
            picture,
            part == 0 ? -1 : (int)Tables.GetItemQuality(part),
            part == m_CurrentPartTypeIdDicts[type],
            part == 0 ? "" : Tables.GetItemName(part),
            () => ClickItemCell(isWhole: false, part)
        );
        cell.Sign.ActiveSelf = part != 0 && Player.IsCurrentUsePartById(part);
        cell.Sound = part == 0 || part == m_CurrentPartTypeIdDicts[type] ? SoundId.Hanger : SoundId.Cloth;
        cell.ShowRedDot(GameFunctionType.RoleDress, $"Part.{type}.{part}");
    }

    private void ClickItemCell(bool isWhole, int id)
    {
        if (isWhole)
        {
            TryOnSuit(id);
        }
        else
        {
            TryOnPart(id);
        }

        // The comparison has to come before UpdateOSA, which enables the buttons by its result.
        JudgeIsChange();
        RefreshPlayerRole(false);
        UpdateOSA(true);
    }

    // Types for which the player lacks the suit's piece stay empty, if they can be empty.
    private void TryOnSuit(int suit)
    {
        // A second tap on the selected suit undoes it and brings back what is worn.
        if (suit == m_CurrentWholeId)
        {
            TakeOffAll();
            return;
        }

        m_CurrentWholeId = suit;
        // Clears away pieces tried before, then the unlocked ones are laid over it. For a suit of
        // types 1, 2 and 4 with only 1 and 4 unlocked, type 2 becomes empty, or keeps the worn
        // piece if it can't be empty.
        for (int type = 1; type <= DressRules.TypeCount; type++)
        {
            m_CurrentPartTypeIdDicts[type] = ConfigDataManager.Instance.CanDisableClothType(type)
                ? 0
                : Player.UserCurrentPartTypeIdDicts.GetValueOrDefault(type);
        }

        foreach (int type in Player.UserCurrentUnLockWholeIds[suit])
        {
            int part = ConfigDataManager.Instance.RoleDressConfigDic[suit][type];
            m_CurrentPartTypeIdDicts[type] = part;
            Player.NotifyUSER_PROTAGONIST_SET_DRESS_READ(part, IsBool: true);
        }
    }

    private void TryOnPart(int part)
    {
        int type = m_CurrentSelectPartTypeIndex + 1;
        // The reset cell and a second tap on a chosen piece both take it off. A worn piece that is
        // still untouched isn't in the dictionary, so the first tap on it selects it.
        if (part == 0 || m_CurrentPartTypeIdDicts.ContainsValue(part))
        {
            part = ConfigDataManager.Instance.CanDisableClothType(type) ? 0 : Player.UserCurrentPartTypeIdDicts.GetValueOrDefault(type);
        }
        else
        {
            Player.NotifyUSER_PROTAGONIST_SET_DRESS_READ(part, IsBool: true);
        }

        m_CurrentPartTypeIdDicts[type] = part;
        // A single piece can complete a suit or break one, so the selected suit is derived from
        // the preview again.
        m_CurrentWholeId = Player.GetCurrentWholeIdByCurrentPartTypeIdDicts(m_CurrentPartTypeIdDicts);
    }

    /// <summary>
    /// Compares the resolved pieces, not the marks, so choosing the very piece that is worn doesn't
    /// count as a change.
    /// </summary>
    private void JudgeIsChange() =>
        m_IsChanged = Enumerable
            .Range(1, DressRules.TypeCount)
            .Any(type => PreviewOf(type) != Player.UserCurrentPartTypeIdDicts.GetValueOrDefault(type));

    private static float ColumnOf(int slot) => slot < 3 ? 30 : 616;

    /// <summary>
    /// Three slots to a column, 122 apart: slot 4 is the second in the right column, at 176 + 1 *
    /// 122 = 298.
    /// </summary>
    private static float RowOf(int slot) => 176 + slot % 3 * 122;

    // The slots show the pieces of the selected suit, or those that the figure wears.
    private void RefreshSlots()
    {
        var suit =
            m_IsSelectedWholeToggle && m_CurrentWholeId != 0 ? ConfigDataManager.Instance.RoleDressConfigDic[m_CurrentWholeId] : null;
        for (int i = 0; i < m_PartBtns.Length; i++)
        {
            int type = i + 1;
            // A type that the suit doesn't have gives 0, not null, so PreviewOf is asked only when
            // no suit is selected. That 0 then hides the slot.
            int part = suit?.GetValueOrDefault(type) ?? PreviewOf(type);
            var slot = m_PartBtns[i];
            slot.Picture.Sprite = part > 0 ? Sprites.Get("ClothItem/" + Tables.DTClothItem[part].Icon) : null;
            slot.Quality = (int)Tables.GetItemQuality(part);
            slot.ActiveSelf = suit == null || part > 0;
            // With a suit, the padlock marks a piece of it that isn't unlocked; without one, a
            // type for which the player has no pieces.
            m_WholeIconMasks[i].ActiveSelf =
                suit != null
                    ? !Player.UserCurrentUnLockWholeIds[m_CurrentWholeId].Contains(type)
                    : !Player.UserCurrentHavePartTypeDicts.ContainsKey(type);
            m_PartTypeRedTips[i].ActiveSelf = !m_IsSelectedWholeToggle;
        }

        m_PartCheckmark.ActiveSelf = !m_IsSelectedWholeToggle;
        // Reaches 9 beyond the slot on each side: 104 + 18 = 122 wide and 102 + 18 = 120 high. A
        // change to the slot size has to be made here too.
        m_PartCheckmark.FromTopLeft(ColumnOf(m_CurrentSelectPartTypeIndex) - 9, RowOf(m_CurrentSelectPartTypeIndex) - 9, 122, 120);
    }

    private void OnSlot(int index)
    {
        if (!m_IsSelectedWholeToggle)
        {
            OnBtnClickType_Part(index);
            return;
        }

        // On the suits tab a slot leads to the ways of getting its piece. An empty slot gives 0
        // and opens nothing.
        int part =
            m_CurrentWholeId != 0
                ? ConfigDataManager.Instance.RoleDressConfigDic[m_CurrentWholeId].GetValueOrDefault(index + 1)
                : PreviewOf(index + 1);
        if (part > 0)
        {
            GameEntry.UI.OpenItemAccessForm(part);
        }
    }

    /// <param name="isOpen">Whether the form is just opening, in which case the figure doesn't turn around.</param>
    private void RefreshPlayerRole(bool isOpen)
    {
        // Copied at once because Preview is evaluated lazily, and the callback could otherwise
        // read a later state of the preview.
        int[] parts = [.. Preview];
        m_SelfRole.Show(
            Tables.DTGlobalConstant.Data.PlayerRoleId,
            role =>
            {
                RoleMgr.Instance.UpdateUIPlayerRole(role, parts, isHaveBase: true);
                if (!isOpen)
                {
                    role.Figure?.SetAnimation(ElfBody.ClothChange, loops: false);
                    role.Figure?.AddAnimation(ElfBody.Idle, loops: true);
                }
            }
        );
    }

    private void OnBtnClickRefresh()
    {
        if (m_IsChanged)
        {
            OpenConfirmDialog("UI/Cloths/RevertConfirm", RevertChange);
        }
    }

    private void RevertChange()
    {
        TakeOffAll();
        RefreshPlayerRole(false);
        UpdateOSA(true);
    }

    // The preview counts as changed until the server has confirmed it.
    private void OnBtnClickConfirm()
    {
        if (!m_IsChanged)
        {
            return;
        }

        // Empty types stay in as 0, unlike in Preview, because the position tells the type. The
        // request takes parts[0] for type 1 to parts[5] for type 6, so TypeCount must be at least
        // 6.
        int[] parts = [.. Enumerable.Range(1, DressRules.TypeCount).Select(PreviewOf)];
        Player.NotifyUSER_PROTAGONIST_SET_DRESS(
            parts[0],
            parts[1],
            parts[2],
            parts[3],
            parts[4],
            parts[5],
            () =>
            {
                // The form may have been closed before the answer arrives.
                if (!Available)
                {
                    return;
                }

                JudgeIsChange();
                TipsForm.ShowMessage(Texts.Get("Tips/ClothSave"));
                if (Player.UserCurrentWholeId != 0)
                {
                    PlayUISound(SoundId.Suit);
                }

                // UpdateOSA binds the list to the clothes of the player, which must not happen
                // while an elf page is in front.
                if (Elves.DressSelect == RoleElfDressSelect.ToRoleDress)
                {
                    UpdateOSA(true);
                }
            }
        );
    }

    // Asks for confirmation if unsaved changes would be lost.
    private void CloseRoleView(Action action)
    {
        // The action runs at once without changes, or after the player confirms. On cancelling it
        // doesn't run and the preview stays.
        if (!m_IsChanged)
        {
            action();
            return;
        }

        OpenConfirmDialog(
            "UI/Cloths/QuitConfirm",
            () =>
            {
                TakeOffAll();
                RefreshPlayerRole(true);
                action();
            }
        );
    }

    private void OpenConfirmDialog(string message, Action confirmed) =>
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Mode = DialogButtons.CancelConfirm,
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get(message),
                OnClickConfirm = _ => confirmed(),
                OnClickCancel = _ => ShowTab(),
                OnBtnClickClose = _ => ShowTab(),
            }
        );

    private void OnBtnClickClose()
    {
        // Goes back one step at a time: from an elf's clothes to the choice of elves, then to the
        // list of elves, then out. Only the player's own page asks about unsaved changes.
        switch (Elves.DressSelect)
        {
            case RoleElfDressSelect.ToRoleDress:
                CloseRoleView(Close);
                break;
            case RoleElfDressSelect.ToElfList:
                Close();
                break;
            case RoleElfDressSelect.ToElfSelect:
                ToElfList();
                break;
            default:
                OpenSelectElfView();
                break;
        }
    }

    private static void CheckRoleGuide()
    {
        var guide = GuideManager.Instance;
        // A running guide for elf dresses is carried on with its next step; otherwise the guide
        // for the player's own clothes is checked.
        if (guide.IsGuideRunning && guide.currentGuideId == GuideID.ModelGuide_ElfDress)
        {
            guide.CheckGuide(GuideID.ModelGuide_ElfDress_Finger, GuideID.ModelGuide_ElfDress);
        }
        else
        {
            guide.CheckGuide(GuideID.ModelGuide_RoleDress_Plot, GuideID.ModelGuide_RoleDress);
        }
    }
}
