/*
 * Runs one player's stage: it loads the board, opens areas, handles trees, jars and outlines, and
 * describes the changes for the client. Of builds a new object for each call, so lasting progress
 * must go into StageData; the layout is shared between players. Trees and outlines are known by
 * their index in the layout, and LiftedAreas holds fog areas by id and clouds by negative id.
 * Items of a new kind reach RecordFound through the board, which turns them into stars, and
 * DistributeStars passes these on to the fog areas that LiftFog can then open.
 */
using System.Collections.Concurrent;
using Stage;

namespace Vantry.Server;

/// <summary>A stage that a player has begun. It has its own board, with outlines to fill, trees to harvest, and fog that is lifted with stars.</summary>
internal sealed class StageLevel
{
    /// <summary>
    /// Layouts by stage id, read once and then used for all players. They must not be changed for
    /// one player; what the player has done belongs in StageData.
    /// </summary>
    private static readonly ConcurrentDictionary<int, StageLayout> s_Layouts = [];

    private readonly Player m_Player;
    private readonly StageLayout m_Layout;
    private readonly List<DRStageFogArea> m_Areas;
    /// <summary>
    /// False while the constructor runs. Items found in that time still bring stars, but nothing is
    /// pushed to the client.
    /// </summary>
    private readonly bool m_IsLoaded;

    private StageLevel(Player player, DRStageList row, StageData data)
    {
        m_Player = player;
        Row = row;
        Data = data;
        m_Layout = s_Layouts.GetOrAdd(row.ID, _ => new StageLayout(World.ReadStageMap(row.StageMap), World.Tables));
        m_Areas = StageRules.FogAreasOf(World.Tables, row.ID);
        // The board gets the stored collections themselves. Describe and IsLifted read Data
        // directly, so they rely on the board keeping its changes there. Row, Data and m_Areas
        // must be set before this, because RecordFound uses them.
        Board = new Board(
            player,
            Map.Stage,
            m_Layout.Land,
            data.Tiles,
            data.Items,
            data.Bubbles,
            data.LiftedAreas,
            (_, id) => RecordFound(id)
        );
        // Jars whose time is up vanish when the stage is loaded, not at the moment they expire.
        // The array keeps the loop apart from the list that Remove changes.
        foreach (var jar in data.Items.Where(IsEmptyJar).ToArray())
        {
            Board.Remove(jar);
        }

        // No tiles means that the stage is new, so its first area is opened. The list of found
        // items is dropped, since Describe sends all items of the board anyway.
        if (data.Tiles.Count == 0)
        {
            Board.OpenArea(0, []);
        }

        m_IsLoaded = true;
    }

    public DRStageList Row { get; }
    public StageData Data { get; }
    public Board Board { get; }
    /// <summary>
    /// Filled gets one entry per outline, keyed by its index, so comparing the counts is enough.
    /// </summary>
    public bool IsWon => Data.Filled.Count == m_Layout.Outlines.Count;

    /// <summary>The stage in which the player is. Refuses if there is none.</summary>
    public static StageLevel Of(Player player)
    {
        var data = player.Get<StagesData>();
        var row = World.Tables.DTStageList.GetOrDefault(data.Entered) ?? throw new Refused(Refusal.NotNow, "The player is in no stage.");
        // On the first visit the new progress is stored at once, so that later calls find it.
        if (!data.Stages.TryGetValue(row.ID, out var stage))
        {
            stage = new StageData();
            data.Stages.Add(row.ID, stage);
        }

        return new StageLevel(player, row, stage);
    }

    /// <summary>
    /// The place is left out unless the item is on land. Only a jar has an entry in TapCreateAll.
    /// </summary>
    public static STAGE_ITEM Describe(ITEM item) =>
        new()
        {
            ItemId = item.ItemId,
            ConfigId = item.ConfigId,
            Location = item.Location,
            Coord = item.Location == ItemLocation.OnLand ? item.Coord : null,
            CreateAt = item.CreateAt,
            // The item that is trapped in a jar.
            TapCreateAll =
            {
                Enumerable.Repeat(new ITEM_TAP_CREATE { ConfigId = (int)item.ItemConfigId, Quantity = 1 }, IsJar(item) ? 1 : 0),
            },
        };

    /// <summary>Converts a bubble to the message type of stages, which has the same fields.</summary>
    public static STAGE_BUBBLE Describe(BUBBLE bubble) => STAGE_BUBBLE.Parser.ParseFrom(bubble.ToByteArray());

