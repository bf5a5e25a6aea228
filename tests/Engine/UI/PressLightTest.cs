/*
 * Checks the light that a pressed button throws on the picture below it, by comparing the middle
 * pixel of a 750 by 1334 screen with the picture's plain grey. The pressed state is set directly,
 * without any input.
 */
namespace Vantry.Tests.Engine;

public sealed class PressLightTest : EngineTest
{
    private readonly Button m_Button = new("Over a picture");
    private readonly UINode m_Card = new("Card", 100, 100);

    public PressLightTest()
    {
        Screen.Resize(750, 1334);
        m_Card.Add(new Surface("Picture", static (canvas, rect, _) => canvas.DrawRect(rect, Pen.Fill(SKColors.Gray))).Stretched());
        m_Card.Add(m_Button.OnClicked(static () => { }).Stretched());
        Roots.UI.Add(m_Card.AtAnchor(0.5f, 0.5f));
        Assert.False(IsLit());
    }

    [Fact]
    public void The_picture_below_an_invisible_button_is_lit_until_the_finger_goes()
    {
        m_Button.SetPressed(true);
        Assert.True(IsLit());
        RunFrames(60);
        Assert.True(IsLit());
        m_Button.SetPressed(false);
        // The light may fade, so it gets thirty frames to go out.
        RunFrames(30);
        Assert.False(IsLit());
    }

    [Fact]
    public void What_is_hidden_during_a_press_comes_back_without_light()
    {
        m_Button.SetPressed(true);
        m_Card.ActiveSelf = false;
        // No frame runs between hiding and showing, so the light has to vanish at once instead of
        // fading.
        m_Card.ActiveSelf = true;
        Assert.False(IsLit());
    }

    private static bool IsLit()
    {
        using var picture = Display.Capture();
        using var pixels = picture.PeekPixels();
        return pixels.GetPixelColor(375, 667) != SKColors.Gray;
    }
}
