namespace Vantry.Game;

/// <summary>
/// Opens views, and identifies them by serial ids. Closed instances are reused at once. New ones open in a later frame, and never if they
/// are closed before that.
/// </summary>
public abstract class ViewComponent<TLogic>(TemplateComponent templates) : FrameworkComponent
    where TLogic : ViewLogic
{
    private readonly Dictionary<int, TLogic> m_Open = [];
    private readonly Dictionary<int, Owned> m_Loading = [];
    private readonly ObjectPool<string, TLogic> m_Pool = new(static view => view.Destroy());
    private readonly List<TLogic> m_Closed = [];
    private readonly List<TLogic> m_Updating = [];
    private int m_SerialId;
    private bool m_IsShutdown;

    public override FrameStep Step => FrameStep.Forms;

    public IReadOnlyCollection<TLogic> All => m_Open.Values;

    protected TLogic? Get(int serialId) => m_Open.GetValueOrDefault(serialId);

    protected bool Has(string assetName) => m_Open.Values.Any(view => view.AssetName == assetName);

    protected bool IsLoading(int serialId) => m_Loading.ContainsKey(serialId);

    /// <summary>Closes all views that are open.</summary>
    protected void CloseAllLoaded()
    {
        // The list is copied first, because a view may close others when it closes.
        foreach (int serialId in m_Open.Keys.ToArray())
        {
            TryClose(serialId);
        }
    }

    /// <summary>Closes a view, even if it is still loading. Ids that aren't in use are ignored.</summary>
    protected void TryClose(int serialId, object? userData = null)
    {
        if (m_Loading.Remove(serialId, out var request))
        {
            request.End();
        }
        else if (m_Open.Remove(serialId, out var view))
        {
            view.Close(m_IsShutdown, userData);
            m_Closed.Add(view);
        }
    }

    protected int Open(string assetName, string poolKey, int priority, object? userData, Func<Node, TLogic?> adopt)
    {
        int serialId = ++m_SerialId;
        if (m_Pool.Spawn(poolKey) is { IsDestroyed: false } pooled)
        {
            m_Open.Add(serialId, pooled);
            pooled.Open(serialId, userData);
            return serialId;
        }

        m_Loading.Add(
            serialId,
            templates.Load(
                assetName,
                priority,
                node =>
                {
                    m_Loading.Remove(serialId);
                    if (adopt(node) is not { } view)
                    {
                        Log.Error($"{assetName} is no {typeof(TLogic).Name}.");
                        return;
                    }

                    view.AssetName = assetName;
                    view.PoolKey = poolKey;
                    Guard.Run((view, userData), static call => call.view.OnInit(call.userData), view.Name);
                    m_Open.Add(serialId, view);
                    view.Open(serialId, userData);
                },
                message =>
                {
                    m_Loading.Remove(serialId);
                    Log.Warning($"{assetName}: {message}");
                }
            )
        );
        return serialId;
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        foreach (var view in m_Closed)
        {
            Guard.Run(view, static closed => closed.OnRecycle(), view.Name);
            if (!view.IsDestroyed)
            {
                // Removed from its form, which may be destroyed.
                view.SetParent(null, keepWorldPose: false);
                m_Pool.Unspawn(view.PoolKey, view);
            }
        }

        m_Closed.Clear();
        m_Pool.Update();
        m_Updating.AddRange(m_Open.Values);
        foreach (var view in m_Updating)
        {
            if (view.Available)
            {
                Guard.Run(
                    (view, elapseSeconds, realElapseSeconds),
                    static call => call.view.OnUpdate(call.elapseSeconds, call.realElapseSeconds),
                    view.Name
                );
            }
        }

        m_Updating.Clear();
    }

    protected override void OnShutdown()
    {
        m_IsShutdown = true;
        foreach (int serialId in m_Loading.Keys.Concat(m_Open.Keys).ToArray())
        {
            TryClose(serialId);
        }

        m_Pool.Clear();
    }
}
