/*
 * Plans a whole tree of dew drops before anything moves, sends its sum per tile to the server, and
 * plays it when the reply comes. HealingTile calls Split, which lowers CurrHP at once; the
 * displayed points follow only when a drop lands. The tree waits in GameEntry.Operation under a
 * code that the reply brings back. Fly and Land then call each other down the tree, so a branch
 * sets off when its parent arrives.
 */
using MergeItem;

namespace Vantry.Game;

/// <summary>One drop of dew on its way: what it carries, what it leaves where it lands, and the drops that go on from there.</summary>
internal sealed record HealingBallInfo(TileEntity Tile, TileCtrl Ctrl, int TotalHealingPower, int HealingPower, Vector2 StartPos, Vector2 EndPos)
{
    /// <summary>
    /// Filled by Split after the record is made: the drops that share TotalHealingPower less
    /// HealingPower and start at EndPos.
    /// </summary>
    public List<HealingBallInfo> Next = [];

    /// <summary>
    /// This drop, then all below it, branch by branch.
    /// </summary>
    public IEnumerable<HealingBallInfo> All => Next.SelectMany(static ball => ball.All).Prepend(this);
}

/// <summary>Spreads dew over dead land, the nearest first. Each drop splits where it lands, until nothing is left of it.</summary>
public sealed class HealingMgr : MonoSingLeton<HealingMgr>
{
    /// <summary>
    /// The split number serves twice: the most drops from one place, and how many of the nearest
    /// tiles each drop chooses from.
    /// </summary>
    private const int c_DewChain = 2004, c_Split = 3;

    public override void Init() => Scope.Handle<S_USE_HEAL>(ProtoDef.USE_HEAL, reply =>
    {
        var balls = GameEntry.Operation.Take<List<HealingBallInfo>>(reply.OperationCode);
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
        // If nothing was kept under the code, the resources are still updated but no drop flies.
        balls?.ForEach(Fly);
    });

    public void HealingTile(Vector2 startPos, int totalHealingPower, string healingPowerId)
    {
        // DeadTiles may hold tiles without an entity or with no points left to heal; both are left
        // out here.
        List<TileEntity> needy = [.. TileMgr.Instance.DeadTiles.Select(static tile => tile.Entity!).Where(static tile => tile?.DeathComponent?.CurrHP > 0)];
        var balls = Split(needy, startPos, totalHealingPower);
        var request = new C_USE_HEAL { Token = UserDataManager.Instance.GetToken(), HealPowerId = healingPowerId, OperationCode = GameEntry.Operation.Keep(balls) };
        // Several drops may land on one tile, so they are summed: 3 and 2 on the same tile go out
        // as one entry of 5.
        request.Coord.AddRange(balls.SelectMany(static ball => ball.All).GroupBy(static ball => ball.Ctrl).Select(static landed => new C_USE_HEAL_COORD
        {
            X = landed.Key.X, Y = landed.Key.Y, HealPower = landed.Sum(static ball => ball.HealingPower)
        }));
        ItemMgr.Tell(ProtoDef.USE_HEAL, request);
    }

