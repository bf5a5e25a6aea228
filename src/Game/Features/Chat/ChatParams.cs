namespace Vantry.Game;

/// <param name="chatType">The channel that is open at first.</param>
public sealed record ChatFormParam(ChatType chatType)
{
    /// <summary>What lies ready to be sent there.</summary>
    public ShareModel shareModel { get; init; }
}

/// <summary>A request or an invitation, and the chat in which it is to be posted.</summary>
public sealed record ShareToChatParam(ShareModel ShareModel)
{
    public int ItemId { get; init; }

    // A carriage of a train that needs help.
    public string BuildItemId { get; init; } = "";
    public int OrderId { get; init; }
    public int ProdId { get; init; }

    /// <summary>Gets the mark of the message.</summary>
    public Action<string>? Callback { get; init; }
}
