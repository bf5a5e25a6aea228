namespace Vantry.Engine;

/// <summary>
/// The life of one owner. Whatever is started in a scope ends with it, last started first ended.
/// Forms, cells, entities and nodes each have one; an ended scope ends at once what is still given to it.
/// </summary>
public sealed class Scope(string name = "")
{
    /// <summary>For what nobody else owns; ends when the framework shuts down.</summary>
    public static Scope Program { get; private set; } = new("Program");

    private Owned? m_Last;

    public string Name { get; set; } = name;
    public bool IsEnded { get; private set; }
    public int Count { get; private set; }

    /// <summary>Takes care of something, also in place of an earlier owner.</summary>
    public T Own<T>(T thing) where T : Owned
    {
        if (IsEnded || !thing.IsAlive)
        {
            thing.End();
            return thing;
        }
        thing.Owner?.Remove(thing);
        thing.Owner = this;
        thing.Previous = m_Last;
        if (m_Last != null)
        {
            m_Last.Next = thing;
        }
        m_Last = thing;
        Count++;
        return thing;
    }

    /// <summary>Runs an action when the scope ends.</summary>
    public Owned OnEnd(Action action) => Own(new LastAction(this, action));

    public void End()
    {
        if (IsEnded)
        {
            return;
        }
        IsEnded = true;
        while (m_Last is { } last)
        {
            Guard.Run(last, static thing => thing.End(), Name);
        }
    }

    /// <summary>Ends everything in it; the scope can be used again, as pooled owners do.</summary>
    public void Restart()
    {
        End();
        IsEnded = false;
    }

    internal static void RestartProgram()
    {
        Program.End();
        Program = new Scope("Program");
    }

    internal void Remove(Owned thing)
    {
        if (thing.Next != null)
        {
            thing.Next.Previous = thing.Previous;
        }
        else
        {
            m_Last = thing.Previous;
        }
        if (thing.Previous != null)
        {
            thing.Previous.Next = thing.Next;
        }
        thing.Previous = thing.Next = null;
        thing.Owner = null;
        Count--;
    }

    private sealed class LastAction(Scope scope, Action action) : Owned
    {
        // Ended by hand it is only taken back; the action belongs to the end of the scope.
        protected override void OnEnd()
        {
            if (scope.IsEnded)
            {
                action();
            }
        }
    }
}
