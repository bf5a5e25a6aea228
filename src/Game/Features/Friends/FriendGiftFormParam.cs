using CommonMap;

namespace Vantry.Game;

/// <param name="page">0 for gifts, 1 for what closeness brings.</param>
/// <param name="tag">Which kind of gifts.</param>
public sealed record FriendGiftFormParam(USER_DETAIL_INFO dInfo, int page = 0, int tag = 0);
