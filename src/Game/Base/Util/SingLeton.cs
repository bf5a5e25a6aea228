namespace Vantry.Game;

/// <summary>A class with a single instance, which is created when it is first used.</summary>
public interface IManager : IDisposable
{
    /// <summary>Called once after the creation. The instance can already be used then.</summary>
    void Init();
}

/// <summary>Holds the single instance of a type. Used directly by managers that have a common base class.</summary>
public static class SingletonHolder<T>
    where T : class, IManager, new()
{
    private static T? s_Instance;

    public static T Instance
    {
        get
        {
            if (s_Instance == null)
            {
                s_Instance = new T();
                Singletons.Add(typeof(T), Release);
                s_Instance.Init();
            }

            return s_Instance;
        }
    }

    public static bool HasInstance => s_Instance != null;

    public static void Release()
    {
        if (s_Instance is { } instance)
        {
            Singletons.Remove(typeof(T));
            instance.Dispose();
            s_Instance = null;
        }
    }
}

/// <summary>The usual base class of managers.</summary>
public abstract class SingLeton<T> : IManager
    where T : SingLeton<T>, new()
{
    public static T Instance => SingletonHolder<T>.Instance;
    public static bool HasInstance => SingletonHolder<T>.HasInstance;

    public static void Release() => SingletonHolder<T>.Release();

    public virtual void Init() { }

    public virtual void Dispose() => GC.SuppressFinalize(this);
}

/// <summary>The base class of managers that need a scope for timers and subscriptions. It ends with the manager.</summary>
public abstract class MonoSingLeton<T> : SingLeton<T>
    where T : MonoSingLeton<T>, new()
{
    protected Scope Scope { get; } = new(typeof(T).Name);

    public static void Startup() => _ = Instance;

    public static void DestroySelf() => Release();

    public override void Dispose()
    {
        Scope.End();
        base.Dispose();
    }
}

/// <summary>All managers that exist. A restart releases them, so that nothing of the last player is left at the next login.</summary>
public static class Singletons
{
    private static readonly List<(Type Type, Action Release)> s_Alive = [];

    internal static void Add(Type type, Action release) => s_Alive.Add((type, release));

    internal static void Remove(Type type) => s_Alive.RemoveAll(each => each.Type == type);

    /// <summary>The last one that was created is released first.</summary>
    public static void ReleaseAll()
    {
        while (s_Alive.Count > 0)
        {
            Guard.Run(s_Alive[^1].Release, s_Alive[^1].Type.Name);
        }
    }
}
