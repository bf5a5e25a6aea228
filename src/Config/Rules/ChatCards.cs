using System.Text.Json;

namespace Vantry.Config;

/// <summary>What a line of a chat is.</summary>
public enum ClubMessageType
{
    None, Normal,
    // What a club's chat writes down by itself.
    JoinClub, OutClub, RemoveMember, PositionChange, ClubNameChange, ClubLevelUp, Notice,
    // Cards: what is asked for, and invitations.
    HomeOrderHelp, ItemHelp, SocialTradeShare, WaterHelp, ClubInvide
}

/// <summary>What a card holds travels as JSON, with these names.</summary>
public static class ChatCards
{
    /// <summary>None for what can't be read.</summary>
    public static T? Read<T>(string json) where T : class
    {
        try
        {
            return JsonSerializer.Deserialize<T>(json);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    public static string Write<T>(T card) => JsonSerializer.Serialize(card);
}

/// <summary>How it stands with something that was asked for.</summary>
public static class HelpStatus
{
    public const int Open = 0, Done = 1, Over = 2;
}

/// <summary>Things of Cloudrow.</summary>
public sealed record ChatData_ItemHelp
{
    public int itemId { get; init; }
    public int quantity { get; init; }
    public int installedNum { get; init; }
    public int status { get; init; }
    public IReadOnlyList<ChatData_HelpUser> donation { get; init; } = [];
}

public sealed record ChatData_HelpUser(int donationUserId, string donationNickName);

/// <summary>A carriage of a train.</summary>
public sealed record ChatData_HomeOrderHelp
{
    public string buildItemId { get; init; } = "";
    public int orderId { get; init; }
    public int prodId { get; init; }
    public int quantity { get; init; }
    public int itemId { get; init; }
    public int status { get; init; }
}

/// <summary>A thirsty tree.</summary>
public sealed record ChatData_WaterHelp
{
    public int quantity { get; init; }
    public int installedNum { get; init; }
    public int status { get; init; }
    public IReadOnlyList<ChatData_WaterUser> watered { get; init; } = [];
}

public sealed record ChatData_WaterUser(int wateredUserId, string wateredNickName);

/// <summary>One of the goods at somebody's stall.</summary>
public sealed record ChatData_SocialTradeShare_ItemData(int itemId, int price, float priceRate);
