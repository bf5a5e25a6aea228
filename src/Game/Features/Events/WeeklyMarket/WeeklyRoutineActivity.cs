/*
 * Runs the weekly market on the client: it registers the activity, turns the server's info reply
 * into a record, sends purchases and announces their results. A purchase goes out through
 * Scope.Claim, and its reply handler updates the matching rows inside the current ActivityInfo
 * before it passes an event to OnChanged. The record takes its three lists straight from the
 * reply, so these rows carry the purchase state until ParseInfo builds the next record. Currency
 * drops arrive as pushes, for which Init registers the handler.
 */
using Activity;
using CommonMap;

namespace Vantry.Game;

internal sealed class WeeklyRoutineFeature : Feature
{
    public WeeklyRoutineFeature()
    {
        AddActivity(static () => new WeeklyRoutineActivity());
        // The effect name is looked up whenever the delegate runs, because it comes from the
        // current ActivityInfo. The pattern fails while the activity is missing, locked or without
        // info, and the name is then empty.
        AddActivityDrop(
            ActivityDropType.WeekRoutine_BackPack,
            GameFunctionType.None,
            static () =>
                ActivityMgr.Instance.Get<WeeklyRoutineActivity>() is { IsUnlock: true, ActivityInfo.effName: var effect } ? effect : ""
        );
    }
}

/// <summary>Fired when the player has bought something at the weekly market.</summary>
public sealed class WeeklyRoutineExchangeUpdatePureEventArgs : GameEvent<WeeklyRoutineExchangeUpdatePureEventArgs>
{
    /// <summary>The number of the product in the shop, or among the special offers.</summary>
    public int m_CurrentStoreGoodsId { get; private set; }

    /// <summary>How many were bought.</summary>
    public int m_CurrentStoreGoodsIdPure { get; private set; }
    /// <summary>
    /// Tells which list m_CurrentStoreGoodsId belongs to: greatRewardList if true, shopList if
    /// false. The number alone doesn't tell, as each list is searched by its own IndexId.
    /// </summary>
    public bool m_isSpecial { get; private set; }

    public static WeeklyRoutineExchangeUpdatePureEventArgs Create(int goodsId, int quantity, bool isSpecial)
    {
        var e = Acquire();
        e.m_CurrentStoreGoodsId = goodsId;
        e.m_CurrentStoreGoodsIdPure = quantity;
        e.m_isSpecial = isSpecial;
        return e;
    }
}

/// <param name="Scene">The week whose picture is in the background.</param>
/// <param name="currency">The currency of all prices.</param>
/// <param name="effName">The effect that carries this currency to the bag.</param>
public sealed record WeeklyRoutineActivityInfo(
    int StartTime,
    int EndTime,
    int Scene,
    string text,
    CurrencyType currency,
    string effName,
    IReadOnlyList<ACTIVITY_WEEK_NORMAL_SHOP> shopList,
    IReadOnlyList<ACTIVITY_WEEK_NORMAL_GREAT> greatRewardList,
    IReadOnlyList<ACTIVITY_WEEK_NORMAL_SOCURE> sourceList
) : ActivityInfoBase(StartTime, EndTime);

