namespace Vantry.Game;

/// <summary>The rush of guests at the restaurant.</summary>
public sealed class GuestTideMgr : MonoSingLeton<GuestTideMgr>
{
    public void Initialization()
    {
    }
}
