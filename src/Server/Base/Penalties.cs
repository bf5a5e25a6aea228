using GameExpand;
using User;

namespace Vantry.Server;

/// <summary>What players report about others, and the penalty that a command gives.</summary>
internal sealed class Penalties : Feature
{
    public const int Muted = 1;
    public const int Banned = 2;

    // The client shows the penalty at every login.
    private const int c_ShownAtLogin = 2;
    private const int c_MaxReasonLength = 40;

    public Penalties()
    {
        OnQuery<C_USER_PENALTY_INFO, S_USER_PENALTY_INFO>(static (player, _) => player.Data.Penalty ?? new S_USER_PENALTY_INFO());
        OnCommand<C_REPORT, S_REPORT>(Report);
    }

    public static bool IsActive(Player player, int type) =>
        player.Data.Penalty is { } penalty && penalty.Type == type && World.Now < penalty.EndAt;

    /// <summary>Refuses if the player may write nothing that others read.</summary>
    public static void RequireNotMuted(Player player) => Refused.Unless(!IsActive(player, Muted), Refusal.Muted, "The account is muted.");

    /// <summary>Takes the place of the penalty before it.</summary>
    public static void StartPenalty(Player player, int type, int seconds, string why)
    {
        var penalty = player.Data.Penalty ??= new S_USER_PENALTY_INFO();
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

    private static S_REPORT Report(Player player, C_REPORT request)
    {
        Refused.Unless(
            request.Type.Count > 0 && request.Reason.Length <= c_MaxReasonLength,
            Refusal.Mismatch,
            $"A report needs a kind, and a reason of at most {c_MaxReasonLength} letters."
        );
        int reportedId = PublicProfile.GetPlayer(player, request.ReportedUserId).UserId;
        string kinds = string.Join(", ", request.Type);
        ServerLog.Write($"Player {player.UserId} reports player {reportedId} for {kinds}: \"{request.Content}\" {request.Reason}");
        return new S_REPORT();
    }
}
