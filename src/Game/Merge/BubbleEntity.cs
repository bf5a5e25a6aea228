/*
 * Shows a bubble with its changing content and turns taps, long presses and drags into actions. A
 * tap reaches OpenBubble through the nested interactive class. Healing bubbles report to the
 * server and burst at once; others first reserve land through FindPlaces and send those
 * coordinates with the request. m_IsOpenBubble blocks further taps from then on, until UpdateInfo
 * or the request's callback clears it.
 */
using Merge;

namespace Vantry.Game;

/// <summary>A bubble and what is in it. A tap opens it: things come down onto free land, dew spreads over dead land.</summary>
public sealed class BubbleEntity : Node
{
    private const float c_ContentTime = 4;
    private readonly Node m_Body;
    private BubbleInfo m_Info;
    private SpriteNode? m_Content;
    private bool m_IsOpenBubble;
    private int m_CurrItemIdListIndex;

    public BubbleEntity(BubbleInfo info) : base("Bubble")
    {
        m_Info = info;
        LocalPosition = info.Pos;
        Attach(new SortingGroup { Layer = SortingLayers.Fly });
        // The body bobs and scales on a node of its own, so these motions don't fight with a drag,
        // which moves the outer node.
        m_Body = Add(new Node("AnimTarget"));
        m_Body.Add(new SpriteNode(Sprites.Get("Map/bubble")) { LocalPosition = new Vector3(0, 3, -0.002f) });
        m_Body.LocalScale = Vector3.Zero;
        m_Body.ScaleTo(1, 0.35f).SetEase(Eases.OutBack);
        m_Body.MoveYTo(-0.3f, 2).SetEase(Eases.InOutSine).SetLoops(-1, LoopType.Yoyo);
        Attach(new CircleCollider { Radius = 2.6f, Offset = new Vector2(0, 3) });
        Attach(new BubbleEntityInteractive(this));
        if (IsHealing)
        {
            Add(new MapLabel(info.HealingPower.ToString(CultureInfo.InvariantCulture), "Item/Currency/4") { LocalPosition = new Vector3(0, 6.4f, -0.003f) });
        }
        SwitchContent();
        Scope.Repeat(c_ContentTime, () =>
        {
            // m_Info is read anew each round, so content that came with UpdateInfo is picked up by
            // the same timer.
            if (m_Info.BubbleContentInfos.Count > 1)
            {
                SwitchContent();
            }
        });
    }

    private bool IsHealing => m_Info.BubbleType == BubbleType.HealingBubble;

    /// <summary>
    /// The index goes back to 0 because the new list may be shorter than the old one. The bubble
    /// stays where it is, even if the player has dragged it there.
    /// </summary>
    public void UpdateInfo(BubbleInfo info)
    {
        (m_Info, m_IsOpenBubble, m_CurrItemIdListIndex) = (info, false, 0);
        SwitchContent();
    }

