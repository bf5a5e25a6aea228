namespace Vantry.Game;

/// <summary>A condition, and whether it is met. If it isn't, a tap leads to where the player can meet it.</summary>
public sealed class CommonConditionItem : Button
{
    private readonly LinearBox m_Row;

    public CommonConditionItem(ConditionParam condition)
        : this(
            ConditionMgr.Instance.GetConditionDesc(condition, ConditionColors.Met, ConditionColors.Unmet),
            ConditionMgr.Instance.GetConditionIconPath(condition),
            ConditionMgr.Instance.IsMeetCondition(condition)
        )
    {
        if (!IsMeetCondition && ConditionMgr.Instance.GetJumpAction(condition) is { } jump)
        {
            Clicked += jump;
            m_Row.Add(new Surface("Arrow", Surfaces.Arrow, 4).Sized(32, 32));
        }
    }

    public CommonConditionItem(string desc, string icon, bool isMet)
        : base(nameof(CommonConditionItem))
    {
        this.Sized(0, 40);
        IsMeetCondition = isMet;
        m_Row = Add(Ui.Row(Ui.Picture(icon, 36), Ui.Text(desc).Flexible(), Ui.Tick(30).Hidden(!isMet)).Stretched());
    }

    public bool IsMeetCondition { get; }
}
