using System.Collections.Concurrent;
using System.Net;
using System.Security.Cryptography;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.FileProviders;

namespace Vantry.Server;

/// <summary>The game server: answers web requests, serves files, logs players in and keeps a connection to each. It listens to this machine only.</summary>
public sealed partial class GameServer : IAsyncDisposable
{
    private const string c_Version = "1.0.0";
    private const int c_MaxRequestBytes = 1 << 16;
    private static readonly System.Text.Json.JsonSerializerOptions s_JsonOptions = new();
    private readonly WebApplication m_App;
    private readonly PlayerDatabase m_Database;

    // Players who have logged in since this server started, and so have its current content.
    private readonly ConcurrentDictionary<int, bool> m_Entered = [];
    private string m_Version = "";

    private GameServer(WebApplication app, PlayerDatabase database)
    {
        m_App = app;
        m_Database = database;
        People = new People(database);
    }

    internal People People { get; }

    /// <summary>The server's address, ending with a slash.</summary>
    public string Url { get; private set; } = "";

    /// <summary>Whether players go on as at the last start, because what was saved since then can't be read any more.</summary>
    public bool IsRestored => m_Database.IsRestored;

    /// <param name="content">The folder with the game's packed files.</param>
    /// <param name="database">The file with the players' accounts.</param>
    /// <param name="port">0 takes any free port.</param>
    /// <param name="isDebug">Whether players may use the debug commands.</param>
    public static async Task<GameServer> Start(string content, string database, int port = 0, bool isDebug = false)
    {
        World.IsDebug = isDebug;
        World.Load(content);
        Adverts.Forget();
        ServerLog.Reset();
        // Other builders read settings from the current folder, and watch everything below it.
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.Services.AddRoutingCore();
        builder
            .WebHost.UseKestrelCore()
            .ConfigureKestrel(options =>
            {
                options.Listen(IPAddress.Loopback, port);
                options.Limits.MaxRequestBodySize = c_MaxRequestBytes;
            });
        var server = new GameServer(builder.Build(), new PlayerDatabase(database));
        try
        {
            await server.People.RunStartHandlers();
            // The version has two parts for the program and one for the content.
            int contentVersion = VersionOf(File.ReadAllBytes(Path.Combine(content, "resources.json"))) >> 12;
            server.m_Version = $"{Version.Parse(c_Version).ToString(2)}.{contentVersion}";
            server.AddMiddleware(content);
            server.MapEndpoints(content);
            await server.m_App.StartAsync();
        }
        catch
        {
            await server.DisposeAsync();
            throw;
        }

        server.Url = server.m_App.Urls.First().TrimEnd('/') + "/";
        return server;
    }

    public async ValueTask DisposeAsync()
    {
        foreach (var connection in People.Connected.Values)
        {
            connection.End();
        }

        await m_App.StopAsync();
        await m_App.DisposeAsync();
        await People.Flush();
        m_Database.Dispose();
    }

    private void AddMiddleware(string content)
    {
        // Logs exceptions, which would otherwise go unnoticed.
        m_App.Use(
            static async (context, next) =>
            {
                try
                {
                    await next(context);
                }
                catch (Exception error) when (!context.RequestAborted.IsCancellationRequested)
                {
                    ServerLog.Write($"{context.Request.Path}", error);
                    throw;
                }
            }
        );
        m_App.UseWebSockets();
        // The file provider never leaves its folder, whatever the path says.
        m_App.UseStaticFiles(
            new StaticFileOptions
            {
                FileProvider = new PhysicalFileProvider(Path.GetFullPath(content)),
                RequestPath = "/content",
                ServeUnknownFileTypes = true,
            }
        );
    }

