using GameExpand;

namespace Vantry.Server;

/// <summary>Packs that are offered for a limited time after something has happened. The client checks states, the server counts what is done.</summary>
internal sealed class Offers : Feature
{
    // Computers correct their clocks by some seconds now and then. That isn't a reason to move offers.
    private const int c_ClockToleranceSeconds = 60;

    private static readonly Lazy<ILookup<Condition, (ConditionParam Asked, Pack Pack)>> s_PacksByCondition = new(static () =>
        All.SelectMany(static pack =>
                pack.Script.Where(static asked => !TaskRules.IsState(asked.Condition)).Select(asked => (Asked: asked, Pack: pack))
            )
            .ToLookup(static each => each.Asked.Condition)
    );

    private static readonly Lazy<Pack[]> s_Repeated = new(static () => [.. All.Where(static pack => pack.Pause != null)]);

    public Offers()
    {
        OnDeed(
            static (player, deed) =>
            {
                foreach (var (asked, pack) in s_PacksByCondition.Value[deed.Kind])
                {
                    if (deed.Count <= 0 || !Tasks.AppliesTo(asked, deed.ConfigId) || !Conditions.IsOpen(player, pack.Function))
                    {
                        continue;
                    }

                    var done = player.Get<OffersData>().Done;
                    done[pack.Id] = (int)Math.Min(int.MaxValue, (long)done.GetValueOrDefault(pack.Id) + deed.Count);
                    if (CanStart(player, pack))
                    {
                        Announce(player, pack);
                    }
                }
            }
        );
        // Offers that were made while the clock was ahead are moved to the present time, and last as long as they should.
        Schedule(
            static player => FutureDated(player).Any() ? 1 : 0,
            static player =>
            {
                foreach (var offer in FutureDated(player).ToArray())
                {
                    offer.End = offer.End == 0 ? 0 : World.Now + offer.End - offer.Start;
                    offer.Start = World.Now;
                }
            }
        );
        // Packs that can be bought again are offered again after their pause. The client doesn't know of pauses, so it can't ask for them.
        Schedule(
            static player => PacksToRepeat(player).Any() ? 1 : 0,
            static player =>
            {
                foreach (var pack in PacksToRepeat(player).ToArray())
                {
                    StartIfPossible(player, pack);
                    Announce(player, pack);
                }
            }
        );
    }

    /// <param name="Seconds">How long the pack is offered; 0 for ever.</param>
    /// <param name="Pause">After how many seconds it may be offered again; null for never.</param>
    public sealed record Pack(int Id, TaskOwner Owner, GameFunctionType Function, List<ConditionParam> Script, int Seconds, int? Pause);

    private static IEnumerable<Pack> All =>
        World.Tables.DTTriggerPack.DataList.Select(PackOf).Concat(World.Tables.DTUnlimitPackList.DataList.Select(PackOf));

    public static Pack PackOf(DRTriggerPack row) =>
        new(
            row.ID,
            TaskOwner.TriggerPack,
            GameFunctionType.TriggerPacks,
            row.TriggerScript,
            row.TimeLimit,
            row.RepeatEnble ? row.IntervalTime : null
        );

    public static Pack PackOf(DRUnlimitPackList row) =>
        new(
            row.ID,
            TaskOwner.UnlimitPack,
            GameFunctionType.UnlimitPack,
            row.TriggerScript,
            row.TimeLimit,
            row.RepeatEnble ? row.IntervalTime : null
        );

    /// <summary>The latest offer of a pack; null if there was none.</summary>
    public static OfferData? Find(Player player, int pack) =>
        player.Get<OffersData>().Offers.TryGetValue(pack, out var offer) ? offer : null;

    /// <summary>The current offer of a pack; null if there is none, or it has ended.</summary>
    public static OfferData? Current(Player player, int pack) =>
        Find(player, pack) is { } offer && (offer.End == 0 || World.Now < offer.End) ? offer : null;

    /// <summary>Offers a pack if its condition is met.</summary>
    public static void StartIfPossible(Player player, Pack pack)
    {
        if (CanStart(player, pack))
        {
            player.Get<OffersData>().Offers[pack.Id] = new OfferData
            {
                Start = World.Now,
                End = pack.Seconds > 0 ? World.Now + pack.Seconds : 0,
                Day = player.Today,
            };
            player.Get<OffersData>().Done.Remove(pack.Id);
        }
    }

    private static bool CanStart(Player player, Pack pack) =>
        Conditions.IsOpen(player, pack.Function)
        && (Find(player, pack.Id) is not { } last || last.End > 0 && last.End + pack.Pause <= World.Now && player.IsDayOver(last.Day))
        && pack.Script.Exists(asked =>
            TaskRules.IsState(asked.Condition)
                ? Conditions.IsMet(player, asked)
                : player.Get<OffersData>().Done.GetValueOrDefault(pack.Id) >= asked.C
        );

    // Makes the client ask for the pack.
    private static void Announce(Player player, Pack pack) =>
        player.Pushes.Add(
            new S_TASK_COMPLETED_COUNT_PACKAGE
            {
                List =
                {
                    new S_TASK_COMPLETED_COUNT { Type = (int)pack.Owner, ProductId = pack.Id },
                },
            }
        );

    private static IEnumerable<Pack> PacksToRepeat(Player player) =>
        s_Repeated.Value.Where(pack => Find(player, pack.Id) != null && CanStart(player, pack));

    private static IEnumerable<OfferData> FutureDated(Player player) =>
        player.Get<OffersData>().Offers.Values.Where(static offer => offer.Start > World.Now + c_ClockToleranceSeconds);
}
