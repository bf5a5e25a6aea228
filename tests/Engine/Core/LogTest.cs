/*
 * Checks that the log keeps secrets out of its lines and outlives a console that can't be written
 * to; the lines are read from Errors of the base class.
 */
namespace Vantry.Tests.Engine;

public sealed class LogTest : EngineTest
{
    [Theory]
    [InlineData("Connecting to ws://host/ws/?token=hidden&v=2")]
    [InlineData("""{"account":"mia","password":"hid\"den, hidden","code":1}""")]
    [InlineData("Token: hidden")]
    [InlineData("passwd = 'hidden hidden'")]
    public void Secrets_never_reach_a_log(string message)
    {
        Log.Warning(message);
        // Every secret begins with hid. A mask that stopped at the escaped quote in the password
        // would leave "den, hidden" behind and fail here.
        Assert.DoesNotContain("hid", Assert.Single(Errors), StringComparison.Ordinal);
    }

    [Fact]
    public void A_console_that_goes_to_a_full_disk_ends_nothing()
    {
        var console = Console.Error;
        Console.SetError(new FullDisk());
        try
        {
            Log.Error("…");
        }
        finally
        {
            Console.SetError(console);
        }
    }

    private sealed class FullDisk : StringWriter
    {
        public override void WriteLine(string? value) => throw new IOException("No space left on device");
    }
}
