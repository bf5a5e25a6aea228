using CommonMap;

namespace Vantry.Game;

/// <summary>A message in the list of a chat.</summary>
internal sealed record ChatModel(CHAT_MESSAGE message, ChatType chatType, bool showTimestamp)
{
    private float m_Height;

    /// <summary>The message, which is replaced when its card changes.</summary>
    public CHAT_MESSAGE message { get; set; } = message;

    public ClubMessageType type => (ClubMessageType)message.Type;
    public bool IsMine => message.UserId == UserDataManager.Instance.GetUserId();

    /// <summary>The height of the message, which is measured only once.</summary>
    public float Height => m_Height > 0 ? m_Height : m_Height = ChatHolder.Measure(this);
}
