namespace Vantry.Game;

/// <summary>A question or notice. Callbacks run before the dialog closes.</summary>
public sealed class DialogParams
{
    /// <summary>Buttons: 1 confirm, 2 cancel and confirm, 3 a third one too.</summary>
    public int Mode = 1;

    /// <summary>1 text, 2 and 3 with a picture, 4 a price against what the player has.</summary>
    public int ContentMode = 1;
    public string Title = "", Message = "", IsConsume = "", Amount = "", ItemName = "";

    /// <summary>Pictures of things in the dialog, and above it.</summary>
    public int ItemEntityID, TitleItemEntityID;

    /// <summary>The game stands still while it is open.</summary>
    public bool PauseGame;
    public bool IsNotShowBtnClose;
    public string ConfirmText = "", CancelText = "", OtherText = "";
    public Action<object?>? OnClickConfirm, OnClickCancel, OnClickOther, OnBtnClickClose;
    public string? UserData;

    /// <summary>However the player closes it, this follows.</summary>
    public Action OnClosed
    {
        init => OnClickConfirm = OnClickCancel = OnBtnClickClose = _ => value();
    }

    /// <summary>Shows a box, by default for not being asked again today.</summary>
    public Action<bool>? OnClickToggle;
    public string ToggleText = "";
}
