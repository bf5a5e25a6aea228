/*
 * Packs tables, maps, guides and texts from a Fixture and checks both outcomes. Good content is
 * packed and read back through Tables, to see what the packer filled in by itself. Faulty content
 * must give exactly the expected messages and no finished output. The tests lean on the defaults,
 * checks and the one text that the Fixture writes, so a change there can change the messages here.
 */
using System.Numerics;
using Vantry.Config;

namespace Vantry.Tests.Packing;

public sealed class WorldBuilderTest : IDisposable
{
    private const string c_Item = "Tables/ItemDef.json";
    /// <summary>
    /// A map gives two characters to each place: in ".g.x" the ground .g lies at 0,0 and the
    /// unknown .x at 1,0, and that is the place the fault names.
    /// </summary>
    private const string c_Map = "Tables/Maps/GardenMap.txt";
    private const string c_Texts = "Texts/Item.tsv";
    /// <summary>
    /// One key and four languages, separated by tabs. A row with six parts therefore has one text
    /// too many, and an empty last part is a missing Korean text.
    /// </summary>
    private const string c_TextHeader = "key\ten\tzh-Hans\tzh-Hant\tko\n";

    /// <summary>
    /// xUnit makes a new instance for each test and each row of a theory, so none sees the files of
    /// another.
    /// </summary>
    private readonly Fixture m_World = new();

    public void Dispose() => m_World.Dispose();

    [Fact]
    public void RowsAreFilledWithWhatTheyLeaveOut()
    {
        // Comments and trailing commas are allowed in the source. The row takes W and Quality from
        // the outer group and H from the inner one. SellValue is chosen by the row's Quality, so A
        // gives 16 and not the 2 of B.
        m_World.Write(
            c_Item,
            """
            [
                // groups share columns, and inner groups add to them
                { "with": { "Quality": "A", "W": 2, "SellValue": { "by": "Quality", "B": 2, "A": 16 } }, "rows": [
                    { "with": { "H": 3 }, "rows": [{ "ID": 200101, "CombosObj2": [], },] },
                ]},
            ]
            """
        );
        m_World.Write("Tables/MapDef.json", """[{ "Id": 1, "Name": "Isle", "DefaultCameraPos": [1.5, -2] }]""");
        // An item with its number can be written as a pair, [200101, 5], or as an object; an
        // object without Num is read back with 0.
        m_World.Write(
            "Tables/FogArea.json",
            """[{ "Id": 1, "ConsumedCoin": [200101, 5], "ConsumedItem": [[200101, 2], { "ID": 200101 }] }]"""
        );

        Assert.Empty(m_World.Pack());

        // Reads the packed files and not the sources, so what follows is what a reader of the
        // output gets.
        var tables = new Tables(file => File.ReadAllBytes(Path.Combine(m_World.Output, $"Assets/GameMain/ConfigTables/Json/{file}.json")));
        var item = tables.DTItemDef[200101];
        // W is 2 because the group goes before the default of 1. Prefab and KeyName come from the
        // defaults, with the ID put in.
        Assert.Equal(
            (2, 3, Quality.A, "200101", "Item/200101", 16),
            (item.W, item.H, item.Quality, item.Prefab, item.KeyName, item.SellValue)
        );
        // Neither the row nor the defaults name it, and such a text column stays null.
        Assert.Null(item.BuildSitePrefab);
        Assert.Equal(new Vector2(1.5f, -2), tables.DTMapDef[1].DefaultCameraPos);
        Assert.Equal(
            (5, 2, 0),
            (tables.DTFogArea[1].ConsumedCoin!.Num, tables.DTFogArea[1].ConsumedItem[0].Num, tables.DTFogArea[1].ConsumedItem[1].Num)
        );
        // The key in the source is only 200101; the name of the file is put in front of it. Each
        // language gets a file of its own.
        Assert.Equal("Item/200101\tDew\n", File.ReadAllText(Path.Combine(m_World.Output, "Texts/en.tsv")));
    }

    [Fact]
    public void WhatIsSaidAboutAFunctionFollowsItsLevel()
    {
        // Friends and Shop open at the same level, but only Friends is celebrated. Level 2 must
        // therefore list Friends alone, together with its guide.
        m_World.Write(
            "Tables/FunctionUnlock.json",
            """
            [
                { "ID": "Friends", "UnlockCondition": ["Level", null, null, 2], "celebrated": true, "guide": "ModelGuide_Friends" },
                { "ID": "Shop", "UnlockCondition": ["Level", null, null, 2] },
                { "ID": "Task", "UnlockCondition": ["Level", null, null, 1], "celebrated": true }
            ]
            """
        );
        // The levels say nothing about functions themselves; the packer adds that from the table
        // above.
        m_World.Write("Tables/PlayerLevel.json", """[{ "PlayerLevel": 1 }, { "PlayerLevel": 2 }]""");
        m_World.Write(
            "Tables/GrowthPath.json",
            """[{ "ID": 14, "FeatureIllustration": "Friends" }, { "ID": 15, "FeatureIllustration": "Fog", "Count": 120 }]"""
        );

        Assert.Empty(m_World.Pack());

        var tables = new Tables(file => File.ReadAllBytes(Path.Combine(m_World.Output, $"Assets/GameMain/ConfigTables/Json/{file}.json")));
        Assert.Equal([GameFunctionType.Task], tables.DTPlayerLevel[1].UnlockFunction);
        Assert.Equal([GameFunctionType.Friends], tables.DTPlayerLevel[2].UnlockFunction);
        Assert.Equal([GuideID.ModelGuide_Friends], tables.DTPlayerLevel[2].UnlockGuide);
        // The first row has no Count and gets 2, the level at which Friends opens. The second
        // brings its own 120 and keeps it.
        Assert.Equal([(2, 24), (120, 0)], tables.DTGrowthPath.DataList.Select(static row => (row.Count, row.SortID)));
    }

