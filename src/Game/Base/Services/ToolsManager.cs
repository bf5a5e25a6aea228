namespace Vantry.Game;

/// <summary>Keeps pictures of the screen, to be shown to others.</summary>
public sealed class ToolsManager : FrameworkComponent
{
    /// <summary>Where players look for pictures. The next one replaces the last.</summary>
    public string savePath { get; set; } = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.DoNotVerify), "Vantry.png");

    /// <summary>Keeps what the screen shows of a node when this frame is over.</summary>
    /// <param name="_action">Only when there is a picture.</param>
    public void CaptureAndSave(UINode targetImage, Action? _action) => MainThread.Post(() =>
    {
        var area = GetImageScreenRect(targetImage);
        if (targetImage.IsDestroyed || area.IsEmpty)
        {
            Log.Error("Image不在屏幕可视区域内！");
            return;
        }
        using var screen = Display.Capture();
        using var picture = screen.Subset(area);
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        if (SafeFile.Write(savePath, png.AsSpan()))
        {
            Log.Info("截图保存成功：" + savePath);
            _action?.Invoke();
        }
        else
        {
            TipsForm.ShowMessage(Texts.Get("UI/Share/Failed"));
        }
    });

    // The part of the node that is on the screen, in pixels from the upper left.
    private static SKRectI GetImageScreenRect(UINode node)
    {
        Vector2 low = Screen.FromUI(node.ToWorld(-node.Pivot * node.Size)), high = Screen.FromUI(node.ToWorld((Vector2.One - node.Pivot) * node.Size));
        return SKRectI.Intersect(
            SKRectI.Round(new SKRect(low.X, Screen.Height - high.Y, high.X, Screen.Height - low.Y)), new SKRectI(0, 0, Screen.Width, Screen.Height));
    }
}
