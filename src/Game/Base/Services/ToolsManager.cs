namespace Vantry.Game;

/// <summary>Saves pictures of the screen, for sharing.</summary>
public sealed class ToolsManager : FrameworkComponent
{
    private const int c_MaxPictureSize = 720;

    /// <summary>Where players expect their pictures. Tests have a folder of their own.</summary>
    public static string PictureFolder { get; set; } =
        Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.DoNotVerify);

    /// <summary>The file of the last picture that was kept; "" if there is none. Each has a new one.</summary>
    public string savePath { get; private set; } = "";

    /// <summary>The last picture as a data URL, small enough for a web page; "" if there is none.</summary>
    public string imageBase64 { get; private set; } = "";

    /// <summary>Takes a picture of the part of the screen that a node covers, at the end of this frame.</summary>
    /// <param name="onCaptured">Called with the picture, or with null if the node can't be seen.</param>
    public static void Capture(UINode targetImage, Action<SKImage?> onCaptured) =>
        MainThread.Post(() =>
        {
            var area = targetImage.IsDestroyed ? SKRectI.Empty : ClampToScreen(GetImageScreenRect(targetImage));
            if (area.IsEmpty)
            {
                Log.Error("Image不在屏幕可视区域内！");
            }

            onCaptured(area.IsEmpty ? null : CaptureWithoutButtons(area));
        });

    /// <summary>Takes a picture, and saves it.</summary>
    /// <param name="_action">Called if the picture was saved.</param>
    /// <param name="onFinished">Called in any case.</param>
    public void CaptureAndSave(UINode targetImage, Action? _action, Action? onFinished = null) =>
        Capture(
            targetImage,
            picture =>
            {
                if (picture == null)
                {
                    onFinished?.Invoke();
                    return;
                }

                string path = NewPath();
                savePath = path;
                // Done in the background, because it takes longer than a frame.
                var saving = Task.Run(() => SavePicture(picture, path));
                if (Display.Gpu == null)
                {
                    Task.WaitAny(saving);
                }

                saving.ContinueWith(
                    saved =>
                        MainThread.Post(() =>
                        {
                            var dataUrl = saved.IsCompletedSuccessfully ? saved.Result : null;
                            if (dataUrl != null)
                            {
                                Log.Info("截图保存成功：" + path);
                                imageBase64 = dataUrl;
                                _action?.Invoke();
                            }
                            else
                            {
                                TipsForm.ShowMessage(Texts.Get("UI/Share/Failed"));
                            }

                            onFinished?.Invoke();
                        }),
                    TaskContinuationOptions.ExecuteSynchronously
                );
            }
        );

    /// <summary>Scales a picture to the largest size that fits. Small pictures are enlarged.</summary>
    public static SKImage ScaleTexture(SKImage source, int maxWidth, int maxHeight)
    {
        float factor = MathF.Min(maxWidth / (float)source.Width, maxHeight / (float)source.Height);
        var info = new SKImageInfo((int)MathF.Round(factor * source.Width), (int)MathF.Round(factor * source.Height));
        using var surface = SKSurface.Create(info);
        surface.Canvas.DrawImage(source, info.Rect, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return surface.Snapshot();
    }

    // Two pictures of the same second have different names, even if the first isn't written yet.
    private string NewPath()
    {
        string name = Path.Combine(PictureFolder, $"Vantry {DateTime.Now:yyyy-MM-dd HH.mm.ss}");
        string path = name + ".png";
        for (int i = 2; path == savePath || File.Exists(path); i++)
        {
            path = $"{name} ({i}).png";
        }

        return path;
    }

    private static SKImage CaptureWithoutButtons(SKRectI area)
    {
        List<UINode> nodes = [];
        Roots.UI.GetAllInChildren(nodes);
        // Large buttons without a face, such as elves, stay, because they are what the picture is about.
        // The group of messages also has the effect of the last tap.
        var hidden = nodes
            .Where(static node =>
                node is TextButton or CloseButton or RedDot or Button { Children: [Image] } or { Name: "Plus" or "Share" }
            )
            .Append(GameEntry.UI.GetUIGroup(UIGroupId.Tips).Node)
            .Select(static node => (node, node.Alpha))
            .ToArray();
        Array.ForEach(hidden, static entry => entry.node.Alpha = 0);
        var picture = Display.Capture(area);
        Array.ForEach(hidden, static entry => entry.node.Alpha = entry.Alpha);
        return picture;
    }

    // Saves a picture, and returns its data URL; null if the file can't be written.
    private static string? SavePicture(SKImage picture, string path)
    {
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        return SafeFile.Write(path, png.AsSpan()) ? GenerateValidWXBase64(picture) : null;
    }

    private static string GenerateValidWXBase64(SKImage picture)
    {
        using var scaled = ScaleTexture(picture, c_MaxPictureSize, c_MaxPictureSize);
        using var png = scaled.Encode(SKEncodedImageFormat.Png, 100);
        return "data:image/png;base64," + Convert.ToBase64String(png.AsSpan());
    }

    // In pixels, from the upper left corner.
    private static SKRectI GetImageScreenRect(UINode node)
    {
        Vector2 low = Screen.FromUI(node.ToWorld(-node.Pivot * node.Size));
        Vector2 high = Screen.FromUI(node.ToWorld((Vector2.One - node.Pivot) * node.Size));
        return SKRectI.Round(new SKRect(low.X, Screen.Height - high.Y, high.X, Screen.Height - low.Y));
    }

    // An area that reaches beyond the left or lower edge is cut there, and extended on the other side if possible.
    private static SKRectI ClampToScreen(SKRectI area)
    {
        if (!area.IntersectsWith(new SKRectI(0, 0, Screen.Width, Screen.Height)))
        {
            return SKRectI.Empty;
        }

        int left = Math.Max(area.Left, 0);
        int bottom = Math.Min(area.Bottom, Screen.Height);
        return new SKRectI(left, Math.Max(bottom - area.Height, 0), Math.Min(left + area.Width, Screen.Width), bottom);
    }
}
