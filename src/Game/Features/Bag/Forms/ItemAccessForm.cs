namespace Vantry.Game;

/// <summary>What a thing is, how many of it the player has, and where to get more.</summary>
public sealed class ItemAccessForm : UGuiForm
{
    private const float c_Width = 620, c_Head = 320, c_Row = 78, c_ChestHeight = 380;
    private const int c_MostRows = 6, c_RandomChest = 4, c_OptionalChest = 5;

    private Window m_Window = null!;
    private UINode m_Parent = null!;
    private Text m_TxtNum = null!, m_TxtMax = null!, m_TxtDesc = null!;
    private ScrollView m_Channels = null!;
    private readonly ChestContent m_Chest = new();

    protected override UINode Build() => PopUp(m_Window = Ui.Window("", c_Width, c_Head, Ui.Column(
        Ui.Row(
            Ui.Box(136, 133).As(out m_Parent),
            Ui.Column(
                Ui.Paragraph().As(out m_TxtDesc),
                Ui.Text("", Role.Soft).As(out m_TxtNum),
                Ui.Text("", Role.Soft).As(out m_TxtMax)).Growing()).Sized(0, 190),
        Ui.Scroll().As(out m_Channels).Growing(), m_Chest.Growing()), Close).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (ItemAccessFormParam)userData!;
        int id = param.ConfigId;
        m_Window.Title = GameEntry.ConfigTable.Tables.GetItemName(id);
        m_TxtDesc.Value = DescOf(id);
        m_TxtNum.Value = IsCounted(id) ? Texts.Get("Common/HaveCount", GameResourceMgr.GetResourceNumText(id)) : "";
        int max = UserDataManager.Instance.GetMaxCurrencyOrProps(id);
        m_TxtMax.Value = max > 0 ? Texts.Get("Common/Capacity", max) : "";
        WhileOpen.OpenUISubView(UISubViewId.CommonEntityUIItem, new CommonEntityUIItemParams
        {
            ConfigId = id, Parent = m_Parent, IsShowQualityBg = true, EntityNum = MapMgr.Instance.isFriendMap ? 0 : param.RewardNum
        });
        bool isChest = param.Mode is c_RandomChest or c_OptionalChest;
        (m_Chest.ActiveSelf, m_Channels.ActiveSelf) = (isChest, !isChest);
        if (isChest)
        {
            m_Chest.Show(GameEntry.ConfigTable.Tables.DTItemCurrencyDef.Get(id), Close);
            WhileOpen.OnEnd(m_Chest.Clear);
            m_Window.SizeDelta = new Vector2(c_Width, c_Head + c_ChestHeight);
            return;
        }
        ChannelRows.Fill(WhileOpen, m_Channels.Content, id, param.isShowExchange, param.needCount);
        m_Channels.Offset = 0;
        // As high as its rows, up to a point.
        m_Window.SizeDelta = new Vector2(c_Width, c_Head + c_Row * Math.Clamp(m_Channels.Content.ChildCount, 1, c_MostRows));
    }

    private static bool IsCounted(int configId) => GameEntry.ConfigTable.Tables.GetConfigIdType(configId) switch
    {
        ConfigIdType.CurrencyId => GameEntry.ConfigTable.Tables.DTItemCurrencyDef.GetOrDefault(configId) is { UnshowNum: false },
        ConfigIdType.ElfId or ConfigIdType.ItemId or ConfigIdType.HomeItemId => true,
        _ => false
    };

    private static string DescOf(int configId)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return tables.GetConfigIdType(configId) switch
        {
            ConfigIdType.CurrencyId => tables.DTItemCurrencyDef.GetOrDefault(configId)?.Desc,
            ConfigIdType.ElfId => tables.DTElfConfig.GetOrDefault(configId)?.Desc,
            ConfigIdType.ItemId => tables.DTItemDef.GetOrDefault(configId)?.Desc,
            ConfigIdType.UserPersonalityId => tables.DTUserPersonality.GetOrDefault(configId)?.Desc,
            ConfigIdType.HomeItemId => tables.DTHomeItemDef.GetOrDefault(configId)?.Desc,
            _ => null
        } ?? "";
    }
}
