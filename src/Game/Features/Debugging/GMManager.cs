using Merge;

namespace Vantry.Game;

/// <summary>Lets a tester change the player on the server, if the server lets this account.</summary>
public sealed partial class GMManager : MonoSingLeton<GMManager>
{
    public const int Add = 1, Remove = 2;
    public const int CleanIslands = 1, CleanElves = 2, CleanBubbles = 3;
    public const int SetTime = 1, ResetTime = 2;
    public const int UnlockDestination = 1, ProgressDestination = 2;


    public override void Init()
    {
        Scope.Handle<S_GM_REWARD>(S_GM_Reward);
        Scope.Handle<S_GM_CLEAN>(S_GM_CLEAN);
        Scope.Handle<S_GM_TIME>(static _ => GameEntry.SyncServerTimeMgr.RequestSyncTime(static () => { }));
        Scope.Handle<S_GM_UNLOCK_FOG>(S_GM_UNLOCK_FOG);
        Scope.Handle<S_GM_JUMP_CHAPTER_TASK>(S_GM_JUMP_CHAPTER_TASK);
        Scope.Handle<S_GM_UNLOCK_TRAVEL_DESTINATION>(S_GM_UNLOCK_TRAVEL_DESTINATION);
        Scope.Handle<S_GM_SAVE_TRAVEL_LEVEL>(S_GM_SAVE_TRAVEL_LEVEL);
        Scope.Handle<S_GM_SAVE_FAVOR_LEVEL>(S_GM_SAVE_FAVOR_LEVEL);
        Scope.Handle<S_GM_UP_LEVEL_HOME_BUILD>(S_GM_UP_LEVEL_HOME_BUILD);
    }

    public static void C_GM_Reward(int configId, int quantity, int operation) => GameEntry.WebSocket.SendAsync(
        new C_GM_REWARD { ConfigId = configId, Quantity = quantity, Operation = operation });

    public static void C_GM_CLEAN(int type) =>
        GameEntry.WebSocket.SendAsync(new C_GM_CLEAN { Type = type });

    public static void C_GM_TIME(int type, int newTime) =>
        GameEntry.WebSocket.SendAsync(new C_GM_TIME { Type = type, NewTime = newTime });

    public static void C_GM_UNLOCK_FOG() => GameEntry.WebSocket.SendAsync(new C_GM_UNLOCK_FOG());

    public static void C_GM_JUMP_CHAPTER_TASK(int mapType, int taskId) => GameEntry.WebSocket.SendAsync(
        new C_GM_JUMP_CHAPTER_TASK { TaskId = taskId, MapId = mapType });

    public static void C_GM_UNLOCK_TRAVEL_DESTINATION(int destinationId, int type) => GameEntry.WebSocket.SendAsync(
        new C_GM_UNLOCK_TRAVEL_DESTINATION { DestinationId = destinationId, Type = type });

    public static void C_GM_SAVE_TRAVEL_LEVEL(int level) =>
        GameEntry.WebSocket.SendAsync(new C_GM_SAVE_TRAVEL_LEVEL { Level = level });

    public static void C_GM_SAVE_FAVOR_LEVEL(int level) =>
        GameEntry.WebSocket.SendAsync(new C_GM_SAVE_FAVOR_LEVEL { Level = level });

    public static void C_GM_UP_LEVEL_HOME_BUILD(string itemId, int level) =>
        GameEntry.WebSocket.SendAsync(new C_GM_UP_LEVEL_HOME_BUILD { ItemId = itemId, Level = level });

    private static void TellSuccess() => TipsForm.ShowMessage(Texts.Get("Tips/GM/Success"));

    private static void S_GM_Reward(S_GM_REWARD reply)
    {
        TellSuccess();
        // They come to where the tester looks.
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, UIExtension.GetSceneStart());
        RewardInfoManager.OpenRewardInfo(reply.Resource);
    }

    private static void S_GM_CLEAN(S_GM_CLEAN reply)
    {
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
        TipsForm.ShowMessage(Texts.Get("Tips/GM/Clear"));
    }

    private static void S_GM_UNLOCK_FOG(S_GM_UNLOCK_FOG reply)
    {
        FogMgr.Instance.OnUnlocked(reply.UnlockFogAreaIds, reply.AddMap, reply.AddItems, false);
        TellSuccess();
    }

    private static void S_GM_JUMP_CHAPTER_TASK(S_GM_JUMP_CHAPTER_TASK reply)
    {
        MainTaskMgr.Instance.JumpTask(reply.MapId, reply.TaskId, reply.Completed, reply.Check);
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Task, false);
        TellSuccess();
    }

    private static void S_GM_UNLOCK_TRAVEL_DESTINATION(S_GM_UNLOCK_TRAVEL_DESTINATION reply)
    {
        TravelMgr.Instance.Initialization();
        TellSuccess();
    }

    private static void S_GM_SAVE_TRAVEL_LEVEL(S_GM_SAVE_TRAVEL_LEVEL reply)
    {
        TravelMgr.Instance.Level = reply.Level;
        TellSuccess();
    }

    private static void S_GM_SAVE_FAVOR_LEVEL(S_GM_SAVE_FAVOR_LEVEL reply)
    {
        UserDataManager.Instance.SetIslandElfFavorLevel(reply.Level);
        TellSuccess();
    }

    private static void S_GM_UP_LEVEL_HOME_BUILD(S_GM_UP_LEVEL_HOME_BUILD reply)
    {
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
        BuildingMgr.Instance.OnBuildLevelUp(reply.ItemId, reply.Level);
    }
}
