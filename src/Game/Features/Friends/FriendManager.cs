using CommonMap;
using GameExpand;

namespace Vantry.Game;

/// <summary>The player's friends and friend requests. Each concern has a file of its own.</summary>
public sealed partial class FriendManager : MonoSingLeton<FriendManager>
{
    private readonly List<USER_LIST_PROFILE_INFO> _friendsList = [];
    private readonly List<USER_LIST_PROFILE_INFO> _recommendList = [];
    private readonly List<USER_LIST_PROFILE_INFO> _searchList = [];

    public int FriendsCount { get; private set; }

    /// <summary>The player's friends: first those who are online, then the others by the time of their last visit.</summary>
    public IReadOnlyList<USER_LIST_PROFILE_INFO> FriendsList => SortByOfflineTime(_friendsList);
    public IReadOnlyList<USER_LIST_PROFILE_INFO> RecommendList => SortByOfflineTime(_recommendList);
    public IReadOnlyList<USER_LIST_PROFILE_INFO> SearchList => SortByOfflineTime(_searchList);

    /// <summary>Whether suggestions were loaded. While this is set, no others are requested.</summary>
    public bool isScearched { get; private set; }

    /// <summary>When new suggestions can be requested.</summary>
    public long NextCanRefreshTime { get; private set; }

    /// <summary>Whether the list of friends shows the buttons that end a friendship.</summary>
    public bool isManageMode { get; set; }

    /// <summary>The items that can be given to friends.</summary>
    public IReadOnlyList<int> FriendGiftConfigId { get; private set; } = [];

    public bool isFriend(int uid) => _friendsList.Exists(friend => friend.UserId == uid);

    public override void Init()
    {
        Scope.Handle<S_FRIEND_DEL_PUSH>(push => RemoveFriend(push.FriendUserId));
        Scope.Handle<S_FRIEND_APPLY_AGREE_PUSH>(push => Add(push.UserProfileInfo));
        Scope.Handle<S_FRIEND_INTIMACY_LEVEL_UP_PUSH>(OnIntimacyLevelUp);
        Scope.Handle<S_FRIEND_GIFT_LOG>(reply => GameEntry.Event.Fire(this, FriendGiftLogEventArgs.Create([.. reply.List])));
        Scope.Subscribe<GuideEventArgs>(OnGuideEvent);
    }

    public void Initialization()
    {
        FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Friends, UnlcokFriends);
        FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.FriendTree, UnlcokFriendTree);
    }

    /// <param name="action">Called after the answer, and also if there is none. In that case the list is unchanged.</param>
    public void C_FRIEND_LIST(Action? action = null) =>
        Scope.Ask(
            new C_FRIEND_LIST(),
            (S_FRIEND_LIST reply) =>
            {
                Replace(_friendsList, reply.UserList);
                action?.Invoke();
                OnFriendsChanged();
            },
            action
        );

    /// <summary>Asks for suggestions, also if some were loaded.</summary>
    public void ReadSuggestions(Action onRead)
    {
        isScearched = false;
        C_FRIEND_SEARCH_LIST("", onRead);
    }

    /// <summary>Asks for other suggestions, as the player wishes. He can do so again after a while.</summary>
    public void RefreshSuggestions(Action onRead)
    {
        NextCanRefreshTime = TimeUtility.GetClientEpochTimestamp() + GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.FriendRefreshCD;
        ReadSuggestions(onRead);
    }

    /// <param name="content">An id or a part of a name; "" for suggestions.</param>
    public void C_FRIEND_SEARCH_LIST(string content, Action action)
    {
        if (content == "" && isScearched)
        {
            return;
        }

        Scope.Ask(
            new C_FRIEND_SEARCH_LIST { SearchContent = content },
            (S_FRIEND_SEARCH_LIST reply) =>
            {
                Replace(content == "" ? _recommendList : _searchList, reply.UserList);
                isScearched |= content == "";
                action();
            }
        );
    }

    public void C_FRIEND_DELETE(int userId) =>
        Scope.Claim(
            new C_FRIEND_DELETE { FriendUserId = userId },
            (S_FRIEND_DELETE reply) =>
            {
                GameEntry.Event.Fire(this, DeleteFriendEventArgs.Create(reply.FriendUserId));
                ThinkingAnalyticsMgr.FriendResult("clean", reply.FriendUserId);
                RemoveFriend(reply.FriendUserId);
            }
        );

    /// <summary>Loads a player's public profile, which the card shows.</summary>
    public void C_USER_DETAIL_INFO(int userId, Action<USER_DETAIL_INFO> action) =>
        Scope.Ask(new C_USER_DETAIL_INFO { TargetUserId = userId }, (S_USER_DETAIL_INFO reply) => action(reply.Info));

    /// <summary>Loads a player's profile and opens the card.</summary>
    public void ShowCard(int userId, string? maybeReportContent = null) =>
        C_USER_DETAIL_INFO(
            userId,
            info =>
                GameEntry.UI.OpenUIForm(UIFormId.FriendInfoForm, new FriendInfoFormParam(info) { maybeReportContent = maybeReportContent })
        );

    public void C_FRIEND_VISITORS_INFO(Action<IReadOnlyList<FRIEND_VISITORS_LIST>> action) =>
        Scope.Ask(new C_FRIEND_VISITORS_INFO(), (S_FRIEND_VISITORS_INFO reply) => action([.. reply.FriendVisitorsList]));

    private static void Replace(List<USER_LIST_PROFILE_INFO> list, IEnumerable<USER_LIST_PROFILE_INFO> people)
    {
        list.Clear();
        list.AddRange(people);
    }

    // The sort is stable, so players who went offline at the same time keep their order.
    private static USER_LIST_PROFILE_INFO[] SortByOfflineTime(List<USER_LIST_PROFILE_INFO> list) =>
        [.. list.OrderByDescending(static person => person.OfflineTime == 0 ? int.MaxValue : person.OfflineTime)];

    private void UnlcokFriends()
    {
        PrepareRedDots();
        Scope.KeepUpToDate(ReadFriendLists);
        FriendGiftConfigId = GameResourceMgr.GetConfigIDByCategories(Categories.FriendGifts);
    }

    private void ReadFriendLists()
    {
        C_FRIEND_LIST();
        C_FRIEND_APPLY_LIST();
    }

    private void Add(USER_LIST_PROFILE_INFO? friend)
    {
        if (friend != null)
        {
            _friendsList.RemoveAll(each => each.UserId == friend.UserId);
            _friendsList.Add(friend);
            OnFriendsChanged();
            // The new friend may have sent a request, which is settled now.
            C_FRIEND_APPLY_LIST();
            GameEntry.Event.Fire(this, NewFriendApplyEventArgs.Create());
        }
    }

    private void RemoveFriend(int userId)
    {
        _friendsList.RemoveAll(friend => friend.UserId == userId);
        ChatManager.Instance.DeleteConversation(userId);
        OnFriendsChanged();
    }

    private void OnFriendsChanged()
    {
        FriendsCount = _friendsList.Count;
        foreach (var found in _recommendList.Concat(_searchList))
        {
            found.IsFriend = isFriend(found.UserId);
        }

        FriendUserData?.IsFriend = isFriend(curFriendID);
        ThinkingAnalyticsMgr.SetFriendsCount(FriendsCount);
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Friend));
        CheckIntimacyLevelRedDot();
    }
}
