/*
 * Keeps the entrance buttons for three kinds of limited packs up to date. Each kind has its own
 * scope and a method that opens its buttons in that scope. Refresh restarts the scope and runs the
 * method, so a change of one kind leaves the buttons of the others alone. OnOpen refreshes all
 * three and then listens for lock changes and for packs that time out.
 */
namespace Vantry.Game;

/// <summary>The entrances of packs that are offered for a limited time, on the right.</summary>
public sealed class PackEntrances : HudPart
{
    /// <summary>
    /// The scopes are created once and restarted for each refresh, so a kind can be shown again
    /// after the part was closed.
    /// </summary>
    private readonly Dictionary<GameFunctionType, (Scope Shown, Action<Scope> Show)> m_Kinds;

    public PackEntrances() =>
        m_Kinds = new()
        {
            [GameFunctionType.TriggerPacks] = (new Scope(), ShowTriggered),
            [GameFunctionType.TimeLimitPack] = (new Scope(), ShowLimited),
            [GameFunctionType.UnlimitPack] = (new Scope(), ShowEndless),
        };

    protected internal override void OnOpen()
    {
        foreach (var (kind, (shown, _)) in m_Kinds)
        {
            // Ties the scope to the open time of this part; otherwise its buttons would outlast
            // it.
            WhileOpen.OnEnd(shown.End);
            Refresh(kind);
        }

        WhileOpen.Subscribe<GameFunctionLockStateUpdateEventArgs>(e => Refresh(e.FunctionType));
        WhileOpen.Subscribe<TriggerPackTimeOutUpdateEventArgs>(_ => Refresh(GameFunctionType.TriggerPacks));
        WhileOpen.Subscribe<TimeLimitPackTimeOutUpdateEventArgs>(_ => Refresh(GameFunctionType.TimeLimitPack));
    }

    private void Refresh(GameFunctionType kind)
    {
        // Lock events arrive for all functions. Those without an entrance here are ignored.
        if (m_Kinds.TryGetValue(kind, out var its))
        {
            // Must come before Show, or the new buttons would be added to the old ones.
            its.Shown.Restart();
            its.Show(its.Shown);
        }
    }

    private void ShowTriggered(Scope shown)
    {
        // Sorted by type, because a dictionary promises no order and the buttons could change
        // places.
        foreach (var (_, packs) in TriggerPackMgr.Instance.TriggerPackInfosTypeDics.OrderBy(static each => each.Key))
        {
            // One button stands for a whole type. The first pack that is for sale here gives its
            // icon, name and closing time, but the form is opened with the type and lists the
            // packs itself.
            if (packs.Find(IsForSaleHere) is { DRTriggerPackInfo: var row } pack)
            {
                OpenPack(
                    shown,
                    GameFunctionType.TriggerPacks,
                    row.EntryIcon,
                    pack.CloseTime,
                    () => GameEntry.UI.OpenUIForm(UIFormId.TriggerPackForm, row.PackType),
                    Texts.Get(row.EntryName)
                );
            }
        }
    }

    private void ShowLimited(Scope shown)
    {
        foreach (var info in TimeLimitPackMgr.Instance.TimeLimitPackInfos)
        {
            if (TimeLimitPackMgr.Instance.PackIsOpen(info.ActivityId))
            {
                var param = new TimeLimitPackFormParam(info.ActivityId);
                OpenPack(
                    shown,
                    GameFunctionType.TimeLimitPack,
                    info.TlpEntranceStyle,
                    info.EndAt,
                    () => GameEntry.UI.OpenUIForm(UIFormId.TimeLimitPackForm, param)
                );
            }
        }
    }

    private void ShowEndless(Scope shown)
    {
        // One button serves all open packs of this kind, so it takes a single time from
        // GetEarliestPack.
        if (UnlimitPackMgr.Instance.unlimitInfoDic.Keys.Any(UnlimitPackMgr.Instance.PackIsOpen))
        {
            OpenPack(
                shown,
                GameFunctionType.UnlimitPack,
                "FunctionIcon_Unlimit",
                UnlimitPackMgr.Instance.GetEarliestPack(),
                static () => GameEntry.UI.OpenUIForm(UIFormId.UnlimitPackForm),
                "",
                "UnlimitPack"
            );
        }
    }

    /// <summary>
    /// A CloseTime below 1 means no end, and at the exact second of CloseTime the pack still
    /// counts. A pack without a MapType is for sale everywhere; one with a MapType is hidden while
    /// no map is loaded.
    /// </summary>
    private static bool IsForSaleHere(TriggerPackInfo pack) =>
        (pack.CloseTime < 1 || TimeUtility.GetClientEpochTimestamp() <= pack.CloseTime)
        && (pack.DRTriggerPackInfo.MapType is not { } map || map == MapMgr.Instance.MapDef?.MapType);

    // Packs are in the same list as their function on the island.
    private void OpenPack(
        Scope shown,
        GameFunctionType function,
        string icon,
        int closeTime,
        Action clicked,
        string name = "",
        params string[] redDotPaths
    )
    {
        var tables = GameEntry.ConfigTable.Tables;
        // A function without an entry in the list gets order 0.
        int order = tables.DTEntranceList.GetByID(function)?.GetMainMapUILocation?.Order ?? 0;
        // Without a name of its own, the button takes that of the function, as for the time limit
        // packs. If that is missing too, the label stays empty.
        string label = name != "" ? name : tables.DTFunctionUnlock.GetOrDefault(function)?.Name ?? "";
        shown.OpenUISubView(
            UISubViewId.CommonFormEntryBtn,
            new CommonFormEntryBtnParam(Hud.RightEntrances, "MainUI/" + icon, label, order, clicked, closeTime, redDotPaths)
            {
                IsOverMap = true,
            }
        );
    }
}
