/*
 * Checks what rows compute from their columns, from merges and chests to travel conditions and
 * kinds of ids. Item, StageItem and Read build a row from JSON with the columns a test names, and
 * the test then reads its properties. Tables, VIP level, time of day, rights and texts come
 * through the static hooks of ConfigEnv. The constructor points the error hook at m_Errors, a test
 * sets the other hooks it needs before it reads, and Dispose puts defaults back so that the next
 * test doesn't inherit them.
 */
using System.Numerics;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Vantry.Config;

namespace Vantry.Tests.Config;

/// <summary>The rules of rows, with rows of the game in which some columns are changed.</summary>
public sealed class RowsTest : IDisposable
{
    private readonly Tables m_Tables = Content.Tables;
    /// <summary>
    /// Starts empty for each case, because xUnit creates a new instance for it. So the errors
    /// counted are those of one case.
    /// </summary>
    private readonly List<string> m_Errors = [];

    public RowsTest() => ConfigEnv.Error = m_Errors.Add;

    public void Dispose()
    {
        // ConfigEnv outlives the instance, so a hook that a test replaces needs its line here.
        ConfigEnv.Tables = () => m_Tables;
        ConfigEnv.VipLevel = () => 0;
        ConfigEnv.IsDay = () => null;
        ConfigEnv.RightsValue = (_, _) => 0;
        ConfigEnv.Error = _ => { };
        ConfigEnv.Text = _ => "";
        GC.SuppressFinalize(this);
    }

    /// <summary>
    /// Condition 2 compares the VIP level with the id: 4 is too low for 5. For condition 1 an item
    /// goes by the parameter and a stage item by the id, where 0 means day and 1 night; with an
    /// unknown time of day both stay closed. Condition 0 is open for an item even without a
    /// parameter, but not for a stage item. Condition 7 is closed for both.
    /// </summary>
    [Theory]
    // Condition, parameter, id, VIP level, day, open for an item, open for a stage item
    [InlineData(0, null, 0, 0, null, true, false)]
    [InlineData(0, 3, 0, 0, null, true, true)]
    [InlineData(2, 1, 5, 4, null, false, false)]
    [InlineData(2, 1, 5, 5, null, true, true)]
    [InlineData(1, 0, 9, 0, true, true, false)]
    [InlineData(1, 0, 9, 0, null, false, false)]
    [InlineData(1, 1, 0, 0, true, false, true)]
    [InlineData(1, 1, 1, 0, false, true, true)]
    [InlineData(7, 1, 1, 9, true, false, false)]
    public void Conditional_merges_open_and_close(int condition, int? para, int id, int vip, bool? isDay, bool item, bool stageItem)
    {
        ConfigEnv.VipLevel = () => vip;
        ConfigEnv.IsDay = () => isDay;
        var entry = new JsonObject
        {
            ["Condition"] = condition,
            ["Para"] = para,
            ["ID"] = id,
        };
        // With CombosObj1 at 0 the entry alone decides. DeepClone is needed because a JSON node
        // can have only one parent, and adding it to a second array would throw.
        Assert.Equal(item, Item(("CombosObj1", 0), ("CombosObj2", new JsonArray(entry.DeepClone()))).Mergable);
        Assert.Equal(stageItem, StageItem(("CombosObj1", 0), ("CombosObj2", new JsonArray(entry))).Mergable);
    }

    [Fact]
    public void Elves_are_let_to_what_names_their_kind()
    {
        // Sharing one kind is enough, as 7 does here. An empty column means opposite things:
        // harvesting is then open even to an elf without kinds, while interacting is closed.
        List<Categories> elf = [(Categories)3, (Categories)7];
        Assert.True(Item(("HarvesterCategories", new JsonArray())).CanHarvestByElfCategories([]));
        Assert.True(Item(("HarvesterCategories", new JsonArray(7))).CanHarvestByElfCategories(elf));
        Assert.False(Item(("CultivatorCategories", new JsonArray(5))).CanCultivateByElfCategories(elf));
        Assert.False(Item(("InteractableCategories", new JsonArray())).CanProduceInteractiveByElfCategories(elf));
        Assert.False(m_Tables.DTElfConfig[100501].CanMatchHarvest(1));
        Assert.True(m_Tables.DTElfConfig[100501].CanMatchHarvest(210101));
    }

