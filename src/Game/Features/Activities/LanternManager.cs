namespace Vantry.Game;

/// <summary>Lanterns with wishes, which players send up over the island.</summary>
public sealed class LanternManager : SingLeton<LanternManager>
{
    public void HideLantern()
    {
    }

    public void OnLanternUnlock(int lanternId)
    {
    }

    /// <param name="isInit">The map has just been built.</param>
    public void LoadMapLantern(bool isInit)
    {
    }

    /// <summary>Points at the lanterns.</summary>
    public void ShowGuideUI()
    {
    }
}
