/*
 * Keeps the lantern data in step with the server and tells the forms about changes. Init registers
 * the handlers for pushes, weather and map loading; Initialization waits until the feature is
 * unlocked, and UnlcokLantern then starts the regular reading. The request methods send a message,
 * copy the answer into the lists, dictionaries and red dots, and only then call back.
 * LanternsChangedEventArgs is fired when the full data, the records or a landed lantern's state
 * may have changed. The red dots live in a tree below StartNode and are addressed by release id.
 */
using CommonMap;
using GameExpand;

namespace Vantry.Game;

/// <summary>The state of the lanterns has changed.</summary>
public sealed class LanternsChangedEventArgs : PlainEvent<LanternsChangedEventArgs>;

/// <summary>Wishing lanterns: the player's own, and those of others over the island.</summary>
public sealed partial class LanternManager : MonoSingLeton<LanternManager>
{
    private const string c_NewsDot = "UI.Exile";
    private const string c_LandedDot = "UI.Settle";

    /// <summary>
    /// Lanterns over the island by release id. SetLanterns replaces the whole content.
    /// </summary>
    private readonly Dictionary<string, FESTIVE_LANTERN_INFO> lanternInfoDic = [];
    /// <summary>
    /// The player's released lanterns by release id. Empty until the records have been requested,
    /// so handlers must cope with unknown ids.
    /// </summary>
    private readonly Dictionary<string, EXILE_RECORD_INFO> exileInfoDic = [];

    /// <summary>The last data that the server has sent.</summary>
    public S_FESTIVE_LANTERN_INFO PlayerLanternInfo { get; private set; } = new();

    /// <summary>The kinds of lanterns that the player can make.</summary>
    public List<int> LanternUnlockIDList { get; } = [];

    /// <summary>The lanterns that are ready to be released, at most one of each kind.</summary>
    public List<int> LanternMadeIDList { get; } = [];

    /// <summary>The lanterns that were released, and what became of them.</summary>
    public IReadOnlyCollection<EXILE_RECORD_INFO> Records => exileInfoDic.Values;

