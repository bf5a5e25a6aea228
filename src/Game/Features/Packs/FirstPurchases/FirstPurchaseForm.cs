/*
 * Lays out a pack that is bought once and then gives rewards by day, and leaves the choice of the
 * pack to the subclass through Pack. Build creates the empty containers, and Refresh fills them
 * from the pack's state, when an update event arrives or a reward was received. Refresh also calls
 * CreateDay for each card and PlayAnim for the figure, which subclasses can replace.
 */
using Pack;

namespace Vantry.Game;

/// <summary>The base class of first purchases: a reward at once, and a basket for each of the following days.</summary>
public abstract class FirstPurchaseForm : UGuiForm
{
    private const float c_Height = 620;
    private const float c_Top = 1334 - c_Height;
    private const float c_GiftSize = 96;
    private const int c_Days = 3;
    private const int c_MaxLargeGifts = 2;

    private UINode m_Baskets = null!;
    private UINode m_Days = null!;
    private UINode m_Words = null!;
    private LinearBox m_AtOnce = null!;
    private WorthTag m_Worth = null!;
    private TextButton m_BtnBuy = null!;
    private TextButton m_BtnReceiveAward = null!;
    /// <summary>
    /// Null until PlayAnim has started the figure, and again after closing. It decides whether the
    /// entrance is played.
    /// </summary>
    private Figure? m_Figure;

    protected ScenePage Page { get; private set; } = null!;

    /// <summary>
    /// Null means that there is nothing to show, and Refresh then closes the form.
    /// </summary>
    protected abstract SIGN_PACK? Pack { get; }

    protected virtual Scenery PageScenery => PackParts.HighUp;

    /// <summary>The top of the speech bubble.</summary>
    protected virtual float WordsTop => c_Top - 224;

    /// <summary>The parent of the baskets.</summary>
    protected UINode Holder => m_Baskets;

    /// <summary>
    /// PageScenery, WordsTop and AddScenery are used in here, so overrides can't depend on what
    /// OnOpen sets.
    /// </summary>
    protected override UINode Build()
    {
        Page = new ScenePage(" ", PageScenery, c_Height) { Close = Close };
        Page.Scene.Add(new Rays(SKColors.White).FromTopLeft(75, 80, 600));
        // Holder isn't set yet at this point, so an override of AddScenery has to work with the
        // stage it is given.
        AddScenery(Page.Scene);
        Page.Scene.With(
            new UINode("Baskets").As(out m_Baskets).FromTopLeft(0, c_Top - 572, 750, 372),
            new ElfView(Species.Glimmerly, ElfBody.Cute, 204).StandingAt(640, c_Top + 2)
        );
        Page.Overlay.With(
            new UINode("Words").As(out m_Words).FromTopLeft(166, WordsTop, 370, 112),
            new WorthTag().As(out m_Worth).FromTopLeft(24, c_Top - 62)
        );
        Page.Sheet.With(
            Ui.Row().As(out m_AtOnce).FromTopLeft(38, 30, 674, 76),
            new UINode("Days").As(out m_Days).FromTopLeft(38, 118, 674, 350)
        );
        m_AtOnce.MainAlign = Align.Center;
        Page.SetButtons(
            Ui.Row(
                Ui.Button("", Theme.Buy, OnBtnBuy).As(out m_BtnBuy).Flexible(),
                Ui.Button("", Theme.Go, OnBtnReceiveAward).As(out m_BtnReceiveAward).Flexible()
            )
        );
        return Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Follow<FirstTimeTopUpUpdateEventArgs>(Refresh);
    }

    /// <summary>Shows the current state of the pack.</summary>
    protected virtual void Refresh()
    {
        if (Pack is not { } pack)
        {
            Close();
            return;
        }

        // Both tables must have a row for the product, as the indexers are used without a
        // fallback.
        var product = GameEntry.ConfigTable.Tables.DTProduct[pack.ProductId];
        var row = GameEntry.ConfigTable.Tables.DTSignPack[pack.ProductId];
        Page.Sign.SetTitle(Texts.Get(product.KeyName));
        m_Words.DestroyChildren();
        m_Words.Add(Ui.SpeechBubble(Texts.Get(pack.IsBuy ? row.KeyDesc : product.KeyDesc), 370, 112, 1));
        m_AtOnce.DestroyChildren();
        m_AtOnce.Add(Ui.Text(Texts.Get("Pack/Card/AtOnce"), Role.Heading));
        foreach (var gain in RewardInfoManager.GetRewardInfoByRewardGroupIdList(product.ItemReward))
        {
            m_AtOnce.Add(UIExtension.Gift(gain, 74, pack.IsBuy ? RewardState.Claimed : RewardState.Open));
        }

        m_Days.DestroyChildren();
        // Days after the third get no card. The cards start at 0, 228 and 456, and the last ends
        // at 674, the width of the row.
        foreach (var (day, i) in pack.SignList.Take(c_Days).Select(static (day, i) => (day, i)))
        {
            m_Days.Add(CreateDay(day).FromTopLeft(i * 228, 0, 218, 350));
        }

        bool isReady = pack.SignList.Any(static day => day.Status == FirstPurchaseDayState.Ready);
        m_Worth.Worth = pack.IsBuy ? "" : row.Subtitles;
        // The two buttons share the row, and the purchase decides which one is shown.
        m_BtnBuy.ActiveSelf = !pack.IsBuy;
        m_BtnReceiveAward.ActiveSelf = pack.IsBuy;
        m_BtnBuy.Label = Texts.Get("Common/YuanCount", pack.Product.Price);
        // True for an empty list too, which then reads as received. A reward that is ready takes
        // precedence in the label, and anything else that is left is announced for tomorrow.
        bool isEmpty = pack.SignList.All(static day => day.Status == FirstPurchaseDayState.Taken);
        m_BtnReceiveAward.Label = Texts.Get(
            isReady ? "Common/Btn/Receive"
            : isEmpty ? "Common/Btn/Received"
            : "Pack/First/Tomorrow"
        );
        m_BtnReceiveAward.Color = isReady ? Theme.Buy : Theme.Off;
        PlayAnim(pack);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        // Emptying the baskets together with m_Figure lets the next opening play the entrance
        // again. Subclasses may also rely on Holder being empty then.
        m_Baskets.DestroyChildren();
        m_Figure = null;
        base.OnClose(isShutdown, userData);
    }

