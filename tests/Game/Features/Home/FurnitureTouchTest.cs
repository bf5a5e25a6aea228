/*
 * Fills a street with random furniture and checks how it answers to touch. One test samples points
 * on the screen and compares what the picking code returns with what is painted foremost there;
 * the other drags an item one column and reads its place afterwards. Both begin with
 * EnterFurnishedStreet, which prepares the player's data, goes to the map and opens the editor.
 * FindSeen works out the expected item from sprites and draw order alone, so it shares no logic
 * with the picking it judges.
 */
using System.Numerics;
using CommonMap;
using Vantry.Config;
using Vantry.Engine;
using Vantry.Game;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>On a street full of things, a finger takes what it is seen to touch, and moves it as far as it goes itself.</summary>
public sealed class FurnitureTouchTest : PlayTest
{
    private static readonly int[] s_Kinds = [610101, 610104, 610203, 610303, 610401, 610503];

    /// <summary>
    /// The fixed seed gives the same draws in each run, so a street on which a test fails can be
    /// built again.
    /// </summary>
    private readonly Random m_Random = new(1);

    [Fact]
    public void What_is_seen_is_taken()
    {
        const int step = 24;
        EnterFurnishedStreet();
        var things = GameEntry.Entity.All.OfType<MockItemEntity>().ToArray();
        List<bool> taken = [];
        foreach (var house in things.OfType<BuildItemEntity>())
        {
            // The camera moves first, then a frame runs and the renderer refreshes, so that the
            // points below are read against this view and not that of the building before.
            GameEntry.CameraManager.SetCamera(house.Node.Position.ToVector2());
            Hand.RunFrame();
            WorldRenderer.Refresh();
            for (int x = 200; x < Screen.Width - 200; x += step)
            {
                for (int y = 400; y < Screen.Height - 400; y += step)
                {
                    var place = Camera.Main.ScreenToWorld(new Vector2(x, y));
                    if (FindSeen(things, place) is { } seen)
                    {
                        taken.Add(Picking.FindFurniture(place) == seen.InteractiveComponent);
                    }
                }
            }
        }

        // One sample in a hundred may differ. Points with nothing painted were not counted, and
        // with no samples 0 / 0f is NaN, which fails the range too.
        Assert.InRange(taken.Count(static isRight => isRight) / (float)taken.Count, 0.99f, 1);
    }

    [Fact]
    public void A_thing_goes_as_far_as_the_finger()
    {
        // Near the edge of the tile, so that the drag begins on the next one.
        const float pressed = 0.45f;
        EnterFurnishedStreet();
        var board = TileMgr.Instance;
        var item = GameEntry
            .Entity.All.OfType<DecorateItemEntity>()
            .Select(static thing => thing.MockItemCtrl!)
            .First(item =>
                item.W == 2
                && board.TileMeetsOccupyRequirements(item.X + 1, item.Y, item.W, item.H, allowOccupiedTile: true, allowDeadTile: false)
            );
        var (x, y) = (item.X, item.Y);
        GameEntry.CameraManager.SetCamera(item.Entity!.Node.Position.ToVector2());
        GameEntry.GameEntityMoverManager.Select(item.Entity.InteractiveComponent!, 0);
        item.MockItemEntity!.HideEditUI();
        Hand.Wait(0.5f);
        Hand.Drag(PointAt(x + pressed), PointAt(x + pressed + 1));
        Hand.Wait(0.5f);
        Assert.Equal((x + 1, y), (item.X, item.Y));

        Vector2 PointAt(float column) =>
            Camera.Main.WorldToScreen(GameUtility.GetTileV3PosByCoord(column, y, needPrecise: true).ToVector2());
    }

    private static MockItemEntity? FindSeen(MockItemEntity[] things, Vector2 place)
    {
        MockItemEntity? foremost = null;
        DrawOrder? order = null;
        foreach (var thing in things)
        {
            List<SpriteNode> pictures = [];
            thing.AnimComponent.AnimTarget.GetAllInChildren(pictures);
            foreach (var picture in pictures.Where(picture => picture.IsPaintedAt(place)))
            {
                // A tie keeps the picture found first, and null comes back where nothing is
                // painted.
                if (order == null || DrawOrder.Compare(picture.DrawOrder, order) > 0)
                {
                    (foremost, order) = (thing, picture.DrawOrder);
                }
            }
        }

        return foremost;
    }

    private void EnterFurnishedStreet()
    {
        EnterIslandAfter(player =>
        {
            LateGame.PrepareStreet(player, 1);
            var land = player.Get<HomeData>().Tiles.Select(static tile => (X: tile.X!.Value, Y: tile.Y!.Value)).ToHashSet();
            foreach (var (x, y) in land.Where(_ => m_Random.Next(5) < 2).ToArray())
            {
                int kind = s_Kinds[m_Random.Next(s_Kinds.Length)];
                var row = World.ItemDefOf((uint)kind);
                // Earlier items are already on the street here, so each new one needs all its
                // cells on land and still empty.
                if (
                    new Footprint(x, y, row.W, row.H).Cells.All(cell => land.Contains(cell) && player.Street.ItemAt(cell.X, cell.Y) == null)
                )
                {
                    player.Street.Create(kind, new COORD { X = x, Y = y });
                }
            }
        });
        Hand.GoTo(Map.Cloudrow);
        HideFigure();
        Hand.Tap(Texts.Get("Function/Edit"));
        Hand.WaitForNode(nameof(OperateMapEditorForm));
        Hand.Wait(1);
    }
}