    /// <summary>The root of the red dots: "UI.Exile" for blessings and notes, "UI.Settle" for lanterns that have landed.</summary>
    public RedDotNode StartNode { get; } = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.Lantern));

    public bool IsUnlocked { get; private set; }

    public override void Init()
    {
        Scope.Handle<S_FESTIVE_LANTERN_PUSH>(push =>
        {
            // Set before the records are requested, so that the dot doesn't depend on the answer.
            SetRedDot(c_NewsDot, push.ReleaseId, 1);
            if (exileInfoDic.ContainsKey(push.ReleaseId))
            {
                // The records contain the current number of blessings and notes.
                C_FESTIVE_LANTERN_RECORD(OnChanged);
            }
            else
            {
                OnChanged();
            }
        });
        Scope.Handle<S_FESTIVE_LANTERN_PUT_FOOT_PUSH>(push =>
        {
            var record = push.ExileRecordInfo;
            // Only a known record is replaced. For an unknown one the red dots are enough, as
            // C_FESTIVE_LANTERN_RECORD fetches the complete list.
            if (exileInfoDic.ContainsKey(record.ReleaseId))
            {
                exileInfoDic[record.ReleaseId] = record;
            }

            // A landed lantern moves from one group to the other, so it never counts as news and
            // as landed at once here.
            SetRedDot(c_NewsDot, record.ReleaseId, 0);
            SetRedDot(c_LandedDot, record.ReleaseId, 1);
            OnChanged();
        });
        Scope.Subscribe<WeatherUpdateEventArgs>(OnWeatherUpdate);
        Scope.Subscribe<MapLoadingStatusEventArgs>(args =>
        {
            if (args.IsLoadingComplete)
            {
                // Needs no check for the feature or the map, because LoadMapLantern makes both.
                LoadMapLantern(true);
            }
            else
            {
                HideLantern();
            }
        });
    }

    public void Initialization() => FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Lantern, UnlcokLantern);

    /// <summary>
    /// The callback is passed twice, for the answer and for a failure, so a form that waits for it
    /// opens in both cases, in the second with the data from before.
    /// </summary>
    public void C_FESTIVE_LANTERN_INFO(Action? then = null) =>
        Scope.Ask(
            new C_FESTIVE_LANTERN_INFO(),
            (S_FESTIVE_LANTERN_INFO reply) =>
            {
                PlayerLanternInfo = reply;
                // The lists are emptied and refilled instead of replaced, so references to them
                // stay valid.
                LanternUnlockIDList.Clear();
                LanternUnlockIDList.AddRange(reply.LanternUnlockList.Select(static id => (int)id));
                LanternMadeIDList.Clear();
                LanternMadeIDList.AddRange(reply.LanternMackList.Select(static id => (int)id));
                LanternMadeIDList.ForEach(IllustratedManager.Instance.AddCollected);
                SetLanterns(reply.LanternInfo);
                // Clears both groups before the ids from the answer are set. Otherwise dots that
                // the server no longer reports would stay lit.
                GameEntry.RedDot.GetOrAddNode(c_NewsDot, StartNode).ResetAllChild();
                GameEntry.RedDot.GetOrAddNode(c_LandedDot, StartNode).ResetAllChild();
                // A missing red dot object or list counts as empty.
                foreach (string id in reply.HaveRedDotList?.LikeList ?? [])
                {
                    SetRedDot(c_NewsDot, id, 1);
                }

                foreach (string id in reply.HaveRedDotList?.SettlementList ?? [])
                {
                    SetRedDot(c_LandedDot, id, 1);
                }

                // Listeners are told before the callback runs, and both find the new data
                // complete.
                OnChanged();
                then?.Invoke();
            },
            then
        );

    public void C_FESTIVE_LANTERN_MAKE(int id, Action callback) =>
        Scope.Claim(
            new C_FESTIVE_LANTERN_MAKE { ConfigId = id },
            (S_FESTIVE_LANTERN_MAKE reply) =>
            {
                // Keeps at most one lantern of each kind, even if the server confirms a kind that
                // is already there.
                if (!LanternMadeIDList.Contains(reply.ConfigId))
                {
                    LanternMadeIDList.Add(reply.ConfigId);
                    IllustratedManager.Instance.AddCollected(reply.ConfigId);
                }

                callback();
            }
        );

    public void C_FESTIVE_LANTERN_EXILE(int id, string content, Action callback) =>
        Scope.Claim(
            new C_FESTIVE_LANTERN_EXILE { ConfigId = id, Content = content },
            (S_FESTIVE_LANTERN_EXILE reply) =>
            {
                // Applied at once, so that the callback already sees the lantern as used and
                // today's release as made, before the full data arrives.
                LanternMadeIDList.Remove(id);
                PlayerLanternInfo.IsTodayRecordLantern = 1;
                // The server names a record that it dropped for the new one. Its dots must go too,
                // since no row would be left from which to clear them.
                if (exileInfoDic.Remove(reply.DeleteReleaseId))
                {
                    SetRedDot(c_NewsDot, reply.DeleteReleaseId, 0);
                    SetRedDot(c_LandedDot, reply.DeleteReleaseId, 0);
                }

                callback();
                // Releasing lanterns may unlock another kind.
                C_FESTIVE_LANTERN_INFO();
            }
        );

    /// <summary>Replaces the lanterns of others over the island.</summary>
    public void C_FESTIVE_LANTERN_REFRESH(Action callback) =>
        Scope.Ask(
            new C_FESTIVE_LANTERN_REFRESH(),
            (S_FESTIVE_LANTERN_REFRESH reply) =>
            {
                // Only the count and the lanterns change here, and no event is fired: the caller
                // redraws in its callback, which isn't called without an answer.
                PlayerLanternInfo.LanternRefreshCount = reply.LanternRefreshCount;
                SetLanterns(reply.LanternInfo);
                callback();
            }
        );

    /// <param name="callback">Shows the reward, which the player already has.</param>
    public void C_FESTIVE_LANTERN_LIKE(int userId, string releaseId, Action<RESOURCE> callback) =>
        Scope.Claim(
            new C_FESTIVE_LANTERN_LIKE { LampHolderUserId = userId, ReleaseId = releaseId },
            (S_FESTIVE_LANTERN_LIKE reply) => callback(reply.Resource),
            isShown: false
        );

    public void C_FESTIVE_LANTERN_MESSAGE(int userId, string releaseId, string message, Action callback) =>
        Scope.Claim(
            new C_FESTIVE_LANTERN_MESSAGE
            {
                LampHolderUserId = userId,
                ReleaseId = releaseId,
                Message = message,
            },
            (S_FESTIVE_LANTERN_MESSAGE _) => callback()
        );

    public void C_FESTIVE_LANTERN_SETTLEMENT_REWARD(string releaseId, Action callback) =>
        Scope.Claim(
            new C_FESTIVE_LANTERN_SETTLEMENT_REWARD { ReleaseId = releaseId },
            (S_FESTIVE_LANTERN_SETTLEMENT_REWARD reply) =>
            {
                // Changes the stored record directly, which saves requesting the list again. If
                // the records were never loaded, only the dot is cleared.
                if (exileInfoDic.GetValueOrDefault(reply.ReleaseId) is { } record)
                {
                    record.Status = LanternRules.Thanked;
                }

                SetRedDot(c_LandedDot, reply.ReleaseId, 0);
                OnChanged();
                callback();
            }
        );

    /// <param name="type">Notes or blessings, see <see cref="LanternRules"/>. The callback for this type is called, or none if there is no
    /// answer.</param>
    public void C_FESTIVE_LANTERN_PAGING(
        int userId,
        string releaseId,
        int page,
        int type,
        Action<MESSAGE_DATA> callback_message,
        Action<LIKE_DATA> callback_like,
        Action? onFailed = null
    ) =>
        Scope.Ask(
            new C_FESTIVE_LANTERN_PAGING
            {
                LampHolderUserId = userId,
                ReleaseId = releaseId,
                Page = page,
                Type = type,
            },
            (S_FESTIVE_LANTERN_PAGING reply) =>
            {
                // The type in the answer decides, not the requested one. Any type other than Notes
                // is treated as blessings.
                if (reply.Type == LanternRules.Notes)
                {
                    callback_message(reply.MessageData);
                }
                else
                {
                    callback_like(reply.LikeData);
                }
            },
            onFailed
        );

    public void C_FESTIVE_LANTERN_RECORD(Action callback) =>
        Scope.Ask(
            new C_FESTIVE_LANTERN_RECORD(),
            (S_FESTIVE_LANTERN_RECORD reply) =>
            {
                // Calls the method below, not the message type of the same name.
                S_FESTIVE_LANTERN_RECORD(reply);
                callback();
            }
        );

    public void S_FESTIVE_LANTERN_RECORD(S_FESTIVE_LANTERN_RECORD reply)
    {
        // Replaces all records. If a release id occurs twice, the later record wins.
        exileInfoDic.Clear();
        foreach (var record in reply.ExileRecordInfo)
        {
            exileInfoDic[record.ReleaseId] = record;
            // Dots are only switched on here. They go out when the reward is claimed, the record
            // is dropped or the full data is read.
            if (record.Status == LanternRules.Landed)
            {
                SetRedDot(c_LandedDot, record.ReleaseId, 1);
            }
        }
    }

    /// <summary>
    /// The lantern goes only to the callback and isn't stored in lanternInfoDic.
    /// </summary>
    public void C_FESTIVE_LANTERN_SINGLE_INFO(int userId, string releaseId, Action<FESTIVE_LANTERN_INFO> callback) =>
        Scope.Ask(
            new C_FESTIVE_LANTERN_SINGLE_INFO { LampHolderUserId = userId, ReleaseId = releaseId },
            (S_FESTIVE_LANTERN_SINGLE_INFO reply) => callback(reply.LanternSingleInfo)
        );

    /// <summary>
    /// Reads the node that SetRedDot writes, for example "UI.Exile.12" for release id 12.
    /// </summary>
    public bool HasNews(string releaseId) => GameEntry.RedDot.GetValue($"{c_NewsDot}.{releaseId}", StartNode) > 0;

    /// <summary>Tells the server that the owner has seen the blessings and notes.</summary>
    public void C_FESTIVE_LANTERN_ELIMINATE_RED_HOT(string releaseId)
    {
        // Clears the dot without waiting for the server, whose answer is ignored.
        SetRedDot(c_NewsDot, releaseId, 0);
        Scope.Ask(new C_FESTIVE_LANTERN_ELIMINATE_RED_HOT { ReleaseId = releaseId }, static (S_FESTIVE_LANTERN_ELIMINATE_RED_HOT _) => { });
    }

    /// <summary>Adds a kind that was unlocked. If the player has got such a lantern, it is also ready to be released.</summary>
    public void OnLanternUnlock(int id)
    {
        // The same kind can be reported more than once, so it is added only if missing.
        if (!LanternUnlockIDList.Contains(id))
        {
            LanternUnlockIDList.Add(id);
        }

        // Reads the lists again, because the local change above doesn't cover the lanterns that
        // are ready. Before unlocking no request is needed, since UnlcokLantern starts the
        // reading.
        if (IsUnlocked)
        {
            C_FESTIVE_LANTERN_INFO();
        }
    }

    /// <summary>Opens a lantern for reading.</summary>
    public void OpenLantern(int userId, string releaseId) =>
        C_FESTIVE_LANTERN_SINGLE_INFO(userId, releaseId, static info => GameEntry.UI.OpenUIForm(UIFormId.LanternInfoForm, info));

    private void UnlcokLantern()
    {
        // The flag and the places must be set before LoadMapLantern runs below: without the flag
        // it returns at once, and without places it would skip every lantern.
        IsUnlocked = true;
        AddLanternPos();
        foreach (string group in (ReadOnlySpan<string>)[c_NewsDot, c_LandedDot])
        {
            GameEntry.RedDot.GetOrAddNode(group, StartNode);
        }

        // Listens to "UI", the parent of both groups, so the tip on the tree reflects news and
        // landed lanterns alike.
        GameEntry.RedDot.AddListener("UI", OnRedDotRefresh, StartNode);
        // The player can release another lantern each day.
        Scope.KeepUpToDate(ReadLanterns, isDaily: true);
        // If the map was loaded before the feature was unlocked, its loading event found the
        // feature locked and did nothing, so the lanterns are loaded now.
        if (MapMgr.Instance.MapDataLoadComplete)
        {
            LoadMapLantern(true);
        }
    }

    /// <summary>
    /// Needed as a method without parameters, because a method with an optional one can't be
    /// converted to a plain Action.
    /// </summary>
    private void ReadLanterns() => C_FESTIVE_LANTERN_INFO();

    private void SetLanterns(IEnumerable<FESTIVE_LANTERN_INFO> lanterns)
    {
        // Lanterns that are missing from the new data disappear; for a repeated release id the
        // last entry counts.
        lanternInfoDic.Clear();
        foreach (var lantern in lanterns)
        {
            lanternInfoDic[lantern.ReleaseId] = lantern;
        }
    }

    /// <summary>
    /// Creates the node if needed, so callers don't have to know whether the release had a dot
    /// before.
    /// </summary>
    private void SetRedDot(string group, string releaseId, int value) =>
        GameEntry.RedDot.GetOrAddNode($"{group}.{releaseId}", StartNode).ChangeValue(value);

    private void OnChanged() => GameEntry.Event.Fire(this, LanternsChangedEventArgs.Create());
}
