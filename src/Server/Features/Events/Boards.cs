using Activity;

namespace Vantry.Server;

/// <summary>The board of the week, which announces the week's events.</summary>
internal sealed class Boards : Feature
{
    private const int c_Monday = 1;
    private const int c_Week = 7;

    public Boards() => Answers<C_ACTIVITY_POP_UP, S_ACTIVITY_POP_UP>(static (player, _) =>
    {
        var run = Calendar.Next(World.Rows<BoardRow>().Select(static row => (row.ID, c_Monday, c_Week, (List<int>)[row.ID])));
        var board = World.Rows<BoardRow>().FirstOrDefault(row => row.ID == run?.Row);
        return run is not { IsOn: true } || board == null || !Conditions.IsOpen(player, GameFunctionType.ThemedActivity) ? new S_ACTIVITY_POP_UP() : new S_ACTIVITY_POP_UP
        {
            StartAt = run.Start, EndAt = run.End, PopUpBackdrop = board.Backdrop, PopUpTitle = board.Title,
            PopUpBannerList =
            {
                board.Banners.Select((banner, i) => new POP_UP_BANNER_LIST
                {
                    PopUpBannerId = i + 1, PopUpBannerImage = banner.Picture, PopUpBannerContent = $"{player.Say(banner.Name)};{player.Say(banner.Text)}",
                    PopUpBannerInterfaceId = $"{banner.Channel}"
                })
            }
        };
    });
}