    private void MapEndpoints(string content)
    {
        foreach (string path in (ReadOnlySpan<string>)["/package.json", "/Version.txt"])
        {
            m_App.MapGet(
                path,
                (RequestDelegate)(context => Json(BuildVersionInfo(content, $"http://{context.Request.Host}/")).ExecuteAsync(context))
            );
        }

        MapPost(
            "user/commonSetting",
            _ => Ok(new { antiAddictionStatus = MinorProtection.IsOn ? 1 : 0, gameStatus = m_ClosedFor == null ? 1 : 0 })
        );
        MapPost("user/getSystemTime", static _ => Ok(World.Now));
        MapPost("user/getQuickUser", form => Login(form, static _ => Task.FromResult<object>(new { })));
        MapPost("user/login", form => Login(form, id => Enter(id, form["language"].ToString())));
        MapPost("user/censorText", Censor);
        MapPost(
            "user/authentication",
            form => Identify(form, player => MinorProtection.VerifyIdentity(player, form["name"].ToString(), form["idNum"].ToString()))
        );
        MapPost("user/getAuthenticationInfo", form => Identify(form, static _ => { }));
        MapPost("quick/quickChatMsgPush/{gameId}", TakePayment);
        MapPost("advert/show", Advertise);
        MapPost("gameExpand/getAnnouncementInfo", GetNews);
        MapPost("gameExpand/getMaintenanceAnnouncementInfo", form => Ok(MaintenanceNotices(form["language"].ToString())));
        m_App.MapWhen(static context => context.Request.Path.StartsWithSegments("/ws"), branch => branch.Run(Connect));
    }

    private void MapPost(string path, Func<IFormCollection, IResult> answer) => MapPost(path, form => Task.FromResult(answer(form)));

    // A RequestDelegate, because typed handlers would be compiled at each start.
    private void MapPost(string path, Func<IFormCollection, Task<IResult>> answer) =>
        m_App.MapPost(
            "/v1/" + path,
            (RequestDelegate)(
                async context =>
                {
                    var result = await answer(await Read(context.Request));
                    await result.ExecuteAsync(context);
                }
            )
        );

    private async Task<IResult> GetNews(IFormCollection form)
    {
        string language = form["language"].ToString();
        object[] letters = News.LettersTo(null, language);
        await ChangePlayer(m_Database.FindByToken(form["token"].ToString()), player => letters = News.LettersTo(player, language));
        return Ok(letters);
    }

    /// <param name="url">The address under which the client has found the server.</param>
    private object BuildVersionInfo(string content, string url)
    {
        byte[] list = File.ReadAllBytes(Path.Combine(content, "resources.json"));
        int hashCode = BitConverter.ToInt32(SHA256.HashData(list));
        return new
        {
            Version = m_Version,
            GameId = "3",
            IsOpenTestView = IsForTesters,
            CDNUrl = url,
            SocketUrl = "ws" + url["http".Length..],
            HttpUrl = url,
            ForceUpdateGame = false,
            LatestGameVersion = c_Version,
            InternalGameVersion = 1,
            InternalResourceVersion = VersionOf(list),
            UpdatePrefixUri = url + "content/",
            VersionListLength = list.Length,
            VersionListHashCode = hashCode,
            VersionListCompressedLength = list.Length,
            VersionListCompressedHashCode = hashCode,
        };
    }

    // The list of files begins with its version; the client is told its first seven hexadecimal digits.
    private static int VersionOf(byte[] list) =>
        Convert.ToInt32(System.Text.Encoding.ASCII.GetString(list, "{\"Version\":\"".Length, 7), 16);

    // Results.Json would otherwise change the names of properties to camel case.
    private static IResult Json(object value) => Results.Json(value, s_JsonOptions);

    private static IResult Ok(object data) =>
        Json(
            new
            {
                code = 200,
                msg = "",
                data,
            }
        );

    private static IResult InvalidCredentials() =>
        Json(new { code = Refusal.LoggedOut, msg = "The account and its secret don't belong together." });

    private IResult Censor(IFormCollection form) =>
        m_Database.FindByToken(form["token"].ToString()) == 0
            ? InvalidCredentials()
            : Ok(new { result = World.IsDecent(form["text"].ToString()) });

    private IResult Advertise(IFormCollection form)
    {
        int id = m_Database.FindByToken(form["token"].ToString());
        if (id == 0)
        {
            return InvalidCredentials();
        }

        int seconds = Adverts.Show(id, form["placement"].ToString());
        return seconds > 0 ? Ok(new { seconds }) : Json(new { code = Refusal.NotNow, msg = "There is no advert for this placement." });
    }

    private async Task<IResult> Identify(IFormCollection form, Action<Player> change)
    {
        int id = m_Database.FindByToken(form["token"].ToString());
        MinorProtection.Status? status = null;
        await ChangePlayer(
            id,
            player =>
            {
                change(player);
                status = MinorProtection.StatusOf(player);
            }
        );
        return status == null ? InvalidCredentials() : Ok(status);
    }

