/*
 * Checks how JSON tables become typed rows: how values are converted, how keys and further indexes
 * refuse duplicates, which place a ConfigException names, how rows print and when tables are
 * linked. Small examples go through Json as UTF-8 bytes into the constructor of one table, whose
 * second argument is null or a hook that gets the rows as they are read. Tests of references use a
 * whole Tables object instead, because a reference leads from a row of one table to a row of
 * another.
 */
using System.Text;
using Vantry.Config;

namespace Vantry.Tests.Config;

/// <summary>Reading tables, with small examples.</summary>
public sealed class TablesTest
{
    /// <summary>
    /// Columns are found by name, so neither their order nor an unknown column matters: the Id 7
    /// inside More does not replace the Id 3 of the row. Fractions of a whole-number column are cut
    /// toward zero, so 2.9 gives 2 and -2.9 gives -2, while Volume keeps its 0.5.
    /// </summary>
    [Theory]
    [InlineData("""{"Id":2.9,"AssetName":"a","Volume":1}""", "2 a 1")]
    [InlineData("""{"Id":-2.9,"AssetName":"a","Volume":0.5}""", "-2 a 0.5")]
    [InlineData("""{"Volume":1,"More":[{"Id":7}],"AssetName":"a","Id":3}""", "3 a 1")]
    public void Rows_read_by_name_and_drop_fractions(string row, string read)
    {
        var music = new DTMusic(Json($"[{row}]"), null).DataList[0];
        Assert.Equal(read, FormattableString.Invariant($"{music.Id} {music.AssetName} {music.Volume}"));
    }

    /// <summary>
    /// Rows count from 1, and a repeated key is told with its value, as in "row 2 (Id 1)". An empty
    /// column means that the row or the file as a whole is wrong: a number instead of a row, an
    /// object instead of a list, a list cut off, or a second list after the first.
    /// </summary>
    [Theory]
    [InlineData("""[{"Id":1,"AssetName":"a","Volume":1},{"Id":"5","AssetName":"a","Volume":1}]""", "row 2", "Id")]
    [InlineData("""[{"Id":1,"AssetName":null,"Volume":1}]""", "row 1", "AssetName")]
    [InlineData("""[{"Id":1,"AssetName":"a"}]""", "row 1", "Volume")]
    [InlineData("""[{"Id":1,"AssetName":"a","Volume":true}]""", "row 1", "Volume")]
    [InlineData("""[{"Id":1,"AssetName":"a","Volume":1},{"Id":1,"AssetName":"b","Volume":1}]""", "row 2 (Id 1)", "Id")]
    [InlineData("""[7]""", "row 1", "")]
    [InlineData("""{"Id":1}""", "", "")]
    [InlineData("""[{"Id":1,""", "", "")]
    [InlineData("""[{"Id":1,"AssetName":"a","Volume":1}] [{"Id":2,"AssetName":"b","Volume":1}]""", "", "")]
    [InlineData("""[{"Id":1,"AssetName":"\ud800","Volume":1}]""", "row 1 (Id 1)", "AssetName")]
    public void A_bad_row_names_its_place(string file, string row, string column)
    {
        var error = Assert.Throws<ConfigException>(() => new DTMusic(Json(file), null));
        Assert.Equal(("Music", column), (error.File, error.Column));
        Assert.Contains(row, error.Message, StringComparison.Ordinal);
    }

    /// <summary>Some editors save Chinese texts in other encodings.</summary>
    [Fact]
    public void A_text_in_another_encoding_is_named_like_any_mistake()
    {
        // Latin1 writes these two letters as the bytes D6 D0, which is a Chinese character in GBK
        // but no valid UTF-8, since D6 must be followed by a byte from 80 to BF. The Id stands
        // before them and is read first, so the error can name it.
        byte[] file = Encoding.Latin1.GetBytes("""[{"Id":1,"AssetName":"ÖÐ","Volume":1}]""");
        var error = Assert.Throws<ConfigException>(() => new DTMusic(file, null));
        Assert.Equal(("Music", "1 (Id 1)", "AssetName"), (error.File, error.Row, error.Column));
    }

    /// <summary>
    /// RewardList is a list of lists. The path goes down to Num when a value inside an entry is
    /// wrong, and stops at RewardList when a level of lists is missing or an entry is null.
    /// </summary>
    [Theory]
    [InlineData("""{"ID":7,"RewardList":[[{"ID":1,"Num":2,"Chance":3}],[{"ID":1,"Num":"2","Chance":3}]]}""", "RewardList.Num")]
    [InlineData("""{"ID":7,"RewardList":[{"ID":1,"Num":2,"Chance":3}]}""", "RewardList")]
    [InlineData("""{"ID":7,"RewardList":[[null]]}""", "RewardList")]
    public void What_is_wrong_inside_a_column_is_named_with_it(string row, string column)
    {
        var error = Assert.Throws<ConfigException>(() => new DTRewardGroup(Json($"[{row}]"), null));
        Assert.Equal(("RewardGroup", "1 (ID 7)", column), (error.File, error.Row, error.Column));
    }

