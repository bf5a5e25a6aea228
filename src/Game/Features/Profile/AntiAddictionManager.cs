using System.Text.Json;

namespace Vantry.Game;

/// <summary>The result of an identity check. A verifyStatus of 0 means verified, 1 pending, 2 refused, -1 unknown.</summary>
/// <param name="userAntiAddictionStatus">0 if the player is verified but may not play now.</param>
/// <param name="messageCode">The reason.</param>
public sealed record AntiData(int verifyStatus, int userAntiAddictionStatus, int messageCode);

/// <summary>Sends the player's name and identity number to the server, which decides who may play.</summary>
public static class AntiAddictionManager
{
    public static void OnAuthentication(string name, string idNum, Action<HttpResult<AntiData>> action, Action onFailed) =>
        Post("v1/user/authentication", new() { ["name"] = name, ["idNum"] = idNum }, action, onFailed);

    /// <summary>Asks for the state of an identity check.</summary>
    public static void OnPollingAuther(Action<HttpResult<AntiData>> action, Action onFailed) =>
        Post("v1/user/getAuthenticationInfo", [], action, onFailed);

    private static void Post(string path, Dictionary<string, string> form, Action<HttpResult<AntiData>> action, Action onFailed)
    {
        form["token"] = AccountCtrl.Instance.Token;
        Http.Post(
            path,
            form,
            reply => action(JsonSerializer.Deserialize<HttpResult<AntiData>>(reply)!),
            error =>
            {
                Log.Error("LogOn Error " + error);
                onFailed();
            }
        );
    }
}
