using System.Text.Json;

namespace Vantry.Game;

/// <summary>What the server knows of a player's identity. A verifyStatus of 0 is verified, 1 under way, 2 refused, -1 unknown.</summary>
/// <param name="userAntiAddictionStatus">0 when a verified player may not play now.</param>
/// <param name="messageCode">Says why.</param>
public sealed record AntiData(int verifyStatus, int userAntiAddictionStatus, int messageCode);

/// <summary>Gives name and identity number to the server, which decides who may play.</summary>
public static class AntiAddictionManager
{
    public static void OnAuthentication(string name, string idNum, Action<HttpResult<AntiData>> action, Action onFailed) =>
        Post("v1/user/authentication", new() { ["name"] = name, ["idNum"] = idNum }, action, onFailed);

    /// <summary>Asks how far a verification is.</summary>
    public static void OnPollingAuther(Action<HttpResult<AntiData>> action, Action onFailed) =>
        Post("v1/user/getAuthenticationInfo", [], action, onFailed);

    private static void Post(string path, Dictionary<string, string> form, Action<HttpResult<AntiData>> action, Action onFailed)
    {
        form["token"] = AccountCtrl.Instance.Token;
        Http.Post(path, form, reply => action(JsonSerializer.Deserialize<HttpResult<AntiData>>(reply)!), error =>
        {
            Log.Error("LogOn Error " + error);
            onFailed();
        });
    }
}
