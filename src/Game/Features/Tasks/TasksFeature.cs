namespace Vantry.Game;

internal sealed class TasksFeature : Feature
{
    public TasksFeature()
    {
        Opens(UIFormId.DailyTaskForm, static (data, open) =>
        {
            DailyTaskMgr.Instance.OnCloseTimeRedTip();
            open(UIFormId.DailyTaskForm, data);
        });
        Opens(UIFormId.GrowthPathForm, static (data, open) =>
        {
            GameEntry.UIPopupMgr.SetPopupStatus(false);
            GrowthPathMgr.Instance.C_USER_GROW_UP_INFO(() => open(UIFormId.GrowthPathForm, data));
        });
    }
}
