/*
 * Draws a growth fund as a list of steps and sells it or takes its rewards; the two subclasses add
 * no behaviour. The constructor lays out the nodes, then OnOpen runs Show, which reads the current
 * fund from ShopManager and runs again on ShopUpdateEventArgs. The list fills its rows through
 * Bind and AddGifts, which read m_Models and whether m_Free is active, so Show sets both before it
 * sets the row count. Buy and Take only send requests or show hints and leave the redrawing to
 * Show.
 */
namespace Vantry.Game;

/// <summary>
/// A growth fund: its steps with the rewards for everybody and for buyers, and below them the price or a button that takes all rewards.
/// </summary>
public abstract class FundPage : ShopFormSubView
{
    private const float c_RowHeight = 114;
    private const float c_GiftSize = 92;
    private const float c_FreeX = 176;
    private const float c_PaidX = 392;
    private const float c_OnlyPaidX = 540;
    private const float c_ImmediateGiftSize = 84;

    private readonly ListView FundAdapter;
    private readonly TextButton m_BtnBuy;
    private readonly TextButton m_BtnTake;
    private readonly Text m_Free;
    private readonly Text m_Buyers;
    private readonly LinearBox m_AtOnce;
    private List<FundItemModel> m_Models = [];

    protected FundPage()
    {
        this.With(
            Ui.Text(Texts.Get("Mall/Fund/Everybody"), Role.Soft, 0.5f).As(out m_Free).FromTopLeft(37 + c_FreeX - 30, 0, 190, 30),
            Ui.Text(Texts.Get("Mall/Fund/Buyers"), Role.Soft, 0.5f).As(out m_Buyers).Sized(230, 30)
        );
        FundAdapter = Add(
            new ListView(static () => Ui.Card().Sized(676, c_RowHeight), Bind)
            {
                CellSize = new Vector2(0, c_RowHeight),
                Gap = 10,
                ContentPadding = new Padding(4, 6, 4, 10),
            }.Stretched(33, 130, 33, 34)
        );
        Add(
            Ui.Row(
                    Ui.Button("", Theme.Go, Take).As(out m_BtnTake).Named("BtnTake").Flexible(),
                    Ui.Row().As(out m_AtOnce),
                    Ui.Button("", Theme.Buy, static () => Buy()).As(out m_BtnBuy).Named("BtnBuy").Flexible()
                )
                .Sized(690, c_ImmediateGiftSize)
                .AtAnchor(0.5f, 0, 0, 32)
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Show(false);
        WhileOpen.Follow<ShopUpdateEventArgs>(() => Show(true));
    }

    /// <summary>
    /// One ready reward in either column is enough. freeRewardInfo may be null, and then only the
    /// paid reward of that step counts.
    /// </summary>
    private bool HasGifts =>
        m_Models.Exists(static each =>
            each.rewardInfo.Status == FundRewardState.Ready || each.freeRewardInfo?.Status == FundRewardState.Ready
        );

    // If the fund has no free rewards, the paid ones stand at the edge.
    private float PaidColumnX => m_Free.ActiveSelf ? c_PaidX : c_OnlyPaidX;

    private static void Buy()
    {
        if (ShopManager.Instance.CurrentFund is { } fund)
        {
            PaymentManager.Instance.C_PACK_CREATE_ORDER(fund.Product.ProductId);
        }
    }

    /// <summary>
    /// Without a current fund it returns early and leaves the page as it was. keepsPlace is false
    /// on opening and true on updates, so that an update doesn't move the list under the player's
    /// finger.
    /// </summary>
    private void Show(bool keepsPlace)
    {
        if (ShopManager.Instance.CurrentFund is not { } fund)
        {
            return;
        }

        m_Models = ShopManager.Instance.GetLevelFundData();
        m_Free.ActiveSelf = fund.FreeRewardList.Count > 0;
        // PaidColumnX depends on m_Free.ActiveSelf, so the line above must run first. The heading
        // stands at 392 - 32 = 360 with free rewards and at 540 - 32 = 508 without.
        m_Buyers.FromTopLeft(PaidColumnX - 32, 0);
        m_BtnBuy.ActiveSelf = m_AtOnce.ActiveSelf = !ShopManager.isFundPurchased(fund);
        m_AtOnce.DestroyChildren();
        ShopManager
            .Instance.GainsOf(GameEntry.ConfigTable.Tables.DTProduct[fund.Product.ProductId])
            .ForEach(gain => m_AtOnce.Add(UIExtension.Gift(gain, c_ImmediateGiftSize)));
        m_BtnBuy.Label = Texts.Get("Common/YuanCount", fund.Product.Price);
        m_BtnTake.Color = HasGifts ? Theme.Go : Theme.Off;
        // "All taken" looks at the paid rewards only. A player who took each free reward but has
        // paid ones left reads that nothing is ready.
        m_BtnTake.Label =
            HasGifts ? Texts.Get("Common/Btn/Receive")
            : m_Models.TrueForAll(static each => each.rewardInfo.Status == FundRewardState.Taken) ? Texts.Get("Common/AllTaken")
            : Texts.Get("UI/Fund/NothingReady");
        FundAdapter.SetCount(m_Models.Count, keepsPlace);
    }

    /// <summary>
    /// Runs for the button and for a tap on any gift, so it acts on the whole fund: the request
    /// carries the fund's ID and no step.
    /// </summary>
    private void Take()
    {
        if (ShopManager.Instance.CurrentFund is not { } fund)
        {
            return;
        }

        bool isBought = ShopManager.isFundPurchased(fund);
        // The order of the cases matters: ready rewards come first, then the first locked step as
        // a hint. A fund that isn't bought and has no free rewards skips that hint, because
        // reaching the step would give nothing, and ends at the prompt to buy.
        if (HasGifts)
        {
            ShopManager.Instance.C_ACTIVITY_GET_GROWTH_FUND_REWARD(fund.FundId);
        }
        else if ((isBought || fund.FreeRewardList.Count > 0) && m_Models.Find(static each => !each.rewardInfo.IsUnLock) is { } next)
        {
            ConditionMgr.Instance.ShowConditionUnmetTip(next.config.UnlockConditions[0], Texts.Get("UI/Fund/NextGift"));
        }
        else if (isBought)
        {
            TipsForm.ShowMessage(Texts.Get("Common/AllTaken"));
        }
        else
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.FundNotBought);
        }
    }

    /// <summary>
    /// The list can hand in a cell that showed another step, so its old children go first. Each
    /// step needs at least one unlock condition, whose C is shown as the level.
    /// </summary>
    private void Bind(UINode cell, int index)
    {
        var model = m_Models[index];
        cell.DestroyChildren();
        bool isReached = model.rewardInfo.IsUnLock;
        cell.Add(new LevelStar($"{model.config.UnlockConditions[0].C}", 74, isReached ? default : Theme.InkPale).FromTopLeft(30, 18, 78));
        if (!m_Free.ActiveSelf)
        {
            cell.Add(
                Ui.Text(Texts.Get("Common/Level", model.config.UnlockConditions[0].C), isReached ? Role.Body : Role.Soft)
                    .FromTopLeft(128, 37, 300, 40)
            );
        }

        AddGifts(cell, c_FreeX, model.freeRewardInfo, isReached);
        // Reaching the level opens the free gifts, but the paid ones also need the purchase.
        AddGifts(cell, PaidColumnX, model.rewardInfo, isReached && model.isPay);
        ((Surface)cell).Variant =
            FundRewardState.Ready == model.rewardInfo.Status || FundRewardState.Ready == model.freeRewardInfo?.Status ? 1 : 0;
    }

    /// <summary>
    /// A Taken or Ready status decides the look; otherwise, also for a null step, isOpen does.
    /// Gifts stand 92 + 14 = 106 apart, so free ones start at 176 and 282. A third would start at
    /// 388 and run into the paid column at 392.
    /// </summary>
    private void AddGifts(UINode cell, float x, Activity.ACTIVITY_GROWTH_FUND_REWARD? step, bool isOpen)
    {
        var progress = step?.Status switch
        {
            FundRewardState.Taken => RewardState.Claimed,
            FundRewardState.Ready => RewardState.Claimable,
            _ => isOpen ? RewardState.Open : RewardState.Locked,
        };
        foreach (
            var (gain, i) in RewardInfoManager
                .GetRewardInfoByRewardGroupIdList(step?.RewardItem.Select(static group => int.Parse(group, CultureInfo.InvariantCulture)))
                .Select(static (gain, i) => (gain, i))
        )
        {
            cell.Add(new GiftTap(gain, c_GiftSize, progress, Take).FromTopLeft(x + i * (c_GiftSize + 14), 11));
        }
    }
}

/// <summary>The fund whose steps are levels.</summary>
public sealed class LevelFundPage : FundPage;

/// <summary>The funds whose steps are power and comfort.</summary>
public sealed class PowerFundPage : FundPage;
