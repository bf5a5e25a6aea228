using CommonMap;

namespace Vantry.Game;

/// <summary>Applies the server's change-sets. This happens in fixed steps, and in each of them the managers apply the parts that belong to them.</summary>
public static class AnalysisServerMgr
{
    private static readonly GainHints s_NoHints = new();
    private static readonly SortedDictionary<GainStep, List<Action<ChangeSet>>> s_ChangeSetHandlers = new()
    {
        [GainStep.Currencies] = [SyncCurrencies],
        [GainStep.Collected] = [AddCollected],
    };

    /// <summary>Registers a handler that applies its part of every change-set. Within a step the order of handlers isn't fixed.</summary>
    public static void Add(GainStep step, Action<ChangeSet> handler)
    {
        if (!s_ChangeSetHandlers.TryGetValue(step, out var handlers))
        {
            handlers = [];
            s_ChangeSetHandlers.Add(step, handlers);
        }

        handlers.Add(handler);
    }

    /// <summary>Applies a change-set with the data that its request has left under the operation code.</summary>
    public static void SyncAnalysisServerResourceData(
        RESOURCE? resource,
        int? operationCode,
        GameActionType action = GameActionType.None
    ) => SyncAnalysisServerResourceData(resource, GameEntry.Operation.Take<GainHints>(operationCode), action);

    public static void SyncAnalysisServerResourceData(
        RESOURCE? resource,
        GainHints? hints = null,
        GameActionType action = GameActionType.None
    )
    {
        hints?.ReleasePlaces();
        if (resource == null)
        {
            return;
        }

        var changeSet = new ChangeSet(resource, hints ?? s_NoHints, action) { IsUnasked = hints == null };
        foreach (var (step, handlers) in s_ChangeSetHandlers)
        {
            foreach (var handler in handlers)
            {
                // An error in one part must not lose the others.
                Guard.Run(changeSet, handler, step.ToString());
            }
        }

        GameEntry.Event.Fire(s_NoHints, GainsAppliedEventArgs.Create(resource));
    }

    private static void SyncCurrencies(ChangeSet changeSet)
    {
        var resource = changeSet.Resource;
        var player = UserDataManager.Instance;
        if (resource.AllCurrency?.Exp is { } exp)
        {
            player.SetExp(exp);
        }

        if (resource.ChangeCurrency is { } change)
        {
            player.AddGold(change.Gold ?? 0);
            player.AddDiamond(change.Diamond ?? 0);
            player.AddWood(change.Wood ?? 0);
            player.AddHandbookPoint(change.HandbookPoint ?? 0);
            player.AddElfPower(change.Power ?? 0);
            player.AddComfort(change.Comfort ?? 0);
            player.AddDressHandbookPoint(change.DressHandbookPoint ?? 0);
        }

        // Charging power isn't stored, and a special ticket ends with its journey.
        foreach (
            var prop in resource.ChangeProps.Where(static prop =>
                prop.PropId is not ((int)CurrencyType.ChargingPower or (int)CurrencyType.TravelSpecialTicket)
            )
        )
        {
            player.AddCurrencyOrProps(prop.PropId, prop.Quantity);
        }

        if (resource.GoldLimit > 0)
        {
            player.SetMaxGold(resource.GoldLimit);
        }

        if (resource.WoodLimit > 0)
        {
            player.SetMaxWood(resource.WoodLimit);
        }
    }

    private static void AddCollected(ChangeSet changeSet)
    {
        var player = UserDataManager.Instance;
        foreach (var personality in changeSet.Resource.AddUserPersonality)
        {
            player.UnlockedUserPersonality((UserPersonalityType)personality.Type, personality.PersonalityId, personality.ExpirationTime);
        }
    }
}
