namespace Vantry.Game;

/// <summary>What the form that tells a story is opened with.</summary>
public sealed class PlotStoryParams(int mode, int storyId)
{
    public int Mode = mode, StoryId = storyId;

    /// <summary>The picture with which it begins.</summary>
    public int AnimIndex;

    /// <summary>Where lines play that name no scene; in the garden if it is none.</summary>
    public Backdrop? Place;

    public Action? OnOpenComplete, OnPlayAnimComplete, OnCloseComplete;
}
