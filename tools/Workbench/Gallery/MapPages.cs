using System.Numerics;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private const int c_TilesPerSide = 9;

    /// <summary>Items of the map in every state, with elves at work.</summary>
    [Page("map")]
    private static void Day()
    {
        Camera.Main.OrthographicSize = 26;
        Camera.Main.LocalPosition = new Vector3(0, 2, -10);
        WorldRenderer.Filter.FilterColor = SKColors.White;
        Sprite[] items = [.. SpriteNamesIn("Item/").Select(Sprites.Get)];
        for (int i = 0; i < c_TilesPerSide * c_TilesPerSide; i++)
        {
            int x = i % c_TilesPerSide;
            int y = i / c_TilesPerSide;
            var place = new Vector3(GameUtility.GetTileV2PosByCoord(x - c_TilesPerSide / 2f, y - c_TilesPerSide / 2f), (x + y) * 0.01f);
            bool isDead = x + y > 13;
            var tile = Sprites.Get($"Tile/{(isDead ? "dead" : "")}{((x + y) % 2 == 0 ? "light" : "dark")}");
            Roots.World.Add(new SpriteNode(tile) { Layer = SortingLayers.Tile, LocalPosition = place });
            if (i % 3 != 1)
            {
                Roots.World.Add(
                    new SpriteNode(items[i * 7 % items.Length])
                    {
                        LocalPosition = place,
                        Desaturation = isDead ? 1 : 0,
                        OutlineColor = i switch
                        {
                            30 or 32 => SKColors.White,
                            41 => Theme.Gold,
                            _ => default,
                        },
                    }
                );
            }
            else if (i % 2 == 0 && !isDead)
            {
                AddElf(i, place);
            }
        }

        foreach (int side in (int[])[-1, 1])
        {
            var lamp = Roots.World.Add(new SpriteNode(Sprites.Get("Thing/BirdHouse")) { LocalPosition = new Vector3(side * 13, -2, 0) });
            lamp.Attach(new Light { Offset = new Vector2(0, 3.4f), Radius = 8 });
        }
    }

    /// <summary>The same page at night and in the rain.</summary>
    [Page("night")]
    private static void Night()
    {
        Day();
        WorldRenderer.Filter.FilterColor = Theme.Dusk;
        WorldRenderer.Filter.FadeFactor = 1;
        Effects.Play("Weather/Rain", Camera.Main);
    }

    private static void AddElf(int number, Vector3 place)
    {
        string[] species = Species();
        var elf = Roots.World.Add(
            new FigureNode(ElfBody.Create(species[number % species.Length])) { LocalPosition = place, LocalScale = new Vector3(0.52f) }
        );
        elf.Figure.SetAnimation(
            number % 5 == 0 ? ElfBody.Walk
                : number % 5 == 1 ? ElfBody.Sleep
                : ElfBody.Gather,
            loops: true
        );
        if (number % 5 == 0)
        {
            elf.Figure.ScaleX = -1;
            elf.MoveXTo(place.X + 6, 3).SetEase(Eases.Linear).SetLoops(-1, LoopType.Yoyo);
            elf.Scope.Repeat(3, () => elf.Figure.ScaleX = -elf.Figure.ScaleX);
        }
    }
}