    /// <summary>The animation for the baskets that are open: 1 to 3 for a single one, 4 and 5 for two neighbours, 6 for all.</summary>
    private static int CalculateAnimIndex(SIGN_PACK pack)
    {
        // A list with fewer than three days counts the missing ones as not ready.
        bool[] isReady =
        [
            .. Enumerable.Range(0, c_Days).Select(i => pack.SignList.ElementAtOrDefault(i)?.Status == FirstPurchaseDayState.Ready),
        ];
        // Larger groups are tested first. Days 2 and 3 give 5. Days 1 and 3 aren't neighbours, so
        // the later one wins and gives 3. With none ready, LastIndexOf gives -1 and the result is
        // 0.
        return isReady is [true, true, true] ? 6
            : isReady is [_, true, true] ? 5
            : isReady is [true, true, _] ? 4
            : Array.LastIndexOf(isReady, value: true) + 1;
    }

    /// <summary>Adds the scenery behind the baskets.</summary>
    protected virtual void AddScenery(UINode stage) =>
        stage.With(Ui.Picture("Sky/puff1", 420).CenteredAt(70, c_Top - 74), Ui.Picture("Sky/puff0", 470).CenteredAt(640, c_Top - 4));

    protected virtual void PlayAnim(SIGN_PACK pack)
    {
        int index = CalculateAnimIndex(pack);
        // With no basket open, the animations without a number are used.
        string number = index == 0 ? "" : $"{index}";
        // The first call plays the entrance and then the loop. Later calls change the loop alone,
        // so that a refresh doesn't repeat the entrance.
        if (m_Figure == null)
        {
            m_Figure = m_Baskets
                .Add(PackParts.Play("MockFirstRechargePack/MockFirstRechargePack", "appear" + number, "Idle" + number).Stretched())
                .Figure;
        }
        else
        {
            m_Figure.SetAnimation("Idle" + number, loops: true, 0);
        }
    }

    protected virtual Surface CreateDay(CommonMap.SIGN day)
    {
        var progress = day.Status switch
        {
            FirstPurchaseDayState.Ready => RewardState.Claimable,
            FirstPurchaseDayState.Taken => RewardState.Claimed,
            FirstPurchaseDayState.Pending => RewardState.Locked,
            _ => RewardState.Open,
        };
        var card = Ui.Card(progress == RewardState.Claimable);
        card.Add(Ui.Text(Texts.Get("Common/DaysCount", day.Day), Role.Heading, 0.5f).FromTopLeft(0, 12, 218, 38));
        var gains = RewardInfoManager.GetRewardInfoByRewardGroupIdList(day.RewardItem);
        // Up to two gifts are 120 in size, more are 84. Three of them start at 62, 158 and 254 and
        // end at 338, inside the card's height of 350.
        float size = gains.Count > c_MaxLargeGifts ? c_GiftSize - 12 : c_GiftSize + 24;
        for (int i = 0; i < gains.Count; i++)
        {
            card.Add(new GiftTap(gains[i], size, progress, OnBtnReceiveAward).FromTopLeft(109 - size / 2, 62 + i * (size + 12), size));
        }

        if (progress == RewardState.Claimable)
        {
            Effects.PlayInForm("1stRecharge/1stRechargePageEff", card);
        }

        return card;
    }

    private void OnBtnBuy() => PaymentManager.Instance.C_PACK_CREATE_ORDER(Pack!.ProductId);

    /// <summary>
    /// Also called by taps on the gifts, so it checks for a ready day itself. The request names the
    /// pack and not a day, and Refresh runs as its callback, including a subclass's override.
    /// </summary>
    private void OnBtnReceiveAward()
    {
        if (Pack!.SignList.Any(static day => day.Status == FirstPurchaseDayState.Ready))
        {
            FirstTimeTopUpMgr.Instance.ReceiveAward(Pack.ProductId, Refresh);
        }
    }
}
