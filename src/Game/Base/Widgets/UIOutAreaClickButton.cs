namespace Vantry.Game;

/// <summary>Tells when the player presses anywhere but on its node: a bubble that goes away then.</summary>
public sealed class UIOutAreaClickButton : Behaviour
{
    private Owned? m_Watch;

    public event Action? OnOutAreaClick;

    protected override void OnEnable() => m_Watch = Node.Scope.EachFrame(Watch);

    protected override void OnDisable() => m_Watch?.End();

    private void Watch()
    {
        if (Input.WentDown && Node is UINode node && !node.Contains(node.ToLocal(Screen.ToUI(Input.MousePosition))))
        {
            OnOutAreaClick?.Invoke();
        }
    }
}
