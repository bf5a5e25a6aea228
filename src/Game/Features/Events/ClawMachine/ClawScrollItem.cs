/*
 * Loops through the winners with five reused lines in a window four lines high. The constructor
 * fills the pool from the bottom up, and each frame Scroll raises the lines and gives a wrapped
 * one the next text. Both take texts from NextWinnerText, whose shared index keeps the sequence
 * going.
 */
using Activity;

namespace Vantry.Game;

/// <summary>A narrow list of winners that scrolls in a loop, with as many lines as fit.</summary>
public sealed class ClawScrollItem : UINode
{
    private const int poolSize = 5;
    private const float scrollSpeed = 50;
    private const float itemHeight = 100;
    private const float spawnYPosition = -200;

    private readonly List<Text> itemPool = [];
    private readonly IReadOnlyList<ENTITY_AWARD_LIST> m_ENTITY_AWARD_LIST;
    private int currentMessageIndex;

    public ClawScrollItem(IReadOnlyList<ENTITY_AWARD_LIST> winners)
        : base("ClawScrollItem", 500, itemHeight * (poolSize - 1))
    {
        m_ENTITY_AWARD_LIST = winners;
        ClipsChildren = true;
        if (winners.Count == 0)
        {
            // Returning here leaves the pool empty, so Scroll has nothing to move and
            // NextWinnerText never takes a modulo by zero.
            Add(Ui.Text(Texts.Get("UI/ClawMainchView/NobodyWon"), Role.Soft, 0.5f).Named("ListNull").Stretched());
            return;
        }

        for (int i = 0; i < poolSize; i++)
        {
            itemPool.Add(
                Add(
                    Ui.Text(NextWinnerText(), Role.Note, 0.5f)
                        .Sized(500, itemHeight)
                        .AtAnchor(0.5f, 0.5f, 0, spawnYPosition + i * itemHeight)
                )
            );
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Scope.EachFrame(Scroll);
    }

    private string NextWinnerText()
    {
        // A short list repeats: two winners fill the five lines as 0, 1, 0, 1, 0.
        var winner = m_ENTITY_AWARD_LIST[currentMessageIndex];
        currentMessageIndex = (currentMessageIndex + 1) % m_ENTITY_AWARD_LIST.Count;
        return ClawMessageScroller.TextOf(winner);
    }

    private void Scroll()
    {
        foreach (var line in itemPool)
        {
            line.AnchoredPosition += new Vector2(0, scrollSpeed * Clock.Delta);
            // The limit is -200 + 5 * 100 = 300. Subtracting the full 500 keeps the overshoot, so
            // 302 becomes -198 and the spacing stays even.
            if (line.AnchoredPosition.Y > spawnYPosition + poolSize * itemHeight)
            {
                line.AnchoredPosition -= new Vector2(0, poolSize * itemHeight);
                line.Value = NextWinnerText();
            }
        }
    }
}
