namespace Vantry.Game;

/// <summary>The buttons of a dialog.</summary>
public static class DialogButtons
{
    public const int Confirm = 1;
    public const int CancelConfirm = 2;

    /// <summary>These two and a third one.</summary>
    public const int CancelOtherConfirm = 3;
}

/// <summary>What a dialog shows below its message.</summary>
public static class DialogContent
{
    public const int Text = 1;

    /// <summary>A picture with its amount. Both numbers mean the same.</summary>
    public const int Picture = 2;
    public const int OtherPicture = 3;
    public const int Price = 4;
}
