/*
 * Keeps the places of the weather collection, which of them are filled, and the packs of its shop.
 * ParseInfo updates the packs and builds the info, and the reply to a fill request marks the
 * matching place in that same list. A place is ready when its item is in the handbook, so new
 * handbook entries must trigger OnChanged as well as replies do.
 */
using Activity;

namespace Vantry.Game;

internal sealed class SkyFeature : Feature
{
    public SkyFeature() => AddActivity(static () => new WeatherActivity());
}

public sealed record WeatherActivityInfo(int StartTime, int EndTime, IReadOnlyList<ACTIVITY_TIME_LIMIT_WEATHER_FILL> fillList)
    : ActivityInfoBase(StartTime, EndTime);

/// <summary>A collection of items that the weather drops. The player can hang up each one that is known in the handbook.</summary>
public sealed class WeatherActivity()
    : ActivityBase<WeatherActivityInfo, S_ACTIVITY_TIME_LIMIT_WEATHER_INFO>(
        GameFunctionType.WeatherActivity,
        static () => new C_ACTIVITY_TIME_LIMIT_WEATHER_INFO()
    )
{
    /// <summary>
    /// Created on first use and then kept, so Init, the replies and the shop form work on one
    /// object.
    /// </summary>
    public ActivityPacks Packs => field ??= new ActivityPacks(this, CurrencyShopType.Weather);

    public static bool IsItemFound(ACTIVITY_TIME_LIMIT_WEATHER_FILL fill) =>
        IllustratedManager.Instance.m_HandbookCollectedConfigIds.Contains(fill.ConfigId);

    /// <summary>The weather that drops this item, or items that merge into it.</summary>
    public static DRWeather? WeatherOf(ACTIVITY_TIME_LIMIT_WEATHER_FILL fill)
    {
        var tables = GameEntry.ConfigTable.Tables;
        int? chain = tables.DTItemDef.GetOrDefault(fill.ConfigId)?.KeyChain;
        // Compares merge chains, not item ids, so two different items of one chain match. The
        // first matching row wins.
        return tables.DTWeather.DataList.Find(row => row.TianQiJiCreation_Ref?.KeyChain == chain);
    }

    public void C_ACTIVITY_TIME_LIMIT_WEATHER_FILL(int fillId) =>
        Scope.Claim(
            new C_ACTIVITY_TIME_LIMIT_WEATHER_FILL { FillId = fillId },
            (S_ACTIVITY_TIME_LIMIT_WEATHER_FILL reply) =>
            {
                // The place is looked up by the id in the reply, and the info may be gone by then;
                // OnChanged still runs in that case.
                if (ActivityInfo?.fillList.FirstOrDefault(fill => fill.Id == reply.FillId) is { } filled)
                {
                    filled.IsFill = true;
                    ThinkingAnalyticsMgr.LimitWeatherResult(filled.ConfigId);
                }

                OnChanged();
            }
        );

    protected internal override void Init()
    {
        Packs.Init(Scope);
        Scope.Subscribe<IllustratedCollectedEventArgs>(_ => OnChanged());
    }

    protected override WeatherActivityInfo? ParseInfo(S_ACTIVITY_TIME_LIMIT_WEATHER_INFO reply)
    {
        // Runs before the end time is checked, so the packs are updated even by a reply that
        // closes the activity.
        Packs.UpdatePacks(reply.PackList.Select(static pack => (pack.PackId, pack.BuyCount)));
        return reply.EndTime == 0 ? null : new WeatherActivityInfo(reply.StartTime, reply.EndTime, reply.FillList);
    }

    protected override void RefreshRedDot()
    {
        // A missing info gives 0, which clears the dot. Several ready places still give 1, not
        // their number.
        RedDot
            ?.GetOrAddChild("Fill")
            .ChangeValue(ActivityInfo?.fillList.Any(static fill => !fill.IsFill && IsItemFound(fill)) == true ? 1 : 0);
        Packs.CheckShopRedDot();
    }
}