    /// <summary>Everything that the client needs to show the stage.</summary>
    public S_STAGE_MAP Describe() =>
        new()
        {
            Map =
            {
                Data.Tiles.Select(static tile => DescribeLand((tile.X ?? 0, tile.Y ?? 0))),
                m_Layout
                    .Outlines.Where((_, i) => Data.Filled.ContainsKey(i))
                    .SelectMany(static each => each.Place.Cells)
                    .Select(DescribeLand),
                Enumerable
                    .Range(0, m_Layout.Trees.Count)
                    .Where(i => IsLifted(m_Layout.Trees[i].Areas) && !IsFelled(i))
                    .Select(DescribeTree),
            },
            Items = { Board.Items.Select(Describe) },
            StageBubbles = { Board.Bubbles.Select(static bubble => Describe(Board.Describe(bubble))) },
            StageFogList =
            {
                m_Areas.Select(area => new STAGE_FOG
                {
                    FogId = area.Id,
                    Status = Data.LiftedAreas.Contains(area.Id) ? 1 : 0,
                    Count = Data.Stars.GetValueOrDefault(area.Id),
                }),
            },
            TaskIds = { Data.Missions },
            UnlockCloudAreaIds = { Data.LiftedAreas.Where(static area => area < 0).Select(static area => -area) },
        };

    /// <summary>Lifts the fog from an area that has enough stars.</summary>
    public S_STAGE_UNLOCK_FOG LiftFog(int id)
    {
        var reply = new S_STAGE_UNLOCK_FOG { FogId = id, Resource = new RESOURCE() };
        // A repeated request, after a double tap.
        if (Data.LiftedAreas.Contains(id))
        {
            return reply;
        }

        // Having enough stars isn't enough: the area must also be among the next ones by the rules
        // of the stage.
        var area = StageRules.NextAreas(m_Areas, Data.LiftedAreas.Contains).FirstOrDefault(area => area.Id == id);
        Refused.Unless(
            area != null && Data.Stars.GetValueOrDefault(id) >= StageRules.StarsToLift(area),
            Refusal.Condition,
            $"Area {id} isn't the next from which fog can be lifted, or has too few stars."
        );
        // Must come before the stars are spread below, because lifting this area can change which
        // areas are next.
        reply.AddStageMap.AddRange(Open(id, reply.Resource));
        if (area!.FogReward != 0)
        {
            m_Player.Give(area.FogReward, 1, reply.Resource);
        }

        // Spare stars that no area could take before may now go to areas that have just come
        // within reach.
        DistributeStars();
        return reply;
    }

    /// <summary>Removes clouds. This uses up their keys.</summary>
    public S_STAGE_UNLOCK_CLOUD RemoveClouds(int id, IEnumerable<string> keys)
    {
        var reply = new S_STAGE_UNLOCK_CLOUD { CloudId = id, Resource = new RESOURCE() };
        // A repeated request, after a double tap.
        if (Data.LiftedAreas.Contains(-id))
        {
            return reply;
        }

        // An id that is sent twice counts once: for two keys, the same id given twice makes one
        // item and is refused.
        ITEM[] used = [.. keys.Distinct().Select(Board.Get)];
        // Everything is checked before the first key is removed, so a refusal leaves the items as
        // they were. The number of keys must match exactly; more are refused too.
        Refused.Unless(
            StageRules.CloudAreasOf(World.Tables, Row.ID).Find(area => area.Id == id) is { } area
                && StageRules.KeyOf(area) is { } key
                && used.Length == key.Count
                && Array.TrueForAll(used, item => item.ConfigId == key.Id && item.Location == ItemLocation.OnLand),
            Refusal.Condition,
            $"These aren't the keys that clouds {id} need."
        );
        foreach (var item in used)
        {
            Board.Remove(item);
            reply.Resource.DeleteStageItemIds.Add(item.ItemId);
        }

        // Clouds are stored under their negative id, so that they can't be mistaken for a fog area
        // with the same number.
        reply.AddStageMap.AddRange(Open(-id, reply.Resource));
        return reply;
    }

    /// <summary>Frees the copy in a jar. Cheap ones cost an advert that was just watched, others diamonds.</summary>
    public S_STAGE_UNLOCK_COPY_ITEM ReleaseCopy(ITEM jar, CommonMap.COORD? place)
    {
        Refused.Unless(
            IsJar(jar) && jar.Location == ItemLocation.OnLand,
            Refusal.NotNow,
            $"Item '{jar.ItemId}' isn't a jar with a copy, or isn't on land."
        );
        // The jar's ItemConfigId names the item trapped in it, which sets the cost and the kind of
        // the copy.
        var row = World.ItemRowOf(jar.ItemConfigId);
        var resource = new RESOURCE { DeleteStageItemIds = { jar.ItemId } };
        // The cost is tested first, so an expensive copy doesn't use up a watched advert. With
        // CopyAds at 10, a copy for 8 is free after an advert and costs 8 diamonds without one; a
        // copy for 12 costs 12 diamonds either way.
        if (row.CopyCost > World.Tables.DTGlobalConstant.Data.CopyAds || !Adverts.TryConsumeView(m_Player))
        {
            m_Player.Pay(CurrencyType.Diamond, row.CopyCost, resource);
        }

        Board.Remove(jar);
        var copy = Board.Create(row.ID, place);
        // Without a place the copy can't lie on land, so it is packed into a bubble and reported
        // as one.
        if (place != null)
        {
            resource.AddStageItems.Add(Describe(copy));
        }
        else
        {
            resource.AddStageBubble.Add(Describe(Board.PackIntoBubble([copy])!));
        }

        return new S_STAGE_UNLOCK_COPY_ITEM { Resource = resource };
    }

