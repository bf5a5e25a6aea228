namespace Vantry.Game;

/// <summary>A machine in the overview: its current work, the finished products, and when it is full.</summary>
internal sealed class ProductionOverViewFormAutoMachine : ProductionOverViewFormSubItem
{
    private readonly UIEntityAnchoring m_Icon = new();
    private readonly UIEntityAnchoring m_Main = new();
    private readonly UIEntityAnchoring m_Product = new();
    private readonly Text m_TxtTitle;
    private readonly Text m_TxtSpeed;
    private readonly Text m_TxtTime;
    private readonly Text m_TxtCapacity;
    private readonly Text m_TxtCount;
    private readonly Bar m_Progress;
    private readonly UINode m_Ordinary;
    private readonly UINode m_Weather;
    private readonly UINode m_ProductBox;
    private readonly Surface m_Add;
    private AutoMachineItemCtrl? m_Machine;

    public ProductionOverViewFormAutoMachine()
    {
        var card = Add(Ui.Card().Stretched());
        card.Add(new Button("BtnCamera").OnClicked(OnBtnCamera).FromTopLeft(10, 8, 112, 174))
            .With(m_Icon.FromTopLeft(4, 38, 104, 102), new Surface("Arrow", Surfaces.Arrow, 4).FromTopLeft(38, 138, 36, 36));
        card.Add(Ui.Text("", Role.Heading).As(out m_TxtTitle).FromTopLeft(132, 8, 270, 40));
        card.Add(Ui.Text("", Role.Tiny, 1).As(out m_TxtCapacity).FromTopLeft(370, 14, 130, 30));
        m_Ordinary = card.Add(Ui.Box(376, 92).Named("Ordinary").FromTopLeft(128, 50, 376, 92));
        m_Ordinary.With(
            new Slot()
                .OnClicked(() => m_Machine?.ToSelectCollectionJIQIForm())
                .Named("BtnMain")
                .FromTopLeft(0, 0, 92, 90)
                .With(m_Main.Stretched(10, 10, 10, 10), new Surface("Plus", Surfaces.Plus, 4).As(out m_Add).FromTopLeft(20, 18, 52, 52)),
            Ui.Paragraph("", Role.Tiny, 0.5f).As(out m_TxtSpeed).FromTopLeft(96, 20, 176, 50),
            new Slot()
                .Named("Product")
                .FromTopLeft(276, 0, 92, 90)
                .As(out m_ProductBox)
                .With(m_Product.Stretched(10, 12, 10, 8), Ui.Text("", Role.Label, 1).As(out m_TxtCount).FromTopLeft(8, 62, 78, 26))
        );
        m_Weather = card.Add(new ScrollView(false) { Name = "Weather", ShowsBar = false }.FromTopLeft(128, 50, 376, 92)).Content;
        card.Add(new Bar(Theme.Buy).As(out m_Progress).FromTopLeft(128, 152, 210, 26));
        card.Add(Ui.Text("", Role.Note).As(out m_TxtTime).FromTopLeft(346, 148, 160, 34));
        card.Add(
            Ui.Button(Texts.Get("UI/Overview/TakeAll"), Theme.Buy, OnBtnReceivedAll).Named("BtnReceivedAll").FromTopLeft(500, 22, 162, 68)
        );
        card.Add(
            Ui.Button(Texts.Get("UI/Overview/TakeMerged"), Theme.Calm, OnBtnFiveMergeReceivedAll)
                .Named("BtnFiveMergeReceivedAll")
                .FromTopLeft(500, 104, 162, 60)
        );
    }

    public void AutoMachineUpdateEntity(AutoMachineUpdateEntityEventArgs e)
    {
        if (m_Machine != null && e.ItemCtrl is { } machine && machine.ItemId == m_Machine.ItemId)
        {
            m_Machine = machine;
            Fill(machine);
        }
    }

    public override void Refresh(int now)
    {
        if (m_Machine is not { } machine)
        {
            return;
        }

        int left = machine.Info.AutoMachineSpawnCD * (machine.Info.AutoMachineCapacity - machine.SpawnEntityCount);
        bool isIdle = !machine.IsWeatherMachine && machine.MainItem == null;
        m_TxtTime.Value =
            isIdle ? $"<color=#{ConditionColors.Unmet}>{Texts.Get("UI/Overview/Idle")}</color>"
            : left > 0 ? $"<color=#a07f68>{TimeUtility.SecondToHHMMSS(left)}</color>"
            : $"<color=#{ConditionColors.Unmet}>{Texts.Get("UI/OverView/Enough")}</color>";
        m_Progress.FillAmount = isIdle ? 0 : machine.GetSpawnCDAmount();
    }

