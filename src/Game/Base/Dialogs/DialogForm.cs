namespace Vantry.Game;

/// <summary>The usual form for questions and notices. Its height depends on the text.</summary>
public class DialogForm : UGuiForm
{
    private const float c_Width = 620;
    private const float c_MinHeight = 330;

    private static string s_LastConfirmed = "";

    private Window m_Window = null!;
    private LinearBox m_Content = null!;
    private UINode m_TitleUIEntityAnchoring = null!;
    private Text m_MessageText = null!;
    private Text m_IsConsumeText = null!;
    private Text m_AmountText = null!;
    private Text m_ItemName = null!;
    private Check m_TodayNonTipToggle = null!;
    private TextButton m_Confirm = null!;
    private TextButton m_Cancel = null!;
    private TextButton m_Other = null!;
    private DialogParams m_Params = new();
    private bool m_IsAnswered;

    public int DialogMode => m_Params.Mode;
    public bool PauseGame => m_Params.PauseGame;
    public object? UserData => m_Params.UserData;

    private string Question => $"{m_Confirm.Offer}\n{m_Params.Amount}";

    /// <summary>The place for the picture of an item.</summary>
    protected UINode ItemParent { get; } = new("ItemParent", 136, 133);

    /// <summary>A tap beside the dialog does the same as its close button, or counts as "cancel" if that has no action.</summary>
    public override void UIMaskClose() => CloseWith(m_Params.OnBtnClickClose ?? m_Params.OnClickCancel);

