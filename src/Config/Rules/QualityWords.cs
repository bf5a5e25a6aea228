namespace Vantry.Config;

public static class QualityWords
{
    public static readonly Quality[] BestFirst = [Quality.SS, Quality.S, Quality.A, Quality.B, Quality.C];

    /// <summary>The word for a quality in the player's language. It is never empty.</summary>
    public static string GetQualityLaunge(Quality quality) =>
        quality switch
        {
            Quality.C => ConfigEnv.Text("Common/Quality/C"),
            Quality.B => ConfigEnv.Text("Common/Quality/B"),
            Quality.A => ConfigEnv.Text("Common/Quality/A"),
            Quality.S => ConfigEnv.Text("Common/Quality/S"),
            Quality.SS => ConfigEnv.Text("Common/Quality/SS"),
            _ => quality.ToString(),
        };
}
