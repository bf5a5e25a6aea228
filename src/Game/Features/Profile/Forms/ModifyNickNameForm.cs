namespace Vantry.Game;

/// <summary>Changes the player's name. The first changes are free.</summary>
public sealed class ModifyNickNameForm : UGuiForm
{
    private Window m_Window = null!;
    private InputField m_InputField = null!;
    private UINode m_Price = null!;
    private Text m_TxtPrice = null!;

    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static int CharLimitCount => Tables.DTGlobalConstant.Data.MaxNameLength;
    private static int Price => ProfileRules.PriceOfName(Tables, UserDataManager.Instance.GetNickNameModifyCount());

    protected override UINode Build()
    {
        var price = Ui.Row(Ui.Picture(CurrencyType.Diamond.Picture, 40), Ui.Text("", Role.Note).As(out m_TxtPrice)).Sized(0, 44);
        price.MainAlign = Align.Center;
        m_Price = price;
        var dice = new Button("BtnRandomName").OnClicked(RandomNameBtnOnClick).Sized(68, 68).With(Ui.Picture("UserInfo/dice").Stretched());
        m_Window = Ui.Window(
            " ",
            620,
            360,
            Ui.Column(
                Ui.Spacer(),
                Ui.Row(
                        new InputField(Texts.Get("UI/ModifyName/Tip")) { CharacterLimit = CharLimitCount }
                            .As(out m_InputField)
                            .Sized(0, 68)
                            .Flexible(),
                        dice
                    )
                    .Sized(0, 72),
                price,
                Ui.Spacer(),
                Ui.Button(Texts.Get("Common/Btn/Confirm"), Theme.Go, OnBtnConfirm).Named("BtnConfirm").Sized(0, 72)
            ),
            Close
        );
        m_InputField.Changed += OnInputFieldValueChanged;
        m_InputField.Submitted += _ => OnBtnConfirm();
        return AnimatePanel(m_Window.AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var player = UserDataManager.Instance;
        m_Window.Title = Texts.Get(player.GetNickName() == "" ? "UI/ModifyName/First" : "UI/ModifyName/Title");
        m_Window.CloseButton.ActiveSelf = userData is not false;
        m_Price.ActiveSelf = Price > 0;
        m_TxtPrice.Value = Texts.Get("UI/ModifyName/Consume", Tables.DTGlobalConstant.Data.ChangeName);
        m_InputField.Suggest(player.GetNickNameModifyCount() < 1 ? RandomName() : player.GetNickName());
    }

    // In Korean the two halves are separated by a space, which names can't contain.
    private static string RandomName()
    {
        string first = PickRandom(Tables.DTANickName.DataList).WordA;
        string second = PickRandom(Tables.DTBNickName.DataList).WordB;
        return string.Concat((Texts.Get(first) + Texts.Get(second)).Where(ProfileRules.IsNameLetter));
    }

    private static T PickRandom<T>(IReadOnlyList<T> rows) => rows[Random.Shared.Next(rows.Count)];

    private void RandomNameBtnOnClick() => m_InputField.Suggest(RandomName());

    private void OnInputFieldValueChanged(string text)
    {
        string allowed = string.Concat(text.Where(ProfileRules.IsNameLetter));
        if (allowed != text)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.UnwantedWord);
            m_InputField.Value = allowed;
        }
    }

    private void OnBtnConfirm()
    {
        string name = m_InputField.Value;
        if (name == "")
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NullName"));
        }
        else if (name.Length > CharLimitCount)
        {
            TipsForm.ShowMessage(Texts.Get("UI/ModifyName/NameMaxCount", CharLimitCount));
        }
        else if (name == UserDataManager.Instance.GetNickName())
        {
            // The name is unchanged, so there is nothing to pay.
            Close();
        }
        else if (UserDataManager.Instance.GetDiamond() < Price)
        {
            GameEntry.UI.OpenItemAccessForm((int)CurrencyType.Diamond);
        }
        else
        {
            SensitiveWords.Instance.AsyncSensitiveCheck(name, isGood => OnChecked(name, isGood));
        }
    }

    private void OnChecked(string name, bool isGood)
    {
        if (!Available)
        {
            return;
        }

        if (!isGood)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.UnwantedWord);
        }
        else if (Price == 0)
        {
            Rename(name);
        }
        // Enter may have been pressed again before the dialog opened.
        else if (!GameEntry.UI.IsOpenOrLoading(UIFormId.DialogForm))
        {
            string title = Texts.Get("UI/ModifyName/Title");
            GameEntry.UI.OpenDialog(
                new DialogParams
                {
                    ContentMode = DialogContent.Price,
                    Title = title,
                    Message = Texts.Get("UI/ModifyName/Ask", title),
                    Amount = Price.ToString(CultureInfo.InvariantCulture),
                    ItemEntityID = (int)CurrencyType.Diamond,
                    OnClickConfirm = _ => Rename(name),
                }
            );
        }
    }

    private void Rename(string name)
    {
        if (Available)
        {
            UserDataManager.Instance.C_UPDATE_NICK_NAME(name);
            Close();
        }
    }
}
