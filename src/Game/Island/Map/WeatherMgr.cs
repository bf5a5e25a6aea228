using GameExpand;
using MergeItem;

namespace Vantry.Game;

/// <summary>
/// The weather on the map, by day and night, as the server sends it, and the weather that the player has called.
/// </summary>
public sealed class WeatherMgr : MonoSingLeton<WeatherMgr>
{
    private const float c_FadeInSeconds = 5;
    private const float c_FadeOutSeconds = 2;
    private const float c_BlendSeconds = 5;
    private const float c_SecondsAfterHour = 2;

    private static readonly SKColor s_Day = SKColors.White;

    // Blue, but bright enough to play.
    private static readonly SKColor s_Night = Colors.Rgb(0xA4A0E0);

    private readonly Scope m_OnMap = new(nameof(WeatherMgr));
    private readonly Scope m_Blending = new("Changing weather");
    private readonly List<WeatherSummonEntity> m_WeatherSummonEntities = [];
    private EffectNode? m_FrontEffect;
    private EffectNode? m_BackEffect;
    private Owned? m_Request;
    private bool m_RemainUnchanged;
    private bool m_IsNight;
    private bool m_InitWeatherFlag;
    private int? m_AirSoundId;

    public int CurrWeatherConfigId { get; private set; }

    /// <summary>Null while no weather is shown.</summary>
    public DRWeather? CurrDRWeather { get; private set; }
    public bool IsUnlocked { get; private set; }

    /// <summary>Above 0 from the call of a weather until that weather is over.</summary>
    public int StartWeatherSummonFlagValue { get; private set; }
    public int SummonNextWeatherId { get; private set; }
    public int SummonNextWeatherStartTime { get; private set; }
    public int SummonNextWeatherEndTime { get; private set; }

    private static ColorFilter Filter => WorldRenderer.Filter;
    private static int Now => (int)TimeUtility.GetClientEpochTimestamp();

