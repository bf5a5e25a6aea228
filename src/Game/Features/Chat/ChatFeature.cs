namespace Vantry.Game;

internal sealed class ChatFeature : Feature
{
    public ChatFeature()
    {
        AtLogin(nameof(SensitiveWords), static done => SensitiveWords.Instance.Initialization(done));
        AtLogin(nameof(ChatManager), static _ => ChatManager.Instance.Initialization());
        Frames(static () => new ChatPreview());
    }
}
