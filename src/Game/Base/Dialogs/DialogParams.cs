namespace Vantry.Game;

/// <summary>A question or notice for the player. The callbacks run before the dialog closes.</summary>
public sealed class DialogParams
{
    /// <summary>The <see cref="DialogButtons"/>.</summary>
    public int Mode = DialogButtons.Confirm;

    /// <summary>The <see cref="DialogContent"/>.</summary>
    public int ContentMode = DialogContent.Text;
    public string Title = "";
    public string Message = "";
    public string IsConsume = "";
    public string Amount = "";
    public string ItemName = "";

    /// <summary>The pictures of items in the dialog, and above it.</summary>
    public int ItemEntityID;
    public int TitleItemEntityID;

    /// <summary>Whether the game is paused while the dialog is open.</summary>
    public bool PauseGame;

    /// <summary>Whether the text names what "confirm" costs, in place of the price in the content.</summary>
    public bool HasPriceInText;
    public bool IsNotShowBtnClose;
    public string ConfirmText = "";
    public string CancelText = "";
    public string OtherText = "";
    public Action<object?>? OnClickConfirm;
    public Action<object?>? OnClickCancel;
    public Action<object?>? OnClickOther;
    public Action<object?>? OnBtnClickClose;
    public string? UserData;

    /// <summary>Called however the player closes the dialog.</summary>
    public Action OnClosed
    {
        init => OnClickConfirm = OnClickCancel = OnBtnClickClose = _ => value();
    }

    /// <summary>Adds a box to tick. Its usual text offers not to ask again today.</summary>
    public Action<bool>? OnClickToggle;
    public string ToggleText = "";
}
