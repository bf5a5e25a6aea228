namespace Vantry.Engine;

/// <summary>The last look of a node, which fades out after the node itself has gone, so that nobody has to wait for the fading.</summary>
public sealed class Afterimage : UINode
{
    private readonly SKPicture m_Picture;
    private SKImage? m_Image;

    private Afterimage(SKPicture picture) : base("Afterimage") => m_Picture = picture;

    /// <summary>Leaves an afterimage. Call it before the node changes. Without a window it does nothing.</summary>
    public static void Leave(UINode node, float seconds)
    {
        if (node.Parent is not { } parent || Display.LastFrame < Clock.Frame - 1)
        {
            return;
        }
        using var recorder = new SKPictureRecorder();
        node.DrawTree(recorder.BeginRecording(SKRect.Create(Screen.Width, Screen.Height)), Display.View);
        var image = parent.Add(new Afterimage(recorder.EndRecording()));
        image.SiblingIndex = node.SiblingIndex;
        image.Scope.Tween(1, 0, seconds, alpha => image.Alpha = alpha).OnRealTime().OnComplete(image.Destroy);
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        m_Image ??= Paint();
        canvas.Save();
        canvas.ResetMatrix();
        canvas.DrawImage(m_Image, 0, 0, Sprite.Plain, Pen.Faded(alpha));
        canvas.Restore();
    }

    protected override void OnDestroy()
    {
        m_Picture.Dispose();
        m_Image?.Dispose();
    }

    private SKImage Paint()
    {
        using var surface = Display.CreateSurface(Screen.Width, Screen.Height);
        surface.Canvas.DrawPicture(m_Picture);
        // It would keep the pages of its pictures, and the next form's pictures would need copies of them.
        m_Picture.Dispose();
        return surface.Snapshot();
    }
}
