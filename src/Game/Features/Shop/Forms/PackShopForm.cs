namespace Vantry.Game;

/// <summary>A shop of packs that some feature has opened.</summary>
public sealed class PackShopForm : UGuiForm
{
    private Window m_Window = null!;
    private UINode m_TimeParent = null!;
    private ListView m_Adapter = null!;
    private PackShopFormParam? m_Param;

    protected override UINode Build() => PopUp(Ui.Window("", 740, 900, Ui.Column(
        new UINode("TimeParent", 320, 44).As(out m_TimeParent),
        new ListView(static () => new ShopBaseItem(), (cell, i) =>
            ((ShopBaseItem)cell).OnInit(m_Param!.AdKey, m_Param.ShopDatas[i], m_Param.StartNode, m_Param.RedDotPath, m_Param.OnBuyPack))
        {
            Columns = 3, Cell = new Vector2(ShopBaseItem.c_Width, ShopBaseItem.c_Height), Gap = 8
        }.As(out m_Adapter).Growing()), Close).As(out m_Window).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (PackShopFormParam)userData!;
        m_Window.Title = m_Param.Title;
        m_TimeParent.ActiveSelf = m_Param.EndTime > 0;
        if (m_Param.EndTime > 0)
        {
            WhileOpen.OpenUISubView(UISubViewId.CommonTimeView, new CommonTimeViewParam(m_Param.EndTime, view =>
            {
                view.PlaceIn(m_TimeParent);
                view.At(0.5f, 0.5f);
            }, OnCountDownEndFunc: Close));
        }
        m_Adapter.SetCount(m_Param.ShopDatas.Count);
    }
}