    /// <summary>
    /// Shares power among the nearest tiles and lets each surplus split again from where it landed.
    /// All levels work on the same list, which each call sorts anew and shortens. It comes to an
    /// end because every drop pays at least 1; with no needy tile left it returns an empty list and
    /// the rest is lost.
    /// </summary>
    private static List<HealingBallInfo> Split(List<TileEntity> needy, Vector2 from, int power)
    {
        List<HealingBallInfo> balls = [];
        needy.Sort((a, b) => Distance(a).CompareTo(Distance(b)));
        int count = Math.Min(needy.Count, c_Split);
        for (int i = 0; i < count && needy.Count > 0; i++)
        {
            // The remainder goes to the first drops, one each: 7 over 3 tiles gives 3, 2, 2.
            int share = power / count + (i < power % count ? 1 : 0);
            // Shares never grow along the loop, so after the first 0 the others are 0 too: 2 over
            // 3 gives 1, 1, 0.
            if (share < 1)
            {
                break;
            }
            TileEntity[] nearest = [.. needy.Take(c_Split)];
            // The extra 1 leaves the farthest tile a chance. Distances 1, 2 and 4 give a reach of
            // 5 and weights of 4, 3 and 1, each then divided by the points that the tile still
            // needs.
            float reach = Distance(nearest[^1]) + 1;
            // Near land, and land that needs little more, is more likely.
            var tile = RandomUtility.RandomElementWeighted<TileEntity>([.. nearest.Select(each => KeyValuePair.Create(each, (reach - Distance(each)) / each.DeathComponent!.CurrHP))])!;
            var death = tile.DeathComponent!;
            int paid = Math.Min(share, death.CurrHP);
            death.SetCurrHP(death.CurrHP - paid);
            if (death.CurrHP < 1)
            {
                // A healed tile must leave the list: otherwise its 0 points would be a divisor in
                // the next weighting.
                needy.Remove(tile);
            }
            // The drop aims at the middle of the thing on the tile, if one stands there, else at
            // the tile.
            balls.Add(new HealingBallInfo(tile, tile.Ctrl!, share, paid, from, (tile.Ctrl!.Occupant?.MetaTile?.Center ?? tile.Ctrl.Pos).ToVector2()));
        }
        // Only after all drops of this level have paid, so a surplus sees what they left. A share
        // of 3 on a tile that needs 1 sends 2 onwards.
        foreach (var ball in balls.Where(static ball => ball.TotalHealingPower > ball.HealingPower))
        {
            ball.Next = Split(needy, ball.EndPos, ball.TotalHealingPower - ball.HealingPower);
        }
        return balls;
        float Distance(TileEntity tile) => Vector2.Distance(tile.Node.LocalPosition.ToVector2(), from);
    }

    // The more it carries, the larger the drop looks.
    private static string LookOf(int power)
    {
        var dew = ConfigDataManager.Instance.ChainItemDefDicts.GetValueOrDefault(c_DewChain, []);
        // Takes the last row whose count the power reaches, which relies on rows in rising order.
        // Below the first row the first is used, and without rows a fixed picture.
        return "Item/" + ((dew.LastOrDefault(row => row.TapCreationCount <= power) ?? dew.FirstOrDefault())?.Prefab ?? "Currency/4");
    }

    private void Fly(HealingBallInfo ball)
    {
        var drop = MapMgr.Instance.Root.Add(new SpriteNode(Sprites.Get(LookOf(ball.TotalHealingPower)), "Dew")
        {
            Layer = SortingLayers.Fly, Order = 5, LocalPosition = ball.StartPos.ToVector3(), LocalScale = Vector3.Zero
        });
        Effects.Play("HealLandEffBullet", drop);
        var way = ball.EndPos - ball.StartPos;
        // Bends the path by up to 30 degrees to either side, at 40 to 60 percent of the way, so
        // that drops to one place don't fly in one line.
        float angle = (Random.Shared.NextSingle() - 0.5f) * MathF.PI / 3, half = 0.4f + Random.Shared.NextSingle() * 0.2f;
        var middle = ball.StartPos + Vector2.Transform(way * half, Matrix3x2.CreateRotation(angle));
        var path = CommonUtility.Bezier2Path(ball.StartPos.ToVector3(), middle.ToVector3(), ball.EndPos.ToVector3(), 10);
        // The drop grows, flies, lands and shrinks in turn. Flight time is a tenth of the distance
        // within limits: 5 units take 0.5 seconds, 30 take 1.6.
        drop.Scope.Sequence()
            .Append(drop.ScaleTo(0.7f, 0.1f).SetEase(Eases.OutBack))
            .Append(drop.MoveAlong(path, Math.Clamp(way.Length() / 10, 0.1f, 1.6f)).SetEase(Eases.InQuad))
            .AppendCallback(() => Land(ball))
            .Append(drop.ScaleTo(0, 0.3f))
            .OnComplete(drop.Destroy);
    }

    private void Land(HealingBallInfo ball)
    {
        Effects.Play("HealLandEff", MapMgr.Instance.Root, ball.EndPos.ToVector3());
        GameEntry.Sound.PlaySound(20005, place: ball.EndPos);
        ball.Next.ForEach(Fly);
        // While the drop flew, the entity may have moved to another tile or lost its
        // DeathComponent; then there is no display to lower.
        if (ball.Tile.Ctrl == ball.Ctrl && ball.Tile.DeathComponent is { } death)
        {
            ball.Tile.SetDisplayedCurrHPAndRefreshProgressMeter(death.DisplayedCurrHP - ball.HealingPower);
        }
    }
}
