namespace Vantry.Game;

/// <summary>A question or notice for the player. The callbacks run before the dialog closes.</summary>
public sealed class DialogParams
{
    /// <summary>The buttons: 1 for "confirm", 2 for "cancel" and "confirm", 3 for these and a third one.</summary>
    public int Mode = 1;

    /// <summary>The content: 1 for a text, 2 or 3 for one with a picture, 4 for a price.</summary>
    public int ContentMode = 1;
    public string Title = "", Message = "", IsConsume = "", Amount = "", ItemName = "";

    /// <summary>The pictures of items in the dialog, and above it.</summary>
    public int ItemEntityID, TitleItemEntityID;

    /// <summary>Whether the game is paused while the dialog is open.</summary>
    public bool PauseGame;

    /// <summary>Whether the text names what "confirm" costs, in place of the price in the content.</summary>
    public bool HasPriceInText;
    public bool IsNotShowBtnClose;
    public string ConfirmText = "", CancelText = "", OtherText = "";
    public Action<object?>? OnClickConfirm, OnClickCancel, OnClickOther, OnBtnClickClose;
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
