namespace Vantry.Engine;

/// <summary>A copy of a node that fades out after the node itself has gone, so that the player doesn't have to wait for the fading.</summary>
public sealed class Afterimage : UINode
{
    private readonly SKImage m_Image;

    private Afterimage(SKImage image)
        : base("Afterimage") => m_Image = image;

    /// <summary>Leaves a fading copy of the node. Has to be called before the node changes. Without a window it does nothing.</summary>
    public static void FadeOutCopy(UINode node, float seconds)
    {
        if (node.Parent is not { } parent || Display.LastFrame < Clock.Frame - 1)
        {
            return;
        }

        using var surface = Display.CreateSurface(Screen.Width, Screen.Height);
        node.DrawTree(surface.Canvas, Display.View);
        var copy = parent.Add(new Afterimage(surface.Snapshot()));
        copy.SiblingIndex = node.SiblingIndex;
        copy.Scope.Tween(1, 0, seconds, alpha => copy.Alpha = alpha).RunInRealTime().OnComplete(copy.Destroy);
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        canvas.Save();
        canvas.ResetMatrix();
        canvas.DrawImage(m_Image, 0, 0, Sprite.LinearSampling, Pen.Faded(alpha));
        canvas.Restore();
    }

    protected override void OnDestroy() => m_Image.Dispose();
}
