using System.Text;
using Vantry.Config;

namespace Vantry.Tests.Config;

/// <summary>How tables are read, on small ones.</summary>
public sealed class TablesTest
{
    [Theory]
    [InlineData("""{"Id":2.9,"AssetName":"a","Volume":1}""", "2 a 1")]
    [InlineData("""{"Id":-2.9,"AssetName":"a","Volume":0.5}""", "-2 a 0.5")]
    [InlineData("""{"Volume":1,"More":[{"Id":7}],"AssetName":"a","Id":3}""", "3 a 1")]
    public void Rows_read_by_name_and_drop_fractions(string row, string read)
    {
        var music = new DTMusic(Json($"[{row}]"), null).DataList[0];
        Assert.Equal(read, FormattableString.Invariant($"{music.Id} {music.AssetName} {music.Volume}"));
    }

    [Theory]
    [InlineData("""[{"Id":1,"AssetName":"a","Volume":1},{"Id":"5","AssetName":"a","Volume":1}]""", "row 2", "Id")]
    [InlineData("""[{"Id":1,"AssetName":null,"Volume":1}]""", "row 1", "AssetName")]
    [InlineData("""[{"Id":1,"AssetName":"a"}]""", "row 1", "Volume")]
    [InlineData("""[{"Id":1,"AssetName":"a","Volume":true}]""", "row 1", "Volume")]
    [InlineData("""[{"Id":1,"AssetName":"a","Volume":1},{"Id":1,"AssetName":"b","Volume":1}]""", "row 2", "")]
    [InlineData("""[7]""", "row 1", "")]
    [InlineData("""{"Id":1}""", "", "")]
    [InlineData("""[{"Id":1,""", "", "")]
    public void A_bad_row_names_its_place(string file, string row, string column)
    {
        var error = Assert.Throws<ConfigException>(() => new DTMusic(Json(file), null));
        Assert.Equal(("Music", column), (error.File, error.Column));
        Assert.Contains(row, error.Message, StringComparison.Ordinal);
    }

    [Fact]
    public void Optional_columns_may_be_absent_and_enumerations_keep_any_number()
    {
        const string rest = """ "Icon":"","KeyName":"","EntranceId":0 """;
        var rows = new DTFunctionUnlock(Json($$"""
            [{"ID":1,"UnlockCondition":null,{{rest}}}, {"ID":2,{{rest.Replace("0", "77777")}}}, {"ID":3,"UnlockCondition":{"Condition":21,"C":5},{{rest}}}]
            """), null);
        Assert.Null(rows.DataList[0].UnlockCondition);
        Assert.Equal(77777, (int)rows.DataList[1].EntranceId);
        var condition = rows.DataList[2].UnlockCondition!;
        Assert.Equal((Condition.Level, null, 5), (condition.Condition, condition.A, condition.C));
        Assert.False(condition.HaveConditionParamA || condition.HaveConditionParamB);
    }

    [Fact]
    public void A_second_index_refuses_what_is_there_already()
    {
        const string form = """{"Id":{0},"AssetName":"{1}","UIGroupName":"","AllowMultiInstance":false,"PauseCoveredUIForm":false,"CurrencyDisplay":[],"ScreenAdapterUnable":false,"Music":0,"OpenAudio":0,"CloseAudio":0,"SlapFaceOrderid":0,"MaskUnble":false,"MaskCloseUnble":false,"FullScreen":false}""";
        string Form(int id, string name) => form.Replace("{0}", $"{id}").Replace("{1}", name);
        var forms = new DTUIForm(Json($"[{Form(1, "a")},{Form(2, "b")}]"), null);
        Assert.Equal(2, forms.GetByAssetName("b")!.Id);
        Assert.Null(forms.GetById(3));
        var error = Assert.Throws<ConfigException>(() => new DTUIForm(Json($"[{Form(1, "a")},{Form(2, "a")}]"), null));
        Assert.Equal("AssetName", error.Column);
    }

    [Theory]
    [InlineData(NumChanceGroup.__ID__, 1173965925)]
    [InlineData(DRUIForm.__ID__, 515966854)]
    [InlineData(DRChannelList.__ID__, 1165083347)]
    public void Type_ids_are_those_of_the_names(int id, int expected) => Assert.Equal(expected, id);

    [Fact]
    public void References_are_there_only_when_every_table_is()
    {
        var files = Content.Files();
        var answers = new List<(string File, Action<ReadOnlyMemory<byte>> Take)>();
        var tables = new Tables();
        tables.LoadTable((file, take) => answers.Add((file, take)));
        Assert.Equal(Tables.Files, answers.Select(answer => answer.File));
        answers.Reverse();
        foreach (var (file, take) in answers.Take(answers.Count - 1))
        {
            take(files(file));
        }
        Assert.Null(tables.DTItemDef[210101].KeyChain_Ref);
        Assert.Null(tables.DRStageFogAreaMergeDataMapsByName);
        answers[^1].Take(files(answers[^1].File));
        Assert.Same(tables.DTChainConfig[2101], tables.DTItemDef[210101].KeyChain_Ref);
        Assert.Equal(9, tables.DRStageFogAreaMergeDataMapsByName!.Count);
        Assert.Same(tables.DTStageFogArea101.DataMap, tables.DRStageFogAreaMergeDataMapsByName["DTStageFogArea101"]);
    }

    private static ReadOnlyMemory<byte> Json(string text) => Encoding.UTF8.GetBytes(text);
}
