namespace Vantry.Game;

/// <summary>Something that must be so first, and whether it is.</summary>
public sealed class CommonConditionItem : UINode
{
    private const string c_Met = "5D9E2F", c_Unmet = "F55F46";

    public CommonConditionItem(ConditionParam condition)
        : this(ConditionMgr.Instance.GetConditionDesc(condition, c_Met, c_Unmet), ConditionMgr.Instance.GetConditionIconPath(condition),
            ConditionMgr.Instance.IsMeetCondition(condition))
    {
    }

    public CommonConditionItem(string desc, string icon, bool isMet) : base(nameof(CommonConditionItem), 0, 40)
    {
        IsMeetCondition = isMet;
        Add(Ui.Row(Ui.Picture(icon, 36), Ui.Text(desc).Growing(), Ui.Tick(30).Hidden(!isMet)).Over());
    }

    public bool IsMeetCondition { get; }
}
