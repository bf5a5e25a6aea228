/*
 * Gives the reader of server rows a row that is a bare array, and expects no rows back and one
 * fault for each value.
 */
using Vantry.Config;

namespace Vantry.Tests.Config;

public sealed class ServerRowsTest
{
    [Fact]
    public void A_row_that_names_no_columns_is_told_with_its_file()
    {
        List<string> faults = [];
        Assert.Empty(new ServerRows((place, fault) => faults.Add($"{place}: {fault}")).Read<Letter>("[[400003, 1]]"));
        Assert.Equal(["Letters: 400003 is no row: name its columns.", "Letters: 1 is no row: name its columns."], faults);
    }
}
