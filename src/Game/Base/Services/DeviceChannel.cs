using System.Text.Json;

namespace Vantry.Game;

/// <summary>
/// The channel on the desktop. The account belongs to the device, which proves it with a stored secret. Like all channels it answers in a
/// later frame.
/// </summary>
internal sealed class DeviceChannel(QuickSDKMgr listener)
{
    private static readonly AnalyticsFile s_Reports = new("channel.jsonl");

    /// <summary>False, because the game itself asks.</summary>
    public bool AsksBeforeExit => false;

    public string Name => "desktop";
    public IReadOnlyDictionary<string, string> Settings { get; } = new Dictionary<string, string>();

    public void Init() => MainThread.Post(listener.onInitSuccess);

    /// <summary>This channel has no special functions.</summary>
    public void Call(int functionType) => MainThread.Post(() => listener.onFailed($"{functionType}"));

    public void Login() =>
        MainThread.Post(() =>
        {
            try
            {
                listener.onLoginSuccess(DeviceAccount.GetOrCreate());
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                listener.onLoginFailed(error.Message);
            }
        });

    public void Logout() => MainThread.Post(listener.onLogoutSuccess);

    public void Exit() => MainThread.Post(listener.onExitSuccess);

    /// <summary>Written to a file, because there is no service for this here.</summary>
    public void Report(string what, ChannelRole role) => s_Reports.Write("role", what, new() { ["role"] = role });

    /// <summary>The text can only be copied, because there is nobody here to send it to.</summary>
    public void Share(ChannelShare share) =>
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Mode = DialogButtons.CancelConfirm,
                Title = Texts.Get("UI/Chat/Share"),
                Message = Texts.Get("UI/Share/AskCopy"),
                OnClickConfirm = _ =>
                {
                    CommonUtility.SetClipboardData(
                        string.Join('\n', ((string[])[share.Title, share.Content, share.Page]).Where(static line => line != "")),
                        static () => TipsForm.ShowMessage(Texts.Get("Tips/Copied"))
                    );
                    listener.OnWechatShareCallback("1|");
                },
                OnClickCancel = _ => listener.OnWechatShareCallback("2|"),
                OnBtnClickClose = _ => listener.OnWechatShareCallback("2|"),
            }
        );

    /// <summary>No money is paid here. The player chooses the result of the payment, and the game server gets the same call as from any channel.</summary>
    public void Pay(OrderInfo order, ChannelRole role)
    {
        Report("pay", role);
        GameEntry.UI.OpenUIForm(UIFormId.PaymentForm, new PaymentFormParam(order, outcome => Pay(order, outcome)));
    }

    private void Pay(OrderInfo order, PaymentOutcome outcome)
    {
        switch (outcome)
        {
            case PaymentOutcome.Paid:
                var form = new Dictionary<string, string>
                {
                    ["cpOrderID"] = order.cpOrderID,
                    ["amount"] = order.amount.ToString(CultureInfo.InvariantCulture),
                };
                // The money may have arrived all the same, so the player only reads what the server knows of it.
                Http.PostTo(
                    order.callbackUrl,
                    form,
                    reply => OnPaymentReply(order, reply),
                    _ => listener.onPayFailed(order),
                    isFailureShown: false
                );
                break;
            case PaymentOutcome.Failed:
                listener.onPayFailed(order);
                break;
            default:
                listener.onPayCancel(order);
                break;
        }
    }

    private void OnPaymentReply(OrderInfo order, string reply)
    {
        if (JsonSerializer.Deserialize<HttpResult<object>>(reply) is { code: 200 })
        {
            listener.onPaySuccess(order);
        }
        else
        {
            listener.onPayFailed(order);
        }
    }
}