    /// <summary>
    /// Semicolons split the parts: 2302 has only the list, 2303 a price before it, and 2305 type,
    /// price and number. In the list, x is read as id 0, and 1002 without a number is left out,
    /// though 1003 keeps its index 2. A missing list is an error, while 2304 is just no chest.
    /// </summary>
    [Theory]
    [InlineData(2302, "1001,2_1002,3", "0 0 0: 0 1001 2, 1 1002 3")]
    [InlineData(2303, "150;1001,2_x,3", "0 150 0: 0 1001 2, 1 0 3")]
    [InlineData(2305, "1;50;2;1001,1_1002_1003,1", "1 50 2: 0 1001 1, 2 1003 1")]
    [InlineData(2305, "1;50;2", null)]
    [InlineData(2303, "150", null)]
    [InlineData(2304, "150;1001,2", "none")]
    public void Chests_tell_what_they_hold(int function, string parameter, string? holds)
    {
        var chest = Item(("CustomFunction", function), ("CustomParameter", parameter)).TreasureChestInfo;
        // Keeps two kinds of null apart: with an error the result is null, without one it is
        // "none".
        string? told =
            chest == null
                ? m_Errors.Count > 0
                    ? null
                    : "none"
                : $"{chest.OpenType} {chest.Price} {chest.OptionalNum}: {string.Join(", ", chest.RewardInfos.Select(reward => $"{reward.Index} {reward.ConfigId} {reward.Num}"))}";
        Assert.Equal(holds, told);
    }

    [Fact]
    public void Parameter_texts_read_leniently()
    {
        // From the same text, AutoMachineMainEntityChains drops the x, while MiniGameIds reads it
        // as 0 and so keeps the places of the others.
        var machine = Item(("CustomFunction", 2211), ("CustomParameter", "12;x;34"), ("InteractElfParam", "work;0.5,-1.2"));
        Assert.Equal([12, 34], machine.AutoMachineMainEntityChains);
        Assert.Equal([12, 0, 34], machine.MiniGameIds);
        Assert.Equal(("work", new Vector3(0.5f, -1.2f, 0)), (machine.InteractElfSpine, machine.InteractElfOffset));
        Assert.Null(Item(("CustomParameter", "12")).AutoMachineMainEntityChains);
    }

    /// <summary>
    /// 7 seconds less 15 percent are 5.95 and come out as 6, so the fraction isn't cut off.
    /// </summary>
    [Theory]
    [InlineData(30, 10, 27)]
    [InlineData(7, 15, 6)]
    [InlineData(7, 0, 7)]
    [InlineData(7, 100, 0)]
    public void Rights_shorten_waiting(int seconds, int percent, int expected)
    {
        // Answers only for this one right, so the test fails if the waiting time asks for another.
        ConfigEnv.RightsValue = (right, _) => right == RightsType.ReduceTapCreateCD ? percent : 0;
        Assert.Equal(expected, Item(("Tap_RechargeCD", seconds)).TapRechargeCDTime);
    }

    /// <summary>
    /// The stored number is divided by Multiply: 500 / 10000 is 0.05, which display 2 writes as 5%.
    /// The last case has to keep its eight digits, without an exponent.
    /// </summary>
    [Theory]
    [InlineData(500, 10000, 2, "5%")]
    [InlineData(500, 10000, 1, "0.05")]
    [InlineData(7, 1, 1, "7")]
    [InlineData(12345678, 1, 1, "12345678")]
    public void Attributes_are_written_in_their_own_measure(float stored, int multiply, int display, string text) =>
        Assert.Equal(
            text,
            Read<DRAttributeDef>(Content.Row("DRAttributeDef", ("Multiply", multiply), ("ShowType", display))).ValueTxt(stored)
        );

