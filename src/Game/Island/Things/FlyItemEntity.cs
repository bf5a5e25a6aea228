using CommonMap;
using MergeItem;

namespace Vantry.Game;

/// <summary>An item that flies over the map, above its shadow. A tap makes it drop another item.</summary>
public class FlyItemEntity : FloatingEntity
{
    private const float c_Height = 7;
    private const float c_MoveSpeed = 60;
    private const float c_MaxGlideSeconds = 0.2f;
    private const float c_FloatSeconds = 1.8f;
    private const float c_DropSeconds = 1;
    private const float c_TouchWidthFactor = 0.75f;

    private Node m_Body = null!;
    private FlyItemInfo m_Info = null!;
    private int m_RemainingClickNum;
    private bool m_Clickable;
    private Owned? m_Glide;
    private MetaTile? m_Place;

    public string FlyItemId => m_Info.FlyItemId;

    /// <summary>Whether the item is answering a tap.</summary>
    public bool IsClickGenerating { get; private set; }

    public bool IsInASelectableState => !MapMgr.Instance.isFriendMap && IsInADraggableState;
    public bool IsInADraggableState => !IsClickGenerating && m_Glide is not { IsAlive: true };

    public Vector2 GetShadowPos() => Node.LocalPosition.ToVector2();

    public void OnClick() => TryClickGeneration();

    public void OnDoubleClick() => TryClickGeneration();

    public void UpdateInfo(FlyItemInfo info)
    {
        m_Info = info;
        m_RemainingClickNum = info.RemainingClickNum;
        m_Clickable = info.Clickable;
    }

    /// <summary>Moves the item back over open land.</summary>
    public void ToSwooping(Vector2 pos)
    {
        var from = GetShadowPos();
        m_Glide?.End();
        m_Glide = WhileShown
            .Tween(
                0,
                1,
                Math.Min(c_MaxGlideSeconds, Vector2.Distance(from, pos) / c_MoveSpeed),
                t => Node.LocalPosition = Vector2.Lerp(from, pos, t).ToVector3()
            )
            .OnComplete(NotifyServerFlyItemMove);
    }

