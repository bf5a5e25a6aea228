/*
 * Fills the regions of MainForm for the merge map: purses in the top bar, entrances at the sides,
 * and an info bar that follows the selection. Build hangs the parts into the regions, OnOpen fills
 * them for as long as the form is open, and OnUpdate keeps the side lists fitted.
 */
namespace Vantry.Game;

/// <summary>What frames the merge map.</summary>
public sealed class MergeMainForm : MainForm
{
    private static readonly CurrencyType[] s_Purses = [CurrencyType.Gold, CurrencyType.Wood, CurrencyType.Diamond];
    private readonly TopBar m_TopBar = new();
    private readonly InfoBar m_InfoBar = new();
    private EntranceLists m_Entrances = null!;

    protected override UINode Build()
    {
        var form = base.Build();
        m_Entrances = new EntranceLists(Left, Right, Bottom);
        Top.Add(m_TopBar);
        Bottom.Add(m_InfoBar);
        return form;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_TopBar.Open(WhileOpen);
        m_Entrances.Open(WhileOpen);
        for (int i = 0; i < s_Purses.Length; i++)
        {
            // The three columns stand 172 apart, at 216, 388 and 560.
            WhileOpen.OpenUISubView(UISubViewId.CommonCurrencyOrPropsColumn, new CommonCurrencyOrPropsColumnParam(
                s_Purses[i], m_TopBar, new Vector2(0, 1), new Vector2(0, 1), new Vector2(216 + i * 172, -39), m_CommonCurrencyOrPropsColumns.Add));
        }
        // No entity, or one that isn't an ItemEntity, becomes null and slides the bar out.
        WhileOpen.Subscribe<SetInfoBarPanelStateEventArgs>(e => m_InfoBar.Show((e.Entity as ItemEntity)?.Ctrl));
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds) => m_Entrances.Update();

    protected override void OnClose(bool isShutdown, object? userData)
    {
        // The bar has its own scope apart from WhileOpen, so its item is let go here.
        m_InfoBar.Show(null);
        base.OnClose(isShutdown, userData);
    }
}
