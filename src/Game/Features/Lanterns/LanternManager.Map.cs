/*
 * Hangs lanterns at fixed places over the island at night, and plays the flight of the player's
 * own lantern from the tree. LoadMapLantern runs after the map has loaded, at unlocking and after
 * a refresh, and it needs lanternPosList, which AddLanternPos fills at unlocking. HideLantern
 * takes the lanterns away by day and while a map loads. ExileLantern works apart from them: its
 * timers and tweens belong to m_Flight, whose end restores the zoom and the input.
 */
namespace Vantry.Game;

// The lanterns over the island at night, and the flight of the player's own one.
public sealed partial class LanternManager
{
    private const float c_CameraTime = 0.4f;
    private const float c_CameraSize = 11;
    private const float c_ZoomTime = 0.5f;
    private const float c_RiseTime = 1.5f;
    /// <summary>
    /// Fading starts 0.15 s before the top is reached and takes 0.2 s, so the flight ends 1.55 s
    /// after the lantern appears, just after the rise of 1.5 s.
    /// </summary>
    private const float c_FadeDelay = 1.35f;
    private const float c_FadeTime = 0.2f;
    private const string c_RedTip = "RedTip";

    // Where lanterns hang: over the front shore, since taps on land below them would open them. Then the way of the player's lantern from
    // the tree.
    private static readonly (float X, float Y)[] s_Places = [(-23.85f, 6.15f), (-22.4f, 4.2f), (-20.85f, 3.15f), (-19.85f, 2.15f)];
    private static readonly Vector3 s_Start = new(-1, 4, 0);
    private static readonly Vector3 s_End = new(1, 11, 0);

    /// <summary>
    /// The key is the serial id of the entity, not the kind or the release. An entry exists only
    /// once its entity is shown.
    /// </summary>
    private readonly Dictionary<int, LanternEntity> lanternEntityDic = [];
    private readonly List<Vector3> lanternPosList = [];
    private readonly Scope m_Flight = new("Lantern rises");
    private SpriteNode? lanternRedTip;
    /// <summary>
    /// Kept apart from the node, because the value can change while no tree is loaded.
    /// LoadEntranceRedTip applies it later.
    /// </summary>
    private int nowRedDotValue;

    /// <summary>
    /// Also false while there is no current weather.
    /// </summary>
    private static bool IsNight => WeatherMgr.Instance.CurrDRWeather is { DayNight: false };

    private bool IsAtHome => IsUnlocked && MapMgr.Instance is { MapId: Map.Island, isFriendMap: false };

    public override void Dispose()
    {
        // Ends a running flight first, so that its end handler unblocks dragging and the camera.
        m_Flight.End();
        base.Dispose();
    }

    /// <param name="isInit">Whether the map was just loaded.</param>
    public void LoadMapLantern(bool isInit)
    {
        if (!IsAtHome)
        {
            return;
        }

        if (isInit)
        {
            // Comes before the check for night, because the tree shows its red tip by day as well.
            LoadEntranceRedTip();
        }

        if (!IsNight)
        {
            return;
        }

        if (isInit && lanternInfoDic.Count == 0)
        {
            // Passing false keeps an empty answer from causing another request, and the checks
            // above run again, since the player may have left or day may have come meanwhile.
            C_FESTIVE_LANTERN_REFRESH(() => LoadMapLantern(false));
            return;
        }

        // Without this, a second call during the same night would show each lantern twice.
        HideLantern();
        // Positions count from 1, so with four places 1 to 4 are shown, and position 4 uses index
        // 3. Lanterns with other positions are left out.
        foreach (var lantern in lanternInfoDic.Values.Where(lantern => lantern.Position > 0 && lantern.Position <= lanternPosList.Count))
        {
            int id = GameEntry.Entity.GenerateSerialId();
            Show(
                lantern.ConfigId,
                new LanternEntityData(id, lanternPosList[lantern.Position - 1])
                {
                    userId = lantern.LampHolderUserId,
                    releaseId = lantern.ReleaseId,
                    OnShow = entity => lanternEntityDic[id] = entity,
                    OnTapped = data => OpenLantern(data.userId, data.releaseId),
                }
            );
        }
    }

    public void HideLantern()
    {
        foreach (var (id, lantern) in lanternEntityDic)
        {
            // The entity is hidden by the callback of the animation, which gets the id as an
            // argument. The dictionary can therefore be cleared without waiting.
            lantern.HideRebdererAnima(id, static sid => GameEntry.Entity.TryHideEntity(sid));
        }

        lanternEntityDic.Clear();
    }

    /// <summary>Points at the tree from which lanterns rise.</summary>
    public void ShowGuideUI()
    {
        if (
            IsAtHome
            && !GuideManager.Instance.HasMoudleGuide
            && GuideManager.Instance.JustCheckGuide(GuideID.ModelGuide_Lantern_Plot) != GuideID.None
        )
        {
            MapMgr.Instance.GetEntrance(GameFunctionType.Lantern)?.PointOut();
        }
    }

