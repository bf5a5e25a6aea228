namespace Vantry.Game;

// The red dots and the guide arrow of the friends feature.
public sealed partial class FriendManager
{
    private const string c_ApplicationsDot = "ApplyList";
    private const string c_ClosenessDot = "IntimacyLevel";

    /// <summary>The root of all red dots about friends: "ApplyList", and "IntimacyLevel." followed by a friend's id.</summary>
    public RedDotNode StartNode { get; } = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.Friends));

    /// <summary>Shows a red dot for each friend with an intimacy reward that wasn't taken.</summary>
    public void CheckIntimacyLevelRedDot()
    {
        var marks = StartNode.GetOrAddChild(c_ClosenessDot);
        foreach (var gone in marks.GetAllChild().Where(mark => !_friendsList.Exists(friend => $"{friend.UserId}" == mark.Name)))
        {
            gone.ChangeValue(0);
        }

        foreach (var friend in _friendsList)
        {
            bool isWaiting = Enumerable.Range(2, Math.Max(0, friend.IntimacyLevel - 1)).Except(friend.IntimacyLevelReward).Any();
            marks.GetOrAddChild($"{friend.UserId}").ChangeValue(isWaiting ? 1 : 0);
        }
    }

    /// <summary>Shows the arrow that points at the friendship tree.</summary>
    /// <param name="isNeeded">How long it stays; by default until the next touch.</param>
    public void ShowGuideUI(Func<bool>? isNeeded = null)
    {
        if (FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.FriendTree))
        {
            MapMgr.Instance.GetEntrance(GameFunctionType.FriendTree)?.PointOut(isNeeded);
        }
    }

    private void PrepareRedDots()
    {
        RedPointManager.Instance.AddLinstener(RedPointType.Friends, RedPointCallback);
        StartNode.GetOrAddChild(c_ClosenessDot);
        MarkApplications(0);
    }

    private void MarkApplications(int count) => StartNode.GetOrAddChild(c_ApplicationsDot).ChangeValue(count > 0 ? 1 : 0);

    private void RedPointCallback(int count)
    {
        MarkApplications(count);
        if (count > 0)
        {
            GameEntry.Event.Fire(this, NewFriendApplyEventArgs.Create());
        }
    }

    private void OnGuideEvent(GuideEventArgs e)
    {
        if (e is { GuideMonment: GuideMonment.GuideDone, GuideID: GuideID.ModelGuide_FriendTree })
        {
            ShowGuideUI();
        }
    }
}
