namespace Vantry.Game;

/// <summary>A till without money: the player says how the payment ends.</summary>
public sealed class PaymentForm : UGuiForm
{
    private Text m_TxtMessage = null!;
    private PaymentFormParam? m_Param;
    private PaymentOutcome m_Outcome;

    protected override UINode Build() => PopUp(Ui.Window(Texts.Get("UI/Payment/Title"), 620, 480, Ui.Column(
        Ui.Spacer(),
        Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtMessage),
        Ui.Spacer(),
        Ui.Button(Texts.Get("UI/Payment/Pay"), Theme.Go, () => Leave(PaymentOutcome.Paid)).Named("BtnPay").Sized(0, 76),
        Ui.Row(Ui.Button(Texts.Get("UI/Payment/Fail"), Theme.Calm, () => Leave(PaymentOutcome.Failed)).Named("BtnFail").Growing(),
            Ui.Button(Texts.Get("UI/Payment/Cancel"), Theme.Stop, Close).Named("BtnCancel").Growing()).Sized(0, 66)), Close).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (PaymentFormParam)userData!;
        m_Outcome = PaymentOutcome.Cancelled;
        m_TxtMessage.Value = Texts.Get("UI/Payment/Message", m_Param.Order.goodsName, m_Param.Order.amount.ToString("0.##", CultureInfo.InvariantCulture));
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        if (!isShutdown)
        {
            m_Param!.OnLeft(m_Outcome);
        }
    }

    private void Leave(PaymentOutcome outcome)
    {
        m_Outcome = outcome;
        Close();
    }
}
