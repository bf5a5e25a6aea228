/*
 * Draws the train of one track and moves it between its states: waiting for loads, away, and back
 * with presents. RefreshStatus jumps to the state that the order gives, while Lading,
 * PlayReturnAnim and PlayRestorationAnim animate the way there. They share m_Tweener, which is set
 * while the train moves or waits to arrive and holds bubbles back during that time. Stop comes
 * before a new state or animation and puts the train back at its place, visible and opaque. OnShow
 * must have supplied an order, or the state methods return without effect.
 */
namespace Vantry.Game;

/// <summary>A snail with its carriages on a track. A flag stands there while they are away.</summary>
public sealed class TrainBuildItemEntityTrain
{
    private const int c_Carriages = 3;
    private const float c_LeaveSeconds = 0.75f;
    private const float c_LeaveDelay = 0.25f;
    private const float c_ComeSeconds = 1;
    private const float c_RepairSeconds = 1.5f;
    private const float c_FlagSeconds = 0.25f;

    // In tiles along the track: the place of the snail, and the distances of its carriages.
    private const float c_SnailPlace = -1.05f;
    /// <summary>
    /// Shifts the trains of neighbouring tracks against each other. The snails of tracks 1, 2 and 3
    /// stand at -1.05, -0.93 and -0.81.
    /// </summary>
    private const float c_Stagger = 0.12f;
    private const float c_FirstCarriageDistance = 0.62f;
    private const float c_CarriageDistance = 0.58f;
    private const float c_FlagPlace = 0.2f;
    private const float c_AboveSnail = 2.6f;
    private static readonly Vector2 s_DepartureOffset = new(8.11f, -4.77f);

    private readonly EntityWidget<UITrainBuildBubbleTipEntity> m_UIBubbleTip = new();
    private readonly List<TrainBuildItemEntityCarriage> m_Carriages = [];
    private readonly TrainBuildItemEntity m_TrainEntity;
    private readonly Node m_Track;
    private readonly Node m_Train;
    private readonly SpriteNode m_Snail;
    private readonly SpriteNode m_Flag;
    /// <summary>
    /// Not null while an animation or the wait after the repair runs. Its completion must clear it
    /// before bubbles are refreshed.
    /// </summary>
    private Tween? m_Tweener;

    public TrainBuildItemEntityTrain(TrainBuildItemEntity station, int fieldId, Node track, float place)
    {
        m_TrainEntity = station;
        FieldId = fieldId;
        m_Track = track;
        float head = c_SnailPlace + (fieldId - 1) * c_Stagger;
        Vector3 PlaceOf(float along) => GameUtility.GetTileV3PosByCoord(place, along) with { Z = 0 };
        m_Flag = track.Add(new SpriteNode(Sprites.Get("House/600002/flag"), "Flag") { LocalPosition = PlaceOf(c_FlagPlace) });
        m_Train = track.Add(new Node("Train"));
        // Carriages nearer to the viewer are drawn later.
        for (int i = 0; i < c_Carriages; i++)
        {
            // On track 1 the carriages stand at -0.43, 0.15 and 0.73 behind the snail's -1.05.
            // Their sorting orders are 3, 2 and 1, and the snail gets 4, so it is drawn over them.
            m_Carriages.Add(
                new TrainBuildItemEntityCarriage(
                    station,
                    fieldId,
                    m_Train.Add(
                        new Node($"Carriage{i + 1}") { LocalPosition = PlaceOf(head + c_FirstCarriageDistance + i * c_CarriageDistance) }
                    ),
                    c_Carriages - i
                )
            );
        }

        m_Snail = m_Train.Add(
            new SpriteNode(Sprites.Get($"House/600002/snail{fieldId}"), "Snail") { Order = c_Carriages + 1, LocalPosition = PlaceOf(head) }
        );
        // The track stays hidden until OnShow brings an order.
        track.ActiveSelf = false;
    }

    /// <summary>The number of the track, from 1.</summary>
    public int FieldId { get; }

    /// <summary>The train's order; null while the track is closed.</summary>
    public TrainOrder? TradeOrder { get; private set; }

    /// <summary>
    /// False both before departure and after the return, which are the two states in which the
    /// snail and carriages are visible.
    /// </summary>
    private bool IsUnderWay => TradeOrder is { IsDepart: true, IsComplete: false };

    public void OnShow(TrainOrder order)
    {
        // Stores the order without drawing it. The caller follows with RefreshStatus or an
        // animation.
        TradeOrder = order;
        m_Track.ActiveSelf = true;
    }

