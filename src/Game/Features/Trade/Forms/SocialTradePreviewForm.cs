/*
 * Counts down to the opening of the market and lists what the player's stall will buy. Build makes
 * an empty page once. OnOpen then fills the list from SocialTradeMgr's SelfInfo, stores the end of
 * the preview and starts the tick, which closes the form when that time comes.
 */
using Activity;

namespace Vantry.Game;

/// <summary>Announces the next market: when it begins, and what the player's stall will buy.</summary>
public sealed class SocialTradePreviewForm : UGuiForm
{
    private LinearBox itemList = null!;
    private Text timeTxt = null!;
    /// <summary>
    /// Copied from SelfInfo on opening, so a later change to the manager's data doesn't move the
    /// countdown.
    /// </summary>
    private int countDownTagetTime;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/SocialTrade"), SocialPlaces.Harbour.Stretched(0, 690), 760)
        {
            MinHeight = 420,
            Close = Close,
        };
        page.Scene.Add(Raft.Create(2.15f, isAsleep: true).FromTopLeft(17, 0));
        page.Add(HelpButton.To(nameof(GameFunctionType.SocialTrade)).AtAnchor(0, 1, 22, -26));
        page.SetContent(
            Ui.Column(
                Ui.Paragraph(Texts.Get("UI/SocialTrade/OpensSoon"), Role.Body, 0.5f),
                Ui.Text("", Role.Soft, 0.5f).As(out timeTxt),
                Ui.Column().As(out itemList)
            )
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var own = SocialTradeMgr.Instance.SelfInfo;
        // The list is kept between openings, so the old entries are removed before new ones are
        // added.
        itemList.DestroyChildren();
        foreach (var product in own?.ProductList ?? [])
        {
            itemList.Add(new SocialTradePreviewItem(product));
        }

        // Must be set before the first tick, which would otherwise compare with an old time.
        // Without SelfInfo it is 0, so that tick closes the form at once.
        countDownTagetTime = own?.PreviewEndTime ?? 0;
        SetTicking();
        WhileOpen.Repeat(1, SetTicking);
    }

    private void SetTicking()
    {
        // The end itself counts as over: at exactly the target time the form closes instead of
        // showing zero.
        if (TimeUtility.GetClientEpochTimestamp() >= countDownTagetTime)
        {
            Close();
            return;
        }

        timeTxt.Value = Texts.Get("UI/SocialTrade/Time", TimeUtility.FormatNowLeftTime_DayCh(countDownTagetTime));
    }
}

/// <summary>An item that will be wanted, with a line of text.</summary>
internal sealed class SocialTradePreviewItem : UINode
{
    private const float c_Height = 124;

    public SocialTradePreviewItem(ACTIVITY_SOCIAL_MERCHANT_PRODUCT product)
        : base(nameof(SocialTradePreviewItem))
    {
        // Fixes only the height. The card inside is stretched to whatever size the row gets.
        Preferred = SizeDelta = new Vector2(0, c_Height);
        Add(
            Ui.CardRow(
                    c_Height,
                    UIExtension.Gift(new CommonRewardInfo(product.ItemId, 0), 92, showsOne: false),
                    Ui.Column(Ui.Text(product.TextA, Role.Body), Ui.Paragraph(product.TextB, Role.Soft)).Flexible()
                )
                .Stretched()
        );
    }
}
