using System.Numerics;
using Vantry.Config;
using Vantry.Engine;
using Vantry.Game;

namespace Vantry;

/// <summary>The game, ready to be turned: in its window, by tests and by the workbench.</summary>
public static class GameProgram
{
    public static GameLoop Create() => new(Start);

    private static void Start()
    {
        var templates = Framework.Register(new TemplateComponent());
        var events = Framework.Register(new EventPool());
        var resources = Framework.Register(new ResourceComponent());
        Framework.Register(new DataNodeComponent());
        Framework.Register(new WebRequestComponent(events));
        Framework.Register(new LocalizationComponent());
        Framework.Register(new Pointers());
        Framework.Register(new ProcedureComponent());
        Framework.Register(new Motions());
        Framework.Register(new UIComponent(templates, events));
        Framework.Register(new EntityComponent(templates));
        Framework.Register(new SceneComponent(templates, events));
        Framework.Register(new SoundComponent(resources));

        resources.ReadFrom(ContentFolder.Path);
        SpriteFile.Read(resources.Read(SpriteFile.Index), resources.Read);
        ShowIsland();
    }

    private static void ShowIsland()
    {
        Camera.Main.OrthographicSize = 16;
        for (int y = 0; y < 5; y++)
        {
            for (int x = 0; x < 5; x++)
            {
                var place = new Vector3((x - y) * 2.88f, (x + y - 4) * 1.44f, x + y);
                Roots.World.Add(new SpriteNode(Sprites.Get((x + y) % 2 == 0 ? "Tile/light" : "Tile/dark")) { Layer = SortingLayers.Tile, LocalPosition = place });
            }
        }
        Roots.World.Add(new SpriteNode(Sprites.Get("Thing/Cottage")) { Layer = SortingLayers.ItemAndElf, LocalPosition = new Vector3(0, 1.4f, 5) });
        Roots.World.Add(new FigureNode(ElfBody.Create("1005")) { Layer = SortingLayers.ItemAndElf, LocalPosition = new Vector3(-3, -2.6f, 1) });
    }
}
