/*
 * Draws the current bingo card from BingoActivity and lets the player hand in orders singly or all
 * at once. RefreshView fills the fixed cells by position and rebuilds the rewards around them.
 * Both ways of handing in end in Submit, which marks the cells, flips newly completed lines, shows
 * the rewards and then calls CheckNextLayer. From the reply until then m_IsMoving holds back
 * refreshes and taps, so the animation plays on the old card.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>A card with fifteen orders, with the rewards for rows, columns and the whole card around it.</summary>
public sealed class BingoActivityView : ActivityUISubView
{
    private const float c_SheetHeight = 1064;
    private const float c_Left = 44;
    private const float c_Top = 128;
    private const float c_StepX = 176;
    private const float c_StepY = 117;
    private const float c_GiftSize = 88;
    /// <summary>
    /// Seconds from the marking of the cells to the flip of full lines. The rewards wait as long
    /// again if a line was filled.
    /// </summary>
    private const float c_PopTime = 0.7f;
    /// <summary>
    /// Used for the background picture: bingoId 1 gives 1 * 4 - 1 = 3, and bingoId 2 gives 7.
    /// </summary>
    private const int c_WeeksBetweenScenes = 4;

    /// <summary>
    /// Created once and reused for each card; a cell's index is the index of its order in
    /// Activity.Orders.
    /// </summary>
    private readonly BingoItem[] items = [.. Enumerable.Range(0, BingoRules.OrderCount).Select(static _ => new BingoItem())];
    private readonly UINode m_Behind;
    private readonly UINode m_Around;
    private readonly Text m_Card;
    private readonly TextButton m_SubmitAll;
    private readonly RewardPreview rewardPage;
    /// <summary>
    /// Set when a submit reply arrives, and cleared by CheckNextLayer or by the next opening.
    /// </summary>
    private bool m_IsMoving;
    /// <summary>
    /// Number of the card drawn last. A different number in the activity info makes the cells turn.
    /// </summary>
    private int m_Layer;

    public BingoActivityView()
    {
        var page = Add(
            new ScenePage(Texts.Get("Function/BingoOrder"), new UINode("Behind").As(out m_Behind).Stretched(), c_SheetHeight)
            {
                Close = CloseForm,
            }
        );
        page.Add(TimeLeft().FromTopLeft(18, 24));
        page.Overlay.Add(
            new RoundButton("HUD/help", Texts.Get("Common/Btn/How"), Theme.Calm)
                .Named("BtnHelp")
                .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.BingoRuleForm))
                .FromTopLeft(640, 116)
        );
        page.Sheet.With(
            Ui.Text("", Role.Soft).As(out m_Card).FromTopLeft(46, 46, 220, 32),
            new UINode("Around").As(out m_Around).Stretched()
        );
        for (int i = 0; i < items.Length; i++)
        {
            // A separate variable for each pass, so that each click handler keeps its own cell;
            // the loop counter would have moved on by the time of a tap.
            var item = items[i];
            item.Clicked += () => ShowPop(item);
            // Cells fill row by row: the remainder gives the column and the quotient the row.
            // Index ColumnCount + 1 is column 1, row 1, at 44 + 176 = 220 and 128 + 117 = 245.
            page.Sheet.Add(item.FromTopLeft(c_Left + i % BingoRules.ColumnCount * c_StepX, c_Top + i / BingoRules.ColumnCount * c_StepY));
            // The cell hops and turns around its centre.
            item.Pivot = new Vector2(0.5f);
            // Makes up for the moved pivot, which alone would shift the cell by half its size. Y
            // is negated because down is negative here: a cell of 100 by 80 moves by (50, -40).
            item.AnchoredPosition = item.AnchoredPosition + item.SizeDelta / 2 * new Vector2(1, -1);
        }

        page.Sheet.Add(
            Ui.Button(Texts.Get("UI/Bingo/HandInAll"), Theme.Buy, SubmitAllOnClick)
                .Named("BtnSubmitAll")
                .As(out m_SubmitAll)
                .FromTopLeft(185, c_SheetHeight - Foot - 82, 380, 72)
        );
        // The preview covers everything, including the button beside the card.
        rewardPage = page.Overlay.Add(new RewardPreview().Stretched());
    }

    private static BingoActivity Activity => ActivityMgr.Instance.Get<BingoActivity>();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // If the page was closed before CheckNextLayer ran, the flag would still be set and would
        // block RefreshView below.
        m_IsMoving = false;
        // Set before RefreshView, so that opening the page doesn't turn the cells. The activity
        // info must exist here.
        m_Layer = Activity.ActivityInfo!.layerCount;
        rewardPage.ActiveSelf = false;
        // Removes the mark of the previous opening, as the next line adds a new one.
        m_SubmitAll.Find(RedDotMarks.Name)?.Destroy();
        m_SubmitAll.WithRedDot(6, 6, Activity.RedDot, "Submit");
        m_Behind.DestroyChildren();
        // The scenes of weeks 3 and 7 belong to the two sets of cards.
        m_Behind.Add(EventScenes.Above($"ZarIrIzezaZov/week{Activity.ActivityInfo.bingoId * c_WeeksBetweenScenes - 1}", c_SheetHeight));
        RefreshView();
        // The page is first drawn with the counts already known; this asks for the current ones.
        Activity.CheckItemCount();
    }

    protected override void RefreshView()
    {
        if (m_IsMoving || !Available || Activity.ActivityInfo is not { } info)
        {
            return;
        }

        // Zip stops at the shorter list, so cells without an order keep their former content.
        foreach (var (item, order) in items.Zip(Activity.Orders))
        {
            item.InitItem(order);
        }

        m_Card.Value = Texts.Get("UI/Bingo/CardNumber", info.layerCount, info.Row.LayerCount);
        // Only the colour changes. The button still takes taps, and SubmitAllOnClick answers with
        // a tip when nothing is ready.
        m_SubmitAll.Color = Activity.Orders.Any(Activity.IsReady) ? Theme.Buy : Theme.Off;
        CheckReward(info);
        // The next card may have arrived while the player looked at the rewards of the last one.
        if (info.layerCount != m_Layer)
        {
            // Stored at once, so later refreshes of the same card don't turn it again. The cells
            // already hold the new orders at this point.
            m_Layer = info.layerCount;
            Array.ForEach(items, static item => item.Turn());
            GameEntry.Sound.PlayUISound(SoundId.FieldTurns);
        }
    }

    /// <summary>
    /// Builds all rewards and the progress bar anew, so the old ones are destroyed first and
    /// nothing is drawn twice.
    /// </summary>
    private void CheckReward(BingoActivityInfo info)
    {
        m_Around.DestroyChildren();
        var row = info.Row;
        float right = c_Left + BingoRules.ColumnCount * c_StepX + 24;
        float below = c_Top + BingoRules.RowCount * c_StepY + 2;
        for (int i = 1; i <= BingoRules.RowCount; i++)
        {
            // BingoRules counts rows from 1, while positions start at 0. Row 3 lies at 128 + 2 *
            // 117 + 12 = 374.
            AddReward(row.HorizontalReward, right, c_Top + (i - 1) * c_StepY + 12, BingoRules.IsRowFull(i, info.bingoOrderIds));
        }

        for (int i = 1; i <= BingoRules.ColumnCount; i++)
        {
            AddReward(row.VerticalReward, c_Left + 40 + (i - 1) * c_StepX, below, BingoRules.IsColumnFull(i, info.bingoOrderIds));
        }

        AddReward(row.LayerReward, right, below, isGot: false);
        float width = 400;
        float share = 1f / row.LayerCount;
        // Counts completed cards, so the bar is empty on card 1. With 10 cards, card 4 gives 3 *
        // 0.1 = 0.3.
        m_Around.Add(new Bar(Theme.Buy) { FillAmount = (info.layerCount - 1) * share }.FromTopLeft(290, 52, width, 26));
        foreach (var special in row.SpecialRewards)
        {
            // Placed where the bar ends once card Num is complete, less 62. Num 5 of 10 gives 290
            // + 200 - 62 = 428. It counts as claimed only from card Num + 1 on.
            AddReward(special.ID, 290 + width * special.Num * share - 62, 22, special.Num < info.layerCount);
        }
    }

    // Only the first reward of a group is drawn; a tap shows all of them.
    private void AddReward(int group, float x, float y, bool isGot)
    {
        // The group must hold at least one reward, since the first is read unchecked.
        var gains = RewardInfoManager.GetRewardInfoByRewardGroupId(group);
        var first = gains[0];
        var gift = Ui.RewardSlot(
            UIExtension.GetUIEntityAssetName(first.configId),
            GameResourceMgr.GetResourceNumText(first.configId, first.Count),
            (int)GameEntry.ConfigTable.Tables.GetItemQuality(first.configId),
            c_GiftSize,
            isGot ? RewardState.Claimed : RewardState.Open
        );
        foreach (var slot in gift.Children.OfType<Slot>())
        {
            // The preview covers the whole page, so y is converted from the sheet to the screen by
            // adding the height above the sheet. X points to the middle of the gift.
            slot.Clicked += () => rewardPage.Show(gains, x + c_GiftSize / 2, Screen.DesignSize.Y - c_SheetHeight + y);
        }

        m_Around.Add(gift.FromTopLeft(x, y, c_GiftSize));
    }

    private void ShowPop(BingoItem item)
    {
        // Normal and Submit form one pattern, so the checks for movement and for an order apply to
        // both. Cells in other states ignore the tap.
        if (!m_IsMoving && item.Order is { } order && item.curType is BingoItemType.Normal or BingoItemType.Submit)
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.BingoPopForm,
                new BingoPopFormParams(
                    order.ItemID,
                    order.ItemCount,
                    item.curType == BingoItemType.Submit,
                    () => Submit(isAll: false, [order.OrderID])
                )
            );
        }
    }

    private void SubmitAllOnClick()
    {
        // Fixed before the dialog opens: confirming sends the orders that were ready at the tap.
        int[] ready = [.. Activity.Orders.Where(Activity.IsReady).Select(static order => order.OrderID)];
        if (m_IsMoving)
        {
            return;
        }

        if (ready.Length == 0)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoOrderComplete"));
            return;
        }

        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get("UI/Bingo/AskHandIn"),
                OnClickConfirm = _ => Submit(isAll: true, ready),
            }
        );
    }

    /// <summary>
    /// The activity adds the delivered ids to its info before it calls back, so the line checks
    /// below already include them.
    /// </summary>
    private void Submit(bool isAll, int[] orders) =>
        Activity.C_ACTIVITY_ORDER_SUBMIT(
            isAll,
            orders,
            gains =>
            {
                // With the page gone there is nothing to animate, so the rewards are shown
                // directly. The activity's own delayed call still requests the next card.
                if (!Available)
                {
                    RewardInfoManager.Show(gains, null);
                    return;
                }

                var handedIn = Activity.ActivityInfo!.bingoOrderIds;
                m_IsMoving = true;
                foreach (var item in items.Where(item => orders.Contains(item.Order!.OrderID)))
                {
                    item.ChangeStatue(BingoItemType.AlreadySubmit, isFlipped: false);
                }

                // Chosen before the delay and without cells that are already Done. If a new column
                // crosses a finished row, the shared cell doesn't flip again.
                BingoItem[] full =
                [
                    .. items.Where(item => item.curType != BingoItemType.Done && BingoRules.IsInLine(item.Order!.OrderID, handedIn)),
                ];
                WhileOpen.Delay(
                    c_PopTime,
                    () =>
                    {
                        foreach (var item in full)
                        {
                            item.ChangeStatue(BingoItemType.Done, isFlipped: true);
                        }

                        if (full.Length > 0)
                        {
                            GameEntry.Sound.PlayUISound(SoundId.RowFull);
                        }
                    }
                );
                // Without a full line the rewards come after 0.7 seconds. Otherwise the flip
                // starts at 0.7 and the rewards follow at 1.4.
                ShowAfter(full.Length > 0 ? c_PopTime * 2 : c_PopTime, gains, CheckNextLayer);
            }
        );

    private void CheckNextLayer()
    {
        // Must come first, as RefreshView returns early while the flag is set. GotoNextLayer then
        // requests a new card only if this one is complete.
        m_IsMoving = false;
        RefreshView();
        Activity.GotoNextLayer();
    }
}
