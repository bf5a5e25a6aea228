namespace Vantry.Game;

public enum PaymentOutcome : byte
{
    Cancelled,
    Paid,
    Failed,
}

/// <param name="OnLeft">Called once with the player's choice.</param>
public sealed record PaymentFormParam(OrderInfo Order, Action<PaymentOutcome> OnLeft);
