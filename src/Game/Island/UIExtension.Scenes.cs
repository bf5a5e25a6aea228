namespace Vantry.Game;

// What forms need of the map behind them, and what they play of it.
public static partial class UIExtension
{
    private const float c_WorldUnit = 20;

    /// <summary>Free land near the middle of the screen, for what comes out of a form.</summary>
    public static MetaTile? GetScenePoint_Item(int width = 1, int height = 1) =>
        TileMgr.Instance.GetNearbyEmptyMetaTile(GameEntry.CameraManager.Position2D, 1, 1, -1, width, height);

    /// <summary>Any land there: elves stand where something else stands.</summary>
    public static Vector3? GetScenePoint_Elf()
    {
        var (x, y) = GameUtility.GetCoordByTilePos(GameEntry.CameraManager.Position2D);
        return TileMgr.Instance.GetNearbyMetaTile(x, y, 1, 1, -1, 1, 1, true, true)?.Center;
    }

    /// <summary>Where everything starts that a form gives, instead of anywhere on the island.</summary>
    public static OperationResourceParams GetSceneStart() =>
        new() { UnoccupiedItemSearchAnchor = GetScenePoint_Item(), ElfStartPos = (GetScenePoint_Elf() ?? default) with { Z = 0 } };

    /// <summary>Shows an elf with a thing that elves play with. Returns the serial id of the elf's picture, or 0.</summary>
    public static int PlayElfInteractiveDemo(DRItemDef? item, DRElfConfig elf, UIEntityItem thing, UINode anchor) =>
        item is not { InteractableCategories.Count: > 0 } ? 0 : GameEntry.UIEntity.OpenUIEntity(elf.ID, new UIEntityItemParam
        {
            parent = anchor, ScaleFactor = item.UIScale, OnOpen = shown =>
            {
                shown.AnchoredPosition += item.InteractElfOffset.ToVector2() * c_WorldUnit * shown.EntityUIScale;
                string play = item.InteractElfSpine ?? ElfBody.Interact;
                PlayOnce(shown.Figure, play, LoopsOf(play));
                PlayOnce(thing.Figure, ElfBody.Interact, ElfBody.InteractLoop, ElfBody.Idle);
            }
        });

    // "Interact_3" goes on as itself, else as an earlier number, else as what all elves know.
    private static string[] LoopsOf(string play)
    {
        _ = int.TryParse(play.Split('_').ElementAtOrDefault(1), CultureInfo.InvariantCulture, out int number);
        var earlier = Enumerable.Range(1, Math.Max(number - 1, 0)).Reverse().Select(static each => $"{ElfBody.Interact}_{each}_Loop");
        return [play + "_Loop", .. earlier, ElfBody.InteractLoop];
    }

    // A movement, then what goes on: the first of the loops that the figure knows.
    private static void PlayOnce(Figure? figure, string name, params string[] loops)
    {
        if (figure != null)
        {
            figure.SetAnimation(figure.HasAnimation(name) ? name : ElfBody.Idle, false, 0);
            figure.AddAnimation(loops.FirstOrDefault(figure.HasAnimation, ElfBody.Idle), true);
        }
    }
}
