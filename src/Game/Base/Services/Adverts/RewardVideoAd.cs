using System.Text.Json;

namespace Vantry.Game;

/// <summary>
/// Replaces an advertising service. The adverts are short scenes that sell nothing, and the data for the service are written to a
/// file.
/// </summary>
internal sealed class RewardVideoAd(string placement, RewardVideoAdScript listener)
{
    private static readonly AnalyticsFile s_Service = new("adverts.jsonl");

    private int m_Seconds;

    /// <summary>Sends the service the game's id, and what it may know about the player.</summary>
    public static void Start(AppInfo app)
    {
        static bool? Answer(int status) =>
            status switch
            {
                1 => true,
                2 => false,
                _ => null,
            };
        var settings = new Dictionary<string, object?>
        {
            ["age"] = app.age,
            ["isAgeRestricted"] = Answer(app.ageStatus),
            ["hasConsented"] = Answer(app.consentStatus),
            ["isAdult"] = Answer(app.useAdultStatus),
            ["isPersonalised"] = Answer(app.personalizedAdvertisingStatus),
        };
        if (!string.IsNullOrEmpty(app.customGroup))
        {
            settings["groups"] = app
                .customGroup.Split(',')
                .Select(static pair => pair.Split('-'))
                .Where(static pair => pair.Length == 2)
                .DistinctBy(static pair => pair[0])
                .ToDictionary(static pair => pair[0], static pair => pair[1]);
        }

        if (app.customDevice != null)
        {
            settings["device"] = app.customDevice;
        }

        s_Service.Write("start", app.appId, settings);
    }

    /// <summary>The server is told when an advert begins, because it gives the reward.</summary>
    public void Load()
    {
        var form = new Dictionary<string, string> { ["token"] = UserDataManager.Instance.GetToken(), ["placement"] = placement };
        Http.Post(
            "v1/advert/show",
            form,
            text =>
            {
                if (JsonSerializer.Deserialize<HttpResult<Film>>(text) is { code: 200, data: { } film })
                {
                    m_Seconds = film.seconds;
                    listener.OnAdLoad();
                }
                else
                {
                    listener.OnAdError(text);
                }
            },
            listener.OnAdError
        );
    }

    public void Show()
    {
        s_Service.Write("show", placement, []);
        GameEntry.UI.OpenUIForm(UIFormId.AdvertForm, new AdvertFormParam(m_Seconds, OnLeft));
    }

    private void OnLeft(bool isOver)
    {
        if (isOver)
        {
            listener.OnAdReward();
            listener.OnAdClose();
        }
        else
        {
            listener.OnSkippedVideo();
        }
    }

    private sealed record Film(int seconds);
}

/// <param name="OnLeft">Gets whether the player has watched the advert to its end.</param>
public sealed record AdvertFormParam(int Seconds, Action<bool> OnLeft);
