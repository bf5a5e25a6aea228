namespace Vantry.Game;

/// <summary>A machine of the island: what it works on, what it makes from that, and the finished products.</summary>
public abstract class AutoMachineForm : UGuiForm
{
    private const float c_HeroGroundY = 560;

    private readonly List<AutoMachineSpawnEntityGridItemModel> m_Models = [];
    private readonly UIEntityAnchoring m_Main = new();
    private readonly UIEntityAnchoring m_Spawn = new();
    private AutoMachineItemCtrl? m_AutoMachineItemCtrl;
    private ScenePage m_Page = null!;
    private UINode m_Hero = null!;
    private Text m_TxtMain = null!;
    private Text m_TxtSpawnCDTime = null!;
    private Text m_TxtFullSpawnNeedTime = null!;
    private Bar m_ImageSpawnCDBar = null!;
    private Bar m_ImageCapacityBar = null!;
    private Surface m_MainCard = null!;
    private Surface m_SpawnCard = null!;
    private Surface m_ObjMainEntityAddImage = null!;
    private Image m_ImageWeatherIcon = null!;
    private Image m_ObjHaveMainEntityChangeImage = null!;
    private ListView m_Adapter = null!;
    private int m_ShownMain = -1;
    private int m_ShownSpawn = -1;

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", Scenery.Garden, 640) { MinHeight = 300, Close = Close };
        m_Page.Scene.Add(new Rays(Theme.Lamp).FromTopLeft(175, 225, 400));
        m_Hero = m_Page.Scene.Add(new UINode("Hero").Stretched());
        m_MainCard = m_Page.Overlay.Add(Ui.Card().Named("Main").FromTopLeft(30, 190, 170, 210));
        m_MainCard.With(
            new Button("BtnMain").OnClicked(OnBtnReplaceMainEntity).Stretched(),
            m_Main.FromTopLeft(21, 16, 128, 126),
            Ui.Picture("HUD/layRight", 34).As(out m_ObjHaveMainEntityChangeImage).FromTopLeft(128, 8, 34, 34),
            new Image().As(out m_ImageWeatherIcon).FromTopLeft(30, 24, 110, 110),
            new Surface("Plus", Surfaces.Plus, 4).As(out m_ObjMainEntityAddImage).FromTopLeft(55, 46, 60, 60),
            Ui.Paragraph("", Role.Note, 0.5f).As(out m_TxtMain).FromTopLeft(8, 142, 154, 62)
        );

        m_SpawnCard = m_Page.Overlay.Add(Ui.Card().Named("Spawn").FromTopLeft(550, 190, 170, 210));
        m_SpawnCard.With(
            m_Spawn.FromTopLeft(25, 12, 120, 118),
            new Bar(Theme.Buy).As(out m_ImageSpawnCDBar).FromTopLeft(14, 136, 142, 24),
            Ui.Paragraph("", Role.Tiny, 0.5f).As(out m_TxtSpawnCDTime).FromTopLeft(6, 162, 158, 44)
        );
        m_Page.SetContent(
            Ui.Column(
                Ui.Row(
                        new Bar(Theme.Go).As(out m_ImageCapacityBar).Flexible().Sized(300, 38),
                        Ui.Button(Texts.Get("UI/Backpack/MoreRoom"), Theme.Go, OnBtnExpandingCapacity)
                            .Named("BtnExpandingCapacity")
                            .Sized(190, 60)
                    )
                    .Sized(0, 66),
                Ui.Text("", Role.Soft, 0.5f).As(out m_TxtFullSpawnNeedTime).Sized(0, 34),
                new ListView(static () => new MachineCell(), (cell, index) => ((MachineCell)cell).Show(m_Models[index]))
                {
                    Columns = 5,
                    CellSize = new Vector2(126, 123),
                    Gap = 10,
                    ContentPadding = new Padding(4, 4),
                    Recycled = static cell => ((MachineCell)cell).Clear(),
                }
                    .As(out m_Adapter)
                    .Flexible()
            )
        );

        m_Page.SetButtons(
            Ui.Button(Texts.Get("UI/Overview/TakeAll"), Theme.Buy, OnBtnReceivedAll).Named("BtnReceivedAll"),
            Ui.Button(Texts.Get("UI/Overview/TakeMerged"), Theme.Calm, OnBtnFiveMergeReceivedAll)
                .Named("BtnFiveMergeReceivedAll")
                .Sized(250, 76)
        );

        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_AutoMachineItemCtrl = userData as AutoMachineItemCtrl;
        if (m_AutoMachineItemCtrl is not { } machine)
        {
            return;
        }