    // Called by the payment service with an order and the price that was paid.
    private async Task<IResult> TakePayment(IFormCollection form)
    {
        string order = form["cpOrderID"].ToString();
        bool isPaid = false;
        if (float.TryParse(form["amount"].ToString(), System.Globalization.CultureInfo.InvariantCulture, out float amount))
        {
            await ChangePlayer(Orders.BuyerOf(order), player => isPaid = Orders.MarkAsPaid(player, order, amount));
        }

        return isPaid ? Ok(new { }) : Json(new { code = Refusal.Mismatch, msg = "There is no such order." });
    }

    /// <summary>Changes a player, whether connected or not.</summary>
    private async Task ChangePlayer(int id, Action<Player> change)
    {
        // The town has a record, too, with the id 0, which also stands for an unknown token.
        if (id > 0 && m_Database.Has(id))
        {
            await People.RunTransaction(
                id,
                player =>
                {
                    change(player);
                    return true;
                }
            );
        }
    }

    private async Task<IResult> Login(IFormCollection form, Func<int, Task<object>> answer)
    {
        string channel = form["channelUid"].ToString();
        string secret = form["token"].ToString();
        if (channel.Length is 0 or >= 100 || secret.Length is <= 15 or >= 200)
        {
            return InvalidCredentials();
        }

        try
        {
            int id = m_Database.Login(channel, secret);
            if (id == 0)
            {
                return InvalidCredentials();
            }

            return await IsClosedTo(id) ? Json(new { code = Refusal.Closed, msg = "The server is closed." }) : Ok(await answer(id));
        }
        catch (Exception error) when (error is Refused || PlayerDatabase.IsDiskError(error))
        {
            ServerLog.Write("Login", error);
            return Json(new { code = (error as Refused)?.Code ?? Refusal.NotWritten, msg = error.Message });
        }
    }

    // A request without a form, or with a broken one, counts as an empty form.
    private static async Task<IFormCollection> Read(HttpRequest request)
    {
        try
        {
            return request.HasFormContentType ? await request.ReadFormAsync() : FormCollection.Empty;
        }
        catch (Exception error) when (error is IOException or InvalidDataException)
        {
            return FormCollection.Empty;
        }
    }

    private Task<object> Enter(int id, string language)
    {
        string token = m_Database.NewToken(id);
        // A connection that is still open belongs to the token before, which no longer counts.
        People.Connected.GetValueOrDefault(id)?.Dismiss(Refusal.PlaysElsewhere);
        m_Entered[id] = true;
        return People.RunTransaction<object>(
            id,
            player =>
            {
                var data = player.Data;
                int lastLoginAt = data.LastLoginAt;
                int now = World.Now;
                data.LastLoginAt = now;
                data.RegisteredAt = World.CapAtNow(data.RegisteredAt);
                data.Language = World.LanguageOf(language);
                var status = MinorProtection.StatusOf(player);
                return new
                {
                    userId = id,
                    token,
                    lastLoginAt,
                    nickName = data.NickName,
                    status.verifyStatus,
                    status.userAntiAddictionStatus,
                    status.messageCode,
                    funcTag = World.FuncTagOf(player),
                };
            }
        );
    }

    private async Task Connect(HttpContext context)
    {
        string token = context.Request.Query["token"].ToString();
        int id = m_Database.FindByToken(token);
        if (!context.WebSockets.IsWebSocketRequest || id == 0)
        {
            context.Response.StatusCode = StatusCodes.Status401Unauthorized;
            return;
        }

        var connection = new PlayerConnection(People, id, context.RequestAborted);
        People.AddConnection(id, connection);
        try
        {
            // The player may have logged in elsewhere since the request began.
            if (
                m_Database.FindByToken(token) == id
                && (!MinorProtection.IsOn || await People.RunTransaction(id, static player => MinorProtection.StatusOf(player).MayPlay()))
            )
            {
                using var socket = await context.WebSockets.AcceptWebSocketAsync();
                if (await IsClosedTo(id))
                {
                    // A player who only lost the connection is told the reason, like those who were connected when the server closed.
                    connection.Dismiss(Refusal.Repairs);
                }
                else if (!m_Entered.ContainsKey(id))
                {
                    // The client may still show the content of another server, or of this one before its restart.
                    connection.Push(new User.S_SETTING_RESOURCE_VERSION_PUSH { Version = m_Version }, Task.CompletedTask);
                }

                await connection.Run(socket, context.Abort);
            }
        }
        catch (Exception error) when (error is OperationCanceledException or System.Net.WebSockets.WebSocketException or IOException)
        {
            // The player has closed the connection.
        }
        finally
        {
            People.RemoveConnection(id, connection);
        }
    }
}
