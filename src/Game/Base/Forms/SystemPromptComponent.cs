namespace Vantry.Game;

/// <summary>Shows error codes to the player, as a short message or a dialog, depending on the code's row.</summary>
public sealed class SystemPromptComponent : FrameworkComponent
{
    private readonly Queue<string> m_TipsToDisplay = [];
    private Owned? m_ShowTipFormCoroutine;

    public void ShowSystemPrompt(int code, bool isServerCode = false, string msg = "", params object[] args) =>
        ShowSystemPrompt(code, null, isServerCode, msg, args);

    /// <param name="onConfirm">Called when the player has closed the dialog.</param>
    /// <param name="msg">The server's message for the log.</param>
    public void ShowSystemPrompt(int code, Action? onConfirm, bool isServerCode, string msg, params object[] args)
    {
        var row = isServerCode ? FindServerPrompt(code) : FindClientPrompt(code);
        if (row == null)
        {
            if (isServerCode)
            {
                Log.Error($"请将该日志拷贝给服务器  错误码:{code}  msg -- > {msg}");
            }

            return;
        }

        string number = code.ToString(CultureInfo.InvariantCulture);
        string text = Texts.Get(row.KeyDesc, args);
        if (row.IsShowCode)
        {
            text = $"{number}:{text}";
        }
        else if (text == "")
        {
            text = number;
        }

        if (row.IsWindows)
        {
            OpenPromptDialog(row, text, onConfirm);
            return;
        }

        // Some of them are good news.
        if (isServerCode || code is not (Prompt.RareWeather or Prompt.NoAdverts or Prompt.AllTasksDone))
        {
            GameEntry.Sound.PlayUISound(SoundId.Refuse);
        }

        // If the player taps a locked button again and again, its message is shown only once.
        if (!m_TipsToDisplay.Contains(text))
        {
            m_TipsToDisplay.Enqueue(text);
        }

        if (m_ShowTipFormCoroutine is not { IsAlive: true })
        {
            m_ShowTipFormCoroutine = Scope.Program.Run(ShowTips());
        }
    }

    private static PromptRow? FindServerPrompt(int code) =>
        GameEntry.ConfigTable.Tables.DTServerErrorCode.GetOrDefault(code) is { IsShow: true } row
            ? new PromptRow(row.KeyDesc, row.IsWindows, row.IsShowCode, row.KeyBtn, row.Btn1Jump, row.IfCloseBtn)
            : null;

    private static PromptRow? FindClientPrompt(int code) =>
        GameEntry.ConfigTable.Tables.DTClientErrorCode.GetOrDefault(code) is { IsShow: true } row
            ? new PromptRow(row.KeyDesc, row.IsWindows, row.IsShowCode, row.KeyBtn, row.Btn1Jump, row.IfCloseBtn)
            : null;

    private static void OpenPromptDialog(PromptRow row, string text, Action? onConfirm)
    {
        void OnAnswered(object? _)
        {
            if (row.Btn1Jump > 0)
            {
                ChannelListManager.Follow(row.Btn1Jump, 0, 0);
            }

            onConfirm?.Invoke();
        }

        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Title = Texts.Get("Common/Tips"),
                Message = text,
                IsNotShowBtnClose = !row.IfCloseBtn,
                ConfirmText = Texts.Get(row.KeyBtn),
                OnClickConfirm = OnAnswered,
                OnClickCancel = OnAnswered,
            }
        );
    }

    // Messages are at least a second apart.
    private IEnumerator<Wait> ShowTips()
    {
        while (m_TipsToDisplay.TryDequeue(out string? text))
        {
            TipsForm.ShowMessage(text);
            yield return Wait.Seconds(1);
        }
    }

    /// <summary>The columns that the tables of client and server errors have in common.</summary>
    private sealed record PromptRow(string KeyDesc, bool IsWindows, bool IsShowCode, string KeyBtn, int Btn1Jump, bool IfCloseBtn);
}
