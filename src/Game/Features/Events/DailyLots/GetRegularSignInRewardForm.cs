/*
 * Reveals a drawn lot in two stages: a shaking hat, then the lot with its title, saying, reward
 * and buttons. Build lays out empty places once, and each OnOpen looks up the lot in the config
 * table, fills those places and calls Draw, which hands over to RefreshUI after a delay. The
 * animations run through WhileOpen. The share number chosen in OnOpen is used for the reward
 * lookup, the query whether it was taken, and the share view.
 */
namespace Vantry.Game;

/// <param name="LotteryId">The lot that was drawn.</param>
/// <param name="CloseFormAction">Called when the player has closed the form.</param>
public sealed record GetRegularSignInRewardFormParam(
    int LotteryId,
    List<CommonRewardInfo> CommonCurrentRewardInfolist,
    Action? CloseFormAction
);

/// <summary>Shows the lot that was drawn, with its saying and its reward.</summary>
public sealed class GetRegularSignInRewardForm : UGuiForm
{
    private const int c_GrandGroup = 101;
    private const float c_DrawTime = 1.6f;
    private const float c_RiseTime = 0.35f;
    private const float c_StartY = -126;

    private ScenePage m_CloseBg = null!;
    private UINode m_SignInBg = null!;
    private UINode m_SignInEffect = null!;
    private UINode m_Buttons = null!;
    private UINode m_SignInRewardIcon = null!;
    private UINode m_Share_reward = null!;
    private UINode m_Shine = null!;
    private Image m_SignInIcon = null!;
    private UINode m_SignInTitle = null!;
    private UINode m_SignInSubTitle = null!;
    private UINode m_SignInDesc = null!;
    private GetRegularSignInRewardFormParam? m_Param;
    private int m_ShareNum;

    protected override UINode Build()
    {
        m_CloseBg = new ScenePage("", Scenery.Evening with { Moon = -1, HorizonHeight = 330 });
        m_CloseBg.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(0, 60, 750),
            new UINode("Shine", 1, 1).As(out m_Shine).CenteredAt(375, 400),
            Ui.Box(600, 700, new SpriteView(Sprites.Get("Event/Hat"), 2.9f).FromTopLeft(300, 640))
                .As(out m_SignInEffect)
                .FromTopLeft(75, 330),
            Ui.Box(
                    750,
                    1134,
                    new Image().As(out m_SignInIcon).Sized(470).CenteredAt(375, 400).Bobbing(8, 2.1f),
                    new UINode("Title").As(out m_SignInTitle).FromTopLeft(0, 620, 750, 90),
                    new UINode("SubTitle").As(out m_SignInSubTitle).FromTopLeft(0, 712, 750, 50),
                    new Surface("Slip", PageSurfaces.Slip, 24)
                        .FromTopLeft(75, 786, 600, 172)
                        .With(new UINode("Desc").As(out m_SignInDesc).Stretched()),
                    new UINode("Reward").As(out m_SignInRewardIcon).FromTopLeft(307, 992, 136, 136)
                )
                .As(out m_SignInBg)
                .FromTopLeft(0, 0)
        );
        m_CloseBg.SetButtons(
            Ui.Button(Texts.Get("Common/Btn/Accept"), Theme.Go, OnBtnClose).Named("BtnClose"),
            Ui.Box(
                    250,
                    90,
                    Ui.Button(Texts.Get("UI/Share/ShowAround"), Theme.Calm, OnBtnShare).Named("BtnShare").Stretched(0, 7, 0, 7),
                    new UINode("ShareReward", 110, 40).As(out m_Share_reward).AtAnchor(0.5f, 1, 0, 26)
                )
                .Named("Share")
        );
        m_Buttons = m_CloseBg.Sheet;
        return m_CloseBg;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        if (
            userData is not GetRegularSignInRewardFormParam param
            || GameEntry.ConfigTable.Tables.DTDailyLottery.GetOrDefault(param.LotteryId) is not { } lot
        )
        {
            // Without a valid parameter or a known lot there is nothing to show. This path closes
            // the form without calling CloseFormAction.
            WhileOpen.Delay(0, Close);
            return;
        }

