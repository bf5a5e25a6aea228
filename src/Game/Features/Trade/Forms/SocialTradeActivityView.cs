/*
 * Shows the market inside the activity screen: pictures of the goods the player's stall buys, a
 * countdown and a button to the stall. The constructor builds the fixed layout once, and OnOpen
 * fills in the goods and starts a tick that repeats while the page is open. The market's state is
 * read from SocialTradeMgr at each tick, so the page closes itself once the market is no longer
 * open.
 */
namespace Vantry.Game;

/// <summary>The market's page among the activities: what the stall buys, how long the market stays, and a button to the stall.</summary>
public sealed class SocialTradeActivityView : ActivityUISubView
{
    private const float c_SheetHeight = 386 + Foot;

    private readonly LinearBox goodsContent;
    private readonly Text countDownTxt;

    public SocialTradeActivityView()
    {
        var page = Add(
            new ScenePage(Texts.Get("Function/SocialTrade"), SocialPlaces.Harbour.Stretched(0, c_SheetHeight - 70), c_SheetHeight)
            {
                Close = CloseForm,
            }
        );
        page.Scene.Add(Raft.Create(2.6f).FromTopLeft(0, 130));
        page.Sheet.With(
            Ui.Text(Texts.Get("UI/SocialTrade/TheyWant"), Role.Heading, 0.5f).FromTopLeft(40, 34, 670, 40),
            Ui.Row().As(out goodsContent).FromTopLeft(40, 86, 670, 112),
            Ui.Text("", Role.Soft, 0.5f).As(out countDownTxt).FromTopLeft(40, 212, 670, 32),
            Ui.Button(Texts.Get("UI/SocialTrade/ToStall"), Theme.Go, GotoOnClick).Named("Goto").FromTopLeft(165, 258, 420, 90)
        );
        goodsContent.Gap = 24;
        goodsContent.MainAlign = Align.Center;
        page.Add(Help("SocialTrade"));
    }

    private static SocialTradeMgr Trade => SocialTradeMgr.Instance;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The goods row outlives a single opening, so old pictures must go first or they would
        // pile up. Without SelfInfo the row stays empty.
        goodsContent.DestroyChildren();
        foreach (var product in Trade.SelfInfo?.ProductList ?? [])
        {
            goodsContent.Add(UIExtension.Gift(new CommonRewardInfo(product.ItemId, 0), 109, showsOne: false));
        }

        // Runs once at once, so that the text isn't blank until the first repeat.
        SetTicking();
        WhileOpen.Repeat(1, SetTicking);
    }

    private void SetTicking()
    {
        if (!Trade.isOpen || Trade.SelfInfo is not { } own)
        {
            CloseForm();
            return;
        }

        // The preview counts down to its own end. After it, the same line counts down to the
        // merchant's departure.
        countDownTxt.Value = Trade.isInPreview
            ? Texts.Get("UI/SocialTrade/ActivityReadyTime", TimeUtility.FormatNowLeftTime_DayCh(own.PreviewEndTime))
            : Texts.Get("UI/SocialTrade/ActivityTime", TimeUtility.FormatNowLeftTime_DayCh(own.MerchantEndTime));
    }

    private void GotoOnClick()
    {
        // The page closes in either case. The stall opens only if the market is still open at the
        // moment of the click.
        CloseForm();
        if (!Trade.isOpen)
        {
            Log.Info("不在活动期间");
            return;
        }

        FormOpeners.Open(UIFormId.SocialTradeForm, null, static (form, data) => GameEntry.UI.OpenUIForm(form, data));
    }
}
