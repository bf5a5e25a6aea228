using System.Net.WebSockets;
using System.Text;

namespace Vantry.Tests.Engine;

public sealed class NetTest : EngineTest
{
    [Fact]
    public async Task Each_request_is_answered_once_and_carries_its_caller()
    {
        await using var server = await TestServer.Start(path => path == "/yes" ? "ok"u8.ToArray() : null);
        var web = Framework.Register(new WebRequestComponent(Events));
        List<string> answers = [];
        int failures = 0;
        web.Failed += _ => failures++;
        Events.Subscribe(WebRequestSuccessEventArgs.EventId, (_, e) => answers.Add($"{((WebRequestSuccessEventArgs)e).UserData} {Encoding.UTF8.GetString(((WebRequestSuccessEventArgs)e).Response)}"));
        Events.Subscribe(WebRequestFailureEventArgs.EventId, (_, e) => answers.Add($"{((WebRequestFailureEventArgs)e).UserData} failed"));
        web.AddWebRequest(server.Address + "yes", "a");
        web.AddWebRequest(server.Address + "no", "b");
        web.AddWebRequest("http://127.0.0.1:9/", "c");
        await Until(() => answers.Count >= 3);
        Frames(10);
        Assert.Equal(["a ok", "b failed", "c failed"], answers);
        Assert.Equal(2, failures);
    }

    [Fact]
    public async Task Messages_arrive_in_order_and_the_end_comes_last()
    {
        await using var server = await TestServer.Start(_ => null, async socket =>
        {
            byte[] buffer = new byte[100];
            for (int i = 0; i < 20; i++)
            {
                var got = await socket.ReceiveAsync(buffer, default);
                await socket.SendAsync(buffer.AsMemory(0, got.Count), WebSocketMessageType.Binary, true, default);
            }
            await socket.CloseAsync((WebSocketCloseStatus)4001, "", default);
        });
        List<string> told = [];
        var client = new WebSocketClient();
        client.Opened += () =>
        {
            told.Add("open");
            for (byte i = 0; i < 20; i++)
            {
                client.Send(new[] { i });
            }
        };
        client.Received += bytes => told.Add($"{bytes[0]}");
        client.Closed += code => told.Add($"closed {code}");
        Assert.False(client.Send(new byte[] { 99 }));
        client.Connect(server.Address.Replace("http", "ws", StringComparison.Ordinal));
        await Until(() => told.Count > 21);
        Assert.Equal(["open", .. Enumerable.Range(0, 20).Select(i => $"{i}"), "closed 4001"], told);
    }

    [Fact]
    public async Task A_connection_that_never_comes_about_fails_and_closes()
    {
        List<string> told = [];
        var client = new WebSocketClient();
        client.Failed += message => told.Add(message.Contains("secret", StringComparison.Ordinal) ? "leak" : "failed");
        client.Closed += code => told.Add($"closed {code}");
        client.Connect("ws://127.0.0.1:9/?token=secret");
        await Until(() => told.Count == 2);
        Assert.Equal(["failed", "closed 1006"], told);
    }

    private static async Task Until(Func<bool> condition)
    {
        for (int i = 0; i < 500 && !condition(); i++)
        {
            await Task.Delay(10);
            Frames(1);
        }
        Assert.True(condition());
    }
}
