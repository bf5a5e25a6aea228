namespace Vantry.Game;

public sealed class UIDialogueBubbleEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public required int StoryId { get; init; }

    /// <summary>The positions of the two speakers.</summary>
    public required Vector3 Role1vec { get; init; }
    public required Vector3 Role2vec { get; init; }
}

/// <summary>
/// A dialogue of two people on the map, with a speech bubble over the one who is speaking. The player can't move the map until its end.
/// </summary>
public sealed class UIDialogueBubbletEntity : UIStoryEntity
{
    private const float c_UsualZoom = 25;
    private const float c_ZoomSeconds = 0.5f;

    private UIDialogueBubbleEntityData m_UIDialogueBubbleEntityData = null!;

    internal static UINode Build() =>
        Sheet(
            190,
            new Surface("NameBG", PaintPlate, 8)
                .Sized(190, 46)
                .AtAnchor(0, 1, 18, 24)
                .With(Ui.Text("", Role.Label, 0.5f).Named("Name").Stretched(12, 4, 12, 4))
        );

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        m_UIDialogueBubbleEntityData = (UIDialogueBubbleEntityData)userData!;
        StartStory(m_UIDialogueBubbleEntityData.StoryId);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        base.OnHide(isShutdown, userData);
        if (isShutdown)
        {
            return;
        }

        // The map is unlocked even if the dialogue was interrupted.
        RoleMgr.Instance.PlayerRole?.ToMove();
        GameEntry.Event.Fire(this, PlayOpenAnimEventArgs.Create());
        GameEntry.CameraManager.SetCameraIsLock(false);
        GameEntry.CameraManager.ProhibitZooming = false;
        GameEntry.CameraManager.PlayCameraZoomAnim(c_UsualZoom, c_ZoomSeconds);
    }

    protected override void ShowLine(DRPlot line)
    {
        Find<Text>("Bg/NameBG/Name").Value = line.SpeakerName == "" ? "" : Texts.Get(line.SpeakerName);
        var plate = Find<Surface>("Bg/NameBG");
        plate.ActiveSelf = line.SpeakerName != "";
        if (line.SpeakerPlace is 1 or 2)
        {
            UpdatePos(line.SpeakerPlace == 2 ? m_UIDialogueBubbleEntityData.Role1vec : m_UIDialogueBubbleEntityData.Role2vec);
            plate.Color = line.SpeakerPlace == 2 ? Theme.Title : Theme.Calm;
        }
    }

    private static void PaintPlate(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawPlate(rect, 12, key.Color.Lighten(0.12f), key.Color.Darken(0.08f), key.Color.Darken(0.45f), 3);
}
