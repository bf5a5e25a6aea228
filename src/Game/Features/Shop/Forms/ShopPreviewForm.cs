/*
 * Presents one pack in a window and lets the player go on to buy it. Build creates the empty
 * nodes, and OnOpen fills them from the goods in ShopPreviewParam, clearing what an earlier pack
 * left behind. The purchase itself belongs to the caller, whose OnBuy callback runs when the
 * button is tapped.
 */
namespace Vantry.Game;

/// <summary>Shows one pack in detail: its picture, its description, everything in it, and its price.</summary>
public sealed class ShopPreviewForm : UGuiForm
{
    private const float c_ThingSize = 104;
    private const float c_SingleThingSize = 190;

    private UINode TopIma = null!;
    private Text m_name = null!;
    private Text m_description = null!;
    private Text m_Quota = null!;
    private GridBox m_Things = null!;
    private TextButton m_BtnBuy = null!;
    private ShopPreviewParam? param;

    protected override UINode Build()
    {
        var window = Ui.Window(
            Texts.Get("Function/Shop"),
            640,
            830,
            Ui.Column(
                Ui.Box(
                    560,
                    210,
                    new Rays(Theme.Lamp).Sized(330).AtAnchor(0.5f, 0.5f),
                    new UINode("TopIma").As(out TopIma).Sized(360, 200).AtAnchor(0.5f, 0.5f)
                ),
                Ui.Text("", Role.Heading, 0.5f).As(out m_name).Sized(0, 40),
                Ui.Paragraph("", Role.Soft, 0.5f).As(out m_description),
                Ui.Grid(c_ThingSize, c_ThingSize).As(out m_Things),
                Ui.Text("", Role.Tiny, 0.5f).As(out m_Quota).Sized(0, 26),
                Ui.Button("", Theme.Buy, OnBtnBuy).As(out m_BtnBuy).Named("BtnBuy").Sized(0, 80)
            ),
            Close
        );
        m_Things.MainAlign = Align.Center;
        return AnimatePanel(window.FitHeight(300).AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        param = (ShopPreviewParam)userData!;
        var goods = param.Goods;
        TopIma.DestroyChildren();
        // A pack without a picture shows its first gain enlarged instead, so such a pack must have
        // at least one gain.
        TopIma
            .Add(
                goods.Image == ""
                    ? UIExtension.Gift(goods.Gains[0], c_SingleThingSize, showsOne: false)
                    : Ui.Picture("Shop/" + goods.Image).Sized(360, 200)
            )
            .AtAnchor(0.5f, 0.5f);
        m_name.Value = Texts.Get(goods.Product.KeyName);
        m_description.Value = Texts.Get(goods.Product.KeyDesc);
        m_Quota.Value = goods.Quota;
        // Some products are described by their name alone.
        m_description.ActiveSelf = m_description.Value != m_name.Value;
        m_Things.DestroyChildren();
        // Leaves out the gain that already stands enlarged above. Of three gains, a pack without a
        // picture lists two here, and one with a picture lists all three.
        goods.Gains.Skip(goods.Image == "" ? 1 : 0).ToList().ForEach(gain => m_Things.Add(UIExtension.Gift(gain, c_ThingSize)));
        goods.ShowPrice(m_BtnBuy);
        m_BtnBuy.Offer = $"{goods.Id}";
    }

    /// <summary>
    /// Closes first, so that whatever the callback opens doesn't appear while this window is still
    /// in use. OnBuy may be null, and then the button only closes the form.
    /// </summary>
    private void OnBtnBuy()
    {
        Close();
        param!.OnBuy?.Invoke();
    }
}