    public void Initialization() => FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Weather, UnlockWeather);

    public override void Dispose()
    {
        m_OnMap.End();
        m_Blending.End();
        base.Dispose();
    }

    /// <summary>Starts the weather of a map that is being loaded.</summary>
    public void LoadWeather()
    {
        m_InitWeatherFlag = true;
        GameTimeMgr.Instance.ForcedSyncNextUpdateTime(0);
        m_OnMap.Restart();
        m_OnMap.Subscribe<GameTimeUpdateEventArgs>(_ => OnGameTimeUpdate());
        NotifyServerGetWeather();
    }

    /// <summary>Ends the weather, because the map is left.</summary>
    public void CloseWeather()
    {
        if (!m_InitWeatherFlag)
        {
            return;
        }

        m_InitWeatherFlag = false;
        m_RemainUnchanged = true;
        m_IsNight = false;
        CurrDRWeather = null;
        SoundExtension.MapWeather = null;

        GameEntry.Sound.StopSound(m_AirSoundId, c_FadeOutSeconds);
        m_OnMap.End();
        m_Blending.End();
        FlotageMgr.Instance.RemoveAllFlotage();

        Filter.FadeFactor = 1;
        SetFilter();

        m_FrontEffect?.Destroy();
        m_BackEffect?.Destroy();
        m_FrontEffect = null;
        m_BackEffect = null;
    }

    public void NotifyServerGetWeather()
    {
        m_Request?.End();
        if (MapMgr.Instance.isFriendMap)
        {
            m_RemainUnchanged = false;
            m_OnMap.Ask<S_FRIEND_WEATHER_INFO>(
                new C_FRIEND_WEATHER_INFO { FriendUserId = RoleMgr.GetVisitedFriend() },
                OnGET_FRIEND_WEATHER_INFO
            );
        }
        else if (IsUnlocked)
        {
            m_RemainUnchanged = false;
            m_OnMap.Ask<S_GET_WEATHER_INFO>(new C_GET_WEATHER_INFO(), OnGET_WEATHER_INFO);
        }
    }

    /// <summary>Changes to a weather.</summary>
    public void ShowWeather(int configId, bool isFriendMap)
    {
        if (configId == 0)
        {
            return;
        }

        if (GameEntry.ConfigTable.Tables.DTWeather.GetOrDefault(configId) is not { } row)
        {
            Log.Error($"天气配置表不存在Id为 {configId} 的数据");
            return;
        }

        if (row.Rare && !isFriendMap)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.RareWeather);
        }

        var last = CurrDRWeather;
        if (row.Flotage.Count > 0 && (FlotageMgr.Instance.NextFlotageGeneratedTime <= 0 || last?.ID != row.ID))
        {
            FlotageMgr.Instance.NotifyServerGetFlotage();
        }

        bool isNight = !row.DayNight;
        bool isSwitching = last == null || m_IsNight != isNight;
        CurrWeatherConfigId = configId;
        CurrDRWeather = row;
        m_IsNight = isNight;
        SoundExtension.MapWeather = row;
        if (last?.WeatherAudio != row.WeatherAudio)
        {
            GameEntry.Sound.StopSound(m_AirSoundId, c_FadeOutSeconds);
            m_AirSoundId = GameEntry.Sound.PlayUISound(row.WeatherAudio, loop: true);
        }

        TransitionSwitchingWeather(last != null, isSwitching);
        int diurnalStatus =
            last == null || !isSwitching ? 0
            : isNight ? 1
            : 2;
        GameEntry.Event.Fire(this, WeatherUpdateEventArgs.Create(configId, diurnalStatus));
    }

    /// <summary>Calls a weather with an item that can do so.</summary>
    /// <param name="callId">The id of the weather's row, which also has its price.</param>
    /// <param name="itemId">The id of the item.</param>
    /// <param name="action">Called when the server has agreed.</param>
    public void Notify_WEATHER_CALL(string callId, string itemId, Action? action)
    {
        StartWeatherSummonFlagValue = 1;
        Scope.Claim(
            new C_WEATHER_CALL { ItemId = itemId, CallId = callId },
            (S_WEATHER_CALL reply) =>
            {
                UpdateSummmonData(reply.WeatherId, reply.WeatherStartTime, reply.WeatherEndTime);
                action?.Invoke();
            },
            () => StartWeatherSummonFlagValue = 0
        );
    }

    /// <summary>Takes over when the called weather begins and ends.</summary>
    public void UpdateSummmonData(int weatherId, int weatherStartTime, int weatherEndTime)
    {
        SummonNextWeatherId = weatherId;
        SummonNextWeatherStartTime = weatherStartTime;
        SummonNextWeatherEndTime = weatherEndTime;

        // The called weather begins before the next change.
        if (weatherStartTime > Now && weatherStartTime < GameTimeMgr.Instance.NextUpdateWeatherTime)
        {
            GameTimeMgr.Instance.ForcedSyncNextUpdateTime(weatherStartTime);
        }

        JudgeAndShowWeatherSummonUITimer();
    }

    /// <summary>Adds an item that calls the weather on this map.</summary>
    public void SetWeatherSummonEntity(WeatherSummonEntity weatherSummonEntity) => m_WeatherSummonEntities.Add(weatherSummonEntity);

    internal void ForgetWeatherSummonEntity(WeatherSummonEntity weatherSummonEntity) => m_WeatherSummonEntities.Remove(weatherSummonEntity);

    /// <summary>Shows the countdown over these items, from the call until the called weather is over.</summary>
    public void JudgeAndShowWeatherSummonUITimer()
    {
        bool isCalled = SummonNextWeatherStartTime != 0 && SummonNextWeatherEndTime >= Now;
        StartWeatherSummonFlagValue = isCalled ? StartWeatherSummonFlagValue + 1 : 0;
        foreach (var entity in m_WeatherSummonEntities)
        {
            if (isCalled)
            {
                entity.ShowUITimer();
            }
            else
            {
                entity.HideUIProgressEntity();
                entity.PlayIdleAnim();
            }
        }
    }

    public void PlayWeatherSummonEntityAnim() => m_WeatherSummonEntities.ForEach(static entity => entity.PlayWorkAnim());

    private void UnlockWeather()
    {
        IsUnlocked = true;
        if (MapMgr.Instance.MapDef != null)
        {
            NotifyServerGetWeather();
        }
    }

    private void OnGET_WEATHER_INFO(S_GET_WEATHER_INFO reply)
    {
        GameTimeMgr.Instance.ForcedSyncNextUpdateTime(reply.WeatherNextRefreshTime);
        ShowWeather(reply.WeatherID, isFriendMap: false);
        UpdateSummmonData(reply.NextWeatherID, reply.NextWeatherStartTime, reply.NextWeatherEndTime);
    }

    private void OnGET_FRIEND_WEATHER_INFO(S_FRIEND_WEATHER_INFO reply)
    {
        GameTimeMgr.Instance.ForcedSyncNextUpdateTime(reply.WeatherNextRefreshTime);
        ShowWeather(reply.WeatherID, isFriendMap: true);
    }

    // Asks for the weather when it changes next, which may be within the hour. There is one request at most, and it ends with the map. On a
    // friend's island the weather changes with the hour. There the request waits a little, because a client whose clock is fast would
    // otherwise ask again and again.
    private void OnGameTimeUpdate()
    {
        if (IsUnlocked && !m_RemainUnchanged)
        {
            m_Request?.End();
            float wait = MapMgr.Instance.isFriendMap ? c_SecondsAfterHour : Math.Max(0, GameTimeMgr.Instance.NextUpdateWeatherTime - Now);
            m_Request = m_OnMap.Delay(wait, NotifyServerGetWeather);
        }
    }

    // Interrupts an earlier change. Each effect is compared with the new weather, so nothing of it is lost.
    private void TransitionSwitchingWeather(bool isPlayAnim, bool switchingDayAndNight)
    {
        var weather = CurrDRWeather!;
        m_Blending.Restart();

        // Around Cloudrow there is only air, so effects on the water are left out.
        string back = MapMgr.Instance.IsInHomeMap ? "" : weather.BackEffect;
        if (NameOf(m_BackEffect) != back)
        {
            ReplaceEffect(ref m_BackEffect, weather, back, SortingLayers.Sky, 1, isPlayAnim);
        }

        if (isPlayAnim && NameOf(m_FrontEffect) != weather.FrontEffect)
        {
            FadeEffect(m_FrontEffect, 1, 0, c_FadeOutSeconds);
        }

        if (isPlayAnim && switchingDayAndNight)
        {
            m_Blending
                .Sequence()
                .Append(m_Blending.Tween(Filter.FadeFactor, 0, c_BlendSeconds, SetFade))
                .AppendCallback(SwitchLight)
                .Append(m_Blending.Tween(0, 1, c_BlendSeconds, SetFade));
            return;
        }

        Filter.FadeFactor = 1;
        SetFilter();
        if (isPlayAnim)
        {
            m_Blending.Delay(c_FadeOutSeconds + c_BlendSeconds, SwapFront);
        }
        else
        {
            SwapFront();
        }

        void SwitchLight()
        {
            SetFilter();
            SwapFront();
        }

        void SwapFront()
        {
            if (NameOf(m_FrontEffect) != weather.FrontEffect)
            {
                ReplaceEffect(ref m_FrontEffect, weather, weather.FrontEffect, SortingLayers.Effect, 0, isPlayAnim);
            }
            else
            {
                m_FrontEffect?.Particles.Density = 1;
            }
        }

        static void SetFade(float value) => Filter.FadeFactor = value;
        static string NameOf(EffectNode? effect) => effect?.Name ?? "";
    }

    private void SetFilter()
    {
        Filter.FilterColor = m_IsNight ? s_Night : s_Day;
        Filter.Brightness = 1;
        Filter.Contrast = 1;
    }

    // Replaces an effect. Those in front cover everything, the others lie on the water.
    private void ReplaceEffect(ref EffectNode? shown, DRWeather weather, string effect, int layer, int order, bool isPlayAnim)
    {
        shown?.Destroy();
        shown = null;
        if (effect == "")
        {
            return;
        }

        shown = weather.EffectFollowCamera
            ? Effects.Play(effect, Camera.Main, new Vector3(0, 0, 30))
            : Effects.Play(effect, MapMgr.Instance.Root);
        if (shown == null)
        {
            return;
        }

        shown.Layer = layer;
        shown.Order = order;
        if (isPlayAnim)
        {
            FadeEffect(shown, 0, 1, c_FadeInSeconds);
        }
    }

    private void FadeEffect(EffectNode? effect, float from, float to, float seconds)
    {
        if (effect != null)
        {
            m_Blending.Tween(from, to, seconds, value => effect.Particles.Density = value);
        }
    }
}
