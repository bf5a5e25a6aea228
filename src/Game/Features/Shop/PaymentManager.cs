namespace Vantry.Game;

/// <summary>Purchases for real money.</summary>
public sealed class PaymentManager : SingLeton<PaymentManager>
{
    /// <summary>Asks for what was paid and never arrived.</summary>
    public void C_WAIT_DELIVER_ORDER_LIST()
    {
    }

    public void Initialization(Action onComplete) => onComplete();
}