    /// <summary>An elf has harvested a tree: this costs strength, and what falls out waits for a place.</summary>
    public RESOURCE Harvest(int x, int y)
    {
        int i = IndexAt(m_Layout.Trees, x, y);
        var (row, place, areas) = i < 0 ? throw new Refused(Refusal.Place, $"No tree stands at {x}, {y}.") : m_Layout.Trees[i];
        Refused.Unless(IsLifted(areas), Refusal.Place, $"The tree at {x}, {y} is still hidden.");
        var resource = new RESOURCE();
        // Two elves may finish the same tree at once.
        if (IsFelled(i))
        {
            return resource;
        }

        // The cost depends on how many visits the tree has had. With costs of 2, 3 and 5, the
        // third visit costs 5 and fells it. The check for a felled tree must come first, as there
        // is no cost for a fourth visit.
        int cost = row.HarvestCost[Data.Visits.GetValueOrDefault(i)];
        // One elf must have the whole cost left; the strength of several isn't added up. If more
        // than one could do it, the last in the list pays.
        var elf =
            Stages.ElvesInStage(m_Player).LastOrDefault(elf => elf.Capacity >= cost)
            ?? throw new Refused(Refusal.NotEnough, $"The tree costs {cost} strength, and no elf in the stage has that much left.");
        elf.Capacity -= cost;
        resource.ChangeElfs.Add(elf);
        Data.Visits[i] = Data.Visits.GetValueOrDefault(i) + 1;
        // Things fall out at each visit, not only at the last. They are created without a place
        // and reported as waiting for one.
        foreach (var gain in row.HarvestCreateAll)
        {
            resource.WaitPlaceStageItems.AddRange(Enumerable.Range(0, gain.Num).Select(_ => Describe(Board.Create(gain.ID))));
        }

        // A tree that still stands is sent with the cost of its next visit. DescribeTree can't be
        // used once it is felled, because there is no next cost.
        if (!IsFelled(i))
        {
            resource.ChangeStageMap.Add(DescribeTree(i));
            return resource;
        }

        // The last visit turns the tree's cells into land, on the board and for the client.
        foreach (var cell in place.Cells)
        {
            Board.AddLand(cell.X, cell.Y);
            resource.ChangeStageMap.Add(DescribeLand(cell));
        }

        return resource;
    }

    /// <summary>Fills an outline with an item.</summary>
    public S_STAGE_FILL_ITEM FillOutline(int x, int y, ITEM item)
    {
        int i = IndexAt(m_Layout.Outlines, x, y);
        // The index is tested first, because the other conditions read the outline at that index.
        // An item fits only if its ConfigId is the ID of the outline's row.
        Refused.Unless(
            i >= 0
                && !Data.Filled.ContainsKey(i)
                && IsLifted(m_Layout.Outlines[i].Areas)
                && m_Layout.Outlines[i].Row.ID == item.ConfigId
                && item.Location == ItemLocation.OnLand,
            Refusal.Mismatch,
            $"No open outline at {x}, {y} takes item '{item.ItemId}'."
        );
        // Must be set before the reply is built, so that IsVictory counts this outline too. The
        // cells aren't added to the board as land; Describe lists filled outlines separately.
        Data.Filled[i] = true;
        Board.Remove(item);
        return new S_STAGE_FILL_ITEM
        {
            Resource = new RESOURCE { DeleteStageItemIds = { item.ItemId } },
            AddStageMap = { m_Layout.Outlines[i].Place.Cells.Select(DescribeLand) },
            IsVictory = IsWon,
        };
    }

    private static bool IsJar(ITEM item) => item.ConfigId == World.Tables.DTGlobalConstant.Data.CopyJarID;

    /// <summary>
    /// A jar counts as empty from the very moment its time ends.
    /// </summary>
    private static bool IsEmptyJar(ITEM item) =>
        IsJar(item) && World.Now >= StageRules.EndOfJar(World.Tables, World.CapAtNow(item.CreateAt));

