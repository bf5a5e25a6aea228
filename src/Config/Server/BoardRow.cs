namespace Vantry.Config;

/// <summary>What goes on in a week, on a board that opens by itself.</summary>
/// <param name="ID">The week of the calendar.</param>
[ServerFile("Boards")]
public sealed record BoardRow(int ID, [Names("picture", "ZarIrIzezaZov/{0}")] string Backdrop, [Names("picture", "ZarIrIzezaZov/{0}")] string Title, List<BoardBanner> Banners);

/// <param name="Channel">Where it leads.</param>
public sealed record BoardBanner([Names("picture", "ZarIrIzezaZov/{0}")] string Picture, [Names("text")] string Name, [Names("text")] string Text,
    [Names("ChannelList")] int Channel);
