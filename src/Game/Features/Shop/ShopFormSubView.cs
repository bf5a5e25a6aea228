namespace Vantry.Game;

/// <param name="Parent">The sheet of the mall below the tabs, on which the page lies.</param>
/// <param name="ParamList">The parameters of the page from the label's row.</param>
public readonly record struct ShopFormUISubViewParam(UINode Parent, List<int> ParamList);

/// <summary>The base class of pages in the mall that aren't shelves of goods.</summary>
public abstract class ShopFormSubView : UISubViewLogic
{
    protected List<int> m_ParamList { get; private set; } = [];

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (ShopFormUISubViewParam)userData!;
        AttachToParent(param.Parent);
        this.Stretched();
        m_ParamList = param.ParamList;
    }
}
