using MergeItem;

namespace Vantry.Game;

/// <summary>The player feeds an item with others of its kind until it gets another star.</summary>
public sealed class ItemStarUpForm : UGuiForm
{
    private const float c_Ground = 560;

    private readonly Dictionary<DRItemDef, List<MATERIAL_ITEM_DATA>> m_Items = [];
    private readonly List<ItemStarUpFormExpItem> m_ExpItems = [];
    private ItemCtrl m_ItemCtrl = null!;
    private ScenePage m_Page = null!;
    private UINode m_Scene = null!;
    private LinearBox m_Facts = null!;
    private LinearBox m_TxtStartUpResults = null!;
    private LinearBox m_Materials = null!;
    private Bar m_PrepareExpProgressBar = null!;
    private Bar m_CurrExpProgressBar = null!;
    private Text m_TxtProgress = null!;
    private TextButton m_BtnConfirm = null!;
    private Owned? m_Feeding;

    private DRItemDef Row => m_ItemCtrl.ItemDef;

    private int ChosenExp => m_ExpItems.Sum(ExpOf);

    protected override UINode Build()
    {
        m_Page = new ScenePage(
            Texts.Get("UI/StarUp/Title"),
            Scenery.Evening with
            {
                HorizonHeight = 300,
                Props = "Thing/FirTree@0.06,300*2 Thing/FirTree@0.95,292*2.2",
            },
            660
        )
        {
            MinHeight = 300,
            Close = Close,
        };
        m_Page.Scene.Add(new Rays(Theme.Lamp).FromTopLeft(150, -40, 760));
        m_Scene = m_Page.Scene.Add(new UINode("Scene").Stretched());
        m_Facts = m_Page.Overlay.Add(Ui.Row().Named("Facts").FromTopLeft(30, 614, 690, 50));
        m_Page.Overlay.Add(
            new RoundButton("HUD/help", Texts.Get("UI/StarUp/Stars"), Theme.Calm)
                .OnClicked(OnBtnDetails)
                .Named("BtnDetails")
                .FromTopLeft(34, 110, 84)
        );
        var sheet = m_Page.Sheet;
        m_TxtStartUpResults = sheet.Add(Ui.Column().Named("Results").FromTopLeft(41, 44, 664, 128));
        m_TxtStartUpResults.Gap = 2;
        m_PrepareExpProgressBar = sheet.Add(new Bar(Theme.Buy.Lighten(0.5f)).FromTopLeft(41, 184, 664, 40));
        m_CurrExpProgressBar = sheet.Add(new Bar(Theme.Buy).FromTopLeft(41, 184, 664, 40));
        m_TxtProgress = sheet.Add(Ui.Text("", Role.Label, 0.5f).FromTopLeft(41, 186, 664, 36));
        m_Materials = sheet.Add(Ui.Row().Named("Materials").FromTopLeft(37, 244, 676, 250));
        m_Materials.MainAlign = Align.Center;
        m_BtnConfirm = m_Page.SetButtons(
            Ui.Button("", Theme.Go, OnBtnConfirm).Costly().Named("BtnConfirm"),
            Ui.Button(Texts.Get("UI/StarUp/Clear"), Theme.Off, OnBtnRefreshSelected).Named("BtnClear").Sized(150, 76),
            Ui.Button(Texts.Get("UI/StarUp/Choose"), Theme.Calm, OnBtnAutoSelect).Named("BtnAuto").Sized(210, 76)
        );
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_ItemCtrl = (ItemCtrl)userData!;
        ShowStars();
        Refresh();
        WhileOpen.Subscribe<ItemUpdateEventArgs>(e =>
        {
            if (e.ItemCtrl?.ItemId == m_ItemCtrl.ItemId)
            {
                Refresh();
            }
        });
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Items.Clear();
        m_ExpItems.Clear();
        m_Materials.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private void ShowStars()
    {
        var next = Row.StarObj_Ref;
        m_Scene.DestroyChildren();
        m_Facts.DestroyChildren();
        m_TxtStartUpResults.DestroyChildren();
        m_Page.Sign.SetTitle(Row.Name);
        m_Scene.With(
            Ui.Hero(Ui.Picture(UIExtension.GetUIEntityAssetName(Row.ID), 170), (int)Row.Quality, 210).StandingAt(150, c_Ground - 10),
            Ui.Stars(Row.Star - 1, Math.Max(1, Row.Star - 1), 34).FromTopLeft(60, c_Ground - 220, 180, 36)
        );
        if (next != null)
        {
            m_Scene.With(
                Ui.Hero(Ui.Picture(UIExtension.GetUIEntityAssetName(next.ID), 340), (int)next.Quality, 380).StandingAt(500, c_Ground + 10),
                Ui.Stars(next.Star - 1, next.Star - 1, 62).FromTopLeft(350, c_Ground - 416, 300, 66)
            );
            foreach (var (x, y, size) in ((float, float, float)[])[(222, 298, 30), (262, 246, 40), (314, 204, 52)])
            {
                m_Scene.Add(Ui.Picture("Particle/star", size).CenteredAt(x, y));
            }
        }

        if (Row.Comfort > 0)
        {
            m_Facts.Add(
                next == null
                    ? Ui.Pill("EntityUI/Comfort", $"{Row.Comfort}")
                    : Ui.ValueChange("EntityUI/Comfort", $"{Row.Comfort}", $"{next.Comfort}")
            );
        }

        foreach (var star in ConfigDataManager.Instance.ChainItemDefDicts[Row.KeyChain].Where(static row => row.Star > 1))
        {
            var line = m_TxtStartUpResults.Add(Ui.Text($"{star.Star - 1}★  {Describe(star)}", Role.Note).Sized(0, 30));
            line.Style = line.Style with { Color = Row.Star < star.Star ? Theme.Go.Darken(0.35f) : Theme.InkPale };
        }
    }

    internal static string Describe(DRItemDef star) =>
        GameEntry.ConfigTable.Tables.DTStarUpDef.GetOrDefault(star.ID) is { StarDesc: not "" } row
            ? Texts.Get(row.StarDesc)
            : Texts.Get("Common/UnlockNew") + star.Name;

    // Materials with stars also bring the experience that they have received themselves.
    private static int ExpOf(ItemStarUpFormExpItem entry)
    {
        int exp = entry.Exp * entry.SelectedNum;
        return entry.ItemDef.Star < 1
            ? exp
            : exp + entry.Selected.Sum(static each => ItemMgr.Instance.GetItem(each.ItemId)?.Info.CurrStarLevelExp ?? 0);
    }

    private void Refresh()
    {
        m_Items.Clear();
        m_ExpItems.Clear();
        m_Materials.DestroyChildren();
        foreach (
            var row in ConfigDataManager
                .Instance.ChainItemDefDicts[Row.KeyChain]
                .Where(static row => row.StarUpExp > 0)
                .OrderBy(static row => row.StarUpExp)
        )
        {
            MATERIAL_ITEM_DATA[] all =
            [
                .. (ItemMgr.Instance.GetItems(row) ?? [])
                    .Where(item => item != m_ItemCtrl && item.Info is { Dead: false, IsLock: false })
                    .Select(static item => new MATERIAL_ITEM_DATA { ItemId = item.ItemId, MapId = item.Info.MapId }),
                .. (BackpackMgr.Instance.GetItems(row) ?? []).Select(static item => new MATERIAL_ITEM_DATA
                {
                    ItemId = item.ItemId,
                    MapId = 1,
                }),
            ];
            if (all.Length > 0)
            {
                m_Items.Add(row, [.. all]);
                m_ExpItems.Add(
                    m_Materials.Add(new ItemStarUpFormExpItem(row, m_Items[row], CanAddExpItem, OnSelectedNumChange).Sized(126, 250))
                );
            }
        }

        OnSelectedNumChange();
    }

    private void OnSelectedNumChange()
    {
        int current = m_ItemCtrl.Info.CurrStarLevelExp;
        int needed = Row.StarUpExpNeeded;
        int chosen = ChosenExp;
        m_BtnConfirm.Color = chosen > 0 ? Theme.Go : Theme.Off;
        m_BtnConfirm.Label = chosen > 0 ? Texts.Get("UI/StarUp/Feed") : Texts.Get("UI/StarUp/ChooseSome");
        m_BtnConfirm.Icon = chosen > 0 ? Sprites.Get(CurrencyType.Exp.Picture) : null;
        m_CurrExpProgressBar.FillAmount = needed == 0 ? 1 : (float)current / needed;
        m_PrepareExpProgressBar.FillAmount = chosen < 1 || needed == 0 ? 0 : Math.Min(1, (float)(current + chosen) / needed);
        m_TxtProgress.Value = chosen < 1 ? $"{current}/{needed}" : $"{current}<color=#FF8976>+{chosen}</color>/{needed}";
    }

    // The last material may exceed the highest star, but no further one can be added.
    private bool CanAddExpItem()
    {
        int room = -m_ItemCtrl.Info.CurrStarLevelExp;
        for (var star = Row; star is { UpgradeableStar: true }; star = star.StarObj_Ref)
        {
            room += star.StarUpExpNeeded;
        }

        return ChosenExp < room;
    }

    private void OnBtnAutoSelect()
    {
        if (m_ExpItems.Count == 0)
        {
            GameEntry.UI.OpenItemAccessForm(ConfigDataManager.Instance.ChainItemDefDicts[Row.KeyChain][0].ID);
            return;
        }

        m_ExpItems.ForEach(static entry => entry.SetSelectedNum(0));
        ExpBookInfo[] books = [.. m_ExpItems.Select(static entry => new ExpBookInfo(entry, entry.Exp, entry.Count))];
        foreach (
            var (entry, count) in GameUtility.CalculateAutoAddExp(books, Row.StarUpExpNeeded - m_ItemCtrl.Info.CurrStarLevelExp, out _)
        )
        {
            ((ItemStarUpFormExpItem)entry).SetSelectedNum(count);
        }

        OnSelectedNumChange();
    }

    private void OnBtnRefreshSelected()
    {
        m_ExpItems.ForEach(static entry => entry.SetSelectedNum(0));
        OnSelectedNumChange();
    }

    private void OnBtnConfirm()
    {
        int chosen = ChosenExp;
        if (chosen < 1)
        {
            TipsForm.ShowMessage(Texts.Get(m_ExpItems.Count > 0 ? "UI/StarUp/Nothing" : "UI/StarUp/NoFood"));
            return;
        }

        if (m_Feeding is { IsAlive: true } || m_ItemCtrl is not { MetaTile: { } place, Entity: { } entity })
        {
            return;
        }

        var request = new C_ITEM_STAR_UP
        {
            ItemId = m_ItemCtrl.ItemId,
            Materials = { m_ExpItems.SelectMany(static entry => entry.Selected) },
        };
        MetaTile? free = null;
        if (Row.StarObj_Ref is { } next && m_ItemCtrl.Info.CurrStarLevelExp + chosen >= Row.StarUpExpNeeded)
        {
            // The next star can also take the tiles on which the item stands now.
            place.Vacate(m_ItemCtrl);
            free = TileMgr.Instance.GetNearbyEmptyMetaTile(place, -1, next.W, next.H);
            free?.SubscribeMetaTile();
            place.OccupyTile(m_ItemCtrl);
            if (free == null)
            {
                TipsForm.ShowMessage(Texts.Get("Tips/NoEmptyTile"));
                return;
            }

            request.NewCoord = new COORD { X = free.CoordXLowerLeft, Y = free.CoordYLowerLeft };
            GameEntry.Event.Fire(this, SetInfoBarPanelStateEventArgs.Create(InfoBarState.Hidden));
            Close();
        }

        m_Feeding = StarUpMgr.Instance.RequestStarUp(request, free == null ? null : entity, free);
    }

    private void OnBtnDetails() => GameEntry.UI.OpenUIForm(UIFormId.ItemStarUpDetailsForm, Row.ID);
}
