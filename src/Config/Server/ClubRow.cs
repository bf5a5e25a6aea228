namespace Vantry.Config;

/// <summary>A club that was founded by neighbours, as it is at the beginning.</summary>
/// <param name="Join">"Open": players join at once. "Asks": they are accepted after a while. "Refuses": they are refused.</param>
/// <param name="Members">The first one is the president.</param>
/// <param name="HandsOver">Whether a player becomes president after a week in the club.</param>
[ServerFile("Clubs")]
public sealed record ClubRow(
    [Names("text", "Clubs/{0}")] int ID,
    int Badge,
    int Tag,
    string Join,
    int Level,
    int Exp,
    int Popularity,
    int League,
    [Names("Neighbours")] List<int> Members,
    [Names("Neighbours")] List<int> Deputies,
    bool HandsOver
);
