using Pack;

namespace Vantry.Game;

/// <summary>The base class of first purchases: a reward at once, and a basket for each of the following days.</summary>
public abstract class FirstPurchaseForm : UGuiForm
{
    private const float c_Height = 620;
    private const float c_Top = 1334 - c_Height;
    private const float c_Gift = 96;
    private const int c_Days = 3;
    private const int c_MostGifts = 2;

    private UINode m_Baskets = null!;
    private UINode m_Days = null!;
    private UINode m_Words = null!;
    private LinearBox m_AtOnce = null!;
    private WorthTag m_Worth = null!;
    private FaceButton m_BtnBuy = null!;
    private FaceButton m_BtnReceiveAward = null!;
    private Figure? m_Figure;

    protected Place Place { get; private set; } = null!;

    protected abstract SIGN_PACK? Pack { get; }

    protected virtual Scenery Where => PackParts.HighUp;

    /// <summary>The top of the speech bubble.</summary>
    protected virtual float WordsTop => c_Top - 224;

    /// <summary>The parent of the baskets.</summary>
    protected UINode Holder => m_Baskets;

    protected override UINode Build()
    {
        Place = new Place(" ", Where, c_Height) { Close = Close };
        Place.Stage.Add(new Rays(SKColors.White).Put(75, 80, 600));
        Furnish(Place.Stage);
        Place.Stage.With(new UINode("Baskets").As(out m_Baskets).Put(0, c_Top - 572, 750, 372), new ElfView("1014", ElfBody.Cute, 204).Stand(640, c_Top + 2));
        Place.Float.With(new UINode("Words").As(out m_Words).Put(166, WordsTop, 370, 112), new WorthTag().As(out m_Worth).Put(24, c_Top - 62));
        Place.Sheet.With(Ui.Row().As(out m_AtOnce).Put(38, 30, 674, 76), new UINode("Days").As(out m_Days).Put(38, 118, 674, 350));
        m_AtOnce.Main = Align.Center;
        Place.Act(Ui.Row(Ui.Button("", Theme.Buy, OnBtnBuy).As(out m_BtnBuy).Growing(),
            Ui.Button("", Theme.Go, OnBtnReceiveAward).As(out m_BtnReceiveAward).Growing()));
        return Place;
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

        var product = GameEntry.ConfigTable.Tables.DTProduct[pack.ProductId];
        var row = GameEntry.ConfigTable.Tables.DTSignPack[pack.ProductId];
        Place.Sign.Set(Texts.Get(product.KeyName));
        m_Words.DestroyChildren();
        m_Words.Add(Ui.Speech(Texts.Get(pack.IsBuy ? row.KeyDesc : product.KeyDesc), 370, 112, 1));
        m_AtOnce.DestroyChildren();
        m_AtOnce.Add(Ui.Text(Texts.Get("Pack/Card/AtOnce"), Role.Heading));
        foreach (var gain in RewardInfoManager.GetRewardInfoByRewardGroupIdList(product.ItemReward))
        {
            m_AtOnce.Add(UIExtension.Gift(gain, 74, pack.IsBuy ? Progress.Claimed : Progress.Open));
        }

        m_Days.DestroyChildren();
        foreach (var (day, i) in pack.SignList.Take(c_Days).Select(static (day, i) => (day, i)))
        {
            m_Days.Add(CreateDay(day).Put(i * 228, 0, 218, 350));
        }

        bool isReady = pack.SignList.Any(static day => day.Status == FirstPurchaseDayState.Ready);
        m_Worth.Worth = pack.IsBuy ? "" : row.Subtitles;
        m_BtnBuy.ActiveSelf = !pack.IsBuy;
        m_BtnReceiveAward.ActiveSelf = pack.IsBuy;
        m_BtnBuy.Label = Texts.Get("Common/YuanCount", pack.Product.Price);
        bool isEmpty = pack.SignList.All(static day => day.Status == FirstPurchaseDayState.Taken);
        m_BtnReceiveAward.Label = Texts.Get(isReady ? "Common/Btn/Receive" : isEmpty ? "Common/Btn/Received" : "Pack/First/Tomorrow");
        m_BtnReceiveAward.Color = isReady ? Theme.Buy : Theme.Off;
        PlayAnim(pack);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Baskets.DestroyChildren();
        m_Figure = null;
        base.OnClose(isShutdown, userData);
    }

    /// <summary>The animation for the baskets that are open: 1 to 3 for a single one, 4 and 5 for two neighbours, 6 for all.</summary>
    private static int CalculateAnimIndex(SIGN_PACK pack)
    {
        bool[] isReady = [.. Enumerable.Range(0, c_Days).Select(i => pack.SignList.ElementAtOrDefault(i)?.Status == FirstPurchaseDayState.Ready)];
        return isReady is [true, true, true] ? 6 : isReady is [_, true, true] ? 5 : isReady is [true, true, _] ? 4 : Array.LastIndexOf(isReady, value: true) + 1;
    }

    /// <summary>Adds the scenery behind the baskets.</summary>
    protected virtual void Furnish(UINode stage) => stage.With(Ui.Picture("Sky/puff1", 420).Mid(70, c_Top - 74), Ui.Picture("Sky/puff0", 470).Mid(640, c_Top - 4));

    protected virtual void PlayAnim(SIGN_PACK pack)
    {
        int index = CalculateAnimIndex(pack);
        string number = index == 0 ? "" : $"{index}";
        if (m_Figure == null)
        {
            m_Figure = m_Baskets.Add(PackParts.Play("MockFirstRechargePack/MockFirstRechargePack", "appear" + number, "Idle" + number).Over()).Figure;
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
            FirstPurchaseDayState.Ready => Progress.Ready, FirstPurchaseDayState.Taken => Progress.Claimed, FirstPurchaseDayState.Pending => Progress.Locked, _ => Progress.Open
        };
        var card = Ui.Card(progress == Progress.Ready);
        card.Add(Ui.Text(Texts.Get("Common/DaysCount", day.Day), Role.Heading, 0.5f).Put(0, 12, 218, 38));
        var gains = RewardInfoManager.GetRewardInfoByRewardGroupIdList(day.RewardItem);
        float size = gains.Count > c_MostGifts ? c_Gift - 12 : c_Gift + 24;
        for (int i = 0; i < gains.Count; i++)
        {
            card.Add(new GiftTap(gains[i], size, progress, OnBtnReceiveAward).Put(109 - size / 2, 62 + i * (size + 12), size));
        }

        if (progress == Progress.Ready)
        {
            Effects.PlayInForm("1stRecharge/1stRechargePageEff", card);
        }

        return card;
    }

    private void OnBtnBuy() => PaymentManager.Instance.C_PACK_CREATE_ORDER(Pack!.ProductId);

    private void OnBtnReceiveAward()
    {
        if (Pack!.SignList.Any(static day => day.Status == FirstPurchaseDayState.Ready))
        {
            FirstTimeTopUpMgr.Instance.ReceiveAward(Pack.ProductId, Refresh);
        }
    }
}
