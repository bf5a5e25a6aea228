using Activity;

namespace Vantry.Game;

// The entrances of packs that are offered for a limited time, on the right.
public abstract partial class MainForm
{
    private readonly Dictionary<int, int> m_RightMenu_TriggerPackEntranceBtnSerialIdDic = [];
    private readonly Dictionary<int, int> m_RightMenu_TimeLimitPackEntranceBtnSerialIdDic = [];
    private int m_RightMenu_UnlimitBtnSerialId;

    private void RightMenuOpen()
    {
        UpdateUITriggerPackBtnShow();
        UpdateUITimeLimitPackBtnShow();
        UpdateUIUnlimitPackBtnShow();
        var inSidebar = GameEntry.ConfigTable.Tables.DTEntranceList.DataList
            .Where(row => GetEntranceMainMapUILocation(row)?.DirectionType == MainFormDirectionType.Sidebar)
            .Select(static row => row.ID.ToString());
        m_RightMenu_BtnSidebarCommonRedDotId = OpenRedDot(m_RightMenu_BtnSidebarRedTipObj, [.. inSidebar, "Mail"]);
        m_RightMenu_BtnMailCommonRedDotId = OpenRedDot(m_RightMenu_Sidebar_BtnMailRedTipObj, "Mail");
    }

    private void RightMenuClose(bool isShutdown)
    {
        if (isShutdown)
        {
            return;
        }
        GameEntry.UISubView.TryCloseUISubView(m_RightMenu_BtnSidebarCommonRedDotId);
        GameEntry.UISubView.TryCloseUISubView(m_RightMenu_BtnMailCommonRedDotId);
        CloseAll(m_RightMenu_TriggerPackEntranceBtnSerialIdDic);
        CloseAll(m_RightMenu_TimeLimitPackEntranceBtnSerialIdDic);
        GameEntry.UISubView.TryCloseUISubView(m_RightMenu_UnlimitBtnSerialId);
        m_RightMenu_BtnSidebarCommonRedDotId = m_RightMenu_BtnMailCommonRedDotId = m_RightMenu_UnlimitBtnSerialId = 0;
    }

    private void UpdateUITriggerPackBtnShow()
    {
        CloseAll(m_RightMenu_TriggerPackEntranceBtnSerialIdDic);
        foreach (var (type, packs) in TriggerPackMgr.Instance.TriggerPackInfosTypeDics.OrderBy(static each => each.Key))
        {
            if (packs.Find(IsForSaleHere) is { DRTriggerPackInfo: var row } pack)
            {
                m_RightMenu_TriggerPackEntranceBtnSerialIdDic[type] = OpenPack(GameFunctionType.TriggerPacks, row.EntryIcon, pack.CloseTime,
                    () => GameEntry.UI.OpenUIForm(UIFormId.TriggerPackForm, row.PackType), Texts.Get(row.EntryName));
            }
        }
    }

    private void UpdateUITimeLimitPackBtnShow()
    {
        CloseAll(m_RightMenu_TimeLimitPackEntranceBtnSerialIdDic);
        foreach (var info in TimeLimitPackMgr.Instance.TimeLimitPackInfos)
        {
            bool isOpen = TimeLimitPackMgr.Instance.PackIsOpen(info.ActivityId) && info.EndAt >= TimeUtility.GetClientEpochTimestamp();
            if (isOpen && info.TlpPackList.Any(IsForSale))
            {
                var param = new TimeLimitPackFormParam(info.ActivityId);
                m_RightMenu_TimeLimitPackEntranceBtnSerialIdDic[info.ActivityId] = OpenPack(GameFunctionType.TimeLimitPack,
                    info.TlpEntranceStyle, info.EndAt, () => GameEntry.UI.OpenUIForm(UIFormId.TimeLimitPackForm, param));
            }
        }
    }

    private void UpdateUIUnlimitPackBtnShow()
    {
        GameEntry.UISubView.TryCloseUISubView(m_RightMenu_UnlimitBtnSerialId);
        m_RightMenu_UnlimitBtnSerialId = 0;
        if (UnlimitPackMgr.Instance.unlimitInfoDic.Keys.Any(UnlimitPackMgr.Instance.PackIsOpen))
        {
            m_RightMenu_UnlimitBtnSerialId = OpenPack(
                GameFunctionType.UnlimitPack, "FunctionIcon_Unlimit", UnlimitPackMgr.Instance.GetEarliestPack(),
                static () => GameEntry.UI.OpenUIForm(UIFormId.UnlimitPackForm), "", "UnlimitPack");
        }
    }

    private static bool IsForSaleHere(TriggerPackInfo pack) =>
        (pack.CloseTime < 1 || TimeUtility.GetClientEpochTimestamp() <= pack.CloseTime)
        && (pack.DRTriggerPackInfo.MapType is not { } map || map == MapMgr.Instance.MapDef?.MapType);

    private static bool IsForSale(TIME_LIMIT_PACK_LIST pack) =>
        GameEntry.ConfigTable.Tables.DTProduct.GetOrDefault(pack.Id) is { } product
        && (product.BuyLimit < 1 || pack.BuyCount < product.BuyLimit);

    // Packs are in the same list as their function on the island.
    private int OpenPack(
        GameFunctionType function, string icon, int closeTime, Action clicked, string name = "", params string[] redDotPaths)
    {
        var tables = GameEntry.ConfigTable.Tables;
        int order = tables.DTEntranceList.GetByID(function)?.GetMainMapUILocation?.Order ?? 0;
        string called = name != "" ? name : tables.DTFunctionUnlock.GetOrDefault(function)?.Name ?? "";
        return GameEntry.UISubView.OpenUISubView(UISubViewId.CommonFormEntryBtn,
            new CommonFormEntryBtnParam(m_RightList.Group, "MainUI/" + icon, called, order, clicked, closeTime, redDotPaths) { IsOverMap = true });
    }

    private static int OpenRedDot(UINode parent, params string[] paths) =>
        GameEntry.UISubView.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(parent, paths));

    private static void CloseAll<TKey>(Dictionary<TKey, int> serialIds) where TKey : notnull
    {
        foreach (int serialId in serialIds.Values)
        {
            GameEntry.UISubView.TryCloseUISubView(serialId);
        }
        serialIds.Clear();
    }
}
