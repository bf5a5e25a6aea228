namespace Vantry.Game;

/// <summary>A player who walks about on a map.</summary>
public class PlayerRoleEntity : Entity
{
    public bool IsInASelectableState => false;
    public bool IsInADraggableState => false;

    public void ShowSelected()
    {
    }

    public void HideSelected()
    {
    }

    /// <summary>It follows the finger.</summary>
    public void ToDrag()
    {
    }

    /// <summary>It goes to a place, and bows there until it is told to go on.</summary>
    public void ToWorship(Vector3 place, bool isLeft)
    {
    }

    /// <summary>It appears at a place and stays there, until it is told to go on.</summary>
    public void ToAppearIdle(Vector3 place, int direction)
    {
    }

    /// <summary>It walks about again.</summary>
    public void ToMove()
    {
    }

    /// <summary>It does again what it likes.</summary>
    public void SetNextState()
    {
    }
}

/// <summary>Somebody who stands on the map and has something to say.</summary>
public class NPCRoleEntity : Entity
{
    public bool IsInASelectableState => false;

    public void OnClick()
    {
    }
}

/// <summary>A lantern that somebody let fly.</summary>
public class LanternEntity : Entity
{
    public bool IsInASelectableState => false;

    public void OnClick()
    {
    }
}
