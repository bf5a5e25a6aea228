using GameExpand;

namespace Vantry.Game;

/// <summary>A stop on the way was chosen.</summary>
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

/// <summary>The stops are others, or pay no more.</summary>
public sealed class GrowthPathRefreshEventArgs : GameEvent<GrowthPathRefreshEventArgs>
{
    public static GrowthPathRefreshEventArgs Create() => Take();
}

/// <summary>Tells whether every stop has paid.</summary>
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

/// <summary>Another course was chosen, with these pages.</summary>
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

/// <summary>A course has paid.</summary>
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
