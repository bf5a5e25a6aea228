namespace Vantry.Game;

/// <summary>The handbook has reached a level: the rewards, and what it brings for good.</summary>
public sealed class IllustratedUpgradeForm : RewardInfoForm
{
    private UINode m_Head = null!;

    protected override UINode Build()
    {
        var form = base.Build();
        form.Add(Ui.Column().As(out m_Head).Sized(420, 190).At(0.5f, 0.5f, 0, 350));
        return form;
    }

    protected override void SetOverrideInfo(ParamReward param)
    {
        int level = IllustratedManager.Instance.UserHandbookLevel;
        var (before, now) = (HandbookBonus.Of(level - 1), HandbookBonus.Of(level));
        m_Head.DestroyChildren();
        m_Head.With(Ui.Shout(Texts.Get("UI/Illustrated/LevelUp", level), 44, Theme.Title.Dark(0.5f)).Sized(420, 66),
            Ui.Row(Ui.Spacer(), Ui.Pill("EntityUI/Power", $"+{before.Power} → +{now.Power}"), Ui.Pill("MainUI/Function/Backpack", $"+{before.Places} → +{now.Places}"),
                Ui.Spacer()).Sized(420, 54));
    }
}
