using GameExpand;
using MergeElf;
using MergeItem;

namespace Vantry.Server;

/// <summary>The homes of elves, where they live and sleep. In each home one elf sleeps at a time.</summary>
internal sealed class ElfHomes : Feature
{
    public const int FreeWakes = 10;
    public const int AdvertWakes = 5;
    private const int c_GraceSeconds = 5;

    public ElfHomes()
    {
        OnCommand<C_ELF_SLEEP, S_ELF_SLEEP>(SendToSleep);
        OnCommand<C_ELF_SLEEP_RECOVER_CAPACITY, S_ELF_SLEEP_RECOVER_CAPACITY>(WakeElf);
        OnCommand<C_ELF_HOUSE_SPEED, S_ELF_HOUSE_SPEED>(WakeNow);
        // Homes are added, removed and merged in many ways, so elves without one are moved here a moment later.
        Schedule(
            static player => IsInOrder(player) ? 0 : 1,
            static player =>
            {
                var push = new S_RESOURCE_PUSH { Resource = new RESOURCE() };
                AssignHomes(player, push.Resource);
                player.Pushes.Add(push);
            }
        );
        // While the player is on the island, the client sends a request for this. Elsewhere it doesn't.
        Schedule(
            static player =>
                HomesOf(player)
                    .Where(static home => home.SleepElfCount > 0)
                    .Select(home =>
                        home.StartSleepTime > World.Now ? 1 : (int)home.StartSleepTime + SleepTimeOf(player, home) + c_GraceSeconds
                    )
                    .DefaultIfEmpty()
                    .Min(),
            static player =>
            {
                var push = new S_RESOURCE_PUSH { Resource = new RESOURCE() };
                foreach (var home in HomesOf(player))
                {
                    WakeRested(player, home, World.Now, push.Resource);
                    ReportChange(home, push.Resource);
                }

                player.Pushes.Add(push);
            }
        );
    }

    private static S_ELF_SLEEP SendToSleep(Player player, C_ELF_SLEEP request)
    {
        var resource = new RESOURCE();
        AssignHomes(player, resource);
        // The elf may have merged while the request was on its way.
        if (Elves.Find(player, request.ElfId) is { } elf)
        {
            GoToBed(player, elf, resource);
        }

        return new S_ELF_SLEEP { Resource = resource };
    }

    private static S_ELF_SLEEP_RECOVER_CAPACITY WakeElf(Player player, C_ELF_SLEEP_RECOVER_CAPACITY request)
    {
        var resource = new RESOURCE();
        var home = player.Island.Get(request.ItemId);
        WakeRested(player, home, World.Now + World.ClockTolerance, resource);
        resource.ChangeItems.Add(home);
        return new S_ELF_SLEEP_RECOVER_CAPACITY { Resource = resource };
    }

    /// <summary>
    /// Wakes the elves that have slept enough, and puts those to bed that were on their way. Call it whenever the player comes to the island or leaves it.
    /// </summary>
    public static void CatchUp(Player player)
    {
        // The client reads the whole map afterwards, so it needs no list of changes.
        var unsent = new RESOURCE();
        AssignHomes(player, unsent);
        foreach (var home in HomesOf(player).ToArray())
        {
            WakeRested(player, home, World.Now, unsent);
        }

        // Tired elves that were on their way home sleep now. Those in a stage have no bed there.
        foreach (var elf in player.Data.Elfs.Where(static elf => elf.Capacity == 0 && Elves.IsFree(elf)))
        {
            GoToBed(player, elf, unsent);
        }
    }

    /// <summary>Moves an elf into the home with the fewest elves.</summary>
    public static void MoveIn(Player player, ELF elf, RESOURCE resource)
    {
        if (HomesOf(player).MinBy(static home => home.ElfIds.Count) is { } home)
        {
            home.ElfIds.Add(elf.ElfId);
            elf.HouseItemId = home.ItemId;
            ReportChange(home, resource);
        }
    }

    public static void MoveOut(Player player, ELF elf, RESOURCE resource)
    {
        player.Get<ElvesData>().Asleep.Remove(elf.ElfId);
        if (HomesOf(player).FirstOrDefault(home => home.ElfIds.Remove(elf.ElfId)) is { } home)
        {
            UpdateSleepState(player, home);
            ReportChange(home, resource);
        }

        elf.HouseItemId = "";
    }

    /// <summary>Sets an elf that has no strength left to sleep, as soon as it is its turn at home.</summary>
    public static void SendToBed(Player player, ELF elf, RESOURCE resource)
    {
        elf.Capacity = 0;
        GoToBed(player, elf, resource);
    }

    /// <summary>Gives an elf its full strength, whether it has slept or not.</summary>
    public static void RestoreCapacity(Player player, ELF elf, RESOURCE resource)
    {
        elf.Capacity = World.Tables.DTElfConfig.Get(elf.ConfigId ?? 0).WorkCapacity;
        LeaveBed(player, elf, resource);
        resource.ChangeElfs.Add(elf);
    }

