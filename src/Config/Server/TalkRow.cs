namespace Vantry.Config;

/// <summary>What neighbours say to each other, a line each in turn.</summary>
/// <param name="After">Only some hours after that one.</param>
/// <param name="From">Hours of the server's clock; without any it may be at any time.</param>
/// <param name="Weekday">Sunday is 0.</param>
/// <param name="Things">One of them is named in it.</param>
/// <param name="Club">Where it is said, if not to everybody.</param>
[ServerFile("Talks")]
public sealed record TalkRow([Names("text", "Talks/{0}/1")] int ID, [Names("Neighbours")] List<int> Who, [Names("Talks")] int After, int From, int To,
    [Names("thing")] List<int> Things, [Names("Clubs")] int Club, int Weekday = -1);

/// <summary>What a message may be about, and what is said to that.</summary>
[ServerFile("Topics")]
public sealed record Topic([Names("text", "Topics/{0}/1")] string ID, List<string> Words);
