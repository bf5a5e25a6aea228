namespace Vantry.Game;

/// <summary>Celebrates a building's new level and shows its effects one after the other.</summary>
public sealed class BuildCongratulationLevelUpForm : UGuiForm
{
    private const float c_StartDelaySeconds = 0.2f;
    private const float c_SecondsBetweenParts = 0.1f;
    private const float c_GrowSeconds = 0.35f;

    private ScenePage m_Page = null!;
    private UINode m_House = null!;
    private Text m_TxtLevel = null!;
    private Text m_TxtDesc = null!;
    private LinearBox m_ResultContainer = null!;

    protected override UINode Build()
    {
        m_Page = new ScenePage("", Scenery.Garden);
        m_Page.Scene.Add(new Rays(Theme.Lamp, 1150).CenteredAt(375, 517));
        m_House = m_Page.Scene.Add(new UINode("House", 10, 10).CenteredAt(375, 627));
        m_Page
            .Scene.Add(
                new Surface("Ribbon", Surfaces.Ribbon, 50) { Color = Theme.Title }
                    .Sized(440, 76)
                    .CenteredAt(375, 837)
            )
            .Add(
                new Text
                {
                    Style = new TextStyle(44, SKColors.White) { Outline = Theme.Title.Darken(0.55f), Align = 0.5f },
                }
                    .As(out m_TxtLevel)
                    .Stretched(30, 8)
            );
        m_Page.Scene.Add(Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtDesc).Sized(600, 44).CenteredAt(375, 909));
        m_Page.Scene.Add(Ui.Row().As(out m_ResultContainer).Sized(690, 132).CenteredAt(375, 1017));
        m_Page.SetButtons(OkButton());
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var row = (DRBuildLevel)userData!;
        var tables = GameEntry.ConfigTable.Tables;
        m_TxtDesc.Value =
            tables.DTBuildDef[row.BuildID].BuildType == BuildType.Home
                ? Texts.Get("UI/BuildCongratulationLevelUp/Desc1")
                : Texts.Get("UI/BuildCongratulationLevelUp/Desc2", tables.GetItemName(row.BuildID));
        m_TxtLevel.Value = Texts.Get("UI/BuildCongratulationLevelUp/Level", row.Level);
        m_House.DestroyChildren();
        Pop(
            m_House.Add(new HouseFigure(row.BuildID.ToString(CultureInfo.InvariantCulture), 1.75f, row.Level)),
            c_StartDelaySeconds + c_SecondsBetweenParts
        );
        m_ResultContainer.DestroyChildren();
        float delay = c_StartDelaySeconds;
        void Show(UINode gain)
        {
            m_ResultContainer.Add(gain);
            WhileOpen.OpenUIEffect("Effect/Common/LevelUpEffUnlock", new UIEffectItemParam { parent = gain });
            delay += c_SecondsBetweenParts;
            Pop(gain, delay);
        }

        if (row.Attr is [var attr, ..])
        {
            Show(LevelGain.Create(attr.Attr_Ref!.Icon, attr.Attr_Ref.GetDesc((float)attr.Num)));
        }

        foreach (int id in row.UnlockItem)
        {
            Show(LevelGain.CreateThing(id));
        }

        foreach (var gift in row.RewardItem)
        {
            Show(LevelGain.Create(UIExtension.GetUIEntityAssetName(gift.ID), $"{GameResourceMgr.GetResourceName(gift.ID)} ×{gift.Num}"));
        }

        if (BuildLevelUpForm.OrderBlockOf(row.BuildID, row.Level) is { } block)
        {
            Show(LevelGain.Create(block.Icon, Texts.Get(block.KeyDesc)));
        }

        if (GameEntry.Sound.PlayUISound(SoundId.LevelUp, loop: true) is { } sound)
        {
            WhileOpen.OnEnd(() => GameEntry.Sound.StopSound(sound));
        }
    }

    private void Pop(UINode node, float delay)
    {
        node.LocalScale = Vector3.Zero;
        WhileOpen.Delay(delay, () => WhileOpen.Own(node.ScaleTo(1, c_GrowSeconds).SetEase(Eases.OutBack)));
    }
}
