/*
 * Redeems gift codes: a code is looked up in a fixed table, then among the codes the player has
 * used, and only a known, unused one is recorded and paid out.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>Codes that everybody may redeem once. The notice board tells of them.</summary>
internal sealed class GiftCodes : Feature
{
    private const int c_Redeemed = 1, c_Void = 2, c_Repeated = 3;

    // Each with its group of rewards.
    private static readonly Dictionary<string, int> s_Codes = new(StringComparer.OrdinalIgnoreCase) { ["STARTSMALL"] = 2010011 };

    public GiftCodes() => Answers<C_GET_CODE_REWARD, S_GET_CODE_REWARD>(static (player, request) =>
    {
        // The upper-case form is what goes into Used, so " startsmall " and "STARTSMALL" leave the
        // same entry and count as one code.
        string code = request.Code.Trim().ToUpperInvariant();
        var used = player.Of<GiftCodesData>().Used;
        if (!s_Codes.TryGetValue(code, out int reward))
        {
            return new S_GET_CODE_REWARD { Status = c_Void };
        }
        if (used.Contains(code))
        {
            return new S_GET_CODE_REWARD { Status = c_Repeated };
        }
        used.Add(code);
        var reply = new S_GET_CODE_REWARD { Status = c_Redeemed, Resource = new RESOURCE() };
        player.Give(reward, 1, reply.Resource);
        return reply;
    });
}
