using Vantry.Config;

namespace Vantry.Tests.Config;

public sealed class GuidesTest
{
    /// <summary>A step without a finger ends with any tap, which doesn't reach the button. So such a step must not highlight one.</summary>
    [Fact]
    public void Buttons_that_are_lit_up_answer()
    {
        var dead = Content
            .Tables.DTGuide.DataList.Where(static guide =>
                guide.steps.Exists(static step =>
                    step is { isFinger: false, Forced: false }
                    && step.GuideGameObjct.Split('/')[^1].Contains("Btn", StringComparison.Ordinal)
                )
            )
            .Select(static guide => guide.GuideID);
        Assert.Empty(dead);
    }

    /// <summary>Without its guide, an item would show no text when the player first gets it.</summary>
    [Fact]
    public void Whatever_has_first_words_says_them() =>
        Assert.Empty(
            Content
                .Tables.DTItemDef.DataList.Where(static row =>
                    row.FirstGetGuide != GuideID.None && Content.Tables.DTGuide.GetOrDefault(row.FirstGetGuide) == null
                )
                .Select(static row => row.ID)
        );
}
