using Home;

namespace Vantry.Server;

/// <summary>A building on a player's street: its item, and what is remembered of it.</summary>
internal readonly record struct House(Player Player, ITEM Item)
{
    public DRBuildDef Row => World.Tables.DTBuildDef[(int)Item.ConfigId];
    public bool IsRuin => Item.Location == ItemLocation.ToBeRepaired;
    public HouseData Data
    {
        get
        {
            var houses = Player.Get<HomeData>().Houses;
            if (!houses.TryGetValue(Row.BuildID, out var data))
            {
                data = new HouseData { Level = 1 };
                houses.Add(Row.BuildID, data);
            }

            return data;
        }
    }

    /// <summary>0 for a ruin.</summary>
    public int Level => IsRuin ? 0 : Data.Level;

    /// <summary>The elf that works there; null if there is none.</summary>
    public DRElfConfig? Worker
    {
        get
        {
            string id = Data.ElfId;
            return id != "" && Player.Data.Elfs.FirstOrDefault(elf => elf.ElfId == id) is { } elf
                ? World.Tables.DTElfConfig.GetOrDefault(elf.ConfigId ?? 0)
                : null;
        }
    }
    public DRBuildLevel? LevelRow => World.Tables.DTBuildLevel.Get(Row.BuildID, Data.Level);

    /// <summary>What the player's attributes, his rights and the elf that works there improve.</summary>
    public Bonuses Bonuses => Player.Bonuses.With(Worker?.WorkAttr);

    /// <summary>The bonus of a type for this house, as a share.</summary>
    public float ShareOf(AttrType type) => (float)Bonuses.Of(type, Row.BuildID).ExactShare;

    /// <summary>All houses on the street, including ruins.</summary>
    public static IEnumerable<House> All(Player player) =>
        player
            .Street.Items.Where(static item => World.Tables.DTBuildDef.GetOrDefault((int)item.ConfigId) != null)
            .Select(item => new House(player, item));

    /// <summary>The player's house of this id; null if there is none.</summary>
    public static House? Find(Player player, int buildId) =>
        player.Street.Items.FirstOrDefault(item => item.ConfigId == buildId) is { } item ? new House(player, item) : null;

    /// <summary>The player's house of a type that exists only once.</summary>
    public static House? Find(Player player, BuildType kind) =>
        World.Tables.DTBuildDef.DataList.Find(row => row.BuildType == kind) is { } row ? Find(player, row.BuildID) : null;

    /// <summary>The house of an item, even if it is a ruin. Refuses if the player has no such house.</summary>
    public static House Get(Player player, string itemId)
    {
        var item = player.Street.Get(itemId);
        Refused.Unless(World.Tables.DTBuildDef.GetOrDefault((int)item.ConfigId) != null, Refusal.Mismatch, $"{item} isn't a building.");
        return new House(player, item);
    }

    /// <summary>A house that is in use and of one of these types. Refuses otherwise.</summary>
    public static House RequireRepaired(Player player, string itemId, params ReadOnlySpan<BuildType> kinds)
    {
        var house = Get(player, itemId);
        Refused.Unless(
            house.Item.Location == ItemLocation.OnLand && (kinds.Length == 0 || kinds.Contains(house.Row.BuildType)),
            Refusal.NotNow,
            $"{house.Item} is a ruin, or a house of another type."
        );
        return house;
    }
}

/// <summary>
/// What the houses of some types do on the server. Each facility has a file of its own, and answers its own requests there, as every
/// <see cref="Feature"/> does.
/// </summary>
internal abstract class Facility : Feature
{
    private static readonly Dictionary<BuildType, Facility> s_Facilities = [];

    protected Facility(params ReadOnlySpan<BuildType> kinds)
    {
        foreach (var kind in kinds)
        {
            s_Facilities.Add(kind, this);
        }
    }

    public static Facility? Of(House house) => s_Facilities.GetValueOrDefault(house.Row.BuildType);

    /// <summary>Adds what the client has to know of a house.</summary>
    public abstract void Describe(House house, BUILD_INFO info);

    /// <summary>What the client must be told of a house that was just repaired; null if the client asks for it.</summary>
    public virtual IMessage? DescribeRepaired(House house) => null;

    /// <summary>Called when a ruin was repaired.</summary>
    public virtual void OnRepaired(House house, RESOURCE resource) { }

    /// <summary>Called when the house has reached a new level.</summary>
    public virtual void OnRaised(House house, RESOURCE resource) { }

    /// <summary>Called when another elf works there, or none any more.</summary>
    public virtual void OnWorkerChanged(House house, HomeBuild.S_HOME_BUILD_SET_ELF reply) { }

    /// <summary>Shortens something that takes time in the house. The player has paid the seconds. The reply gets the new total time.</summary>
    public virtual void SpeedUp(House house, HomeBuild.C_HOME_ACCELERATE_TIME request, HomeBuild.S_HOME_ACCELERATE_TIME reply) =>
        throw new Refused(Refusal.NotNow, $"There is nothing to speed up in {house.Item}.");
}
