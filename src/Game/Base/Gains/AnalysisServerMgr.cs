using CommonMap;

namespace Vantry.Game;

/// <summary>Applies the server's change-sets. The steps always have the same order, and in each of them the managers take their parts.</summary>
public static class AnalysisServerMgr
{
    private static readonly OperationResourceParams s_NoHints = new();
    private static readonly SortedDictionary<GainStep, List<Action<ChangeSet>>> s_ChangeSetHandlers = new()
    {
        [GainStep.Currencies] = [SyncCurrencies],
        [GainStep.Collected] = [AddCollected],
    };

    /// <summary>Registers what takes a part of every change-set. Within a step the order isn't fixed.</summary>
    public static void Add(GainStep step, Action<ChangeSet> take)
    {
        if (!s_ChangeSetHandlers.TryGetValue(step, out var takers))
        {
            s_ChangeSetHandlers.Add(step, takers = []);
        }

        takers.Add(take);
    }

    /// <summary>Applies a change-set with the data that its request has left under the operation code.</summary>
    public static void SyncAnalysisServerResourceData(
        RESOURCE? resource,
        int? operationCode,
        GameActionType action = GameActionType.None
    ) => SyncAnalysisServerResourceData(resource, GameEntry.Operation.Take<OperationResourceParams>(operationCode), action);

    public static void SyncAnalysisServerResourceData(
        RESOURCE? resource,
        OperationResourceParams? hints = null,
        GameActionType action = GameActionType.None
    )
    {
        hints?.ReleasePlaces();
        if (resource == null)
        {
            return;
        }

        var all = new ChangeSet(resource, hints ?? s_NoHints, action) { IsUnasked = hints == null };
        foreach (var (step, takers) in s_ChangeSetHandlers)
        {
            foreach (var take in takers)
            {
                // An error in one part must not lose the others.
                Guard.Run(all, take, step.ToString());
            }
        }

        GameEntry.Event.Fire(s_NoHints, GainsAppliedEventArgs.Create(resource));
    }

    private static void SyncCurrencies(ChangeSet all)
    {
        var resource = all.Resource;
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

    private static void AddCollected(ChangeSet all)
    {
        var player = UserDataManager.Instance;
        foreach (var each in all.Resource.AddUserPersonality)
        {
            player.UnlockedUserPersonality((UserPersonalityType)each.Type, each.PersonalityId, each.ExpirationTime);
        }
    }
}