    /// <summary>Makes room for the next sleeper when an elf goes elsewhere, tired or not.</summary>
    public static void LeaveBed(Player player, ELF elf, RESOURCE resource)
    {
        player.Get<ElvesData>().Asleep.Remove(elf.ElfId);
        if (HomesOf(player).FirstOrDefault(home => home.ItemId == elf.HouseItemId) is { } home)
        {
            UpdateSleepState(player, home);
            ReportChange(home, resource);
        }
    }

    /// <summary>Forgets the elves that moved out or merged while their home was put away. Returns false if there are none.</summary>
    public static bool RemoveFormerElves(Player player, ITEM home)
    {
        string[] here = [.. home.ElfIds.Distinct().Where(id => Elves.Find(player, id)?.HouseItemId == home.ItemId)];
        if (here.Length == home.ElfIds.Count)
        {
            return false;
        }

        home.ElfIds.Clear();
        home.ElfIds.AddRange(here);
        UpdateSleepState(player, home);
        return true;
    }

    private static IEnumerable<ITEM> AllHomesOf(Player player) =>
        player.Island.Items.Where(static item => item.Location == ItemLocation.OnLand && World.ItemDefOf(item.ConfigId).IsElfHouse);

    private static IEnumerable<ITEM> HomesOf(Player player) => AllHomesOf(player).Where(static home => home.IsFailure == 0);

    // Homes that must be opened or closed. If there are more homes than the limit, only the best are open. Between equal ones nothing changes.
    private static ITEM[] HomesToSwitch(Player player)
    {
        int limit = World.Tables.DTGlobalConstant.Data.BaseElfHouseLimit + Rights.ValueOf(player, RightsType.AddElfHouseLimit);
        return
        [
            .. AllHomesOf(player)
                .OrderBy(static home => ElfRules.SleepTimeOf(World.ItemDefOf(home.ConfigId)))
                .ThenBy(static home => home.IsFailure)
                .Where((home, place) => home.IsFailure == 0 != place < limit),
        ];
    }

    private static bool IsInOrder(Player player)
    {
        if (HomesToSwitch(player).Length > 0)
        {
            return false;
        }

        var homes = HomesOf(player).ToDictionary(static home => home.ItemId, static home => home.ElfIds.Count);
        return homes.Count == 0
            || homes.Values.Max() - homes.Values.Min() <= 1
                && homes.Values.Sum() == player.Data.Elfs.Count
                && player.Data.Elfs.All(elf =>
                    homes.ContainsKey(elf.HouseItemId)
                    && (elf.Action != Elves.Interacting || player.Island.Items.Any(item => item.InteractElfId == elf.ElfId))
                );
    }

    private static void AssignHomes(Player player, RESOURCE resource)
    {
        foreach (var home in HomesToSwitch(player))
        {
            home.IsFailure = 1 - home.IsFailure;
            home.ElfIds.Clear();
            UpdateSleepState(player, home);
            ReportChange(home, resource);
        }

        foreach (var home in HomesOf(player).Where(home => RemoveFormerElves(player, home)))
        {
            ReportChange(home, resource);
        }

        HashSet<string> housed = [.. HomesOf(player).SelectMany(static home => home.ElfIds)];
        bool hasHomes = HomesOf(player).Any();
        foreach (var elf in player.Data.Elfs)
        {
            bool isAbandoned = elf.Action == Elves.Interacting && player.Island.Items.All(item => item.InteractElfId != elf.ElfId);
            if (isAbandoned)
            {
                elf.Action = Elves.Idle;
            }

            bool isHomeless = hasHomes && !housed.Contains(elf.ElfId);
            if (isHomeless)
            {
                MoveIn(player, elf, resource);
            }

            if (isAbandoned || isHomeless)
            {
                resource.ChangeElfs.Add(elf);
            }
        }

        // Elves move out of full homes until all have nearly the same number, so that a new home is used at once.
        while (
            HomesOf(player).MaxBy(static home => home.ElfIds.Count) is { } full
            && HomesOf(player).Min(static home => home.ElfIds.Count) < full.ElfIds.Count - 1
        )
        {
            var elf = Elves.Get(player, full.ElfIds.Last(id => id != full.FirstRecoverElfId));
            full.ElfIds.Remove(elf.ElfId);
            ReportChange(full, resource);
            MoveIn(player, elf, resource);
            resource.ChangeElfs.Add(elf);
        }

        foreach (var home in HomesOf(player))
        {
            UpdateSleepState(player, home);
        }
    }

    private static void GoToBed(Player player, ELF elf, RESOURCE resource)
    {
        var asleep = player.Get<ElvesData>().Asleep;
        if (elf is { Capacity: 0, Action: not Elves.Working, Position: not Map.Stage } && !asleep.Contains(elf.ElfId))
        {
            asleep.Add(elf.ElfId);
        }

        if (HomesOf(player).FirstOrDefault(home => home.ItemId == elf.HouseItemId) is { } home)
        {
            UpdateSleepState(player, home);
            ReportChange(home, resource);
        }
    }

