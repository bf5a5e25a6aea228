namespace Vantry.Game;

/// <summary>A key to the stages. When it is used, it flies to the door on the island.</summary>
public sealed class StageKeyEntity : MergeItemEntity
{
    private const float c_CameraSize = 30;
    private const float c_ZoomSeconds = 0.5f;
    private const float c_UnitsPerSecond = 20;
    private const float c_GrowSeconds = 0.1f;
    private const float c_ShrinkSeconds = 0.3f;

    private static readonly Vector3 s_Keyhole = new(0, 2.5f, 0);

    /// <summary>
    /// Gives the key to the server. The second argument lets the key fly to the door, and then runs an action. The stages set this.
    /// </summary>
    public static Action<string, Action<Action>> HandIn { get; set; } = static (_, _) => { };

    public override void CheckClickInteractiveShowUI() =>
        ShowButton("Common/Btn/Use", OffsetAbove(0.8f), static data => data.IsShowClickToUseInteractiveUI = true);

    public override void UseItem()
    {
        if (EnsureCanUseUp())
        {
            HandIn(ItemId, FlyToDoor);
        }
    }

    // The player can't touch the map until the key has arrived. <c>onArrive</c> is called in any case, even if the map is left before that,
    // or was left before the server's reply.
    private void FlyToDoor(Action onArrive)
    {
        // Kept here, because after a restart the game has another scope. There everything is read from the server, so this action mustn't
        // run.
        var program = Scope.Program;
        if (!Available)
        {
            program.Delay(0, onArrive);
            return;
        }

        var camera = GameEntry.CameraManager;
        GameEntry.Event.Fire(this, PlayCloseAnimEventArgs.Create());
        SetMapLocked(true);
        var view = camera.Position2D;
        float size = camera.OrthographicSize;
        var key = MapMgr.Instance.Root.Add(
            new SpriteNode(Sprites.Get("Item/" + ItemDef.Prefab), "Key")
            {
                Layer = SortingLayers.Fly,
                Order = 5,
                LocalPosition = Node.LocalPosition,
                LocalScale = Vector3.Zero,
            }
        );

        key.Scope.OnEnd(() =>
        {
            SetMapLocked(false);
            GameEntry.Event.Fire(camera, PlayOpenAnimEventArgs.Create());

            // Not while the map is being removed.
            program.Delay(0, onArrive);
        });
        AnimComponent.AnimTarget.ActiveSelf = false;
        PlayFlight(
            key,
            () =>
            {
                key.Destroy();

                // Returns to the former view, because there may be other keys.
                camera.PlayCameraZoomAndMoveAnim(view.X, view.Y, size, c_ZoomSeconds);
            }
        );
    }

    private static void PlayFlight(SpriteNode key, Action onComplete)
    {
        var camera = GameEntry.CameraManager;
        var view = camera.Position2D;
        Vector3 start = key.LocalPosition;
        Vector3 end = MapMgr.Instance.GetEntrancePos(GameFunctionType.Stage) + s_Keyhole;
        float seconds = Vector3.Distance(start, end) / c_UnitsPerSecond;
        Effects.Play("HealLandEffBullet", key);
        var middle = (start + end) / 2 + new Vector3(0, 8, 0);
        key.Scope.Sequence()
            .Append(key.ScaleTo(1, c_GrowSeconds))
            .AppendCallback(Follow)
            .Append(key.MoveAlong(CommonUtility.Bezier2Path(start, middle, end, 12), seconds).SetEase(Eases.InQuad))
            .AppendCallback(() =>
            {
                Effects.Play("HealLandEff", MapMgr.Instance.Root, end);
                GameEntry.Sound.PlaySound(SoundId.HealDrop, place: end.ToVector2());
            })
            .Append(key.ScaleTo(0, c_ShrinkSeconds))
            .OnComplete(onComplete);

        // The camera moves from its present place to the flying key.
        void Follow()
        {
            camera.PlayCameraZoomAnim(c_CameraSize, Math.Max(c_ZoomSeconds, seconds));
            key.Scope.Tween(0, 1, seconds, part => camera.SetCamera(Vector2.Lerp(view, key.LocalPosition.ToVector2(), part)));
        }
    }

    private static void SetMapLocked(bool isLocked)
    {
        GameEntry.CameraManager.ProhibitZooming = isLocked;
        GameEntry.CameraManager.SetCameraIsLock(isLocked);
        GameEntry.InputManager.SwichAllowEntityDrag(!isLocked);
    }
}
