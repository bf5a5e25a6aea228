namespace Vantry.Game;

/// <param name="Parent">The sheet of the mall, below its tabs.</param>
/// <param name="ParamList">What the label says of its page.</param>
public readonly record struct ShopFormUISubViewParam(UINode Parent, List<int> ParamList);

/// <summary>A page of the mall that isn't a shelf of goods.</summary>
public abstract class ShopFormSubView : UISubViewLogic
{
    protected List<int> m_ParamList { get; private set; } = [];

    protected internal override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (ShopFormUISubViewParam)userData!;
        PlaceIn(param.Parent);
        this.Over();
        m_ParamList = param.ParamList;
    }
}
