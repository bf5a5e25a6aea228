using GameExpand;

namespace Vantry.Game;

// The friendship trees, which players water for each other.
public sealed partial class FriendManager
{
    private static readonly string[] s_TagPictures =
    [
        "Emoji/810108",
        "Emoji/810207",
        "Emoji/810105",
        "Emoji/810112",
        "Emoji/810203",
        "Emoji/810206",
        "Emoji/810104",
        "Emoji/810204",
    ];

    /// <summary>The player's own tree. The server also sends it when another player has watered it.</summary>
    public FRIEND_FESTIVE_INFO? OwnTree { get; private set; }

    public int friendTreeLevel => OwnTree?.Level ?? 0;
    public int waterTimes => OwnTree?.WateringQuantity ?? 0;

    /// <summary>The tree of the player who is being visited.</summary>
    public FRIEND_FESTIVE_INFO? FriendFestiveInfo { get; private set; }

    /// <summary>The text of a tag for notes, from 1.</summary>
    public static string FriendTreeTag(int id) => id is >= 1 and <= TreeRules.TagCount ? Texts.Get($"UI/Friends/MessageTag{id}") : "";

    public static string PictureOfTag(int id) => s_TagPictures.ElementAtOrDefault(id - 1) ?? "";

    public void C_FRIEND_FESTIVE_INFO(Action<S_FRIEND_FESTIVE_INFO> onReply) => Scope.Ask(new C_FRIEND_FESTIVE_INFO(), onReply);

    /// <param name="callback">Called when the tree was watered and its record is updated.</param>
    public void C_FRIEND_FESTIVE_WATERING(int userId, Action<S_FRIEND_FESTIVE_WATERING> callback)
    {
        bool isOwn = userId == UserDataManager.Instance.GetUserId();
        Scope.Claim(
            new C_FRIEND_FESTIVE_WATERING { FriendUserId = isOwn ? 0 : userId },
            (S_FRIEND_FESTIVE_WATERING reply) =>
            {
                if ((isOwn ? OwnTree : FriendFestiveInfo) is { } tree && tree.FlowerOwnerUserId == reply.FriendUserId)
                {
                    tree.WateringQuantity = reply.WateringQuantity;
                    tree.WateringTodayStatus = reply.WateringTodayStatus;
                    tree.WateredQuantity++;
                }

                callback(reply);
                ThinkingAnalyticsMgr.FriendTreeWater(reply.FriendUserId);
            }
        );
    }

    /// <param name="callback">Called with the new level, and whether the tree has another look.</param>
    public void C_FRIEND_FESTIVE_UP_LEVEL(Action<int, bool> callback) =>
        Scope.Claim(
            new C_FRIEND_FESTIVE_UP_LEVEL(),
            (S_FRIEND_FESTIVE_UP_LEVEL reply) =>
            {
                bool isNewLook = LookOf(friendTreeLevel) != LookOf(reply.NewLevel);
                OwnTree?.Level = reply.NewLevel;
                GameEntry.Sound.PlayUISound(SoundId.TreeGrows);
                callback(reply.NewLevel, isNewLook);
                GameEntry.Event.Fire(this, FriendTreeLevelUpdateEventArgs.Create(isNewLook));
                ThinkingAnalyticsMgr.SetFriendTreeLevel(friendTreeLevel);
            }
        );

    public void C_FRIEND_FESTIVE_MESSAGE(int userId, string content, int tagId, Action callback) =>
        Scope.Claim(
            new C_FRIEND_FESTIVE_MESSAGE
            {
                FriendUserId = userId,
                Content = content,
                ExpressionId = tagId,
            },
            (S_FRIEND_FESTIVE_MESSAGE _) => callback()
        );

    public void C_FRIEND_FESTIVE_DELETE_MESSAGE(string indexStr, Action<string> callback) =>
        Scope.Claim(
            new C_FRIEND_FESTIVE_DELETE_MESSAGE { MessageIndexId = indexStr },
            (S_FRIEND_FESTIVE_DELETE_MESSAGE reply) => callback(reply.MessageIndexId)
        );

    /// <param name="callback_message">Called with the page, or with null if no answer came.</param>
    public void C_FRIEND_FESTIVE_MESSAGE_PAGING(int page, int userId, Action<FRIEND_FESTIVE_MESSAGE_DATA?> callback_message) =>
        Scope.Ask(
            new C_FRIEND_FESTIVE_MESSAGE_PAGING { Page = page, FriendUserId = userId },
            (S_FRIEND_FESTIVE_MESSAGE_PAGING reply) => callback_message(reply.MessageData),
            () => callback_message(null)
        );

    /// <summary>The look of a tree at a level.</summary>
    public static int LookOf(int level) => GameEntry.ConfigTable.Tables.DTFriendFlower.GetOrDefault(Math.Max(1, level))?.PerfbLevel ?? 1;

    /// <summary>Whether the current task is to water somebody's tree, and that of the player who is being visited takes water.</summary>
    public bool IsTreeSought =>
        MainTaskMgr.Instance.GetTaskInfo(MapType.Merge)
            is { TaskCompleteCheck: false, TaskDef.TaskCondition.Condition: Condition.WaterCount }
        && FriendFestiveInfo is { } tree
        && CanWater(tree);

    /// <summary>Shows the tree of the player who is being visited as long as a task leads there. It stands out of sight.</summary>
    public void GuideToTree()
    {
        if (IsTreeSought)
        {
            ShowGuideUI(() => IsTreeSought);
        }
    }

    /// <summary>How often the player can water a tree in a day.</summary>
    public int DailyWaterings(FRIEND_FESTIVE_INFO tree) =>
        tree.FlowerOwnerUserId == UserDataManager.Instance.GetUserId()
            ? 1
            : TreeRules.DailyWaterings(GameEntry.ConfigTable.Tables, FriendUserData?.IsFriend == true, FriendUserData?.IntimacyLevel ?? 0);

    public bool CanWater(FRIEND_FESTIVE_INFO tree) =>
        tree.WateringTodayStatus < DailyWaterings(tree)
        && tree.WateredQuantity < GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.WateredCount;

    private void UnlcokFriendTree()
    {
        Scope.Handle<S_FRIEND_FESTIVE_INFO>(OnOwnTreeInfo);
        Scope.KeepUpToDate(ReadTrees, isDaily: true);
    }

    // Loads the player's own tree again, and on a visit the friend's.
    private void ReadTrees()
    {
        C_FRIEND_FESTIVE_INFO(static _ => { });
        int host = curFriendID;
        if (host == 0 || FriendUserData == null)
        {
            return;
        }

        Scope.Ask(
            new C_FRIEND_MAP { FriendUserId = host, MapId = MapMgr.Instance.friendMapId },
            (S_FRIEND_MAP reply) =>
            {
                if (host == curFriendID)
                {
                    FriendFestiveInfo = reply.FriendFestiveInfo;
                    CurFriendFlotageCount = reply.FriendFlotageCount ?? 0;
                    GameEntry.Event.Fire(this, FriendTreeChangedEventArgs.Create());
                }
            }
        );
    }

    private void OnOwnTreeInfo(S_FRIEND_FESTIVE_INFO reply)
    {
        OwnTree = reply.FriendFestiveInfo;
        GameEntry.Event.Fire(this, FriendTreeChangedEventArgs.Create());
        ThinkingAnalyticsMgr.SetFriendTreeLevel(friendTreeLevel);
    }
}
