namespace Vantry.Game;

/// <summary>Buys more room in the bag or in a machine with a special currency.</summary>
public sealed class CommonExpansionForm : UGuiForm
{
    private Window m_Window = null!;
    private Text m_TxtDesc = null!;
    private Text m_TxtCannot = null!;
    private UINode m_Capacity = null!;
    private UINode m_Need = null!;
    private TextButton m_BtnExpansion = null!;
    private CommonExpansionFormParams m_Params;
    private int m_CurrUpperLimit;
    private int m_CurrExpansionItemNum;

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        m_Window = Ui.Window(
                " ",
                600,
                560,
                Ui.Column(
                    Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtDesc),
                    Ui.Box(0, 84).As(out m_Capacity),
                    Ui.Box(0, 150).As(out m_Need),
                    Ui.Text(Texts.Get("UI/Expansion/NotEnough"), Role.Soft, 0.5f).As(out m_TxtCannot).Sized(0, 72),
                    Ui.Button(Texts.Get("UI/Backpack/MoreRoom"), Theme.Go, OnBtnExpansion).Costly().As(out m_BtnExpansion).Sized(0, 72)
                ),
                Close
            )
            .FitHeight(300)
            .AddBehind(new ElfView(Species.OldStarlace, ElfBody.Idle, 270), -170, 176)
            .AtAnchor(0.5f, 0.5f);
        return AnimatePanel(m_Window);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Params = (CommonExpansionFormParams)userData!;
        m_CurrUpperLimit = m_Params.BeforeExpansionUpperLimit;
        RefreshForm();
        Follow<GameResourceUpdateEventArgs>(RefreshForm, e => e.ConfigId == (int)m_Params.ExpansionCurrencyType);
        WhileOpen.Subscribe<BackpackTravellingBagUpperLimitUpdateEventArgs>(_ => OnBackpackTravellingBagUpperLimitUpdate());
        // After a reconnect, the capacity may have changed without this form knowing.
        WhileOpen.Subscribe<WebSocketConnectSuccessEventArgs>(_ => Close());
    }

    private static string Subject(CurrencyType type) =>
        type == CurrencyType.BagExpansionItem ? "UI/Expansion/Backpack" : "UI/Expansion/JuBaoPen";

    private static string GetExpansionDesc(CurrencyType type) =>
        type switch
        {
            CurrencyType.BagExpansionItem => Texts.Get("UI/Expansion/Backpack/Desc"),
            CurrencyType.CaiJiPing => Texts.Get("UI/Expansion/CaiJiJi/Desc"),
            CurrencyType.ShengChanPing => Texts.Get("UI/Expansion/ZhouWeiJi/Desc"),
            CurrencyType.ShouJiPing => Texts.Get("UI/Expansion/DianJiJi/Desc"),
            CurrencyType.TianXiangPing => Texts.Get("UI/Expansion/TianQiJi/Desc"),
            _ => "",
        };

    private static (int Value, int Need) GetExpansionUp(CurrencyType type)
    {
        var constants = Tables.DTGlobalConstant.Data;
        return type switch
        {
            CurrencyType.BagExpansionItem => (constants.PackingExpansionSpace, constants.PackingExpansionCount),
            CurrencyType.CaiJiPing => (constants.CaiJiJiExpansionSpace, constants.CaiJiJiExpansionCount),
            CurrencyType.ShengChanPing => (constants.ZhouWeiJiExpansionSpace, constants.ZhouWeiJiExpansionCount),
            CurrencyType.ShouJiPing => (constants.DianJiJiExpansionSpace, constants.DianJiJiExpansionCount),
            CurrencyType.TianXiangPing => (constants.TianQiJiExpansionSpace, constants.TianQiJiExpansionCount),
            _ => (0, 10),
        };
    }

    private void RefreshForm()
    {
        var type = m_Params.ExpansionCurrencyType;
        var (value, need) = GetExpansionUp(type);
        m_CurrExpansionItemNum = UserDataManager.Instance.GetCurrencyOrProps((int)type);
        m_Window.Title = Texts.Get(Subject(type) + "/Title");
        m_TxtDesc.Value = GetExpansionDesc(type);
        m_Capacity.DestroyChildren();
        m_Capacity.Add(Ui.ValueChange($"{m_CurrUpperLimit}", $"{m_CurrUpperLimit + value}", 52).AtAnchor(0.5f, 0.5f));
        m_Need.DestroyChildren();
        m_Need.Add(Needs.Create((int)type, m_CurrExpansionItemNum, need, 130).AtAnchor(0.5f, 0.5f));
        bool isEnough = m_CurrExpansionItemNum >= need;
        m_BtnExpansion.ActiveSelf = isEnough;
        m_TxtCannot.ActiveSelf = !isEnough;
        m_BtnExpansion.IsEnabled = true;
    }

    private void OnBtnExpansion()
    {
        if (m_CurrExpansionItemNum < GetExpansionUp(m_Params.ExpansionCurrencyType).Need)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/QianKunDaiInsufficient"));
            return;
        }

        m_BtnExpansion.IsEnabled = false;
        if (m_Params.ExpansionBtnClickAction is { } expand)
        {
            expand();
        }
        else if (m_Params.ExpansionCurrencyType == CurrencyType.BagExpansionItem)
        {
            BackpackMgr.Instance.Expand(() => m_BtnExpansion.IsEnabled = true);
        }
    }

    private void OnBackpackTravellingBagUpperLimitUpdate()
    {
        int before = m_CurrUpperLimit;
        m_CurrUpperLimit += GetExpansionUp(m_Params.ExpansionCurrencyType).Value;
        RefreshForm();
        string subject = Subject(m_Params.ExpansionCurrencyType);
        GameEntry.UI.OpenUIForm(
            UIFormId.CommonExpansionSucceededForm,
            new CommonExpansionSucceededFormParams
            {
                ExpansionTitle = Texts.Get(subject + "/Title"),
                ExpansionDesc = Texts.Get(subject + "/IncreaseDesc2"),
                ExpansionBefore = before.ToString(CultureInfo.InvariantCulture),
                ExpansionAfter = m_CurrUpperLimit.ToString(CultureInfo.InvariantCulture),
                ExpansionPicture =
                    m_Params.ExpansionCurrencyType == CurrencyType.BagExpansionItem
                        ? "MainUI/Function/Backpack"
                        : UIExtension.GetUIEntityAssetName((int)m_Params.ExpansionCurrencyType),
            }
        );
    }
}
