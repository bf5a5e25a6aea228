using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private const int c_Talk = 232032;
    private const int c_Note = 1001101;

    [Sample(UIFormId.PlotStoryFormForGuide)]
    private static object GuideStory() => new PlotStoryParams(PlotStoryMode.OnItsOwn, c_Talk);

    [Sample(UIFormId.SpecImageTextForm)]
    private static object Note() => new PlotStoryParams(PlotStoryMode.OverMap, c_Note);

    [Sample(UIFormId.BlackImageTextForm)]
    private static object DarkNote() => Note();

    /// <summary>A speech bubble on the map.</summary>
    [OverMap("talk")]
    private static void Talk()
    {
        var things = ItemMgr
            .Instance.ItemDic.Values.Where(static item => item.Entity != null)
            .Select(static item => item.Entity!.Node)
            .ToArray();
        DialogBubbleEntityManager.Instance.OpenDialogBubbleEntity(things[0], TilePosition(-14, 10), c_Talk);
        DialogBubbleEntityManager.Instance.OpenVoiceEntity(things[^1]);
    }

    /// <summary>The cutscene in which the island arrives.</summary>
    [OverMap("cutscene")]
    private static void Cutscene()
    {
        var director = Roots.UI.Add(
            new PlayableDirector()
                .Stretched()
                .With(
                    Backdrops.Picture("PackageBigImg1/workshop"),
                    new Image().Named("Island").AtAnchor(0.5f, 0.5f).Hidden(),
                    new Image().Named("Parcel").AtAnchor(0.5f, 0.5f).Hidden(),
                    new EffectSpot("Part/Sparks").Named("Sparks").AtAnchor(0.5f, 0.5f),
                    new UIEntityAnchoring().Named("You").Sized(300, 330).AtAnchor(0.5f, 0.5f, -180, -260),
                    Ui.Paragraph("", Role.Heading, 0.5f).Named("Note").Sized(600, 200).AtAnchor(0.5f, 0.5f, 0, 380)
                )
        );
        TimelineMgr.Instance.LoadTimelineByFileName("Opening", director);
        TimelineMgr.Instance.Play("Opening");
    }
}