    [Fact]
    public void The_hook_sees_each_row_when_its_key_is_accepted()
    {
        List<string> seen = [];
        // The whole JSON is built before the constructor runs and calls the hook, so seen.Count is
        // still 0 in each row.
        string Row(int id) => $$"""{"ID":{{id}},"WordA":"{{seen.Count}}"}""";
        // The second 5 repeats a key and ends the reading there: the hook has had 5 and -1, but
        // gets neither the duplicate nor the 9 after it.
        Assert.Throws<ConfigException>(() => new DTANickName(Json($"[{Row(5)},{Row(-1)},{Row(5)},{Row(9)}]"), row => seen.Add($"{row}")));
        Assert.Equal(["{ ID:5,WordA:0,}", "{ ID:-1,WordA:0,}"], seen);
    }

    [Fact]
    public void Pairs_of_columns_are_one_key()
    {
        string Slot(int id, int building) => $$"""{"ID":{{id}},"BuildID":{{building}},"UnlockCondition":1,"Icon":"","KeyDesc":""}""";
        var slots = new DTOrderBlock(Json($"[{Slot(1, 5003)},{Slot(2, 5003)}]"), null);
        // Get takes the building first and the ID second, so the same numbers the other way round
        // find nothing and give null.
        Assert.Equal(2, slots.Get(5003, 2)!.ID);
        Assert.Null(slots.Get(2, 5003));
        int seen = 0;
        // ID 1 may come again under building 2, and only the third row repeats the whole pair.
        // Unlike with a single key, the hook has already had the refused row, hence 3 and not 2.
        var error = Assert.Throws<ConfigException>(() => new DTOrderBlock(Json($"[{Slot(1, 1)},{Slot(1, 2)},{Slot(1, 1)}]"), _ => seen++));
        Assert.Equal(("3", "BuildID, ID", 3), (error.Row, error.Column, seen));
    }

    [Fact]
    public void Optional_columns_may_be_absent_and_enumerations_keep_any_number()
    {
        const string rest = """ "Icon":"","KeyName":"","EntranceId":0 """;
        // The first row has null for its condition, the second lacks the column, and the third
        // leaves out A and B inside it. The only 0 in rest is that of EntranceId, so Replace
        // changes nothing else.
        var rows = new DTFunctionUnlock(
            Json(
                $$"""
                [{"ID":1,"UnlockCondition":null,{{rest}}}, {"ID":2,{{rest.Replace(
                    "0",
                    "77777"
                )}}}, {"ID":3,"UnlockCondition":{"Condition":21,"C":5},{{rest}}}]
                """
            ),
            null
        );
        Assert.Null(rows.DataList[0].UnlockCondition);
        Assert.Equal(77777, (int)rows.DataList[1].EntranceId);
        var condition = rows.DataList[2].UnlockCondition!;
        // An absent A reads as null and not as 0, which is how HaveConditionParamA can tell the
        // two apart.
        Assert.Equal((Condition.Level, null, 5), (condition.Condition, condition.A, condition.C));
        Assert.False(condition.HaveConditionParamA || condition.HaveConditionParamB);
    }

    [Fact]
    public void A_second_index_refuses_what_is_there_already()
    {
        const string form =
            """{"Id":{0},"AssetName":"{1}","UIGroupName":"","AllowMultiInstance":false,"PauseCoveredUIForm":false,"CurrencyDisplay":[],"ScreenAdapterUnable":false,"Music":0,"OpenAudio":0,"CloseAudio":0,"SlapFaceOrderid":0,"MaskUnble":false,"MaskCloseUnble":false,"FullScreen":false}""";
        // The braces of the JSON itself would make string.Format throw, so the two places are
        // filled by Replace.
        string Form(int id, string name) => form.Replace("{0}", $"{id}").Replace("{1}", name);
        var forms = new DTUIForm(Json($"[{Form(1, "a")},{Form(2, "b")}]"), null);
        Assert.Equal(2, forms.GetByAssetName("b")!.Id);
        Assert.Null(forms.GetById(3));
        // The Ids 1 and 2 differ, so the first index takes both rows and the refusal comes from
        // the index by AssetName.
        var error = Assert.Throws<ConfigException>(() => new DTUIForm(Json($"[{Form(1, "a")},{Form(2, "a")}]"), null));
        Assert.Equal(("2", "AssetName"), (error.Row, error.Column));
    }

    /// <summary>Many tables of the game are still empty, so each is tested with a generated row.</summary>
    [Fact]
    public void Every_table_reads_rows_of_its_schema()
    {
        List<BeanBase> rows = [];
        // Each file is answered with one generated row, and one hook collects the rows of all
        // tables. The comparison below therefore also requires that tables are read in the order
        // of the schema.
        _ = new Tables(file => Json($"[{Content.FullRow(Schema.Tables.First(table => table.File == file).Row).ToJsonString()}]"), rows.Add);
        Assert.Equal(Schema.Tables.Select(table => table.Row), rows.Select(row => row.GetType().Name));
        Assert.All(
            rows,
            row =>
                Assert.StartsWith(
                    $"{{ {Schema.Row(row.GetType().Name).Columns[0].Field}:",
                    row.ToString(),
                    StringComparison.OrdinalIgnoreCase
                )
        );
    }

