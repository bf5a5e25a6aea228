namespace Vantry.Config;

public static class QualityWords
{
    public static readonly Quality[] BestFirst = [Quality.SS, Quality.S, Quality.A, Quality.B, Quality.C];

    /// <summary>The word for a quality in the player's language. It is never empty.</summary>
    public static string GetQualityLaunge(Quality quality) => quality switch
    {
        Quality.C => ConfigEnv.Say("良品"),
        Quality.B => ConfigEnv.Say("优品"),
        Quality.A => ConfigEnv.Say("珍品"),
        Quality.S => ConfigEnv.Say("极品"),
        Quality.SS => ConfigEnv.Say("绝品"),
        _ => quality.ToString()
    };
}
