/*
 * Asks the server for the weather, plays its two effects and darkens the world at night. Requests
 * go out when the feature unlocks, when a map comes up and when the next change is due; the reply
 * stores the next due time and hands its id to ShowWeather. Each update of the game clock renews
 * the timer and checks for nightfall. CurrDRWeather is null before the first known weather and
 * after CloseWeather, which makes the next one set day or night without a blend.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>The weather over the island, as the server has it, and the night. Before the player gets to know the weather, the clock alone makes the night.</summary>
public sealed class WeatherMgr : MonoSingLeton<WeatherMgr>
{
    private const float c_Blend = 5;
    private static readonly SKColor s_Night = Theme.Dusk.Light(0.18f);
    private int m_NextUpdateTime;
    private Owned? m_Sequence, m_Request;
    private EffectNode? m_FrontEffect, m_BackEffect;
    private bool m_IsNight;

    public DRWeather? CurrDRWeather { get; private set; }
    public bool IsUnlocked { get; private set; }

    public override void Init()
    {
        Scope.Handle<S_GET_WEATHER_INFO>(ProtoDef.GET_WEATHER_INFO, reply =>
        {
            m_NextUpdateTime = reply.WeatherNextRefreshTime;
            ShowWeather(reply.WeatherID);
        });
        Scope.Subscribe<GameTimeUpdateEventArgs>(_ => OnGameTimeUpdate());
    }

    public void Initialization() => FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Weather, () =>
    {
        IsUnlocked = true;
        NotifyServerGetWeather();
    });

    /// <summary>A map has come up: what the sky looks like is there at once.</summary>
    public void LoadWeather()
    {
        ShowNight(IsNight, true);
        NotifyServerGetWeather();
    }

    public void CloseWeather()
    {
        // The timer and the blend end first, so that neither acts after the filter is reset below.
        m_Request?.End();
        m_Sequence?.End();
        CurrDRWeather = null;
        ShowEffect(ref m_FrontEffect, "", SortingLayers.Effect);
        ShowEffect(ref m_BackEffect, "", SortingLayers.Ground);
        (WorldRenderer.Filter.FilterColor, WorldRenderer.Filter.FadeFactor, m_IsNight) = (SKColors.White, 0, false);
    }

    /// <summary>
    /// DayNight is true for day, hence the negation.
    /// </summary>
    private bool IsNight => CurrDRWeather is { } weather ? !weather.DayNight : !GameTimeMgr.Instance.IsDay;

    private void NotifyServerGetWeather()
    {
        if (IsUnlocked && MapMgr.Instance.MapDef != null)
        {
            GameEntry.WebSocket.SendAsync(ProtoDef.GET_WEATHER_INFO, new C_GET_WEATHER_INFO { Token = UserDataManager.Instance.GetToken() });
        }
    }

    // The next weather may be due within the hour.
    private void OnGameTimeUpdate()
    {
        if (IsUnlocked)
        {
            // The pending request is replaced, so only one waits at a time. With a due time of
            // 1000, a clock at 940 waits 60, and one at 1010 asks at once.
            m_Request?.End();
            m_Request = Scope.Delay(Math.Max(0, m_NextUpdateTime - TimeUtility.GetClientEpochTimestamp()), NotifyServerGetWeather);
        }
        ShowNight(IsNight, false);
    }

    private void ShowWeather(int configId)
    {
        // Id 0 leaves the present weather as it is.
        if (configId == 0)
        {
            return;
        }
        if (GameEntry.ConfigTable.Tables.DTWeather.GetOrDefault(configId) is not { } row)
        {
            Log.Error($"天气配置表不存在Id为 {configId} 的数据");
            return;
        }
        var last = CurrDRWeather;
        CurrDRWeather = row;
        if (row.Rare && row != last)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(250002);
        }
        // An effect that both weathers share plays on without a restart.
        if (last?.FrontEffect != row.FrontEffect)
        {
            ShowEffect(ref m_FrontEffect, row.FrontEffect, SortingLayers.Effect);
        }
        if (last?.BackEffect != row.BackEffect)
        {
            ShowEffect(ref m_BackEffect, row.BackEffect, SortingLayers.Ground);
        }
        ShowNight(!row.DayNight, last == null);
        // The last value tells of the turn: 2 from night to day, 1 from day to night, 0 for no
        // turn or a first weather. The event fires even when the same weather is reported again.
        GameEntry.Event.Fire(this, WeatherUpdateEventArgs.Create(configId, last == null || last.DayNight == row.DayNight ? 0 : row.DayNight ? 2 : 1));
    }

    // Before everything, or on the ground below what stands there.
    private void ShowEffect(ref EffectNode? shown, string effect, int layer)
    {
        if (shown is { IsDestroyed: false } old)
        {
            // No new particles come, and the delay lets those in the air run out before the node
            // goes.
            old.Particles.IsStopped = true;
            Scope.Delay(3, old.Destroy);
        }
        shown = effect == "" ? null : Effects.Play(effect, Camera.Main, new Vector3(0, 0, 30));
        if (shown != null)
        {
            (shown.Layer, shown.Order) = (layer, 10);
        }
    }

    private void ShowNight(bool isNight, bool isAtOnce)
    {
        // The clock calls this again and again; without the check, each call would start the blend
        // anew.
        if (isNight == m_IsNight && !isAtOnce)
        {
            return;
        }
        m_IsNight = isNight;
        // A running blend would go on writing FadeFactor. The new one starts from the value
        // reached, say 0.4, so a reversal doesn't jump.
        m_Sequence?.End();
        var filter = WorldRenderer.Filter;
        filter.FilterColor = s_Night;
        if (isAtOnce)
        {
            filter.FadeFactor = isNight ? 1 : 0;
            return;
        }
        m_Sequence = Scope.Tween(filter.FadeFactor, isNight ? 1 : 0, c_Blend, value => filter.FadeFactor = value);
    }
}
