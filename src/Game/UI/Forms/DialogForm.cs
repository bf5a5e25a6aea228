/*
 * Asks or tells the player something in a window that is filled from a DialogParams. OnOpen keeps
 * the parameters in m_Params and sets up the controls made by Build; the buttons read that field
 * when clicked, so the same controls serve one question after another. Answers go through Answer,
 * which runs the callback and then closes. OnClose drops the parameters and restarts the clock if
 * no other dialog still holds it. The derived forms share all this, and DialogTipsForm adjusts the
 * parameters beforehand.
 */
namespace Vantry.Game;

/// <summary>A question or notice. Callbacks run before the dialog closes.</summary>
public sealed class DialogParams
{
    /// <summary>Buttons: 1 confirm, 2 cancel and confirm, 3 a third one too.</summary>
    public int Mode = 1;

    /// <summary>1 text, 2 and 3 with a picture, 4 a price against what the player has.</summary>
    public int ContentMode = 1;
    public string Title = "", Message = "", IsConsume = "", Amount = "", ItemName = "";
    public int ItemEntityID, TitleItemEntityID;

    /// <summary>The game stands still while it is open.</summary>
    public bool PauseGame;
    public bool IsNotShowBtnClose;
    public string ConfirmText = "", CancelText = "", OtherText = "";
    public Action<object?>? OnClickConfirm, OnClickCancel, OnClickOther, OnBtnClickClose;
    /// <summary>
    /// Handed to whichever callback answers; null if the caller set nothing.
    /// </summary>
    public string? UserData;

    /// <summary>However the player closes it, this follows.</summary>
    public Action OnClosed
    {
        // Covers confirm, cancel and the close button, but not OnClickOther. In an initializer the
        // order counts: a callback assigned after this one replaces it.
        init => OnClickConfirm = OnClickCancel = OnBtnClickClose = _ => value();
    }

    /// <summary>Shows a box for not being asked again today.</summary>
    public Action<bool>? OnClickToggle;
}

/// <summary>The common dialog. It is as high as what it says.</summary>
public class DialogForm : UGuiForm
{
    private const float c_Width = 620;

    private Window m_Window = null!;
    private Text m_MessageText = null!, m_AmountText = null!, m_ItemName = null!;
    private UINode m_ContentUIEntityAnchoring = null!, m_Picture = null!;
    private Check m_TodayNonTipToggle = null!;
    private FaceButton m_Confirm = null!, m_Cancel = null!, m_Other = null!;
    /// <summary>
    /// Starts as an empty object and is never null, because the handlers and the pause check of
    /// other dialogs read it without a test.
    /// </summary>
    private DialogParams m_Params = new();

    protected override UINode Build()
    {
        m_Picture = Ui.Box(0, 176, Ui.Column(
            Ui.Box(136, 133).As(out m_ContentUIEntityAnchoring), Ui.Text("", Role.Note, 0.5f).As(out m_ItemName), Ui.Text("", Role.Note, 0.5f).As(out m_AmountText)).Over());
        var content = Ui.Column(
            Ui.Spacer(),
            Ui.Paragraph("", Role.Body, 0.5f).As(out m_MessageText),
            m_Picture,
            new Check(Texts.Get("UI/NoPrompts/Tips")).As(out m_TodayNonTipToggle),
            Ui.Spacer(),
            Ui.Row(
                Ui.Button("", Theme.Calm, () => Answer(m_Params.OnClickCancel)).As(out m_Cancel, "BtnCancel").Growing(),
                Ui.Button("", Theme.Calm, () => Answer(m_Params.OnClickOther)).As(out m_Other, "BtnOther").Growing(),
                Ui.Button("", Theme.Go, () => Answer(m_Params.OnClickConfirm)).As(out m_Confirm, "BtnConfirm").Growing()).Sized(0, 72));
        m_Window = Ui.Window("", c_Width, 420, content, () => Answer(m_Params.OnBtnClickClose)).At(0.5f, 0.5f);
        // Reports at the moment the box changes, before any button is pressed.
        m_TodayNonTipToggle.Changed += isOn => m_Params.OnClickToggle?.Invoke(isOn);
        return PopUp(m_Window);
    }

    /// <summary>
    /// Counts as cancelling even in mode 1, where no cancel button is shown.
    /// </summary>
    public override void UIMaskClose() => Answer(m_Params.OnClickCancel);

