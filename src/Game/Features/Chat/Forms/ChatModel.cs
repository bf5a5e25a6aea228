using CommonMap;

namespace Vantry.Game;

/// <summary>A line of a chat, as it is shown there.</summary>
internal sealed record ChatModel(CHAT_MESSAGE message, ChatType chatType, bool showTimestamp)
{
    private float m_Height;

    /// <summary>A card takes the place of the one that it was.</summary>
    public CHAT_MESSAGE message { get; set; } = message;

    public ClubMessageType type => (ClubMessageType)message.Type;
    public bool IsMine => message.UserId == UserDataManager.Instance.GetUserId();

    /// <summary>Measured once.</summary>
    public float Height => m_Height > 0 ? m_Height : m_Height = ChatHolder.Measure(this);
}
