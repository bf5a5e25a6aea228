namespace Vantry.Engine;

/// <summary>What was just seen of a node. It fades away while the node itself is gone already, so that nobody has to wait for it.</summary>
public sealed class Afterimage : UINode
{
    private readonly SKPicture m_Picture;

    private Afterimage(SKPicture picture) : base("Afterimage") => m_Picture = picture;

    /// <summary>Call it before the node changes. Without a window there is nothing to fade.</summary>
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
        canvas.SaveLayer(Pen.Fill(SKColors.White.Fade(alpha)));
        canvas.ResetMatrix();
        canvas.DrawPicture(m_Picture);
        canvas.Restore();
    }

    protected override void OnDestroy() => m_Picture.Dispose();
}
