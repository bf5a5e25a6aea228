/*
 * Shows the result of a market as four numbers that count up from 0, and keeps the confirm button
 * hidden until they stop. OnOpen stores the message, resets the nodes and waits c_CountDelay;
 * StartNumAnima then starts the four counts together, and CanClick unlocks the form after the
 * longest. Build must have run first, because it creates the texts and nodes that the other
 * methods change.
 */
using Activity;

namespace Vantry.Game;

/// <summary>Shows the earnings of a market, counted up coin by coin.</summary>
public sealed class SocialTradeSettleForm : UGuiForm
{
    private const float c_CountDelay = 0.3f;

    private Text totalSelfSellTxt = null!;
    private Text totalVisitSellTxt = null!;
    private Text totalServeBonusTxt = null!;
    private Text totalTxt = null!;
    private UINode clickMask = null!;
    private UINode clickTagObj = null!;
    private S_ACTIVITY_SOCIAL_MERCHANT_SETTLE info = new();

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/SocialTrade/HasLeft"), SocialPlaces.Jetty.Stretched(0, 560), 630) { MinHeight = 420 };
        page.CloseButton.ActiveSelf = false;
        page.Scene.With(
            new SpriteView(Sprites.Get("Entrance/TradeRaft/base"), 0.9f).FromTopLeft(580, 500).Bobbing(4, 2.6f),
            new ElfView(Species.Buttonby, ElfBody.Cute, 300).StandingAt(330, 660)
        );
        // Hands the number's text back through the out parameter, so that OnOpen can reset it and
        // TweenNumber can count in it.
        UINode Line(string picture, string text, out Text number) =>
            Ui.CardRow(84, Ui.Picture(picture, 54), Ui.Text(text).Flexible(), Ui.Text("0", Role.Heading, 1).As(out number).Sized(150, 44));
        page.SetContent(
            Ui.Column(
                Line("MainUI/Function/SocialTrade", Texts.Get("UI/SocialTrade/OwnStall"), out totalSelfSellTxt),
                Line("MainUI/Function/Friends", Texts.Get("UI/SocialTrade/FriendsStalls"), out totalVisitSellTxt),
                Line("Friends/Gift/1", Texts.Get("UI/SocialTrade/Shares"), out totalServeBonusTxt),
                Ui.Row(
                        Ui.Text(Texts.Get("UI/SocialTrade/Earned"), Role.Heading).Flexible(),
                        Ui.Picture(CurrencyType.YuanBao.Picture, 54),
                        Ui.Text("0", Role.Heading, 1).As(out totalTxt).Sized(150, 50)
                    )
                    .Sized(0, 70)
            )
        );
        clickTagObj = page.SetButtons(Ui.Button(Texts.Get("Common/Btn/Confirm"), Theme.Go, Close).Named("clickTagObj"));
        return new UINode("Settlement")
            .Stretched()
            .With(
                page,
                new UINode { IsPressTarget = true }
                    .As(out clickMask)
                    .Stretched()
            );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Without a message of this type the form uses an empty one, so StartNumAnima needs no
        // null check.
        info = userData as S_ACTIVITY_SOCIAL_MERCHANT_SETTLE ?? new S_ACTIVITY_SOCIAL_MERCHANT_SETTLE();
        totalSelfSellTxt.Value = totalVisitSellTxt.Value = totalServeBonusTxt.Value = totalTxt.Value = "0";
        // CanClick leaves the mask off and the button visible, so both are set again at each
        // opening.
        clickMask.ActiveSelf = true;
        clickTagObj.ActiveSelf = false;
        WhileOpen.Delay(c_CountDelay, StartNumAnima);
    }

    private void StartNumAnima()
    {
        float[] seconds =
        [
            TweenNumber(0, info.TotalSelfSell, totalSelfSellTxt),
            TweenNumber(0, info.TotalVisitSell, totalVisitSellTxt),
            TweenNumber(0, info.TotalServeBonus, totalServeBonusTxt),
            TweenNumber(0, info.Total, totalTxt),
        ];
        // The counts run side by side, so the longest decides. With 8, 45, 0 and 53 they take 0.3,
        // 0.6, 0.2 and 0.6 seconds, and CanClick follows after 0.6.
        WhileOpen.Delay(seconds.Max(), CanClick);
    }

    private float TweenNumber(int start, int end, Text text)
    {
        // Larger differences count for longer, up to one second; zero or a negative difference
        // still takes 0.2.
        float seconds = (end - start) switch
        {
            <= 0 => 0.2f,
            <= 10 => 0.3f,
            <= 100 => 0.6f,
            _ => 1,
        };
        // The cast drops the fraction, so only whole numbers appear while the tween runs.
        WhileOpen.Tween(start, end, seconds, value => text.Value = $"{(int)value}").SetEase(Eases.InSine);
        return seconds;
    }

    private void CanClick()
    {
        clickMask.ActiveSelf = false;
        clickTagObj.ActiveSelf = true;
    }
}
