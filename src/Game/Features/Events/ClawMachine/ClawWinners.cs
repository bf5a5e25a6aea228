using Activity;

namespace Vantry.Game;

/// <summary>The banner around the map that tells everybody who has just won a pillow.</summary>
public sealed class ClawWinners : HudPart
{
    private readonly UINode m_Place = new UINode("Claw", 620, 120).AtAnchor(0.5f, 1, 0, -230);

    protected override void OnBuild() => Hud.FixedRegion.Add(m_Place);

    protected internal override void OnOpen() =>
        WhileOpen.Handle<S_ACTIVITY_ENTITY_PILLOW_AWARD_PUSH>(push =>
            WhileOpen.OpenUISubView(
                UISubViewId.ClawMachineUISubView,
                new ClawUISubViewParam(push.UserId, push.NickName, push.PillowName, push.HeadFrameId, push.HeadId, m_Place)
            )
        );
}
