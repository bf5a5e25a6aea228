/*
 * Checks what the game writes to analytics.jsonl after a login, two advert results and two payment
 * results. Each line there is one JSON event, and the test finds events by name or, through
 * Having, by a property they carry.
 */
using System.Text.Json.Nodes;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class AnalyticsTest : PlayTest
{
    [Fact]
    public void Events_tell_who_did_what_and_only_success_counts()
    {
        EnterIsland();
        // Both results are sent, yet a single line may carry Total_AdNum, the one for "succeed".
        ThinkingAnalyticsMgr.AdsResult("7", "succeed");
        ThinkingAnalyticsMgr.AdsResult("7", "fail");
        var order = new OrderPayInfo(new OrderCreateInfo(-1, PaySource.Pay)) { orderId = "A1", payAmount = 6 };
        ThinkingAnalyticsMgr.PayResult("", order, "Success");
        // An outcome other than "Success" still gives a line with PayAmount, hence two pay methods
        // below, but no second First_PayTime.
        ThinkingAnalyticsMgr.PayResult("", order, "Succss");

        var lines = File.ReadLines(Path.Combine(DataFolder.Root, "analytics.jsonl")).Select(static line => JsonNode.Parse(line)!).ToList();
        var login = Assert.Single(lines, static line => (string?)line["name"] == "UserLogin");
        Assert.Equal($"{AccountCtrl.Instance.UserId}", (string?)login["account"]);
        Assert.Equal(15, login["player"]!.AsObject().Count);
        Assert.Single(lines, static line => (string?)line["name"] == "UserRegister");
        Assert.Single(lines, static line => (string?)line["name"] == "MainMap");
        Assert.Equal("base_channel", (string?)Assert.Single(Having("Channel"))["properties"]!["Channel"]);
        Assert.Equal("user_add", (string?)Assert.Single(Having("Total_AdNum"))["type"]);
        Assert.Equal("user_set_once", (string?)Assert.Single(Having("First_PayTime"))["type"]);
        Assert.Equal(["Android_WX", "Android_WX"], Having("PayAmount").Select(static line => (string?)line["properties"]!["PayMethod"]));

        // Needs a properties object in every line, or the lookup throws.
        IEnumerable<JsonNode> Having(string property) => lines.Where(line => line["properties"]!.AsObject().ContainsKey(property));
    }
}
