namespace Vantry.Game;

/// <summary>A panel or picture that stands in a form. One instance is built once, then opened and closed many times.</summary>
public abstract class ViewLogic : UINode
{
    public int SerialId { get; internal set; }

    /// <summary>Open right now.</summary>
    public bool Available { get; private set; }

    /// <summary>What is started here ends when the view closes.</summary>
    public Scope WhileOpen { get; } = new();

    internal string AssetName = "", PoolKey = "";

    /// <summary>Hides an open view for a while.</summary>
    public bool Visible
    {
        get => Available && ActiveSelf;
        set
        {
            if (Available)
            {
                ActiveSelf = value;
            }
            else
            {
                Log.Warning($"UI form '{Name}' is not available.");
            }
        }
    }

    /// <summary>Puts it below another node, at its own size.</summary>
    public void PlaceIn(UINode parent)
    {
        SetParent(parent, false);
        LocalScale = Vector3.One;
    }

    protected internal virtual void OnInit(object? userData)
    {
    }

    protected internal virtual void OnRecycle()
    {
    }

    protected internal virtual void OnOpen(object? userData)
    {
    }

    protected internal virtual void OnClose(bool isShutdown, object? userData)
    {
    }

    protected internal virtual void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
    }

    internal void Open(int serialId, object? userData)
    {
        SerialId = serialId;
        WhileOpen.Name = Name;
        WhileOpen.Restart();
        Available = ActiveSelf = true;
        Guard.Run((this, userData), static open => open.Item1.OnOpen(open.userData), Name);
    }

    internal void Close(bool isShutdown, object? userData)
    {
        Guard.Run((this, isShutdown, userData), static close => close.Item1.OnClose(close.isShutdown, close.userData), Name);
        WhileOpen.End();
        Available = ActiveSelf = false;
    }
}

/// <summary>A reusable panel: the class is its template, found by the name of its <see cref="Config.UISubViewId"/>.</summary>
public abstract class UISubViewLogic : ViewLogic
{
    /// <summary>As forms do.</summary>
    public static void PlayMusic(int musicConfigId) => UGuiForm.PlayMusic(musicConfigId);
}

/// <summary>The picture of a thing, or an effect.</summary>
public abstract class UIEntityLogic : ViewLogic;
