namespace Vantry.Game;

/// <summary>Slides in from the right with the functions that aren't needed all the time, and the notice board. A tap beside it sends it away.</summary>
public sealed class Sidebar : UINode
{
    private const float c_Width = 300, c_SlideTime = 0.35f;
    private readonly Surface m_RightMenuAnimaPart;
    private readonly UINode m_RightBtn;
    private Owned? m_Motion;

    /// <param name="rightBtn">The list whose place it takes while it is open.</param>
    public Sidebar(UINode rightBtn) : base("Sidebar")
    {
        m_RightBtn = rightBtn;
        Stretch();
        Add(new Button("BtnSiderActive").OnClicked(() => PlaySidebarOutAnima(true)).Over());
        m_RightMenuAnimaPart = Add(Ui.Panel(false).Named("SidebarPanel").Sized(c_Width, 0).At(1, 1, 14, -150));
        Group = m_RightMenuAnimaPart.Add(Ui.Grid(116, 104)).Over(22, 20, 30, 26);
        ActiveSelf = false;
    }

    public GridBox Group { get; }

    private bool IsSliding => m_Motion is { IsAlive: true };

    public void PlaySidebarOpenAnima()
    {
        MainForm.UpdatePopup(false);
        (ActiveSelf, m_RightBtn.ActiveSelf) = (true, false);
        m_RightMenuAnimaPart.SizeDelta = new Vector2(c_Width, Group.Measure(c_Width - 52).Y + 46);
        m_Motion?.End();
        m_Motion = Scope.Tween(c_Width, 0, c_SlideTime, Slide).SetEase(Eases.OutQuad);
    }

    /// <param name="needSetShow">Nothing else opens: pop-ups may come again.</param>
    public void PlaySidebarOutAnima(bool needSetShow)
    {
        if (IsSliding || !ActiveSelf)
        {
            return;
        }
        m_Motion = Scope.Tween(0, c_Width, c_SlideTime, Slide).SetEase(Eases.InQuad).OnComplete(() =>
        {
            (ActiveSelf, m_RightBtn.ActiveSelf) = (false, true);
            if (needSetShow)
            {
                MainForm.UpdatePopup(true);
            }
        });
    }

    private void Slide(float away) => m_RightMenuAnimaPart.AnchoredPosition = new Vector2(14 + away, -150);
}
