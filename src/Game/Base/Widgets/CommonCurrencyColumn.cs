namespace Vantry.Game;

/// <summary>A counter that is a fixed part of a form's layout.</summary>
public sealed class CommonCurrencyColumn : UINode
{
    private readonly Text m_TxtCurrency;
    private readonly Surface m_ImgAddIcon;
    private readonly UINode m_UIEntityAnchoring;
    private readonly Scope m_WhileAlive = new(nameof(CommonCurrencyColumn)), m_WhileShown = new(nameof(CommonCurrencyColumn));

    public CommonCurrencyColumn(CurrencyType type) : base("CommonCurrencyColumn", 144, 38)
    {
        CurrencyType = type;
        Add(new Surface("Purse", Surfaces.Purse, 3).Over());
        m_UIEntityAnchoring = Add(new UINode("UIEntityAnchoring").Sized(46, 46).At(0, 0.5f, -9));
        m_TxtCurrency = Add(Ui.Text("", Role.Label, 0.5f).Over(36, 0, 16));
        m_ImgAddIcon = Add(new Surface("Plus", Surfaces.Plus, 4).Named("ImgAddIcon").Sized(30, 30).At(1, 0.5f, -2));
        m_WhileAlive.Subscribe<CurrencyUpdateEventArgs>(e =>
        {
            if (e.CurrencyType == CurrencyType)
            {
                RefreshCurrency();
            }
        });
        Setup();
    }

    public CurrencyType CurrencyType { get; private set; }

    public void SetCurrentcyNum(CurrencyType type)
    {
        if (type != CurrencyType)
        {
            CurrencyType = type;
            Setup();
        }
    }

    public void RefreshCurrency() =>
        m_TxtCurrency.Value = GameUtility.ConversionUnitOfQuantity(UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType), 4);

    protected override void OnDestroy()
    {
        m_WhileAlive.End();
        m_WhileShown.End();
    }

    private void Setup()
    {
        if (GameEntry.ConfigTable.Tables.DTItemCurrencyDef.GetOrDefault((int)CurrencyType) is not { } row)
        {
            Log.Error($"货币配置表不存在id为 {(int)CurrencyType} 的配置信息");
            return;
        }
        m_WhileShown.Restart();
        m_WhileShown.OpenUIEntity(row.ID, m_UIEntityAnchoring);
        m_ImgAddIcon.ActiveSelf = CurrencyType == CurrencyType.Diamond;
        RefreshCurrency();
    }
}
