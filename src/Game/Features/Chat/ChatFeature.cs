namespace Vantry.Game;

internal sealed class ChatFeature : Feature
{
    public ChatFeature()
    {
        AtLogin(nameof(SensitiveWords), static done => SensitiveWords.Instance.Initialization(done));
        AtLogin(nameof(ChatManager), static _ => ChatManager.Instance.Initialization());
        Takes(GainStep.Collected, static all =>
        {
            foreach (int emoji in all.Resource.AddUserEmoji)
            {
                UserDataManager.Instance.UnlockedEmoji(emoji);
            }
        });
        Frames(static () => new ChatPreview());
    }
}
