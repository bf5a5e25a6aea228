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
        var e = Acquire();
        e.ItemId = itemId;
        e.ItemIndex = itemIndex;
        e.model = model;
        return e;
    }

    public override void Clear() => model = null;
}

/// <summary>The stops have changed, or all their rewards were claimed.</summary>
public sealed class GrowthPathRefreshEventArgs : PlainEvent<GrowthPathRefreshEventArgs>;

/// <summary>Tells whether the rewards of all stops were claimed.</summary>
public sealed class GrowthPathAllRewardEventArgs : ValueEvent<GrowthPathAllRewardEventArgs, bool>
{
    public bool AllReward => Value;
}

/// <summary>Another tab of the how-to book was chosen.</summary>
public sealed class CourseTabUpdateEventArgs : PlainEvent<CourseTabUpdateEventArgs>;

/// <summary>Another course was chosen. Carries its pages.</summary>
public sealed class CourseGroupUpdateEventArgs : ValueEvent<CourseGroupUpdateEventArgs, List<DRCourse>>
{
    public List<DRCourse> lsitDrCourse => Value;
}

/// <summary>The reward of a course was claimed.</summary>
public sealed class CourseReceiveUpdateEventArgs : ValueEvent<CourseReceiveUpdateEventArgs, int>
{
    public int branchId => Value;
}
