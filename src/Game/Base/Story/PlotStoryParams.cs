namespace Vantry.Game;

/// <summary>The parameters of the form that tells a story.</summary>
public sealed class PlotStoryParams(int mode, int storyId)
{
    public int Mode = mode;
    public int StoryId = storyId;

    /// <summary>The animation with which the story begins.</summary>
    public int AnimIndex;

    /// <summary>The background for lines that name no scene; if null, the usual one.</summary>
    public Backdrop? Place;

    public Action? OnOpenComplete;
    public Action? OnPlayAnimComplete;
    public Action? OnCloseComplete;
}
