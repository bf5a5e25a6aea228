namespace Vantry.Game;

/// <summary>Sends the testers' commands to the server, which accepts them only from certain accounts.</summary>
public sealed partial class GMManager : MonoSingLeton<GMManager>
{
    public const int Add = 1;
    public const int Remove = 2;
    public const int CleanIslands = 1;
    public const int CleanElves = 2;
    public const int CleanBubbles = 3;
    public const int SetTime = 1;
    public const int ResetTime = 2;
    public const int UnlockDestination = 1;
    public const int ProgressDestination = 2;

    public static void C_GM_Reward(int configId, int quantity, int operation) =>
        Instance.Scope.Claim(
            new C_GM_REWARD
            {
                ConfigId = configId,
                Quantity = quantity,
                Operation = operation,
            },
            static (S_GM_REWARD _) => TellSuccess()
        );

    public static void C_GM_CLEAN(int type) =>
        Instance.Scope.Claim(new C_GM_CLEAN { Type = type }, static (S_GM_CLEAN _) => TipsForm.ShowMessage(Texts.Get("Tips/GM/Clear")));

    public static void C_GM_TIME(int type, int newTime) =>
        Instance.Scope.Ask(
            new C_GM_TIME { Type = type, NewTime = newTime },
            static (S_GM_TIME _) => GameEntry.SyncServerTimeMgr.RequestSyncTime(static () => { })
        );

    public static void C_GM_UNLOCK_FOG() =>
        Instance.Scope.Ask(
            new C_GM_UNLOCK_FOG(),
            static (S_GM_UNLOCK_FOG reply) =>
            {
                FogMgr.Instance.OnUnlocked(reply.UnlockFogAreaIds, reply.AddMap, reply.AddItems, NonGM: false);
                TellSuccess();
            }
        );

    public static void C_GM_JUMP_CHAPTER_TASK(int mapType, int taskId) =>
        Instance.Scope.Ask(
            new C_GM_JUMP_CHAPTER_TASK { TaskId = taskId, MapId = mapType },
            static (S_GM_JUMP_CHAPTER_TASK reply) =>
            {
                MainTaskMgr.Instance.JumpTask(reply.MapId, reply.TaskId, reply.Completed, reply.Check);
                FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Task, isUnlockEntrance: false);
                TellSuccess();
            }
        );

    public static void C_GM_UNLOCK_TRAVEL_DESTINATION(int destinationId, int type) =>
        Instance.Scope.Ask(
            new C_GM_UNLOCK_TRAVEL_DESTINATION { DestinationId = destinationId, Type = type },
            static (S_GM_UNLOCK_TRAVEL_DESTINATION _) =>
            {
                TravelMgr.Instance.Initialization();
                TellSuccess();
            }
        );

    public static void C_GM_SAVE_TRAVEL_LEVEL(int level) =>
        Instance.Scope.Ask(
            new C_GM_SAVE_TRAVEL_LEVEL { Level = level },
            static (S_GM_SAVE_TRAVEL_LEVEL reply) =>
            {
                TravelMgr.Instance.SetLevel(reply.Level);
                TellSuccess();
            }
        );

    public static void C_GM_SAVE_FAVOR_LEVEL(int level) =>
        Instance.Scope.Ask(
            new C_GM_SAVE_FAVOR_LEVEL { Level = level },
            static (S_GM_SAVE_FAVOR_LEVEL reply) =>
            {
                UserDataManager.Instance.SetIslandElfFavorLevel(reply.Level);
                TellSuccess();
            }
        );

    public static void C_GM_UP_LEVEL_HOME_BUILD(string itemId, int level) =>
        Instance.Scope.Claim(
            new C_GM_UP_LEVEL_HOME_BUILD { ItemId = itemId, Level = level },
            static (S_GM_UP_LEVEL_HOME_BUILD reply) => BuildingMgr.Instance.OnBuildLevelUp(reply.ItemId, reply.Level)
        );

    private static void TellSuccess() => TipsForm.ShowMessage(Texts.Get("Tips/GM/Success"));
}
