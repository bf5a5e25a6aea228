namespace Vantry.Engine;

public sealed class OpenUIFormSuccessEventArgs : GameEventArgs
{
    public static readonly int EventId = EventIds.Next();

    public override int Id => EventId;
    public UIForm UIForm { get; private set; } = null!;
    public object? UserData { get; private set; }

    internal static OpenUIFormSuccessEventArgs Create(UIForm form, object? userData)
    {
        var args = ReferencePool.Acquire<OpenUIFormSuccessEventArgs>();
        args.UIForm = form;
        args.UserData = userData;
        return args;
    }

    public override void Clear()
    {
        UIForm = null!;
        UserData = null;
    }
}

public sealed class OpenUIFormFailureEventArgs : GameEventArgs
{
    public static readonly int EventId = EventIds.Next();

    public override int Id => EventId;
    public int SerialId { get; private set; }
    public string UIFormAssetName { get; private set; } = "";
    public string ErrorMessage { get; private set; } = "";
    public object? UserData { get; private set; }

    internal static OpenUIFormFailureEventArgs Create(int serialId, string assetName, string errorMessage, object? userData)
    {
        var args = ReferencePool.Acquire<OpenUIFormFailureEventArgs>();
        args.SerialId = serialId;
        args.UIFormAssetName = assetName;
        args.ErrorMessage = errorMessage;
        args.UserData = userData;
        return args;
    }

    public override void Clear()
    {
        SerialId = 0;
        UIFormAssetName = "";
        ErrorMessage = "";
        UserData = null;
    }
}

public sealed class CloseUIFormCompleteEventArgs : GameEventArgs
{
    public static readonly int EventId = EventIds.Next();

    public override int Id => EventId;
    public int SerialId { get; private set; }
    public string UIFormAssetName { get; private set; } = "";
    public UIGroup UIGroup { get; private set; } = null!;
    public object? UserData { get; private set; }

    internal static CloseUIFormCompleteEventArgs Create(UIForm form, object? userData)
    {
        var args = ReferencePool.Acquire<CloseUIFormCompleteEventArgs>();
        args.SerialId = form.SerialId;
        args.UIFormAssetName = form.AssetName;
        args.UIGroup = form.UIGroup;
        args.UserData = userData;
        return args;
    }

    public override void Clear()
    {
        SerialId = 0;
        UIFormAssetName = "";
        UIGroup = null!;
        UserData = null;
    }
}
