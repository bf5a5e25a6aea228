using Vantry.Config;

namespace Vantry.Tests.Config;

public sealed class GuidesTest
{
    /// <summary>A step that only talks ends with any tap, and keeps it. Whoever taps the button that it lights up would do so in vain.</summary>
    [Fact]
    public void Buttons_that_are_lit_up_answer()
    {
        var dead = Content.Tables.DTGuide.DataList.Where(static guide => guide.steps.Exists(static step => step is { isFinger: false, Forced: false }
            && step.GuideGameObjct.Split('/')[^1].Contains("Btn", StringComparison.Ordinal))).Select(static guide => guide.GuideID);
        Assert.Empty(dead);
    }

    /// <summary>Things without their guide stay silent.</summary>
    [Fact]
    public void Whatever_has_first_words_says_them() => Assert.Empty(Content.Tables.DTItemDef.DataList
        .Where(static row => row.FirstGetGuide != GuideID.None && Content.Tables.DTGuide.GetOrDefault(row.FirstGetGuide) == null).Select(static row => row.ID));
}
