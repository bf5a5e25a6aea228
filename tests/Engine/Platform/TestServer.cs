using Microsoft.AspNetCore.Builder;
using Microsoft.Extensions.Logging;

namespace Vantry.Tests.Engine;

/// <summary>An HTTP server on a free loopback port that answers as the test says.</summary>
internal sealed class TestServer(WebApplication app) : IAsyncDisposable
{
    public string Address => app.Urls.First() + "/";
    public string SocketAddress => "ws" + Address["http".Length..];

    /// <param name="answer">The bytes for a path, or null for 404.</param>
    /// <param name="socket">Talks to a client that opened a WebSocket.</param>
    public static async Task<TestServer> Start(Func<string, byte[]?> answer, Func<System.Net.WebSockets.WebSocket, Task>? socket = null)
    {
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        var app = builder.Build();
        app.Urls.Add("http://127.0.0.1:0");
        app.UseWebSockets();
        app.Run(async context =>
        {
            if (socket != null && context.WebSockets.IsWebSocketRequest)
            {
                using var open = await context.WebSockets.AcceptWebSocketAsync();
                await socket(open);
                return;
            }

            byte[]? bytes = answer(context.Request.Path.Value!);
            context.Response.StatusCode = bytes == null ? 404 : 200;
            await context.Response.Body.WriteAsync(bytes ?? []);
        });
        await app.StartAsync();
        return new TestServer(app);
    }

    public ValueTask DisposeAsync() => app.DisposeAsync();
}
