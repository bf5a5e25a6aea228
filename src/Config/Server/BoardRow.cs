namespace Vantry.Config;

/// <summary>The board that opens by itself and announces the events of a week.</summary>
/// <param name="ID">The number of the week in the calendar.</param>
[ServerFile("Boards")]
public sealed record BoardRow(
    int ID,
    [Names("picture", "ZarIrIzezaZov/{0}")] string Backdrop,
    [Names("picture", "ZarIrIzezaZov/{0}")] string Title,
    List<BoardBanner> Banners
);

/// <param name="Channel">The place to which a tap leads.</param>
public sealed record BoardBanner(
    [Names("picture", "ZarIrIzezaZov/{0}")] string Picture,
    [Names("text")] string Name,
    [Names("text")] string Text,
    [Names("ChannelList")] int Channel
);
