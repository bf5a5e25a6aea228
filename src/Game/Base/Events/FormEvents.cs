namespace Vantry.Game;

public sealed class CloseUGuiFormEventArgs : ValueEvent<CloseUGuiFormEventArgs, UIFormId>
{
    public UIFormId UIFormId => Value;
}

/// <summary>A form has been opened over the mask.</summary>
public sealed class OpenUIFormToMaskEventArgs : GameEvent<OpenUIFormToMaskEventArgs>
{
    public UIForm? UIForm { get; private set; }
    public object? UserData { get; private set; }

    public static OpenUIFormToMaskEventArgs Create(UIForm uiForm, object? userData)
    {
        var e = Acquire();
        e.UIForm = uiForm;
        e.UserData = userData;
        return e;
    }

    public override void Clear()
    {
        UIForm = null;
        UserData = null;
    }
}

/// <summary>A form over the mask has been closed.</summary>
public sealed class CloseUIFormToMaskEventArgs : ValueEvent<CloseUIFormToMaskEventArgs, string>
{
    public string UIFormAssetName => Value;
}

/// <summary>Asks for a mask below a node.</summary>
public sealed class MaskInstanceEventArgs : GameEvent<MaskInstanceEventArgs>
{
    public UINode? m_Parent { get; private set; }
    public Action? Callback { get; private set; }

    public static MaskInstanceEventArgs Create(UINode? parent = null, Action? callback = null)
    {
        var e = Acquire();
        e.m_Parent = parent;
        e.Callback = callback;
        return e;
    }

    public override void Clear()
    {
        m_Parent = null;
        Callback = null;
    }
}

/// <summary>The device was turned, so the screen's safe area has changed.</summary>
public sealed class SetUISafeAreaEventArgs : ValueEvent<SetUISafeAreaEventArgs, string>
{
    public string DeviceOrientationValue => Value;
}
