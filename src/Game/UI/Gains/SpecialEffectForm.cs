/*
 * Polls the input each frame and, on the frame a press begins, opens one click effect under this
 * form at the press position, taken from the first touch or, without touches, from the mouse.
 */
namespace Vantry.Game;

/// <summary>A little sparkle wherever the player touches the screen.</summary>
public sealed class SpecialEffectForm : UGuiForm
{
    protected override UINode Build()
    {
        var parent = new UINode("ClickEffectParent");
        parent.Stretch();
        return parent;
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (Input.WentDown)
        {
            WhileOpen.OpenUIEffect("Effect/Common/ClickEff", new UIEffectItemParam { parent = this, LocPos = Screen.ToUI(Input.Touches.Count > 0 ? Input.Touches[0].Position : Input.MousePosition) });
        }
    }
}
