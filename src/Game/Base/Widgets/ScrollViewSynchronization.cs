namespace Vantry.Game;

public static class ScrollViewSynchronization
{
    /// <summary>Moves other contents along with that of a scroll view: a layer of names above the pictures that they belong to.</summary>
    public static void Synchronize(this ScrollView main, params ReadOnlySpan<UINode> subContents)
    {
        UINode[] contents = [.. subContents];
        main.Scrolled += Follow;
        Follow();

        void Follow()
        {
            foreach (var content in contents)
            {
                content.AnchoredPosition = main.Content.AnchoredPosition;
            }
        }
    }
}