    /// <summary>Tells the server over which tile the item flies.</summary>
    public void NotifyServerFlyItemMove()
    {
        var (x, y) = GameUtility.GetCoordByTilePos(GetShadowPos());
        if (m_Info.Coord != (x, y))
        {
            m_Info = m_Info with { Coord = (x, y) };
            GameEntry.WebSocket.SendAsync(
                new C_FLY_ITEM_MOVE
                {
                    FlyItemId = FlyItemId,
                    X = x,
                    Y = y,
                }
            );
        }
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_Body = Node.Children[0];
        var group = Node.GetOrAdd<SortingGroup>();
        group.Layer = SortingLayers.Fly;
        group.Order = 1;
        Node.Add(new SpriteNode(Sprites.Get("Map/shadow"), "Shadow") { Order = -1 });
        m_Body.LocalPosition = new Vector3(0, c_Height, 0);
        Node.GetOrAdd<FlyItemEntityInterative>().Init(this);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (FlyItemEntityData)userData!;
        UpdateInfo(data.FlyItemInfo);
        var seen = GameUtility.GetTotalBounds(m_Body);

        // Only the middle part of the picture reacts to touches, so that items beside it can be touched.
        Collider.Size = new Vector2(seen.Width * c_TouchWidthFactor, seen.Height);
        Collider.Offset = new Vector2(seen.MidX, c_Height + seen.MidY);
        m_Body.LocalPosition = new Vector3(0, c_Height, 0);
        m_Body.MoveYTo(c_Height + 0.7f, c_FloatSeconds).SetLoops(-1, LoopType.Yoyo).SetEase(Eases.InOutSine);
        WhileShown.Repeat(1, OnSecond);
        data.OnShow(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        Motions.EndAll(m_Body);
        IsClickGenerating = false;
        LeavePlace();
        base.OnHide(isShutdown, userData);
    }

    private void OnSecond()
    {
        long now = TimeUtility.GetClientEpochTimestamp();
        if (IsClickGenerating)
        {
            return;
        }

        bool hasMore = m_Info.FlyItemDef.TapMaxCount < 1 || m_RemainingClickNum > 0;
        m_Clickable |= hasMore && m_Info.LastClickTime > 0 && now >= m_Info.LastClickTime + m_Info.FlyItemDef.TapRechargeCD;
        if (m_Info.TimeToDie > 0 && now >= m_Info.TimeToDie)
        {
            FlyItemMgr.Instance.RemoveFlyItem(FlyItemId);
        }
    }

    private void TryClickGeneration()
    {
        var row = m_Info.FlyItemDef;
        if (!IsInASelectableState)
        {
            return;
        }

        if (!m_Clickable)
        {
            // The item isn't ready yet. It shows that it was tapped, and says what it is waiting for.
            m_Body.ScaleTo(1.08f, 0.1f).SetLoops(2, LoopType.Yoyo);
            int next = m_Info.LastClickTime + row.TapRechargeCD;
            if (TimeUtility.JudgeTime(next))
            {
                TipsForm.ShowMessage(
                    Texts.Get("Tips/NextDrop", GameResourceMgr.GetResourceName(row.TapCreate), TimeUtility.FormatNowLeftTime_DayCh(next))
                );
            }

            return;
        }

        if (!MapMgr.Instance.HasSpaceOnMap(row.TapCreate, 1, isShowErrorCode: true))
        {
            return;
        }

        IsClickGenerating = true;
        m_Clickable = false;
        WhileShown.Ask(
            new C_FLY_ITEM_CLICK { FlyItemId = FlyItemId },
            (S_FLY_ITEM_CLICK reply) =>
            {
                foreach (var change in reply.Resource.ChangeFlyItems)
                {
                    FlyItemMgr.Instance.UpdateFlyItem(change);
                }

                if (reply.Resource.WaitPlaceItems is [var item, ..])
                {
                    PlayGeneratedAnim(item);
                }
                else
                {
                    IsClickGenerating = false;
                }
            },
            () =>
            {
                IsClickGenerating = false;
                m_Clickable = true;
            }
        );
    }

    // Moves over a free place and drops the new item there.
    private void PlayGeneratedAnim(ITEM item)
    {
        var place = TileMgr.Instance.GetNearbyEmptyMetaTile(GetShadowPos(), 1, 1, -1, 1, 1);
        m_Place = place;
        place?.SubscribeMetaTile();
        var from = GetShadowPos();
        var to = place?.Center.ToVector2() ?? GetShadowPos();
        var row = m_Info.FlyItemDef;
        string id = FlyItemId;
        bool isLast = row is { TapMaxCount: > 0, TapMaxThenDie: true } && m_RemainingClickNum < 1;
        WhileShown
            .Sequence()
            .Append(
                WhileShown
                    .Tween(0, 1, c_DropSeconds, t => Node.LocalPosition = Vector2.Lerp(from, to, t).ToVector3())
                    .SetEase(Eases.InOutSine)
            )
            .AppendCallback(() => Effects.Play(row.TapParticles, MapMgr.Instance.Root, Node.LocalPosition + new Vector3(0, c_Height, 0)))
            .AppendInterval(row.DelayedTime)
            .AppendCallback(() =>
            {
                LeavePlace();
                ItemMgr.Instance.DealWithUnoccupiedAddItem_HasTargetMetaTile(
                    item,
                    place,
                    Node.LocalPosition + new Vector3(0, c_Height, 0),
                    Vector3.Zero
                );
            })
            .AppendInterval(Math.Max(0, row.ParticlesTime - row.DelayedTime))
            .AppendCallback(() =>
            {
                IsClickGenerating = false;
                if (isLast)
                {
                    FlyItemMgr.Instance.RemoveFlyItem(id);
                }
            });
    }

    private void LeavePlace()
    {
        m_Place?.UnsubscribeMetaTile();
        m_Place = null;
    }
}
