using System.Text.Json;

namespace Vantry.Game;

/// <summary>Checks whether a text may be shown to other players.</summary>
public sealed class SensitiveWords : SingLeton<SensitiveWords>
{
    private static string[] W = [];

    private bool m_DetectingSensitiveWords;

    /// <summary>Loads the list of words. Until it is loaded every text passes here, but the server checks each one again.</summary>
    public void Initialization(Action onComplete)
    {
        ResourceExtension.LoadConfig("Assets/GameMain/SensitiveWords/sensitive.txt", SetWord);
        onComplete();
    }

    /// <param name="list">The words, separated by "@".</param>
    public static void SetWord(string list) => W = list.Split('@', StringSplitOptions.TrimEntries);

    /// <summary>Whether a text contains a forbidden word.</summary>
    public static bool check(string text)
    {
        string? word = ChatRules.UnwantedIn(text, W);
        if (word != null)
        {
            Log.Info($"SensitiveWords xS:{word}");
        }

        return word != null;
    }

    /// <summary>Returns the text, or "" if it contains a forbidden word.</summary>
    public static string CheckAndWarning(string text) => check(text) ? "" : text;

    /// <summary>
    /// Lets the server check a text. Only one runs at a time: a call during another one shows a message, and its callback isn't called.
    /// </summary>
    /// <param name="onSensitiveCheck">Called with true if the text may be used.</param>
    public void AsyncSensitiveCheck(string text, Action<bool> onSensitiveCheck)
    {
        if (m_DetectingSensitiveWords)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/CheckingSensitiveWords"));
            return;
        }

        m_DetectingSensitiveWords = true;
        var form = new Dictionary<string, string> { ["token"] = UserDataManager.Instance.GetToken(), ["text"] = text };
        Http.Post(
            "v1/user/censorText",
            form,
            reply =>
            {
                m_DetectingSensitiveWords = false;
                onSensitiveCheck(JsonSerializer.Deserialize<HttpResult<HttpResult_user_censorText>>(reply)?.data?.result == true);
            },
            _ => m_DetectingSensitiveWords = false
        );
    }
}
