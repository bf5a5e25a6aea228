using Google.Protobuf;

namespace Vantry.Game;

/// <summary>What happens if a request isn't answered in time.</summary>
public enum ProtoCheckType
{
    None,

    /// <summary>The sender undoes what it has already shown.</summary>
    CallBackType,
    ReStart,
    CloseForm,
    Retry,
}

public sealed record ProtoCheckData(
    int ProtoId,
    IMessage CheckData,
    long VerificationTime,
    ProtoCheckType ProtoType,
    Action? VerificationCallback = null
);

/// <summary>Watches each request for ten seconds, or until a message with its id arrives.</summary>
public sealed class CheckProtosManager : SingLeton<CheckProtosManager>
{
    private const int c_TimeoutSeconds = 10;

    private readonly List<ProtoCheckData> _protoQueue = [];
    private int? seri;

    public int ActiveProtoCount => _protoQueue.Count;

    public void AddProtoCheckData(ProtoCheckData data) => _protoQueue.Add(data);

    /// <summary>Ends the watch over requests with this id, because a message with it has come. A repeated request is still watched if the message answers an earlier one with the same id.</summary>
    public bool RemoveCheckData(int protoId) =>
        _protoQueue.RemoveAll(data =>
            data.ProtoId == protoId && !(data.ProtoType == ProtoCheckType.Retry && Request.IsLater(protoId, data.CheckData))
        ) > 0;

    /// <summary>Ends the watch over a single request.</summary>
    internal void StopWatching(IMessage message) => _protoQueue.RemoveAll(data => ReferenceEquals(data.CheckData, message));

    public void ClearAllProtos() => _protoQueue.Clear();

    /// <summary>Takes out the requests that have to be repeated.</summary>
    internal List<IMessage> TakeRepeated()
    {
        var repeated = _protoQueue.FindAll(static data => data.ProtoType == ProtoCheckType.Retry);
        _protoQueue.RemoveAll(repeated.Contains);
        return repeated.ConvertAll(static data => data.CheckData);
    }

    /// <summary>Handles at most one overdue request in each frame, the oldest one.</summary>
    public void CheckUpdate()
    {
        long now = TimeUtility.GetClientEpochTimestamp();
        // If the clock was set back, the ten seconds begin anew, or requests would be watched for hours.
        for (int i = 0; i < _protoQueue.Count && _protoQueue[i].VerificationTime > now; i++)
        {
            _protoQueue[i] = _protoQueue[i] with { VerificationTime = now };
        }

        if (_protoQueue.Count == 0 || now - c_TimeoutSeconds < _protoQueue[0].VerificationTime)
        {
            return;
        }

        var data = _protoQueue[0];
        if (data.ProtoType == ProtoCheckType.ReStart && seri is { } dialog && GameEntry.UI.IsOpenOrLoading(dialog))
        {
            return;
        }

        _protoQueue.RemoveAt(0);
        switch (data.ProtoType)
        {
            case ProtoCheckType.CallBackType:
                Log.Warning($"检测协议回调 {MessageTypes.Describe(data.ProtoId)}");
                Guard.Run(data.VerificationCallback ?? (static () => { }), nameof(CheckProtosManager));
                break;
            case ProtoCheckType.ReStart:
                seri = UIExtension.OpenUIForm(
                    GameEntry.UI,
                    Config.UIFormId.DialogForm,
                    new DialogParams
                    {
                        Title = Texts.Get("Common/Tips"),
                        Message = Texts.Get("UI/Connection/UnknownError") + data.ProtoId,
                        OnClickConfirm = _ => seri = null,
                    }
                );
                break;
            case ProtoCheckType.Retry when !GameEntry.WebSocket.IsConnected:
                AddProtoCheckData(data with { VerificationTime = now });
                break;
            case ProtoCheckType.Retry:
                Log.Warning($"检测协议没有收到{MessageTypes.Describe(data.ProtoId)}协议，再次请求服务器");
                Request.Repeat(data.CheckData);
                break;
            case ProtoCheckType.CloseForm:
                Log.Warning("检测协议关闭界面");
                break;
            default:
                Log.Warning($"检测协议ProtoCheckData None = {MessageTypes.Describe(data.ProtoId)}");
                break;
        }
    }
}
