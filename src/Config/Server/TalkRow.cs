namespace Vantry.Config;

/// <summary>A conversation of neighbours. Each says one line, in this order.</summary>
/// <param name="After">An earlier conversation that this one continues after some hours.</param>
/// <param name="From">The hours of the day in which it can take place, from and to. If both are equal, any hour is possible.</param>
/// <param name="Weekday">Sunday is 0.</param>
/// <param name="Things">Things of which the conversation names one, by chance.</param>
/// <param name="Club">The club in whose chat it takes place; 0 for the chat of all players.</param>
[ServerFile("Talks")]
public sealed record TalkRow(
    [Names("text", "Talks/{0}/1")] int ID,
    [Names("Neighbours")] List<int> Who,
    [Names("Talks")] int After,
    int From,
    int To,
    [Names("thing")] List<int> Things,
    [Names("Clubs")] int Club,
    int Weekday = -1
);

/// <summary>A topic that neighbours recognise by words in a player's message, and answer.</summary>
[ServerFile("Topics")]
public sealed record Topic([Names("text", "Topics/{0}/1")] string ID, List<string> Words);
