namespace Vantry.Tests.Engine;

public sealed class SystemLocaleTest : IDisposable
{
    private static readonly string[] s_Names = ["LC_ALL", "LC_MESSAGES", "LANG"];
    private readonly string?[] m_Before = [.. s_Names.Select(Environment.GetEnvironmentVariable)];

    public void Dispose() => Set(m_Before);

    [Theory]
    [InlineData("ko_KR.UTF-8", null, "en_US.UTF-8", Language.Korean)]
    [InlineData("", "", "ko_KR.UTF-8", Language.Korean)]
    [InlineData(null, "zh_TW.UTF-8", "en_US.UTF-8", Language.ChineseTraditional)]
    [InlineData("C", null, "ko_KR.UTF-8", Language.English)]
    public void The_first_setting_that_says_anything_counts(string? all, string? messages, string? lang, Language expected)
    {
        Set([all, messages, lang]);
        Assert.Equal(expected, LocalizationComponent.SystemLanguage);
    }

    private static void Set(string?[] values)
    {
        foreach (var (name, value) in s_Names.Zip(values))
        {
            Environment.SetEnvironmentVariable(name, value);
        }
    }
}
