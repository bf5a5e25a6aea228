namespace Vantry.Game;

/// <summary>Reports presses outside its node, for instance to close a speech bubble, and Escape.</summary>
public sealed class UIOutAreaClickButton : Behaviour
{
    private Owned? m_Watch;

    public event Action? OnOutAreaClick;

    protected override void OnAttach() => ((UINode)Node).OnEscape(() => OnOutAreaClick?.Invoke());

    protected override void OnEnable() => m_Watch = Node.Scope.EachFrame(Watch);

    protected override void OnDisable() => m_Watch?.End();

    private void Watch()
    {
        if (Input.WasPressedThisFrame && Node is UINode node && !node.Contains(node.ToLocal(Screen.ToUI(Input.MousePosition))))
        {
            OnOutAreaClick?.Invoke();
        }
    }
}
