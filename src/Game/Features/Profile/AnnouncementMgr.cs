using System.Text.Json;

namespace Vantry.Game;

/// <summary>An announcement of the server.</summary>
public sealed class AnnouncementInfo
{
    public int id { get; set; }
    public string? url { get; set; }
    public string title { get; set; } = "";
    public string content { get; set; } = "";

    /// <summary>1 opens after every login, 2 after the first login of a day.</summary>
    public int frequencyType { get; set; }
    public string? jump_url { get; set; }
    public string? jump_title { get; set; }
}

public sealed class AnnouncementMgr : SingLeton<AnnouncementMgr>
{
    private bool m_IsPopup;

    public List<AnnouncementInfo> AnnouncementInfos { get; private set; } = [];

    /// <summary>The login goes on even if the announcements can't be read.</summary>
    public void Initialization(Action onComplete) =>
        Fetch(
            "v1/gameExpand/getAnnouncementInfo",
            () =>
            {
                TryAnnouncementShowAfterLogin();
                onComplete();
            }
        );

    /// <summary>Opens the form once after the login. Later it opens only if the player asks for it.</summary>
    public void TryAnnouncementShowAfterLogin()
    {
        if (m_IsPopup)
        {
            return;
        }

        m_IsPopup = true;
        var player = UserDataManager.Instance;
        bool isFirstToday = player.IsFirstLoginToday();
        if (
            player.GetLevel() >= GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.AnnouncementPopUpLevel
            && AnnouncementInfos.Exists(info => info.frequencyType == 1 || info.frequencyType == 2 && isFirstToday)
        )
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.AnnouncementForm));
        }
    }

    public void GetMaintenanceAnnouncementInfo(Action onComplete) => Fetch("v1/gameExpand/getMaintenanceAnnouncementInfo", onComplete);

    private void Fetch(string path, Action onComplete) =>
        Http.Post(
            path,
            new()
            {
                ["gameId"] = $"{AccountCtrl.Instance.gameId}",
                ["token"] = AccountCtrl.Instance.Token,
                ["version"] = PackageConfigurationManager.Instance.GetVer_Ex(),
                ["language"] = GameEntry.Localization.LanguageCode,
            },
            reply =>
            {
                AnnouncementInfos = JsonSerializer.Deserialize<HttpResult<List<AnnouncementInfo>>>(reply)?.data ?? [];
                onComplete();
            },
            _ => onComplete()
        );
}
