namespace Vantry.Config;

public readonly record struct TreasureChestRewardInfo(int Index, int ConfigId, int Num);

/// <summary>What a chest holds, and the price for opening it.</summary>
public sealed class TreasureChestInfo
{
    public int OpenType { get; private init; }
    public int Price { get; private init; }
    public int OptionalNum { get; private init; }
    public List<TreasureChestRewardInfo> RewardInfos { get; private init; } = [];

    /// <summary>Reads the parameter text of an item. Returns null if it isn't a chest, or has no rewards, which is reported as an error.</summary>
    internal static TreasureChestInfo? Parse(int itemId, Categories? function, string parameter)
    {
        string[] parts = parameter.Split(';');
        int rewardsPart = function switch
        {
            Categories.AdChest => 0,
            Categories.JadeChest => 1,
            Categories.OptionalChest => 3,
            _ => -1,
        };
        if (rewardsPart < 0)
        {
            return null;
        }

        if (parts.Length <= rewardsPart || parts[rewardsPart] == "")
        {
            ConfigEnv.Error($"物品配置表id为 {itemId} 的宝箱配置中，脚本参数里没有配置宝箱内奖励的信息，建议查看");
            return null;
        }

        bool isOptional = function == Categories.OptionalChest;
        return new TreasureChestInfo
        {
            OpenType = isOptional ? ParameterText.Number(parts[0]) : 0,
            Price = rewardsPart > 0 ? ParameterText.Number(parts[rewardsPart == 1 ? 0 : 1]) : 0,
            OptionalNum = isOptional ? ParameterText.Number(parts[2]) : 0,
            // A reward without a number is left out, but the others keep their index.
            RewardInfos =
            [
                .. parts[rewardsPart]
                    .Split('_')
                    .Select((piece, index) => (Values: piece.Split(','), index))
                    .Where(piece => piece.Values.Length > 1)
                    .Select(piece => new TreasureChestRewardInfo(
                        piece.index,
                        ParameterText.Number(piece.Values[0]),
                        ParameterText.Number(piece.Values[1])
                    )),
            ],
        };
    }
}
