namespace Vantry.Game;

internal sealed class ChatFeature : Feature
{
    public ChatFeature()
    {
        OnLogin(nameof(SensitiveWords), static done => SensitiveWords.Instance.Initialization(done));
        OnLogin(nameof(ChatManager), static _ => ChatManager.Instance.Initialization());
        OnChangeSet(
            GainStep.Collected,
            static all =>
            {
                foreach (int emoji in all.Resource.AddUserEmoji)
                {
                    UserDataManager.Instance.UnlockedEmoji(emoji);
                }
            }
        );
        AddHudPart(static () => new ChatPreview());
    }
}
