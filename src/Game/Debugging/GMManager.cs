/*
 * Sends a tester's requests to the server and reacts to its replies, and finds the things a tester
 * can choose from. The static C_ methods only send; the visible effect comes later, in the
 * handlers that Init registers, which update local data, reload the map or show a message. For
 * searching, GetCategoryNames offers names and GetSearchList fills listPar from three config
 * tables. GMForm reads that list by index, so it must set its row count again after each search.
 */
using Merge;

namespace Vantry.Game;

/// <summary>One thing that a tester may give: how many there are now.</summary>
public sealed record ItemParam(string Name, int Num, int ConfigId, int Level);

/// <summary>Lets a tester change the player on the server, if the server lets this account.</summary>
public sealed class GMManager : MonoSingLeton<GMManager>
{
    /// <summary>
    /// Sent unchanged as the Operation of a reward request.
    /// </summary>
    public const int Add = 1, Remove = 2;

    /// <summary>
    /// One list for the manager's whole life, cleared and refilled in place, so a search changes
    /// what earlier readers of it see.
    /// </summary>
    public List<ItemParam> listPar { get; } = [];

    public override void Init()
    {
        Scope.Handle<S_GM_REWARD>(ProtoDef.S_GM_REWARD, static reply =>
        {
            // The data is brought up to date before the reward window opens, so the player's state
            // already includes what the window shows.
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
            RewardInfoManager.OpenRewardInfo(reply.Resource);
        });
        Scope.Handle<S_GM_CLEAN>(ProtoDef.S_GM_CLEAN, static reply =>
        {
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
            // Follows the data update, so the map is rebuilt from the new state.
            MapMgr.Instance.ReloadMap();
            TipsForm.ShowMessage(Texts.Get("Tips/GM/Clear"));
        });
        // The reply's content isn't used; the client asks for the server's time again instead, so
        // that its own clock follows the change.
        Scope.Handle<S_GM_TIME>(ProtoDef.GM_TIME, static _ => GameEntry.SyncServerTimeMgr.RequestSyncTime(static () => { }));
        Scope.Handle<S_GM_UNLOCK_FOG>(ProtoDef.GM_UNLOCK_FOG, static _ =>
        {
            MapMgr.Instance.ReloadMap();
            TipsForm.ShowMessage(Texts.Get("Tips/GM/Success"));
        });
    }

    /// <summary>
    /// The request uses the same ProtoDef id under which Init handles the reply. The quantity is
    /// passed on as given, and Operation tells adding from removing.
    /// </summary>
    public static void C_GM_Reward(int configId, int quantity, int operation) =>
        GameEntry.WebSocket.SendAsync(ProtoDef.S_GM_REWARD, new C_GM_REWARD { Token = UserDataManager.Instance.GetToken(), ConfigId = configId, Quantity = quantity, Operation = operation });

    public static void C_GM_CLEAN(int type) => GameEntry.WebSocket.SendAsync(ProtoDef.S_GM_CLEAN, new C_GM_CLEAN { Token = UserDataManager.Instance.GetToken(), Type = type });
    public static void C_GM_TIME(int newTime) => GameEntry.WebSocket.SendAsync(ProtoDef.GM_TIME, new C_GM_TIME { Type = 1, NewTime = newTime });
    public static void C_GM_UNLOCK_FOG() => GameEntry.WebSocket.SendAsync(ProtoDef.GM_UNLOCK_FOG, new C_GM_UNLOCK_FOG());

    /// <summary>
    /// Values are made distinct because an enum lists a value once for each of its names, and
    /// ToString would then repeat one name. Matching ignores case, and null or empty input returns
    /// all names.
    /// </summary>
    public static List<string> GetMatchingEnumNames<T>(string? input) where T : struct, Enum =>
        [.. Enum.GetValues<T>().Distinct().Select(static value => value.ToString()).Where(name => string.IsNullOrEmpty(input) || name.Contains(input, StringComparison.OrdinalIgnoreCase))];

    /// <summary>The categories that a tester may look through.</summary>
    public static List<string> GetCategoryNames(string? input) =>
        [.. GetMatchingEnumNames<Categories>(input).Where(static name => name != nameof(Categories.None) && !name.Contains("Param", StringComparison.Ordinal))];

    /// <summary>Everything of a category, with how many the player has.</summary>
    public void GetSearchList(string? value)
    {
        // Empty input returns before the list is cleared, so the previous results remain.
        if (string.IsNullOrEmpty(value))
        {
            return;
        }
        listPar.Clear();
        // Unlike the name matching, this parse respects case. OnSearch makes up for that when a
        // single name matches, by passing the full name. An unknown category leaves the list
        // empty, since it was cleared above.
        if (!Enum.TryParse(value, out Categories category))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/GM/NoDefined"));
            return;
        }
        var tables = GameEntry.ConfigTable.Tables;
        // The results stand in table order: items, then elves, then currencies. A row with several
        // categories turns up under each of them.
        listPar.AddRange(tables.DTItemDef.DataList.Where(row => row.Categories.Contains(category)).Select(static row => new ItemParam(row.Name, ItemMgr.Instance.GetItemCount(row.ID), row.ID, row.Level)));
        listPar.AddRange(tables.DTElfConfig.DataList.Where(row => row.Categories.Contains(category)).Select(static row => new ItemParam(row.Name, 0, row.ID, row.Level)));
        // Currencies take their name from a lookup by id instead of the row, and their level is
        // always 0.
        listPar.AddRange(tables.DTItemCurrencyDef.DataList.Where(row => row.Categories.Contains(category)).Select(static row =>
            new ItemParam(GameEntry.ConfigTable.Tables.GetItemName(row.ID), UserDataManager.Instance.GetCurrencyOrProps(row.ID), row.ID, 0)));
    }

    /// <summary>Seconds since 1970 of "2026-12-22 08:30:00"; 0 for anything else.</summary>
    public static long GetTimeStamp(string dateTimeString) =>
        DateTime.TryParseExact(dateTimeString, "yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture, DateTimeStyles.AssumeLocal, out var time) ? TimeUtility.ToEpochSeconds(time) : 0;
}
