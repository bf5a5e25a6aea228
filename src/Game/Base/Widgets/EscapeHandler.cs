namespace Vantry.Game;

/// <summary>What Escape does first, before it leads out of the form or the game, for as long as its node is there.</summary>
public sealed class EscapeHandler(Action go) : Behaviour
{
    public void Invoke() => go();

    /// <summary>The topmost one, unless another form lies over it.</summary>
    public static EscapeHandler? FindTopmost()
    {
        List<EscapeHandler> ways = [];
        Roots.UI.GetAllInChildren(ways);
        return ways.FindLast(static way => IsFree((UINode)way.Node));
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
    /// <summary>Lets Escape put a small card away, or whatever else stands open, before it leads further.</summary>
    /// <param name="go">Null clicks the node, such as the button around a card.</param>
    public static T OnEscape<T>(this T node, Action? go = null)
        where T : UINode
    {
        node.Attach(new EscapeHandler(go ?? (() => Pointers.Click(node))));
        return node;
    }
}