    protected override void OnOpen(object? userData)
    {
        // Wrong or missing user data still opens a dialog, empty but with a confirm button, so the
        // player can leave it.
        if (userData is not DialogParams param)
        {
            Log.Warning("DialogParams is invalid.");
            param = new DialogParams();
        }
        m_Params = param;
        m_Window.Title = param.Title != "" ? param.Title : Texts.Get("Common/Tips");
        m_Window.CloseButton.ActiveSelf = !param.IsNotShowBtnClose;
        // Content mode 4 puts the word for spending and the item's name before the message.
        m_MessageText.Value = param.ContentMode == 4
            ? Texts.Get("Common/Consume") + GameEntry.ConfigTable.Tables.GetItemName(param.ItemEntityID) + param.Message
            : param.Message;
        ShowButton(m_Confirm, true, param.ConfirmText, "Common/Btn/Confirm");
        ShowButton(m_Cancel, param.Mode >= 2, param.CancelText, "Common/Btn/Cancel");
        ShowButton(m_Other, param.Mode >= 3, param.OtherText, "Common/Btn/Other");
        m_TodayNonTipToggle.ActiveSelf = param.OnClickToggle != null;
        // Set silently, since a reset is no answer of the player and must not reach OnClickToggle.
        m_TodayNonTipToggle.SetSilently(false);
        ShowItem(param);
        // Needs the message and ShowItem done before it, as it measures the one and asks whether
        // the other is visible. A text 100 high with a picture and no box gives 210 + 100 + 190 =
        // 500; a text of 40 alone gives 250, which is raised to 330.
        float height = 210 + m_MessageText.Measure(c_Width - 76).Y + (m_Picture.ActiveSelf ? 190 : 0) + (param.OnClickToggle != null ? 50 : 0);
        m_Window.SizeDelta = m_Window.Preferred = new Vector2(c_Width, MathF.Max(330, height));
        if (param.PauseGame)
        {
            Clock.Speed = 0;
        }
        base.OnOpen(userData);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        bool hasPaused = m_Params.PauseGame;
        // Replaced before the search below, or this dialog, if still listed in the group, would
        // count itself as pausing and the clock would stay at 0.
        m_Params = new DialogParams();
        // The last of several starts the game again, whichever that is.
        if (hasPaused && !GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms.OfType<DialogForm>().Any(static other => other.m_Params.PauseGame))
        {
            Clock.Speed = 1;
        }
        base.OnClose(isShutdown, userData);
    }

    private static void ShowButton(FaceButton button, bool isShown, string text, string term)
    {
        button.ActiveSelf = isShown;
        button.Label = text != "" ? text : Texts.Get(term);
    }

    private void ShowItem(DialogParams param)
    {
        m_Picture.ActiveSelf = param.ItemEntityID != 0;
        (m_ItemName.Value, m_AmountText.Value) = (param.ItemName, param.ContentMode == 4 ? "" : param.Amount);
        if (param.ItemEntityID == 0)
        {
            return;
        }
        WhileOpen.OpenUISubView(UISubViewId.CommonEntityUIItem, new CommonEntityUIItemParams
        {
            ConfigId = param.ItemEntityID, Parent = m_ContentUIEntityAnchoring, IsShowQualityBg = true, ItemTransfDeltaSize = new Vector2(120, 117)
        });
        // In this mode Amount is a price: with 30 owned and 50 needed the line reads 30/50, the 30
        // in red. An amount that is no whole number leaves the line empty.
        if (param.ContentMode == 4 && int.TryParse(param.Amount, CultureInfo.InvariantCulture, out int needed))
        {
            int owned = UserDataManager.Instance.GetCurrencyOrProps(param.ItemEntityID);
            m_AmountText.Value = owned < needed ? $"<color=#F55F46>{owned}</color>/{needed}" : $"{owned}/{needed}";
        }
    }

    private void Answer(Action<object?>? callback)
    {
        // Must come before Close, because OnClose replaces m_Params and its UserData with it. A
        // callback that throws leaves the dialog open.
        callback?.Invoke(m_Params.UserData);
        Close();
    }
}

/// <summary>A dialog about one thing.</summary>
public sealed class DialogImageForm : DialogForm;

/// <summary>A notice; its one button is its closing.</summary>
public sealed class DialogTipsForm : DialogForm
{
    protected override void OnOpen(object? userData)
    {
        // The close callback moves to the confirm button, and cancelling by the mask calls
        // nothing. This changes the caller's own object, so parameters that are used again keep
        // these values. It has to happen before the base fills the window.
        if (userData is DialogParams param)
        {
            (param.Mode, param.IsNotShowBtnClose, param.OnClickConfirm, param.OnClickCancel) = (1, true, param.OnBtnClickClose, null);
        }
        base.OnOpen(userData);
    }
}
