namespace Vantry.Game;

/// <summary>A pass on its ticket: its best reward, all rewards along the road, its privileges, and its price or the seal.</summary>
internal sealed class BPPayItem : Surface
{
    public const float c_Width = 702;
    public const float c_Height = 570;
    private const float c_GiftSize = 70;
    private const float c_HeroSize = 220;
    private const float c_SealSize = 140;

    private readonly UINode FirstRewardParent;
    private readonly UINode extraRewardContent;
    private readonly UINode m_Light;
    private readonly Surface purchasedObj;
    private readonly Surface rebateObj;
    private readonly Text ProductName;
    private readonly Text firstRewardName;
    private readonly Text originalPriceTxt;
    private readonly Text rebateTxt;
    private readonly LinearBox rightsContent;
    private readonly GridBox rewardContent;
    private readonly TextButton payBtnObj;
    private int pid;

    /// <param name="pay">Orders the product that the ticket shows.</param>
    public BPPayItem(SKColor color, Action<int> pay)
        : base("Ticket", ShopSurfaces.Ticket, 24)
    {
        Color = color;
        this.Sized(c_Width, c_Height);
        this.With(
            new Rays(SKColors.White, 250).As(out m_Light).CenteredAt(131, 226),
            Ui.OutlinedText("", 28, color.Darken(0.58f)).As(out ProductName).FromTopLeft(10, 22, 240, 40),
            new UINode("FirstReward", c_HeroSize, c_HeroSize).As(out FirstRewardParent).CenteredAt(131, 230),
            Ui.OutlinedText("", 24, color.Darken(0.58f)).As(out firstRewardName).FromTopLeft(10, 350, 240, 34),
            new UINode("ExtraRewards").As(out extraRewardContent).FromTopLeft(10, 396, 240, 84)
        );
        this.With(
            Ui.Column(
                    Ui.Spacer(),
                    Ui.Text(Texts.Get("Pass/AllGifts"), Role.Soft),
                    Ui.Grid(c_GiftSize, c_GiftSize).As(out rewardContent),
                    Ui.Spacer(),
                    Ui.Column().As(out rightsContent),
                    Ui.Spacer()
                )
                .As(out var gifts)
                .FromTopLeft(294, 12, 384, 438),
            Ui.Text("", Role.Soft, 0.5f).As(out originalPriceTxt).FromTopLeft(296, 452, 380, 26),
            Ui.Button("", Theme.Buy, () => pay(pid)).As(out payBtnObj).FromTopLeft(300, 482, 374, 68),
            new Surface("Tag", Surfaces.Tag) { Color = Theme.Stop }
                .As(out rebateObj)
                .FromTopLeft(-8, 502, 150, 40)
        );
        rebateTxt = rebateObj.Add(Ui.OutlinedText("", 19, Theme.Stop.Darken(0.55f)).Stretched(6, 2, 14));
        purchasedObj = Add(
            new Surface("Seal", PageSurfaces.LevelStar, 12) { Color = Theme.Stop }
                .Sized(c_SealSize)
                .CenteredAt(604, 486)
        );
        purchasedObj.With(Ui.OutlinedText(Texts.Get("Common/Yours"), 27, Theme.Stop.Darken(0.55f)).Stretched(14, 8, 14));
        purchasedObj.LocalEulerAngles = new Vector3(0, 0, 12);
        rewardContent.Gap = 8;
        rightsContent.Gap = 12;
        gifts.Gap = 6;
    }

    /// <param name="special">The best reward.</param>
    /// <param name="rewards">The rewards of all levels.</param>
    /// <param name="rights">The privileges, as ids of texts.</param>
    /// <param name="extras">Rewards that come at once. If null, those of the product are shown.</param>
    public void Init(
        int productId,
        int special,
        IEnumerable<CommonRewardInfo> rewards,
        IEnumerable<string> rights,
        bool isPurchased,
        List<CommonRewardInfo>? extras = null
    )
    {
        OnClose();
        var tables = GameEntry.ConfigTable.Tables;
        foreach (var gain in rewards)
        {
            rewardContent.Add(UIExtension.Gift(gain, c_GiftSize));
        }

        foreach (string right in rights)
        {
            rightsContent.Add(Ui.Row(Ui.Tick(30), Ui.Text(Texts.Get(right), Role.Note).Flexible()));
        }

        var atOnce = tables.DTProduct[productId].ItemReward is [var group, ..]
            ? RewardInfoManager.GetRewardInfoByRewardGroupId(group)
            : extras ?? [];
        var row = extraRewardContent.Add(Ui.Row([.. atOnce.Select(static gain => UIExtension.Gift(gain, 80))]).Stretched());
        row.MainAlign = Align.Center;
        var hero = FirstRewardParent.Add(new UIEntityAnchoring().Stretched());
        hero.Show(special);
        firstRewardName.Value = GameResourceMgr.GetResourceName(special);
        pid = 0;
        RefreshStateOrProduct(productId, isPurchased);
    }

    public void RefreshStateOrProduct(int productId, bool isPurchased)
    {
        var product = GameEntry.ConfigTable.Tables.DTProduct[productId];
        var pack = GameEntry.ConfigTable.Tables.DTServerPack.GetOrDefault(productId);
        pid = productId;
        ProductName.Value = Texts.Get(product.KeyName);
        payBtnObj.Label = Texts.Get("Common/YuanCount", product.Count);
        originalPriceTxt.Value =
            pack?.OriginalPrice > product.Count ? Texts.Get("Pass/Worth", Texts.Get("Common/YuanCount", pack.OriginalPrice)) : "";
        rebateTxt.Value = pack is { Subtitles: not "" } ? Texts.Get("UI/ShopTag/Rebates", pack.Subtitles) : "";
        payBtnObj.ActiveSelf = !isPurchased;
        originalPriceTxt.ActiveSelf = !isPurchased;
        rebateObj.ActiveSelf = !isPurchased && rebateTxt.Value != "";
        purchasedObj.ActiveSelf = isPurchased;
        m_Light.ActiveSelf = isPurchased;
    }

    /// <summary>Plays the light, the sound and the seal that stays on the ticket.</summary>
    public void Celebrate()
    {
        UGuiForm.PlayUISound(SoundId.Triumph);
        Effects.PlayInForm("Common/CongratEff", this);
        purchasedObj.LocalScale = new Vector3(3, 3, 1);
        m_Light.LocalScale = Vector3.Zero;
        purchasedObj.ScaleTo(1, 0.35f).SetEase(Eases.OutBack);
        m_Light.ScaleTo(1, 0.6f).SetEase(Eases.OutBack);
    }

    public void OnClose()
    {
        foreach (var content in (ReadOnlySpan<UINode>)[FirstRewardParent, extraRewardContent, rewardContent, rightsContent])
        {
            content.DestroyChildren();
        }
    }
}
