/*
 * Asks the player how a simulated payment ends and reports the answer to whoever opened the form.
 * OnOpen shows the product, its contents and the amount of the order. Each button ends in Close,
 * and OnClose then hands m_Outcome to the OnLeft callback.
 */
namespace Vantry.Game;

/// <summary>The simulated payment: the player chooses how it ends.</summary>
public sealed class PaymentForm : UGuiForm
{
    private const float c_ThingSize = 84;
    private const int c_MaxThings = 6;

    private Text m_TxtMessage = null!;
    private LinearBox m_Things = null!;
    private TextButton m_BtnPay = null!;
    private PaymentFormParam? m_Param;
    private PaymentOutcome m_Outcome;

    /// <summary>Only buttons close the form. A hasty second tap on a price would otherwise cancel the payment.</summary>
    public override void UIMaskClose() { }

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/Payment/Title"),
                    620,
                    580,
                    Ui.Column(
                        Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtMessage),
                        Ui.Row().As(out m_Things).Sized(0, c_ThingSize),
                        Ui.Button(Texts.Get("UI/Payment/Pay"), Theme.Go, () => Leave(PaymentOutcome.Paid))
                            .Costly()
                            .As(out m_BtnPay, "BtnPay")
                            .Sized(0, 76),
                        Ui.Row(
                                Ui.Button(Texts.Get("UI/Payment/Fail"), Theme.Calm, () => Leave(PaymentOutcome.Failed))
                                    .Named("BtnFail")
                                    .Flexible(),
                                Ui.Button(Texts.Get("Common/Btn/Cancel"), Theme.Stop, Close).Named("BtnCancel").Flexible()
                            )
                            .Sized(0, 66)
                    ),
                    Close
                )
                .FitHeight(300)
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (PaymentFormParam)userData!;
        // Cancelled is the preset, so the cancel button and the window's own close button need
        // only call Close. Resetting it here also keeps the outcome of an earlier payment from
        // being reported again.
        m_Outcome = PaymentOutcome.Cancelled;
        m_BtnPay.Offer = m_Param.Order.goodsID;
        m_Things.DestroyChildren();
        m_Things.MainAlign = Align.Center;
        var product = GameEntry.ConfigTable.Tables.DTProduct[int.Parse(m_Param.Order.goodsID, CultureInfo.InvariantCulture)];
        // The row holds at most six gifts, 6 * 84 = 504 wide before gaps, so a larger pack shows
        // only its first six. The row is hidden if there are none.
        ShopManager.Instance.GainsOf(product).Take(c_MaxThings).ToList().ForEach(gain => m_Things.Add(UIExtension.Gift(gain, c_ThingSize)));
        m_Things.ActiveSelf = m_Things.Children.Count > 0;
        // The format drops trailing zeros: 6.00 reads "6" and 6.50 reads "6.5".
        m_TxtMessage.Value = Texts.Get(
            "UI/Payment/Message",
            Texts.Get(product.KeyName),
            m_Param.Order.amount.ToString("0.##", CultureInfo.InvariantCulture)
        );
    }

    /// <summary>
    /// Reports after the base class has closed the form. On shutdown nothing is reported, so the
    /// callback doesn't run while the game is being torn down.
    /// </summary>
    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        if (!isShutdown)
        {
            m_Param!.OnLeft(m_Outcome);
        }
    }

    /// <summary>
    /// The outcome must be set before Close, since OnClose reads it.
    /// </summary>
    private void Leave(PaymentOutcome outcome)
    {
        m_Outcome = outcome;
        Close();
    }
}
