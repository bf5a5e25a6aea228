namespace Vantry.Game;

/// <summary>Purchases for real money.</summary>
public sealed class PaymentManager : SingLeton<PaymentManager>
{
    public void Initialization(Action onComplete) => onComplete();
}
