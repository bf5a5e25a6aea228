using GameExpand;

namespace Vantry.Game;

/// <summary>The how-to book: the pages that are open, and the courses whose reward was claimed.</summary>
public sealed class CourseManager : MonoSingLeton<CourseManager>
{
    /// <summary>The open pages, by tab and by course.</summary>
    public Dictionary<int, Dictionary<int, List<DRCourse>>> dicCourse_Page { get; } = [];
    public Dictionary<int, DRCourseTable?> dicCourseTable { get; } = [];

    /// <summary>The last pages of the courses whose reward was claimed.</summary>
    public List<int> courseBranchIds { get; } = [];

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public override void Init()
    {
        // Some pages open at a level of their own.
        Scope.Subscribe<UserLevelUpdateEventArgs>(_ =>
        {
            if (FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Course))
            {
                COURSE_INFO();
            }
        });
    }

    public void Initialization() => Scope.KeepUpToDate(COURSE_INFO, GameFunctionType.Course);

    public void COURSE_INFO() => Scope.Ask<S_COURSE_INFO>(new C_COURSE_INFO(), S_COURSE_INFO);

    public void S_COURSE_INFO(S_COURSE_INFO reply)
    {
        int[] claimed = [.. reply.CourseBranchIds.Except(courseBranchIds)];
        courseBranchIds.Clear();
        courseBranchIds.AddRange(reply.CourseBranchIds);
        GetCourseTable();
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Course);
        foreach (var last in dicCourse_Page.Values.SelectMany(static tab => tab.Values).Select(static pages => pages[^1]))
        {
            GameEntry.RedDot.GetOrAddNode(RedDotOf(last));
            GameEntry.RedDot.ChangeValue(RedDotOf(last), courseBranchIds.Contains(last.ID) ? 0 : 1);
        }

        // The answer to a claim may have been lost with the old connection.
        Array.ForEach(claimed, id => GameEntry.Event.Fire(this, CourseReceiveUpdateEventArgs.Create(id)));
    }

    /// <summary>Claims the reward for the last page of a course.</summary>
    /// <param name="complete">Called with the gains; the list is empty if the server refused.</param>
    public void C_COURSE_REWARD(int courseBranchId, Action<List<CommonRewardInfo>> complete) =>
        Scope.Claim(
            new C_COURSE_REWARD { CourseBranchId = courseBranchId },
            (S_COURSE_REWARD reply) =>
            {
                courseBranchIds.Add(reply.CourseBranchId);
                if (Tables.DTCourse.DataList.Find(row => row.ID == reply.CourseBranchId) is { } row)
                {
                    GameEntry.RedDot.ChangeValue(RedDotOf(row), 0);
                }

                GameEntry.Event.Fire(this, CourseReceiveUpdateEventArgs.Create(reply.CourseBranchId));
                complete(RewardInfoManager.GetRewardInfo(reply.Resource));
            },
            () => complete([]),
            isShown: false
        );

    private static string RedDotOf(DRCourse row) => $"{nameof(GameFunctionType.Course)}.{row.TableID}.{row.CourseID}.{row.Page}.Receive";

    private void GetCourseTable()
    {
        dicCourse_Page.Clear();
        dicCourseTable.Clear();
        foreach (var row in Tables.DTCourse.DataList.Where(static row => row.LevelLimit <= UserDataManager.Instance.GetLevel()))
        {
            if (!dicCourse_Page.TryGetValue(row.TableID, out var tab))
            {
                tab = [];
                dicCourse_Page.Add(row.TableID, tab);
                dicCourseTable.Add(row.TableID, Tables.DTCourseTable.GetOrDefault(row.TableID));
            }

            if (!tab.TryGetValue(row.CourseID, out var pages))
            {
                pages = [];
                tab.Add(row.CourseID, pages);
            }

            pages.Add(row);
        }
    }
}
