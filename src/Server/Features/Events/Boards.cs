/*
 * Answers the client's request for the weekly pop-up with a board and its banners. The calendar
 * picks a run from the BoardRow entries, and the run's row id leads back to the board. Nothing is
 * stored for the player; the reply is built anew from the rows, the calendar and the player's
 * language.
 */
using Activity;

namespace Vantry.Server;

/// <summary>The board of the week, which announces the week's events.</summary>
internal sealed class Boards : Feature
{
    private const int c_Monday = 1;
    private const int c_DaysPerWeek = 7;

    public Boards() =>
        OnCommand<C_ACTIVITY_POP_UP, S_ACTIVITY_POP_UP>(
            static (player, _) =>
            {
                var run = Calendar.Next(
                    World.Rows<BoardRow>().Select(static row => (row.ID, c_Monday, c_DaysPerWeek, (List<int>)[row.ID]))
                );
                // Without a run the compared id is null, which equals no row's ID, so board is
                // null too.
                var board = World.Rows<BoardRow>().FirstOrDefault(row => row.ID == run?.RowId);
                // An empty reply means no board: the run isn't on yet, no row fits, or the player
                // hasn't unlocked themed events.
                if (run is not { IsOn: true } || board == null || !Conditions.IsOpen(player, GameFunctionType.ThemedActivity))
                {
                    return new S_ACTIVITY_POP_UP();
                }

                // Banners are filtered before they are numbered, so ids run from 1 without gaps:
                // if the second of three is dropped, the third gets id 2. Name and text share one
                // field, separated by a semicolon.
                return new S_ACTIVITY_POP_UP
                {
                    StartAt = run.Start,
                    EndAt = run.End,
                    PopUpBackdrop = board.Backdrop,
                    PopUpTitle = board.Title,
                    PopUpBannerList =
                    {
                        board
                            .Banners.Where(static banner => !Rankings.IsOver || !LeadsToRankings(banner))
                            .Select(
                                (banner, i) =>
                                    new POP_UP_BANNER_LIST
                                    {
                                        PopUpBannerId = i + 1,
                                        PopUpBannerImage = banner.Picture,
                                        PopUpBannerContent = $"{player.Text(banner.Name)};{player.Text(banner.Text)}",
                                        PopUpBannerInterfaceId = $"{banner.Channel}",
                                    }
                            ),
                    },
                };
            }
        );

    /// <summary>
    /// A banner counts as leading to the rankings if its channel is unlocked by that function. A
    /// channel without a condition gives null, which isn't equal, so its banner stays.
    /// </summary>
    private static bool LeadsToRankings(BoardBanner banner) =>
        World.Tables.DTChannelList[banner.Channel].UnlockCondition?.C == (int)GameFunctionType.RankActivity;
}
