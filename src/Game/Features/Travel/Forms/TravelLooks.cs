namespace Vantry.Game;

/// <summary>How journeys look, in every form that shows some of them.</summary>
internal static class TravelLooks
{
    public static readonly TravelAttributeType[] Attributes = [TravelAttributeType.Knowledge, TravelAttributeType.Specialty, TravelAttributeType.Temperament];

    /// <summary>Shelves, where everything stands that somebody wrote home.</summary>
    public static Backdrop Library => new(Scenery.Study);

    /// <summary>The country of the journey under way, for whoever tells something there.</summary>
    public static Backdrop Here => Backdrops.Country(CountryOf(PlaceOf(TravelMgr.Instance.DestinationId)), 1.75f, -30, true);

    /// <summary>When a form has come to rest, and guides can point at its parts.</summary>
    public const float AtRest = 0.45f;

    private static readonly string[] s_Bundles = ["kerchief", "sock", "matchbox"];

    public static string IconOf(TravelAttributeType type) => $"Travel/cy_swbz_{(int)type}b";

    public static string NameOf(TravelAttributeType type) => Texts.Get("UI/Travel/" + type switch
    {
        TravelAttributeType.Knowledge => "Knowledge",
        TravelAttributeType.Specialty => "Scenery",
        _ => "Temperament"
    });

    /// <summary>What the ratings of an attribute take at a place.</summary>
    public static List<TravelRatingReward> StepsOf(DRTravelDestination? place, TravelAttributeType type) => (type switch
    {
        TravelAttributeType.Knowledge => place?.KnowledgeRatingReward,
        TravelAttributeType.Specialty => place?.SpecialtyRatingReward,
        _ => place?.TemperamentReward
    }) ?? [];

    /// <summary>How lucky something was: the colour on which its word stands.</summary>
    public static SKColor LuckOf(Quality rating) => rating switch
    {
        Quality.C => Theme.Dusk,
        Quality.B => Theme.Calm,
        Quality.A => Theme.Buy,
        _ => Theme.Stop
    };

    public static string BundleOf(int traveller) => "Journey/bundle/" + s_Bundles[traveller % s_Bundles.Length];

    /// <summary>The country around a place. An area has one, or one for each of its places.</summary>
    public static string CountryOf(DRTravelDestination? place)
    {
        string[] countries = (GameEntry.ConfigTable.Tables.DTTravelArea.GetOrDefault(place?.Area ?? 0)?.AreaBackground ?? "").Split(',');
        return countries[0] == "" ? "bath" : countries[(place!.ID - 1) % 100 % countries.Length];
    }

    /// <summary>The colour in which maps show a country.</summary>
    public static SKColor ColorOf(string country) => Colors.Rgb(country switch
    {
        "bath" => 0x8FDDE0,
        "drawer" => 0xE8C48E,
        "sill" => 0xB9E08C,
        "frost" => 0xBFD5F2,
        "night" or "shelf" => 0xB7A6E6,
        _ => 0xF4B8BC
    });

    public static DRTravelDestination? PlaceOf(int id) => GameEntry.ConfigTable.Tables.DTTravelDestination.GetOrDefault(id);
}
