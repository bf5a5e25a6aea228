using Club;
using CommonMap;

namespace Vantry.Game;

/// <summary>The player's club, and the search for others. The contest has a file of its own.</summary>
public sealed partial class SocialClubMgr : MonoSingLeton<SocialClubMgr>
{
    private const string c_RedDot = nameof(GameFunctionType.SocialClub);
    private const string c_LevelUpDot = c_RedDot + ".LevelUp";
    private const string c_ApplicationsDot = c_RedDot + ".Apply";
    private const string c_RecommendTimer = "SocialClub_RecommendList";
    private const string c_InfoTimer = "SocialClub_Info";
    private const int c_Joined = 0;
    private const int c_Left = 1;
    private const int c_Expelled = 2;
    private const int c_Founded = 3;

    // The player's data may name another club after an interruption, of which he hasn't heard yet.
    private int m_KnownClubId;

    /// <summary>The player's club; null until the server has sent it, and after the player has left.</summary>
    public S_CLUB_INFO? SelfClubInfo { get; private set; }
    public List<CLUB_LIST_PROFILE_INFO> RecommendList { get; } = [];
    public List<CLUB_LIST_PROFILE_INFO> SearchList { get; } = [];

    /// <summary>The players who have applied to the club.</summary>
    public List<USER_LIST_PROFILE_INFO> ApplyList { get; } = [];

    /// <summary>The members, ordered by this week's donations.</summary>
    public List<USER_LIST_PROFILE_INFO> RankingList { get; } = [];

    /// <summary>The root of all red dots about the club.</summary>
    public RedDotNode StartNode { get; } = GameEntry.RedDot.GetOrAddNode(c_RedDot);

    /// <summary>Whether suggestions were loaded. While this is set, no others are requested.</summary>
    public bool isScearched { get; private set; }

    /// <summary>When new suggestions can be requested.</summary>
    public long NextCanRefreshTime { get; private set; }

    /// <summary>Whether the lists of members show the buttons that remove a member.</summary>
    public bool isManageMode { get; set; }

    /// <summary>Whether the lists of members are ordered by this week's donations.</summary>
    public bool isWeekMode { get; set; }

    /// <summary>The player's position in the club; 0 without a club.</summary>
    public int Position => SelfClubInfo?.Position ?? 0;

    private static Userdata Data => AccountCtrl.Instance.info!.data!;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public override void Init()
    {
        Scope.Handle<S_CLUB_AUTH_ALLOW>(OnAuthAllow);
        Scope.Handle<S_CLUB_USER_EXPEL_NOTIFY>(OnExpelled);
        Scope.Handle<S_CLUB_EXP_CHANGE_NOTIFY>(OnExpChange);
        Scope.Handle<S_CLUB_APPLY_NOTIFY>(push =>
        {
            if (push.ClubId == Data.ClubID && Position > ClubRules.Member)
            {
                C_CLUB_APPLY_LIST(OnClubChanged);
            }
        });
        ListenToContest();
    }