    public void OpenBubble()
    {
        if (m_IsOpenBubble)
        {
            return;
        }
        if (IsHealing)
        {
            // Dew needs no reserved land, so the bubble bursts without waiting for the server. Its
            // position is kept under the operation code.
            m_IsOpenBubble = true;
            ItemMgr.Tell(ProtoDef.OPEN_HEALING_BOBBLE, new C_OPEN_HEALING_BOBBLE
            {
                Token = UserDataManager.Instance.GetToken(), BubbleId = m_Info.BubbleId,
                OperationCode = GameEntry.Operation.Keep(new OperationResourceParams { ItemStartPos = LocalPosition })
            });
            PlayOpenAnim();
            return;
        }
        var request = new C_MAP_OPEN_BUBBLE { Token = UserDataManager.Instance.GetToken(), BubbleId = m_Info.BubbleId };
        var reserved = FindPlaces(request);
        // Nothing is reserved at this point, so there is nothing to release, and the bubble can be
        // tapped again.
        if (reserved.Count == 0)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoEmptyTile"));
            return;
        }
        m_IsOpenBubble = true;
        request.OperationCode = GameEntry.Operation.Keep(reserved);
        // The reserved tiles stay closed to other searches while the request is under way. If the
        // callback runs, it frees them and lets the bubble be tapped again.
        GameEntry.WebSocket.SendAsync(ProtoDef.MAP_OPEN_BUBBLE, request, ProtoCheckType.CallBackType, () =>
        {
            reserved.ForEach(static place => place.UnsubscribeMetaTile());
            m_IsOpenBubble = false;
        });
    }

    /// <summary>It bursts.</summary>
    public void PlayOpenAnim()
    {
        GameEntry.Sound.PlaySound(20010, this);
        // The endless bobbing and any unfinished growth must stop, or they would go on moving the
        // body while it swells.
        Motions.EndAll(m_Body);
        m_Content?.ScaleTo(0, 0.2f);
        m_Body.ScaleTo(1.3f, 0.25f).SetEase(Eases.OutQuad);
        // The delay equals the time of the swelling, so the burst effect and the removal follow
        // its end. The effect hangs on the map's root because the bubble itself goes away.
        Scope.Delay(0.25f, () =>
        {
            Effects.Play("ObtainEff", MapMgr.Instance.Root, LocalPosition + new Vector3(0, 3, 0));
            BubbleMgr.Instance.RemoveBubble(m_Info.BubbleId);
        });
    }

    // As many as find land near the bubble; the others stay in it.
    private List<MetaTile> FindPlaces(C_MAP_OPEN_BUBBLE request)
    {
        List<MetaTile> reserved = [];
        var anchor = TileMgr.Instance.GetNearbyEmptyMetaTile(LocalPosition.ToVector2(), 1, 1, -1, 1, 1);
        foreach (var content in m_Info.BubbleContentInfos)
        {
            var row = GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(content.ItemConfigId);
            // An unknown item is skipped, and without an anchor no place is found. With a count of
            // 3 and room for 2, two coordinates with the same content index are sent. A thing too
            // large for the land doesn't stop the smaller ones after it.
            for (int i = 0; row != null && i < content.Count && TileMgr.Instance.GetNearbyEmptyMetaTile(anchor, -1, row.W, row.H) is { } place; i++)
            {
                // Reserving at once keeps the next search off these tiles; the coordinates go into
                // the request in the same order as the reserved places.
                place.SubscribeMetaTile();
                reserved.Add(place);
                request.Coord.Add(new C_MAP_OPEN_BUBBLE_COORD { X = place.CoordXLowerLeft, Y = place.CoordYLowerLeft, BubbleItemIndex = content.Index });
            }
        }
        return reserved;
    }

    private void SwitchContent()
    {
        m_Content?.Destroy();
        string picture = "Item/Currency/4";
        if (!IsHealing)
        {
            if (m_Info.BubbleContentInfos.Count == 0)
            {
                return;
            }
            picture = UIExtension.GetUIEntityAssetName(m_Info.BubbleContentInfos[m_CurrItemIdListIndex].ItemConfigId);
            // The index already points to the next picture and wraps round: three contents show as
            // 0, 1, 2, 0.
            m_CurrItemIdListIndex = (m_CurrItemIdListIndex + 1) % m_Info.BubbleContentInfos.Count;
        }
        m_Content = m_Body.Add(new SpriteNode(Sprites.Get(picture))
        {
            LocalPosition = new Vector3(0, IsHealing ? 3.4f : 2, -0.001f), LocalScale = new Vector3(0.95f, 0.95f, 1)
        });
    }

    /// <summary>A bubble can be dragged anywhere. A long press offers to line all of them up, and the next tap does.</summary>
    private sealed class BubbleEntityInteractive(BubbleEntity bubble) : EntityInteractive
    {
        private Vector2 m_Grabbed;
        private Owned? m_Press;
        private MapLabel? m_Offer;
        private bool m_IsOfferKnown;

        public override bool IsInADraggableState => true;

        public override void SelectStart(Vector2 worldPos)
        {
            // A motion still running on the bubble itself would pull against the drag.
            Motions.EndAll(bubble);
            m_Grabbed = worldPos - bubble.LocalPosition.ToVector2();
            // Remembers whether the offer was there before this press. Otherwise the release of
            // the long press that brought it up would already count as accepting it.
            m_IsOfferKnown = m_Offer != null;
            m_Press = m_IsOfferKnown || !BubbleMgr.MayOrganize ? null : bubble.Scope.Delay(1, Offer);
        }

        /// <summary>
        /// A short tap ends the timer before the offer appears and opens the bubble. A release with
        /// an offer made during this same press does nothing, so the label stays for the next tap.
        /// </summary>
        public override void SelectOver(float selectTime)
        {
            m_Press?.End();
            if (m_IsOfferKnown)
            {
                Withdraw();
                BubbleMgr.Instance.OrganizeBubble();
            }
            else if (m_Offer == null)
            {
                bubble.OpenBubble();
            }
        }

        public override void DragStart(Vector2 worldPos)
        {
            // A drag is no long press, so the waiting offer is cancelled and a visible one goes.
            m_Press?.End();
            Withdraw();
        }

        /// <summary>
        /// Subtracting the grip keeps the same spot under the finger: a bubble at (9,6) grabbed at
        /// (10,8) has the grip (1,2), and dragging to (20,10) puts it at (19,8).
        /// </summary>
        public override void Drag(Vector2 worldPos) => bubble.LocalPosition = new Vector3(worldPos - m_Grabbed, bubble.LocalPosition.Z);

        private void Offer()
        {
            m_Offer = bubble.Add(new MapLabel(Texts.Get("Common/Btn/Organize")) { LocalPosition = new Vector3(0, 1.2f, -0.004f) });
            m_Offer.Scope.Delay(5, Withdraw);
        }

        /// <summary>
        /// The field must become null as well, because the taps read it to learn whether an offer
        /// is showing. Calling this without an offer does nothing.
        /// </summary>
        private void Withdraw()
        {
            m_Offer?.Destroy();
            m_Offer = null;
        }
    }
}