/// <summary>The weekly market. Its currency drops on the merge map and on the home island.</summary>
public sealed class WeeklyRoutineActivity()
    : ActivityBase<WeeklyRoutineActivityInfo, S_ACTIVITY_WEEK_NORMAL_INFO>(
        GameFunctionType.WeeklyNormalActivity,
        static () => new C_ACTIVITY_WEEK_NORMAL_INFO()
    )
{
    /// <summary>
    /// Created on first use, because it needs this activity, and then kept, so that Init,
    /// ParseInfo, the red dot and the shop form share one set of packs.
    /// </summary>
    public ActivityPacks Packs => field ??= new ActivityPacks(this, CurrencyShopType.WeeklyRoutine);

    /// <summary>Whether this item drops the market's currency.</summary>
    public bool NeedShowActivityUI(DRItemDef config) =>
        ActivityInfo?.sourceList.Any(source =>
            source.Category > 0 && config.Categories.Contains((Categories)source.Category)
            || source.ConfigId > 0 && source.ConfigId == config.ID
        ) == true;

    /// <param name="onTaken">Called with the gains, which the player has received but not seen yet.</param>
    public void C_ACTIVITY_WEEK_NORMAL_GREAT(int indexId, Action<RESOURCE> onTaken) =>
        Scope.Claim(
            new C_ACTIVITY_WEEK_NORMAL_GREAT { IndexId = indexId },
            (S_ACTIVITY_WEEK_NORMAL_GREAT reply) =>
            {
                // ActivityInfo is read when the reply arrives, not when the request is sent, so it
                // must be set at that time. If no row matches, nothing is marked, but the callback
                // and the event still follow.
                foreach (var great in ActivityInfo!.greatRewardList.Where(great => great.IndexId == reply.IndexId))
                {
                    great.IsBuy = true;
                    // The ConfigId of a special offer is a reward string that can hold several
                    // gains, so it is parsed into a list of ids. A product of the shop has a
                    // single id instead.
                    ThinkingAnalyticsMgr.WeeklyNormalActivityBuyResult(
                        [.. RewardInfoManager.ParseRewardString(great.ConfigId).Select(static gain => gain.configId)],
                        1
                    );
                }

                // Because of isShown: false, showing the gains is left to this callback. It runs
                // after IsBuy is set and before the event, so the page starts its animation first
                // and then refreshes from the updated row.
                onTaken(reply.Resource);
                OnChanged(WeeklyRoutineExchangeUpdatePureEventArgs.Create(reply.IndexId, 1, isSpecial: true));
            },
            isShown: false
        );

    public void C_ACTIVITY_WEEK_NORMAL_SHOP_BUY(int indexId, int num) =>
        Scope.Claim(
            new C_ACTIVITY_WEEK_NORMAL_SHOP_BUY { IndexId = indexId, Quantity = num },
            (S_ACTIVITY_WEEK_NORMAL_SHOP_BUY reply) =>
            {
                foreach (var ware in ActivityInfo!.shopList.Where(ware => ware.IndexId == reply.IndexId))
                {
                    // Adds what the server confirmed, not what was asked for: with a BuyCount of 2
                    // and a reply of 3, the row now says 5. The row is changed in place, so pages
                    // see it on their next refresh.
                    ware.BuyCount += reply.Quantity;
                    ThinkingAnalyticsMgr.WeeklyNormalActivityBuyResult([ware.ConfigId], reply.Quantity);
                }

                OnChanged(WeeklyRoutineExchangeUpdatePureEventArgs.Create(reply.IndexId, reply.Quantity, isSpecial: false));
            }
        );

    protected internal override void Init()
    {
        // Uses the drop type under which WeeklyRoutineFeature registers the effect name; the two
        // must stay the same for the drop to find its effect.
        Scope.Handle<S_ACTIVITY_WEEK_NORMAL_DROP>(static push =>
            ActivityMgr.ApplyDrop(push.Resource, push.Coord, push.Count, ActivityDropType.WeekRoutine_BackPack)
        );
        Packs.Init(Scope);
    }

    protected override WeeklyRoutineActivityInfo? ParseInfo(S_ACTIVITY_WEEK_NORMAL_INFO reply)
    {
        // Runs before the check of EndTime, so the packs' purchase counts are also taken from a
        // reply that yields no info. An EndTime of 0 means that there is no market, and the null
        // result makes the readers of ActivityInfo fall back.
        Packs.UpdatePacks(reply.PackList.Select(static pack => (pack.PackId, pack.BuyCount)));
        return reply.EndTime == 0
            ? null
            : new WeeklyRoutineActivityInfo(
                reply.StartTime,
                reply.EndTime,
                reply.ActivityId,
                reply.Text,
                (CurrencyType)reply.Currency,
                reply.CurrencyEffects,
                reply.ShopList,
                reply.GreatRewardList,
                reply.SourceList
            )
            {
                ReskinType = reply.UIType,
            };
    }

    protected override void RefreshRedDot() => Packs.CheckShopRedDot();
}