    protected override UINode Build()
    {
        m_Content = Ui.Column(
            Ui.Spacer(),
            Centered(new UINode("", 90, 88).As(out m_TitleUIEntityAnchoring)),
            Ui.Paragraph("", Role.Body, 0.5f).As(out m_MessageText),
            Ui.Text("", Role.Soft, 0.5f).As(out m_IsConsumeText),
            Centered(ItemParent),
            Ui.Text("", Role.Note, 0.5f).As(out m_ItemName),
            Ui.Text("", Role.Note, 0.5f).As(out m_AmountText),
            new Check("").As(out m_TodayNonTipToggle),
            Ui.Spacer(),
            Ui.Row(
                    Ui.Button("", Theme.Calm, () => CloseWith(m_Params.OnClickCancel)).As(out m_Cancel, "BtnCancel").Flexible(),
                    Ui.Button("", Theme.Calm, () => CloseWith(m_Params.OnClickOther)).As(out m_Other, "BtnOther").Flexible(),
                    Ui.Button("", Theme.Go, Confirm).As(out m_Confirm, "BtnConfirm").Flexible()
                )
                .Sized(0, 72)
        );
        m_Window = Ui.Window("", c_Width, c_MinHeight, m_Content, () => CloseWith(m_Params.OnBtnClickClose)).AtAnchor(0.5f, 0.5f);
        m_TodayNonTipToggle.Changed += isOn => m_Params.OnClickToggle?.Invoke(isOn);
        return AnimatePanel(m_Window);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        if (userData is not DialogParams param)
        {
            Log.Warning("DialogParams is invalid.");
            return;
        }

        m_Params = param;
        m_IsAnswered = false;
        Fill(param);
        m_Window.Sized(c_Width, MathF.Max(c_MinHeight, m_Content.Measure(c_Width - 76).Y + 110));
        // Only the question that was confirmed last can still show its old price.
        if (param.ContentMode == DialogContent.Price && Question == s_LastConfirmed)
        {
            WhileOpen.OnPaid(param.ItemEntityID, UIMaskClose);
        }

        if (param.PauseGame)
        {
            Clock.TimeScale = 0;
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        bool hasPaused = m_Params.PauseGame;
        m_Params = new DialogParams();
        // The game goes on when no other dialog pauses it.
        if (hasPaused && !GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms.OfType<DialogForm>().Any(static other => other.PauseGame))
        {
            Clock.TimeScale = 1;
        }

        base.OnClose(isShutdown, userData);
    }

    protected virtual void Fill(DialogParams param)
    {
        string message = TextOrTerm(param.Message, "Common/Btn/Confirm");
        bool isPrice = param.ContentMode == DialogContent.Price;
        message = isPrice ? Texts.Get("Common/Consume") + NameOfCurrency(param) + message : message;
        FillTexts(param, TextOrTerm(param.Title, "Common/Btn/Confirm"), message);
        m_Window.CloseButton.ActiveSelf = !param.IsNotShowBtnClose;
        SetText(m_IsConsumeText, param.ContentMode is DialogContent.Picture or DialogContent.OtherPicture ? param.IsConsume : "");
        SetText(m_ItemName, isPrice ? Texts.Get("UI/DialogForm/HaveAndCost") : "");
        SetText(m_AmountText, isPrice ? PriceOf(param) : param.Amount);
        ShowPicture(m_TitleUIEntityAnchoring, param.TitleItemEntityID);
        if (isPrice)
        {
            ShowTile(param.ItemEntityID);
        }
        else
        {
            ShowPicture(ItemParent, param.ContentMode is DialogContent.Picture or DialogContent.OtherPicture ? param.ItemEntityID : 0);
        }

        m_TodayNonTipToggle.ActiveSelf = param.OnClickToggle != null;
        m_TodayNonTipToggle.Label = TextOrTerm(param.ToggleText, "UI/NoPrompts/Tips");
        m_TodayNonTipToggle.SetSilently(false);
    }

    /// <summary>Fills the parts that all dialogs have: title, message and buttons.</summary>
    protected void FillTexts(DialogParams param, string title, string message, string itemName = "")
    {
        m_Window.Title = title;
        m_MessageText.Value = message;
        SetText(m_ItemName, itemName);
        SetText(m_AmountText, "");
        SetText(m_IsConsumeText, "");
        m_TodayNonTipToggle.ActiveSelf = m_TitleUIEntityAnchoring.Parent!.ActiveSelf = false;
        ShowButton(
            m_Confirm,
            param.Mode is >= DialogButtons.Confirm and <= DialogButtons.CancelOtherConfirm,
            param.ConfirmText,
            "Common/Btn/Confirm"
        );
        m_Confirm.IsPriced = param.HasPriceInText || param.ContentMode == DialogContent.Price;
        // A price that has risen since the last purchase is still for the same.
        m_Confirm.Offer = $"{param.Title}\n{param.Message}";
        ShowButton(
            m_Cancel,
            param.Mode is DialogButtons.CancelConfirm or DialogButtons.CancelOtherConfirm,
            param.CancelText,
            "Common/Btn/Cancel"
        );
        ShowButton(m_Other, param.Mode == DialogButtons.CancelOtherConfirm, param.OtherText, "Common/Btn/Other");
    }

    protected void ShowPicture(UINode anchor, int configId)
    {
        anchor.Parent!.ActiveSelf = configId != 0;
        if (configId != 0)
        {
            WhileOpen.OpenUIEntity(configId, new UIEntityItemParam { configID = configId, parent = anchor });
        }
    }

    protected void CloseWith(Action<object?>? callback)
    {
        // What the player has just paid may arrive while the dialog is closing.
        if (m_IsAnswered)
        {
            return;
        }

        m_IsAnswered = true;
        callback?.Invoke(m_Params.UserData);
        Close();
    }

    private void ShowTile(int configId)
    {
        ItemParent.Parent!.ActiveSelf = configId != 0;
        if (configId != 0)
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonEntityUIItem,
                new CommonEntityUIItemParams
                {
                    ConfigId = configId,
                    Parent = ItemParent,
                    IsShowQualityBg = true,
                    IsClickable = true,
                    ItemTransfDeltaSize = new Vector2(100, 100),
                }
            );
        }
    }

    private void Confirm()
    {
        s_LastConfirmed = Question;
        CloseWith(m_Params.OnClickConfirm);
    }

    private static string NameOfCurrency(DialogParams param) =>
        GameEntry.ConfigTable.Tables.DTItemCurrencyDef.GetOrDefault(param.ItemEntityID)?.Name ?? "";

    private static string PriceOf(DialogParams param)
    {
        int owned = UserDataManager.Instance.GetCurrencyOrProps(param.ItemEntityID);
        bool isShort = int.TryParse(param.Amount, CultureInfo.InvariantCulture, out int needed) && owned < needed;
        return isShort ? $"<color=#{ConditionColors.Unmet}>{owned}</color>/{param.Amount}" : $"{owned}/{param.Amount}";
    }

    private static void ShowButton(TextButton button, bool isShown, string text, string term)
    {
        button.ActiveSelf = isShown;
        button.Label = TextOrTerm(text, term);
    }

    private static string TextOrTerm(string text, string term) => text != "" ? text : Texts.Get(term);

    // An empty text is hidden, so that it takes no room.
    private static void SetText(Text text, string value)
    {
        text.Value = value;
        text.ActiveSelf = value != "";
    }

    private static LinearBox Centered(UINode node)
    {
        var row = Ui.Row(node);
        row.MainAlign = Align.Center;
        return row;
    }
}
