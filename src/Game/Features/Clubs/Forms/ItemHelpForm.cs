/*
 * Lets the player pick one good that can be asked for and sends the request to the club or to a
 * friend. OnOpen takes the addressee from its parameter and selects the first tab, which fills
 * m_CurrItemModels and chooses its first row. Bind draws the cells from that list, and a click on
 * a cell moves the choice. ShowChosen must run after each change of m_Chosen, because the details
 * and the button's colour are refreshed only there.
 */
namespace Vantry.Game;

/// <summary>Asks the club or a friend for a good that the player's buildings can make.</summary>
public sealed class ItemHelpForm : UGuiForm
{
    /// <summary>
    /// Place in a row's ApplyNum of the amount shown as the most at a time. A list with fewer than
    /// two entries gives the default value instead of an exception.
    /// </summary>
    private const int c_AskedCountIndex = 1;

    /// <summary>
    /// The rows of the current tab in the order of the cells. Bind indexes it, so the adapter's
    /// count must be set again after it is refilled.
    /// </summary>
    private readonly List<DRHomeItemDef> m_CurrItemModels = [];
    private ListView m_Adapter = null!;
    private LinearBox m_ToggleItemSorts = null!;
    private UINode m_UIEntityAnchoring = null!;
    private UINode m_itemInfoObj = null!;
    private Text m_itemNameTxt = null!;
    private Text m_itemCanHelpTimes = null!;
    private Text m_todayCanHelpTimes = null!;
    private TextButton m_CallHelp = null!;
    /// <summary>
    /// Null when the current tab has no rows; the details are hidden then.
    /// </summary>
    private DRHomeItemDef? m_Chosen;
    /// <summary>
    /// Goes to the club until a parameter says otherwise. Opening without an ItemHelpParam keeps
    /// the value from before.
    /// </summary>
    private ItemHelpParam _param = new(ChatType.Club);

    private static string NothingToAskFor => Texts.Get("UI/Guild/NotMadeYet");

