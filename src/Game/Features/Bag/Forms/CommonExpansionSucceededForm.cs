namespace Vantry.Game;

/// <summary>Celebrates the larger capacity of the bag or of a machine.</summary>
public sealed class CommonExpansionSucceededForm : UGuiForm
{
    private Celebration m_Celebration = null!;
    private Text m_TxtDesc = null!;
    private UINode m_Step = null!;

    protected override UINode Build() =>
        m_Celebration = new Celebration(
            Scenery.Wardrobe,
            "",
            OkButton(),
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtDesc),
            Ui.Box(0, 100).As(out m_Step)
        )
        {
            Number = 0,
        };

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (CommonExpansionSucceededFormParams)userData!;
        m_Celebration.Title = param.ExpansionTitle;
        m_TxtDesc.Value = param.ExpansionDesc;
        m_Celebration.Show(
            Ui.Picture(param.ExpansionPicture, 340).AtAnchor(0.5f, 0),
            new ElfView(Species.OldStarlace, ElfBody.Cute, 230).AtAnchor(0.5f, 0, 190, -16)
        );
        m_Step.DestroyChildren();
        m_Celebration.PopIn(m_Step.Add(Ui.ValueChange(param.ExpansionBefore, param.ExpansionAfter, 60).AtAnchor(0.5f, 0.5f)));
        Effects.PlayInForm("Common/CongratEff", this, new Vector2(0, 190));
    }
}
