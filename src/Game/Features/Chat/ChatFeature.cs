namespace Vantry.Game;

internal sealed class ChatFeature : Feature
{
    public ChatFeature() => Frames(static () => new ChatPreview());
}
