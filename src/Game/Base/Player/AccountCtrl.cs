using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Vantry.Game;

/// <summary>The account, and its way in over HTTP.</summary>
public sealed class AccountCtrl : SingLeton<AccountCtrl>
{
    private const int c_Maintenance = 1101020, c_MaintenancePrompt = 1001039, c_ByChannel = 4;
    private const string c_Type = "LoginTypeTog", c_Account = "IDInputFiled";
    private const string c_Anti = "AntiToggle", c_DeviceId = "DeviceId";

    private string m_Account = "", m_ChannelUid = "", m_ChannelToken = "";

    /// <summary>The server has answered this run's login; a connection that breaks now is worth to be brought back.</summary>
    public static bool IsLoginSuccess { get; private set; }

    /// <summary>Of this device and user; who plays under a name of his own is known by that.</summary>
    public static string DeviceId
    {
        get
        {
            if (DataFolder.Prefs.GetString(c_Account) is var account and not "")
            {
                return account;
            }
            string id = DataFolder.Prefs.GetString(c_DeviceId);
            if (id == "")
            {
                id = Guid.NewGuid().ToString("N");
                DataFolder.Prefs.Set(c_DeviceId, id);
            }
            return id;
        }
    }

    public int gameId { get; } = PackageConfigurationManager.Instance.GetGameId();

    /// <summary>The login's answer; its data is the player.</summary>
    public AccountInfo? info { get; private set; }

    /// <summary>How the player logs in, from 1 to 4: 4 is by the channel.</summary>
    public int Type
    {
        get => DataFolder.Prefs.GetInt(c_Type, 2);
        set
        {
            if (value is >= 1 and <= c_ByChannel)
            {
                DataFolder.Prefs.Set(c_Type, value);
            }
        }
    }

    /// <summary>Testers type a name and a password; the last name is remembered.</summary>
    public string Account
    {
        get => m_Account != "" ? m_Account : DataFolder.Prefs.GetString(c_Account);
        set => m_Account = value;
    }

    public string Password { get; set; } = "";

    /// <summary>The player's name in the channel.</summary>
    public string ChannelUid
    {
        get => m_ChannelUid != "" ? m_ChannelUid : "121";
        set => m_ChannelUid = value;
    }

    /// <summary>Not 0: this device doesn't show the notice for minors.</summary>
    public int IsOpenAnti
    {
        get => DataFolder.Settings.GetInt(c_Anti);
        set => DataFolder.Settings.Set(c_Anti, value);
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

    /// <summary>Logs in with the channel's account; false when that fails anywhere.</summary>
    public void QuickGetOpenIDToLog(Action<bool> _action) => GameEntry.QuickSDKMgr.GetCode((_, token, channelUid) =>
    {
        if (token == null)
        {
            Log.Error("获取Quickcode失败 errMsg:" + channelUid);
            HeartbeatManager.Instance.AskOnce(ShutdownType.Restart, channelUid);
            _action(false);
            return;
        }
        (m_ChannelUid, m_ChannelToken) = (channelUid, token);
        var form = new Dictionary<string, string> { ["gameId"] = $"{gameId}", ["token"] = m_ChannelToken, ["channelUid"] = ChannelUid };
        Http.Post("v1/user/getQuickUser", form, _ =>
        {
            LogOn(_action);
            GravityEngineManager.StartQuickGravityEngine(m_ChannelUid);
            GameEntry.QuickSDKMgr.InitWechat();
        }, _ => _action(false));
    });

    /// <summary>Logs in under the name and the password that a tester has typed; an account that isn't there yet is made.</summary>
    public void AccountToLog(Action<bool> _action)
    {
        m_ChannelUid = "account:" + Account;
        // The server never sees the password, and wants longer secrets.
        m_ChannelToken = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(m_ChannelUid + "\n" + Password)));
        LogOn(_action);
    }

    /// <summary>The token proves that the name in the channel is the player's.</summary>
    public void LogOn(Action<bool> _action)
    {
        Type = c_ByChannel;
        Http.Post("v1/user/login", new()
        {
            ["gameId"] = $"{gameId}", ["type"] = $"{Type}", ["version"] = GameEntry.BuiltinData.BuildInfo.GameVersion,
            ["channelUid"] = ChannelUid, ["token"] = m_ChannelToken, ["language"] = GameEntry.Localization.LanguageCode
        }, reply => OnLoggedOn(reply, _action), message =>
        {
            Log.Error("LogOn Error " + message);
            _action(false);
        });
    }

    /// <summary>Asks the player to read why the game is closed; it starts anew after that.</summary>
    public static void ShowMaintenance()
    {
        static void StartAnew()
        {
            LoadingManager.Instance.Close();
            GameEntry.Shutdown(ShutdownType.Restart);
        }
        GameEntry.SystemPrompt.ShowSystemPrompt(c_MaintenancePrompt, static () => Doors.Open(UIFormId.AnnouncementForm, (Action)StartAnew, static (form, data) =>
            GameEntry.UI.OpenUIForm(AssetUtility.GetUIFormAssetPath(form.ToString()), nameof(UIGroupId.Loading), 50, false, data)), true, "");
    }

    private void OnLoggedOn(string reply, Action<bool> _action)
    {
        IsLoginSuccess = true;
        info = JsonSerializer.Deserialize<AccountInfo>(reply);
        if (info?.code == c_Maintenance)
        {
            ShowMaintenance();
            return;
        }
        if (info?.data == null)
        {
            Log.Error("token为空，请联系服务器 == >>");
            string known = $"Error/{info?.code}";
            TipsForm.ShowMessage(GameEntry.Localization.Has(known) ? Texts.Get(known) : info?.msg ?? "");
        }
        else
        {
            GravityEngineManager.Register($"{UserId}");
        }
        _action(info?.data != null);
    }
}
