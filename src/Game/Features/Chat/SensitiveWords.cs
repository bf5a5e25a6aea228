using System.Text.Json;

namespace Vantry.Game;

/// <summary>Whether others may read what a player wrote.</summary>
public sealed class SensitiveWords : SingLeton<SensitiveWords>
{
    private static string[] W = [];

    private bool m_DetectingSensitiveWords;

    /// <summary>Until the list is there every text passes; the server looks again.</summary>
    public void Initialization(Action onComplete)
    {
        ResourceExtension.LoadConfig("Assets/GameMain/SensitiveWords/sensitive.txt", SetWord);
        onComplete();
    }

    /// <param name="list">Words with "@" between them.</param>
    public static void SetWord(string list) => W = list.Split('@', StringSplitOptions.TrimEntries);

    /// <summary>Whether a text has a word in it that nobody should read.</summary>
    public static bool check(string text)
    {
        string? word = ChatRules.UnwantedIn(text, W);
        if (word != null)
        {
            Log.Info($"SensitiveWords xS:{word}");
        }
        return word != null;
    }

    /// <summary>The text, or nothing at all.</summary>
    public static string CheckAndWarning(string text) => check(text) ? "" : text;

    /// <summary>Asks the server, one text at a time. Whoever asks while it thinks is told so, and gets no answer.</summary>
    /// <param name="onSensitiveCheck">True when the text may be used.</param>
    public void AsyncSensitiveCheck(string text, Action<bool> onSensitiveCheck)
    {
        if (m_DetectingSensitiveWords)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/CheckingSensitiveWords"));
            return;
        }
        m_DetectingSensitiveWords = true;
        var form = new Dictionary<string, string> { ["token"] = UserDataManager.Instance.GetToken(), ["text"] = text };
        Http.Post("v1/user/censorText", form, reply =>
        {
            m_DetectingSensitiveWords = false;
            onSensitiveCheck(JsonSerializer.Deserialize<HttpResult<HttpResult_user_censorText>>(reply)?.data?.result == true);
        }, _ => m_DetectingSensitiveWords = false);
    }
}
