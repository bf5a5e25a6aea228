using MergeItem;

namespace Vantry.Game;

/// <summary>Spreads dew over dead land, and moondew over items that need charging.</summary>
public sealed partial class HealingMgr : MonoSingLeton<HealingMgr>
{
    // Power that the player gets elsewhere comes in bubbles when the island is loaded.
    private static bool IsOnIsland => MapMgr.Instance is { IsInGardenMap: true, isFriendMap: false, MapDataLoadComplete: true };

    public override void Init() =>
        Scope.Handle<S_USE_HEAL>(reply =>
        {
            var balls = GameEntry.Operation.Take<List<PowerBall<DeadLand>>>(reply.OperationCode);
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
            PlayHealingTileAnim(balls);
        });

    public void HealingTile(Vector2 startPos, int totalHealingPower, string healingPowerId)
    {
        if (!IsOnIsland)
        {
            return;
        }

        List<DeadLand> needy =
        [
            .. TileMgr
                .Instance.DeadLand.Where(static tile => tile.Entity?.DeathComponent?.CurrHP > 0)
                .Select(static tile => new DeadLand(tile, tile.Entity!)),
        ];

        var balls = PowerBall<DeadLand>.Split(needy, startPos, totalHealingPower, new HealingNeeds());
        var request = new C_USE_HEAL { HealPowerId = healingPowerId, OperationCode = GameEntry.Operation.Store(balls) };
        request.Coord.AddRange(
            balls
                .SelectMany(static ball => ball.All)
                .GroupBy(static ball => ball.Target)
                .Select(static landed => new C_USE_HEAL_COORD
                {
                    X = landed.Key.Ctrl.X,
                    Y = landed.Key.Ctrl.Y,
                    HealPower = landed.Sum(static ball => ball.Power),
                })
        );

        ItemMgr.SendOptimistic(request);
    }

    private static void PlayHealingTileAnim(List<PowerBall<DeadLand>>? balls) =>
        balls?.ForEach(static ball =>
            PlayFlyingDrop(
                ball,
                GetHealingBallAssetName(ball.TotalPower),
                () =>
                {
                    // The map may have been left, or the land healed.
                    if (ball.Target.Tile.Ctrl == ball.Target.Ctrl && ball.Target.Tile.DeathComponent is { } death)
                    {
                        ball.Target.Tile.SetDisplayedCurrHPAndRefreshProgressMeter(death.DisplayedCurrHP - ball.Power);
                    }

                    PlayHealingTileAnim(ball.Next);
                }
            )
        );

    // Drops with more dew look larger.
    private static string GetHealingBallAssetName(int healingPower)
    {
        DRItemDef[] dew =
        [
            .. ConfigDataManager.Instance.ChainItemDefDicts.GetValueOrDefault(Chain.Dew, []).OrderBy(static row => row.TapCreationCount),
        ];
        return (dew.LastOrDefault(row => row.TapCreationCount <= healingPower) ?? dew.FirstOrDefault())?.Prefab ?? "Currency/4";
    }

    private static void PlayFlyingDrop<T>(PowerBall<T> ball, string picture, Action onLand)
    {
        var drop = MapMgr.Instance.Root.Add(
            new SpriteNode(Sprites.Get("Item/" + picture), "Dew")
            {
                Layer = SortingLayers.Fly,
                Order = 5,
                LocalPosition = ball.StartPos.ToVector3(),
                LocalScale = Vector3.Zero,
            }
        );

        Effects.Play("HealLandEffBullet", drop);
        var toEnd = ball.EndPos - ball.StartPos;
        float angle = (Random.Shared.NextSingle() - 0.5f) * MathF.PI / 3;
        float half = 0.4f + Random.Shared.NextSingle() * 0.2f;
        var middle = ball.StartPos + Vector2.Transform(toEnd * half, Matrix3x2.CreateRotation(angle));
        var path = CommonUtility.Bezier2Path(ball.StartPos.ToVector3(), middle.ToVector3(), ball.EndPos.ToVector3(), 10);
        drop.Scope.Sequence()
            .Append(drop.ScaleTo(0.7f, 0.1f).SetEase(Eases.OutBack))
            .Append(drop.MoveAlong(path, Math.Clamp(toEnd.Length() / 10, 0.1f, 1.6f)).SetEase(Eases.InQuad))
            .AppendCallback(() =>
            {
                Effects.Play("HealLandEff", MapMgr.Instance.Root, ball.EndPos.ToVector3());
                GameEntry.Sound.PlaySound(SoundId.HealDrop, place: ball.EndPos);
                onLand();
            })
            .Append(drop.ScaleTo(0, 0.3f))
            .OnComplete(drop.Destroy);
    }

    // The tile and its entity. The entity may show another tile by the time the dew arrives.
    private sealed record DeadLand(TileCtrl Ctrl, TileEntity Tile);

    private sealed class HealingNeeds : PowerNeeds<DeadLand>
    {
        public override Vector2 PlaceOf(DeadLand land) => land.Ctrl.Pos.ToVector2();

        public override int NeedOf(DeadLand land) => land.Tile.DeathComponent!.CurrHP;

        public override void ReservePower(DeadLand land, int power) => land.Tile.DeathComponent!.SetCurrHP(NeedOf(land) - power);

        public override Vector2 EndOf(DeadLand land) => (land.Ctrl.Occupant?.MetaTile?.Center ?? land.Ctrl.Pos).ToVector2();
    }
}
