namespace Vantry.Game;

/// <summary>A player as the channel knows him; the token proves him.</summary>
public sealed record ChannelUser(string Uid, string UserName, string Token);

/// <summary>What the channel is to be paid for.</summary>
/// <param name="callbackUrl">Hears from the channel when the money has come.</param>
/// <param name="amount">In yuan.</param>
public sealed record OrderInfo(string goodsID, string goodsName, string goodsDesc, string cpOrderID, string callbackUrl, double price, double amount)
{
    public string quantifier => "个";
    public string extrasParams => goodsID;
    public int count => 1;
}

/// <summary>
/// Who plays, for channels that keep lists of players. They want one, but needn't know anybody: unless the game says more, everybody is the same.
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

    /// <summary>Whoever pays, of whom less is told.</summary>
    public static ChannelRole Payer { get; } = new()
    {
        Id = "11111", Profession = "", Gender = "", Power = "", PartyId = "", ProfessionId = "", PartyRoleId = "", PartyRoleName = "", Friends = ""
    };
}

/// <summary>What is shown to others.</summary>
/// <param name="Page">The address behind it.</param>
/// <param name="Image">A picture of the game's own.</param>
/// <param name="IsForAll">Whoever follows the player sees it, not one chat.</param>
public sealed record ChannelShare(string Title, string Content = "", string Page = "", string Image = "", bool IsForAll = false);
