namespace Vantry.Config;

/// <summary>Red dots that depend on what other players have done, and that only the server knows.</summary>
public enum RedPointType
{
    None,
    Friends,
    SocialClub,
}
