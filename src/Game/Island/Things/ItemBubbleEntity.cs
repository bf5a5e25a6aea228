/*
 * Shows the items of a bubble in turn and opens it by reserving land for them. OpenBubble looks
 * for an anchor, FindPlaces reserves a place per item, and the request sends places and item
 * indexes in pairs; if that fails, CancelOpening releases the places and lets the bubble be opened
 * again. Apart from this, SelectStart starts a timer that OnUpdate advances, and a long enough
 * press offers a button to arrange all bubbles. While that button is visible, OpenBubble leads to
 * Organize instead.
 */
using Google.Protobuf;
using Merge;
using Stage;

namespace Vantry.Game;

/// <summary>A bubble with items that found no free land. When it is opened, they are put onto land near it.</summary>
public sealed class ItemBubbleEntity : BubbleEntity
{
    private const float c_ContentSeconds = 4;
    private const float c_LongPressSeconds = 1;
    private const float c_OfferSeconds = 5;

    private readonly EntityWidget<UIInteractiveEntity> m_UIInteractive = new();
    private List<BubbleContentInfo> m_BubbleContentInfos = [];
    /// <summary>
    /// Index of the item that the next call of SwitchContent shows, not of the one on view.
    /// </summary>
    private int m_CurrItemIdListIndex;
    private float m_Timer;
    /// <summary>
    /// Seconds of the current press. It keeps its value after the button has been asked for,
    /// because Organize reads anything but 0 as a press that isn't over.
    /// </summary>
    private float m_SelectTimer;

    // Whether the button that arranges all bubbles is visible. A tap on the bubble does the same then.
    private bool m_NeedJudgeOrganizeBubble;
    private bool m_NeedCheckSelectTimer;
    /// <summary>
    /// The running delay after which the button disappears by itself.
    /// </summary>
    private Owned? m_Offer;

    // Stages have no place where bubbles are arranged in rows.
    private static bool CanOrganize => BubbleMgr.CanOrganize && MapMgr.Instance is { isFriendMap: false, IsInStageMap: false };

    public override void OpenBubble(MetaTile? anchorMetaTile, bool isNeedTipJudge)
    {
        // Comes before the check for an open bubble, since a tap now means the button and not the
        // bubble.
        if (m_NeedJudgeOrganizeBubble)
        {
            Organize();
            return;
        }

        if (m_IsOpenBubble)
        {
            return;
        }

        // The caller may name the tile; otherwise the search starts from where the bubble floats.
        anchorMetaTile ??= GameEntry.InputManager.Board.GetNearbyEmptyMetaTile(Node.LocalPosition.ToVector2(), 1, 1, -1, 1, 1);
        if (anchorMetaTile == null)
        {
            StayClosed(isNeedTipJudge);
            BubbleMgr.Instance.QueueBubbleGuide(BubbleId);
            return;
        }

        // Set before the search, so each path below that doesn't reach the server has to reset it.
        m_IsOpenBubble = true;
        List<MetaTile> reserved = [];
        List<int> contents = [];
        if (!FindPlaces(anchorMetaTile, reserved, contents))
        {
            // One unknown item gives up the whole opening, including places already reserved for
            // the items before it.
            CancelOpening(reserved);
        }
        else if (reserved.Count == 0)
        {
            // Nothing was reserved, so there is nothing to release. The player is told here even
            // if isNeedTipJudge is false.
            m_IsOpenBubble = false;
            StayClosed(true);
        }
        else
        {
            // The places stay reserved while the server is asked. They are also stored under the
            // operation code that goes out with the request, and CancelOpening is handed over as
            // the way back.
            ItemMgr.SendOptimistic(
                CreateOpenRequest(reserved, contents, GameEntry.Operation.Store(reserved)),
                () => CancelOpening(reserved)
            );
        }
    }

    public override void UpdateInfo(BubbleInfo bubbleInfo)
    {
        // An update without contents keeps the old list. This also ensures that SwitchContent
        // finds an entry at index 0.
        if (bubbleInfo.BubbleContentInfos.Count > 0)
        {
            m_BubbleContentInfos = [.. bubbleInfo.BubbleContentInfos];
            m_CurrItemIdListIndex = 0;
            SwitchContent();
        }

        base.UpdateInfo(bubbleInfo);
    }

    /// <summary>Shows the next item in the bubble.</summary>
    public void SwitchContent()
    {
        m_Timer = 0;
        HideContent(false);
        int id = m_BubbleContentInfos[m_CurrItemIdListIndex].ItemConfigId;
        if (GameEntry.ConfigTable.Tables.GetItemRow(id) is not { } row)
        {
            Log.Error($"不存在id为 {id} 的物品");
            return;
        }

        ShowContent("Item/" + row.Prefab, row.UIScale, isHealingBubble: false);
        // Wraps around at the end: with three entries the order is 0, 1, 2, 0.
        m_CurrItemIdListIndex = (m_CurrItemIdListIndex + 1) % m_BubbleContentInfos.Count;
    }

    public IItemRow? GetFirstBubbleContentInfoDef() =>
        m_BubbleContentInfos is [var first, ..] ? GameEntry.ConfigTable.Tables.GetItemRow(first.ItemConfigId) : null;

    /// <summary>Plays the animation for a bubble that an elf has just filled.</summary>
    public void SetHarvestBubbleEntityAnimPlay() => GrowFromNothing(0.5f);

    public override void OnDragStart() => TryHideInteractiveUI();

    public override void SelectStart()
    {
        // While the button is visible no new press is timed, so the timer stays as it is and a tap
        // can reach Organize.
        if (CanOrganize && !m_NeedJudgeOrganizeBubble)
        {
            m_SelectTimer = 0;
            m_NeedCheckSelectTimer = true;
        }
    }

