namespace Vantry.Config;

/// <summary>A club that neighbours have founded, as it is at first.</summary>
/// <param name="Join">Open lets anybody in, Asks says yes after a moment, Refuses says no.</param>
/// <param name="Members">The first is the president.</param>
/// <param name="HandsOver">The president gives the bell to a player who has been there for a week.</param>
[ServerFile("Clubs")]
public sealed record ClubRow([Names("text", "Clubs/{0}")] int ID, int Badge, int Tag, string Join, int Level, int Exp, int Popularity, int League,
    [Names("Neighbours")] List<int> Members, [Names("Neighbours")] List<int> Deputies, bool HandsOver);
