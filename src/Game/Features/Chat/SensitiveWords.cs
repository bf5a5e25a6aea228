using System.Text.Json;

namespace Vantry.Game;

/// <summary>Whether others may read what a player wrote.</summary>
public sealed class SensitiveWords : SingLeton<SensitiveWords>
{
    private bool m_DetectingSensitiveWords;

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
