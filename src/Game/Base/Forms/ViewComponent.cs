namespace Vantry.Game;

/// <summary>
/// Opens views by serial id. A closed instance is used again at once; a new one opens in a later frame, and one that is closed while it
/// loads never shows.
/// </summary>
public abstract class ViewComponent<TLogic>(TemplateComponent templates) : FrameworkComponent where TLogic : ViewLogic
{
    private readonly Dictionary<int, TLogic> m_Open = [];
    private readonly Dictionary<int, Owned> m_Loading = [];
    private readonly ObjectPool<string, TLogic> m_Pool = new(static view => view.Destroy());
    private readonly List<TLogic> m_Closed = [], m_Walk = [];
    private int m_SerialId;
    private bool m_IsShutdown;

    public override FrameStep Step => FrameStep.Forms;

    public IReadOnlyCollection<TLogic> All => m_Open.Values;

    protected TLogic? Get(int serialId) => m_Open.GetValueOrDefault(serialId);
    protected bool Has(string assetName) => m_Open.Values.Any(view => view.AssetName == assetName);
    protected bool IsLoading(int serialId) => m_Loading.ContainsKey(serialId);

    /// <summary>A view that closes others as it closes does no harm.</summary>
    protected void CloseAllLoaded()
    {
        foreach (int serialId in m_Open.Keys.ToArray())
        {
            TryClose(serialId);
        }
    }

    /// <summary>Closes what is open or loading under this id; 0 and ids of what is gone do nothing.</summary>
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
        m_Loading.Add(serialId, templates.Load(assetName, priority, node =>
        {
            m_Loading.Remove(serialId);
            if (adopt(node) is not { } view)
            {
                Log.Error($"{assetName} is no {typeof(TLogic).Name}.");
                return;
            }
            (view.AssetName, view.PoolKey) = (assetName, poolKey);
            Guard.Run((view, userData), static each => each.view.OnInit(each.userData), view.Name);
            m_Open.Add(serialId, view);
            view.Open(serialId, userData);
        }, message =>
        {
            m_Loading.Remove(serialId);
            Log.Warning($"{assetName}: {message}");
        }));
        return serialId;
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        foreach (var view in m_Closed)
        {
            Guard.Run(view, static each => each.OnRecycle(), view.Name);
            if (!view.IsDestroyed)
            {
                // Away from the form that it stood in, which may be closed for good.
                view.SetParent(null, false);
                m_Pool.Unspawn(view.PoolKey, view);
            }
        }
        m_Closed.Clear();
        m_Pool.Update();
        m_Walk.AddRange(m_Open.Values);
        foreach (var view in m_Walk)
        {
            if (view.Available)
            {
                Guard.Run((view, elapseSeconds, realElapseSeconds),
                    static each => each.view.OnUpdate(each.elapseSeconds, each.realElapseSeconds), view.Name);
            }
        }
        m_Walk.Clear();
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
