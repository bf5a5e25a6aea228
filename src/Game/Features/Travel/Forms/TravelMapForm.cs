namespace Vantry.Game;

/// <summary>The map of all areas to which journeys can lead.</summary>
public sealed class TravelMapForm : UGuiForm
{
    private const float c_MapX = 375;
    private const float c_MapY = 690;

    private UINode m_ItemContainer = null!;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Travel/Map"), TravelLooks.Library) { Close = Close };
        page.Scene.Add(
            new Surface("TravelMap", TravelSurfaces.Map, 20) { Color = TravelLooks.ColorOf("sill") }
                .Named("Map")
                .FromTopLeft(22, 110, 706, 1190)
        );
        m_ItemContainer = page.Scene.Add(Ui.Box().Named("ItemContainer").Stretched());
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        DRTravelArea[] areas = [.. GameEntry.ConfigTable.Tables.DTTravelArea.DataList.Where(static area => !area.DestinationType)];
        m_ItemContainer.Add(
            new ProgressPath([.. areas.Select(static area => new Vector2(c_MapX + area.MapPos.X, c_MapY - area.MapPos.Y))])
            {
                IsDotted = true,
            }.Stretched()
        );
        foreach (var area in areas)
        {
            var item = m_ItemContainer.Add(new TravelMapFormAreaItem(area).CenteredAt(c_MapX + area.MapPos.X, c_MapY - area.MapPos.Y));
            WhileOpen.OpenUISubView(
                UISubViewId.CommonRedDotUI,
                new CommonRedDotUIParam(item.RedDotParent, $"{area.ID}") { StartNode = TravelMgr.AreaRedDot }
            );
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_ItemContainer.DestroyChildren();
    }
}

/// <summary>An area on the map: its name, how much of it was discovered, and whether it is open.</summary>
public sealed class TravelMapFormAreaItem : UINode
{
    private const float c_Size = 210;

    private readonly DRTravelArea m_Area;
    private readonly bool IsUnLock;

    public TravelMapFormAreaItem(DRTravelArea area)
        : base($"Area{area.ID}", c_Size, c_Size + 60)
    {
        m_Area = area;
        IsUnLock = TravelRules.IsOpen(
            area,
            UserDataManager.Instance.GetLevel(),
            TravelMgr.Instance.Level,
            TravelMgr.Instance.CurrentPostCardNum
        );
        var card = GameEntry.ConfigTable.Tables.DTPostcard.DataList.Find(card => card.TravelArea == area.ID);
        var sprite = Sprites.Get("Travel/PostCard/" + card?.PostCardGroupIcon);
        var picture = Add(
            new PictureButton(sprite, c_Size, IsUnLock ? Theme.Cream : Theme.Mist) { IsVeiled = !IsUnLock }
                .Named("BtnArea")
                .AtAnchor(0.5f, 1)
        );
        picture.Clicked += OnClickArea;
        if (!IsUnLock)
        {
            picture.Add(Ui.Padlock(64).AtAnchor(0.5f, 0.5f));
        }

        Add(Ui.OutlinedText(area.Name, 28, Theme.Ink).Named("TxtName").AtAnchor(0.5f, 0, 0, 34).Sized(300, 38));
        Add(
            Ui.Text(Texts.Get("UI/Travel/Explored") + $"{TravelMgr.Instance.GetAreaProgress(area.ID) * 100:0.00}%", Role.Label, 0.5f)
                .Named("TxtDescription")
                .AtAnchor(0.5f, 0)
                .Sized(300, 32)
        );
        var search = new RoundButton("HUD/letter", "", Theme.Buy, 66).Named("BtnSouSuo");
        Add(search.AtAnchor(1, 1, 12, -126)).Clicked += OnBtnSouSuo;
        RedDotParent = search.Add(Ui.Box(26, 26).AtAnchor(1, 1));
    }

    public UINode RedDotParent { get; }

    private void OnClickArea()
    {
        if (!IsUnLock)
        {
            GameEntry.UI.OpenUIForm(UIFormId.TravelUnLockDataForm, m_Area);
            return;
        }

        TravelMgr.Instance.UpdateToArea(m_Area.ID);
        GameEntry.UI.CloseUIForm(UIFormId.TravelMapForm);
        GameEntry.UI.OpenUIForm(UIFormId.TravelAddressForm);
    }

    private void OnBtnSouSuo() =>
        GameEntry.UI.OpenUIForm(IsUnLock ? UIFormId.TravelPostCardAddressForm : UIFormId.TravelUnLockDataForm, m_Area);
}
