/*
 * Draws one place of the production queue and turns taps into the action that fits its status.
 * OnOpen takes the status, batch and callbacks, and calls Refresh only if something visible has
 * changed. Refresh rebuilds the content, and Tick then updates the countdown and ring until the
 * time is over, when it switches the place to finished. Taps on the place and on its inner buttons
 * all end in OnBtnClick, which chooses the callback by status. OnClose clears the state, so the
 * next opening draws the place again.
 */
namespace Vantry.Game;

/// <summary>A place for one batch: the product, its progress, and what a tap does.</summary>
internal sealed class ProductFormItem : Button
{
    public const int Empty = 0;
    public const int Running = 1;
    public const int Finished = 2;
    public const int Buyable = 3;
    public const int Locked = 4;

    /// <summary>
    /// Differs from each status that the form passes in, so the first OnOpen after creation or
    /// OnClose always draws the content.
    /// </summary>
    private const int c_NotShown = -1;

    private readonly UINode m_Content = new UINode("Content").Stretched();
    private Text? m_TxtCountdown;
    private RoundButton? m_BtnAccelerate;
    private BatchRing? m_Progress;
    private int m_Status = c_NotShown;
    private bool m_IsBed;
    private ItemNumGroup? m_Price;
    private Action<ProductFormItem>? m_OnReap;
    private Action? m_OnUnlock;
    private Action<ProductQueueItem>? m_OnAccelerate;

    public ProductFormItem()
        : base("ProductFormItem")
    {
        this.Sized(131, 140);
        Add(m_Content);
        Clicked += OnBtnClick;
    }

    /// <summary>The batch; null if nothing is made in this place.</summary>
    public ProductQueueItem? ProductItem { get; private set; }

    public void OnOpen(
        int status,
        ProductQueueItem? productItem,
        ProductBuildItemCtrl productBuildCtrl,
        Action<ProductFormItem> onReap,
        Action onUnlock,
        Action<ProductQueueItem> onAccelerate
    )
    {
        // Batches are compared by reference. One whose times were updated in place counts as
        // unchanged, and Tick picks up its new times.
        var former = (m_Status, ProductItem, m_IsBed, m_Price);
        m_Status = status;
        ProductItem = productItem;
        // Stored before the comparison, so an unchanged place also gets the current callbacks.
        m_OnReap = onReap;
        m_OnUnlock = onUnlock;
        m_OnAccelerate = onAccelerate;
        m_IsBed = productBuildCtrl.BuildDef.BuildID is HouseId.Orchard or HouseId.Patch;
        // The price of the building's next place, the same for all its places; only a buyable one
        // shows it.
        m_Price = HomeRules.NextSlotPrice(productBuildCtrl.BuildDef, productBuildCtrl.ProductInfo.ProductQueueCount);
        // An unchanged place keeps its buttons, since the player may be pressing one of them.
        if (former != (m_Status, ProductItem, m_IsBed, m_Price))
        {
            Refresh();
        }
    }

    public void Refresh()
    {
        m_Content.DestroyChildren();
        // The old nodes have just been destroyed. Clearing the references keeps Tick and
        // OnBtnClick from using them, since not every status creates new ones.
        m_TxtCountdown = null;
        m_BtnAccelerate = null;
        m_Progress = null;
        Alpha = m_Status == Locked ? 0.5f : 1;
        // Empty and locked places don't react to taps. For a running batch, Tick decides again.
        IsEnabled = m_Status is not (Empty or Locked);
        var dish = m_Content.Add(
            new Surface(ProductItem == null ? "DishEmpty" : "Dish", PageSurfaces.Dish)
            {
                Color =
                    ProductItem != null ? Theme.White
                    : m_IsBed ? Theme.Go.Lighten(0.55f)
                    : Theme.PaperDeep,
                Variant = ProductItem == null ? 1 : 0,
            }
        );
        dish.Sized(124, 94).AtAnchor(0.5f, 1, 0, -10);
        if (m_Status is Buyable or Locked)
        {
            m_Content.Add(Ui.Padlock(46).AtAnchor(0.5f, 1, 0, -30));
        }

        if (m_Status == Buyable && m_Price is { } price)
        {
            m_Content.Add(
                Ui.Button("", Theme.Buy, OnBtnClick)
                    .ShowPrice(price.ID, price.Num)
                    .Named("m_TxtUnlockable")
                    .Sized(104, 46)
                    .AtAnchor(0.5f, 0)
            );
        }

        if (ProductItem is not { } batch)
        {
            return;
        }

        if (m_Status == Running)
        {
            m_Progress = m_Content.Add(new BatchRing().Sized(124, 94).AtAnchor(0.5f, 1, 0, -10));
        }

        m_Content.Add(Ui.Picture(UIExtension.GetUIEntityAssetName(batch.ConfigId), 84).AtAnchor(0.5f, 1, 0, -4));
        m_Content.Add(Ui.Text($"x{batch.ProductNum}", Role.Label, 1).Sized(60, 30).AtAnchor(1, 1, -4, -50));
        if (m_Status == Finished)
        {
            m_Content
                .Add(Ui.Button(Texts.Get("Common/Btn/Receive"), Theme.Go, OnBtnClick).Named("m_BtnReap").Sized(112, 46).AtAnchor(0.5f, 0))
                .Add(new RedDot().AtAnchor(1, 1, 6, 8));
            // A finished place gets no countdown, speed-up button or ring.
            return;
        }

        m_TxtCountdown = m_Content.Add(Ui.Text("", Role.Label, 0.5f).Sized(126, 34).AtAnchor(0.5f, 0, 0, 4));
        m_BtnAccelerate = m_Content.Add(
            new RoundButton("Attribute/Speed", "", Theme.Calm, 46).Named("m_BtnAccelerate").AtAnchor(1, 1, 2, 2)
        );
        m_BtnAccelerate.Clicked += OnBtnClick;
        // Fills in the countdown at once, which would otherwise stay blank until the next tick.
        Tick();
    }

