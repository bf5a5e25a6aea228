/*
 * Gives the player tickets and finished tasks, then registers that the draw forms follow new
 * tickets, that a draw and a task reward survive a retry, and that a new login shows the same
 * pools. The setup changes the server's data, and the checks read DrawCardManager.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

internal sealed class DrawsPromises : Promises
{
    private const int c_Drawer = 2;

    public DrawsPromises()
    {
        AddSetup(static player =>
        {
            player[CurrencyType.PrizeNormalTickets] = 30;
            // Comes before the pools are read, so the loop below works on what the due events have
            // left.
            Vantry.Server.Feature.RunDueEvents(player);
            // One task of each pool is done.
            player
                .Get<DrawsData>()
                .Pools.Values.Select(static pool => pool.Tasks.FirstOrDefault())
                .OfType<TaskData>()
                .ToList()
                .ForEach(static task => task.Count = Tasks.GoalOf(task.TaskId));
        });
        ExpectFormUpdate(UIFormId.DrawCardMainForm, static (player, gains) => player.Give((int)CurrencyType.PrizeNormalTickets, 5, gains));
        // Adds up the draws of all pools, so a single draw counts whichever pool the form has
        // open.
        ExpectRetryWorks(
            UIFormId.DrawCardMainForm,
            "btnSingleDraw",
            static () => DrawCardManager.Instance.prizePoolInfo.Values.Sum(static info => info.DayCount),
            isNextShown: true
        );
        ExpectRetryWorks(
            UIFormId.CommonTaskForm,
            "BtnReceive",
            static () =>
                DrawCardManager
                    .Instance.GetAllPoolTask(DrawCardManager.Instance.CurrentPoolId)
                    ?.Count(static task => task.Status == TaskState.Claimed),
            tab: "BtnProgress",
            from: UIFormId.DrawCardMainForm
        );
        AddPlayerAction(static () =>
        {
            // Drawcard is told only how many, so the pool has to be chosen first.
            DrawCardManager.Instance.CurrentPoolId = c_Drawer;
            DrawCardManager.Instance.Drawcard(1);
        });
        ExpectStateKept("what was drawn from each pool", static () => DrawCardManager.Instance.prizePoolInfo.Values);
    }
}
