using GameExpand;

namespace Vantry.Server;

/// <summary>Packs that are offered for a limited time after something has happened. The client checks states, the server counts what is done.</summary>
internal sealed class Offers : Feature
{
    // Clocks are corrected by some seconds now and then.
    private const int c_Corrected = 60;

    private static readonly Lazy<ILookup<Condition, (ConditionParam Asked, Pack Pack)>> s_Counted = new(static () => All
        .SelectMany(static pack => pack.Script.Where(static asked => !TaskRules.IsState(asked.Condition)).Select(asked => (Asked: asked, Pack: pack)))
        .ToLookup(static each => each.Asked.Condition));

    private static readonly Lazy<Pack[]> s_Repeated = new(static () => [.. All.Where(static pack => pack.Pause != null)]);

    public Offers()
    {
        Hears(static (player, deed) =>
        {
            foreach (var (asked, pack) in s_Counted.Value[deed.Kind])
            {
                if (deed.Count <= 0 || !Tasks.IsAbout(asked, deed.ConfigId) || !Conditions.IsOpen(player, pack.Function))
                {
                    continue;
                }

                var done = player.Of<OffersData>().Done;
                done[pack.Id] = (int)Math.Min(int.MaxValue, (long)done.GetValueOrDefault(pack.Id) + deed.Count);
                if (CanBegin(player, pack))
                {
                    Announce(player, pack);
                }
            }
        });
        // Offers that were made while the clock was ahead are moved to the present time, and last as long as they should.
        Due(static player => FromTomorrow(player).Any() ? 1 : 0, static player =>
        {
            foreach (var offer in FromTomorrow(player).ToArray())
            {
                (offer.Start, offer.End) = (World.Now, offer.End == 0 ? 0 : World.Now + offer.End - offer.Start);
            }
        });
        // What can be had again comes back by itself after its pause, of which the client knows nothing.
        Due(static player => Rested(player).Any() ? 1 : 0, static player =>
        {
            foreach (var pack in Rested(player).ToArray())
            {
                Begin(player, pack);
                Announce(player, pack);
            }
        });
    }

    /// <param name="Seconds">How long the pack is offered; 0 for ever.</param>
    /// <param name="Pause">After how many seconds it may be offered again; null for never.</param>
    public sealed record Pack(int Id, TaskOwner Owner, GameFunctionType Function, List<ConditionParam> Script, int Seconds, int? Pause);

    private static IEnumerable<Pack> All => World.Tables.DTTriggerPack.DataList.Select(Of).Concat(World.Tables.DTUnlimitPackList.DataList.Select(Of));

    public static Pack Of(DRTriggerPack row) =>
        new(row.ID, TaskOwner.TriggerPack, GameFunctionType.TriggerPacks, row.TriggerScript, row.TimeLimit, row.RepeatEnble ? row.IntervalTime : null);

    public static Pack Of(DRUnlimitPackList row) =>
        new(row.ID, TaskOwner.UnlimitPack, GameFunctionType.UnlimitPack, row.TriggerScript, row.TimeLimit, row.RepeatEnble ? row.IntervalTime : null);

    /// <summary>The latest offer of a pack; null if there was none.</summary>
    public static OfferData? Find(Player player, int pack) => player.Of<OffersData>().Offers.TryGetValue(pack, out var offer) ? offer : null;

    /// <summary>The current offer of a pack; null if there is none, or it has ended.</summary>
    public static OfferData? Current(Player player, int pack) => Find(player, pack) is { } offer && (offer.End == 0 || World.Now < offer.End) ? offer : null;

    /// <summary>Offers a pack if its condition is met.</summary>
    public static void Begin(Player player, Pack pack)
    {
        if (CanBegin(player, pack))
        {
            player.Of<OffersData>().Offers[pack.Id] = new OfferData { Start = World.Now, End = pack.Seconds > 0 ? World.Now + pack.Seconds : 0, Day = player.Today };
            player.Of<OffersData>().Done.Remove(pack.Id);
        }
    }

    private static bool CanBegin(Player player, Pack pack) => Conditions.IsOpen(player, pack.Function)
        && (Find(player, pack.Id) is not { } last || last.End > 0 && last.End + pack.Pause <= World.Now && player.IsOver(last.Day))
        && pack.Script.Exists(asked => TaskRules.IsState(asked.Condition) ? Conditions.IsMet(player, asked)
            : player.Of<OffersData>().Done.GetValueOrDefault(pack.Id) >= asked.C);

    // Lets the client ask for the pack.
    private static void Announce(Player player, Pack pack) =>
        player.Pushes.Add(new S_TASK_COMPLETED_COUNT_PACKAGE { List = { new S_TASK_COMPLETED_COUNT { Type = (int)pack.Owner, ProductId = pack.Id } } });

    private static IEnumerable<Pack> Rested(Player player) => s_Repeated.Value.Where(pack => Find(player, pack.Id) != null && CanBegin(player, pack));

    private static IEnumerable<OfferData> FromTomorrow(Player player) => player.Of<OffersData>().Offers.Values.Where(static offer => offer.Start > World.Now + c_Corrected);
}