    /// <summary>
    /// Type 9 gives RightsCount, 3, whatever the attribute says. Type 26 gives a percentage, 500 /
    /// 10000 = 5%, but the plain number when Multiply is 1. In the fourth case, multiplying by 100
    /// before dividing would overflow an int. A Multiply of 0 must give 0 and not fail.
    /// </summary>
    [Theory]
    [InlineData(9, 500, 10000, 3)]
    [InlineData(26, 500, 10000, 5)]
    [InlineData(26, 500, 1, 500)]
    [InlineData(26, 100_000_000, 10000, 1_000_000)]
    [InlineData(26, 500, 0, 0)]
    [InlineData(26, 500, -1, 3)]
    public void Rights_say_how_much_they_give(int type, int num, int multiply, int amount)
    {
        var right = Content.Row(
            "DRRightsTotal",
            ("ID", 1),
            ("RightsType", type),
            ("RightsCount", 3),
            ("AttrCount", new JsonObject { ["Attr"] = 7, ["Num"] = num })
        );
        // A Multiply of -1 makes the attribute go missing: its row gets ID 8, while the right asks
        // for 7. The amount then falls back to 3 and an error is written.
        var tables = Content.CreateTables(
            new ConfigDataManager(),
            ("RightsTotal", right),
            ("AttributeDef", Content.Row("DRAttributeDef", ("ID", multiply < 0 ? 8 : 7), ("Multiply", multiply)))
        );
        Assert.Equal(amount, tables.DTRightsTotal[1].NewRightsCount);
        Assert.Equal(multiply < 0, m_Errors.Count > 0);
    }

    [Fact]
    public void Technologies_end_before_the_first_missing_level()
    {
        // The id is the technology times 100 plus the level, so 1204 is level 4 of technology 12.
        static (string, JsonObject) Level(int id) => ("TechTree", Content.Row("DRTechTree", ("ID", id)));
        var tables = Content.CreateTables(
            new ConfigDataManager(),
            ("TechDef", Content.Row("DRTechDef", ("TechID", 12))),
            ("TechDef", Content.Row("DRTechDef", ("TechID", 13))),
            Level(1201),
            Level(1202),
            Level(1204)
        );
        ConfigEnv.Tables = () => tables;
        // Level 3 is missing, so technology 12 ends at 2, even though Get still finds level 4.
        // Technology 13 has no levels and gives 1.
        Assert.Equal((2, 1), (tables.DTTechDef[12].MaxLevel, tables.DTTechDef[13].MaxLevel));
        Assert.Equal((1204, null), (tables.DTTechTree.Get(12, 4)?.ID, tables.DTTechTree.Get(12, 3)));
    }

    [Fact]
    public void A_list_of_ids_that_cant_be_read_stays_unread()
    {
        // Reading the row succeeds although group 2 holds an x; only the properties that need its
        // ids throw.
        var area = Read<DRTravelArea>(
            Content.Row("DRTravelArea", ("ExplorationRateGroup1", "101,102, 103"), ("ExplorationRateGroup2", "7,x"))
        );
        // A space before an id is allowed, and an unset column gives an empty list. The total
        // throws as well instead of being counted without group 2.
        Assert.Equal([101, 102, 103], area.ExplorationRateGroup1ConfigIds);
        Assert.Throws<FormatException>(() => area.ExplorationRateGroup2ConfigIds);
        Assert.Throws<FormatException>(() => area.TotalExplorationCount);
        Assert.Empty(area.ExplorationRateGroup3ConfigIds);
    }

