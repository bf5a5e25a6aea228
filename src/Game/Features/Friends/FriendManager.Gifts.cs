using GameExpand;

namespace Vantry.Game;

// What friends give each other.
public sealed partial class FriendManager
{
    /// <summary>Shows what a friend may be given.</summary>
    public void OpenGifts(int userId) =>
        C_USER_DETAIL_INFO(userId, static info => GameEntry.UI.OpenUIForm(UIFormId.FriendGiftForm, new FriendGiftFormParam(info)));

    /// <param name="type">See <see cref="GiftRules"/>.</param>
    /// <param name="giftId">What is bought for the friend, <paramref name="quantity"/> of it; or else the list says what is given.</param>
    /// <param name="callback">Takes how close the two are now.</param>
    public void C_FRIEND_GIFT(int type, int giftId, IEnumerable<FRIEND_GIFT_ITEM> itemList, int friendUserId, int quantity, Action<int> callback) => Scope.Claim(
        new C_FRIEND_GIFT { Type = type, GiftId = giftId, ItemList = { itemList }, FriendUserId = friendUserId, Quantity = quantity },
        (S_FRIEND_GIFT reply) => callback(reply.Intimacy));

    /// <summary>What others gave. The server also tells it when somebody has given something.</summary>
    public void C_FRIEND_GIFT_LOG(Action<IReadOnlyList<FRIEND_GIFT_LOG_INFO>> callback) =>
        Scope.Ask(new C_FRIEND_GIFT_LOG(), (S_FRIEND_GIFT_LOG reply) => callback([.. reply.List]));
}
