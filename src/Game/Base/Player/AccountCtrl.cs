using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vantry.Game;

/// <summary>The player's account, and the login over HTTP.</summary>
public sealed class AccountCtrl : SingLeton<AccountCtrl>
{
    private const string c_Type = "LoginTypeTog";

    /// <summary>Under which name the last account is kept. The fields for it have this name, too.</summary>
    public const string LastAccount = "IDInputFiled";
    private const string c_AntiAddiction = "AntiToggle";
    private const string c_DeviceId = "DeviceId";

    private string m_Account = "";
    private string m_ChannelUid = "";
    private string m_ChannelToken = "";

    /// <summary>Whether the server has answered the login since the start. A connection that breaks afterwards is restored.</summary>
    public static bool IsLoginSuccess { get; private set; }

    /// <summary>The id of this device, or the name under which a tester has logged in.</summary>
    public static string DeviceId
    {
        get
        {
            string account = DataFolder.Preferences.GetString(LastAccount);
            if (account != "")
            {
                return account;
            }

            string id = DataFolder.Preferences.GetString(c_DeviceId);
            if (id == "")
            {
                id = Guid.NewGuid().ToString("N");
                DataFolder.Preferences.Set(c_DeviceId, id);
            }

            return id;
        }
    }

    public int gameId { get; } = PackageConfigurationManager.Instance.GetGameId();

    /// <summary>The answer to the login, with the player's data.</summary>
    public AccountInfo? info { get; private set; }

    /// <summary>The kind of login, from 1 to 4; 4 is the login through the channel.</summary>
    public int Type
    {
        get => DataFolder.Preferences.GetInt(c_Type, LoginKind.Password);
        set
        {
            if (value is >= LoginKind.Device and <= LoginKind.Channel)
            {
                DataFolder.Preferences.Set(c_Type, value);
            }
        }
    }

    /// <summary>The name that a tester has typed, or the last one that was used.</summary>
    public string Account
    {
        get => m_Account != "" ? m_Account : DataFolder.Preferences.GetString(LastAccount);
        set => m_Account = value;
    }

    public string Password { get; set; } = "";

    /// <summary>The player's id in the channel.</summary>
    public string ChannelUid
    {
        get => m_ChannelUid != "" ? m_ChannelUid : "121";
        set => m_ChannelUid = value;
    }

    /// <summary>Other than 0 if this device doesn't show the notice for minors.</summary>
    public int IsOpenAnti
    {
        get => DataFolder.Settings.GetInt(c_AntiAddiction);
        set => DataFolder.Settings.Set(c_AntiAddiction, value);
    }

    public string Token => info?.data?.token ?? "";
    public int UserId => info?.data?.userId ?? 0;
    public bool IsOpenGM => info?.data?.funcTag is { IsOpenGM: not 0 };
    public bool IsInternal => info?.data?.funcTag is { IsInternal: not 0 };

    public static string GetHttpUrl(int toggleindex) => PackageConfigurationManager.Instance.GetHttpUrl(toggleindex);

    public static string GetAddress(int toggleindex) => PackageConfigurationManager.Instance.GetSocketUrl(toggleindex) + "ws/";

    public override void Dispose()
    {
        IsLoginSuccess = false;
        base.Dispose();
    }

    /// <summary>Logs in with the channel's account. The callback gets whether that was successful.</summary>
    public void QuickGetOpenIDToLog(Action<bool> _action) =>
        GameEntry.QuickSDKMgr.GetCode(
            (_, token, channelUid) =>
            {
                if (token == null)
                {
                    Log.Error("获取Quickcode失败 errMsg:" + channelUid);
                    HeartbeatManager.Instance.ShowShutdownDialog(ShutdownType.Restart, channelUid);
                    _action(false);
                    return;
                }

                m_ChannelUid = channelUid;
                m_ChannelToken = token;
                var form = new Dictionary<string, string>
                {
                    ["gameId"] = $"{gameId}",
                    ["token"] = m_ChannelToken,
                    ["channelUid"] = ChannelUid,
                };
                Http.Post(
                    "v1/user/getQuickUser",
                    form,
                    _ =>
                    {
                        LogOn(_action);
                        GravityEngineManager.StartQuickGravityEngine(m_ChannelUid);
                        GameEntry.QuickSDKMgr.InitWechat();
                    },
                    _ => _action(false)
                );
            }
        );

    /// <summary>Logs in with the name and password that a tester has typed. A new account is created if the name isn't known.</summary>
    public void LoginWithPassword(Action<bool> _action)
    {
        m_ChannelUid = "account:" + Account;
        // The server expects a long secret, and must not see the password.
        m_ChannelToken = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(m_ChannelUid + "\n" + Password)));
        LogOn(_action);
        // The login itself counts as one through the channel. Whatever comes of it, the next start offers the name again.
        Type = LoginKind.Password;
    }

    /// <summary>Logs in at the game server. The channel's token proves who the player is.</summary>
    public void LogOn(Action<bool> _action)
    {
        Type = LoginKind.Channel;
        Http.Post(
            "v1/user/login",
            new()
            {
                ["gameId"] = $"{gameId}",
                ["type"] = $"{Type}",
                ["version"] = GameEntry.BuiltinData.BuildInfo.GameVersion,
                ["channelUid"] = ChannelUid,
                ["token"] = m_ChannelToken,
                ["language"] = GameEntry.Localization.LanguageCode,
            },
            reply => OnLoggedOn(reply, _action),
            message =>
            {
                Log.Error("LogOn Error " + message);
                _action(false);
            }
        );
    }

    /// <summary>Tells the player that the game is closed and why, and restarts it afterwards.</summary>
    public static void ShowMaintenance() => GameEntry.SystemPrompt.ShowSystemPrompt(Refusal.Repairs, ShowMaintenanceReason, true, "");

    /// <summary>Shows why the game is closed, and restarts it afterwards.</summary>
    internal static void ShowMaintenanceReason()
    {
        static void StartAnew()
        {
            LoadingManager.Instance.Close();
            GameEntry.Shutdown(ShutdownType.Restart);
        }

        FormOpeners.Open(
            UIFormId.AnnouncementForm,
            (Action)StartAnew,
            static (form, data) =>
                GameEntry.UI.OpenUIForm(
                    AssetUtility.GetUIFormAssetPath(form.ToString()),
                    nameof(UIGroupId.Loading),
                    50,
                    pauseCoveredUIForm: false,
                    data
                )
        );
    }

    private void OnLoggedOn(string reply, Action<bool> _action)
    {
        IsLoginSuccess = true;
        info = JsonSerializer.Deserialize<AccountInfo>(reply);
        if (info?.code == Refusal.Closed)
        {
            ShowMaintenance();
            return;
        }

        if (info?.data == null)
        {
            Log.Error("token为空，请联系服务器 == >>");
            string reason = GetLoginError();
            if (GameEntry.BuiltinData.AsksWhoPlays)
            {
                // The form for testers is still open, so they can try again.
                TipsForm.ShowMessage(reason);
            }
            else
            {
                HeartbeatManager.Instance.ShowShutdownDialog(ShutdownType.Restart, reason);
            }
        }
        else
        {
            GravityEngineManager.Register($"{UserId}");
        }

        _action(info?.data != null);
    }

    private string GetLoginError()
    {
        string term = $"Error/{info?.code}";
        return GameEntry.Localization.Has(term) ? Texts.Get(term) : info?.msg ?? "";
    }
}
