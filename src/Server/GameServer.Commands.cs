using System.Globalization;

namespace Vantry.Server;

// The commands that testers type while the server runs.
public sealed partial class GameServer
{
    public const string CommandHelp = """
        close [WORDS]        everybody leaves and reads these words; open lets them in again
        staff ID             plays while the server is closed, too; said again, no longer
        ban ID DAYS [WHY]    mute ID DAYS [WHY]    free ID
        rename ID [WHY]      takes the name away; the player chooses another
        ID is the number on a player's card.
        """;

    /// <summary>Whether players choose a server at their login.</summary>
    public static bool IsForTesters { get; set; }

    // Why the server is closed to players; null while it is open.
    private string? m_ClosedFor;

    /// <summary>Runs a typed command, and returns what to print.</summary>
    public async Task<string> RunCommand(string line)
    {
        string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        switch (words)
        {
            case ["close", .. var why]:
                m_ClosedFor = string.Join(' ', why);
                foreach (int id in People.Connected.Keys)
                {
                    await ModeratePlayer(id, player => player.Data.IsStaff ? 0 : Refusal.Repairs);
                }

                return "The server is closed.";
            case ["open"]:
                m_ClosedFor = null;
                return "The server is open.";
            case ["staff", var whom]:
                return await ModeratePlayer(
                    whom,
                    static player =>
                    {
                        player.Data.IsStaff = !player.Data.IsStaff;
                        return 0;
                    }
                );
            case ["ban" or "mute", var whom, var days, .. var why]
                when int.TryParse(days, CultureInfo.InvariantCulture, out int count) && count is > 0 and < 10000:
                return await ModeratePlayer(
                    whom,
                    player =>
                    {
                        bool isBan = words[0] == "ban";
                        Penalties.StartPenalty(
                            player,
                            isBan ? Penalties.Banned : Penalties.Muted,
                            count * World.Day,
                            string.Join(' ', why)
                        );
                        return isBan ? Refusal.LoggedOut : 0;
                    }
                );
            case ["rename", var whom, .. var why]:
                return await ModeratePlayer(
                    whom,
                    player =>
                    {
                        Penalties.ResetName(player, string.Join(' ', why));
                        return 0;
                    }
                );
            case ["free", var whom]:
                return await ModeratePlayer(
                    whom,
                    static player =>
                    {
                        player.Data.Penalty = null;
                        return 0;
                    }
                );
            default:
                return CommandHelp;
        }
    }

    private async Task<bool> IsClosedTo(int id) =>
        m_ClosedFor != null && !await People.RunTransaction(id, static player => player.Data.IsStaff, isQuery: true);

    private object[] MaintenanceNotices(string language)
    {
        var texts = World.TextsIn(language);
        return m_ClosedFor == null
            ? []
            :
            [
                new
                {
                    id = 1,
                    title = texts("Letter/Closed"),
                    content = m_ClosedFor != "" ? m_ClosedFor : texts($"Error/{Refusal.Repairs}"),
                },
            ];
    }

    private async Task<string> ModeratePlayer(string whom, Func<Player, int> change) =>
        int.TryParse(whom, CultureInfo.InvariantCulture, out int id) && id > 0 && m_Database.Has(id)
            ? await ModeratePlayer(id, change)
            : $"There is no player {whom}.";

    // Changes a player. If the change returns a reason, the player is disconnected with it.
    private async Task<string> ModeratePlayer(int id, Func<Player, int> change)
    {
        var (reason, state) = await People.RunTransaction(id, player => (change(player), StateOf(player)));
        if (reason != 0)
        {
            People.Connected.GetValueOrDefault(id)?.Dismiss(reason);
        }

        return state;
    }

    private static string StateOf(Player player)
    {
        string[] states =
        [
            player.Data.IsStaff ? "staff" : "",
            Penalties.IsActive(player, Penalties.Banned) ? "banned" : "",
            Penalties.IsActive(player, Penalties.Muted) ? "muted" : "",
            player.Data.Penalty is { ForcedNameChange: 1 } ? "needs another name" : "",
        ];
        return $"{player.UserId} {player.Data.NickName}: {string.Join(", ", states.Where(static state => state != "").DefaultIfEmpty("plays"))}";
    }
}
