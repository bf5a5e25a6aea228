namespace Vantry.Engine;

/// <summary>
/// The lifetime of an owner, such as a form, cell, entity or node. Whatever is started in a scope ends with it, in reverse order.
/// What is given to a scope that has already ended ends at once.
/// </summary>
public sealed class Scope(string name = "")
{
    /// <summary>For things that no other scope owns. It ends when the framework shuts down.</summary>
    public static Scope Program { get; private set; } = new("Program");

    private Owned? m_Last;

    public string Name { get; set; } = name;
    public bool IsEnded { get; private set; }
    public int Count { get; private set; }

    /// <summary>Takes ownership of a thing, also from an earlier owner.</summary>
    public T Own<T>(T thing)
        where T : Owned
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

    /// <summary>Ends everything in the scope, which can then be used again. Pooled objects do so.</summary>
    public void Restart()
    {
        End();
        IsEnded = false;
    }

    internal static void ResetProgramScope()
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
        // The action runs only if the scope ends. Ending this object by hand cancels it.
        protected override void OnEnd()
        {
            if (scope.IsEnded)
            {
                action();
            }
        }
    }
}
