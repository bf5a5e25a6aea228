namespace Vantry.Game;

/// <summary>The market's page among the activities: what the stall buys, how long the market stays, and a button to the stall.</summary>
public sealed class SocialTradeActivityView : ActivityUISubView
{
    private const float c_Sheet = 386 + Foot;

    private readonly LinearBox goodsContent;
    private readonly Text countDownTxt;

    public SocialTradeActivityView()
    {
        var place = Add(new Place(Texts.Say("集市"), SocialPlaces.Harbour.Over(0, c_Sheet - 70), c_Sheet) { Close = CloseForm });
        place.Stage.Add(Raft.Create(2.6f).Put(0, 130));
        place.Sheet.With(Ui.Text(Texts.Say("他们想要"), Role.Heading, 0.5f).Put(40, 34, 670, 40), Ui.Row().As(out goodsContent).Put(40, 86, 670, 112),
            Ui.Text("", Role.Soft, 0.5f).As(out countDownTxt).Put(40, 212, 670, 32), Ui.Button(Texts.Say("去摊位"), Theme.Go, GotoOnClick).Named("Goto").Put(165, 258, 420, 90));
        goodsContent.Gap = 24;
        goodsContent.Main = Align.Center;
        place.Add(Help("SocialTrade"));
    }

    private static SocialTradeMgr Trade => SocialTradeMgr.Instance;

    protected internal override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        goodsContent.DestroyChildren();
        foreach (var product in Trade.SelfInfo?.ProductList ?? [])
        {
            goodsContent.Add(UIExtension.Gift(new CommonRewardInfo(product.ItemId, 0), 109, showsOne: false));
        }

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

        countDownTxt.Value = Trade.isInPreview ? Texts.Get("UI/SocialTrade/ActivityReadyTime", TimeUtility.FormatNowLeftTime_DayCh(own.PreviewEndTime))
            : Texts.Get("UI/SocialTrade/ActivityTime", TimeUtility.FormatNowLeftTime_DayCh(own.MerchantEndTime));
    }

    private void GotoOnClick()
    {
        CloseForm();
        if (!Trade.isOpen)
        {
            Log.Info("不在活动期间");
            return;
        }

        Doors.Open(UIFormId.SocialTradeForm, null, static (form, data) => GameEntry.UI.OpenUIForm(form, data));
    }
}