    public void OnHide(bool isShutdown)
    {
        // The animation is stopped first, so that it doesn't go on moving a hidden train.
        Stop();
        HideEntityUI(isShutdown);
        m_Carriages.ForEach(carriage => carriage.OnHide(isShutdown));
        TradeOrder = null;
        m_Track.ActiveSelf = false;
    }

    /// <summary>Shows the train where it is, without an animation.</summary>
    public void RefreshStatus()
    {
        if (TradeOrder is not { } order)
        {
            return;
        }

        // Clears m_Tweener as well, without which the bubbles requested below would be held back.
        Stop();
        ShowFlag(IsUnderWay, isSeen: false);
        m_Snail.ActiveSelf = !IsUnderWay;
        if (IsUnderWay)
        {
            m_Carriages.ForEach(static carriage => carriage.OnHide(false));
        }
        else
        {
            ShowCarriages(order);
        }

        RefreshBubbleTipUI();
    }

    /// <summary>Shows a carriage being loaded. After the last one the train leaves.</summary>
    public void Lading(OrderItemInfo item)
    {
        if (TradeOrder is not { } order)
        {
            return;
        }

        void Leave()
        {
            // Runs after the hop, when the track may have been hidden or given another order. The
            // comparison keeps an outdated callback from sending the new train away. The record is
            // updated before the animation, so IsDepart is already true for the last load.
            if (order.IsDepart && order == TradeOrder)
            {
                PlayDepartAnim();
            }
        }

        if (m_Carriages.Find(carriage => carriage.OrderItemInfo?.Id == item.Id) is { } carriage)
        {
            carriage.Lading(Leave);
        }
        else
        {
            // Without a matching carriage there is no hop to wait for, so the departure is checked
            // at once.
            Leave();
        }
    }

    /// <summary>Shows the train returning with its presents.</summary>
    /// <param name="isRestoration">Whether it arrives for the first time.</param>
    public void PlayReturnAnim(bool isRestoration)
    {
        if (TradeOrder is not { } order)
        {
            return;
        }

        Stop();
        ShowFlag(isUp: false, !isRestoration);
        // The order may still be travelling, and then the train is shown as away and the flag is
        // put up again.
        if (IsUnderWay)
        {
            RefreshStatus();
            return;
        }

        m_Snail.ActiveSelf = true;
        ShowCarriages(order);
        // Has to follow ShowCarriages, which shows bubbles for the carriages as they appear. They
        // would hang in place while the train moves.
        HideEntityUI(false);
        // Puts the train at its starting point right away, so it isn't seen at the platform before
        // the tween's first step.
        Come(0);
        m_Tweener = m_TrainEntity
            .WhileShown.Tween(0, 1, c_ComeSeconds, Come)
            .SetEase(Eases.OutCubic)
            .OnComplete(() =>
            {
                // Cleared before the refresh, because both bubble methods hold back while a tween
                // is set.
                m_Tweener = null;
                RefreshEntityUI();
            });
        void Come(float part)
        {
            // Runs from -1 to 0, so the train comes in from the side opposite to its departure. It
            // is fully opaque from a quarter of the way.
            Move(part - 1);
            SetAlpha(Math.Min(1, 4 * part));
        }
    }

    /// <summary>Shows the first train arriving, shortly after the station was repaired.</summary>
    public void PlayRestorationAnim()
    {
        Stop();
        HideEntityUI(false);
        // Must follow Stop, which makes the train visible. The Stop in PlayReturnAnim shows it
        // again.
        m_Train.ActiveSelf = m_Flag.ActiveSelf = false;
        // The tween changes nothing and serves as a delay of 1.5 seconds that belongs to the time
        // the station is shown. Being in m_Tweener, it also keeps bubbles away.
        m_Tweener = m_TrainEntity.WhileShown.Tween(0, 1, c_RepairSeconds, static _ => { }).OnComplete(() => PlayReturnAnim(true));
    }

    public void RefreshEntityUI()
    {
        if (TradeOrder != null)
        {
            RefreshBubbleTipUI();
            RefreshCarriageEntityUI(0);
        }
    }

    /// <param name="configId">The good whose carriages are updated; 0 for all.</param>
    public void RefreshCarriageEntityUI(int configId)
    {
        // A bubble's place is worked out when it is requested, so it would be wrong for a moving
        // train. While the train is away there is no carriage to put it on.
        if (m_Tweener != null || IsUnderWay)
        {
            return;
        }

        foreach (var carriage in m_Carriages.Where(carriage => configId == 0 || carriage.OrderItemInfo?.ConfigId == configId))
        {
            carriage.RefreshEntityUI();
        }
    }

    public void HideEntityUI(bool isShutdown)
    {
        m_Carriages.ForEach(carriage => carriage.HideEntityUI(isShutdown));
        m_UIBubbleTip.Hide(isShutdown);
    }

