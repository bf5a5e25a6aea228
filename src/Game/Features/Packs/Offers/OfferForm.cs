/*
 * Draws the offers that a derived form supplies through Packs, and passes purchases back to it
 * through OnBtnPurchase. Build creates the empty controls. The Show without a parameter reads
 * Packs, picks the pack to show and creates the toggles; the Show with a pack fills the controls
 * and sets m_Shown and SelectedProduct. A derived form must set up whatever its Packs depends on,
 * and SelectedProduct, before it calls Show, and calls it again when its packs change.
 */
namespace Vantry.Game;

/// <summary>The data of a pack in an <see cref="OfferForm"/>.</summary>
/// <param name="Words">What the elf in the form says about the pack.</param>
/// <param name="Style">The style of the book, from 1 on.</param>
/// <param name="Hero">Creates the figure in the book.</param>
internal sealed record OfferPack(int Product, float Price, string Words, int Style, Func<UINode> Hero)
{
    /// <summary>The text on the book's ribbon.</summary>
    public string Title { get; init; } = "";
    /// <summary>
    /// Needs at least one entry if Hero doesn't create an Image, because the toggle then shows the
    /// first gain instead.
    /// </summary>
    public List<CommonRewardInfo> Gains { get; init; } = [];
    /// <summary>
    /// The line with the old price is hidden unless this is above 0.
    /// </summary>
    public int OldPrice { get; init; }
    public string Worth { get; init; } = "";
    /// <summary>
    /// An empty text hides the line.
    /// </summary>
    public string Quota { get; init; } = "";

    /// <summary>When the offer ends; 0 for never.</summary>
    public int End { get; init; }
}

/// <summary>
/// The base class of forms with up to three packs. One at a time is shown in a pop-up book, with its rewards and its price.
/// </summary>
public abstract class OfferForm : UGuiForm
{
    private const int c_MaxPacks = 3;
    private const float c_Height = 540;
    /// <summary>
    /// The upper edge of the content, 1334 - 540 = 794. The scene is placed upwards from it: the
    /// book, for example, reaches from 254 to 748.
    /// </summary>
    private const float c_Top = 1334 - c_Height;
    private const float c_GiftSize = 104;

    // The backgrounds, by the style of a pack.
    private static readonly string[] m_ImageBgStr =
    [
        "Garden",
        "Clouds",
        "Night",
        "Closet",
        "Closet",
        "Garden",
        "Clouds",
        "Night",
        "Closet",
        "Closet",
    ];

    private ScenePage m_Page = null!;
    private Image m_ImageTitle = null!;
    private UINode m_ImageBgParent = null!;
    private UINode m_ImageMain = null!;
    private UINode m_Words = null!;
    private UINode m_Toggles = null!;
    private GridBox m_RewardList = null!;
    private Text m_TxtWearers = null!;
    private Text m_TxtOriginalPrice = null!;
    private Text m_TxtBuyLimit = null!;
    private WorthTag m_Worth = null!;
    private PackTime m_Time = null!;
    private TextButton m_BtnPurchase = null!;
    /// <summary>
    /// The pack on the page, or null while the form is closed. It is what a purchase refers to, and
    /// its style tells whether the book must be replaced.
    /// </summary>
    private OfferPack? m_Shown;

    /// <summary>The packs that can be bought now.</summary>
    private protected abstract IEnumerable<OfferPack> Packs { get; }

