namespace Vantry.Game;

/// <summary>What the game wants of whoever shows adverts.</summary>
public interface IAdvertising
{
    void EnableRewardedVideo();
    void PrepareRewardedVideo(string adUnitId);
    void ShowRewardedVideo(string tag, Action<bool>? action);
    bool IsRewardedVideoLoaded();
    bool IsRewardedVideoLoading();
    bool CanShowRewardedVideo();
}

/// <summary>Shows nothing, and pays at once: for whoever works on the game.</summary>
public sealed class EditorAdAdapter : IAdvertising
{
    public void EnableRewardedVideo()
    {
    }

    public void PrepareRewardedVideo(string adUnitId)
    {
    }

    public void ShowRewardedVideo(string tag, Action<bool>? action) => action?.Invoke(true);
    public bool IsRewardedVideoLoaded() => false;
    public bool IsRewardedVideoLoading() => false;
    public bool CanShowRewardedVideo() => true;
}
