using System.Text.Json;

namespace Vantry.Config;

/// <summary>The type of a message in a chat.</summary>
public enum ClubMessageType
{
    None,
    Normal,

    // Notices in a club's chat.
    JoinClub,
    OutClub,
    RemoveMember,
    PositionChange,
    ClubNameChange,
    ClubLevelUp,
    Notice,

    // Cards with requests for help, and invitations.
    HomeOrderHelp,
    ItemHelp,
    SocialTradeShare,
    WaterHelp,
    ClubInvide,
}

/// <summary>The data of a card is sent as JSON, with these names.</summary>
public static class ChatCards
{
    private const int c_FreshSeconds = 86400;

    /// <summary>Whether a request for goods isn't too old for helpers.</summary>
    public static bool IsFresh(int askedAt, long now) => askedAt + c_FreshSeconds > now;

    /// <summary>Returns null if the text can't be read.</summary>
    public static T? Read<T>(string json)
        where T : class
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

/// <summary>The state of a request for help.</summary>
public static class HelpStatus
{
    public const int Open = 0;
    public const int Done = 1;
    public const int Expired = 2;
}

/// <summary>A request for goods of Cloudrow.</summary>
public sealed record ChatData_ItemHelp
{
    public int itemId { get; init; }
    public int quantity { get; init; }
    public int installedNum { get; init; }
    public int status { get; init; }
    public IReadOnlyList<ChatData_HelpUser> donation { get; init; } = [];
}

public sealed record ChatData_HelpUser(int donationUserId, string donationNickName);

/// <summary>A request for loading the carriage of a train.</summary>
public sealed record ChatData_HomeOrderHelp
{
    public string buildItemId { get; init; } = "";
    public int orderId { get; init; }
    public int prodId { get; init; }
    public int quantity { get; init; }
    public int itemId { get; init; }
    public int status { get; init; }
}

/// <summary>A request for watering a tree.</summary>
public sealed record ChatData_WaterHelp
{
    public int quantity { get; init; }
    public int installedNum { get; init; }
    public int status { get; init; }
    public IReadOnlyList<ChatData_WaterUser> watered { get; init; } = [];
}

public sealed record ChatData_WaterUser(int wateredUserId, string wateredNickName);

/// <summary>One of the goods that a player's stall buys.</summary>
public sealed record ChatData_SocialTradeShare_ItemData(int itemId, int price, float priceRate);
