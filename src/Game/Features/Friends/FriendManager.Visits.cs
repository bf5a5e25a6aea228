using CommonMap;
using GameExpand;

namespace Vantry.Game;

// Visits to other players' islands, with a transition of clouds in both directions.
public sealed partial class FriendManager
{
    private const float c_TimeoutSeconds = 10;
    private const float c_ZoomTime = 0.5f;

    private static readonly UIGroupId[] s_UpperGroups = [UIGroupId.Default, UIGroupId.Dialog];

    private readonly List<UGuiForm> m_HiddenForms = [];
    private Owned? m_Timeout;

    // The music that played before the visit.
    private int m_Music;

    /// <summary>Whether a visit is under way, including both transitions.</summary>
    public bool isFriendVisiting { get; private set; }

    /// <summary>The player who is being visited; 0 at home.</summary>
    public int curFriendID { get; private set; }
    public USER_LIST_PROFILE_INFO? FriendUserData { get; private set; }

    /// <summary>How many drifting items the player has caught there.</summary>
    public int CurFriendFlotageCount { get; private set; }

    /// <summary>
    /// Whether the player changes between two maps of the same friend, so that the id of the player's own map must be kept.
    /// </summary>
    public bool DoNotChangeMapId { get; private set; }

    public void SetCurFriendFlotageCount(int newValue) => CurFriendFlotageCount = newValue;

    /// <param name="forms">The open forms that show again after the visit, in addition to those over the map.</param>
    /// <param name="mapid">1 for the merge map, 2 for Cloudrow, -1 for the present kind of map.</param>
    public void VisitFriendMap(int uid, IEnumerable<UGuiForm> forms, int mapid = -1, bool doNotChangeMapId = false)
    {
        if (GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm))
        {
            return;
        }

        int map = mapid < 0 ? MapMgr.Instance.MapId : mapid;
        GameEntry.UI.OpenUIForm(
            UIFormId.ChangeTransitionForm,
            () =>
            {
                MapMgr.Instance.RemoveMap(false);
                C_FRIEND_MAP(uid, map, doNotChangeMapId);
            }
        );
        // Open forms would cover the friend's map. They are hidden, or closed if they belong to the map that is left: to a friend's, or as
        // the form of a house.
        if (!MapMgr.Instance.isFriendMap)
        {
            m_HiddenForms.AddRange(forms.Except(m_HiddenForms).ToArray());
        }

        foreach (
            var form in s_UpperGroups
                .SelectMany(static id => GameEntry.UI.GetUIGroup(id).Forms)
                .OfType<UGuiForm>()
                .Where(form => form is not FriendMapForm && !m_HiddenForms.Contains(form))
                .ToArray()
        )
        {
            if (MapMgr.Instance.isFriendMap || form.ClosesWithMap)
            {
                GameEntry.UI.CloseUIForm(form);
            }
            else
            {
                m_HiddenForms.Add(form);
            }
        }

        m_HiddenForms.ForEach(static form => form.ActiveSelf = false);
        if (!MapMgr.Instance.isFriendMap)
        {
            m_Music = SoundExtension.MusicConfigId;
        }

        isFriendVisiting = true;
    }

    public void C_FRIEND_MAP(int userId, int mapId, bool doNotChangeMapId)
    {
        DoNotChangeMapId = doNotChangeMapId;
        curFriendID = userId;
        var request = Scope.Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = userId, MapId = mapId }, OnFriendMap, GoHome);
        m_Timeout = Scope.Delay(
            c_TimeoutSeconds,
            () =>
            {
                request.End();
                GoHome();
            }
        );
    }

    /// <summary>Called when the player's own map is loaded, wherever he was.</summary>
    public void OnCameHome() => isFriendVisiting = false;

    public void BackSelfMap()
    {
        if (!GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm))
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.ChangeTransitionForm,
                () =>
                {
                    MapMgr.Instance.RemoveMap(false);
                    GoHome();
                }
            );
        }
    }

    /// <summary>Removes a form from those that show again after the visit.</summary>
    public void RemoveNeedShowForm(UGuiForm uIForm) => m_HiddenForms.Remove(uIForm);

    private static void LogTime(string what) => Log.Warning($"{what} = {Clock.Now:0.00}");

    private static void PartClouds(Action next)
    {
        if (GameEntry.UI.GetUIForm(UIFormId.ChangeTransitionForm) is ChangeTransitionForm clouds)
        {
            clouds.Close(next);
        }
        else
        {
            next();
        }
    }

    private static void ResetCamera(Action? onNear = null)
    {
        var camera = GameEntry.CameraManager;
        var map = MapMgr.Instance.MapDef!;
        camera.UpdateMainCameraOrthographicSize(map.DefaultPortraitScale.X);
        camera.SetCamera(map.DefaultCameraPos);
        camera.PlayCameraZoomAnim(map.DefaultPortraitScale.Y, c_ZoomTime, onNear);
    }

    private void OnFriendMap(S_FRIEND_MAP reply)
    {
        m_Timeout?.End();
        CurFriendFlotageCount = reply.FriendFlotageCount ?? CurFriendFlotageCount;
        FriendUserData = reply.UserProfileInfo;
        FriendFestiveInfo = reply.FriendFestiveInfo ?? FriendFestiveInfo;
        GameEntry.UI.CloseUIForm(UIFormId.FriendMapForm);
        // If the friend's map needs another scene, the scene's own procedure does the rest.
        MapMgr.Instance.LoadFriendMap(
            reply.MapId,
            () =>
            {
                LogTime("视界内地图加载完成");
                PartClouds(() => GameEntry.UI.OpenUIForm(UIFormId.FriendMapForm, reply.UserProfileInfo));
                ResetCamera();
            },
            static () => LogTime("地图加载完成"),
            reply,
            DoNotChangeMapId
        );
    }

    // Returns home behind the clouds, whether or not the friend's map was loaded.
    private void GoHome()
    {
        m_Timeout?.End();
        // The form is still open if the player was on the way to another map.
        GameEntry.UI.CloseUIForm(UIFormId.FriendMapForm);
        curFriendID = 0;
        FriendUserData = null;
        FriendFestiveInfo = null;
        var maps = MapMgr.Instance;
        if (maps.selfMapDef == null)
        {
            maps.selfMapId = maps.MapId;
        }

        maps.BackSelfMap(
            () =>
            {
                LogTime("视界内地图加载完成");
                PartClouds(OnCameHome);
                m_HiddenForms.ForEach(static form => form.ActiveSelf = form.Available);
                m_HiddenForms.Clear();
                // The forms have stayed open, so they don't begin their music themselves.
                UGuiForm.PlayMusic(m_Music);
                ResetCamera(static () => GameEntry.CameraManager.IsLocked = GameEntry.CameraManager.ProhibitZooming = false);
            },
            static () => LogTime("地图加载完成")
        );
    }
}
