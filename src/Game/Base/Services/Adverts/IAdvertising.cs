namespace Vantry.Game;

/// <summary>The functions of an advertising service that the game uses.</summary>
public interface IAdvertising
{
    void EnableRewardedVideo();
    void PrepareRewardedVideo(string adUnitId);
    void ShowRewardedVideo(string tag, Action<bool>? action);
    bool IsRewardedVideoLoaded();
    bool IsRewardedVideoLoading();
    bool CanShowRewardedVideo();
}

/// <summary>For development: shows nothing, and rewards the player at once.</summary>
public sealed class EditorAdAdapter : IAdvertising
{
    public void EnableRewardedVideo() { }

    public void PrepareRewardedVideo(string adUnitId) { }

    public void ShowRewardedVideo(string tag, Action<bool>? action) => action?.Invoke(true);

    public bool IsRewardedVideoLoaded() => false;

    public bool IsRewardedVideoLoading() => false;

    public bool CanShowRewardedVideo() => true;
}
