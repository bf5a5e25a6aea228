namespace Vantry.Game;

/// <summary>Turns places of the interface into shares of its size, as masks want them.</summary>
public sealed class AdapterScreen : MonoSingLeton<AdapterScreen>
{
    private const float c_Delay = 0.75f;
    private float _size = 1;
    private Vector2? _match;

    public Vector2 CurrentResolution => new(Screen.Width, Screen.Height);
    public float ScreenWidthPerHeight => CurrentResolution.X / CurrentResolution.Y;

    /// <summary>The interface's size, unless another one was set.</summary>
    public float Width => (_match ?? Screen.UISize).X;
    public float Height => (_match ?? Screen.UISize).Y;

    /// <summary>What a pixel of the screen is on the map.</summary>
    public float MovePiexlToScale => _size / (CurrentResolution.Y * 0.5f);

    public void SetMatchHeight(float matchHeight) => _match = new Vector2(ScreenWidthPerHeight * matchHeight, matchHeight);

    /// <summary>How much of the map the camera sees.</summary>
    public void OnChangeSize(float size) => _size = size;

    public float w2x(float w) => w / Width;
    public float h2y(float h) => h / Height;

    /// <summary>From the middle (0), the right (1) or the left edge (-1).</summary>
    /// <param name="circlex">The same place, from the middle.</param>
    public float x2p(float x, int dir, out float circlex)
    {
        (circlex, float share) = dir switch
        {
            0 => (x, (Width / 2 + x) / Width),
            1 => (Width / 2 + x, (Width + x) / Width),
            -1 => (x - Width / 2, x / Width),
            _ => (0, 0)
        };
        return share;
    }

    /// <summary>From the middle upwards; the share counts from the top.</summary>
    public float y2p(float y) => (Height / 2 - y) / Height;

    /// <summary>The same in pixels of the screen.</summary>
    public float a_x2p(float x, int dir) => dir switch
    {
        0 => (CurrentResolution.X / 2 + x) / CurrentResolution.X,
        1 => (CurrentResolution.X + x) / CurrentResolution.X,
        -1 => x / CurrentResolution.X,
        _ => 0
    };

    public float a_y2p(float y, int dirY) => dirY == -1 ? (CurrentResolution.Y - y) / CurrentResolution.Y : 0;

    /// <summary>Does something a moment later.</summary>
    public void Coroutine(Action action) => Scope.Delay(c_Delay, action);
}
