namespace Vantry.Game;

/// <summary>What the form that tells a story is opened with.</summary>
public sealed class PlotStoryParams(int mode, int storyId)
{
    public int Mode = mode, StoryId = storyId;

    /// <summary>The picture with which it begins.</summary>
    public int AnimIndex;

    public Action? OnOpenComplete, OnPlayAnimComplete, OnCloseComplete;
}