        m_Hero.DestroyChildren();
        m_Hero.Add(
            Ui.Hero(Ui.Picture(UIExtension.GetUIEntityAssetName(machine.ItemDef.ID), 220), (int)machine.ItemDef.Quality, 300)
                .StandingAt(375, c_HeroGroundY)
        );
        UpdateShowUI();
        machine.SetFormRecord(this);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Adapter.SetCount(0);
        m_Models.Clear();
        m_Main.Clear();
        m_Spawn.Clear();
        m_ShownMain = -1;
        m_ShownSpawn = -1;
        m_AutoMachineItemCtrl?.SetFormRecord(null);
        m_AutoMachineItemCtrl = null;
        base.OnClose(isShutdown, userData);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        UpdateUICD();
        base.OnUpdate(elapseSeconds, realElapseSeconds);
    }

    /// <summary>Shows the present state of the machine.</summary>
    public void UpdateShowUI()
    {
        if (m_AutoMachineItemCtrl is not { } machine)
        {
            return;
        }

        m_Page.Sign.SetTitle(machine.ItemDef.Name, machine.ItemDef.Level);
        bool hasMain = machine.IsWeatherMachine || machine.MainItem != null;
        SetMainEntityShow(machine, hasMain);
        SetSpawnEntityShow(machine, hasMain);
        int count = machine.SpawnEntityCount;
        int capacity = machine.Info.AutoMachineCapacity;
        m_ImageCapacityBar.FillAmount = capacity > 0 ? (float)count / capacity : 0;
        m_ImageCapacityBar.Caption = $"{count}/{capacity}";
        m_Models.Clear();
        m_Models.AddRange(machine.GetSpawnEntityList());
        if (m_Adapter.Count == m_Models.Count)
        {
            m_Adapter.Rebind();
        }
        else
        {
            m_Adapter.SetCount(m_Models.Count, keepsPlace: true);
        }
    }

    private void SetMainEntityShow(AutoMachineItemCtrl machine, bool isShow)
    {
        m_ObjMainEntityAddImage.ActiveSelf = !isShow;
        m_ImageWeatherIcon.ActiveSelf = machine.IsWeatherMachine;
        m_ObjHaveMainEntityChangeImage.ActiveSelf = isShow && !machine.IsWeatherMachine;
        m_TxtMain.Value = machine.IsWeatherMachine ? Texts.Get("UI/Overview/Sky") : machine.MainItem?.Name ?? Texts.Get("UI/Overview/Fill");
        if (machine.IsWeatherMachine)
        {
            var weather = WeatherMgr.Instance.CurrDRWeather ?? GameEntry.ConfigTable.Tables.DTWeather.DataList[0];
            m_ImageWeatherIcon.Sprite = Sprites.Get("WeatherIcon/" + weather.IconPath);
        }

        ShowPicture(m_Main, machine.MainItem?.ID ?? 0, ref m_ShownMain);
    }

    private void SetSpawnEntityShow(AutoMachineItemCtrl machine, bool isShow)
    {
        m_SpawnCard.ActiveSelf = isShow;
        ShowPicture(m_Spawn, isShow ? machine.SpawnEntityId : 0, ref m_ShownSpawn);
        if (!isShow)
        {
            m_TxtFullSpawnNeedTime.Value = Texts.Get("UI/Overview/Idle");
            return;
        }

        bool isFull = machine.SpawnEntityCount >= machine.Info.AutoMachineCapacity;
        m_TxtFullSpawnNeedTime.Value = isFull
            ? Texts.Get("UI/OverView/Enough")
            : Texts.Get("UI/Overview/FullIn", machine.GetSpawnFullTime());
        m_TxtSpawnCDTime.Value = Texts.Get("UI/Overview/CollectEfficiency", TimeUtility.SecondToHHMMSS(machine.Info.AutoMachineSpawnCD));
        UpdateUICD();
    }

    // Every change of the machine calls this, so a picture that stays the same isn't built again.
    private static void ShowPicture(UIEntityAnchoring place, int configId, ref int shown)
    {
        if (configId == shown)
        {
            return;
        }

        shown = configId;
        place.Clear();
        if (configId > 0)
        {
            place.Show(configId);
        }
    }

    private void UpdateUICD() => m_ImageSpawnCDBar.FillAmount = m_AutoMachineItemCtrl?.GetSpawnCDAmount() ?? 0;

    private void OnBtnReceivedAll() => m_AutoMachineItemCtrl?.CreateAll();

    private void OnBtnExpandingCapacity() => m_AutoMachineItemCtrl?.NotifyServerAddCapacity();

    private void OnBtnFiveMergeReceivedAll()
    {
        if (UserDataManager.Instance.GetRightsInfoIsUnLock((RightsType.AutomaticMachineFive, 0)))
        {
            m_AutoMachineItemCtrl?.NotifyServerCreateCheck(MachineTaking.AllMerged, null, null, null);
        }
        else
        {
            TipsForm.ShowMessage(Texts.Get("Tips/MonthCardUnlock"));
        }
    }

    private void OnBtnReplaceMainEntity() => m_AutoMachineItemCtrl?.ToSelectCollectionJIQIForm();
}

public sealed class CollectionGatherForm : AutoMachineForm;

/// <summary>A slot of a machine and its content, which a tap takes out.</summary>
internal sealed class MachineCell : UINode
{
    private readonly UIEntityAnchoring m_Picture = new();
    private readonly Slot m_Slot = new();
    private AutoMachineSpawnEntityGridItemModel? m_Model;

    public MachineCell()
        : base("Room")
    {
        Add(m_Slot.Named("Btn").Stretched()).Add(m_Picture.Stretched(14, 13, 14, 12));
        m_Slot.Clicked += () => m_Model?.OnClick?.Invoke(m_Model.ConfigId);
    }

    public void Show(AutoMachineSpawnEntityGridItemModel model)
    {
        bool isSame = m_Model?.ConfigId == model.ConfigId;
        Name = model.ConfigId > 0 ? "Product" : "Room";
        m_Model = model;
        m_Slot.IsPressTarget = model.ConfigId > 0;
        m_Slot.Quality = model.ConfigId > 0 ? (int)GameEntry.ConfigTable.Tables.GetItemQuality(model.ConfigId) : 0;
        if (isSame)
        {
            return;
        }

        m_Picture.Clear();
        if (model.ConfigId > 0)
        {
            m_Picture.Show(model.ConfigId);
        }
    }

    public void Clear()
    {
        m_Picture.Clear();
        m_Model = null;
    }
}
