namespace Vantry.Engine;

public enum ShutdownType : byte
{
    None,
    Restart,
    Quit,
}

/// <summary>The running program with its components and frames.</summary>
public static class Framework
{
    private static readonly List<FrameworkComponent> s_Components = [];
    private static readonly Dictionary<Type, FrameworkComponent> s_ByType = [];
    private static FrameworkComponent[] s_Order = [];
    private static bool s_Started;

    /// <summary>The shutdown that <see cref="Shutdown"/> has requested. The program's loop carries it out between two frames.</summary>
    public static ShutdownType PendingShutdown { get; private set; }

    public static T Register<T>(T component)
        where T : FrameworkComponent
    {
        s_ByType.Add(component.GetType(), component);
        s_Components.Add(component);
        // Components of one step run in the order of their registration.
        s_Order = [.. s_Components.OrderBy(component => component.Step)];
        if (s_Started)
        {
            component.OnStart();
        }

        return component;
    }

    /// <summary>The component of exactly this type, or null.</summary>
    public static T? Find<T>()
        where T : FrameworkComponent => s_ByType.GetValueOrDefault(typeof(T)) as T;

    public static T Get<T>()
        where T : FrameworkComponent => Find<T>() ?? throw new InvalidOperationException($"The program has no {typeof(T).Name}.");

    public static void Start()
    {
        s_Started = true;
        foreach (var component in s_Order)
        {
            component.OnStart();
        }
    }

    /// <summary>Runs one frame without drawing it.</summary>
    public static void Update(float realSeconds)
    {
        Clock.Advance(realSeconds);
        MainThread.RunPosted();
        foreach (var component in s_Order)
        {
            try
            {
                component.OnUpdate(Clock.Delta, Clock.RealDelta);
            }
            catch (Exception error)
            {
                Log.Error(error, component.GetType().Name);
            }
        }
    }

    /// <summary>Ends or restarts the program after the current frame.</summary>
    public static void Shutdown(ShutdownType type)
    {
        Log.Info($"Shutdown Game Framework ({type})...");
        PendingShutdown = type;
    }

    /// <summary>Shuts all components down in reverse order of registration. The program's loop calls it, never inside a frame.</summary>
    public static void ShutDownComponents()
    {
        PendingShutdown = ShutdownType.None;
        for (int i = s_Components.Count - 1; i >= 0; i--)
        {
            Guard.Run(s_Components[i], static component => component.OnShutdown(), s_Components[i].GetType().Name);
        }

        s_Components.Clear();
        s_ByType.Clear();
        s_Order = [];
        s_Started = false;
        Scope.ResetProgramScope();
        MainThread.DiscardPosted();
        ReferencePool.ClearAll();
        Clock.TimeScale = 1;
    }
}
