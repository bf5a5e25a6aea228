namespace Vantry.Game;

/// <summary>A lantern that somebody let fly.</summary>
public class LanternEntity : Entity
{
    public bool IsInASelectableState => false;

    public void OnClick()
    {
    }
}