    /// <summary>Updates the progress. A batch shows as finished as soon as its time is over.</summary>
    public void Tick()
    {
        if (m_Status != Running || ProductItem is not { } batch || m_TxtCountdown == null)
        {
            return;
        }

        int now = (int)TimeUtility.GetClientEpochTimestamp();
        if (now >= batch.EndTime)
        {
            // Set before Refresh, which calls Tick only for a running batch, so the two don't call
            // each other endlessly.
            m_Status = Finished;
            Refresh();
            return;
        }

        // The server's clock may be a second ahead, and a batch that has just started must not show as waiting.
        bool hasBegun = now >= batch.RequestTime - 1;
        // While the batch waits for its start, the place can't be tapped, and both the speed-up
        // button and the ring are hidden.
        IsEnabled = m_BtnAccelerate!.ActiveSelf = m_Progress!.ActiveSelf = hasBegun;
        // A batch that started at 1000 and takes 60 seconds has a share of 15 / 60 = 0.25 at 1015.
        // At 999 the share is 0, not negative, and a WaitTime of 0 is divided by 1.
        m_Progress.Share = (float)Math.Max(0, now - batch.RequestTime) / Math.Max(1, batch.WaitTime);
        m_TxtCountdown.Value = hasBegun ? TimeUtility.FormatNowLeftTime_DayCh(batch.EndTime) : Texts.Get("UI/Operate/WaitingQueue");
    }

    public void OnBtnClick()
    {
        if (m_Status == Buyable)
        {
            m_OnUnlock?.Invoke();
        }
        else if (m_Status == Finished)
        {
            m_OnReap?.Invoke(this);
        }
        else if (m_Status == Running && m_BtnAccelerate is { ActiveSelf: true })
        {
            // Reached only once the batch has begun, because Tick hides the button before that.
            m_OnAccelerate?.Invoke(ProductItem!);
        }
    }

    public void OnClose()
    {
        m_Content.DestroyChildren();
        // Without this, reopening with the same status and no batch would count as unchanged and
        // leave the place blank.
        m_Status = c_NotShown;
        ProductItem = null;
        m_TxtCountdown = null;
        m_BtnAccelerate = null;
        m_Progress = null;
    }

    /// <summary>The ring around the dish that shows a batch's progress.</summary>
    private sealed class BatchRing() : UINode("BatchRing")
    {
        public float Share { get; set; }

        protected override void OnDraw(SKCanvas canvas, float alpha)
        {
            var rect = Rect;
            // The ground ring depends only on the size, so the size is its cache key; the share
            // changes and is painted separately. At a width of 124 the oval is inset by 6.2 and
            // drawn with a line of 12.4, which keeps the line inside the rectangle.
            PaintCache.Draw(
                canvas,
                rect,
                new PaintCache.Key("Round", rect.Width, rect.Height),
                0,
                static (c, r, _) => c.DrawOval(r.Inset(r.Width / 20), Pen.Line(Theme.PaperLine, r.Width / 10)),
                alpha
            );
            PaintCache.Ring(canvas, rect, Share, alpha);
        }
    }
}
