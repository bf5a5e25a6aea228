namespace Vantry.Game;

/// <summary>Leads new players by the hand.</summary>
public sealed class GuideManager : SingLeton<GuideManager>
{
    private const string c_ClosedKey = "closeGuide";

    private bool m_CloseGuide = DataFolder.Prefs.GetInt(c_ClosedKey) == 1;

    /// <summary>All guides are switched off on this device.</summary>
    public bool closeGuide
    {
        get => m_CloseGuide;
        set
        {
            m_CloseGuide = value;
            DataFolder.Prefs.Set(c_ClosedKey, value ? 1 : 0);
        }
    }

    /// <summary>A guide points at something on the map, and nothing else may be touched.</summary>
    public bool IsScreenGuideFingerEnable => false;

    /// <summary>Whether the guide's finger points at one of these tiles; without a guide everything may be touched.</summary>
    public bool CheckGuideSelectEnd(MetaTile? metaTile) => true;

    /// <summary>The player did what the finger showed.</summary>
    public void FingerCheckGuideSuccess()
    {
    }

    public void ShowGuide(GuideID guideID)
    {
    }
}
