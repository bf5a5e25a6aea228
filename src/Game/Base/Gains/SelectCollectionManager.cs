namespace Vantry.Game;

/// <summary>What the player wants to have collected first.</summary>
public sealed class SelectCollectionManager : SingLeton<SelectCollectionManager>
{
    /// <summary>Elves wait to be sent there.</summary>
    public bool NeedDispatch => false;

    /// <summary>The thing that they should gather.</summary>
    public int FOCUS_ConfigId => 0;
}
