/*
 * Shows the elves on two pages, one by species and one by animation, both built from the figures
 * that ElfIn makes.
 */
using System.Numerics;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    /// <summary>Every elf in the poses of the board.</summary>
    [Page("elves")]
    private static void Elves()
    {
        Display.Background = Theme.GrassB;
        string[] poses = [ElfBody.Idle, ElfBody.Walk, ElfBody.Gather, ElfBody.Cute, ElfBody.Sleep];
        string[] species = Species();
        var list = new ListView(() => Ui.Row(), Bind) { CellSize = new Vector2(0, 150) }.Stretched();
        Roots.UI.Add(list);
        list.SetCount(species.Length);

        void Bind(UINode row, int index)
        {
            // Rows may be bound again for another index, so the old figures have to go first.
            row.DestroyChildren();
            foreach (string pose in poses)
            {
                row.Add(ElfIn(species[index], pose, 132));
            }
        }
    }

    /// <summary>Every animation in five still steps, and playing.</summary>
    [Page("poses")]
    private static void Poses()
    {
        Display.Background = Theme.GrassB;
        string[] species = Species();
        Roots.UI.Add(Ui.Scroll(Ui.Column([.. ElfBody.Data.AnimationNames.Select(Course)])).Stretched());

        UINode Course(string name, int index)
        {
            // Each animation is shown on a different species, so there must be at least as many
            // species as animations.
            var row = Ui.Row(Ui.Paragraph(name, Role.Tiny).Sized(86, 30), ElfIn(species[index], name, 96, 110)).Sized(0, 120);
            for (int i = 0; i < 5; i++)
            {
                var still = row.Add(ElfIn(species[index], name, 96, 110)).Figure;
                // Steps of a fifth: an animation of 2 seconds is stopped at 0, 0.4, 0.8, 1.2 and
                // 1.6. The end is left out, as the loop starts over there.
                still.Current!.TrackTime = i * 0.2f * still.Current.Duration;
                still.TimeScale = 0;
            }

            return row;
        }
    }

    private static FigureView ElfIn(string species, string pose, float width, float height = 146)
    {
        var figure = ElfBody.Create(species);
        figure.SetAnimation(pose, loops: true, 0);
        return new FigureView(figure, width, height);
    }

    /// <summary>
    /// Takes the part after the first slash, so many sprites under Elf/Name/ yield Name once.
    /// </summary>
    private static string[] Species() => [.. SpriteNamesIn("Elf/").Select(name => name.Split('/')[1]).Distinct()];
}
