namespace Vantry.Game;

/// <summary>A player's account in the channel. The token proves it.</summary>
public sealed record ChannelUser(string Uid, string UserName, string Token);

/// <summary>A payment in the channel.</summary>
/// <param name="callbackUrl">The address that the channel calls after the payment.</param>
/// <param name="amount">The price in yuan.</param>
public sealed record OrderInfo(
    string goodsID,
    string goodsName,
    string goodsDesc,
    string cpOrderID,
    string callbackUrl,
    double price,
    double amount
)
{
    public string quantifier => "个";
    public string extrasParams => goodsID;
    public int count => 1;
}

/// <summary>
/// Data about a player for channels that store them. They are required, but all players have the same ones unless the game sets them.
/// </summary>
public sealed record ChannelRole
{
    public string ServerName { get; init; } = "火星服务器";
    public string ServerId { get; init; } = "1";
    public string Name { get; init; } = "钱多多";
    public string Id { get; init; } = "000001";
    public string Balance { get; init; } = "0";
    public string VipLevel { get; init; } = "1";
    public string Level { get; init; } = "1";
    public string PartyName { get; init; } = "同济会";
    public string CreateTime { get; init; } = "roleCreateTime";
    public string Profession { get; init; } = "法师";
    public string Gender { get; init; } = "男";
    public string Power { get; init; } = "38";
    public string PartyId { get; init; } = "1100";
    public string ProfessionId { get; init; } = "11";
    public string PartyRoleId { get; init; } = "1";
    public string PartyRoleName { get; init; } = "帮主";
    public string Friends { get; init; } = "无";

    /// <summary>The data that are sent with payments.</summary>
    public static ChannelRole Payer { get; } =
        new()
        {
            Id = "11111",
            Profession = "",
            Gender = "",
            Power = "",
            PartyId = "",
            ProfessionId = "",
            PartyRoleId = "",
            PartyRoleName = "",
            Friends = "",
        };
}

/// <summary>Something that a player shares.</summary>
/// <param name="Page">The address of the web page.</param>
/// <param name="Image">A picture of the game.</param>
/// <param name="IsForAll">Whether it is shown to all who follow the player, and not in a single chat.</param>
public sealed record ChannelShare(string Title, string Content = "", string Page = "", string Image = "", bool IsForAll = false);