    /// <summary>
    /// Falls below zero if more requests were counted than the limit allows, so callers test for
    /// less than 1 or clamp it.
    /// </summary>
    private static int Left =>
        GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DailyApplyTimes - UserDataManager.Instance.TodayApplyItemHelpCount;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Guild/AskForThings"), SocialPlaces.Porch.Stretched(0, 600), 670)
        {
            MinHeight = 430,
            Close = Close,
        };
        page.Scene.With(
            new ElfView(Species.Petalpip, ElfBody.Cute, 250).StandingAt(212, 630),
            new ElfView(Species.Sootsel, ElfBody.Idle, 250, isTurned: true).StandingAt(538, 630)
        );
        m_ToggleItemSorts = Ui.Tabs(
            OnToggleItemSortChanged,
            Texts.Get("UI/Warehouse/All"),
            Texts.Get("UI/Warehouse/Crops"),
            Texts.Get("UI/Warehouse/Goods")
        );
        m_Adapter = new ListView(static () => new Button("Cell"), Bind)
        {
            Columns = 6,
            CellSize = new Vector2(104, 104),
            Gap = 10,
            ContentPadding = new Padding(6, 8),
            EmptyState = Ui.EmptyState(Ui.Picture("MainUI/Function/OperateMap", 130), NothingToAskFor),
        };
        page.SetContent(
            Ui.Column(
                m_ToggleItemSorts,
                m_Adapter.Flexible(),
                Ui.Card(true)
                    .Sized(0, 132)
                    .With(
                        new UINode("UIEntityAnchoring", 110, 110).As(out m_UIEntityAnchoring).AtAnchor(0, 0.5f, 14),
                        Ui.Text("", Role.Heading).As(out m_itemNameTxt).FromTopLeft(140, 12, 500, 40),
                        Ui.Text("", Role.Soft).As(out m_itemCanHelpTimes).FromTopLeft(140, 54, 500, 30),
                        Ui.Text("", Role.Soft).As(out m_todayCanHelpTimes).FromTopLeft(140, 86, 500, 30)
                    )
                    .As(out m_itemInfoObj)
            )
        );
        m_CallHelp = page.SetButtons(Ui.Button(Texts.Get("UI/Guild/AskForThings"), Theme.Go, CallHelpOnClick).Named("m_CallHelp"));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        _param = userData as ItemHelpParam ?? _param;
        ((Toggle)m_ToggleItemSorts.Children[0]).SetSilently(true);
        // The tab is set silently, so the list has to be filled by this call.
        OnToggleItemSortChanged(0);
    }

    /// <summary>
    /// The numbers follow the order of the tabs in Build: 0 is all, 1 is crops and 2 is goods. Tab
    /// 0 goes by TakeUpSpace and not by type, so it need not equal the other two together.
    /// </summary>
    private static bool Filter(int tab, DRHomeItemDef row) =>
        tab switch
        {
            0 => row.TakeUpSpace,
            1 => row.HomeItemType == HomeItemType.Crop,
            _ => row.HomeItemType is HomeItemType.Materials or HomeItemType.Product,
        };

    private void OnToggleItemSortChanged(int tab)
    {
        m_CurrItemModels.Clear();
        // An id without a row gives null, which OfType drops before the filter reads the row.
        m_CurrItemModels.AddRange(
            BuildingMgr
                .Instance.GetAllUnlockItems()
                .Distinct()
                .Select(GameEntry.ConfigTable.Tables.DTHomeItemDef.GetOrDefault)
                .OfType<DRHomeItemDef>()
                .Where(row => ChatRules.CanBeAsked(row) && Filter(tab, row))
        );
        // Chosen before the count is set, because Bind compares each row with it to place the
        // tick.
        m_Chosen = m_CurrItemModels.FirstOrDefault();
        m_Adapter.SetCount(m_CurrItemModels.Count);
        ShowChosen();
    }

    private void Bind(UINode cell, int index)
    {
        var row = m_CurrItemModels[index];
        // A cell is bound again after each click, so the former slot and tick must go first.
        cell.DestroyChildren();
        int count = BuildingMgr.Instance.WarehouseInfo?.GetPropCount(row.ID) ?? 0;
        var slot = cell.Add(
            new Slot(Sprites.Get(UIExtension.GetUIEntityAssetName(row.ID)), (int)row.Quality, count > 0 ? $"{count}" : "").Stretched()
        );
        slot.Clicked += () => OnItemClick(row);
        if (row == m_Chosen)
        {
            slot.Add(Ui.Tick(34).Named("ChooseOn").AtAnchor(1, 1, 6, 6));
        }
    }

    private void OnItemClick(DRHomeItemDef row)
    {
        m_Chosen = row;
        // Draws the cells again, since only Bind adds or leaves out the tick.
        m_Adapter.Rebind();
        ShowChosen();
    }

    private void ShowChosen()
    {
        m_itemInfoObj.ActiveSelf = m_Chosen != null;
        // Only the colour changes. The button still takes clicks, and CallHelpOnClick then tells
        // the player why nothing can be sent.
        m_CallHelp.Color = m_Chosen != null && Left > 0 ? Theme.Go : Theme.Off;
        m_UIEntityAnchoring.DestroyChildren();
        if (m_Chosen is { } row)
        {
            m_UIEntityAnchoring.Add(Ui.Picture(UIExtension.GetUIEntityAssetName(row.ID)).Stretched());
            m_itemNameTxt.Value = GameResourceMgr.GetResourceName(row.ID);
            m_itemCanHelpTimes.Value = Texts.Get("UI/Guild/MostAtATime", row.ApplyNum.ElementAtOrDefault(c_AskedCountIndex));
            m_todayCanHelpTimes.Value = Texts.Get("Common/LeftToday", Math.Max(0, Left));
        }
    }

    private void CallHelpOnClick()
    {
        // The daily limit is tested first, so its prompt also appears when the list is empty.
        if (Left < 1)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoHelpLeft);
        }
        else if (m_Chosen is { } row)
        {
            ChatManager.Instance.C_CHAT_HELP(ChatRules.Things, row.ID, "", 0, 0, _param.Type, _param.FriendUserId, _ => Close());
        }
        else
        {
            TipsForm.ShowMessage(NothingToAskFor);
        }
    }
}
