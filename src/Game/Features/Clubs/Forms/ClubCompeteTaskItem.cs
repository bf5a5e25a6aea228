/*
 * Draws one task of the board as a button. InitItem rebuilds the content for the data given: a
 * free task shows its coins at the bottom, a taken one shows the holder's head and a progress bar
 * instead.
 */
namespace Vantry.Game;

/// <summary>A task on the contest's board, with its reward and the member who has taken it.</summary>
internal sealed class ClubCompeteTaskItem : Button
{
    public const float c_Width = 206;
    public const float c_Height = 252;

    private ClubCompeteTaskData? _data;

    /// <summary>
    /// The data is read at the tap, not when the item is made, so the callback gets what InitItem
    /// stored last. InitItem must have run before the first tap.
    /// </summary>
    public ClubCompeteTaskItem(Action<ClubCompeteTaskData> clicked)
        : base(nameof(ClubCompeteTaskItem)) => Clicked += () => clicked(_data!);

    public void InitItem(ClubCompeteTaskData data)
    {
        _data = data;
        DestroyChildren();
        var task = data.taskInfo;
        this.With(
            new Surface("Slip", PageSurfaces.Slip, 24) { Color = data.IsOwn ? Theme.Lamp.Lighten(0.5f) : default }.Stretched(),
            Ui.Picture(data.Picture, 88).AtAnchor(0.5f, 1, 0, -18),
            Ui.Paragraph(Texts.Get(data.competeTaskConfig.TaskShortDesc), Role.Note, 0.5f).Sized(180, 56).AtAnchor(0.5f, 1, 0, -110),
            new Badge($"+{data.Reward[0].Num}", Theme.Title).AtAnchor(1, 1, 8, 6)
        );
        if (task.IsUpgrade == 1)
        {
            Add(Ui.Picture("HUD/star", 40).Named("UpgradeObj").AtAnchor(0, 1, 8, -8));
        }

        if (task.UserId == 0)
        {
            Add(Ui.Pill(UIExtension.GetUIEntityAssetName(data.Reward[1].ID), $"+{data.Reward[1].Num}", 42).AtAnchor(0.5f, 0, 0, 28));
            return;
        }

        var head = new PlayerHead(56).Show(task.HeadId, task.HeadFrameId);
        head.IsPressTarget = false;
        // With 3 of 4 done the bar is filled to 0.75. A goal of 0 is divided as 1, and progress
        // beyond the goal stays at a full bar.
        var bar = new Bar(data.IsDone ? Theme.Buy : Theme.Go)
        {
            FillAmount = Math.Clamp((float)task.TaskCompleted / Math.Max(1, data.Goal), 0, 1),
            Caption = data.Progress,
        };
        Add(Ui.Box(180, 58, head.AtAnchor(0, 0.5f), bar.Sized(114, 28).AtAnchor(1, 0.5f)).AtAnchor(0.5f, 0, 0, 22));
        if (data.IsOwn)
        {
            this.WithRedDot(6, 6, SocialClubMgr.Instance.StartNode, "ClubCompeteTask");
        }
    }
}
