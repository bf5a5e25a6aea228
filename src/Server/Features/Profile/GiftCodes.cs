/*
 * Redeems codes from two sources: the fixed table for everybody, and the codes that Issue stores
 * in a player's own GiftCodesData. The handler normalizes the code, rejects one in Used, looks for
 * its gifts, and then marks it as used and gives them. IsOpen applies the same Used set and the
 * end time to the player's own codes.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>Gift codes, which each player can redeem once. The notice board announces them.</summary>
internal sealed class GiftCodes : Feature
{
    /// <summary>
    /// Counted in hex digits, two for each random byte, so it must be even: 10 digits come from 5
    /// bytes.
    /// </summary>
    private const int c_Length = 10;

    // The codes for everybody, with their groups of rewards.
    private static readonly Dictionary<string, int> s_Codes = new(StringComparer.OrdinalIgnoreCase)
    {
        ["STARTSMALL"] = RewardId.StartSmall,
    };

    public GiftCodes() =>
        OnCommand<C_GET_CODE_REWARD, S_GET_CODE_REWARD>(
            static (player, request) =>
            {
                // Gives each code one spelling, so that " startsmall " is found in Used as
                // STARTSMALL, and issued codes, which are upper-case hex, match their keys in Own.
                string code = request.Code.Trim().ToUpperInvariant();
                var used = player.Get<GiftCodesData>().Used;
                if (used.Contains(code))
                {
                    return new S_GET_CODE_REWARD { Status = GiftCodeResult.Repeated };
                }

                // The shared table goes first. An unknown or expired code ends up with no gifts
                // and is answered as Void, without being marked as used.
                var gifts =
                    s_Codes.TryGetValue(code, out int reward) ? new Dictionary<int, int> { [reward] = 1 }
                    : IsOpen(player, code) ? player.Get<GiftCodesData>().Own[code].Gifts.ToDictionary()
                    : [];
                if (gifts.Count == 0)
                {
                    return new S_GET_CODE_REWARD { Status = GiftCodeResult.Void };
                }

                used.Add(code);
                var reply = new S_GET_CODE_REWARD { Status = GiftCodeResult.Redeemed, Resource = new RESOURCE() };
                foreach (var (id, count) in gifts)
                {
                    player.Give(id, count, reply.Resource);
                }

                return reply;
            }
        );

    /// <summary>Whether a code that only this player has can still be redeemed.</summary>
    public static bool IsOpen(Player player, string code)
    {
        var data = player.Get<GiftCodesData>();
        // The end is exclusive: at EndAt itself the code is closed.
        return !data.Used.Contains(code) && data.Own.TryGetValue(code, out var own) && World.Now < own.EndAt;
    }

    /// <summary>Creates a code that only this player can redeem.</summary>
    public static string Issue(Player player, int endAt, IEnumerable<Goods> gifts)
    {
        string code = Convert.ToHexString(System.Security.Cryptography.RandomNumberGenerator.GetBytes(c_Length / 2));
        // Each ID may occur only once in the gifts, as ToDictionary throws on a duplicate key.
        player.Get<GiftCodesData>().Own[code] = new OwnCodeData
        {
            EndAt = endAt,
            Gifts = { gifts.ToDictionary(static gift => gift.ID, static gift => gift.Count) },
        };
        return code;
    }
}
