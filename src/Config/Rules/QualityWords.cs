namespace Vantry.Config;

public static class QualityWords
{
    public static readonly Quality[] BestFirst = [Quality.SS, Quality.S, Quality.A, Quality.B, Quality.C];

    /// <summary>The word for a quality in the player's language. It is never empty.</summary>
    public static string GetQualityLaunge(Quality quality) =>
        quality switch
        {
            Quality.C => ConfigEnv.Translate("良品"),
            Quality.B => ConfigEnv.Translate("优品"),
            Quality.A => ConfigEnv.Translate("珍品"),
            Quality.S => ConfigEnv.Translate("极品"),
            Quality.SS => ConfigEnv.Translate("绝品"),
            _ => quality.ToString(),
        };
}