    /// <summary>The product that is shown first, and then the one that was chosen.</summary>
    protected int SelectedProduct { get; set; }

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", Scenery.Study with { HorizonHeight = 300 }, c_Height)
        {
            Close = Close,
            MinHeight = 340,
            MaxZoom = 1.1f,
        };
        m_Page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(60, c_Top - 698, 630),
            new UINode("Book").As(out m_ImageBgParent).FromTopLeft(45, c_Top - 540, 660, 494),
            new UINode("Hero", 1, 1).As(out m_ImageMain).CenteredAt(375, c_Top - 58),
            new Image().As(out m_ImageTitle).Sized(88).CenteredAt(375, c_Top - 470)
        );
        m_Page.Overlay.With(
            new UINode("Words").As(out m_Words).FromTopLeft(165, 128, 420, 96),
            new WorthTag().As(out m_Worth).FromTopLeft(40, c_Top - 84)
        );
        m_Page.Add(new PackTime().As(out m_Time).FromTopLeft(20, 104));
        m_RewardList = Ui.Grid(c_GiftSize, c_GiftSize);
        m_RewardList.MainAlign = Align.Center;
        m_Page.SetContent(
            Ui.Column(
                new UINode("Toggles").As(out m_Toggles).Sized(0, 136),
                m_RewardList,
                Ui.Text("", Role.Soft, 0.5f).As(out m_TxtWearers).Sized(0, 30),
                Ui.Text("", Role.Soft, 0.5f).As(out m_TxtOriginalPrice).Sized(0, 30),
                Ui.Text("", Role.Soft, 0.5f).As(out m_TxtBuyLimit).Sized(0, 30)
            )
        );
        m_Page.SetButtons(Ui.Button("", Theme.Buy, Purchase).As(out m_BtnPurchase));
        return m_Page;
    }

    /// <summary>
    /// Gets the pack as it was when it was shown. The offer may have changed since, so checks
    /// against the current state belong in the override.
    /// </summary>
    private protected abstract void OnBtnPurchase(OfferPack pack);

    protected void Show()
    {
        // Packs is read once into an array, so that the indexes of the toggles and the chosen pack
        // refer to the same list.
        OfferPack[] packs = [.. Packs.Take(c_MaxPacks)];
        if (packs.Length == 0)
        {
            Close();
            return;
        }

        // FindIndex gives -1 if the selected product is no longer offered or is 0, and Max turns
        // that into the first pack.
        int chosen = Math.Max(0, Array.FindIndex(packs, pack => pack.Product == SelectedProduct));
        m_Toggles.DestroyChildren();
        m_Toggles.ActiveSelf = packs.Length > 1;
        if (packs.Length > 1)
        {
            // Hero is called here for the toggle and again for the book, so each place gets a node
            // of its own. Only plain pictures fit a toggle; for other figures the first gain is
            // shown.
            m_Toggles.Add(
                Ui.ToggleRow(
                        chosen,
                        i => Show(packs[i]),
                        [
                            .. packs.Select(static pack => new Choice(
                                pack.Hero() is Image picture ? picture.Sized(82) : UIExtension.Gift(pack.Gains[0], 82, showsOne: false),
                                Texts.Get("Common/CountYuan", pack.Price),
                                216
                            )),
                        ]
                    )
                    .Stretched()
            );
        }

        Show(packs[chosen]);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        // With null here, the next opening always plays the book's animation from the start, even
        // for the same style.
        m_Shown = null;
        base.OnClose(isShutdown, userData);
    }

    private void Show(OfferPack pack)
    {
        // Between packs of the same style the book stays, so its animation isn't restarted. This
        // compares with the previous pack and must therefore come before m_Shown is set.
        if (m_Shown?.Style != pack.Style)
        {
            m_ImageBgParent.DestroyChildren();
            // Styles count from 1, so style 3 takes entry 2, "Night". The array allows styles from
            // 1 to 10.
            m_ImageBgParent.Add(PackParts.Play("TimeLimitPack/" + m_ImageBgStr[pack.Style - 1], "Effect", "Idle").Stretched());
        }

        m_ImageTitle.Sprite = pack.Title == "" ? null : Sprites.Get("PackImg/Title/" + pack.Title);
        m_Shown = pack;
        // Remembers the choice, so that a later refresh stays on this pack as long as it is
        // offered.
        SelectedProduct = pack.Product;
        m_Page.Sign.SetTitle(Texts.Get(GameEntry.ConfigTable.Tables.DTProduct[pack.Product].KeyName));
        m_ImageMain.DestroyChildren();
        m_ImageMain.Add(pack.Hero().AtAnchor(0.5f, 0));
        m_Words.DestroyChildren();
        m_Words.Add(Ui.SpeechBubble(pack.Words, 420, 96, 2));
        PackParts.ShowGifts(m_RewardList, pack.Gains, c_GiftSize);
        // Finds the first gain that is a dress by looking up each id in the dress table. Further
        // dresses don't affect the text about the wearers.
        var dress = pack
            .Gains.Select(static gain => GameEntry.ConfigTable.Tables.DTElfCloth.GetOrDefault(gain.configId))
            .FirstOrDefault(static row => row != null);
        m_TxtWearers.ActiveSelf = dress != null;
        m_TxtWearers.Value = dress == null ? "" : ThingFacts.WearersOf(dress);
        m_TxtOriginalPrice.ActiveSelf = pack.OldPrice > 0;
        m_TxtOriginalPrice.Value = Texts.Get("Pack/Single", pack.OldPrice);
        m_TxtBuyLimit.ActiveSelf = pack.Quota != "";
        m_TxtBuyLimit.Value = pack.Quota;
        m_Worth.Worth = pack.Worth;
        m_Time.End = pack.End;
        m_BtnPurchase.Label = Texts.Get("Common/YuanCount", pack.Price);
    }

    private void Purchase()
    {
        if (m_Shown != null)
        {
            OnBtnPurchase(m_Shown);
        }
    }
}