        m_Param = param;
        // Has to be set before the reward lookup below, which uses it as the key.
        m_ShareNum = lot.GroupID == c_GrandGroup ? Share.GrandLot : Share.Picture;
        m_SignInIcon.Sprite = Sprites.Get($"RegularSignIn/SignInBanner/{lot.Lotterypic}");
        Fill(m_SignInTitle, Ui.Ribbon(Texts.Get(lot.LotteryTitle), 420).AtAnchor(0.5f, 0.5f));
        Fill(m_SignInSubTitle, new Badge(Texts.Get(lot.SubTitle), Theme.Go).Sized(170, 46).AtAnchor(0.5f, 0.5f));
        Fill(m_SignInDesc, Ui.BalancedText(Texts.Get(lot.LotteryDesc), 520, Role.Heading).AtAnchor(0.5f, 0.5f, 0, -4));
        // Cleared even when no reward follows, so an empty list doesn't leave the icon of the
        // previous lot. Only the first reward of the list is shown.
        m_SignInRewardIcon.DestroyChildren();
        if (param.CommonCurrentRewardInfolist is [var gain, ..])
        {
            m_SignInRewardIcon.Add(UIExtension.Gift(gain, 136));
        }

        // The pill stays hidden until the answer says that the reward has not been taken yet;
        // without a configured reward it is never shown.
        m_Share_reward.ActiveSelf = false;
        if (GameEntry.ConfigTable.Tables.DTShare.GetOrDefault(m_ShareNum)?.ShareReward is { } reward)
        {
            Fill(
                m_Share_reward,
                Ui.Pill(
                        UIExtension.GetUIEntityAssetName(reward.ID),
                        $"+{GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.ShareRewardCount}",
                        40
                    )
                    .AtAnchor(0.5f, 0.5f)
            );
            RegularSignInMgr.Notify_ACTIVITY_POINT_SHARE_INFO(isTaken => m_Share_reward.ActiveSelf = !isTaken, m_ShareNum, WhileOpen);
        }

        Draw();
    }

    /// <summary>
    /// The places outlive a single showing, so the old content is destroyed before the new is
    /// added; otherwise lots would pile up on each other.
    /// </summary>
    private static void Fill(UINode parent, UINode child)
    {
        parent.DestroyChildren();
        parent.Add(child);
    }

    // The hat shakes, then a lot comes out.
    private void Draw()
    {
        // Resets what the last showing left behind, since RefreshUI ends with the lot and buttons
        // visible and the hat hidden.
        m_SignInBg.ActiveSelf = false;
        m_Buttons.ActiveSelf = false;
        m_SignInEffect.ActiveSelf = true;
        // The tween runs from 0 to 1.6 in 1.6 seconds, so its value serves as the time. The swing
        // grows with it, from 0 to at most 8 degrees (1.6 * 5), and sin(22 * time) makes about
        // five and a half swings.
        WhileOpen.Tween(
            0,
            c_DrawTime,
            c_DrawTime,
            time => m_SignInEffect.LocalEulerAngles = new Vector3(0, 0, MathF.Sin(time * 22) * time * 5)
        );
        WhileOpen.Delay(c_DrawTime, RefreshUI);
    }

    private void RefreshUI()
    {
        m_SignInBg.ActiveSelf = true;
        m_SignInEffect.ActiveSelf = false;
        WhileOpen.OpenUIEffect("Effect/SignIn/LotteryShineEff", new UIEffectItemParam { parent = m_Shine });
        m_SignInBg.LocalScale = new Vector3(0.5f);
        // The curve is a quarter circle that starts fast and slows down: at t = 0.5 it gives about
        // 0.87, so the scale is already about 0.93.
        m_SignInBg.ScaleTo(1, c_RiseTime).SetEase(static t => MathF.Sqrt(t * (2 - t)));
        // Replaces only Y, so the horizontal position is kept while the lot rises into place.
        WhileOpen.Tween(c_StartY, 0, c_RiseTime, y => m_SignInBg.AnchoredPosition = m_SignInBg.AnchoredPosition with { Y = y });
        // The buttons come once the lot has risen, about 1.95 seconds after the draw began, so the
        // form can't be accepted or shared before the lot is seen.
        WhileOpen.Delay(c_RiseTime, () => m_Buttons.ActiveSelf = true);
    }

    private void OnBtnShare() =>
        WhileOpen.OpenUISubView(UISubViewId.ShareView, new ShareParam(this, m_ShareNum, [], () => m_Share_reward.ActiveSelf = false));

    private void OnBtnClose()
    {
        // The callback runs before Close, while this form is still open.
        m_Param?.CloseFormAction?.Invoke();
        Close();
    }
}
