/*
 * A bush with a tap area and a pointing finger. The form moves the whole node, while the shake
 * acts only on the inner m_Bush, so neither disturbs the other.
 */
namespace Vantry.Game;

/// <summary>A bush that can hide an elf.</summary>
public sealed class FindElfMiniGameFormItem : UINode
{
    private readonly UINode m_Bush;
    private readonly UINode m_ImgFinger;
    private readonly Button m_BtnGrass;

    public FindElfMiniGameFormItem(Action onClick)
        : base("Grass", 230, 230)
    {
        this.AtAnchor(0.5f, 0.5f);
        m_Bush = Add(new Surface("Bush", GameHouseSurfaces.Bush, 12).Sized(232, 170).AtAnchor(0.5f, 0, 0, 10));
        m_BtnGrass = Add(
            new Button("BtnGrass") { Sound = 0 }
                .OnClicked(onClick)
                .Sized(230, 230)
                .AtAnchor(0.5f, 0.5f)
        );
        m_ImgFinger = Add(Ui.Picture("EntityUI/finger", 96)).AtAnchor(0.5f, 0.5f, 0, 130);
    }

    /// <summary>Shakes the bush.</summary>
    public void PlayOnceEffectAnim()
    {
        // A shake that is still running has to end first, or both would set the scale.
        Motions.EndAll(m_Bush);
        m_Bush.LocalScale = new Vector3(1.25f, 0.78f, 1);
        m_Bush.ScaleTo(1, 0.5f).SetEase(Eases.OutElastic);
        Effects.PlayInForm("HaveHealedEff", this);
    }

    public void ShowFinger()
    {
        // Ends an earlier bounce and puts the finger back at 130, so that the endless motion runs
        // between 130 and 160 each time.
        HideFinger();
        m_BtnGrass.IsEnabled = m_ImgFinger.ActiveSelf = true;
        m_ImgFinger.MoveYTo(160, 1).SetLoops(-1, LoopType.Yoyo);
    }

    public void HideFinger()
    {
        Motions.EndAll(m_ImgFinger);
        m_ImgFinger.AnchoredPosition = new Vector2(0, 130);
        m_BtnGrass.IsEnabled = m_ImgFinger.ActiveSelf = false;
    }
}
