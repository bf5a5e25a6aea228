namespace Vantry.Game;

/// <summary>Gives Escape an action that comes before closing the form or leaving the game, as long as the node exists.</summary>
public sealed class EscapeHandler(Action action) : Behaviour
{
    public void Invoke() => action();

    /// <summary>The topmost handler that isn't covered by another form; null if there is none.</summary>
    public static EscapeHandler? FindTopmost()
    {
        List<EscapeHandler> handlers = [];
        Roots.UI.GetAllInChildren(handlers);
        return handlers.FindLast(static handler => IsFree((UINode)handler.Node));
    }

    private static bool IsFree(UINode node)
    {
        var middle = node.ToWorld((new Vector2(0.5f) - node.Pivot) * node.Size);
        return Framework.Get<Pointers>().TopNodeAt(Screen.FromUI(middle))?.GetInParent<UGuiForm>() is not { } top
            || top == node.GetInParent<UGuiForm>();
    }
}

public static class EscapeHandlerExtension
{
    /// <summary>Lets Escape close a small card, or something else that is open, before it closes the form.</summary>
    /// <param name="action">What Escape does; null to click the node, such as the button around a card.</param>
    public static T OnEscape<T>(this T node, Action? action = null)
        where T : UINode
    {
        node.Attach(new EscapeHandler(action ?? (() => Pointers.Click(node))));
        return node;
    }
}
