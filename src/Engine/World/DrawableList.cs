namespace Vantry.Engine;

/// <summary>An unordered list of things on the map. Each is in one list at a time and stores its index there, so that it can be removed quickly.</summary>
internal class DrawableList
{
    protected readonly List<Drawable> Things = [];

    public int Count => Things.Count;
    public Drawable Last => Things[^1];

    public virtual void Add(Drawable thing)
    {
        thing.List = this;
        thing.IndexInList = Things.Count;
        Things.Add(thing);
    }

    public virtual void Remove(Drawable thing)
    {
        var last = Things[^1];
        Things[thing.IndexInList] = last;
        last.IndexInList = thing.IndexInList;
        Things.RemoveAt(Things.Count - 1);
        thing.List = null;
    }
}