    public void UpdateUILayer()
    {
        m_UIBubbleTip.Entity?.UpdateLayer(m_TrainEntity.SortingGroup);
        m_Carriages.ForEach(static carriage => carriage.UpdateUILayer());
    }

    private void PlayDepartAnim()
    {
        Stop();
        HideEntityUI(false);
        // The step function runs many times, and the flag must be raised once or its animation
        // would keep restarting.
        bool isGone = false;
        m_Tweener = m_TrainEntity
            .WhileShown.Tween(
                0,
                1,
                c_LeaveSeconds,
                part =>
                {
                    Move(part);
                    // The opacity reaches 0 at part 0.4, for example 0.5 at 0.2. The flag goes up
                    // just after that, when the train can't be seen any more.
                    SetAlpha(Math.Max(0, 1 - 2.5f * part));
                    if (part > 0.4f && !isGone)
                    {
                        isGone = true;
                        ShowFlag(isUp: true, isSeen: true);
                    }
                }
            )
            .SetDelay(c_LeaveDelay)
            .SetEase(Eases.InExpo)
            .OnComplete(() =>
            {
                m_Tweener = null;
                // A short trip may have ended during the animation.
                if (IsUnderWay)
                {
                    RefreshStatus();
                }
                else
                {
                    PlayReturnAnim(false);
                }
            });
    }

    // The bubble shows that the train is back with presents. Friends can't take them.
    private void RefreshBubbleTipUI()
    {
        // A running tween hides the bubble too, so it comes back when the animation has ended and
        // refreshed it.
        if (TradeOrder is not { IsComplete: true } || m_Tweener != null || MapMgr.Instance.isFriendMap || !m_TrainEntity.CanShowEntityUI)
        {
            m_UIBubbleTip.Hide();
        }
        else if (m_UIBubbleTip is { Entity: null, IsLoading: false })
        {
            var (place, offset) = m_TrainEntity.BubbleOver(m_Snail, c_AboveSnail);
            m_UIBubbleTip.Show(
                "EntityUI/UITrainBuildBubbleTip",
                id => new UITrainBuildBubbleTipEntityData(id, place, offset, m_TrainEntity.SortingGroup.Layer, 9)
                {
                    Status = CarriageState.Loaded,
                    OnBubbleClick = m_TrainEntity.TrainBuild.OpenBuildForm,
                }
            );
        }
    }

    private void ShowCarriages(TrainOrder order)
    {
        // A returned train shows as many carriages as have both an item and a present: 3 items
        // with 2 presents give 2. This also keeps the index into RewardInfos in range. The
        // carriages left over are hidden.
        int count = order.IsComplete ? Math.Min(order.OrderItemInfos.Count, order.RewardInfos.Count) : order.OrderItemInfos.Count;
        for (int i = 0; i < m_Carriages.Count; i++)
        {
            if (i < count)
            {
                m_Carriages[i].OnShow(order, order.OrderItemInfos[i], order.IsComplete ? order.RewardInfos[i] : null);
            }
            else
            {
                m_Carriages[i].OnHide(false);
            }
        }
    }

    private void Stop()
    {
        // An animation can be cut off anywhere, so position, opacity and visibility are reset
        // here. New animations start from this known state.
        m_Tweener?.End();
        m_Tweener = null;
        m_Train.ActiveSelf = true;
        Move(0);
        SetAlpha(1);
    }

    /// <summary>
    /// The part is a share of the departure offset: 0 is the platform, 1 the point where the train
    /// vanishes, and -1 the same distance on the other side.
    /// </summary>
    private void Move(float part) => m_Train.LocalPosition = new Vector3(s_DepartureOffset * part, 0);

    private void SetAlpha(float alpha)
    {
        m_Snail.Color = SKColors.White.Fade(alpha);
        m_Carriages.ForEach(carriage => carriage.SetAlpha(alpha));
    }

    private void ShowFlag(bool isUp, bool isSeen)
    {
        Motions.EndAll(m_Flag);
        m_Flag.ActiveSelf = isUp || isSeen;
        // With an animation this is the starting height, 0 for rising and 1 for lowering. Without
        // one it is the final height, 1 for up and 0 for down.
        m_Flag.LocalScale = new Vector3(1, isUp == isSeen ? 0 : 1, 1);
        if (isSeen)
        {
            m_Flag
                .ScaleTo(new Vector3(1, isUp ? 1 : 0, 1), c_FlagSeconds)
                .SetEase(isUp ? Eases.OutBack : Eases.InQuad)
                .OnComplete(() => m_Flag.ActiveSelf = isUp);
        }
    }
}
