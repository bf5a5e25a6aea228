using User;

namespace Vantry.Server;

/// <summary>
/// A stand-in for whoever looks after the players: what several of them say of somebody within a day is believed. Whoever was rude, or talked too much,
/// is silent for a day; a name that nobody likes to read gives way to another one.
/// </summary>
internal static class Moderation
{
    private const int c_Believed = 3, c_Day = 86400, c_Muted = 1, c_News = 2, c_Known = 1;

    // As the form numbers them.
    private const int c_Rude = 1, c_Noisy = 2, c_BadName = 3, c_Selling = 4;

    public static bool IsMuted(Player player) => player.Data.Penalty is { Type: c_Muted } penalty && penalty.EndAt > World.Now;

    public static void Hear(Player from, Player about, ChatReportData report)
    {
        if (from == about || Neighbours.Are(about.UserId))
        {
            return;
        }
        var complaints = about.Of<ChatterData>().Complaints;
        complaints[from.UserId] = report;
        foreach (int old in complaints.Where(static each => World.Past(each.Value.At) + c_Day <= World.Now).Select(static each => each.Key).ToArray())
        {
            complaints.Remove(old);
        }
        bool isRude = Say(c_Rude, c_Noisy, c_Selling), isNamedBadly = Say(c_BadName);
        if (isRude || isNamedBadly)
        {
            complaints.Clear();
            Punish(about, isRude, isNamedBadly);
        }

        bool Say(params int[] kinds) => complaints.Values.Count(each => each.Kinds.Intersect(kinds).Any()) >= c_Believed;
    }

    /// <summary>What the login asks for. It is news once.</summary>
    public static S_USER_PENALTY_INFO Tell(Player player)
    {
        if (player.Data.Penalty is not { } penalty)
        {
            return new S_USER_PENALTY_INFO();
        }
        var told = penalty.Clone();
        penalty.FirstPopUpStatus = c_Known;
        return told;
    }

    private static void Punish(Player player, bool isRude, bool isNamedBadly)
    {
        bool isMuted = isRude || IsMuted(player);
        if (isNamedBadly)
        {
            player.Data.NickName = ProfileRules.RandomName(World.Tables, word => player.Say("Phrases/" + word));
        }
        player.Data.Penalty = new S_USER_PENALTY_INFO
        {
            Type = isMuted ? c_Muted : 0, EndAt = World.Now + c_Day, ForcedNameChange = isNamedBadly ? 1 : 0, FirstPopUpStatus = c_News,
            PenaltyInstructions = isRude ? player.Say("Reports/Rude") : player.Say("Reports/Name", player.Data.NickName)
        };
        player.Pushes.Add(new S_USER_PENALTY_PUSH
        {
            Type = player.Data.Penalty.Type, EndAt = player.Data.Penalty.EndAt, ForcedNameChange = player.Data.Penalty.ForcedNameChange,
            NickName = isNamedBadly ? player.Data.NickName : ""
        });
    }
}