    private static int SleepTimeOf(Player player, ITEM home) =>
        Math.Max(1, ElfRules.ShortenSleep(ElfRules.SleepTimeOf(World.ItemDefOf(home.ConfigId)), player.Bonuses));

    // The next elf begins to sleep when the one before wakes up.
    private static void WakeRested(Player player, ITEM home, int now, RESOURCE resource)
    {
        int time = SleepTimeOf(player, home);
        home.StartSleepTime = (uint)World.CapAtNow((int)home.StartSleepTime);
        while (home.SleepElfCount > 0 && home.StartSleepTime + time <= now)
        {
            int end = (int)home.StartSleepTime + time;
            Wake(player, home, 0, resource);
            home.StartSleepTime = home.SleepElfCount > 0 ? (uint)end : 0;
        }
    }

    private static void Wake(Player player, ITEM home, int extra, RESOURCE resource)
    {
        var elf = Elves.Get(player, home.FirstRecoverElfId);
        elf.Capacity = World.Tables.DTElfConfig.Get(elf.ConfigId ?? 0).WorkCapacity + extra;
        player.Get<ElvesData>().Asleep.Remove(elf.ElfId);
        resource.ChangeElfs.Add(elf);
        home.StartSleepTime = 0;
        UpdateSleepState(player, home);
    }

    // Updates what the client reads of the sleeping elves. The time starts anew when another elf is the first.
    private static void UpdateSleepState(Player player, ITEM home)
    {
        string[] sleepers = [.. player.Get<ElvesData>().Asleep.Where(home.ElfIds.Contains)];
        bool isSame = sleepers.Length > 0 && home.FirstRecoverElfId == sleepers[0] && home.StartSleepTime > 0;
        if (sleepers.Length == 0)
        {
            home.StartSleepTime = 0;
        }
        else if (!isSame)
        {
            home.StartSleepTime = (uint)World.Now;
        }

        home.SleepElfCount = sleepers.Length;
        home.FirstRecoverElfId = sleepers.FirstOrDefault("");
    }

    private static void ReportChange(ITEM home, RESOURCE resource)
    {
        if (!resource.ChangeItems.Contains(home))
        {
            resource.ChangeItems.Add(home);
        }
    }

    private static S_ELF_HOUSE_SPEED WakeNow(Player player, C_ELF_HOUSE_SPEED request)
    {
        var home = player.Island.Get(request.ItemId);
        var data = player.Get<ElvesData>();
        var resource = new RESOURCE();
        // A repeated request is paid only once.
        if (home.SleepElfCount > 0)
        {
            Pay(player, home, request.Type, resource);
            Wake(player, home, World.Tables.DTGlobalConstant.Data.ElfWakeupExtraWorkCapacity, resource);
        }

        resource.ChangeItems.Add(home);
        return new S_ELF_HOUSE_SPEED
        {
            Resource = resource,
            Type = request.Type,
            InitCount = FreeWakes - data.FreeWakes,
            AdvCount = AdvertsLeft(player),
        };
    }

    public static int AdvertsLeft(Player player)
    {
        var data = player.Get<ElvesData>();
        if (player.IsDayOver(data.AdvertDay))
        {
            data.AdvertDay = player.Today;
            data.AdvertWakes = 0;
        }

        return AdvertWakes - data.AdvertWakes;
    }

    private static void Pay(Player player, ITEM home, int type, RESOURCE resource)
    {
        var data = player.Get<ElvesData>();
        int price = ElfRules.WakePriceOf((int)home.StartSleepTime + SleepTimeOf(player, home) - World.Now - World.ClockTolerance);
        switch (type)
        {
            // Where diamonds aren't needed, neither is anything else.
            case ElfWaking.Free or ElfWaking.ForBell when price == 0:
                break;
            case ElfWaking.Free:
                Refused.Unless(data.FreeWakes < FreeWakes, Refusal.NotEnough, $"All {FreeWakes} free chances to wake an elf are used up.");
                data.FreeWakes++;
                break;
            case ElfWaking.ForAdvert:
                Refused.Unless(
                    AdvertsLeft(player) > 0,
                    Refusal.Tomorrow,
                    $"All {AdvertWakes} chances to wake an elf for an advert were used today."
                );
                Adverts.ConsumeView(player);
                data.AdvertWakes++;
                break;
            case ElfWaking.ForDiamonds:
                player.Pay(CurrencyType.Diamond, price, resource);
                break;
            case ElfWaking.ForBell:
                player.Pay(CurrencyType.ElfSleepSpeedUp, 1, resource);
                break;
            default:
                throw new Refused(Refusal.Mismatch, $"There is no way {type} to wake an elf.");
        }
    }
}
