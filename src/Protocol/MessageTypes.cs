using System.Collections.Concurrent;
using Google.Protobuf;

namespace Vantry.Protocol;

/// <summary>
/// Which messages travel under an id. They are found by their names, so that only the types in use are loaded: all nine hundred would take 50 ms of a
/// start.
/// </summary>
public static class MessageTypes
{
    // The namespaces in the order of the numbers that the ids give them.
    private static readonly string[] s_Packages =
    [
        "Base",
        "User",
        "Merge",
        "MergeItem",
        "MergeElf",
        "System",
        "GameExpand",
        "Home",
        "HomeBuild",
        "Activity",
        "Pack",
        "Club",
        "Stage",
    ];

    // An id is named like its messages without their "C_" and "S_", except for these.
    private static readonly Dictionary<int, string> s_OtherNames = new()
    {
        [ProtoDef.MESSAGE_ERROR_CODE] = "ERROR",
        [ProtoDef.VIP_UPGRADE_PUSH_CHECK] = "VIP_UNLOCK_UPGRADE_PUSH",
        [ProtoDef.S_GM_REWARD] = "GM_REWARD",
        [ProtoDef.S_GM_CLEAN] = "GM_CLEAN",
        [ProtoDef.GET_FLOTAGET] = "GET_FLOTAGE",
        [ProtoDef.CLICK_FLOTAGET] = "CLICK_FLOTAGE",
        [ProtoDef.ACTIVITY_POINT_SHARE_REWARD] = "POINT_SHARE_REWARD",
        [ProtoDef.ACTIVITY_POINT_SHARE_INFO] = "POINT_SHARE_INFO",
        [ProtoDef.ACTIVITY_ADD_GAME_ENTRANCE_INFO] = "ADD_GAME_ENTRANCE_INFO",
        [ProtoDef.ACTIVITY_ADD_GAME_ENTRANCE_REWARD] = "ADD_GAME_ENTRANCE_REWARD",
        [ProtoDef.PRIZE_POOL_TASK_INFO] = "PRIZE_POOL_TASK_DATA",
        [ProtoDef.CTIVITY_POP_UP] = "ACTIVITY_POP_UP",
    };

    // Pushes that carry the reply of another exchange.
    private static readonly Dictionary<int, int> s_Pushes = new()
    {
        [ProtoDef.ELF_UP_FAVOR_LEVEL_PUSH] = ProtoDef.ELF_UP_FAVOR_LEVEL,
        [ProtoDef.HOME_TRAIN_ORDER_LADING_Push] = ProtoDef.HOME_TRAIN_ORDER_LADING,
        [ProtoDef.ACTIVITY_RECHARGE_LOTTERY_INFO_PUSH] = ProtoDef.ACTIVITY_RECHARGE_LOTTERY_INFO,
        [ProtoDef.ACTIVITY_AD_INFO_PUSH] = ProtoDef.ACTIVITY_AD_INFO,
        [ProtoDef.MERGE_UNLOCK_FOG_Push] = ProtoDef.MERGE_UNLOCK_FOG,
    };

    private static readonly Dictionary<int, string> s_Names = [];
    private static readonly Dictionary<string, int> s_Ids = [];
    private static readonly ConcurrentDictionary<int, Type?> s_Requests = [];
    private static readonly ConcurrentDictionary<int, Type?> s_Replies = [];

    static MessageTypes()
    {
        foreach (var field in typeof(ProtoDef).GetFields())
        {
            int id = (int)field.GetRawConstantValue()!;
            string name = s_OtherNames.GetValueOrDefault(id, field.Name);
            s_Names.Add(id, name);
            s_Ids.Add("C_" + name, id);
            s_Ids.Add("S_" + name, id);
        }
    }

    public static IEnumerable<int> Ids => s_Names.Keys;

    /// <summary>What the client sends under the id, or none.</summary>
    public static Type? RequestOf(int id) =>
        s_Names.ContainsKey(id) ? s_Requests.GetOrAdd(id, static id => s_Pushes.ContainsKey(id) ? null : Find("C_", id)) : null;

    /// <summary>What the server sends under the id, or none.</summary>
    public static Type? ReplyOf(int id) =>
        s_Names.ContainsKey(id) ? s_Replies.GetOrAdd(id, static id => Find("S_", s_Pushes.GetValueOrDefault(id, id))) : null;

    /// <summary>The id under which a message travels; 0 for records that only stand in others.</summary>
    public static int IdOf(Type message) => s_Ids.GetValueOrDefault(message.Name);

    /// <summary>The id under which the server sends a message that isn't an answer.</summary>
    public static int PushIdOf(Type message)
    {
        int id = IdOf(message);
        int pushId = s_Pushes.FirstOrDefault(push => push.Value == id).Key;
        return pushId != 0 ? pushId : id;
    }

    /// <summary>An id with its name, for the log.</summary>
    public static string Describe(int id) => $"{s_Names.GetValueOrDefault(id, "unknown")} ({id})";

    public static int IdOf<T>()
        where T : IMessage<T> => IdOf(typeof(T));

    /// <summary>Reads a message of which only the type is known.</summary>
    public static IMessage Parse(Type type, ReadOnlySpan<byte> body)
    {
        var message = (IMessage)Activator.CreateInstance(type)!;
        message.MergeFrom(body);
        return message;
    }

    private static Type? Find(string kind, int id) =>
        s_Packages.ElementAtOrDefault((id - 10_000_000) / 10_000) is { } package
            ? typeof(ProtoDef).Assembly.GetType($"{package}.{kind}{s_Names[id]}")
            : null;
}
