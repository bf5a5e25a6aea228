/*
 * Builds the screen shown over the rooms, with a title, a way back to the island, a note and a
 * button for testers. The test button marks a square of cells on the first room's floor and
 * redraws that floor. Leaving closes the form, clears the rooms and grids, and then changes the
 * map.
 */
namespace Vantry.Game;

/// <summary>The main form of the rooms: their name, and the way back.</summary>
public sealed class RenovateMainForm : UGuiForm
{
    private const int c_FirstRoom = 1;
    private const int c_SampleSize = 5;

    private UINode m_BtnShowTile = null!;

    /// <summary>The sample that testers place on the floor of the first room.</summary>
    public GridMetaTile? metaTile { get; private set; }

    public void BackOnClick() =>
        ChangeTransitionForm.RunWhenCovered(() =>
        {
            Close();
            // The grids live in a singleton that outlasts the scene. If they stayed, creating them
            // again under the same ids on the next visit would log an error and return null.
            RenovateTileMgr.Instance.LeaveRenovate();
            MapMgr.Instance.ChangeMap(Map.Island);
        });

    public void ShowTile()
    {
        // Grid is null until the floor's entity is shown, and GridMetaTile needs it to compute its
        // corners. Until then a click has no effect.
        if (RenovateTileMgr.Instance.GetGridCtrl(c_FirstRoom) is { Grid: not null } floor)
        {
            // The constructor itself occupies the cells, here 1 to 5 on both axes, so only a
            // redraw is left to do.
            metaTile = new GridMetaTile(floor, 1, 1, c_SampleSize, c_SampleSize);
            floor.Entity!.Refresh();
        }
    }

    /// <summary>Does nothing yet, as there is no furniture to place.</summary>
    public void Set() { }

    protected override UINode Build() =>
        Ui.Stack(
                new Sign(Texts.Get("UI/Renovate/Title")).AtAnchor(0.5f, 1, 0, -22),
                new RoundButton("MainUI/Function/MainMap", Texts.Get("Function/MainMap"), Theme.PaperLine, 84)
                    .OnClicked(BackOnClick)
                    .Named("BtnBack")
                    .AtAnchor(1, 1, -24, -20),
                new RoundButton("HUD/setting", $"{c_SampleSize} × {c_SampleSize}", Theme.Calm, 84)
                    .OnClicked(ShowTile)
                    .As(out m_BtnShowTile)
                    .AtAnchor(0, 1, 24, -20),
                new Surface("Slip", PageSurfaces.Slip, 24)
                    .Sized(560, 130)
                    .AtAnchor(0.5f, 0, 0, 40)
                    .With(Ui.BalancedText(Texts.Get("UI/Renovate/Empty"), 500).AtAnchor(0.5f, 0.5f))
            )
            .Stretched();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        metaTile = null;
        m_BtnShowTile.ActiveSelf = AccountCtrl.Instance.IsOpenGM;
    }
}
