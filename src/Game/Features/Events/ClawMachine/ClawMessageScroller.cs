/*
 * Lists winners as centred lines and moves them upward when there are more than four.
 * UpdateUIState rebuilds the lines and resets the scrolling state; the owner then calls
 * ScrollItems with the elapsed seconds, which shifts the lines and recycles the top one. TextOf
 * escapes the names and is shared with the other winner list.
 */
using Activity;

namespace Vantry.Game;

/// <summary>Shows the winners. If there are more than a few, the list scrolls.</summary>
public sealed class ClawMessageScroller : UINode
{
    private const float scrollSpeed = 22;
    private const float itemHeight = 28;
    private const float c_Top = 3;
    private const int c_MaxStillLines = 4;
    private const int c_MaxLines = 7;

    private readonly List<Text> activeItems = [];
    private readonly Text emptyListHint;
    private readonly UINode scrollContainer;
    private IReadOnlyList<ENTITY_AWARD_LIST> messageList = [];
    private int currentMessageIndex;
    private bool isScrolling;

    public ClawMessageScroller()
        : base("ClawMessageScroller") =>
        this.With(
            Ui.Card().Stretched(),
            new UINode { ClipsChildren = true }
                .As(out scrollContainer)
                .Stretched(14, 8, 14, 8),
            Ui.Text(Texts.Get("UI/ClawMainchView/NobodyWon"), Role.Soft, 0.5f).As(out emptyListHint).Stretched(14)
        );

    /// <summary>The line of text about a winner.</summary>
    public static string TextOf(ENTITY_AWARD_LIST winner) =>
        Texts.Get("UI/ClawMainchView/WinnersListMessage", Markup.Escape(winner.NickName), Markup.Escape(winner.PillowName));

    public void UpdateUIState(IReadOnlyList<ENTITY_AWARD_LIST> winners)
    {
        // The caller's list is kept, not copied, and ScrollItems goes on reading it by index, so
        // it must not shrink while it is shown.
        messageList = winners;
        currentMessageIndex = 0;
        isScrolling = winners.Count > c_MaxStillLines;
        emptyListHint.ActiveSelf = winners.Count == 0;
        scrollContainer.DestroyChildren();
        activeItems.Clear();
        for (int i = 0; i < Math.Min(winners.Count, c_MaxLines); i++)
        {
            activeItems.Add(
                scrollContainer.Add(Ui.Text(TextOf(winners[i]), Role.Note, 0.5f).FromTopLeft(0, c_Top + i * itemHeight, 610, itemHeight))
            );
        }
    }

    public void ScrollItems(float seconds)
    {
        if (!isScrolling)
        {
            return;
        }

        foreach (var line in activeItems)
        {
            line.AnchoredPosition += new Vector2(0, scrollSpeed * seconds);
        }

        // Scrolling needs at least five winners, so there is a first line here. activeItems stays
        // ordered from top to bottom.
        var first = activeItems[0];
        // Y grows upward, so a line has left the top once its Y exceeds its own height of 28.
        if (first.AnchoredPosition.Y > itemHeight)
        {
            // A line that has left the top is reused at the bottom for the next winner.
            first.AnchoredPosition = activeItems[^1].AnchoredPosition - new Vector2(0, itemHeight);
            first.Value = TextOf(messageList[currentMessageIndex]);
            // The modulo restarts the loop after the last winner.
            currentMessageIndex = (currentMessageIndex + 1) % messageList.Count;
            activeItems.RemoveAt(0);
            activeItems.Add(first);
        }
    }
}
