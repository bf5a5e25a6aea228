/*
 * Looks a code up in the server's or the client's table and shows its text as the row demands.
 * Dialogs open at once. Toasts wait in a queue: ShowNextTip shows one, then calls itself after a
 * second until none is left, so three at once appear at 0, 1 and 2 s.
 */
namespace Vantry.Game;

/// <summary>Turns an error code into what the player sees: a toast or a dialog, as its row says.</summary>
public sealed class SystemPromptComponent : FrameworkComponent
{
    private readonly Queue<string> m_TipsToDisplay = [];
    /// <summary>
    /// Alive during the second after a toast; while it is, new ones only queue.
    /// </summary>
    private Owned? m_ShowTip;

    public void ShowSystemPrompt(int code, bool isServerCode = false, string msg = "", params object[] args) => ShowSystemPrompt(code, null, isServerCode, msg, args);

    public void ShowSystemPrompt(int code, Action? onConfirm, bool isServerCode, string msg, params object[] args)
    {
        var tables = GameEntry.ConfigTable.Tables;
        Prompt? prompt = isServerCode
            ? tables.DTServerErrorCode.GetOrDefault(code) is { IsShow: true } s ? new Prompt(s.KeyDesc, s.IsWindows, s.IsShowCode, s.KeyBtn, s.IfCloseBtn) : null
            : tables.DTClientErrorCode.GetOrDefault(code) is { IsShow: true } c ? new Prompt(c.KeyDesc, c.IsWindows, c.IsShowCode, c.KeyBtn, c.IfCloseBtn) : null;
        // No row, or one that isn't to be shown. The player sees nothing, and only server codes
        // are logged.
        if (prompt == null)
        {
            if (isServerCode)
            {
                Log.Error($"请将该日志拷贝给服务器  错误码:{code}  msg -- > {msg}");
            }
            return;
        }
        string text = Texts.Get(prompt.KeyDesc, args);
        string number = code.ToString(CultureInfo.InvariantCulture);
        // Code 12 with the text "Busy" becomes "12:Busy" if the row shows codes, otherwise "Busy".
        text = prompt.IsShowCode ? $"{number}:{text}" : text == "" ? number : text;
        if (!prompt.IsWindows)
        {
            m_TipsToDisplay.Enqueue(text);
            ShowNextTip();
            return;
        }
        // Confirming, cancelling and closing all lead here, so onConfirm runs whichever way the
        // player leaves the dialog.
        void Confirm(object? _) => onConfirm?.Invoke();
        GameEntry.UI.OpenDialog(new DialogParams
        {
            Mode = 1, ContentMode = 1, Title = Texts.Get("Common/Tips"), Message = text, IsNotShowBtnClose = !prompt.IfCloseBtn, ConfirmText = Texts.Get(prompt.KeyBtn),
            OnClickConfirm = Confirm, OnClickCancel = Confirm, OnBtnClickClose = Confirm
        });
    }

    // Never two in the same second.
    private void ShowNextTip()
    {
        if (m_ShowTip is not { IsAlive: true } && m_TipsToDisplay.TryDequeue(out string? text))
        {
            TipsForm.ShowMessage(text);
            m_ShowTip = Scope.Program.Delay(1, () =>
            {
                // Cleared first, so that the check in ShowNextTip can't stop at the delay that is
                // just ending.
                m_ShowTip = null;
                ShowNextTip();
            });
        }
    }

    private sealed record Prompt(string KeyDesc, bool IsWindows, bool IsShowCode, string KeyBtn, bool IfCloseBtn);
}
