using GameExpand;

namespace Vantry.Game;

/// <summary>Redeems a gift code.</summary>
public sealed class ExchangeCodeForm : UGuiForm
{
    private InputField m_InputField = null!;

    protected override UINode Build()
    {
        m_InputField = new InputField(Texts.Get("UI/ExchangeCode/Hint")).Named("m_InputField").Sized(0, 72).Flexible();
        m_InputField.Submitted += _ => OnBtnConfirm();
        return AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/ExchangeCode/Title"),
                    620,
                    430,
                    Ui.Column(
                        Ui.Row(Ui.Picture("HUD/code", 96), Ui.Paragraph(Texts.Get("UI/ExchangeCode/Desc"), Role.Note).Flexible())
                            .Sized(0, 112),
                        Ui.Row(
                                m_InputField,
                                Ui.Button(Texts.Get("UI/ExchangeCode/Paste"), Theme.Calm, OnBtnPaste).Named("m_BtnPaste").Sized(130, 72)
                            )
                            .Sized(0, 76),
                        Ui.Box(0, 4),
                        Ui.Button(Texts.Get("Common/Btn/Confirm"), Theme.Go, OnBtnConfirm)
                            .WithoutDoubleClick()
                            .Named("BtnConfirm")
                            .Sized(0, 72)
                    ),
                    Close
                )
                .FitHeight(220)
                .AtAnchor(0.5f, 0.5f)
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_InputField.Value = "";
    }

    private void OnBtnPaste() => m_InputField.Value = InputField.Clipboard.Get();

    private void OnBtnConfirm()
    {
        string code = m_InputField.Value.Trim();
        if (code == "")
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoGiftCode);
            return;
        }

        ExchangeMgr.Instance.C_GET_CODE_REWARD(code, OnReply);
    }

    private void OnReply(S_GET_CODE_REWARD reply)
    {
        switch (reply.Status)
        {
            case GiftCodeResult.Redeemed:
                RewardInfoManager.OpenRewardInfo(reply.Resource, Close);
                break;
            case GiftCodeResult.Void or GiftCodeResult.Repeated:
                m_InputField.Value = "";
                TipsForm.ShowMessage(Texts.Get(reply.Status == GiftCodeResult.Void ? "Tips/RedeemCode/Void" : "Tips/RedeemCode/Repeat"));
                break;
        }
    }
}
