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
        Assert.DoesNotContain("hid", Assert.Single(Errors), StringComparison.Ordinal);
    }
}
