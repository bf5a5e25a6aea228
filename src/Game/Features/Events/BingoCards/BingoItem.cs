/*
 * Draws one order of a bingo card as a button and keeps the state that it shows. InitItem binds an
 * order, works out its state from the delivered orders and the player's stock, and applies it at
 * once. ChangeStatue and Turn animate instead: Move shrinks the cell, runs the change at the
 * smallest point, and grows the cell back. Show is the one place that sets curType and the nodes
 * depending on it, so state changes must go through it.
 */
namespace Vantry.Game;

/// <summary>
/// The numeric value picks the variant of the card surface in Show, from 0 for Normal to 3 for
/// Done, so the order of the members matters.
/// </summary>
public enum BingoItemType
{
    /// <summary>The player doesn't have enough items for the order.</summary>
    Normal,

    /// <summary>The order can be delivered.</summary>
    Submit,
    /// <summary>
    /// The order has been delivered, but is not yet in a complete line.
    /// </summary>
    AlreadySubmit,

    /// <summary>The order is part of a complete row or column.</summary>
    Done,
}

/// <summary>An order on the card.</summary>
public sealed class BingoItem : Button
{
    private const float c_HalfMoveTime = 0.35f;
    private const float c_SmallScale = 0.3f;
    private const float c_Picture = 84;
    private const float c_OpenPicture = 70;

    private readonly Surface m_Card;
    private readonly UINode itemParent;
    private readonly UINode m_Tick;
    private readonly UINode m_Dot;
    private readonly Text countTxt;

    public BingoItem()
        : base("BingoItem")
    {
        SizeDelta = Preferred = new Vector2(164, 108);
        m_Card = new Surface("Order", WeekSurfaces.Order);
        this.With(
            m_Card.Stretched(),
            new UINode("Item", c_Picture, c_Picture).As(out itemParent).AtAnchor(0.5f, 0.5f),
            Ui.Text("", Role.Label, 1).As(out countTxt).Sized(110, 32).AtAnchor(1, 0, -10, 8),
            Ui.Tick(40).As(out Surface tick).AtAnchor(1, 1, 6, 6),
            new RedDot().As(out RedDot dot).AtAnchor(1, 1, 6, 6)
        );
        m_Tick = tick;
        m_Dot = dot;
    }

    public DRBingoOrder? Order { get; private set; }
    public BingoItemType curType { get; private set; }

    /// <summary>
    /// Needs loaded activity info. It may be called again for the same order: the picture then
    /// stays, while count and state are worked out anew.
    /// </summary>
    public void InitItem(DRBingoOrder config)
    {
        var activity = ActivityMgr.Instance.Get<BingoActivity>();
        bool isOther = Order != config;
        Order = config;
        if (isOther)
        {
            itemParent.DestroyChildren();
            itemParent.Add(Ui.Picture(UIExtension.GetUIEntityAssetName(config.ItemID), c_Picture).Stretched());
        }

        int count = activity.GetItemCount(config.ItemID);
        countTxt.Value =
            $"<color={(count >= config.ItemCount ? "#B6F07A" : "#F4473C")}>{GameUtility.ConversionUnitOfQuantity(count, 4)}</color>/{config.ItemCount}";
        var handedIn = activity.ActivityInfo!.bingoOrderIds;
        // The first match wins. A delivered order in a complete line becomes Done, not
        // AlreadySubmit, and the stock decides only for undelivered orders: 5 of 3 gives Submit, 2
        // of 3 gives Normal.
        Show(
            BingoRules.IsInLine(config.OrderID, handedIn) ? BingoItemType.Done
            : handedIn.Contains(config.OrderID) ? BingoItemType.AlreadySubmit
            : count >= config.ItemCount ? BingoItemType.Submit
            : BingoItemType.Normal
        );
    }

    /// <summary>Changes the state with an animation.</summary>
    /// <param name="isFlipped">Whether the cell turns like a card; otherwise it hops.</param>
    public void ChangeStatue(BingoItemType type, bool isFlipped) => Move(isFlipped, () => Show(type));

    /// <summary>Turns the cell when the next card appears.</summary>
    public void Turn() => Move(isFlipped: true, static () => { });

    private void Move(bool isFlipped, Action change)
    {
        // Earlier motions end first, so that two tweens don't write LocalScale at the same time.
        Motions.EndAll(this);
        Scope.Tween(1, isFlipped ? 0 : c_SmallScale, c_HalfMoveTime, Scale).SetEase(Eases.InQuad);
        Scope.Delay(
            c_HalfMoveTime,
            () =>
            {
                change();
                Scope.Tween(isFlipped ? 0 : c_SmallScale, 1, c_HalfMoveTime, Scale).SetEase(Eases.OutQuad);
            }
        );

        // A flip narrows only the width, down to 0; a hop shrinks both axes to 0.3.
        void Scale(float scale) => LocalScale = new Vector3(scale, isFlipped ? 1 : scale, 1);
    }

    private void Show(BingoItemType type)
    {
        curType = type;
        bool isOpen = type is BingoItemType.Normal or BingoItemType.Submit;
        m_Card.Variant = (int)type;
        countTxt.ActiveSelf = isOpen;
        m_Tick.ActiveSelf = !isOpen;
        m_Dot.ActiveSelf = type == BingoItemType.Submit;
        // Long counts reach below the picture.
        float size = isOpen ? c_OpenPicture : c_Picture;
        // An open order has a 70 picture moved by (-30, 14) to make room for the count; otherwise
        // it is 84 and centred.
        itemParent.Sized(size, size).AtAnchor(0.5f, 0.5f, isOpen ? -30 : 0, isOpen ? 14 : 0);
    }
}
