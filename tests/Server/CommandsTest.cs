/*
 * Runs staff commands against a real game server and checks what connected players notice of them:
 * pushes, error codes, login results and the public notice. xUnit makes a new instance for each
 * test, so InitializeAsync and DisposeAsync give each one its own server and database in a
 * temporary folder. Most tests bring players in with Enter, type a line with RunCommand, and then
 * read the answer, a push or the penalty that Penalty asks for. The log test needs no player and
 * listens to the static event of ServerLog instead.
 */
using GameExpand;
using User;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The commands that testers type on a server.</summary>
public sealed class CommandsTest : IAsyncLifetime
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry-commands").FullName;
    private GameServer m_Server = null!;

    public async Task InitializeAsync()
    {
        TestTime.Reset();
        m_Server = await GameServer.Start(ContentFolder.Path, Path.Combine(m_Folder, "server.db"));
    }

    public async Task DisposeAsync()
    {
        // The server goes first, since its database lies in the folder that is deleted next and
        // may still be open until then.
        await m_Server.DisposeAsync();
        Directory.Delete(m_Folder, recursive: true);
    }

    [Fact]
    public async Task While_the_server_is_closed_only_staff_plays()
    {
        using var player = await Enter("player");
        using var staff = await Enter("staff");
        // The id is known only after the login in Enter, and the rank has to be given before the
        // server closes, or this player would be shut out too.
        await m_Server.RunCommand($"staff {staff.UserId}");
        await m_Server.RunCommand("close Back at noon.");
        Assert.Equal(Refusal.Repairs, (await player.WaitForPush<S_USER_REMIND>()).MessageCode);
        // Somebody who connects while the server is closed is told at once, without asking for
        // anything.
        using var back = player.CreateSecondClient();
        await back.Connect();
        Assert.Equal(Refusal.Repairs, (await back.WaitForPush<S_USER_REMIND>()).MessageCode);
        Assert.Equal(Refusal.Closed, await player.Login());
        Assert.Equal(0, (await staff.Ask<S_USER_HEARTBEAT>(new C_USER_HEARTBEAT())).Error);
        Assert.Equal(200, await staff.Login());
        using var http = new HttpClient();
        // The notice is read over plain HTTP without a login, so those who can't log in still see
        // the text typed after "close".
        using var notice = await http.PostAsync(m_Server.Url + "v1/gameExpand/getMaintenanceAnnouncementInfo", null);
        Assert.Contains("Back at noon.", await notice.Content.ReadAsStringAsync(), StringComparison.Ordinal);
        await m_Server.RunCommand("open");
        Assert.Equal(200, await player.Login());
    }

    [Fact]
    public async Task Somebody_can_be_renamed_muted_banned_and_freed()
    {
        using var rude = await Enter("rude");
        await rude.Ask<S_UPDATE_NICK_NAME>(new C_UPDATE_NICK_NAME { NickName = "Rude" });
        // The words after the id don't become the name. The player gets a name made from the id,
        // and ForcedNameChange stays 1 until a new name is chosen.
        await m_Server.RunCommand($"rename {rude.UserId} Be nice");
        Assert.Equal($"Islander {rude.UserId}", (await rude.WaitForPush<S_USER_PENALTY_PUSH>()).NickName);
        Assert.Equal(1, (await Penalty(rude)).ForcedNameChange);
        await rude.Ask<S_UPDATE_NICK_NAME>(new C_UPDATE_NICK_NAME { NickName = "Kind" });
        Assert.Equal(0, (await Penalty(rude)).ForcedNameChange);

        Assert.Contains("muted", await m_Server.RunCommand($"mute {rude.UserId} 3 Rest"), StringComparison.Ordinal);
        Assert.Equal(
            (1, "Rest", 2),
            await Penalty(rude) is var muted ? (muted.Type, muted.PenaltyInstructions, muted.FirstPopUpStatus) : default
        );
        // A name is read by others, too.
        Assert.Equal(Refusal.Muted, (await rude.Ask<S_UPDATE_NICK_NAME>(new C_UPDATE_NICK_NAME { NickName = "Loud" })).Error);
        // A forced rename lets even a muted player choose one name, which was refused just before.
        await m_Server.RunCommand($"rename {rude.UserId}");
        Assert.Equal(0, (await rude.Ask<S_UPDATE_NICK_NAME>(new C_UPDATE_NICK_NAME { NickName = "Quiet" })).Error);

        await m_Server.RunCommand($"ban {rude.UserId} 3");
        Assert.Equal(Refusal.LoggedOut, (await rude.WaitForPush<S_USER_REMIND>()).MessageCode);
        // A banned player can still log in and connect, as Enter asserts. The ban shows in the
        // penalty, where type 2 now stands instead of the mute's 1, and in refused changes.
        using var back = await Enter("rude");
        Assert.Equal(2, (await Penalty(back)).Type);
        Assert.NotEqual(0, (await back.Ask<S_UPDATE_NICK_NAME>(new C_UPDATE_NICK_NAME { NickName = "Again" })).Error);
        await m_Server.RunCommand($"free {rude.UserId}");
        Assert.Equal(0, (await back.Ask<S_UPDATE_USER_SETTING>(new C_UPDATE_USER_SETTING())).Error);
    }

    [Fact]
    public async Task A_ban_for_many_years_lasts_as_long_as_the_clock_can_tell()
    {
        using var rude = await Enter("rude");
        // A huge duration has to bring the ordinary answer, not an exception or a refusal.
        Assert.Contains("banned", await m_Server.RunCommand($"ban {rude.UserId} 9999"), StringComparison.Ordinal);
        Assert.Contains("muted", await m_Server.RunCommand($"mute {rude.UserId} 9999"), StringComparison.Ordinal);
    }

    [Fact]
    public void What_fails_again_and_again_is_written_once()
    {
        var lines = new List<string>();
        ServerLog.Written += lines.Add;
        for (int i = 0; i < 3; i++)
        {
            // Each round throws in a new exception object, so repeats have to be recognised by
            // what they say.
            ServerLog.Write("Merging", new InvalidOperationException("It is broken."));
        }

        ServerLog.Write("Merging, something else", new InvalidOperationException("It is broken."));
        // The event is static and outlives this test. Removing works because two delegates made
        // from the same list and method are equal.
        ServerLog.Written -= lines.Add;
        // Three equal failures give one line and the other heading gives a second. Counting by the
        // message leaves out other lines written meanwhile.
        Assert.Equal(2, lines.Count(static line => line.Contains("It is broken.", StringComparison.Ordinal)));
    }

    [Theory]
    [InlineData("")]
    [InlineData("ban")]
    [InlineData("ban 1000001 x")]
    [InlineData("ban 1000001 -1")]
    [InlineData("free 0")]
    [InlineData("free 900001")]
    public async Task What_cant_be_understood_changes_nothing(string line)
    {
        using var player = await Enter("player");
        // An answer that names the player would show that the command had found somebody to act
        // on.
        Assert.DoesNotContain($"{player.UserId}", await m_Server.RunCommand(line), StringComparison.Ordinal);
        Assert.Equal(0, (await Penalty(player)).Type);
    }

    private static async Task<S_USER_PENALTY_INFO> Penalty(TestPlayer player) =>
        (await player.Ask<S_USER_PENALTY_INFO>(new C_USER_PENALTY_INFO())).Reply!;

    /// <summary>
    /// Login comes first because it yields the token that C_INIT_USER_INFO carries, and the
    /// connection has to stand before anything is asked. The same channel leads to the same
    /// account, and the caller disposes of the player.
    /// </summary>
    private async Task<TestPlayer> Enter(string channel)
    {
        var player = new TestPlayer(m_Server.Url, channel);
        Assert.Equal(200, await player.Login());
        await player.Connect();
        Assert.Equal(0, (await player.Ask<S_INIT_USER_INFO>(new C_INIT_USER_INFO { Token = player.Token })).Error);
        return player;
    }
}
