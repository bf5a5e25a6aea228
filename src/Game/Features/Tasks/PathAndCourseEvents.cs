using GameExpand;

namespace Vantry.Game;

/// <summary>A stop on the path was chosen.</summary>
public sealed class GrowthPathEventArgs : GameEvent<GrowthPathEventArgs>
{
    public int ItemId { get; private set; }
    public int ItemIndex { get; private set; }
    public USER_GROW_UP_INFO? model { get; private set; }

    public static GrowthPathEventArgs Create(int itemId, int itemIndex, USER_GROW_UP_INFO model)
    {
        var e = Take();
        (e.ItemId, e.ItemIndex, e.model) = (itemId, itemIndex, model);
        return e;
    }

    public override void Clear() => model = null;
}

/// <summary>The stops have changed, or all their rewards were claimed.</summary>
public sealed class GrowthPathRefreshEventArgs : GameEvent<GrowthPathRefreshEventArgs>
{
    public static GrowthPathRefreshEventArgs Create() => Take();
}

/// <summary>Tells whether the rewards of all stops were claimed.</summary>
public sealed class GrowthPathAllRewardEventArgs : GameEvent<GrowthPathAllRewardEventArgs>
{
    public bool AllReward { get; private set; }

    public static GrowthPathAllRewardEventArgs Create(bool allReward)
    {
        var e = Take();
        e.AllReward = allReward;
        return e;
    }
}

/// <summary>Another tab of the how-to book was chosen.</summary>
public sealed class CourseTabUpdateEventArgs : GameEvent<CourseTabUpdateEventArgs>
{
    public static CourseTabUpdateEventArgs Create() => Take();
}

/// <summary>Another course was chosen. Carries its pages.</summary>
public sealed class CourseGroupUpdateEventArgs : GameEvent<CourseGroupUpdateEventArgs>
{
    public List<DRCourse> lsitDrCourse { get; private set; } = [];

    public static CourseGroupUpdateEventArgs Create(List<DRCourse> pages)
    {
        var e = Take();
        e.lsitDrCourse = pages;
        return e;
    }

    public override void Clear() => lsitDrCourse = [];
}

/// <summary>The reward of a course was claimed.</summary>
public sealed class CourseReceiveUpdateEventArgs : GameEvent<CourseReceiveUpdateEventArgs>
{
    public int branchId { get; private set; }

    public static CourseReceiveUpdateEventArgs Create(int branchId)
    {
        var e = Take();
        e.branchId = branchId;
        return e;
    }
}
