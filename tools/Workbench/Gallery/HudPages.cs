using CommonMap;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    /// <summary>The main form of the island with everything that it can contain.</summary>
    [OverMap("hud", 40)]
    private static void Hud()
    {
        UnlockAll();
        ShowTask(2);
        var message = new CHAT_MESSAGE
        {
            Type = 1,
            NickName = "Momoko",
            Message = "Who comes along tonight?",
        };
        GameEntry.Event.Fire(null, WorldChatEventArgs.Create(message));
    }

    [OverMap("hud-done", 40)]
    private static void HudDone()
    {
        UnlockAll();
        ShowTask(3);
        WeatherMgr.Instance.ShowWeather(8, isFriendMap: false);
        var push = new Activity.S_ACTIVITY_ENTITY_PILLOW_AWARD_PUSH
        {
            NickName = "Momoko",
            PillowName = "Otter",
            HeadId = 801005,
            HeadFrameId = 802001,
        };
        SocketDispatcher.Instance.Dispatch(ProtoDef.ACTIVITY_ENTITY_PILLOW_AWARD_PUSH, push.ToByteArray());
    }

    private static void UnlockAll()
    {
        foreach (var function in GameEntry.ConfigTable.Tables.DTFunctionUnlock.DataList)
        {
            FunctionUnlockMgr.Instance.UnlockFunction(function.ID);
        }
    }

    // Waits until the server has answered to the player's new level.
    private static void ShowTask(int done) =>
        Scope.Program.Delay(
            0.5f,
            () => MainTaskMgr.Instance.MainTaskInfos[MapType.Merge] = new MainTaskInfo(MapType.Merge, 250001, done, null)
        );
}
