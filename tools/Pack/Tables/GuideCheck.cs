using System.Text.Json.Nodes;
using Vantry.Config;

namespace Vantry.Packing;

/// <summary>Checks the steps of guides for targets that don't exist and for conditions that can't be met.</summary>
internal static class GuideCheck
{
    public static List<JsonObject> Run(List<JsonObject> guides, HashSet<int> stories, Problems problems)
    {
        foreach (var guide in guides)
        {
            int number = 0;
            foreach (var step in guide["steps"]!.AsArray().Select(static step => step!.AsObject()))
            {
                string place = $"Guides:{(GuideID)(int)guide["GuideID"]!}:{++number}";
                int things = step["ScreenTileDataIDListID"]!.AsArray().Count;
                Need(!(bool)step["isPlot"]! || stories.Contains((int)step["PlotID"]!), place, $"there is no story {step["PlotID"]}.");
                Need(!(bool)step["Forced"]! || (string)step["GuideGameObjct"]! != "", place, "a forced step needs something to press.");
                Need(things == 0 || things == step["ScreenMaskListPos"]!.AsArray().Count, place, "each tile needs what stands on it.");
                Need(!(bool)step["isScreenFinger"]! || (bool)step["isScreenMask"]!, place, "a finger on the map needs a step on the map.");
                Need((int)step["dir"]! is -1 or 0 or 1, place, "the hole is on the left (-1), in the middle (0) or on the right (1).");
            }
        }

        return guides;

        void Need(bool isFulfilled, string place, string message)
        {
            if (!isFulfilled)
            {
                problems.Add(place, message);
            }
        }
    }
}
