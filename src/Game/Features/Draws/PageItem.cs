namespace Vantry.Game;

/// <summary>One prize pool.</summary>
public sealed class PageItem : PageBase
{
    private readonly DRPrizePool m_pool;
    private readonly UINode BGImage, m_RedPoint;
    private int m_RedDotId;

    public PageItem(DRPrizePool pool) : base("PageItem", 300, 420)
    {
        m_pool = pool;
        BGImage = Add(Ui.Card(true).Over(-8, -8, -8, -8));
        Add(Ui.Card().Over());
        Add(new Image(Sprites.Get("DrawCards/" + pool.PoolsIcon)).Over(14, 110, 14, 14));
        Add(Ui.Text(pool.Name, Role.Heading, 0.5f).Over(14, 66, 14, 314));
        Add(Ui.Paragraph(pool.Desc, Role.Note, 0.5f).Over(14, 10, 14, 356));
        m_RedPoint = Add(new UINode("RedPoint", 26, 26).At(1, 1));
    }

    /// <summary>The pool in front is the one from which the player draws.</summary>
    public override void SetSelectPool(bool isSelected)
    {
        BGImage.ActiveSelf = isSelected;
        var draws = DrawCardManager.Instance;
        if (isSelected && draws.CurrentPoolId != m_pool.ID)
        {
            (draws.CurrentPoolId, draws.m_CurrentTicket, draws.m_CurrentSpecial) = (m_pool.ID, m_pool.Tickets, m_pool.Special);
            GameEntry.Event.Fire(this, SelectPrizePoolEventArgs.Create(m_pool));
        }
    }

    protected override void OnEnable()
    {
        var marks = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.DrawCard));
        var dot = new CommonRedDotUIParam(m_RedPoint, $"{m_pool.Tab}.{m_pool.ID}") { StartNode = marks };
        m_RedDotId = GameEntry.UISubView.OpenUISubView(UISubViewId.CommonRedDotUI, dot);
    }

    protected override void OnDisable() => GameEntry.UISubView.TryCloseUISubView(m_RedDotId);
}
