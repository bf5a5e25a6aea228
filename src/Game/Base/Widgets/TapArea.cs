namespace Vantry.Game;

/// <summary>A form that goes on at a tap anywhere. A drag was meant for what was there before the form came.</summary>
public sealed class TapArea(string name) : Button(name)
{
    protected override void OnClick(PointerEvent e)
    {
        if (!e.HasMoved)
        {
            base.OnClick(e);
        }
    }
}