    /// <summary>
    /// Arguments of attributes must be constants, so these ids are fixed when the code is compiled.
    /// The numbers are written out here so that a changed id fails.
    /// </summary>
    [Theory]
    [InlineData(NumChanceGroup.__ID__, 1173965925)]
    [InlineData(DRUIForm.__ID__, 515966854)]
    [InlineData(DRChannelList.__ID__, 1165083347)]
    [InlineData(DRGlobalConstant.__ID__, 1259912341)]
    [InlineData(DRItemDef.__ID__, -1985427580)]
    public void Type_ids_are_those_of_the_names(int id, int expected) => Assert.Equal(expected, id);

    [Fact]
    public void Rows_print_their_columns()
    {
        // BuyProduct and ConsumedCoin are absent from the row and print nothing after their colon.
        // Entries of a list print like rows, with a comma after each column.
        Assert.Equal(
            "{ Id:3,UnlockCondition:Power,ConditionParam:,PreviousId:2,BuyProduct:,UnlockTime:0,ConsumedCoin:,ConsumedItem:[{ ID:1001,Num:3,},{ ID:2,Num:1,}],UnlockBuild:5,}",
            new DTFogArea(
                Json(
                    """
                    [{"Id":3,"UnlockCondition":1,"ConditionParam":"","PreviousId":2,"UnlockTime":0,"ConsumedItem":[{"ID":1001,"Num":3},{"ID":2,"Num":1}],"UnlockBuild":5}]
                    """
                ),
                null
            )[3].ToString()
        );
        // Parts of a vector print with two decimals: 1 becomes 1.00 and 2.5 becomes 2.50.
        Assert.Equal(
            "{ ID:1,Rank:(1.00, 2.50),Reward:0,}",
            new DTElevenMatchRank(Json("""[{"ID":1,"Rank":{"x":1,"y":2.5},"Reward":0}]"""), null)[1].ToString()
        );
        Assert.Contains("ProgressReward:[{ num:5,ID:6,}]", new DTGoalPlanType(
                Json(
                    """
                    [{"TableID":1,"GrandPrizeShow":0,"TaskPoint":0,"ProgressReward":[{"num":5,"ID":6}],"GrandPrizeReward":0,"TaskType":[],"Limit":0}]
                    """
                ),
                null
            )[1].ToString(), StringComparison.Ordinal);
    }

    [Fact]
    public void Layouts_are_read_for_whoever_asks()
    {
        const string cell =
            """{"CoordX":-3,"CoordY":4,"Underground":"","Margin":"","Tile":"","Decorate":"","DecorateEff":"","EntrancePrefeb":0,"Fog":"","FogAreaId":101,"Cloud":"","CloudAreaId":0,"ItemId":0,"CollectID":0,"IsFill":false,"IsGrey":false,"IsPierced":false,"Walkable":true,"HealingPoint":0,"FogAreaKeyhole":0,"FogAreaTarget":false}""";
        var tables = Content.Tables;
        var map = tables.ReadMap("Elsewhere", Json($"[{cell}]"));
        // The new map is linked to the rows of the tables that were asked to read it, and does not
        // take the place of their own DTMap.
        Assert.Same(tables.DTFogArea[101], map.Get(-3, 4)!.FogAreaId_Ref);
        Assert.NotSame(map, tables.DTMap);
        // The same cell twice repeats the coordinates, and the error carries the name given by the
        // caller.
        Assert.Equal("Elsewhere", Assert.Throws<ConfigException>(() => tables.ReadMap("Elsewhere", Json($"[{cell},{cell}]"))).File);
    }

    [Fact]
    public void References_are_there_only_when_every_table_is()
    {
        var files = Content.Files();
        var answers = new List<(string File, Action<ReadOnlyMemory<byte>> Take)>();
        var tables = new Tables();
        tables.LoadTable((file, take) => answers.Add((file, take)));
        Assert.Equal(Tables.Files, answers.Select(answer => answer.File));
        // Answers may come in any order. Reversed, the file asked for first is the one still
        // missing after the loop.
        answers.Reverse();
        foreach (var (file, take) in answers.Take(answers.Count - 1))
        {
            take(files(file));
        }

        // The rows of a table can be read as soon as its own file is taken, but references and the
        // dictionary by name stay null until the last file has come.
        Assert.Null(tables.DTItemDef[210101].KeyChain_Ref);
        Assert.Null(tables.DRStageFogAreaMergeDataMapsByName);
        answers[^1].Take(files(answers[^1].File));
        Assert.Same(tables.DTChainConfig[2101], tables.DTItemDef[210101].KeyChain_Ref);
        Assert.Equal(9, tables.DRStageFogAreaMergeDataMapsByName!.Count);
        Assert.Same(tables.DTStageFogArea101.DataMap, tables.DRStageFogAreaMergeDataMapsByName["DTStageFogArea101"]);
    }

    private static ReadOnlyMemory<byte> Json(string text) => Encoding.UTF8.GetBytes(text);
}
