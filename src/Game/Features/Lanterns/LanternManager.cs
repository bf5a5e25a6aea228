using CommonMap;
using GameExpand;

namespace Vantry.Game;

/// <summary>The state of the lanterns has changed.</summary>
public sealed class LanternsChangedEventArgs : PlainEvent<LanternsChangedEventArgs>;

/// <summary>Wishing lanterns: the player's own, and those of others over the island.</summary>
public sealed partial class LanternManager : MonoSingLeton<LanternManager>
{
    private const string c_News = "UI.Exile";
    private const string c_Landed = "UI.Settle";

    private readonly Dictionary<string, FESTIVE_LANTERN_INFO> lanternInfoDic = [];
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
            Mark(c_News, push.ReleaseId, 1);
            if (exileInfoDic.ContainsKey(push.ReleaseId))
            {
                // The records contain the current number of blessings and notes.
                C_FESTIVE_LANTERN_RECORD(Tell);
            }
            else
            {
                Tell();
            }
        });
        Scope.Handle<S_FESTIVE_LANTERN_PUT_FOOT_PUSH>(push =>
        {
            var record = push.ExileRecordInfo;
            if (exileInfoDic.ContainsKey(record.ReleaseId))
            {
                exileInfoDic[record.ReleaseId] = record;
            }

            Mark(c_News, record.ReleaseId, 0);
            Mark(c_Landed, record.ReleaseId, 1);
            Tell();
        });
        Scope.Subscribe<WeatherUpdateEventArgs>(OnWeatherUpdate);
        Scope.Subscribe<MapLoadingStatusEventArgs>(args =>
        {
            if (args.IsLoadingComplete)
            {
                LoadMapLantern(true);
            }
            else
            {
                HideLantern();
            }
        });
    }

    public void Initialization() => FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Lantern, UnlcokLantern);

    public void C_FESTIVE_LANTERN_INFO(Action? then = null) => Scope.Ask(new C_FESTIVE_LANTERN_INFO(), (S_FESTIVE_LANTERN_INFO reply) =>
    {
        PlayerLanternInfo = reply;
        LanternUnlockIDList.Clear();
        LanternUnlockIDList.AddRange(reply.LanternUnlockList.Select(static id => (int)id));
        LanternMadeIDList.Clear();
        LanternMadeIDList.AddRange(reply.LanternMackList.Select(static id => (int)id));
        LanternMadeIDList.ForEach(IllustratedManager.Instance.Meet);
        Hang(reply.LanternInfo);
        GameEntry.RedDot.GetOrAddNode(c_News, StartNode).ResetAllChild();
        GameEntry.RedDot.GetOrAddNode(c_Landed, StartNode).ResetAllChild();
        foreach (string id in reply.HaveRedDotList?.LikeList ?? [])
        {
            Mark(c_News, id, 1);
        }

        foreach (string id in reply.HaveRedDotList?.SettlementList ?? [])
        {
            Mark(c_Landed, id, 1);
        }

        Tell();
        then?.Invoke();
    }, then);

    public void C_FESTIVE_LANTERN_MAKE(int id, Action callback) => Scope.Claim(new C_FESTIVE_LANTERN_MAKE { ConfigId = id }, (S_FESTIVE_LANTERN_MAKE reply) =>
    {
        if (!LanternMadeIDList.Contains(reply.ConfigId))
        {
            LanternMadeIDList.Add(reply.ConfigId);
            IllustratedManager.Instance.Meet(reply.ConfigId);
        }

        callback();
    });

    public void C_FESTIVE_LANTERN_EXILE(int id, string content, Action callback) => Scope.Claim(
        new C_FESTIVE_LANTERN_EXILE { ConfigId = id, Content = content }, (S_FESTIVE_LANTERN_EXILE reply) =>
        {
            LanternMadeIDList.Remove(id);
            PlayerLanternInfo.IsTodayRecordLantern = 1;
            if (exileInfoDic.Remove(reply.DeleteReleaseId))
            {
                Mark(c_News, reply.DeleteReleaseId, 0);
                Mark(c_Landed, reply.DeleteReleaseId, 0);
            }

            callback();
            // Releasing lanterns may unlock another kind.
            C_FESTIVE_LANTERN_INFO();
        });

    /// <summary>Replaces the lanterns of others over the island.</summary>
    public void C_FESTIVE_LANTERN_REFRESH(Action callback) => Scope.Ask(new C_FESTIVE_LANTERN_REFRESH(), (S_FESTIVE_LANTERN_REFRESH reply) =>
    {
        PlayerLanternInfo.LanternRefreshCount = reply.LanternRefreshCount;
        Hang(reply.LanternInfo);
        callback();
    });

    /// <param name="callback">Shows the reward, which the player already has.</param>
    public void C_FESTIVE_LANTERN_LIKE(int userId, string releaseId, Action<RESOURCE> callback) => Scope.Claim(
        new C_FESTIVE_LANTERN_LIKE { LampHolderUserId = userId, ReleaseId = releaseId }, (S_FESTIVE_LANTERN_LIKE reply) => callback(reply.Resource), isShown: false);

    public void C_FESTIVE_LANTERN_MESSAGE(int userId, string releaseId, string message, Action callback) => Scope.Claim(
        new C_FESTIVE_LANTERN_MESSAGE { LampHolderUserId = userId, ReleaseId = releaseId, Message = message }, (S_FESTIVE_LANTERN_MESSAGE _) => callback());

    public void C_FESTIVE_LANTERN_SETTLEMENT_REWARD(string releaseId, Action callback) => Scope.Claim(
        new C_FESTIVE_LANTERN_SETTLEMENT_REWARD { ReleaseId = releaseId }, (S_FESTIVE_LANTERN_SETTLEMENT_REWARD reply) =>
        {
            if (exileInfoDic.GetValueOrDefault(reply.ReleaseId) is { } record)
            {
                record.Status = LanternRules.Thanked;
            }

            Mark(c_Landed, reply.ReleaseId, 0);
            Tell();
            callback();
        });

    /// <param name="type">Notes or blessings, see <see cref="LanternRules"/>. The callback for this type is called, or none if there is no answer.</param>
    public void C_FESTIVE_LANTERN_PAGING(int userId, string releaseId, int page, int type, Action<MESSAGE_DATA> callback_message, Action<LIKE_DATA> callback_like, Action? onFailed = null) =>
        Scope.Ask(new C_FESTIVE_LANTERN_PAGING { LampHolderUserId = userId, ReleaseId = releaseId, Page = page, Type = type }, (S_FESTIVE_LANTERN_PAGING reply) =>
        {
            if (reply.Type == LanternRules.Notes)
            {
                callback_message(reply.MessageData);
            }
            else
            {
                callback_like(reply.LikeData);
            }
        }, onFailed);

    public void C_FESTIVE_LANTERN_RECORD(Action callback) => Scope.Ask(new C_FESTIVE_LANTERN_RECORD(), (S_FESTIVE_LANTERN_RECORD reply) =>
    {
        S_FESTIVE_LANTERN_RECORD(reply);
        callback();
    });

    public void S_FESTIVE_LANTERN_RECORD(S_FESTIVE_LANTERN_RECORD reply)
    {
        exileInfoDic.Clear();
        foreach (var record in reply.ExileRecordInfo)
        {
            exileInfoDic[record.ReleaseId] = record;
            if (record.Status == LanternRules.Landed)
            {
                Mark(c_Landed, record.ReleaseId, 1);
            }
        }
    }

    public void C_FESTIVE_LANTERN_SINGLE_INFO(int userId, string releaseId, Action<FESTIVE_LANTERN_INFO> callback) => Scope.Ask(
        new C_FESTIVE_LANTERN_SINGLE_INFO { LampHolderUserId = userId, ReleaseId = releaseId }, (S_FESTIVE_LANTERN_SINGLE_INFO reply) => callback(reply.LanternSingleInfo));

    public bool HasNews(string releaseId) => GameEntry.RedDot.GetValue($"{c_News}.{releaseId}", StartNode) > 0;

    /// <summary>Tells the server that the owner has seen the blessings and notes.</summary>
    public void C_FESTIVE_LANTERN_ELIMINATE_RED_HOT(string releaseId)
    {
        Mark(c_News, releaseId, 0);
        Scope.Ask(new C_FESTIVE_LANTERN_ELIMINATE_RED_HOT { ReleaseId = releaseId }, static (S_FESTIVE_LANTERN_ELIMINATE_RED_HOT _) => { });
    }

    /// <summary>Adds a kind that was unlocked. If the player has got such a lantern, it is also ready to be released.</summary>
    public void OnLanternUnlock(int id)
    {
        if (!LanternUnlockIDList.Contains(id))
        {
            LanternUnlockIDList.Add(id);
        }

        if (IsUnlocked)
        {
            C_FESTIVE_LANTERN_INFO();
        }
    }

    /// <summary>Opens a lantern for reading.</summary>
    public void Read(int userId, string releaseId) =>
        C_FESTIVE_LANTERN_SINGLE_INFO(userId, releaseId, static info => GameEntry.UI.OpenUIForm(UIFormId.LanternInfoForm, info));

    private void UnlcokLantern()
    {
        IsUnlocked = true;
        AddLanternPos();
        foreach (string group in (ReadOnlySpan<string>)[c_News, c_Landed])
        {
            GameEntry.RedDot.GetOrAddNode(group, StartNode);
        }

        GameEntry.RedDot.AddListener("UI", OnRedDotRefresh, StartNode);
        // The player can release another lantern each day.
        Scope.KeepUpToDate(Read, isDaily: true);
        if (MapMgr.Instance.MapDataLoadComplete)
        {
            LoadMapLantern(true);
        }
    }

    private void Read() => C_FESTIVE_LANTERN_INFO();

    private void Hang(IEnumerable<FESTIVE_LANTERN_INFO> lanterns)
    {
        lanternInfoDic.Clear();
        foreach (var lantern in lanterns)
        {
            lanternInfoDic[lantern.ReleaseId] = lantern;
        }
    }

    private void Mark(string group, string releaseId, int value) => GameEntry.RedDot.GetOrAddNode($"{group}.{releaseId}", StartNode).ChangeValue(value);

    private void Tell() => GameEntry.Event.Fire(this, LanternsChangedEventArgs.Create());
}