    protected override void OnOpen(OverViewItemModel model)
    {
        m_Machine = model.AutoMachine!;
        m_TxtTitle.Value = m_Machine.ItemDef.Name;
        m_Icon.Show(m_Machine.ItemDef.ID);
        m_Ordinary.ActiveSelf = !m_Machine.IsWeatherMachine;
        ((UINode)m_Weather.Parent!).ActiveSelf = m_Machine.IsWeatherMachine;
        Fill(m_Machine);
    }

    protected override void OnClose()
    {
        m_Icon.Clear();
        m_Main.Clear();
        m_Product.Clear();
        m_Weather.DestroyChildren();
        m_Machine = null;
    }

    private void Fill(AutoMachineItemCtrl machine)
    {
        m_TxtCapacity.Value = Texts.Get("UI/Overview/Capacity", machine.Info.AutoMachineCapacity);
        if (machine.IsWeatherMachine)
        {
            WeatherDataItem(machine);
        }
        else
        {
            UnWeatherData(machine);
        }

        Refresh(0);
    }

    // The next product is listed first, even while there is none of it.
    private void WeatherDataItem(AutoMachineItemCtrl machine)
    {
        WhileShown.Restart();
        m_Weather.DestroyChildren();
        var stored = machine
            .Info.AutoMachinePreviousSpawnConfigIds.Append(machine.SpawnEntityId)
            .Where(static id => id > 0)
            .GroupBy(static id => id)
            .OrderByDescending(group => group.Key == machine.SpawnEntityId)
            .ThenBy(static group => group.Key);
        foreach (var group in stored)
        {
            int configId = group.Key;
            int count = group.Count() - (configId == machine.SpawnEntityId ? 1 : 0);
            var slot = m_Weather.Add(new Slot(null, 0, $"{count}") { IsPressTarget = false }.Sized(86, 84));
            WhileShown.OpenUIEntity(configId, slot.Add(Ui.Box().Stretched(10, 12, 10, 8)));
            if (GameEntry.ConfigTable.Tables.DTWeather.DataList.FindLast(weather => weather.TianQiJiCreation == configId) is { } sky)
            {
                slot.Add(Ui.Picture("WeatherIcon/" + sky.IconPath, 34).AtAnchor(0, 1, -4, 4));
            }
        }
    }

    private void UnWeatherData(AutoMachineItemCtrl machine)
    {
        m_Add.ActiveSelf = machine.MainItem == null;
        m_TxtSpeed.Value =
            machine.MainItem == null
                ? ""
                : Texts.Get("UI/Overview/CollectEfficiency", TimeUtility.SecondToHHMMSS(machine.Info.AutoMachineSpawnCD));
        Show(m_Main, machine.MainItem?.ID ?? 0);
        m_ProductBox.ActiveSelf = machine.SpawnEntityId != 0;
        Show(m_Product, machine.SpawnEntityId);
        m_TxtCount.Value = $"{machine.SpawnEntityCount}";
    }

    private static void Show(UIEntityAnchoring place, int configId)
    {
        place.Clear();
        if (configId > 0)
        {
            place.Show(configId);
        }
    }

    private void OnBtnReceivedAll()
    {
        if (m_Machine is not { } machine)
        {
            return;
        }

        if (MapMgr.Instance.IsInHomeMap)
        {
            machine.NotifyServerCreateCheck(MachineTaking.AllProducts, null, null, CloseWithVantryTip);
        }
        else if (MapMgr.Instance.IsInGardenMap && HasProduct(machine))
        {
            machine.CreateAll();
        }
    }

    private void OnBtnFiveMergeReceivedAll()
    {
        if (!UserDataManager.Instance.GetRightsInfoIsUnLock((RightsType.AutomaticMachineFive, 0)))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/MonthCardUnlock"));
        }
        else if (MapMgr.Instance.IsInHomeMap)
        {
            m_Machine?.NotifyServerCreateCheck(MachineTaking.AllMerged, null, null, CloseWithVantryTip);
        }
        else if (MapMgr.Instance.IsInGardenMap && m_Machine is { } machine && HasProduct(machine))
        {
            machine.NotifyServerCreateCheck(MachineTaking.AllMerged, null, null, null);
        }
    }

    private static bool HasProduct(AutoMachineItemCtrl machine)
    {
        if (machine.IsWeatherMachine || machine.SpawnEntityId != 0)
        {
            return true;
        }

        TipsForm.ShowMessage(Texts.Get("UI/OverView/SelectItem"));
        return false;
    }

    private static void CloseWithVantryTip()
    {
        GameEntry.UI.CloseUIForm(UIFormId.ProductionOverViewForm);
        TipsForm.ShowMessage(Texts.Get("UITips/PlzGotoVantry"));
    }

    private void OnBtnCamera()
    {
        if (m_Machine?.Entity is { } entity)
        {
            GameEntry.CameraManager.SetCenterAt(entity.Node.LocalPosition.ToVector2());
        }

        ChannelListManager.Instance.JumpUIForm(Way.Island, 0, 0);
    }
}
