namespace Vantry.Game;

/// <summary>The recipe handbook has reached a level: the rewards, and how much homelier everything is.</summary>
public sealed class CookbookIllustratedCongratulationsLevelUpForm : RewardInfoForm
{
    private UINode m_Head = null!;

    protected override UINode Build()
    {
        var form = base.Build();
        form.Add(Ui.Column().As(out m_Head).Sized(460, 190).At(0.5f, 0.5f, 0, 350));
        return form;
    }

    protected override void SetOverrideInfo(ParamReward param)
    {
        int level = CookingMgr.Instance.IllustratedLevel;
        m_Head.DestroyChildren();
        m_Head.With(Ui.Shout(Texts.Get("UI/CookbookIllustratedLevelReward/IllustratedLevelRewardTitle", level), 44, Theme.Title.Dark(0.5f)).Sized(460, 66),
            Ui.Row(Ui.Spacer(), Ui.Pill("EntityUI/Comfort", $"{CookbookIllustratedLevelRewardForm.ComfortOf(level - 1)} → {CookbookIllustratedLevelRewardForm.ComfortOf(level)}"),
                Ui.Spacer()).Sized(460, 54));
    }
}