    /// <summary>Lets a lantern rise from the tree and fade out.</summary>
    /// <param name="callback">Called when the flight has ended, or was interrupted.</param>
    public void ExileLantern(int id, Action callback)
    {
        m_Flight.Restart();
        if (!IsAtHome || MapMgr.Instance.GetEntrance(GameFunctionType.Lantern) is not { } tree)
        {
            // Without a tree there is nothing to show, but the caller still has to go on.
            callback();
            return;
        }

        var camera = GameEntry.CameraManager;
        // Read before the zoom starts, because the end handler returns to this size.
        float size = camera.CalculateOrthoSize();
        SetBlocked(true);
        // Chosen before the lantern is shown, so that the end handler can hide it by id however
        // early the flight ends.
        int entityId = GameEntry.Entity.GenerateSerialId();
        m_Flight.OnEnd(() =>
        {
            SetBlocked(false);
            // Zooms back out, because the view is too close to go on playing.
            camera.PlayCameraZoomAnim(size, c_ZoomTime);
            GameEntry.Entity.TryHideEntity(entityId);
            callback();
        });
        // The flight also ends if the player leaves the map or the lantern can't be shown, so that the map isn't blocked.
        m_Flight.Subscribe<MapLoadingStatusEventArgs>(_ => m_Flight.End());
        // At most 0.4 + 1.5 + 2 = 3.9 s. An undisturbed flight needs about 0.4 + 1.35 + 0.2 = 1.95
        // s, which leaves the rest for loading the picture.
        m_Flight.Delay(c_CameraTime + c_RiseTime + 2, m_Flight.End);
        camera.SetCameraMove(tree.Node.Position.ToVector2(), c_CameraTime);
        m_Flight
            .Tween(camera.CalculateOrthoSize(), c_CameraSize, c_ZoomTime, camera.UpdateMainCameraOrthographicSize)
            .SetEase(Eases.OutQuad);
        Vector3 lanternStartPos = tree.Node.LocalPosition + s_Start;
        Vector3 lanternEndPos = tree.Node.LocalPosition + s_End;
        // The lantern rises after the camera has arrived, so that its whole way is visible.
        m_Flight.Delay(
            c_CameraTime,
            () =>
                Show(
                    id,
                    new LanternEntityData(entityId, lanternStartPos)
                    {
                        OnShow = lantern =>
                        {
                            GameEntry.Sound.PlayUISound(SoundId.LanternRises);
                            // Moves from (-1, 4) to (1, 11) relative to the tree; halfway, the
                            // lantern is at (0, 7.5).
                            m_Flight.Tween(
                                0,
                                1,
                                c_RiseTime,
                                way => lantern.Node.LocalPosition = Vector3.Lerp(lanternStartPos, lanternEndPos, way)
                            );
                            m_Flight.Delay(c_FadeDelay, () => lantern.Fade(1, 0, c_FadeTime, m_Flight.End));
                        },
                    }
                )
        );

        // The three switches belong together: each one set at the start of a flight has to be
        // reset at its end.
        static void SetBlocked(bool isBlocked)
        {
            GameEntry.InputManager.SwichAllowEntityDrag(!isBlocked);
            GameEntry.CameraManager.SetCameraIsLock(isBlocked);
            GameEntry.CameraManager.ProhibitZooming = isBlocked;
        }
    }

    private static void Show(int kind, LanternEntityData data) =>
        GameEntry.Entity.ShowEntity<LanternEntity>(LanternForm.PictureOf(kind), "Item", 110, data);

    private void AddLanternPos()
    {
        // Keeps the list at one entry per place if this is called again. The order matters,
        // because positions from the server are indexes into it.
        lanternPosList.Clear();
        lanternPosList.AddRange(s_Places.Select(static tile => GameUtility.GetTileV3PosByCoord(tile.X, tile.Y, needPrecise: true)));
    }

    private void OnWeatherUpdate(WeatherUpdateEventArgs e)
    {
        if (!IsUnlocked || e.DiurnalStatus == 0)
        {
            return;
        }

        // Status 1 fetches new lanterns if the current weather is also a night, status 2 hides
        // them, and 0 changes nothing.
        if (e.DiurnalStatus == 1 && IsNight)
        {
            C_FESTIVE_LANTERN_REFRESH(() => LoadMapLantern(false));
        }
        else if (e.DiurnalStatus == 2)
        {
            HideLantern();
        }
    }

    private void LoadEntranceRedTip()
    {
        // Forgets the node of the previous map, so that OnRedDotRefresh doesn't touch it if this
        // map has no tree.
        lanternRedTip = null;
        if (MapMgr.Instance.GetEntrance(GameFunctionType.Lantern) is { } tree)
        {
            // Reuses a tip that the tree already has, so that repeated calls don't stack several.
            lanternRedTip =
                tree.Node.Find(c_RedTip) as SpriteNode
                ?? tree.Node.Add(
                    new SpriteNode(Sprites.Get("Map/LanternNews"), c_RedTip)
                    {
                        LocalPosition = new Vector3(0, 7.4f, 0),
                        LocalScale = new Vector3(0.42f),
                        Order = 5,
                    }
                );
            OnRedDotRefresh(nowRedDotValue);
        }
    }

    private void OnRedDotRefresh(int value)
    {
        // Stored even if there is no tip yet.
        nowRedDotValue = value;
        lanternRedTip?.ActiveSelf = value > 0;
    }
}
