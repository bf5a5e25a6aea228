namespace Vantry.Game;

/// <summary>Finds places on the map for forms, and plays scenes with elves in forms.</summary>
public static class FormScenes
{
    private const float c_PixelsPerUnit = 20;

    extension(UIExtension)
    {
        /// <summary>Free land near the middle of the screen, where items that a form gives can appear.</summary>
        public static MetaTile? GetScenePoint_Item(int width = 1, int height = 1) =>
            TileMgr.Instance.GetNearbyEmptyMetaTile(GameEntry.CameraManager.Position2D, 1, 1, -1, width, height);

        /// <summary>Any land near the middle of the screen. Elves can stand on occupied land.</summary>
        public static Vector3? GetScenePoint_Elf()
        {
            var (x, y) = GameUtility.GetCoordByTilePos(GameEntry.CameraManager.Position2D);
            return TileMgr.Instance.GetNearbyMetaTile(x, y, 1, 1, -1, 1, 1, allowOccupiedTile: true, allowDeadTile: true)?.Center;
        }

        /// <summary>The places near the middle of the screen where everything appears that a form gives.</summary>
        public static OperationResourceParams GetSceneStart() =>
            new() { UnoccupiedItemSearchAnchor = GetScenePoint_Item(), ElfStartPos = (GetScenePoint_Elf() ?? default) with { Z = 0 } };

        /// <summary>
        /// Shows an elf playing with an item. Returns the serial id of the elf's picture, or 0 if elves don't play with the item.
        /// </summary>
        public static int PlayElfInteractiveDemo(DRItemDef? item, DRElfConfig elf, UIEntityItem thing, UINode anchor) =>
            item is not { InteractableCategories.Count: > 0 }
                ? 0
                : GameEntry.UIEntity.OpenUIEntity(
                    elf.ID,
                    new UIEntityItemParam
                    {
                        parent = anchor,
                        ScaleFactor = item.UIScale,
                        OnOpen = shown =>
                        {
                            shown.AnchoredPosition += item.InteractElfOffset.ToVector2() * c_PixelsPerUnit * shown.EntityUIScale;
                            string play = item.InteractElfSpine ?? ElfBody.Interact;
                            PlayOnce(shown.Figure, play, LoopsOf(play));
                            PlayOnce(thing.Figure, ElfBody.Interact, ElfBody.InteractLoop, ElfBody.Idle);
                        },
                    }
                );
    }

    // The names of loops that may follow an animation like "Interact_3": its own, those with lower numbers, and the one that all elves
    // have.
    private static string[] LoopsOf(string play)
    {
        _ = int.TryParse(play.Split('_').ElementAtOrDefault(1), CultureInfo.InvariantCulture, out int number);
        var earlier = Enumerable.Range(1, Math.Max(number - 1, 0)).Reverse().Select(static each => $"{ElfBody.Interact}_{each}_Loop");
        return [play + "_Loop", .. earlier, ElfBody.InteractLoop];
    }

    // Plays an animation once, and then the first of the loops that the figure has.
    private static void PlayOnce(Figure? figure, string name, params string[] loops)
    {
        if (figure != null)
        {
            figure.SetAnimation(figure.HasAnimation(name) ? name : ElfBody.Idle, loops: false, 0);
            figure.AddAnimation(loops.FirstOrDefault(figure.HasAnimation, ElfBody.Idle), loops: true);
        }
    }
}
