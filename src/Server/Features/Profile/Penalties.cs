using GameExpand;
using User;

namespace Vantry.Server;

/// <summary>What players report about others, and the penalties that the operator gives.</summary>
internal sealed class Penalties : Feature
{
    public const int Muted = 1;
    public const int Banned = 2;

    // The client shows the penalty at every login.
    private const int c_ShownAtLogin = 2;
    private const int c_MaxReasonLength = 40;
    private const int c_MaxReports = 200;
    private const int c_MaxReportsPerPlayer = 10;

    public Penalties()
    {
        OnQuery<C_USER_PENALTY_INFO, S_USER_PENALTY_INFO>(static (player, _) => PenaltyToShow(player));
        OnCommand<C_REPORT, S_REPORT>(Report);
    }

    public static bool IsActive(Player player, int type) => Find(player, type) != null;

    /// <summary>Refuses if the player may write nothing that others read.</summary>
    public static void RequireNotMuted(Player player) => Refused.Unless(!IsActive(player, Muted), Refusal.Muted, "The account is muted.");

    public static void StartPenalty(Player player, int type, int seconds, string why)
    {
        // Earlier versions kept all penalties in one field, so a mute may still be in the other.
        player.Data.Mute = Find(player, Muted)?.Clone();
        var penalty = type == Muted ? player.Data.Mute ??= new S_USER_PENALTY_INFO() : player.Data.Penalty ??= new S_USER_PENALTY_INFO();
        penalty.Type = type;
        penalty.EndAt = (int)Math.Min((long)World.Now + seconds, int.MaxValue);
        penalty.PenaltyInstructions = why;
        penalty.FirstPopUpStatus = c_ShownAtLogin;
    }

    /// <summary>Replaces the player's name by a number. The next name is free of charge.</summary>
    public static void ResetName(Player player, string why)
    {
        if (player.Data.Penalty is not { } penalty || World.Now >= penalty.EndAt)
        {
            // The client shows it until the player has chosen a new name.
            player.Data.Penalty = penalty = new S_USER_PENALTY_INFO { EndAt = int.MaxValue, FirstPopUpStatus = c_ShownAtLogin };
        }

        penalty.ForcedNameChange = 1;
        penalty.PenaltyInstructions = why;
        player.Data.NickName = "";
        player.Data.NickNameChanges = 0;
        player.Pushes.Add(
            new S_USER_PENALTY_PUSH
            {
                Type = penalty.Type,
                EndAt = penalty.EndAt,
                ForcedNameChange = 1,
                NickName = PublicProfile.NameOf(player, player),
            }
        );
    }

    public static void OnNamed(Player player)
    {
        if (player.Data.Penalty is { } penalty)
        {
            penalty.ForcedNameChange = 0;
        }
    }

    private static S_USER_PENALTY_INFO? Find(Player player, int type) =>
        new[] { player.Data.Mute, player.Data.Penalty }.FirstOrDefault(penalty => penalty?.Type == type && World.Now < penalty.EndAt);

    // A ban comes first, because a banned player can't speak either.
    private static S_USER_PENALTY_INFO PenaltyToShow(Player player)
    {
        var shown = (Find(player, Banned) ?? Find(player, Muted) ?? player.Data.Penalty)?.Clone() ?? new S_USER_PENALTY_INFO();
        shown.ForcedNameChange = player.Data.Penalty?.ForcedNameChange ?? 0;
        return shown;
    }

    private static S_REPORT Report(Player player, C_REPORT request)
    {
        Refused.Unless(
            request.Type.Count > 0 && request.Reason.Length <= c_MaxReasonLength,
            Refusal.Mismatch,
            $"A report needs a kind, and a reason of at most {c_MaxReasonLength} letters."
        );
        int longest = World.Rows<SocialNumbers>()[0].MessageLength;
        var reports = player.People.Town.Get<ReportsData>().Reports;
        reports.Add(
            new ReportData
            {
                At = World.Now,
                From = player.UserId,
                UserId = PublicProfile.GetPlayer(player, request.ReportedUserId).UserId,
                Kinds = { request.Type.Distinct().Take(c_MaxReasonLength) },
                Content = request.Content[..Math.Min(request.Content.Length, longest)],
                Reason = request.Reason,
            }
        );
        // Limits the reports of one player, so that nobody can push out those of others.
        if (reports.Count(report => report.From == player.UserId) > c_MaxReportsPerPlayer)
        {
            reports.Remove(reports.First(report => report.From == player.UserId));
        }
        else if (reports.Count > c_MaxReports)
        {
            reports.RemoveAt(0);
        }

        return new S_REPORT();
    }
}
