namespace Vantry.Game;

/// <summary>The permanent bonuses of an item's stars, and which star each needs.</summary>
public sealed class StarUpEffectGainForm : UGuiForm
{
    private UINode m_Container = null!;

    protected override UINode Build()
    {
        var list = Ui.Scroll();
        m_Container = list.Content;
        return AnimatePanel(
            Ui.Window(Texts.Get("UI/StarUp/Gifts"), 640, 560, list, Close)
                .FitHeight(240, 700)
                .AddBehind(Ui.Picture(CurrencyType.Exp.Picture, 190), 0, 128)
                .AtAnchor(0.5f, 0.5f)
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var info = (StarUpInfo)userData!;
        foreach (var star in info.StarUpDefs)
        {
            foreach (var right in star.RewardRights_Ref)
            {
                bool isUnlocked = star.Star <= info.HighestStar;
                m_Container.Add(
                    Ui.CardRow(
                        120,
                        Ui.Picture(right!.Icon, 76),
                        Ui.Column(Ui.Text(right.Name, Role.Heading).Sized(0, 36), Ui.Paragraph(right.Desc, Role.Note).Sized(0, 56))
                            .Flexible(),
                        isUnlocked
                            ? Ui.Tick(44)
                            : Ui.Text(Texts.Get("UI/StarUp/OpensAtStars", star.Star - 1), Role.Soft, 0.5f).Sized(130, 40)
                    )
                );
            }
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Container.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }
}