    /// <summary>
    /// Only the first reason is told: in the second case quality, level and chain all fail, and
    /// quality comes up. A 0 asks for nothing. An id without a name is told as its number.
    /// </summary>
    [Theory]
    [InlineData(3, 10, 7, 2, 12, 0, "Too low a level")]
    [InlineData(1, 1, 7, 4, 9, 8, "Another quality")]
    [InlineData(3, 10, 7, 0, 0, 0, "")]
    [InlineData(3, 10, 7, 0, 0, 1005, "Needs Petalpip")]
    [InlineData(3, 10, 7, 0, 0, 9999, "Needs 9999")]
    public void Travellers_are_told_why_they_stay(
        int quality,
        int level,
        int chain,
        int askedQuality,
        int askedLevel,
        int askedChain,
        string message
    )
    {
        var elf = new TravelConditionValidator
        {
            CurrentQuality = (Quality)quality,
            CurrentLevel = level,
            CurrentSpiritChain = chain,
        };
        var condition = Read<TravelCondition>(
            new JsonObject
            {
                ["Quality"] = askedQuality,
                ["num"] = askedLevel,
                ["ID"] = askedChain,
            }
        );
        // The default hook gives empty texts, so the messages need the English ones.
        ConfigEnv.Text = Content.English;
        Assert.Equal(message, elf.GetValidationMessage([condition]));
    }

    [Fact]
    public void Requirements_read_in_two_forms()
    {
        // Both helpers read the same condition but word it differently, and an ID of 0 adds no
        // words in either.
        var condition = Read<TravelCondition>(
            new JsonObject
            {
                ["Quality"] = 2,
                ["num"] = 5,
                ["ID"] = 0,
            }
        );
        ConfigEnv.Text = Content.English;
        Assert.Equal("Needs Rare, an elf of level 5", ConditionDescriptionHelper.GetRequirementDescription(condition));
        Assert.Equal("Needs Rare level 5", TravelConditionValidator.GetRequirementDescription(condition));
        Assert.Equal("", ConditionDescriptionHelper.GetRequirementsDescription(null));
    }

    [Fact]
    public void Entrances_stand_where_their_text_says()
    {
        // Without a number the position is 0. Top isn't accepted and gives null. The single error
        // at the end also proves that the two readable texts wrote none.
        Assert.Equal(new MainFormUILocation(MainFormDirectionType.Right, 3), DREntranceList.StringToUILocation("Right,3"));
        Assert.Equal(new MainFormUILocation(MainFormDirectionType.Right, 0), DREntranceList.StringToUILocation("Right"));
        Assert.Null(DREntranceList.StringToUILocation("Top,1"));
        Assert.Single(m_Errors);
    }

    [Theory]
    [InlineData(1, ConfigIdType.CurrencyId)]
    [InlineData(999, ConfigIdType.CurrencyId)]
    [InlineData(100101, ConfigIdType.ElfId)]
    [InlineData(210101, ConfigIdType.ItemId)]
    [InlineData(2150001, ConfigIdType.RewardGroupId)]
    [InlineData(7000000, ConfigIdType.RoleId)]
    [InlineData(660000, ConfigIdType.None)]
    public void Ids_tell_their_kind(int id, ConfigIdType kind)
    {
        // 660000 belongs to no kind and must still get an empty name and a quality in range, not
        // an exception.
        Assert.Equal(kind, m_Tables.GetConfigIdType(id));
        Assert.Equal("", m_Tables.GetItemName(id));
        Assert.InRange(m_Tables.GetItemQuality(id), Quality.C, Quality.SS);
    }

    private static DRItemDef Item(params (string, JsonNode?)[] columns) => Read<DRItemDef>(Content.Row("DRItemDef", columns));

    private static DRStageItemDef StageItem(params (string, JsonNode?)[] columns) =>
        Read<DRStageItemDef>(Content.Row("DRStageItemDef", columns));

    private static T Read<T>(JsonObject row)
        where T : IRecord<T>
    {
        var json = new Utf8JsonReader(Encoding.UTF8.GetBytes(row.ToJsonString()));
        // A new reader stands before the first token. This step moves it to the opening brace and
        // has to come before RecordReader takes it, since Utf8JsonReader is a struct whose
        // position travels with the copy.
        json.Read();
        var reader = new RecordReader(json);
        return T.Deserialize(ref reader);
    }
}
