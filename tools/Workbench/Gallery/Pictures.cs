using System.Numerics;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private static readonly string[] s_Poses = [ElfBody.Idle, ElfBody.Walk, ElfBody.Gather, ElfBody.Cute, ElfBody.Sleep];

    [Page("items")]
    private static void Items()
    {
        Display.Background = Theme.GrassA;
        var grid = Ui.Grid(84, 84, [.. Named("Item/").Select(name => Ui.Picture(name, 80))]);
        Roots.UI.Add(Ui.Scroll(grid).Over());
    }

    [Page("elves")]
    private static void Elves()
    {
        Display.Background = Theme.GrassB;
        string[] species = [.. Named("Elf/").Select(name => name.Split('/')[1]).Distinct()];
        var list = new ListView(() => Ui.Row(), Bind) { Cell = new Vector2(0, 150) }.Over();
        Roots.UI.Add(list);
        list.SetCount(species.Length);

        void Bind(UINode row, int index)
        {
            row.DestroyChildren();
            foreach (string pose in s_Poses)
            {
                var figure = ElfBody.Create(species[index]);
                figure.SetAnimation(pose, true, 0);
                row.Add(new FigureView(figure, 140, 146));
            }
        }
    }

    [Page("effects")]
    private static void AllEffects()
    {
        Display.Background = Theme.GrassA;
        var grid = Ui.Grid(176, 130, [.. Effects.Names.Where(name => !name.StartsWith("Weather/", StringComparison.Ordinal)).Select(Cell)]);
        Roots.UI.Add(Ui.Scroll(grid).Over());

        static UINode Cell(string name)
        {
            var cell = Ui.Stack(Ui.Text(name, Role.Tiny, 0.5f).Sized(170, 20).At(0.5f, 0, 0, 12));
            Repeat();
            return cell;

            void Repeat()
            {
                if (!cell.IsDestroyed)
                {
                    Effects.PlayInForm(name, cell, new Vector2(0, 10), Repeat);
                }
            }
        }
    }

    private static IEnumerable<string> Named(string folder) => Sprites.Names.Where(name => name.StartsWith(folder, StringComparison.Ordinal));
}
