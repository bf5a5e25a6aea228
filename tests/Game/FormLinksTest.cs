using Vantry.Config;
using Vantry.Game;
using Vantry.Tests.Config;

namespace Vantry.Tests.Game;

/// <summary>What the tables lead to is there: nobody is sent to a form that hasn't been built.</summary>
public sealed class FormLinksTest
{
    private const int c_Never = 99;

    private static Tables Tables => Content.Tables;

    [Fact]
    public void Every_form_in_the_tables_has_its_class() =>
        Assert.Empty(Tables.DTUIForm.DataList.Where(static row => !IsForm(row.AssetName)).Select(static row => row.AssetName));

    [Fact]
    public void Every_button_and_every_jump_leads_to_a_form()
    {
        var entrances = Tables
            .DTEntranceList.DataList.Where(static row => row.UIFormId != UIFormId.None)
            .Select(static row => ($"{row.ID}", (int)row.UIFormId));
        var jumps = Tables
            .DTChannelList.DataList.Where(static row => row.JumpInterface.Count > 0)
            .Select(static row => ($"{row.ID}", row.JumpInterface[0]));
        Assert.Empty(
            entrances.Concat(jumps).Where(static way => Tables.DTUIForm.GetById(way.Item2) == null).Select(static way => way.Item1)
        );
    }

    [Fact]
    public void Every_function_that_opens_has_its_button() =>
        Assert.Empty(
            Tables
                .DTFunctionUnlock.DataList.Where(static row =>
                    row.UnlockCondition?.C != c_Never
                    && row.EntranceId != GameFunctionType.None
                    && Tables.DTEntranceList.DataList.All(way => way.ID != row.EntranceId)
                )
                .Select(static row => row.ID)
        );

    private static bool IsForm(string name) => GameStart.Types.Any(type => type.Name == name && type.IsSubclassOf(typeof(UGuiForm)));
}
