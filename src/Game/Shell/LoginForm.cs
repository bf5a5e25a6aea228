/*
 * Collects the way of logging in, the name and the password, and hands them to AccountCtrl. Build
 * wires the controls so that a change is written at once to the account or the guide, and OnOpen
 * fills the controls from that same state. OnBtnLogin asks for the general information first, then
 * logs on, then lets LoginManager continue. The form closes itself when the socket connects, not
 * yet when the account is accepted.
 */
namespace Vantry.Game;

/// <summary>Lets testers choose the server, and log in with any name. Shown if the program was started with <c>--login</c>.</summary>
public sealed class LoginForm : UGuiForm
{
    /// <summary>
    /// LoginManager compares IsOpenAnti with 0 to decide about the notice, so these values must
    /// stay in step with it.
    /// </summary>
    private const int c_NoticeShown = 0;
    private const int c_NoticeHidden = 1;
    /// <summary>
    /// The name of the enum member is the key in the stored settings, so renaming the member
    /// changes which entry is removed.
    /// </summary>
    private const string c_SeenLand = nameof(UIFormId.LandparcelGiftForm);

    private Switch m_toggleType = null!;
    private Switch AntiToggle = null!;
    private Switch GMToggle = null!;
    private InputField IDInputFiled = null!;
    private InputField PasswordInputFiled = null!;
    private ServerChoice m_ObjServerPart = null!;
    private TextButton m_BtnLogin = null!;
    private Text m_TxtVersion = null!;
    /// <summary>
    /// True from a login attempt until it fails or the form is opened again, so that a second tap
    /// or Enter can't start another.
    /// </summary>
    private bool m_IsClickBtn;

    private static AccountCtrl Account => AccountCtrl.Instance;

    protected override UINode Build()
    {
        IDInputFiled = new InputField(Texts.Get("UI/Login/Account")).Named(AccountCtrl.LastAccount).Sized(0, 70);
        IDInputFiled.Changed += text =>
        {
            // An emptied field leaves the last name in place, both in the account and in the
            // preferences, so the next opening offers it again.
            if (text != "")
            {
                Account.Account = text;
                DataFolder.Preferences.Set(AccountCtrl.LastAccount, text);
            }

            CheckLoginBtnStatus();
        };
        PasswordInputFiled = new InputField(Texts.Get("UI/Login/Password")) { IsPassword = true }
            .Named("PasswordInputFiled")
            .Sized(0, 70);
        PasswordInputFiled.Changed += text =>
        {
            Account.Password = text;
            CheckLoginBtnStatus();
        };
        IDInputFiled.Submitted += _ => OnBtnLogin();
        PasswordInputFiled.Submitted += _ => OnBtnLogin();
        m_toggleType = new Switch().Named("m_toggleType");
        m_toggleType.Changed += isOn =>
        {
            Account.Type = isOn ? LoginKind.Password : LoginKind.Device;
            CheckLoginBtnStatus();
        };
        AntiToggle = new Switch().Named("AntiToggle");
        AntiToggle.Changed += static isOn => Account.IsOpenAnti = isOn ? c_NoticeShown : c_NoticeHidden;
        GMToggle = new Switch().Named("GMToggle");
        GMToggle.Changed += static isOn => GuideManager.Instance.closeGuide = isOn;
        return Ui.Window(
                Texts.Get("UI/Login/Title"),
                660,
                760,
                Ui.Column(
                    new ServerChoice().As(out m_ObjServerPart),
                    Row("UI/Login/ByName", m_toggleType),
                    IDInputFiled,
                    PasswordInputFiled,
                    Row("UI/Login/Minors", AntiToggle),
                    Row("UI/Login/NoGuide", GMToggle),
                    Ui.Button(Texts.Get("UI/Login/ForgetLand"), Theme.Calm, ClearPlayPref).Named(nameof(ClearPlayPref)).Sized(0, 62),
                    Ui.Button(Texts.Get("UI/Login/Enter"), Theme.Go, OnBtnLogin).As(out m_BtnLogin).Sized(0, 76),
                    Ui.Text("", Role.Tiny, 0.5f).As(out m_TxtVersion)
                )
            )
            .FitHeight(300)
            .AtAnchor(0.5f, 0.5f);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        WhileOpen.Subscribe<WebSocketConnectSuccessEventArgs>(_ =>
        {
            Close();
            LoadingManager.Instance.LoadingShow();
        });
        LoadingManager.Instance.Close();
        GameEntry.BuiltinData.GetGameEntranceForm().ActiveSelf = false;
        m_TxtVersion.Value = Texts.Get("Common/Version", PackageConfigurationManager.Instance.GetVer_Ex());
        m_ObjServerPart.ActiveSelf = PackageConfigurationManager.Instance.GetIsOpenTestView();
        m_ObjServerPart.Refresh();
        // Set silently, since the values come from the very state that the Changed handlers would
        // write to.
        m_toggleType.SetSilently(Account.Type == LoginKind.Password);
        AntiToggle.SetSilently(Account.IsOpenAnti == c_NoticeShown);
        GMToggle.SetSilently(GuideManager.Instance.closeGuide);
        IDInputFiled.Value = DataFolder.Preferences.GetString(AccountCtrl.LastAccount);
        PasswordInputFiled.Value = "";
        m_IsClickBtn = false;
        CheckLoginBtnStatus();
    }

    private static Surface Row(string term, Switch toggle) => Ui.CardRow(70, Ui.Text(Texts.Get(term)).Flexible(), toggle);

    // Offers of land open by themselves again after this.
    private static void ClearPlayPref() => DataFolder.Settings.Remove(c_SeenLand);

    // The fields for name and password are only needed for a login by name.
    private void CheckLoginBtnStatus()
    {
        bool isByName = m_toggleType.IsOn;
        IDInputFiled.ActiveSelf = PasswordInputFiled.ActiveSelf = isByName;
        // A device login needs no input. By name, a filled name with an empty password gives false
        // || true && false, so the button stays off.
        m_BtnLogin.IsEnabled = !isByName || IDInputFiled.Value != "" && PasswordInputFiled.Value != "";
    }

    private void OnBtnLogin()
    {
        // Enter in either field comes here without the button, so the button's state is checked as
        // well.
        if (m_IsClickBtn || !m_BtnLogin.IsEnabled)
        {
            return;
        }

        m_IsClickBtn = true;
        // Chosen before the request, so flipping the switch while it runs doesn't change the way
        // of logging in.
        Action<Action<bool>> logOn = m_toggleType.IsOn ? Account.LoginWithPassword : Account.QuickGetOpenIDToLog;
        GeneralInformationManager.Instance.RequestGeneral(() =>
            logOn(isIn =>
            {
                if (isIn)
                {
                    LoginManager.ContinueLogin(true);
                }
                else
                {
                    // ContinueLogin(false) would lead to the restart dialog. Clearing the flag
                    // instead lets the tester correct the input and try again.
                    m_IsClickBtn = false;
                }
            })
        );
    }
}
