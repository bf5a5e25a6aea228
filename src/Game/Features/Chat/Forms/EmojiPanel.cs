/*
 * Lets the player pick a sticker from a grid below a row of group tabs, and passes its ID to the
 * callback from the constructor. InitPanel builds the tabs when there are none, and OnClose
 * destroys them, so that the next opening starts with the first group. Choosing a tab replaces the
 * items in the grid. Each EmojiItem reads its locked state from UserDataManager and decides by it
 * what a tap does.
 */
namespace Vantry.Game;

/// <summary>All stickers, in groups. A tap on a locked one tells how to get it.</summary>
internal sealed class EmojiPanel : UINode
{
    private const float c_CellSize = 100;

    private readonly Action<int> m_callback;
    private readonly GridBox itemContent = Ui.Grid(c_CellSize, c_CellSize);
    private readonly ScrollView m_Scroll;
    /// <summary>
    /// Null means that the tabs have to be built by the next InitPanel.
    /// </summary>
    private LinearBox? toggleContent;

    public EmojiPanel(Action<int> callback)
        : base(nameof(EmojiPanel))
    {
        m_callback = callback;
        IsPressTarget = true;
        itemContent.Gap = 8;
        this.With(Ui.Card(true).Stretched(), Ui.Scroll(itemContent).As(out m_Scroll).Stretched(18, 12, 14, 76));
    }

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    /// <summary>Resets the selected group to the first one.</summary>
    public void OnClose()
    {
        ActiveSelf = false;
        toggleContent?.Destroy();
        toggleContent = null;
    }

    /// <summary>Updates the stickers, and opens the group that was selected last.</summary>
    public void InitPanel()
    {
        if (toggleContent == null)
        {
            var groups = Tables.DTEmojiGroup.DataList;
            Toggle[] tabs = [.. groups.Select(static row => new EmojiToggle(row))];
            // The tab's index is a position in the table, not a group ID, so the ID is looked up
            // in the row. The table must have at least one group.
            toggleContent = Add(Ui.ToggleRow(0, index => SetItems(groups[index].ID), tabs).FromTopLeft(18, 10, 654, 60));
            toggleContent.MainAlign = Align.Start;
            SetItems(groups[0].ID);
        }

        // Stickers may have been unlocked since the items were created. Updating them in place
        // keeps the selected group and the scroll position.
        foreach (var item in itemContent.Children.OfType<EmojiItem>())
        {
            item.Refresh();
        }
    }

    private void SetItems(int group)
    {
        itemContent.DestroyChildren();
        foreach (var row in Tables.DTEmoji.DataList.Where(row => row.EmojiType == group))
        {
            itemContent.Add(new EmojiItem(row, m_callback));
        }

        m_Scroll.Offset = 0;
    }
}

/// <summary>The tab of a group.</summary>
internal sealed class EmojiToggle : Toggle
{
    private readonly Surface m_Chosen;

    public EmojiToggle(DREmojiGroup row)
        : base(nameof(EmojiToggle))
    {
        Preferred = SizeDelta = new Vector2(96, 58);
        this.With(Ui.Card().As(out m_Chosen).Stretched(), Ui.Picture("Chat/EmojiGroup/" + row.EmojiGroupPic, 48).AtAnchor(0.5f, 0.5f));
        this.WithRedDot(2, 2, ChatManager.Instance.ChatStartNode, $"Emoji.{row.ID}");
        // Matches the highlight to IsOn from the start, rather than from the first switch.
        OnSwitched();
    }

    protected override void OnSwitched() => m_Chosen.ActiveSelf = IsOn;
}

/// <summary>A sticker. The first tap on a new one only unwraps it.</summary>
internal sealed class EmojiItem : Button
{
    private const float c_UnwrapTime = 0.35f;

    private readonly DREmoji m_config;
    private readonly Action<int> m_callback;
    private readonly Image m_Picture;
    private readonly UINode lockObj;

    public EmojiItem(DREmoji row, Action<int> callback)
        : base(nameof(EmojiItem))
    {
        m_config = row;
        m_callback = callback;
        Preferred = SizeDelta = new Vector2(100, 100);
        Clicked += OnClickItem;
        this.With(
            Ui.Picture(UIExtension.GetUIEntityAssetName(row.ID), 84).As(out m_Picture).AtAnchor(0.5f, 0.5f),
            Ui.Padlock(40).As(out lockObj).AtAnchor(1, 0, -4, 4)
        );
        this.WithRedDot(-4, -4, ChatManager.Instance.ChatStartNode, $"Emoji.{row.EmojiType}.{row.ID}");
        Refresh();
    }

    private static UserDataManager Player => UserDataManager.Instance;

    public void Refresh()
    {
        // A sticker looks locked in two cases: the player doesn't own it, or owns it but hasn't
        // unwrapped it yet. OnClickItem tells the two apart.
        bool isLocked = !Player.isUnlockEmoji(m_config.ID) || Player.isWaitUnlockEmoji(m_config.ID);
        lockObj.ActiveSelf = isLocked;
        // Unwrapping shrinks the padlock to 0. Without this reset it would stay invisible if it
        // had to be shown again.
        lockObj.LocalScale = Vector3.One;
        m_Picture.Alpha = isLocked ? 0.4f : 1;
    }

    private void OnClickItem()
    {
        if (!Player.isUnlockEmoji(m_config.ID))
        {
            GameEntry.UI.OpenItemAccessForm(m_config.ID);
        }
        else if (Player.isWaitUnlockEmoji(m_config.ID))
        {
            // The waiting mark is removed before the animation, because the Refresh at its end
            // reads that mark again to hide the padlock and restore the picture's full opacity.
            Player.RemoveWaitUnlockEmoji(m_config.ID, m_config.EmojiType);
            lockObj.ScaleTo(0, c_UnwrapTime).SetEase(Eases.InOutQuad).OnComplete(Refresh);
        }
        else
        {
            m_callback(m_config.ID);
        }
    }
}
