using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>One thing that was drawn.</summary>
internal static partial class Gallery
{
    [Look("look-drawn-one")]
    private static UINode DrawnOne()
    {
        var place = new Place("", Backdrops.Picture("DrawCards/Place/Tide"));
        var scroll = PackFigures.Create("Gacha/ResultSingleEff")!;
        scroll.Figure.SetAnimation("Idle", false, 0)!.TrackTime = 1.2f;
        place.Stage.With(new Rays(Theme.Lamp).Put(-25, 170, 800), scroll.Put(0, 54, 750, 1000), new ElfView("1120001", ElfBody.Cute, 430).Stand(375, 888),
            new Surface("Ribbon", Surfaces.Ribbon, 50) { Color = Theme.Quality[4] }.Put(95, 1024, 560, 86), Ui.Quality(4, 56).Put(150, 1038),
            Ui.Shout(T("Lifeguard Stripes", "救生员条纹衫"), 34, Theme.Quality[4].Dark(0.6f)).Put(232, 1038, 352, 52),
            Ui.Shout(T("New", "新"), 30, Theme.Stop.Dark(0.55f)).Put(540, 1000, 110, 40).Turned(8),
            new Surface("Pill", Furniture.Pill).Put(225, 1160, 300, 60).With(new Check(T("Skip the others", "跳过其余")).Over(22, 10, 14, 10)));
        return place;
    }

    /// <summary>What it is truly worth, in percent of the price.</summary>
    private static Surface Rebate(string worth) => new Surface("Tag", Surfaces.Tag) { Color = Theme.Stop }.Sized(166, 50)
        .With(Ui.Shout(T($"Worth {worth}", $"超值 {worth}"), 22, Theme.Stop.Dark(0.55f)).Over(6, 4, 18));
}
