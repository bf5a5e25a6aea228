using System.Text.Json;

namespace Vantry.Game;

/// <summary>The account, and its way in over HTTP.</summary>
public sealed class AccountCtrl : SingLeton<AccountCtrl>
{
    private const int c_Maintenance = 1101020, c_MaintenancePrompt = 1001039;

    /// <summary>The server has answered this run's login; a connection that breaks now is worth to be brought back.</summary>
    public static bool IsLoginSuccess { get; private set; }

    /// <summary>Of this device and user.</summary>
    public static string DeviceId
    {
        get
        {
            string id = DataFolder.Prefs.GetString("DeviceId");
            if (id == "")
            {
                id = Guid.NewGuid().ToString("N");
                DataFolder.Prefs.Set("DeviceId", id);
            }
            return id;
        }
    }

    public int gameId { get; } = PackageConfigurationManager.Instance.GetGameId();

    /// <summary>The login's answer; its data is the player.</summary>
    public AccountInfo? info { get; private set; }

    /// <summary>How the player logs in: 4 is by the channel.</summary>
    public int Type => 4;
    public string Token => info?.data?.token ?? "";
    public int UserId => info?.data?.userId ?? 0;
    public bool IsOpenGM => info?.data?.funcTag is { IsOpenGM: not 0 };
    public bool IsInternal => info?.data?.funcTag is { IsInternal: not 0 };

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
            _action(false);
            return;
        }
        Http.Post("v1/user/getQuickUser", new() { ["gameId"] = $"{gameId}", ["token"] = token, ["channelUid"] = channelUid }, _ => LogOn(token, channelUid, _action), _ => _action(false));
    });

    /// <summary>Asks the player to read why the game is closed; it starts anew after that.</summary>
    public static void ShowMaintenance() => GameEntry.SystemPrompt.ShowSystemPrompt(
        c_MaintenancePrompt,
        static () => AnnouncementMgr.Instance.GetMaintenanceAnnouncementInfo(static () => GameEntry.UI.OpenUIForm(
            AssetUtility.GetUIFormAssetPath(nameof(AnnouncementForm)), nameof(UIGroupId.Loading), 50, false, (Action)(static () =>
            {
                LoadingManager.Instance.Close();
                GameEntry.Shutdown(ShutdownType.Restart);
            }))),
        true, "");

    private void LogOn(string token, string channelUid, Action<bool> _action) => Http.Post("v1/user/login", new()
    {
        ["gameId"] = $"{gameId}", ["type"] = $"{Type}", ["version"] = GameEntry.BuiltinData.BuildInfo.GameVersion, ["channelUid"] = channelUid, ["token"] = token,
        ["language"] = GameEntry.Localization.LanguageCode
    }, reply =>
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
            Log.Error("The login's answer has no player.");
            TipsForm.ShowMessage(info?.msg ?? "");
        }
        _action(info?.data != null);
    }, message =>
    {
        Log.Error("LogOn Error " + message);
        _action(false);
    });
}
