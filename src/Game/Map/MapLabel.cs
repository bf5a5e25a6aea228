namespace Vantry.Game;

/// <summary>A small plate with a picture and a few words that floats above the map.</summary>
public sealed class MapLabel : Node
{
    private readonly Text m_Text;

    public MapLabel(string text, string picture = "") : base("Label")
    {
        m_Text = Ui.Text(text, Role.Label, 0.5f);
        float left = picture == "" ? 14 : 44;
        var plate = new Surface("Toast", static (canvas, rect, _) => canvas.Plate(rect, rect.Height / 2, Theme.Ink.Fade(0.8f), Theme.Ink.Fade(0.7f), Theme.Cream.Fade(0.8f), 2.4f));
        plate.SizeDelta = new Vector2(m_Text.PreferredSize.X + left + 16, 40);
        plate.Add(m_Text.Over(left, 0, 14));
        if (picture != "")
        {
            plate.Add(Ui.Picture(picture, 44).At(0, 0.5f, -2));
        }
        var board = Add(new WorldCanvas(plate) { Layer = SortingLayers.Default });
        board.LocalScale = new Vector3(0.05f, 0.05f, 1);
    }

    public string Value
    {
        get => m_Text.Value;
        set => m_Text.Value = value;
    }
}