    public override void SelectStartFinish()
    {
        m_SelectTimer = 0;
        m_NeedCheckSelectTimer = false;
    }

    public override void TryShowLongPressUI()
    {
        if (!CanOrganize)
        {
            return;
        }

        m_UIInteractive.Show(
            "EntityUI/UIInteractive",
            id => new UIInteractiveEntityData(id, Node.LocalPosition, new Vector2(0, 1.2f), SortingLayers.Default, 9)
            {
                IsShowClickToUseInteractiveUI = true,
                ClickToUseInteractiveUIText = Texts.Get("Common/Btn/Organize"),
                ClickToUse = Organize,
                OnShow = _ =>
                {
                    // Set when the button is really visible; until then a tap still opens the
                    // bubble.
                    m_NeedJudgeOrganizeBubble = true;
                    m_Offer = WhileShown.Delay(c_OfferSeconds, TryHideInteractiveUI);
                },
            }
        );
    }

    public void TryHideInteractiveUI()
    {
        // Ended as well, so that the delay of this button can't hide one that is shown later.
        m_Offer?.End();
        m_UIInteractive.Hide();
        m_NeedJudgeOrganizeBubble = false;
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        // Drops what is left of a press from before the bubble was shown.
        SelectStartFinish();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_NeedJudgeOrganizeBubble = false;
        m_UIInteractive.Hide(isShutdown);
        m_BubbleContentInfos = [];
        base.OnHide(isShutdown, userData);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        if (m_NeedCheckSelectTimer)
        {
            m_SelectTimer += elapseSeconds;
            if (m_SelectTimer >= c_LongPressSeconds)
            {
                // Stops the timing, so that one press asks for the button once. m_SelectTimer
                // isn't reset, because Organize needs it.
                m_NeedCheckSelectTimer = false;
                TryShowLongPressUI();
            }
        }

        // Entries are counted, not pieces: a bubble with five of the same item in one entry
        // doesn't switch.
        if (HasContent && m_BubbleContentInfos.Count > 1)
        {
            m_Timer += elapseSeconds;
            if (m_Timer >= c_ContentSeconds)
            {
                SwitchContent();
            }
        }
    }

    private void Organize()
    {
        // The end of the long press that has shown the button doesn't count as a tap.
        if (m_SelectTimer != 0)
        {
            // With the timer back at 0, the next tap goes through.
            m_SelectTimer = 0;
            return;
        }

        TryHideInteractiveUI();
        BubbleMgr.Instance.OrganizeBubble();
    }

    private void StayClosed(bool isTold)
    {
        if (isTold)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoEmptyTile"));
        }

        SetAppearanceStatus(false);
    }

    private void CancelOpening(List<MetaTile> reserved)
    {
        // Undoes the SubscribeMetaTile calls of FindPlaces, one for each place in the list.
        reserved.ForEach(static place => place.UnsubscribeMetaTile());
        m_IsOpenBubble = false;
        SetAppearanceStatus(false);
    }

    // Finds places near the bubble for as many items as possible. The others stay inside. Returns false if an item's kind is unknown.
    private bool FindPlaces(MetaTile anchor, List<MetaTile> reserved, List<int> contents)
    {
        // Sizes for which no place was left. A search goes over the whole map.
        HashSet<(int, int)> full = [];
        foreach (var content in m_BubbleContentInfos)
        {
            if (GameEntry.ConfigTable.Tables.GetItemRow(content.ItemConfigId) is not { } row)
            {
                Log.Error($"物品配置表不存在id为 {content.ItemConfigId} 数据表行");
                return false;
            }

            // If an entry holds three items of 1×1 and two places are free, two are reserved, the
            // third search fails, and later entries of 1×1 are skipped without a search. Other
            // sizes are still tried.
            for (int i = 0; i < content.Count && !full.Contains((row.W, row.H)); i++)
            {
                if (GameEntry.InputManager.Board.GetNearbyEmptyMetaTile(anchor, -1, row.W, row.H) is not { } place)
                {
                    full.Add((row.W, row.H));
                    break;
                }

                // Reserved before the next search, which could otherwise return the same place.
                place.SubscribeMetaTile();
                reserved.Add(place);
                // Grows in step with reserved, because the request pairs both lists by position.
                // Two items of one entry give the same index twice.
                contents.Add(content.Index);
            }
        }

        // Also true when no place was found; the caller tells that from the empty list.
        return true;
    }

    // Stages use another message.
    private IMessage CreateOpenRequest(List<MetaTile> places, List<int> contents, int operationCode) =>
        MapMgr.Instance.IsInStageMap
            ? new C_STAGE_OPEN_BUBBLE
            {
                BubbleId = BubbleId,
                OperationCode = operationCode,
                Coord =
                {
                    places.Zip(
                        contents,
                        static (place, content) =>
                            new C_STAGE_OPEN_BUBBLE_COORD
                            {
                                X = place.CoordXLowerLeft,
                                Y = place.CoordYLowerLeft,
                                BubbleItemIndex = content,
                            }
                    ),
                },
            }
            : new C_MAP_OPEN_BUBBLE
            {
                BubbleId = BubbleId,
                OperationCode = operationCode,
                Coord =
                {
                    places.Zip(
                        contents,
                        static (place, content) =>
                            new C_MAP_OPEN_BUBBLE_COORD
                            {
                                X = place.CoordXLowerLeft,
                                Y = place.CoordYLowerLeft,
                                BubbleItemIndex = content,
                            }
                    ),
                },
            };
}
