using GameExpand;

namespace Vantry.Game;

// Gifts between friends.
public sealed partial class FriendManager
{
    /// <summary>Opens the form with the gifts for a friend.</summary>
    public void OpenGifts(int userId) =>
        C_USER_DETAIL_INFO(userId, static info => OpenOnTop(UIFormId.FriendGiftForm, new FriendGiftFormParam(info)));

    /// <summary>Opens the list of the gifts that the player has received.</summary>
    public static void OpenGiftLog() => OpenOnTop(UIFormId.FriendGiftLogForm);

    // Gifts and their list lead to each other, so the form may be open further down.
    private static void OpenOnTop(UIFormId form, object? userData = null)
    {
        if (GameEntry.UI.GetUIForm(form) is { } older && older.UIGroup.CurrentUIForm != older)
        {
            GameEntry.UI.CloseUIForm(older);
        }

        GameEntry.UI.OpenUIForm(form, userData);
    }

    /// <param name="type">The kind of gift: see <see cref="GiftRules"/>.</param>
    /// <param name="giftId">The gift that is bought, <paramref name="quantity"/> times. Gifts that the player owns are in the list
    /// instead.</param>
    /// <param name="callback">Called with the new intimacy.</param>
    public void C_FRIEND_GIFT(
        int type,
        int giftId,
        IEnumerable<FRIEND_GIFT_ITEM> itemList,
        int friendUserId,
        int quantity,
        Action<int> callback
    ) =>
        Scope.Claim(
            new C_FRIEND_GIFT
            {
                Type = type,
                GiftId = giftId,
                ItemList = { itemList },
                FriendUserId = friendUserId,
                Quantity = quantity,
            },
            (S_FRIEND_GIFT reply) =>
            {
                GameEntry.Sound.PlayUISound(SoundId.Gift);
                callback(reply.Intimacy);
            }
        );

    /// <summary>Loads the gifts that the player has received. The server also sends them after each new gift.</summary>
    public void C_FRIEND_GIFT_LOG(Action<IReadOnlyList<FRIEND_GIFT_LOG_INFO>> callback) =>
        Scope.Ask(new C_FRIEND_GIFT_LOG(), (S_FRIEND_GIFT_LOG reply) => callback([.. reply.List]));
}
