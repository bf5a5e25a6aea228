namespace Vantry.Game;

/// <summary>Turns an error code into what the player sees: a toast or a dialog, as its row says.</summary>
public sealed class SystemPromptComponent : FrameworkComponent
{
    private readonly Queue<string> m_TipsToDisplay = [];
    private Owned? m_ShowTipFormCoroutine;

    public void ShowSystemPrompt(int code, bool isServerCode = false, string msg = "", params object[] args) =>
        ShowSystemPrompt(code, null, isServerCode, msg, args);

    /// <param name="onConfirm">Runs when the player has read the dialog.</param>
    /// <param name="msg">The server's own words, for the log.</param>
    public void ShowSystemPrompt(int code, Action? onConfirm, bool isServerCode, string msg, params object[] args)
    {
        var tables = GameEntry.ConfigTable.Tables;
        var row = isServerCode
            ? tables.DTServerErrorCode.GetOrDefault(code) is { IsShow: true } s
                ? new Prompt(s.KeyDesc, s.IsWindows, s.IsShowCode, s.KeyBtn, s.Btn1Jump, s.IfCloseBtn) : null
            : tables.DTClientErrorCode.GetOrDefault(code) is { IsShow: true } c
                ? new Prompt(c.KeyDesc, c.IsWindows, c.IsShowCode, c.KeyBtn, c.Btn1Jump, c.IfCloseBtn) : null;
        if (row == null)
        {
            if (isServerCode)
            {
                Log.Error($"请将该日志拷贝给服务器  错误码:{code}  msg -- > {msg}");
            }
            return;
        }
        string number = code.ToString(CultureInfo.InvariantCulture), text = Texts.Get(row.KeyDesc, args);
        text = row.IsShowCode ? $"{number}:{text}" : text == "" ? number : text;
        if (row.IsWindows)
        {
            Ask(row, text, onConfirm);
            return;
        }
        m_TipsToDisplay.Enqueue(text);
        if (m_ShowTipFormCoroutine is not { IsAlive: true })
        {
            m_ShowTipFormCoroutine = Scope.Program.Run(ShowTips());
        }
    }

    private static void Ask(Prompt row, string text, Action? onConfirm)
    {
        // Who closes it wants to stay here.
        void Answer(bool isGoing)
        {
            if (isGoing && row.Btn1Jump > 0)
            {
                ChannelListManager.Instance.JumpUIForm(row.Btn1Jump, 0, 0);
            }
            onConfirm?.Invoke();
        }
        GameEntry.UI.OpenDialog(new DialogParams
        {
            Mode = 1, ContentMode = 1, Title = Texts.Say("提示"), Message = text, IsNotShowBtnClose = !row.IfCloseBtn,
            ConfirmText = Texts.Get(row.KeyBtn), OnClickConfirm = _ => Answer(true), OnClickCancel = _ => Answer(false)
        });
    }

    // Never two in the same second.
    private IEnumerator<Wait> ShowTips()
    {
        while (m_TipsToDisplay.TryDequeue(out string? text))
        {
            TipsForm.ShowMessage(text);
            yield return Wait.Seconds(1);
        }
    }

    /// <summary>What the tables of both sides say alike.</summary>
    private sealed record Prompt(string KeyDesc, bool IsWindows, bool IsShowCode, string KeyBtn, int Btn1Jump, bool IfCloseBtn);
}
