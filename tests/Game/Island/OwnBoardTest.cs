/*
 * Tests a board apart from the island's, built here from small implementations of what the shared
 * board code asks for. EnterGrid hands a Grid to the input manager, so that the drags of Hand
 * reach it. A Thing stands on its tiles, and Rules keeps a merge request instead of sending it.
 * The test then plays the server: Answer carries out the last request, Refuse takes it back.
 * Pushed things are noted in Rules.Moved.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>What a map needs to have a board of its own. Here it has five by five tiles, and things from the table of the stages.</summary>
public sealed class OwnBoardTest : PlayTest
{
    private const int c_Small = 1200101;
    private const int c_Large = 1200102;
    private const int c_Other = 1200201;

    [Fact]
    public void Things_of_another_map_move_make_room_and_merge_by_hand()
    {
        var board = EnterGrid();
        board.Put(c_Small, -14, 13);
        board.Put(c_Small, -13, 13);
        var held = board.Put(c_Small, -15, 11);
        var other = board.Put(c_Other, -12, 11);
        Hand.Wait(0.5f);

        // The tile is taken, so the held thing gets it and the other is pushed elsewhere. SendMove
        // notes the pushed thing, not the dragged one, which is why Moved has one entry.
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-12, 11));
        Hand.Wait(0.5f);
        Assert.Equal((-12, 11), (held.X, held.Y));
        Assert.NotEqual((-12, 11), (other.X, other.Y));
        Assert.Equal([(other, (other.X, other.Y))], board.Rules.Moved);

        // Dropped beside the two at (-13, 13) and (-14, 13), the third completes a merge. It stays
        // merging until the answer, and the product appears where it was dropped.
        Hand.Drag(ScreenPointOf(-12, 11), ScreenPointOf(-12, 13));
        Hand.Wait(0.5f);
        Assert.True(held.IsMerging);
        board.Rules.Answer();
        Hand.WaitFor("the product", () => board.GetTile(-12, 13)?.Occupant?.ItemDef.ID == c_Large);
        Assert.Empty(board.GetItems(c_Small));
        Assert.False(held.Available);
        Assert.DoesNotContain(board.All, static tile => tile.IsSubscriber);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_merge_that_nobody_confirms_gives_everything_back()
    {
        var board = EnterGrid();
        Thing[] things = [board.Put(c_Small, -14, 13), board.Put(c_Small, -13, 13), board.Put(c_Small, -15, 11)];
        Hand.Wait(0.5f);
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        Hand.Wait(0.5f);
        // While the request is open the things have no entity. Refusing has to put them back in
        // their places and make them draggable again.
        Assert.All(things, static thing => Assert.Null(thing.Entity));
        board.Rules.Refuse();
        Hand.Wait(1);
        Assert.Equal([(-14, 13), (-13, 13), (-15, 11)], things.Select(static thing => (thing.X, thing.Y)));
        Assert.All(things, static thing => Assert.True(thing.IsInADraggableState));
        Assert.DoesNotContain(board.All, static tile => tile.IsSubscriber);
        // An answer that comes after all changes nothing here.
        board.Rules.Answer();
        Hand.Wait(0.5f);
        Assert.Equal(3, board.GetItems(c_Small).Count());
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData(-12, 12, 1)]
    [InlineData(-16, 13, 2)]
    public void A_product_merges_on_only_with_what_it_reaches_from_one_place(int x, int y, int steps)
    {
        // Two kinds of the same chain: the first is three tiles wide, what comes of three of them only one.
        const int wide = 1;
        const int small = 2;
        var board = EnterGrid();
        board.Rules.Rows[wide] = new Row(wide, 3, small);
        board.Rules.Rows[small] = new Row(small, 1, 3);
        var held = board.Stand(wide, -15, 10);
        Thing[] partners = [board.Stand(wide, -15, 11), board.Stand(wide, -15, 13)];
        board.Stand(small, -16, 12);
        board.Stand(small, x, y);
        // The first product takes one tile of x -15 to -13 in row 12. With the other small one at
        // (-12, 12), no such tile touches both it and (-16, 12), so there is 1 step. With it at
        // (-16, 13), a product at (-15, 12) reaches (-16, 12) and through it (-16, 13): three of a
        // kind, so 2 steps.
        Assert.Equal(steps, board.Rules.PlanMerge(held, partners, board.GetMetaTile(-15, 12, 3, 1)!).MergeProcess.Count);
    }

    private Grid EnterGrid()
    {
        // The island comes first, because Rules takes its Root from the map.
        EnterIslandWith();
        var board = new Grid();
        GameEntry.InputManager.EnterInput(MapType.Stage, board);
        return board;
    }

    private sealed class Grid : Board
    {
        public Grid()
        {
            Init(5, 5, 16, -10);
            for (int i = 0; i < 25; i++)
            {
                // x grows after every five tiles: i = 7 gives (-15, 12). The tiles cover x -16 to
                // -12 and y 10 to 14, and they are linked once all of them exist.
                Add(new Land(-16 + i / 5, 10 + i % 5));
            }

            SetAllTileDirectionalLinks();
            Rules = new Rules(this);
        }

        public Rules Rules { get; }
        public new IEnumerable<BoardTile> All => base.All;

        public Thing Put(int configId, int x, int y)
        {
            var thing = Stand(configId, x, y);
            thing.ShowEntity(true);
            return thing;
        }

        /// <summary>Without being seen.</summary>
        public Thing Stand(int configId, int x, int y)
        {
            var thing = new Thing(Rules.Rows.GetValueOrDefault(configId) ?? GameEntry.ConfigTable.Tables.DTStageItemDef[configId], Rules);
            thing.OccupyMetaTile(GetMetaTile(x, y, thing.W, thing.H)!);
            return thing;
        }
    }

    private sealed class Land(int x, int y) : BoardTile(x, y)
    {
        public override bool IsPierced => false;
        public override bool Walkable => true;
        public override bool Dead => false;
        public override bool IsLiving => true;
    }

    private sealed class Rules(Grid board) : Merging(board)
    {
        /// <summary>
        /// The last request. Neither Answer nor Refuse clears it, so after a refusal it is up to
        /// Confirm to turn a late answer down.
        /// </summary>
        private ItemMergeInfo? m_Asked;

        public List<(BoardItem, (int, int))> Moved { get; } = [];
        public Dictionary<int, IItemRow> Rows { get; } = [];
        protected override Node Root => MapMgr.Instance.Root;

        public void Answer()
        {
            if (Confirm(m_Asked))
            {
                ItemMerge(
                    m_Asked,
                    () => m_Asked.MergeProcess[0].Products.ForEach(product => board.Put(product.ConfigId, product.CoordX, product.CoordY))
                );
            }
        }

        public void Refuse() => OnItemMergeFailure(m_Asked!);

        protected override IItemRow? RowOf(int configId) =>
            Rows.GetValueOrDefault(configId) ?? GameEntry.ConfigTable.Tables.DTStageItemDef.GetOrDefault(configId);

        /// <summary>
        /// No draws are asked for: the plan goes straight on, as if the reply had come.
        /// </summary>
        protected override void AskForDraws(ItemMergeInfo plan, IReadOnlyList<MergeDraw> draws) => NotificationServerItemMergeCheck(plan);

        protected override void AskForMerge(ItemMergeInfo plan) => m_Asked = plan;
    }

    private sealed class Thing : BoardItem
    {
        private readonly Rules m_Rules;

        public Thing(IItemRow row, Rules rules)
        {
            ItemDef = row;
            m_Rules = rules;
            MarkAvailable();
        }

        /// <summary>
        /// Made once per thing, so two of the same kind can be told apart.
        /// </summary>
        public override string ItemId { get; } = Guid.NewGuid().ToString();
        public override IItemRow ItemDef { get; }
        protected override Merging Merging => m_Rules;

        public override Type GetEntityType() => typeof(View);

        public override void Unregister() { }

        protected override void Leave() => Release();

        protected override void SendMove(MetaTile from, MetaTile to, IReadOnlyList<Pushed> pushed) =>
            m_Rules.Moved.AddRange(pushed.Select(static each => (each.Item, (each.To!.CoordXLowerLeft, each.To.CoordYLowerLeft))));
    }

    private sealed class View : BoardItemEntity;

    /// <summary>
    /// A made-up kind for planning merges: id, width and product are given, the rest is fixed. With
    /// no copy chance and no extra combos, the number of steps depends on the places.
    /// </summary>
    private sealed record Row(int ID, int W, int CombosObj1) : IItemRow
    {
        public string Name => "";
        public string Prefab => "";
        public float UIScale => 1;
        public int H => 1;
        public int Level => 1;
        public Quality Quality => Quality.C;
        public bool HasCombosObj1 => true;
        public bool CheckExtraCombos => false;
        public bool Mergable => true;
        public float CopyChance => 0;
        public int CreateAudio => 0;
        public int SelectAudio => 0;
        public string TapParticles => "";
    }
}
