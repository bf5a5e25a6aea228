namespace Vantry.Game;

/// <summary>What Escape does first, before it leads out of the form or the game, for as long as its node is there.</summary>
public sealed class WayBack(Action go) : Behaviour
{
    public void Go() => go();

    /// <summary>The topmost one, unless another form lies over it.</summary>
    public static WayBack? Find()
    {
        List<WayBack> ways = [];
        Roots.UI.GetAllBelow(ways);
        return ways.FindLast(static way => IsFree((UINode)way.Node));
    }

    private static bool IsFree(UINode node)
    {
        var middle = node.ToWorld((new Vector2(0.5f) - node.Pivot) * node.Size);
        return Framework.Get<Pointers>().TopAt(Screen.FromUI(middle))?.GetAbove<UGuiForm>() is not { } top || top == node.GetAbove<UGuiForm>();
    }
}

public static class WayBackExtension
{
    /// <summary>Lets Escape put a small card away, or whatever else stands open, before it leads further.</summary>
    /// <param name="go">Null clicks the node, such as the button around a card.</param>
    public static T OnEscape<T>(this T node, Action? go = null) where T : UINode
    {
        node.Attach(new WayBack(go ?? (() => Pointers.Click(node))));
        return node;
    }
}
