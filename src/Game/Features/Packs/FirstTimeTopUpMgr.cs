namespace Vantry.Game;

/// <summary>What comes with a first purchase, over three days.</summary>
public sealed class FirstTimeTopUpMgr : SingLeton<FirstTimeTopUpMgr>
{
    /// <summary>Asks which packs there are, and what of them was taken.</summary>
    public void GetFirstTimeTopUpInfo()
    {
    }
}
