namespace Vantry.Game;

internal sealed class PassesFeature : Feature
{
    public PassesFeature()
    {
        OnLogin(nameof(BattlePassMgr), static _ => BattlePassMgr.Instance.Initialization_BattlePass());
        OnLogin($"{nameof(BattlePassMgr)}, new", static _ => BattlePassMgr.Instance.Initialization_NewBattlePass());
        GameTaskMgr.AddOwner(
            TaskOwner.BattlePass,
            static () => BattlePassMgr.Instance.AllTasks.Select(static task => task.TaskId),
            static (task, count) => BattlePassMgr.Instance.VerifyTaskByServer(task, count)
        );
        GameTaskMgr.AddOwner(TaskOwner.NewBattlePass, static each => BattlePassMgr.Instance.VerifyTaskByServer(each.TaskId, each.Count));
        // Counted at once, not by the event in the next frame, because an answer that already contains this progress may arrive first.
        OnChangeSet(
            GainStep.Currencies,
            static all =>
            {
                foreach (var steps in all.Resource.ChangeProps.Where(static prop => prop.PropId == (int)CurrencyType.BPExp))
                {
                    BattlePassMgr.Instance.OnCurrencyUpdate(steps.Quantity);
                }
            }
        );
        AddFormOpener(
            UIFormId.BattlePassForm,
            static (data, open) => BattlePassMgr.Instance.C_ACTIVITY_BP_INFO(() => open(UIFormId.BattlePassForm, data))
        );
        AddFormOpener(
            UIFormId.NewBattlePassForm,
            static (data, open) => BattlePassMgr.Instance.C_ACTIVITY_BP_NEW_INFO(() => open(UIFormId.NewBattlePassForm, data))
        );
    }
}