    // Opens an area. Returns its land and trees, and adds the items that lay there to the resource.
    private IEnumerable<STAGE_MAP> Open(int area, RESOURCE resource)
    {
        List<ITEM> found = [];
        // Needed before the trees are looked up below, which relies on the area then being in
        // LiftedAreas.
        Board.OpenArea(area, found);
        resource.AddStageItems.AddRange(found.Select(Describe));
        // Evaluated only when the caller reads it, so callers should do that at once. A tree
        // across areas 2 and 3 is returned when the second of them is opened. It can't be felled
        // yet, because Harvest refuses hidden trees.
        return Board
            .TilesOf(area)
            .Select(static tile => DescribeLand((tile.X ?? 0, tile.Y ?? 0)))
            .Concat(
                Enumerable
                    .Range(0, m_Layout.Trees.Count)
                    .Where(i => m_Layout.Trees[i].Areas.Contains(area) && IsLifted(m_Layout.Trees[i].Areas))
                    .Select(DescribeTree)
            );
    }

    private static STAGE_MAP DescribeLand((int X, int Y) cell) =>
        new()
        {
            X = cell.X,
            Y = cell.Y,
            Status = 1,
        };

    // The index of the outline or tree that covers a cell; -1 if none does.
    private static int IndexAt<TRow>(IReadOnlyList<StageLayout.Standing<TRow>> all, int x, int y)
    {
        for (int i = 0; i < all.Count; i++)
        {
            if (all[i].Place.Cells.Contains((x, y)))
            {
                return i;
            }
        }

        return -1;
    }

    /// <summary>
    /// Something that spans several areas is hidden until all of them are lifted. Area 0 counts as
    /// lifted without being in the list.
    /// </summary>
    private bool IsLifted(int[] areas) => Array.TrueForAll(areas, area => area == 0 || Data.LiftedAreas.Contains(area));

    /// <summary>
    /// A tree takes as many visits as it has costs.
    /// </summary>
    private bool IsFelled(int tree) => Data.Visits.GetValueOrDefault(tree) >= m_Layout.Trees[tree].Row.HarvestCost.Count;

    /// <summary>
    /// Only for trees that still stand: the cost is read at the number of visits, which would be
    /// past the end for a felled one. A missing time is sent as 0.
    /// </summary>
    private STAGE_MAP DescribeTree(int i)
    {
        var (row, place, _) = m_Layout.Trees[i];
        int visits = Data.Visits.GetValueOrDefault(i);
        return new STAGE_MAP
        {
            X = place.X,
            Y = place.Y,
            HarvestCount = (uint)visits,
            HarvestCost = (uint)row.HarvestCost[visits],
            HarvestTime = (uint)row.HarvestTime.ElementAtOrDefault(visits),
        };
    }

    // The first item of each kind brings stars.
    private void RecordFound(int configId)
    {
        // Found keeps the kinds seen in this stage, so a second item of a kind brings neither
        // stars nor a message.
        if (!Data.Found.TryAdd(configId, value: true))
        {
            return;
        }

        int stars = StageRules.StarsOf(Row, World.Tables.DTStageItemDef.Get(configId));
        if (m_IsLoaded)
        {
            m_Player.Pushes.Add(
                new S_STAGE_HANDBOOK_UNLOCK_PUSH
                {
                    ConfigId = configId,
                    AddStar = stars,
                    Star = StageRules.AllStarsOf(World.Tables, Row),
                }
            );
        }

        // Stars go through the spare ones first, so those that no area can take now are kept for
        // later.
        Data.SpareStars += stars;
        DistributeStars();
    }

    // Spreads the stars over the areas of fog, one after another.
    private void DistributeStars()
    {
        foreach (var area in StageRules.NextAreas(m_Areas, Data.LiftedAreas.Contains))
        {
            // An area gets no more than it lacks. With 5 spare stars, and an area that needs 4 and
            // has 1, it gets 3, and 2 remain for the next.
            int stars = Math.Min(Data.SpareStars, StageRules.StarsToLift(area) - Data.Stars.GetValueOrDefault(area.Id));
            // Either the area is full or no stars are left; skipping it avoids a message about 0
            // stars.
            if (stars <= 0)
            {
                continue;
            }

            Data.SpareStars -= stars;
            Data.Stars[area.Id] = Data.Stars.GetValueOrDefault(area.Id) + stars;
            if (m_IsLoaded)
            {
                // LiftFog replies with the same message type, so Type marks this one as added
                // stars and not as lifted fog.
                m_Player.Pushes.Add(
                    new S_STAGE_UNLOCK_FOG
                    {
                        FogId = area.Id,
                        AddCount = stars,
                        Type = StageFogChange.StarsAdded,
                    }
                );
            }
        }
    }
}