    public override void Dispose()
    {
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_RecommendTimer);
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_InfoTimer);
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_ContestTimer);
        base.Dispose();
    }

    public void Initialization() => FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.SocialClub, UnlcokSocialClub);

    /// <summary>Loads the data for the club's main form, or clubs to join if the player has none.</summary>
    public void OpenClub(Action<UIFormId> onReady)
    {
        if (Data.ClubID != 0)
        {
            C_CLUB_INFO(() => C_CLUB_CONTRIBUTION_RANKING(() => onReady(UIFormId.SocialClubMainForm)));
        }
        else
        {
            C_CLUB_SEARCH("", () => ReadAnswers(() => onReady(UIFormId.SocialClubStartForm)));
        }
    }

    /// <param name="text">An id or a part of a name; "" for suggestions, which are requested only if none are loaded.</param>
    public void C_CLUB_SEARCH(string text, Action? callback = null)
    {
        if (text == "" && isScearched)
        {
            callback?.Invoke();
            return;
        }

        Scope.Ask(
            new C_CLUB_SEARCH { SearchContent = text },
            (S_CLUB_SEARCH reply) =>
            {
                Replace(isScearched ? SearchList : RecommendList, reply.ClubList);
                isScearched = true;
                callback?.Invoke();
            }
        );
    }

    /// <summary>Asks for other suggestions, as the player wishes. He can do so again after a while.</summary>
    public void RefreshSuggestions(Action onRead)
    {
        isScearched = false;
        C_CLUB_SEARCH(
            "",
            () =>
            {
                NextCanRefreshTime = TimeUtility.GetClientEpochTimestamp() + Tables.DTGlobalConstant.Data.GuildRefreshCD;
                onRead();
            }
        );
    }

    /// <summary>Updates the clubs at which the player has applied, since one that refuses doesn't tell.</summary>
    public void ReadAnswers(Action? onRead = null)
    {
        CLUB_LIST_PROFILE_INFO[] asked = [.. RecommendList.Concat(SearchList).Where(static club => club.Status == ClubRules.Applied)];
        if (asked.Length == 0)
        {
            onRead?.Invoke();
            return;
        }

        Read("", asked);

        void Read(string text, CLUB_LIST_PROFILE_INFO[] unread) =>
            Scope.Ask(
                new C_CLUB_SEARCH { SearchContent = text },
                (S_CLUB_SEARCH reply) =>
                {
                    foreach (var club in unread)
                    {
                        club.Status = reply.ClubList.FirstOrDefault(each => each.ClubId == club.ClubId)?.Status ?? club.Status;
                    }

                    // Of many clubs only some are suggested. Each of the others is asked for by its number, whether it is still there or not.
                    unread = [.. unread.Where(club => $"{club.ClubId}" != text && reply.ClubList.All(each => each.ClubId != club.ClubId))];
                    if (unread.Length > 0)
                    {
                        Read($"{unread[0].ClubId}", unread);
                        return;
                    }

                    if (Array.Exists(asked, static club => club.Status != ClubRules.Applied))
                    {
                        GameEntry.Event.Fire(this, ClubApplicationEventArgs.Create());
                    }

                    onRead?.Invoke();
                },
                onRead
            );
    }

    public void C_CLUB_DETAIL_INFO(int clubId, Action<S_CLUB_DETAIL_INFO> callback) =>
        Scope.Ask(new C_CLUB_DETAIL_INFO { ClubId = clubId }, callback);

    public void C_CLUB_PROFILE_DETAIL_INFO(int clubId, Action<S_CLUB_PROFILE_DETAIL_INFO> callback) =>
        Scope.Ask(new C_CLUB_PROFILE_DETAIL_INFO { ClubId = clubId }, callback);

    public void C_CREATE_CLUB(string name, int badgeId, int tagId, string announcement, int applyType, Action callback) =>
        Scope.Claim(
            new C_CREATE_CLUB
            {
                Name = name,
                BadgeId = badgeId,
                TagId = tagId,
                Announcement = announcement,
                ApplyType = applyType,
            },
            (S_CREATE_CLUB reply) =>
            {
                SetClub(reply.ClubId, reply.Name);
                callback();
                GameEntry.Event.Fire(this, ClubMainFormCheckEventArgs.Create());
                ThinkingAnalyticsMgr.SocialClubChange(c_Founded, reply.ClubId);
            }
        );

    public void C_CLUB_INFO(Action? callback = null)
    {
        CurSelfTask = null;
        Scope.Ask(
            new C_CLUB_INFO(),
            (S_CLUB_INFO reply) =>
            {
                OnCLUB_INFO(reply);
                callback?.Invoke();
            }
        );
    }

    public void OnCLUB_INFO(S_CLUB_INFO reply)
    {
        bool hasOtherTitle = SelfClubInfo is { } before && before.ClubId == reply.ClubId && before.Position != reply.Position;
        SelfClubInfo = reply;
        if (hasOtherTitle)
        {
            // Only officers are told about applications, so a new officer asks for the earlier ones.
            C_CLUB_APPLY_LIST(OnClubChanged);
        }

        // Another officer may have renamed the club.
        SetClub(reply.ClubId, reply.Name);
        CurSelfTask = reply.CompetitionTask;
        CheckClubCompeteTimer();
        RefreshLevelUpDot();
        GameEntry.Event.Fire(this, ClubCompeteSelfTaskRefreshEventArgs.Create(CurSelfTask));
    }

    public void C_CLUB_UPDATE_applyType(int applyType, Action<S_CLUB_UPDATE> callback) =>
        Update(new C_CLUB_UPDATE { ApplyType = applyType }, callback);

    public void C_CLUB_UPDATE_announcement(string text, Action<S_CLUB_UPDATE> callback) =>
        Update(new C_CLUB_UPDATE { Announcement = text }, callback);

    public void C_CLUB_UPDATE_badgeId(int badgeId, Action<S_CLUB_UPDATE> callback) =>
        Update(new C_CLUB_UPDATE { BadgeId = badgeId }, callback);

    public void C_CLUB_UPDATE_tagId(int tagId, Action<S_CLUB_UPDATE> callback) => Update(new C_CLUB_UPDATE { TagId = tagId }, callback);

    public void C_CLUB_UPDATE_name(string name, Action<S_CLUB_UPDATE> callback) => Update(new C_CLUB_UPDATE { Name = name }, callback);

    public void C_CLUB_APPLY_LIST(Action? callback = null) =>
        Scope.Ask(
            new C_CLUB_APPLY_LIST(),
            (S_CLUB_APPLY_LIST reply) =>
            {
                Replace(ApplyList, reply.UserList);
                callback?.Invoke();
                GameEntry.RedDot.ChangeValue(c_ApplicationsDot, ApplyList.Count > 0 && Position > ClubRules.Member ? 1 : 0);
            }
        );

    /// <param name="callback">Called with 1 if the player has joined, and with 2 if an officer has to accept the application.</param>
    public void C_CLUB_APPLY(int clubId, Action<int> callback)
    {
        // The list of clubs stays open for a moment after the player has joined one.
        if (Data.ClubID != 0)
        {
            return;
        }

        Scope.Claim(
            new C_CLUB_APPLY { ClubId = clubId },
            (S_CLUB_APPLY reply) =>
            {
                if (reply.ApplyType == ClubRules.JoinAtOnce)
                {
                    Join(reply.ClubId, reply.Name);
                    C_CLUB_INFO(ReadClubDetails);
                    GameEntry.Event.Fire(this, ClubMainFormCheckEventArgs.Create());
                }
                else
                {
                    foreach (var list in (List<CLUB_LIST_PROFILE_INFO>[])[RecommendList, SearchList])
                    {
                        list.Find(club => club.ClubId == reply.ClubId)?.Status = ClubRules.Applied;
                    }

                    GameEntry.Event.Fire(this, ClubApplicationEventArgs.Create());
                }

                callback(reply.ApplyType);
            }
        );
    }

    /// <param name="userId">The applicant; 0 for all of them.</param>
    public void C_CLUB_AUTH_APPLY(int userId, int type, Action callback) =>
        Scope.Claim(
            new C_CLUB_AUTH_APPLY { ApplyUserId = userId, Type = type },
            (S_CLUB_AUTH_APPLY reply) =>
            {
                if (reply.UserIds.Count > 0)
                {
                    C_CLUB_INFO(() => GameEntry.Event.Fire(this, ClubAuthApplyEventArgs.Create(reply.UserIds.Count)));
                    C_CLUB_APPLY_LIST();
                }

                callback();
            }
        );

    public void C_CLUB_USER_EXPEL(int userId, Action callback) =>
        Scope.Claim(
            new C_CLUB_USER_EXPEL { ExpelUserId = userId },
            (S_CLUB_USER_EXPEL reply) =>
            {
                if (
                    SelfClubInfo?.UserList is { } members
                    && members.LastOrDefault(member => member.UserId == reply.ExpelUserId) is { } gone
                )
                {
                    members.Remove(gone);
                    SelfClubInfo.UserCount--;
                }

                C_CLUB_INFO(() =>
                {
                    callback();
                    GameEntry.Event.Fire(this, ClubRemoveEventArgs.Create(reply.ExpelUserId));
                });
            }
        );

    public void C_CLUB_UP_LEVEL(Action callback) =>
        Scope.Claim(
            new C_CLUB_UP_LEVEL(),
            (S_CLUB_UP_LEVEL reply) =>
            {
                if (SelfClubInfo is { } club)
                {
                    club.Level = reply.Level;
                    club.LevelExp = reply.LevelExp;
                }

                callback();
                RefreshLevelUpDot();
                GameEntry.Event.Fire(this, ClubRefreshEventArgs.Create());
            }
        );

    /// <param name="callback">Called with the member's id and new position.</param>
    public void C_CLUB_UPDATE_POSITION(int userId, int position, Action<int, int> callback) =>
        Scope.Claim(
            new C_CLUB_UPDATE_POSITION { UpdateUserId = userId, Position = position },
            (S_CLUB_UPDATE_POSITION reply) =>
            {
                C_CLUB_INFO(() => GameEntry.Event.Fire(this, ClubPositionEventArgs.Create(reply.UpdateUserId, reply.Position)));
                callback(reply.UpdateUserId, reply.Position);
                if (reply.Position == ClubRules.President)
                {
                    SelfClubInfo?.Position = ClubRules.Member;
                    ClearDots(c_LevelUpDot, c_ApplicationsDot);
                }
            }
        );

    public void C_CLUB_DONATE_LIST(Action<List<S_CLUB_DONATE_LIST_INFO>> callback) =>
        Scope.Ask(new C_CLUB_DONATE_LIST(), (S_CLUB_DONATE_LIST reply) => callback([.. reply.List]));

    /// <summary>Makes a donation.</summary>
    /// <param name="callback">Called with the donation's id, and how often it was made today.</param>
    public void C_CLUB_DONATE(int donateId, Action<int, int> callback) =>
        Scope.Claim(
            new C_CLUB_DONATE { DonateId = donateId },
            (S_CLUB_DONATE reply) =>
            {
                callback(reply.DonateId, reply.Count);
                C_CLUB_INFO(OnClubChanged);
            },
            check: Tables.DTGuildDonate.GetOrDefault(donateId) is { IsAD: true } ? AdMgr.RetryCheck : ProtoCheckType.None
        );

    /// <summary>Leaves the club. The client keeps the club's data until the server has confirmed this.</summary>
    public void C_CLUB_LEAVE(Action callback) =>
        Scope.Claim(
            new C_CLUB_LEAVE(),
            (S_CLUB_LEAVE _) =>
            {
                ThinkingAnalyticsMgr.SocialClubChange(c_Left, Data.ClubID);
                ClearClubData();
                callback();
                GameEntry.Event.Fire(this, ClubMainFormCheckEventArgs.Create());
            }
        );

    public void C_CLUB_CONTRIBUTION_RANKING(Action callback) =>
        Scope.Ask(
            new C_CLUB_CONTRIBUTION_RANKING(),
            (S_CLUB_CONTRIBUTION_RANKING reply) =>
            {
                Replace(RankingList, reply.UserStartList);
                callback();
            }
        );

    /// <summary>Sends nothing, since the market shares its stall itself.</summary>
    public void C_CLUB_SHARE_ACTIVITY_SOCIAL_MERCHANT() { }

    private static void Replace<T>(List<T> list, IEnumerable<T> others)
    {
        list.Clear();
        list.AddRange(others);
    }

    private static void ClearDots(params ReadOnlySpan<string> paths)
    {
        foreach (string path in paths)
        {
            GameEntry.RedDot.ChangeValue(path, 0);
        }
    }

    private void UnlcokSocialClub()
    {
        foreach (string path in (ReadOnlySpan<string>)[c_LevelUpDot, c_ApplicationsDot, c_ScoreRewardDot, c_TaskDot])
        {
            GameEntry.RedDot.GetOrAddNode(path);
        }

        ClearDots(c_LevelUpDot, c_ApplicationsDot, c_ScoreRewardDot, c_TaskDot);
        m_KnownClubId = Data.ClubID;
        Scope.Subscribe<UserInfoUpdateEventArgs>(_ => SyncMembership());
        int monday = (int)TimeUtility.GetNextMondayZeroTimeStamp();
        if (Data.ClubID < 1)
        {
            GameEntry.SyncServerTimeMgr.AddTimer(
                new TimerData(
                    c_RecommendTimer,
                    monday,
                    () =>
                    {
                        isScearched = false;
                        C_CLUB_SEARCH("");
                    }
                )
            );
            return;
        }

        GameEntry.Event.Fire(this, ClubMainFormCheckEventArgs.Create());
        C_CLUB_INFO(ReadClubDetails);
        GameEntry.SyncServerTimeMgr.AddTimer(
            new TimerData(
                c_InfoTimer,
                monday,
                () =>
                {
                    // The player may have left the club, and joined another, or none.
                    if (Data.ClubID > 0)
                    {
                        C_CLUB_INFO();
                    }
                }
            )
        );
    }

    // Loads what a member needs at the login, or after joining a club.
    private void ReadClubDetails()
    {
        GameEntry.Event.Fire(this, ClubMainFormCheckEventArgs.Create());
        C_CLUB_APPLY_LIST();
        CheckTaskRedTip();
        long now = TimeUtility.GetClientEpochTimestamp();
        if (SelfClubInfo is { } club && club.CompetitionStartTime <= now && now < club.CompetitionEndTime)
        {
            C_CLUB_COMPETE_INFO(() => GameEntry.Event.Fire(this, ClubCompeteTaskRefreshEventArgs.Create(-1, null)));
        }
    }

    // The player may have joined the club, or been removed from it, during the interruption.
    private void SyncMembership()
    {
        bool isNew = Data.ClubID != m_KnownClubId;
        if (Data.ClubID != 0)
        {
            C_CLUB_INFO(() =>
            {
                if (isNew)
                {
                    Join(Data.ClubID, Data.ClubName);
                    TellAcceptance();
                }

                ReadClubDetails();
                OnClubChanged();
            });
        }
        else if (SelfClubInfo is { } former)
        {
            OnMembershipLost(former.ClubId);
        }
        else
        {
            m_KnownClubId = 0;
        }
    }

    private void Update(C_CLUB_UPDATE change, Action<S_CLUB_UPDATE> callback) =>
        Scope.Claim(
            change,
            (S_CLUB_UPDATE reply) =>
            {
                callback(reply);
                C_CLUB_INFO(OnClubChanged);
            }
        );

    private void OnClubChanged() => GameEntry.Event.Fire(this, ClubRefreshEventArgs.Create());

    private void RefreshLevelUpDot() =>
        GameEntry.RedDot.ChangeValue(
            c_LevelUpDot,
            SelfClubInfo is { Position: ClubRules.President } club && ClubRules.CanLevelUp(Tables, club.Level, club.LevelExp) ? 1 : 0
        );

    private void SetClub(int id, string name)
    {
        m_KnownClubId = id;
        Data.ClubID = id;
        Data.ClubName = name;
    }

    private void Join(int clubId, string name)
    {
        SetClub(clubId, name);
        ChatManager.Instance.C_CLUB_CHAT_HISTORY(static () => { });
        ThinkingAnalyticsMgr.SocialClubChange(c_Joined, clubId);
    }

    private void OnAuthAllow(S_CLUB_AUTH_ALLOW push)
    {
        Join(push.ClubId, push.Name);
        RecommendList.Find(static club => club.Status == ClubRules.Applied)?.Status = ClubRules.NotApplied;
        C_CLUB_INFO(ReadClubDetails);
        TellAcceptance();
        GameEntry.Event.Fire(this, ClubMainFormCheckEventArgs.Create());
    }

    // The page with the clubs leads into the one that has accepted the player. On a visit it is hidden.
    // A president has founded the club, and only the answer was lost.
    private void TellAcceptance()
    {
        if (Position != ClubRules.President && GameEntry.UI.GetUIForm(UIFormId.SocialClubStartForm) is not { ActiveSelf: true })
        {
            TipsForm.ShowMessage(Texts.Get("UI/Guild/LetYouIn", Markup.Escape(Data.ClubName)));
        }

        GameEntry.Event.Fire(this, ClubApplyPassEventArgs.Create(Data.ClubID));
    }

    private void OnExpelled(S_CLUB_USER_EXPEL_NOTIFY push)
    {
        if (push.ClubId == Data.ClubID)
        {
            OnMembershipLost(push.ClubId);
        }
    }

    private void OnMembershipLost(int clubId)
    {
        TipsForm.ShowMessage(Texts.Get("UI/Guild/NoLongerMember", Markup.Escape(SelfClubInfo?.Name ?? Data.ClubName)));
        ClearClubData();
        GameEntry.Event.Fire(this, ClubDeletedEventArgs.Create(clubId));
        GameEntry.Event.Fire(this, ClubMainFormCheckEventArgs.Create());
        ThinkingAnalyticsMgr.SocialClubChange(c_Expelled, clubId);
    }

    private void OnExpChange(S_CLUB_EXP_CHANGE_NOTIFY push)
    {
        if (push.ClubId == Data.ClubID && SelfClubInfo is { Position: ClubRules.President } club)
        {
            club.LevelExp += push.AddExp;
            OnClubChanged();
            RefreshLevelUpDot();
        }
    }

    // Removes all data of the former club, so that its contest doesn't continue on this client.
    private void ClearClubData()
    {
        SetClub(0, "");
        SelfClubInfo = null;
        ApplyList.Clear();
        RankingList.Clear();
        ClearContestData();
        ChatManager.Instance.ClearClubChat();
        GameEntry.RedDot.ChangeValue(c_RedDot, 0, ChatManager.Instance.ChatStartNode);
        ClearDots(c_LevelUpDot, c_ApplicationsDot, c_ScoreRewardDot, c_TaskDot);
    }
}
