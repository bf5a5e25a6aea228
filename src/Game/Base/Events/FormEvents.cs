namespace Vantry.Game;

public sealed class CloseUGuiFormEventArgs : GameEvent<CloseUGuiFormEventArgs>
{
    public UIFormId UIFormId { get; private set; }

    public static CloseUGuiFormEventArgs Create(UIFormId uiFormId)
    {
        var e = Take();
        e.UIFormId = uiFormId;
        return e;
    }
}
