namespace Vantry.Game;

/// <summary>Celebrates a kitchen's new cooking level and shows the recipes that it unlocks.</summary>
public sealed class KitchenCookingCongratulationLevelUpForm : UGuiForm
{
    private Celebration m_Celebration = null!;
    private Text m_TxtLevel = null!;
    private LinearBox m_RewardContainer = null!;

    protected override UINode Build()
    {
        m_Celebration = new Celebration(
            Scenery.Garden,
            Texts.Get("Common/LevelReached"),
            OkButton(),
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtLevel),
            Ui.Row().As(out m_RewardContainer)
        );
        m_RewardContainer.MainAlign = Align.Center;
        m_RewardContainer.Gap = 16;
        return m_Celebration;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var kitchen = (KitchenBuildingInfo)userData!;
        m_Celebration.Number = kitchen.CookingSkillLevel;
        m_TxtLevel.Value = Texts.Get("UI/Kitchen/KitchenLevel", kitchen.CookingSkillLevel);
        m_Celebration.Show(
            new Surface("Pot", KitchenSurfaces.Pot, 30).Sized(360, 284).AtAnchor(0.5f, 0),
            new Smoke(2.2f).AtAnchor(0.5f, 0, 0, 300)
        );
        m_RewardContainer.DestroyChildren();
        foreach (var reward in RewardInfoManager.GetRewardInfoByRewardGroupIdList(kitchen.LevelRow(kitchen.CookingSkillLevel)?.Reward))
        {
            var gift = m_RewardContainer.Add(Ui.Card(true).Sized(160, 190));
            gift.Add(UIExtension.ItemPicture(reward.configId, 108).AtAnchor(0.5f, 1, 0, -12));
            gift.Add(Ui.Paragraph(GameResourceMgr.GetResourceName(reward.configId), Role.Note, 0.5f).Stretched(8, 8, 8, 122));
            WhileOpen.OpenUIEffect("Effect/Common/LevelUpEffUnlock", new UIEffectItemParam { parent = gift });
            m_Celebration.PopIn(gift);
        }

        if (GameEntry.Sound.PlayUISound(SoundId.LevelUp, loop: true) is { } sound)
        {
            WhileOpen.OnEnd(() => GameEntry.Sound.StopSound(sound));
        }
    }
}
