namespace Vantry.Game;

/// <summary>Asks for name and identity number before the game, where the law requires it.</summary>
public sealed class AntiAddictionForm : UGuiForm
{
    private const int c_SuccessCode = 200;
    private const int c_NumberLength = 18;
    private const float c_PollingSeconds = 5;

    private InputField nameInput = null!;
    private InputField idInput = null!;
    private TextButton Confirm = null!;
    private UINode ConfirmLoading = null!;

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/RealName/Title"),
                    640,
                    560,
                    Ui.Column(
                        Ui.Row(
                                Ui.Paragraph(Texts.Get("UI/RealName/Desc"), Role.Note).Flexible(),
                                new Button("BtnTips").OnClicked(OnTips).Sized(56, 56).With(Ui.Picture("HUD/help").Stretched())
                            )
                            .Sized(0, 130),
                        new InputField(Texts.Get("UI/RealName/Name")).As(out nameInput).Sized(0, 72),
                        new InputField(Texts.Get("UI/RealName/Number")) { CharacterLimit = c_NumberLength }
                            .As(out idInput)
                            .Sized(0, 72),
                        Ui.Box(0, 4),
                        Ui.Text(Texts.Get("UI/RealName/Wait"), Role.Heading, 0.5f).As(out ConfirmLoading).Sized(0, 72),
                        Ui.Button(Texts.Get("Common/Btn/Confirm"), Theme.Go, OnVer).As(out Confirm).Sized(0, 72)
                    )
                )
                .FitHeight(220)
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        nameInput.Value = idInput.Value = "";
        bool isUnderWay = AccountCtrl.Instance.info?.data?.verifyStatus == 1;
        BtnEnable(!isUnderWay);
        if (isUnderWay)
        {
            ConSec();
        }
    }

    private static void OnTips() =>
        GameEntry.UI.OpenDialogTips(
            new DialogParams { Title = Texts.Get("UITips/LoginLoveTipsTitle"), Message = Texts.Get("UITips/LoginLoveTips") }
        );

    private void OnVer()
    {
        BtnEnable(false);
        AntiAddictionManager.OnAuthentication(nameInput.Value, idInput.Value, OnReply, () => BtnEnable(true));
    }

    private void BtnEnable(bool isFree)
    {
        Confirm.ActiveSelf = isFree;
        ConfirmLoading.ActiveSelf = !isFree;
    }

    // Asks repeatedly until the check has a result.
    private void ConSec() => WhileOpen.Delay(c_PollingSeconds, () => AntiAddictionManager.OnPollingAuther(OnReply, ConSec));

    private void OnReply(HttpResult<AntiData> reply)
    {
        if (!Available)
        {
            return;
        }

        BtnEnable(reply.data?.verifyStatus != 1);
        switch (reply)
        {
            case not { code: c_SuccessCode, data: not null }:
                GameEntry.UI.OpenDialog(new DialogParams { Title = Texts.Get("Common/Tips"), Message = reply.msg ?? "" });
                break;
            case { data: { verifyStatus: 0, userAntiAddictionStatus: 1 or 2 } }:
                Close();
                GameEntry.WebSocket.OnConnected();
                break;
            case { data: { verifyStatus: 0, userAntiAddictionStatus: 0 } data }:
                GameEntry.SystemPrompt.ShowSystemPrompt(data.messageCode, static () => GameEntry.Shutdown(ShutdownType.Quit), true, "");
                Close();
                break;
            case { data.verifyStatus: 1 }:
                ConSec();
                break;
            case { data: { verifyStatus: 2 } data }:
                GameEntry.SystemPrompt.ShowSystemPrompt(data.messageCode, true);
                break;
        }
    }
}
