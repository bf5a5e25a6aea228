/*
 * Tells whether sharing a picture still brings a reward, and hands it out. Both the query and the
 * claim ask Pays, which compares the table's limit with the day stored in SharesData.Paid under
 * the key from KeyOf. A claim that pays stores today there, which closes the reward until the
 * limit allows it again.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>Rewards for sharing pictures: once a day, only once, or each time, as the table says.</summary>
internal sealed class Shares : Feature
{
    public Shares()
    {
        OnQuery<C_POINT_SHARE_INFO, S_POINT_SHARE_INFO>(
            static (player, request) => new S_POINT_SHARE_INFO { Id = request.Id, CheckPointShareIdReward = !Pays(player, request.Id, 0) }
        );
        OnCommand<C_POINT_SHARE_REWARD, S_POINT_SHARE_REWARD>(ClaimShareReward);
    }

    /// <summary>
    /// An elf id of 0 stands for a picture without an elf and needs no meeting. A claim that
    /// doesn't pay isn't refused, but answered without a resource.
    /// </summary>
    private static S_POINT_SHARE_REWARD ClaimShareReward(Player player, C_POINT_SHARE_REWARD request)
    {
        Refused.Unless(
            request.ElfConfigId == 0 || ElfFriends.HasMet(player, request.ElfConfigId),
            Refusal.Mismatch,
            $"The player hasn't met {request.ElfConfigId}."
        );
        var reply = new S_POINT_SHARE_REWARD { Id = request.Id, ElfConfigId = request.ElfConfigId };
        if (Pays(player, request.Id, request.ElfConfigId))
        {
            player.Get<SharesData>().Paid[KeyOf(request.Id, request.ElfConfigId)] = player.Today;
            // Pays has already made sure that the row exists and has a reward.
            var reward = World.Tables.DTShare[request.Id].ShareReward!;
            reply.Resource = new RESOURCE();
            player.Give(reward.ID, reward.Num, reply.Resource);
        }

        return reply;
    }

    // Rewards that are given only once are given once for each elf.
    private static string KeyOf(int id, int elf) =>
        $"{id}/{(World.Tables.DTShare.GetOrDefault(id)?.ShareRewardLimit == ShareRewardLimit.FirstTime ? elf : 0)}";

    private static bool Pays(Player player, int id, int elf)
    {
        // A missing entry reads as 0, which stands for never paid. For share 5 with elf 12 the key
        // is 5/12 if the reward is given once, otherwise 5/0.
        int last = player.Get<SharesData>().Paid.GetValueOrDefault(KeyOf(id, elf));
        return World.Tables.DTShare.GetOrDefault(id) is { ShareReward: not null } row
            && row.ShareRewardLimit switch
            {
                ShareRewardLimit.DailyReward => player.IsDayOver(last),
                ShareRewardLimit.FirstTime => last == 0,
                ShareRewardLimit.EveryTimes => true,
                _ => false,
            };
    }
}
