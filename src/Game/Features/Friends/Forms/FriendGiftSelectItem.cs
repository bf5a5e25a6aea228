/*
 * Builds two kinds of gift tile: one for choosing among owned gifts and one for buying a gift.
 * Both are put together in their constructors and store nothing, so a changed amount needs a new
 * tile. Taps are reported through the callbacks passed in, and the caller makes the actual change.
 */
namespace Vantry.Game;

/// <summary>A gift that the player owns. A tap adds one to the selection, the button in its corner removes one.</summary>
internal sealed class FriendGiftSelectItem : UINode
{
    public const float c_Width = 156;
    public const float c_Height = 186;

    public FriendGiftSelectItem(int configId, int num, int selectedNum, Action<int> select)
        : base(nameof(FriendGiftSelectItem), c_Width, c_Height)
    {
        var row = GameEntry.ConfigTable.Tables.DTItemDef[configId];
        var slot = new Slot(Sprites.Get(UIExtension.GetUIEntityAssetName(configId)), (int)row.Quality, $"{num}").Named("Gift");
        // The callback receives the new total for this gift, not a step: with 2 selected, a tap
        // passes 3 and the minus button passes 1.
        slot.Clicked += () => select(selectedNum + 1);
        this.With(
            slot.Sized(136, 133).AtAnchor(0.5f, 1, 0, -18),
            Ui.Pill("Particle/heart", $"+{GiftRules.ClosenessOf(row)}", 32).AtAnchor(0.5f, 0)
        );
        // Without a selection there is no minus button, so it can't pass a number below 0.
        if (selectedNum > 0)
        {
            this.With(
                new Badge($"{selectedNum}", Theme.Go).Sized(50, 36).AtAnchor(0, 1, 2, -8),
                Ui.Button("−", Theme.Stop, () => select(selectedNum - 1)).Named("Subtract").Sized(48, 48).AtAnchor(1, 1, 0, -4)
            );
        }
    }
}

/// <summary>A gift that the player buys for a friend.</summary>
internal sealed class FriendGiftExchangeItem : UINode
{
    /// <summary>
    /// The row must have a price, because ConsumedCurrency is read without a null check. The row's
    /// ID in the button's name tells the buy buttons apart.
    /// </summary>
    public FriendGiftExchangeItem(DRFriendsGift row, Action OnExchangeOnClick)
        : base(nameof(FriendGiftExchangeItem), 216, 300) =>
        Add(
            Ui.Card()
                .Stretched()
                .With(
                    Ui.Picture(UIExtension.GetUIEntityAssetName(row.ItemID), 112).AtAnchor(0.5f, 1, 0, -14),
                    Ui.Text(GameResourceMgr.GetResourceName(row.ItemID), Role.Note, 0.5f).Sized(200, 30).AtAnchor(0.5f, 1, 0, -132),
                    Ui.Pill("Particle/heart", $"+{row.AddIntimacy}", 38).AtAnchor(0.5f, 1, 0, -170),
                    Ui.Button("", Theme.Buy, OnExchangeOnClick)
                        .ShowPrice(row.ConsumedCurrency!.ID, row.ConsumedCurrency.Num)
                        .Named($"Buy{row.ID}")
                        .Sized(184, 60)
                        .AtAnchor(0.5f, 0, 0, 16)
                )
        );
}
