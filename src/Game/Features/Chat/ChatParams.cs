namespace Vantry.Game;

/// <param name="chatType">The chat that opens first.</param>
public sealed record ChatFormParam(ChatType chatType)
{
    /// <summary>The kind of card that is prepared for sending.</summary>
    public ShareModel shareModel { get; init; }
}

/// <summary>A request or an invitation that is posted in a chat.</summary>
public sealed record ShareToChatParam(ShareModel ShareModel)
{
    public int ItemId { get; init; }

    // The carriage of a train for which help is requested.
    public string BuildItemId { get; init; } = "";
    public int OrderId { get; init; }
    public int ProdId { get; init; }

    /// <summary>Called with the tag of the message.</summary>
    public Action<string>? Callback { get; init; }
}
