namespace Vantry.Engine;

/// <summary>An object that can be used again after <see cref="Clear"/> has emptied it.</summary>
public interface IReference
{
    void Clear();
}

/// <summary>Keeps released objects until one of their type is needed again. Main thread only.</summary>
public static class ReferencePool
{
    private static readonly List<Action> s_ClearActions = [];
    private static readonly Dictionary<Type, IStore> s_Stores = [];

    public static T Acquire<T>()
        where T : class, IReference, new()
    {
        var free = Store<T>.Free;
        return free.Count > 0 ? free.Pop() : new T();
    }

    /// <summary>Clears the object and keeps it under its own type, whatever the type of the variable.</summary>
    public static void Release(IReference reference) => StoreOf(reference.GetType()).Return(reference);

    internal static void ClearAll() => s_ClearActions.ForEach(clear => clear());

    private static IStore StoreOf(Type type)
    {
        if (!s_Stores.TryGetValue(type, out var store))
        {
            store = (IStore)Activator.CreateInstance(typeof(Store<>).MakeGenericType(type))!;
            s_Stores.Add(type, store);
        }

        return store;
    }

    private interface IStore
    {
        void Return(IReference reference);
    }

    private sealed class Store<T> : IStore
        where T : class, IReference
    {
        public static readonly Stack<T> Free = [];

        static Store() => s_ClearActions.Add(Free.Clear);

        public void Return(IReference reference)
        {
            reference.Clear();
            Free.Push((T)reference);
        }
    }
}
