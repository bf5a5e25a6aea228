using System.Text.Json;

namespace Vantry.Game;

/// <summary>What the server tells every client before the login.</summary>
public sealed class Addiction
{
    /// <summary>1 if the rules for minors are in force.</summary>
    public int antiAddictionStatus { get; set; }

    /// <summary>1 if the game is open.</summary>
    public int gameStatus { get; set; }
}

public sealed class GeneralInformationInfo
{
    public int code { get; set; }
    public string? message { get; set; }
    public Addiction? data { get; set; }
}

public sealed class GeneralInformationManager : SingLeton<GeneralInformationManager>
{
    public GeneralInformationInfo? info { get; private set; }

    /// <summary>Whether products for money are offered.</summary>
    public static bool GetIOSOpenPay => true;

    public void RequestGeneral(Action action) =>
        Http.Post(
            "v1/user/commonSetting",
            new() { ["gameId"] = $"{AccountCtrl.Instance.gameId}", ["version"] = GameEntry.BuiltinData.BuildInfo.GameVersion },
            reply =>
            {
                info = JsonSerializer.Deserialize<GeneralInformationInfo>(reply);
                if (info is { code: 200 or 0, data: not null })
                {
                    action();
                }
                else
                {
                    Log.Error($"http code = {info?.code},message = {info?.message}");
                    TipsForm.ShowMessage(Texts.Get("Tips/RequestFailed"));
                    HeartbeatManager.Instance.ShowShutdownDialog(ShutdownType.Restart);
                }
            },
            static _ => TipsForm.ShowMessage(Texts.Get("Tips/RequestFailed"))
        );
}
