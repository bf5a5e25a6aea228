namespace Vantry.Engine;

public sealed class OpenUIFormSuccessEventArgs : GameEventArgs
{
    public static readonly int EventId = EventIds.Next();

    public override int Id => EventId;
    public UIForm UIForm { get; private set; } = null!;

    internal static OpenUIFormSuccessEventArgs Create(UIForm form)
    {
        var args = ReferencePool.Acquire<OpenUIFormSuccessEventArgs>();
        args.UIForm = form;
        return args;
    }

    public override void Clear() => UIForm = null!;
}

public sealed class OpenUIFormFailureEventArgs : GameEventArgs
{
    public static readonly int EventId = EventIds.Next();

    public override int Id => EventId;
    public string UIFormAssetName { get; private set; } = "";

    internal static OpenUIFormFailureEventArgs Create(string assetName)
    {
        var args = ReferencePool.Acquire<OpenUIFormFailureEventArgs>();
        args.UIFormAssetName = assetName;
        return args;
    }

    public override void Clear() => UIFormAssetName = "";
}

public sealed class CloseUIFormCompleteEventArgs : GameEventArgs
{
    public static readonly int EventId = EventIds.Next();

    public override int Id => EventId;
    public UIGroup UIGroup { get; private set; } = null!;

    internal static CloseUIFormCompleteEventArgs Create(UIGroup group)
    {
        var args = ReferencePool.Acquire<CloseUIFormCompleteEventArgs>();
        args.UIGroup = group;
        return args;
    }

    public override void Clear() => UIGroup = null!;
}
