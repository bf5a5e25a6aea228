using CommonMap;

namespace Vantry.Game;

/// <param name="page">0 for the gifts, 1 for the rewards of intimacy.</param>
/// <param name="tag">The kind of gifts that is selected.</param>
public sealed record FriendGiftFormParam(USER_DETAIL_INFO dInfo, int page = 0, int tag = 0);
