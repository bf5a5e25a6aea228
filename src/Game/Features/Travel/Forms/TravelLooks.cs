namespace Vantry.Game;

/// <summary>The pictures, colours and backdrops that all forms of journeys share.</summary>
internal static class TravelLooks
{
    public static readonly TravelAttributeType[] Attributes =
    [
        TravelAttributeType.Knowledge,
        TravelAttributeType.Specialty,
        TravelAttributeType.Temperament,
    ];

    /// <summary>The backdrop of the forms with postcards and diaries.</summary>
    public static Backdrop Library => new(Scenery.Study);

    /// <summary>The country of the current journey, as a backdrop for stories.</summary>
    public static Backdrop CurrentCountry =>
        Backdrops.Country(CountryOf(DestinationOf(TravelMgr.Instance.DestinationId)), 1.75f, -30, hasRoad: true);

    /// <summary>Seconds until a form has finished its opening animation, so that guides can point at its parts.</summary>
    public const float AtRest = 0.45f;

    private static readonly string[] s_Bundles = ["kerchief", "sock", "matchbox"];

    public static string IconOf(TravelAttributeType type) => $"Travel/cy_swbz_{(int)type}b";

    public static string NameOf(TravelAttributeType type) =>
        Texts.Get(
            "UI/Travel/"
                + type switch
                {
                    TravelAttributeType.Knowledge => "Knowledge",
                    TravelAttributeType.Specialty => "Scenery",
                    _ => "Temperament",
                }
        );

    /// <summary>The values that each rating of an attribute requires at a destination.</summary>
    public static List<TravelRatingReward> StepsOf(DRTravelDestination? place, TravelAttributeType type) =>
        (
            type switch
            {
                TravelAttributeType.Knowledge => place?.KnowledgeRatingReward,
                TravelAttributeType.Specialty => place?.SpecialtyRatingReward,
                _ => place?.TemperamentReward,
            }
        ) ?? [];

    /// <summary>The background colour of the word for an event's luck.</summary>
    public static SKColor LuckColorOf(Quality rating) =>
        rating switch
        {
            Quality.C => Theme.Dusk,
            Quality.B => Theme.Calm,
            Quality.A => Theme.Buy,
            _ => Theme.Stop,
        };

    public static string BundleOf(int traveller) => "Journey/bundle/" + s_Bundles[traveller % s_Bundles.Length];

    /// <summary>The country around a destination. An area has one, or one for each of its destinations.</summary>
    public static string CountryOf(DRTravelDestination? place)
    {
        string[] countries = (GameEntry.ConfigTable.Tables.DTTravelArea.GetOrDefault(place?.Area ?? 0)?.AreaBackground ?? "").Split(',');
        return countries[0] == "" ? "bath" : countries[(place!.ID - 1) % 100 % countries.Length];
    }

    /// <summary>The colour of a country on maps.</summary>
    public static SKColor ColorOf(string country) =>
        Colors.Rgb(
            country switch
            {
                "bath" => 0x8FDDE0,
                "drawer" => 0xE8C48E,
                "sill" => 0xB9E08C,
                "frost" => 0xBFD5F2,
                "night" or "shelf" => 0xB7A6E6,
                _ => 0xF4B8BC,
            }
        );

    public static DRTravelDestination? DestinationOf(int id) => GameEntry.ConfigTable.Tables.DTTravelDestination.GetOrDefault(id);
}
