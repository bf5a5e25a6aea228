using Vantry.Game;

namespace Vantry.Tests.Util;

public sealed class TextsTest : Engine.EngineTest
{
    [Theory]
    [InlineData("{0} {0:day|days}", 1, "1 day")]
    [InlineData("{0} {0:day|days}", 21, "21 days")]
    [InlineData("{0}{0:을|를}", "책", "책을")]
    [InlineData("{0}{0:을|를}", "<color=#79C051>의자</color>", "<color=#79C051>의자</color>를")]
    [InlineData("{0}{0:이|가}", 10, "10이")]
    [InlineData("{0}{0:으로|로}", "거실", "거실로")]
    [InlineData("{0}{0:으로|로}", "부엌", "부엌으로")]
    [InlineData("{0:00}", 7, "07")]
    public void Words_go_with_the_value_beside_them(string text, object value, string expected)
    {
        Framework.Register(new LocalizationComponent()).Load($"Test/Text\t{text}");
        Assert.Equal(expected, Texts.Get("Test/Text", value));
    }
}
