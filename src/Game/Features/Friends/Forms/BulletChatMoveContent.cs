using GameExpand;

namespace Vantry.Game;

/// <summary>A lane in which notes move from right to left. The next note starts when the last one has passed the middle.</summary>
internal sealed class BulletChatMoveContent() : UINode(nameof(BulletChatMoveContent))
{
    private const float moveSpeed = 80;
    private const float c_MaxStartDistance = 320;

    private readonly List<FriendTreeBulletChatItem> moveItems = [];
    private readonly List<FriendTreeBulletChatItem> itemsPool = [];
    private Owned? m_Moving;

    // The width that a wide window shows beyond each end of the lane.
    private static float SideMargin => MathF.Max(0, (Screen.Width / Screen.UIScale - Screen.DesignSize.X) / 2);

    private bool HasRoomForNext
    {
        get
        {
            if (moveItems.Count == 0)
            {
                return true;
            }

            var last = moveItems[^1];
            return last.AnchoredPosition.X + last.SizeDelta.X < Width / 2;
        }
    }

    /// <summary>Returns the next note, or null if there is none yet.</summary>
    public Func<RELEASE_MESSAGE_LIST?> Next { get; set; } = static () => null;

    public void ResetItem()
    {
        moveItems.ForEach(static item => item.ActiveSelf = false);
        itemsPool.AddRange(moveItems);
        moveItems.Clear();
    }

    public void RemoveItem(string indexId) => moveItems.Find(item => item.indexId == indexId)?.ActiveSelf = false;

    protected override void OnEnable()
    {
        base.OnEnable();
        m_Moving = Scope.EachFrame(Move);
    }

    protected override void OnDisable()
    {
        m_Moving?.End();
        base.OnDisable();
    }

    private void Move()
    {
        for (int i = moveItems.Count - 1; i >= 0; i--)
        {
            var item = moveItems[i];
            item.AnchoredPosition -= new Vector2(moveSpeed * Clock.Delta, 0);
            if (item.AnchoredPosition.X < -item.SizeDelta.X - SideMargin)
            {
                item.ActiveSelf = false;
                moveItems.RemoveAt(i);
                itemsPool.Add(item);
            }
        }

        if (HasRoomForNext && Next() is { } note)
        {
            SetItem(note);
        }
    }

    private void SetItem(RELEASE_MESSAGE_LIST message)
    {
        var item = itemsPool.Count > 0 ? itemsPool[^1] : Add(new FriendTreeBulletChatItem());
        itemsPool.Remove(item);
        item.Init(message);
        item.ActiveSelf = true;
        item.AtAnchor(0, 0.5f, Width + SideMargin + Random.Shared.NextSingle() * c_MaxStartDistance);
        moveItems.Add(item);
    }
}

/// <summary>A moving note, with the picture of its author.</summary>
internal sealed class FriendTreeBulletChatItem : UINode
{
    private const float c_Height = 46;

    private readonly PlayerHead m_Head = new(40);
    private readonly Text m_BulletChatTxt = Ui.Text("", Role.Note);

    public FriendTreeBulletChatItem()
        : base(nameof(FriendTreeBulletChatItem)) =>
        this.With(new Surface("Pill", PageSurfaces.Pill).Stretched(), m_Head.AtAnchor(0, 0.5f, 4), m_BulletChatTxt.Stretched(52, 0, 18));

    public string indexId { get; private set; } = "";

    public void Init(RELEASE_MESSAGE_LIST message)
    {
        indexId = message.MessageIndexId;
        m_Head.Show(message.HeadId, message.HeadFrameId);
        m_BulletChatTxt.Value = Markup.Escape(message.MessageContent);
        this.Sized(m_BulletChatTxt.PreferredSize.X + 74, c_Height);
    }
}
