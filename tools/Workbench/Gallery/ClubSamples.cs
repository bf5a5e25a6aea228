/*
 * Fills the club, contest and store managers with invented data, so that the club forms have
 * something to show without a real club. Methods marked with Sample prepare the state for one form
 * and return the object that goes with it, or null where the managers hold all that is needed.
 * Most club forms go through WithSampleClub or LoadSampleClub, which replace the player's club,
 * while the stores go through Store. Ids, ranks and scores recur in several samples and have to be
 * kept in step by hand.
 */
using Club;
using CommonMap;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    /// <summary>
    /// The order matters, because OtherClubs derives ids from the position: the first row becomes
    /// club 1001, which LoadSampleClub uses for the player's own club, and the second becomes 1002,
    /// which OtherClub shows in detail.
    /// </summary>
    private static readonly (int Badge, string Name, string Chinese, int Level, int Tag, int Members, int Joining)[] s_Clubs =
    [
        (1, "Teapot Crew", "茶壶小队", 3, 1, 4, 1),
        (2, "Early to Bed", "早睡会", 4, 2, 3, 2),
        (5, "Old Hands", "老手茶馆", 5, 4, 4, 2),
        (4, "Full House", "满员请绕行", 1, 3, 6, 2),
        (6, "Three Chairs", "三把椅子", 1, 5, 3, 1),
        (7, "Rainy Day People", "下雨天协会", 3, 0, 3, 1),
    ];

    /// <summary>
    /// Builds new objects on each read, so a caller may change its copy without touching the
    /// others. The values fall with the index: the levels are 31, 27, 23 and 19, and the ids run
    /// from 900001 to 900004. Positions are 3, 2, 1 and 1. Only the third member has an offline
    /// time, 9000 seconds or two and a half hours ago.
    /// </summary>
    private static USER_LIST_PROFILE_INFO[] ClubMembers =>
        [
            .. new (string, string)[]
            {
                ("Peachy", "小桃子"),
                ("Corn Again", "又是玉米"),
                ("Left of the Sea", "海的左边"),
                ("Half a Shell", "半只贝壳"),
            }.Select(
                static (name, i) =>
                    new USER_LIST_PROFILE_INFO
                    {
                        UserId = 900001 + i,
                        NickName = Localize(name.Item1, name.Item2),
                        Level = 31 - i * 4,
                        HeadId = 801005 + i,
                        HeadFrameId = 802001 + i % 3,
                        EpithetId = 803002,
                        PowerAll = 4820 - i * 900,
                        Position =
                            i == 0 ? 3
                            : i == 1 ? 2
                            : 1,
                        ContributionAll = 620 - i * 130,
                        Contribution = 40 + i * 10,
                        OfflineTime = i == 2 ? (int)TimeUtility.GetClientEpochTimestamp() - 9000 : 0,
                        DressIds = { 840201, 840202, 840103, 840104 },
                    }
            ),
        ];

    /// <summary>
    /// Turns the rows of s_Clubs into list entries, new ones on each read. Popularity falls by 130
    /// a row from 990 to 340, admins are online in every other club, and only the third club has
    /// status 2, so that the list shows both cases.
    /// </summary>
    private static CLUB_LIST_PROFILE_INFO[] OtherClubs =>
        [
            .. s_Clubs.Select(
                static (club, i) =>
                    new CLUB_LIST_PROFILE_INFO
                    {
                        ClubId = 1001 + i,
                        BadgeId = club.Badge,
                        Name = Localize(club.Name, club.Chinese),
                        Level = club.Level,
                        TagId = club.Tag,
                        UserCount = club.Members,
                        ApplyType = club.Joining,
                        Popularity = 990 - i * 130,
                        PresidentName = Localize("Corn Again", "又是玉米"),
                        AdminIsOnline = i % 2 == 0,
                        Status = i == 2 ? 2 : 1,
                    }
            ),
        ];

    /// <summary>
    /// Replaces the player's club, its lists and its contest through the same handlers that take
    /// server messages. With rows set to false, the player has no task on the contest board.
    /// </summary>
    private static void LoadSampleClub(bool rows = true)
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        int self = UserDataManager.Instance.GetUserId();
        var members = ClubMembers;
        // Puts the player in the place of the first member, whose position 3 agrees with the
        // Position given in the club message below.
        members[0].UserId = self;
        var clubs = SocialClubMgr.Instance;
        clubs.OnCLUB_INFO(
            new S_CLUB_INFO
            {
                ClubId = 1001,
                BadgeId = 1,
                Name = Localize("Teapot Crew", "茶壶小队"),
                Level = 3,
                LevelExp = 3000,
                TagId = 1,
                Popularity = 260,
                UserCount = 4,
                ApplyType = 1,
                Position = 3,
                Announcement = Localize("Tea at all hours. Tasks in between.", "茶随时有，任务在喝茶间隙做。"),
                UserList = { members },
                CompetitionStatus = 2,
                CompetitionStartTime = now - 86400,
                CompetitionEndTime = now + 200000,
                CompetitionLevel = 2,
                CompetitionRanking = 2,
                CompetitionScore = 640,
            }
        );
        // The manager outlives a single sample, so its lists are emptied first; otherwise a second
        // call would add the same people again.
        clubs.RankingList.Clear();
        clubs.RankingList.AddRange(members.Take(3));
        clubs.ApplyList.Clear();
        // One entry for each field of the board: the task, who took it and how far it has got.
        // User 0 means that nobody took it, and then the name, head and expiry below stay empty or
        // zero. Three fields are taken; the fourth goes to the player or, without rows, to member
        // 900004.
        clubs.ApplyList.AddRange(ClubMembers.Skip(1));
        (int Task, int User, int Done)[] board =
        [
            (320001, 0, 0),
            (320005, 900003, 10),
            (320009, 0, 0),
            (320011, rows ? self : 900004, 1),
            (320002, 0, 0),
            (320013, 0, 0),
            (320007, 900002, 9),
            (320010, 0, 0),
            (320012, 0, 0),
        ];
        // Rank 2, level 2 and score 640 repeat the values of the club message above, so both have
        // to be changed together.
        clubs.OnCLUB_COMPETE_INFO(
            new S_CLUB_COMPETE_INFO
            {
                Ranking = 2,
                CompeteLevel = 2,
                ClubScore = 640,
                MyScore = 130,
                TaskCount = 3,
                GetScoreRewardIds = { 0 },
                TaskList =
                {
                    board.Select(
                        (task, i) =>
                            new S_CLUB_COMPETE_TASK_MESSAGE
                            {
                                FieldId = i + 1,
                                TaskId = task.Task,
                                UserId = task.User,
                                TaskCompleted = task.Done,
                                CreatedAt = now,
                                ExpirationAt = task.User > 0 ? now + 50000 : 0,
                                IsUpgrade = i == 1 ? 1 : 0,
                                NickName = task.User > 0 ? Localize("Corn Again", "又是玉米") : "",
                                HeadId = task.User > 0 ? 801009 : 0,
                                HeadFrameId = task.User > 0 ? 802001 : 0,
                            }
                    ),
                },
            }
        );
    }

    /// <summary>
    /// Loads the club and passes the given data through, so that a sample can be a single
    /// expression. The argument is evaluated before the club is loaded, so it cannot rely on
    /// anything LoadSampleClub sets.
    /// </summary>
    private static object? WithSampleClub(object? data = null)
    {
        LoadSampleClub();
        return data;
    }

    /// <summary>
    /// Fills only the recommendations and loads no club for the player. The list is emptied first
    /// so that repeated calls do not double it.
    /// </summary>
    [Sample(UIFormId.SocialClubStartForm)]
    private static object? FindClub()
    {
        SocialClubMgr.Instance.RecommendList.Clear();
        SocialClubMgr.Instance.RecommendList.AddRange(OtherClubs);
        return null;
    }

    /// <summary>
    /// The detail and the list entry describe the same club: index 1 of OtherClubs has id 1002, and
    /// its name, badge, level and tag are repeated here.
    /// </summary>
    [Sample(UIFormId.SocialClubInfoForm)]
    private static object OtherClub() =>
        new SocialClubInfoFormParam(
            new CLUB_DETAIL_INFO
            {
                ClubId = 1002,
                BadgeId = 2,
                Name = Localize("Early to Bed", "早睡会"),
                Level = 4,
                TagId = 2,
                Popularity = 310,
                UserCount = 4,
                Status = 1,
                Announcement = Localize("In bed by nine. Please dream quietly.", "九点上床，做梦请小声。"),
                UserList = { ClubMembers },
            },
            OtherClubs[1]
        );

    [Sample(UIFormId.SocialClubMainForm)]
    private static object? OwnClub()
    {
        LoadSampleClub();
        SettingManager.SocialClubNoticePop = "read";
        return null;
    }

    [Sample(UIFormId.SocialClubEditorForm)]
    private static object? ClubRulesSample() => WithSampleClub();

    [Sample(UIFormId.SocialClubEditorSubForm)]
    private static object? ClubBadgeSample() =>
        WithSampleClub(new SocialClubEditorSubParam(SocialClubEditorType.clubIcon) { enditorType = 1, chooseIconID = 3 });

    [Sample(UIFormId.SocialClubUpgradeForm)]
    private static object? ClubGrows() => WithSampleClub();

    [Sample(UIFormId.SocialClubListForm)]
    private static object? ClubList() => WithSampleClub();

    [Sample(UIFormId.SocialClubDevoteForm)]
    private static object? ClubGifts() =>
        WithSampleClub(
            new List<S_CLUB_DONATE_LIST_INFO>
            {
                new() { DonateId = 1, Count = 1 },
                new() { DonateId = 2, Count = 1 },
                new() { DonateId = 3 },
            }
        );

    [Sample(UIFormId.SocialClubExchangeForm)]
    private static object? ClubStore() => Store(2, 201);

    [Sample(UIFormId.ClubCompeteExchangeForm)]
    private static object? ContestStore() => Store(3, 301);

    /// <summary>
    /// Replaces the shops kept under the given type with a single one, whose goods are the rows of
    /// the product table with that shop id. The second of them counts as bought up to its maximum,
    /// so that a sold-out item is seen beside the others; with fewer than two rows there is none.
    /// The refresh lies 260000 seconds ahead, just over three days.
    /// </summary>
    private static object? Store(int type, int shop)
    {
        ExchangeMgr.Instance.ShopInfo[type] =
        [
            new GameExpand.S_GET_STORE_SHOP_INFO
            {
                ShopId = shop,
                StartAt = -1,
                EndAt = -1,
                RefreshAt = (int)TimeUtility.GetClientEpochTimestamp() + 260000,
                GoodsList =
                {
                    GameEntry
                        .ConfigTable.Tables.DTStoreProduct.DataList.Where(row => row.ShopID == shop)
                        .Select(
                            static (row, i) => new GameExpand.STORE_SHOP_GOODS { GoodsId = row.ID, PurchaseQuantity = i == 1 ? row.Max : 0 }
                        ),
                },
            },
        ];
        return null;
    }

    // Without a task of the player's own, because its panel would cover the form.
    [Sample(UIFormId.ClubCompeteForm)]
    private static object? Regatta()
    {
        LoadSampleClub(false);
        return null;
    }

    /// <summary>
    /// The first two ids change places, 1001 + 1 and 1002 - 1, so that the player's club 1001 comes
    /// second, as Ranking 2 in LoadSampleClub says. Scores fall by 160 a row, from 900 to 100.
    /// </summary>
    [Sample(UIFormId.ClubCompeteRankForm)]
    private static object? LeagueSample() =>
        WithSampleClub(
            new S_CLUB_COMPETE_RANKING_LIST
            {
                CompetitionEndTime = (int)TimeUtility.GetClientEpochTimestamp() + 200000,
                ClubList =
                {
                    OtherClubs.Select(
                        static (club, i) =>
                            new CLUB_COMPETE_RANKING_INFO
                            {
                                ClubId =
                                    club.ClubId
                                    + (
                                        i == 0 ? 1
                                        : i == 1 ? -1
                                        : 0
                                    ),
                                BadgeId = club.BadgeId,
                                ClubName = club.Name,
                                Ranking = i + 1,
                                Score = 900 - i * 160,
                            }
                    ),
                },
            }
        );

    /// <summary>
    /// Uses its own copy of the members, so the first one keeps the id 900001 here instead of the
    /// player's. Scores run 210, 150, 90, 30 and finished tasks 4, 3, 2, 1.
    /// </summary>
    [Sample(UIFormId.ClubCompeteMemberForm)]
    private static object? Rowers() =>
        WithSampleClub(
            new S_CLUB_COMPETE_USER_LIST
            {
                UserList =
                {
                    ClubMembers.Select(
                        static (member, i) =>
                            new CLUB_COMPETE_USER_LIST_INFO
                            {
                                UserInfo = member,
                                Score = 210 - i * 60,
                                FinishTaskCount = 4 - i,
                            }
                    ),
                },
            }
        );
}
