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
        string[] poses = [ElfBody.Idle, ElfBody.Walk, ElfBody.Gather, ElfBody.Cute, ElfBody.Sleep], species = Species();
        var list = new ListView(() => Ui.Row(), Bind) { Cell = new Vector2(0, 150) }.Over();
        Roots.UI.Add(list);
        list.SetCount(species.Length);

        void Bind(UINode row, int index)
        {
            row.DestroyChildren();
            foreach (string pose in poses)
            {
                row.Add(ElfIn(species[index], pose, 132));
            }
        }
    }

    /// <summary>Every movement, with its name.</summary>
    [Page("poses")]
    private static void Poses()
    {
        Display.Background = Theme.GrassB;
        string[] species = Species();
        var cells = ElfBody.Data.AnimationNames.Select((name, i) => Ui.Column(ElfIn(species[i % species.Length], name, 160), Ui.Text(name, Role.Note, 0.5f).Sized(160, 30)));
        Roots.UI.Add(Ui.Scroll(Ui.Grid(172, 240, [.. cells])).Over());
    }

    private static FigureView ElfIn(string species, string pose, float width)
    {
        var figure = ElfBody.Create(species);
        figure.SetAnimation(pose, true, 0);
        return new FigureView(figure, width, 146);
    }

    private static string[] Species() => [.. Named("Elf/").Select(name => name.Split('/')[1]).Distinct()];
}
