using System.Buffers.Binary;
using GameExpand;
using User;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The commands of the operator, for players and for the server.</summary>
public sealed class OperatorTest : IAsyncLifetime
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry-operator").FullName;
    private GameServer m_Server = null!;

    public async Task InitializeAsync()
    {
        TestTime.Reset();
        m_Server = await GameServer.Start(ContentFolder.Path, Path.Combine(m_Folder, "server.db"));
    }

    public async Task DisposeAsync()
    {
        await m_Server.DisposeAsync();
        Directory.Delete(m_Folder, recursive: true);
    }

    [Fact]
    public async Task While_the_server_is_closed_only_staff_plays()
    {
        using var player = await Enter("player");
        using var staff = await Enter("staff");
        await m_Server.RunCommand($"staff {staff.UserId}");
        await m_Server.RunCommand("close Back at noon.");
        Assert.Equal(Refusal.Repairs, (await player.WaitForPush<S_USER_REMIND>()).MessageCode);
        using var back = player.CreateSecondClient();
        await back.Connect();
        Assert.Equal(Refusal.Repairs, (await back.WaitForPush<S_USER_REMIND>()).MessageCode);
        Assert.Equal(Refusal.Closed, await player.Login());
        Assert.Equal(0, (await staff.Ask<S_USER_HEARTBEAT>(new C_USER_HEARTBEAT())).Error);
        Assert.Equal(200, await staff.Login());
        using var http = new HttpClient();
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
        await m_Server.RunCommand($"rename {rude.UserId}");
        Assert.Equal(0, (await rude.Ask<S_UPDATE_NICK_NAME>(new C_UPDATE_NICK_NAME { NickName = "Quiet" })).Error);

        await m_Server.RunCommand($"ban {rude.UserId} 3");
        Assert.Equal(Refusal.LoggedOut, (await rude.WaitForPush<S_USER_REMIND>()).MessageCode);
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
        Assert.Contains("banned", await m_Server.RunCommand($"ban {rude.UserId} 9999"), StringComparison.Ordinal);
        Assert.Contains("muted", await m_Server.RunCommand($"mute {rude.UserId} 9999"), StringComparison.Ordinal);
    }

    [Fact]
    public void However_much_is_refused_a_fault_of_the_server_is_still_written()
    {
        var log = new StringWriter();
        var before = Console.Error;
        Console.SetError(log);
        try
        {
            for (int i = 0; i < 20_000; i++)
            {
                ServerLog.Write($"Player {i}", new Refused(Refusal.Mismatch, "No."));
            }

            ServerLog.Write("Player 1, something else", new InvalidOperationException("It is broken."));
        }
        finally
        {
            Console.SetError(before);
            ServerLog.Reset();
        }

        Assert.Contains("It is broken.", log.ToString(), StringComparison.Ordinal);
    }

    [Fact]
    public async Task Whoever_asks_for_nonsense_is_named_once_and_writes_nothing_else_there()
    {
        var log = new StringWriter();
        var before = Console.Error;
        Console.SetError(log);
        try
        {
            using var forger = await Enter("forger");
            string name = "\u001b[2J\u202e\nPlayer 1: all is well" + new string('x', 9000);
            for (int i = 0; i < 20; i++)
            {
                Assert.NotEqual(0, (await forger.Ask<Club.S_CLUB_CHAT>(new Club.C_CLUB_CHAT { Message = name })).Error);
                Assert.NotEqual(
                    0,
                    (await forger.Ask<HomeBuild.S_HOME_BUILD_UP_LEVEL>(new HomeBuild.C_HOME_BUILD_UP_LEVEL { ItemId = name })).Error
                );
            }

            for (byte unknown = 1; unknown < 20; unknown++)
            {
                await forger.Send([0, 0, 0, unknown]);
            }

            // One is cut off in a text, the other in a number that may be missing.
            foreach (
                var (id, garbage) in ((int, byte[])[])
                    [
                        (MessageTypes.IdOf<C_REPORT>(), [0, 0, 0, 0, 0x0a, 0xff]),
                        (MessageTypes.IdOf<C_UPDATE_USER_SETTING>(), [0, 0, 0, 0, 0x52, 0x3f]),
                    ]
            )
            {
                BinaryPrimitives.WriteInt32BigEndian(garbage, id);
                await forger.Send(garbage);
            }

            // The first refusal is taken for the answer, which comes after all of them.
            await forger.Ask<S_USER_HEARTBEAT>(new C_USER_HEARTBEAT());
            await forger.WaitForPush<S_USER_HEARTBEAT>();
        }
        finally
        {
            Console.SetError(before);
        }

        string[] lines = log.ToString().TrimEnd().Split(Environment.NewLine);
        Assert.Equal(5, lines.Length);
        Assert.All(
            lines,
            static line =>
                Assert.True(
                    line.StartsWith("Player 1000", StringComparison.Ordinal)
                        && line.Length < 400
                        && !line.Any(char.IsControl)
                        && !line.Contains('\u202e'),
                    line
                )
        );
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
        Assert.DoesNotContain($"{player.UserId}", await m_Server.RunCommand(line), StringComparison.Ordinal);
        Assert.Equal(0, (await Penalty(player)).Type);
    }

    private static async Task<S_USER_PENALTY_INFO> Penalty(TestPlayer player) =>
        (await player.Ask<S_USER_PENALTY_INFO>(new C_USER_PENALTY_INFO())).Reply!;

    private async Task<TestPlayer> Enter(string channel)
    {
        var player = new TestPlayer(m_Server.Url, channel);
        Assert.Equal(200, await player.Login());
        await player.Connect();
        Assert.Equal(0, (await player.Ask<S_INIT_USER_INFO>(new C_INIT_USER_INFO { Token = player.Token })).Error);
        return player;
    }
}
