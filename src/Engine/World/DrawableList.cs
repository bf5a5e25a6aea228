namespace Vantry.Engine;

/// <summary>Things of the map in no order. Each is in one list at a time and knows its place there, so that it leaves quickly.</summary>
internal class DrawableList
{
    protected readonly List<Drawable> Things = [];

    public int Count => Things.Count;
    public Drawable Last => Things[^1];

    public virtual void Add(Drawable thing)
    {
        (thing.List, thing.IndexInList) = (this, Things.Count);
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
