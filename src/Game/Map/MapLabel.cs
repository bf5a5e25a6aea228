/*
 * Draws a rounded plate just wide enough for its text, with room on the left for an optional
 * picture, and puts it on a canvas in the world. Its size on screen is corrected in every frame.
 * RiseAndFade is a one-way trip, since the label destroys itself at the end.
 */
namespace Vantry.Game;

/// <summary>A small plate with a picture and a few words that floats above the map.</summary>
public sealed class MapLabel : Node
{
    private readonly Text m_Text;
    private readonly Surface m_Plate;

    public MapLabel(string text, string picture = "") : base("Label")
    {
        m_Text = Ui.Text(text, Role.Label, 0.5f);
        float left = picture == "" ? 14 : 44;
        m_Plate = new Surface("Toast", static (canvas, rect, _) => canvas.Plate(rect, rect.Height / 2, Theme.Ink.Fade(0.8f), Theme.Ink.Fade(0.7f), Theme.Cream.Fade(0.8f), 2.4f));
        // A text 100 wide with a picture gives 100 + 44 + 16 = 160.
        m_Plate.SizeDelta = new Vector2(m_Text.PreferredSize.X + left + 16, 40);
        m_Plate.Add(m_Text.Over(left, 0, 14));
        if (picture != "")
        {
            m_Plate.Add(Ui.Picture(picture, 44).At(0, 0.5f, -2));
        }
        var board = Add(new WorldCanvas(m_Plate) { Layer = SortingLayers.Default });
        Resize();
        Scope.EachFrame(Resize);

        // Scales the board and not the label, so that RiseAndFade can scale the label itself
        // without the two overwriting each other.
        void Resize() => board.LocalScale = new Vector3(new Vector2(0.05f * CameraManager.ReadableScale), 1);
    }

    public string Value
    {
        get => m_Text.Value;
        set => m_Text.Value = value;
    }

    /// <summary>It pops up, rises, fades and is gone.</summary>
    public void RiseAndFade()
    {
        LocalScale = new Vector3(0, 0, 1);
        // The fade is joined to the rise and takes 2 seconds of its 2.2, so the label is invisible
        // before it is destroyed.
        Scope.Sequence()
            .Append(this.ScaleTo(1, 0.25f).SetEase(Eases.OutBack))
            .Append(this.MoveYTo(LocalPosition.Y + 2.5f, 2.2f).SetEase(Eases.OutCubic))
            .Join(Scope.Tween(1, 0, 2, alpha => m_Plate.Alpha = alpha).SetEase(Eases.InCubic))
            .OnComplete(Destroy);
    }
}
