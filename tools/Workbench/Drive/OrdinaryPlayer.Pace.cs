using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// The pace of a slow player.
public sealed partial class OrdinaryPlayer
{
    private const float c_ShortThought = 5;
    private const float c_LongThought = 10;
    private const float c_StayInForm = 30;
    private const float c_FormPause = 240;
    private const float c_StrollPause = 20;

    private static readonly GameFunctionType[] s_FormsToRead =
    [
        GameFunctionType.Illustrated,
        GameFunctionType.ItemShop,
        GameFunctionType.ElfList,
    ];
    private int m_ReadNext;

    private void PauseLikePlayer()
    {
        if (!isSlow)
        {
            return;
        }

        hand.Wait(float.Lerp(c_ShortThought, c_LongThought, Random.Shared.NextSingle()));
        if (
            MapMgr.Instance.IsInGardenMap
            && GameEntry.UI.IsIdle(UIGroupId.Default)
            && GameEntry.UI.IsIdle(UIGroupId.Dialog)
            && !GuideManager.Instance.IsGuideRunning
            && CanTry("read")
            && EntranceMgr.Instance.OpenUIForm(s_FormsToRead[m_ReadNext++ % s_FormsToRead.Length])
        )
        {
            PostponeRetry("read", c_FormPause);
            hand.Wait(c_StayInForm);
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        }
    }

    // Does one of several obvious things, at random.
    private string? DoRandomAction() =>
        !isSlow
            ? null
            : Random.Shared.Next(4) switch
            {
                0 => FollowTaskPointer() ? "things pointed at" : null,
                1 => TapGrownCoins() ? "coins picked up" : null,
                2 => TapProducer() ? "taps" : null,
                _ => MergeItems() ? "merges" : null,
            };

    // Moves the camera, because there may be something to merge elsewhere.
    private bool MoveCamera()
    {
        if (!isSlow || !CanTry("stroll") || TileMgr.Instance.LivingTiles is not { Count: > 0 } land)
        {
            return false;
        }

        PostponeRetry("stroll", c_StrollPause);
        LookAt(Random.Shared.GetItems([.. land], 1)[0].Pos.ToVector2());
        return true;
    }

    private bool IsOnScreen(Vector2 place)
    {
        var point = Camera.Main.WorldToScreen(place);
        return !isSlow || point.X > 0 && point.X < Screen.Width && point.Y > 0 && point.Y < Screen.Height;
    }
}
