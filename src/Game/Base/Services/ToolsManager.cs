namespace Vantry.Game;

/// <summary>Keeps pictures of the screen, to be shown to others.</summary>
public sealed class ToolsManager : FrameworkComponent
{
    private const int c_Largest = 720;

    /// <summary>Where players look for pictures. The next one replaces the last.</summary>
    public string savePath { get; set; } = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.DoNotVerify), "Vantry.png");

    /// <summary>The last picture as a web page takes it, small enough to be sent; "" when there is none.</summary>
    public string imageBase64 { get; private set; } = "";

    /// <summary>Keeps what the screen shows of a node when this frame is over.</summary>
    /// <param name="_action">Only when there is a picture.</param>
    /// <param name="over">Whether there is one or not.</param>
    public void CaptureAndSave(UINode targetImage, Action? _action, Action? over = null) => MainThread.Post(() =>
    {
        var area = targetImage.IsDestroyed ? SKRectI.Empty : ClampToScreen(GetImageScreenRect(targetImage));
        if (area.IsEmpty)
        {
            Log.Error("Image不在屏幕可视区域内！");
            over?.Invoke();
            return;
        }
        using var screen = Display.Capture();
        var picture = screen.Subset(area);
        string path = savePath;
        // Making files of it takes longer than a frame.
        var keeping = Task.Run(() => Keep(picture, path));
        if (Display.Gpu == null)
        {
            Task.WaitAny(keeping);
        }
        keeping.ContinueWith(kept => MainThread.Post(() =>
        {
            if (kept is { IsCompletedSuccessfully: true, Result: { } forWeb })
            {
                Log.Info("截图保存成功：" + path);
                imageBase64 = forWeb;
                _action?.Invoke();
            }
            else
            {
                TipsForm.ShowMessage(Texts.Get("UI/Share/Failed"));
            }
            over?.Invoke();
        }), TaskContinuationOptions.ExecuteSynchronously);
    });

    /// <summary>As large as fits, larger than it was if there is room.</summary>
    public static SKImage ScaleTexture(SKImage source, int maxWidth, int maxHeight)
    {
        float factor = MathF.Min(maxWidth / (float)source.Width, maxHeight / (float)source.Height);
        var info = new SKImageInfo((int)MathF.Round(factor * source.Width), (int)MathF.Round(factor * source.Height));
        using var surface = SKSurface.Create(info);
        surface.Canvas.DrawImage(source, info.Rect, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return surface.Snapshot();
    }

    // What a web page takes, or nothing where it can't be written.
    private static string? Keep(SKImage picture, string path)
    {
        using (picture)
        {
            using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
            return SafeFile.Write(path, png.AsSpan()) ? GenerateValidWXBase64(picture) : null;
        }
    }

    private static string GenerateValidWXBase64(SKImage picture)
    {
        using var scaled = ScaleTexture(picture, c_Largest, c_Largest);
        using var png = scaled.Encode(SKEncodedImageFormat.Png, 100);
        return "data:image/png;base64," + Convert.ToBase64String(png.AsSpan());
    }

    // In pixels from the upper left.
    private static SKRectI GetImageScreenRect(UINode node)
    {
        Vector2 low = Screen.FromUI(node.ToWorld(-node.Pivot * node.Size)), high = Screen.FromUI(node.ToWorld((Vector2.One - node.Pivot) * node.Size));
        return SKRectI.Round(new SKRect(low.X, Screen.Height - high.Y, high.X, Screen.Height - low.Y));
    }

    // What reaches past the left or the lower edge keeps its size, as far as the screen has it.
    private static SKRectI ClampToScreen(SKRectI area)
    {
        if (!area.IntersectsWith(new SKRectI(0, 0, Screen.Width, Screen.Height)))
        {
            return SKRectI.Empty;
        }
        int left = Math.Max(area.Left, 0), bottom = Math.Min(area.Bottom, Screen.Height);
        return new SKRectI(left, Math.Max(bottom - area.Height, 0), Math.Min(left + area.Width, Screen.Width), bottom);
    }
}
