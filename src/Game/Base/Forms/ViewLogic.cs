namespace Vantry.Game;

/// <summary>A panel or picture inside a form. An instance is built once, and can be opened and closed many times.</summary>
public abstract class ViewLogic : UINode
{
    public int SerialId { get; internal set; }

    /// <summary>Whether the view is open.</summary>
    public bool Available { get; private set; }

    /// <summary>Ends when the view closes, with everything that was started in it.</summary>
    public Scope WhileOpen { get; } = new();

    internal string AssetName = "";
    internal string PoolKey = "";

    /// <summary>Whether an open view is visible. It can be hidden for a while.</summary>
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

    /// <summary>Puts the view below another node, and keeps its size.</summary>
    public void AttachToParent(UINode parent)
    {
        SetParent(parent, keepWorldPose: false);
        LocalScale = Vector3.One;
    }

    protected internal virtual void OnInit(object? userData) { }

    protected internal virtual void OnRecycle() { }

    protected internal virtual void OnOpen(object? userData) { }

    protected internal virtual void OnClose(bool isShutdown, object? userData) { }

    protected internal virtual void OnUpdate(float elapseSeconds, float realElapseSeconds) { }

    internal void Open(int serialId, object? userData)
    {
        SerialId = serialId;
        WhileOpen.Name = Name;
        WhileOpen.Restart();
        Available = ActiveSelf = true;
        Guard.Run((view: this, userData), static call => call.view.OnOpen(call.userData), Name);
    }

    internal void Close(bool isShutdown, object? userData)
    {
        Guard.Run((view: this, isShutdown, userData), static call => call.view.OnClose(call.isShutdown, call.userData), Name);
        WhileOpen.End();
        Available = ActiveSelf = false;
    }
}

/// <summary>The base of panels. The name of a panel's class is its <see cref="Config.UISubViewId"/>.</summary>
public abstract class UISubViewLogic : ViewLogic
{
    /// <summary>Plays music, as forms do.</summary>
    public static void PlayMusic(int musicConfigId) => UGuiForm.PlayMusic(musicConfigId);
}

/// <summary>The base of pictures and effects in forms.</summary>
public abstract class UIEntityLogic : ViewLogic;
