/*
 * Builds a scrolling page with one row for each effect, in which the same effect plays in five
 * places, each at a different point of its course.
 */
using System.Numerics;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private static readonly float[] s_Moments = [0.08f, 0.2f, 0.35f, 0.6f, 0.9f];

    /// <summary>Every effect at several moments at once, so that a still picture shows its course.</summary>
    [Page("effects")]
    private static void AllEffects()
    {
        Display.Background = Theme.GrassA;
        Roots.UI.Add(Ui.Scroll(Ui.Column([.. Effects.Names.Select(Course)])).Stretched());

        static UINode Course(string name)
        {
            var row = Ui.Row(Ui.Paragraph(name.Replace("/", "/ ", StringComparison.Ordinal), Role.Tiny).Sized(120, 60)).Sized(0, 138);
            foreach (float moment in s_Moments)
            {
                var place = row.Add(Ui.Stack().Sized(112, 138));
                // Later moments start earlier, so that one second after opening each place has
                // reached its own: 0.9 starts after 0.1 seconds, 0.08 after 0.92.
                place.Scope.Delay(1 - moment, () => Repeat(name, place));
            }

            return row;
        }

        static void Repeat(string name, UINode place)
        {
            // The effect calls back here when it ends, so this check is what stops the loop once
            // the page is gone.
            if (!place.IsDestroyed)
            {
                Effects.PlayInForm(name, place, Vector2.Zero, () => Repeat(name, place));
            }
        }
    }
}
