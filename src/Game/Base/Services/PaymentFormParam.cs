namespace Vantry.Game;

public enum PaymentOutcome : byte
{
    Cancelled,
    Paid,
    Failed
}

/// <param name="OnLeft">Hears once what the player chose.</param>
public sealed record PaymentFormParam(OrderInfo Order, Action<PaymentOutcome> OnLeft);
