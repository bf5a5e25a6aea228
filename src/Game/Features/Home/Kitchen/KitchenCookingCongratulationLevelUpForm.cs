namespace Vantry.Game;

/// <summary>Somebody cooks better than before, and new recipes pop out of the pot.</summary>
public sealed class KitchenCookingCongratulationLevelUpForm : UGuiForm
{
    private const float animationTime = 0.2f, intervalTime = 0.1f, c_Pop = 0.35f;
    private const int c_Sound = 10005;

    private UINode m_ImgPot = null!;
    private Text m_TxtLevel = null!;
    private LinearBox m_RewardContainer = null!;

    protected override UINode Build()
    {
        var place = new Place("", Scenery.Garden);
        place.Stage.Add(new Rays(Theme.Lamp, 1150).Mid(375, 497));
        place.Stage.Add(new Smoke(2.4f).Mid(375, 330));
        place.Stage.Add(Ui.Box(420, 330, new Surface("Pot", KitchenSurfaces.Pot, 30).As(out m_ImgPot).Sized(420, 330).At(0.5f, 0.5f)).Mid(375, 507));
        place.Stage.Add(new Surface("Ribbon", Surfaces.Ribbon, 50) { Color = Theme.Title }.Sized(560, 76).Mid(375, 777))
            .Add(Ui.Shout("", 38, Theme.Title.Dark(0.55f)).As(out m_TxtLevel).Over(40, 8, 40));
        place.Stage.Add(Ui.Row().As(out m_RewardContainer).Sized(710, 220).Mid(375, 957));
        (m_RewardContainer.Main, m_RewardContainer.Gap) = (Align.Center, 16);
        place.Act(OkButton());
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var kitchen = (KitchenBuildingInfo)userData!;
        m_TxtLevel.Value = Texts.Get("UI/LevelExplain/xLevel", kitchen.CookingSkillLevel);
        Pop(m_ImgPot, 0);
        m_RewardContainer.DestroyChildren();
        float delay = animationTime;
        foreach (var reward in RewardInfoManager.GetRewardInfoByRewardGroupIdList(kitchen.LevelRow(kitchen.CookingSkillLevel)?.Reward))
        {
            var gift = m_RewardContainer.Add(Ui.Card(true).Sized(160, 210));
            gift.Add(Ui.Picture(UIExtension.GetUIEntityAssetName(reward.configId), 116).At(0.5f, 1, 0, -14));
            gift.Add(Ui.Paragraph(GameResourceMgr.GetResourceName(reward.configId), Role.Note, 0.5f).Over(8, 8, 8, 134));
            WhileOpen.OpenUIEffect("Effect/Common/LevelUpEffUnlock", new UIEffectItemParam { parent = gift });
            Pop(gift, delay);
            delay += intervalTime;
        }
        if (GameEntry.Sound.PlayUISound(c_Sound, true) is { } sound)
        {
            WhileOpen.OnEnd(() => GameEntry.Sound.StopSound(sound));
        }
    }

    private void Pop(UINode node, float delay)
    {
        node.LocalScale = Vector3.Zero;
        WhileOpen.Delay(delay, () => WhileOpen.Own(node.ScaleTo(1, c_Pop).SetEase(Eases.OutBack)));
    }
}
