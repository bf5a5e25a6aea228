/*
 * Checks web requests and the WebSocket client against a local test server or an address where no
 * answer comes. Network work goes on in other threads, but its results are handed out while frames
 * turn, so the tests wait with RunUntil. Each test collects what it is told as text in a list and
 * compares the whole list, which covers order, number and content in one go.
 */
using System.Net;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Text;

namespace Vantry.Tests.Engine;

public sealed class NetTest : EngineTest
{
    [Fact]
    public async Task Each_request_is_answered_once_and_carries_its_caller()
    {
        // A path for which the function gives null counts as a failed request.
        await using var server = await TestServer.Start(path => path == "/yes" ? "ok"u8.ToArray() : null);
        var web = Framework.Register(new WebRequestComponent(Events));
        List<string> answers = [];
        int failures = 0;
        web.Failed += (_, _) => failures++;
        Events.Subscribe(
            WebRequestSuccessEventArgs.EventId,
            (_, e) =>
                answers.Add(
                    $"{((WebRequestSuccessEventArgs)e).UserData} {Encoding.UTF8.GetString(((WebRequestSuccessEventArgs)e).Response)}"
                )
        );
        Events.Subscribe(WebRequestFailureEventArgs.EventId, (_, e) => answers.Add($"{((WebRequestFailureEventArgs)e).UserData} failed"));
        web.AddWebRequest(server.Address + "yes", "a");
        web.AddWebRequest(server.Address + "no", "b");
        // Nothing is expected to listen on this port, so the request fails without any server.
        web.AddWebRequest("http://127.0.0.1:9/", "c");
        await RunUntil(() => answers.Count >= 3);
        // Further frames give a second answer to the same request the chance to show up.
        RunFrames(10);
        Assert.Equal(["a ok", "b failed", "c failed"], answers);
        Assert.Equal(2, failures);
    }

    [Fact]
    public async Task A_request_ends_at_its_time_limit_and_tells_nobody_after_a_restart()
    {
        // Port 0 lets the system pick a free one. The listener lets clients connect but never
        // answers, so the time limit is what ends the request.
        using var mute = new TcpListener(IPAddress.Loopback, 0);
        mute.Start();
        string address = $"http://{mute.LocalEndpoint}/";
        var web = Framework.Register(new WebRequestComponent(Events) { TimeLimit = TimeSpan.FromSeconds(0.1) });
        int answers = 0;
        Events.Subscribe(WebRequestFailureEventArgs.EventId, (_, _) => answers++);
        web.AddWebRequest(address);
        await RunUntil(() => answers == 1);

        web.AddWebRequest(address);
        RunFrames(1);
        Framework.ShutDownComponents();
        // Subscribed after the shutdown, so a late report would be counted here even though the
        // event pool has been shut down.
        web.Failed += (_, _) => answers++;
        // Twice the time limit, so the abandoned request has had time to run out.
        await Task.Delay(200);
        RunFrames(2);
        Assert.Equal(1, answers);
    }

    [Fact]
    public async Task Messages_arrive_in_order_and_the_end_comes_last()
    {
        await using var server = await TestServer.Start(
            _ => null,
            async socket =>
            {
                byte[] buffer = new byte[100];
                // Sends back each message as it came and then closes with a code of its own.
                for (int i = 0; i < 20; i++)
                {
                    var got = await socket.ReceiveAsync(buffer, default);
                    await socket.SendAsync(buffer.AsMemory(0, got.Count), WebSocketMessageType.Binary, endOfMessage: true, default);
                }

                await socket.CloseAsync((WebSocketCloseStatus)4001, "enough", default);
            }
        );
        var (client, told) = Client();
        client.Opened += () =>
        {
            for (byte i = 0; i < 20; i++)
            {
                client.Send(new[] { i });
            }
        };
        // There is no connection yet, so Send refuses, and 99 must not turn up among the echoes.
        Assert.False(client.Send(new byte[] { 99 }));
        client.Connect(server.SocketAddress);
        // The complete list has 22 entries: open, twenty echoes and the close.
        await RunUntil(() => told.Count > 21);
        Assert.Equal(["open", .. Enumerable.Range(0, 20).Select(i => $"{i}"), "closed 4001 enough"], told);
    }

    [Fact]
    public async Task Closing_says_goodbye_and_hears_only_that()
    {
        WebSocketCloseStatus? heard = null;
        await using var server = await TestServer.Start(
            _ => null,
            async socket =>
            {
                await socket.SendAsync(new byte[] { 1 }, WebSocketMessageType.Binary, endOfMessage: true, default);
                // The client closes on the first message, so what arrives here is its close frame,
                // which sets CloseStatus.
                await socket.ReceiveAsync(new byte[1], default);
                heard = socket.CloseStatus;
                // Sent after the client has said goodbye; it must not be reported there.
                await socket.SendAsync(new byte[] { 2 }, WebSocketMessageType.Binary, endOfMessage: true, default);
                await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, "", default);
            }
        );
        var (client, told) = Client();
        client.Received += _ => client.Close();
        client.Connect(server.SocketAddress);
        await RunUntil(() => told.Count > 2);
        // The reason is empty, hence the space at the end.
        Assert.Equal(["open", "1", "closed 1000 "], told);
        Assert.Equal(WebSocketCloseStatus.NormalClosure, heard);
    }

    [Fact]
    public async Task A_connection_that_never_comes_about_fails_and_closes()
    {
        var (client, told) = Client();
        client.Connect("ws://127.0.0.1:9/?token=secret");
        var (dropped, nothing) = Client();
        dropped.Connect("ws://127.0.0.1:9/");
        // Disposed while still connecting, so neither a failure nor a close is reported for it.
        dropped.Dispose();
        await RunUntil(() => told.Count == 2);
        Assert.Equal("failed", told[0]);
        // 1006 is the standard code for a connection that ended without a close frame.
        Assert.StartsWith("closed 1006 ", told[1], StringComparison.Ordinal);
        Assert.DoesNotContain("secret", told[1], StringComparison.Ordinal);
        Assert.Empty(nothing);
    }

    /// <summary>
    /// Writes every event into one list, so that the order between different kinds of events can be
    /// checked too. Messages must have at least one byte, as the first is what gets recorded.
    /// </summary>
    private static (WebSocketClient Client, List<string> Told) Client()
    {
        List<string> told = [];
        var client = new WebSocketClient();
        client.Opened += () => told.Add("open");
        client.Received += bytes => told.Add($"{bytes[0]}");
        client.Failed += _ => told.Add("failed");
        client.Closed += (code, reason) => told.Add($"closed {code} {reason}");
        return (client, told);
    }
}