    /// <summary>
    /// Each row holds a file, its text and all the faults it must cause, placed as file, row and
    /// column. Levels are counted per BuildID: 0 has 1, 2 and 4, so 3 is missing, while 200101
    /// begins its own count. Of three celebrated functions at level 18 the third has no room, at
    /// level 19 the fifth of five. The unknown Tap_Create 200103 causes no fault of its own, unlike
    /// CombosObj1; the fixture's checks list that column under "open".
    /// </summary>
    [Theory]
    [InlineData(c_Item, """[{ "ID": 200101, "Colour": 1 }]""", "ItemDef.json:200101:Colour: there is no such column.")]
    [InlineData(
        c_Item,
        """[{ "ID": 200101, "W": "2", "H": 1.5 }]""",
        "ItemDef.json:200101:W: \"2\" is no int.",
        "ItemDef.json:200101:H: 1.5 is no int."
    )]
    [InlineData(
        "Tables/UnlimitPackList.json",
        """[{ "ID": 1, "TimeLimit": 0 }]""",
        "UnlimitPackList.json:1:TimeLimit: may be neither empty nor 0."
    )]
    [InlineData("Tables/FundReward.json", """[{ "ID": 1 }]""", "FundReward.json:1:UnlockConditions: may be neither empty nor 0.")]
    [InlineData(c_Item, """[{ "ID": 200101, "Quality": "Best" }]""", "ItemDef.json:200101:Quality: \"Best\" is no Quality.")]
    [InlineData(
        c_Item,
        """[{ "ID": 200101, "HarvesterCategories": 3 }]""",
        "ItemDef.json:200101:HarvesterCategories: 3 is no List<Categories>."
    )]
    [InlineData(c_Item, """[{ "ID": 200101, "KeyChain": 7 }]""", "ItemDef.json:200101:KeyChain: ChainConfig has no row 7.")]
    [InlineData(
        c_Item,
        """[{ "ID": 200101, "CombosObj1": 200102, "Tap_Create": 200103 }]""",
        "ItemDef.json:200101:CombosObj1: there is no thing 200102."
    )]
    [InlineData(c_Item, """[{ "ID": 200101 }, { "ID": 200101 }]""", "ItemDef.json:200101:ID: another row has 200101 already.")]
    [InlineData(
        c_Item,
        """[{ "ID": 200102 }]""",
        "ItemDef.json:200102:KeyName: there is no text 'Item/200102'.",
        "ItemDef.json:200102:Prefab: there is no 'Item/200102'."
    )]
    [InlineData(
        c_Item,
        """[{ "wiht": { "W": 2 }, "rows": [{ "ID": 200101 }, 5] }]""",
        "ItemDef.json:wiht: belongs into \"with\".",
        "ItemDef.json: a row is needed, not 5."
    )]
    [InlineData("Tables/MapDef.json", """[{ "Id": 1, "DefaultCameraPos": [1] }]""", "MapDef.json:1:DefaultCameraPos: [1] is no Vector2.")]
    [InlineData(
        "Tables/FogArea.json",
        """[{ "Id": 1, "ConsumedCoin": [1, 2, 3] }]""",
        "FogArea.json:1:ConsumedCoin: [1,2,3] is no ItemNumGroup."
    )]
    [InlineData(
        "Tables/TaskDef.json",
        """[{ "ID": 1, "TaskCondition": ["Prism", null, null, 1] }, { "ID": 2, "TaskCondition": ["Match", null, null, 1] }]""",
        "TaskDef.json:1:TaskCondition: nobody counts Prism."
    )]
    [InlineData(
        "Tables/TaskDef.json",
        """[{ "ID": 1, "TaskCondition": ["StageLandUnlock", 2, null, 1] }]""",
        "TaskDef.json:1:TaskCondition: nobody counts StageLandUnlock."
    )]
    [InlineData(
        "Tables/UIForm.json",
        """[{ "Id": 1, "AssetName": "a" }, { "Id": 2, "AssetName": "a" }]""",
        "UIForm.json:2:AssetName: another row has a already."
    )]
    [InlineData(
        "Tables/EntranceList.json",
        """[{ "ID": "Shop", "UIFormId": "ShopForm", "FormData": 5 }, { "ID": "Friends", "UIFormId": "FriendsForm" }]""",
        "EntranceList.json:Shop: a row of FunctionUnlock.json with this ID and EntranceId is needed to open it."
    )]
    [InlineData(
        "Tables/FunctionUnlock.json",
        """
            [
                { "with": { "UnlockCondition": ["Level", null, null, 18], "celebrated": true }, "rows": [{ "ID": "Shop" }, { "ID": "Friends" }, { "ID": "Task" }] },
                { "with": { "UnlockCondition": ["Level", null, null, 19], "celebrated": true }, "rows": [{ "ID": "Stage" }, { "ID": "Travel" }, { "ID": "Magnet" }, { "ID": "Weather" }, { "ID": "Train" }] }
            ]
            """,
        "FunctionUnlock.json:Task:celebrated: level 18 has no room for it.",
        "FunctionUnlock.json:Train:celebrated: level 19 has no room for it."
    )]
    [InlineData(
        "Tables/ClothItem.json",
        """[{ "ItemID": 1 }, { "ItemID": 2 }]""",
        "ClothItem.json:2:SuitID,Quality: another row has 0,0 already."
    )]
    [InlineData(
        "Tables/BuildLevel.json",
        """[{ "BuildID": 0, "Level": 1 }, { "BuildID": 200101, "Level": 1 }, { "BuildID": 0, "Level": 2 }, { "BuildID": 0, "Level": 4 }]""",
        "BuildLevel.json:0,4:Level: after 2 comes 3, not 4."
    )]
    [InlineData(
        "Tables/GlobalConstant.json",
        "[]",
        "GlobalConstant.json: exactly one row is needed.",
        "GlobalConstant.json: at least one row is needed."
    )]
    [InlineData(
        "Guides/First.json",
        """[{ "GuideID": "NewUser_1", "steps": [{ "isPlot": true, "PlotID": 5 }, { "Forced": true }, { "dir": 2 }] }]""",
        "Guides:NewUser_1:1: there is no story 5.",
        "Guides:NewUser_1:2: a forced step needs something to press.",
        "Guides:NewUser_1:3: the hole is on the left (-1), in the middle (0) or on the right (1)."
    )]
    [InlineData(c_Texts, c_TextHeader, "Item.tsv: at least one row is needed.")]
    [InlineData("Tables/Itemdef.json", "[]", "Itemdef.json: there is no such table.")]
    [InlineData(c_Map, "sign g { }\n.g.x", "GardenMap.txt:1,0: '.x' has no meaning.")]
    [InlineData(c_Map, "sign g { }\nitem 200101 4,4\n.g", "GardenMap.txt:4,4: something lies here, but there is no ground.")]
    [InlineData(c_Map, "sign g { \"Walkable\" }", "GardenMap.txt:line 1: 'sign g { \"Walkable\" }' can't be read.")]
    [InlineData(c_Texts, c_TextHeader + "1\tDew\t露\t露\t\n", "Item.tsv:1:ko: the text is missing.")]
    [InlineData(
        c_Texts,
        c_TextHeader + "1\t{0} of {1}\t{0}/{1}\t{0}/{1}\t{0}\n",
        "Item.tsv:1:ko: the placeholders are others than in Chinese."
    )]
    [InlineData(
        c_Texts,
        c_TextHeader + "1\tD\tew\t露\t露\t이슬\n",
        "Item.tsv:1: has more texts than there are languages; is there a stray tab?"
    )]
    [InlineData(c_Texts, c_TextHeader + "1\ta\ta\ta\ta\n1\ta\ta\ta\ta\n", "Item.tsv:1:key: another row has it already.")]
    public void EveryFaultIsToldWithItsPlace(string file, string text, params string[] problems)
    {
        // Replaces a file of the fixture or adds one. Everything else stays as it packs without
        // problems, so the faults come from this text alone.
        m_World.Write(file, text);

        // Both sides are sorted, so the order of the messages doesn't matter, but one too many or
        // too few fails. An empty GlobalConstant.json has two, as it breaks the rule of exactly
        // one row and is listed under "filled" as well.
        Assert.Equal(problems.Order(), m_World.Pack().Order());
        // The list is written only by Finish, which Pack leaves out after a fault, so its absence
        // shows that the output doesn't pass for complete.
        Assert.False(File.Exists(Path.Combine(m_World.Output, ResourceList.FileName)));
    }

    [Theory]
    [InlineData("[\n{ \"ID\" 200101 }]", "ItemDef.json:line 2: ")]
    [InlineData("""[{ "ID": 200101, "ID": 200102 }]""", "ItemDef.json: ")]
    public void WhatIsNoJsonIsToldWithItsLine(string text, string place)
    {
        m_World.Write(c_Item, text);
        // Only the start of the message is fixed, the rest may be worded freely. Single makes sure
        // that a file that can't be read causes one fault and no others in its wake.
        Assert.StartsWith(place, Assert.Single(m_World.Pack()));
    }
}
