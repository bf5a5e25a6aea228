/*
 * Presents the totals of one landed lantern and lets the player collect its blessings. OnOpen
 * needs an EXILE_RECORD_INFO as user data and fills the nodes that Build made once. ShowReward
 * then chooses between the reward button and its grey counterpart by the record's Status, both at
 * opening and after the reward request has called back.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>A lantern has landed. Shows how many players have seen it.</summary>
public sealed class LanternSettleForm : UGuiForm
{
    private ScenePage m_Page = null!;
    private UINode m_Lamp = null!;
    private UINode m_InfoBtn = null!;
    private Text seeText = null!;
    private Text blessText = null!;
    private Text commentText = null!;
    private TextButton rewardBtnObj = null!;
    private TextButton gotRewardObj = null!;
    /// <summary>
    /// The caller's object, not a copy, so setting its Status is also visible to the record list
    /// that passed it in.
    /// </summary>
    private EXILE_RECORD_INFO info = new();

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("UI/Lantern/BackAgain"), LanternForm.Night, 430) { Close = Close };
        m_Page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(75, 190, 600),
            new UINode("Lantern", 320, 440).As(out m_Lamp).CenteredAt(375, 480),
            new ElfView(Species.Petalpip, ElfBody.Cute, 220).StandingAt(130, 900),
            new ElfView(Species.Glimmerly, ElfBody.Cute, 220).StandingAt(620, 900)
        );
        m_Page.Sheet.With(
            Line("MainUI/Function/Friends", 44, out seeText),
            Line(CurrencyType.Bless.Picture, 112, out blessText),
            Line("HUD/letter", 180, out commentText)
        );
        var buttons = m_Page.SetButtons(
            Ui.Stack(),
            Ui.Button(Texts.Get("UI/Lantern/WhatTheyWrote"), Theme.Calm, InfoOnClick).Named("InfoBtn").As(out m_InfoBtn).Sized(250, 76)
        );
        rewardBtnObj = buttons.Add(
            Ui.Button(Texts.Get("UI/Lantern/TakeBlessings"), Theme.Buy, RewardOnClick).Named("RewardBtn").Stretched()
        );
        gotRewardObj = buttons.Add(Ui.Button(Texts.Get("UI/Lantern/BlessingsTaken"), Theme.Off).Named("GotReward").Stretched());
        return m_Page;

        // Returns the row for the layout and hands its text out for the field. Rows are 56 high
        // and placed 68 apart, at 44, 112 and 180, which leaves gaps of 12.
        static UINode Line(string picture, float y, out Text text) =>
            Ui.Row(Ui.Picture(picture, 48), Ui.Text("", Role.Heading).As(out text).Flexible()).FromTopLeft(150, y, 500, 56);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        info = (EXILE_RECORD_INFO)userData!;
        // The picture depends on the lantern, so the one from the previous opening is removed
        // first.
        m_Lamp.DestroyChildren();
        m_Lamp.Add(LanternForm.Lamp(info.ConfigId, 440).AtAnchor(0.5f, 0.5f).Bobbing(14, 2.2f));
        seeText.Value = Texts.Get("UI/Lantern/Settlement/Desc1", info.SeenNum);
        blessText.Value = Texts.Get("UI/Lantern/Settlement/Desc2", info.LikeNum);
        commentText.Value = Texts.Get("UI/Lantern/Settlement/Desc3", info.TaleNum);
        foreach (var (button, news) in ((UINode, string)[])[(m_InfoBtn, "Exile"), (rewardBtnObj, "Settle")])
        {
            // The mark's name contains the ReleaseId, so a mark left from the last opening would
            // follow another lantern, and a second would be added beside it. At the first opening
            // there is none, hence the null check.
            button.Find(RedDotMarks.Name)?.Destroy();
            button.WithRedDot(4, 4, LanternManager.Instance.StartNode, $"UI.{news}.{info.ReleaseId}");
        }

        ShowReward();
    }

    private void ShowReward()
    {
        // Exactly one of the two is visible: any status other than Landed counts as already taken.
        rewardBtnObj.ActiveSelf = info.Status == LanternRules.Landed;
        gotRewardObj.ActiveSelf = info.Status != LanternRules.Landed;
    }

    private void InfoOnClick() => LanternManager.Instance.OpenLantern(UserDataManager.Instance.GetUserId(), info.ReleaseId);

    private void RewardOnClick() =>
        LanternManager.Instance.C_FESTIVE_LANTERN_SETTLEMENT_REWARD(
            info.ReleaseId,
            () =>
            {
                // Changed only in the callback, so the reward button stays until the request has
                // been answered. ShowReward reads the status and has to follow.
                info.Status = LanternRules.Thanked;
                ShowReward();
            }
        );
}
