using System.Text.RegularExpressions;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// Records the course of events from beginning to end.
public sealed partial class OrdinaryPlayer
{
    private const int c_RowOfCard = 3;
    private const int c_Tries = 6;
    private const float c_ClawsWay = 120;

    private static readonly GameFunctionType[] s_Events = [.. Server.World.Rows<CalendarFile>()[0].Runs.Select(static run => run.Kind).Distinct()];

    private readonly List<EventRun> m_Runs = [];
    private readonly HashSet<string> m_Letters = [];
    private int m_Lent;

    // The start or end time of the current run of an event; 0 if there is none.
    private static int RunOf(GameFunctionType kind) => kind == GameFunctionType.DailyLottery
        ? RegularSignInMgr.Instance.m_FunctionIsUnlocked ? RegularSignInMgr.Instance.SignInOverTime : 0 : ActivityMgr.Instance.GetActivity(kind)?.Info?.StartTime ?? 0;

    private void CheckEvents()
    {
        foreach (var over in m_Runs.FindAll(static run => RunOf(run.Kind) != run.Id))
        {
            Tell(over);
            m_Runs.Remove(over);
        }

        m_Runs.AddRange(s_Events.Where(kind => RunOf(kind) != 0 && !m_Runs.Exists(run => run.Kind == kind)).Select(kind => new EventRun(kind, RunOf(kind), m_Day)));
        string[] letters = [.. MailManager.Instance.mailList.Where(letter => m_Letters.Add(letter.MailId)).Select(static letter => letter.Title)];
        if (letters.Length > 0)
        {
            Console.WriteLine($"   letters: {string.Join(", ", letters)}");
        }
    }

    // Notes the texts on an event's page, except for clocks, because they tell its progress.
    private EventRun? TakeNote(string place)
    {
        var run = m_Runs.Find(run => $"{run.Kind}" == place);
        if (Top is { } page)
        {
            run?.Faces.Add(string.Join('\n', Below(page).OfType<Text>().Select(static text => text.Value).Where(static text => !Clock().IsMatch(text))));
        }

        return run;
    }

    private void Tell(EventRun run) =>
        Console.WriteLine($"   EVENT {run.Kind}: begun on day {run.Begun}, {run.Faces.Count} faces, {run.Gifts} gifts, {(RunOf(run.Kind) == run.Id ? "goes on" : $"over on day {m_Day}")}");

    // A card needs a tenth of a week's merging, and coins for the claw are rare, so the missing ones are added overnight. Both events can then be finished.
    private void Lend(Server.Player player)
    {
        if (player.PeriodOf<Server.ClawMachineData>() is { } weekend && weekend.Start != m_Lent)
        {
            m_Lent = weekend.Start;
            player[CurrencyType.EggCoin] += c_Tries;
        }

        if (player.PeriodOf<Server.BingoCardsData>() != null && Server.Calendar.Of(GameFunctionType.BingoOrder) is { IsOn: true, Row: var cards })
        {
            var data = player.Of<Server.BingoCardsData>();
            foreach (var order in Server.World.Tables.DTBingoOrder.DataList.Where(row => row.BingoID == cards
                && row.Layer == data.FullCards + 1 && !data.Orders.Contains(row.OrderID)).Take(c_RowOfCard))
            {
                if (Server.World.Tables.GetConfigIdType(order.ItemID) == ConfigIdType.CurrencyId)
                {
                    player[(CurrencyType)order.ItemID] += order.ItemCount;
                    continue;
                }

                player.Of<Server.BagData>().Things.AddRange(Enumerable.Range(0, order.ItemCount).Select(_ =>
                    new Server.PackedData { Item = new CommonMap.ITEM { ItemId = player.NewId(), ConfigId = (uint)order.ItemID } }));
            }
        }
    }

    // Inserts a coin, and moves the claw above the highest ball.
    private bool PlayClaw(UGuiForm page)
    {
        if (Below(page).OfType<ClawMachineView>().FirstOrDefault() is not { } machine || UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.EggCoin) == 0
            || Below(machine).OfType<ClawMachineViewBall>().MaxBy(static ball => ball.AnchoredPosition.Y) is not { } highest)
        {
            return false;
        }

        hand.Tap("m_BtnInsertCoin");
        hand.Wait(c_Look);
        float way = highest.AnchoredPosition.X - Below(machine).First(static node => node.Name == "Rope").AnchoredPosition.X;
        var button = Hand.PlaceOf(hand.Get(way < 0 ? "BtnLeft" : "BtnRight"));
        hand.Drag(button, button, Math.Abs(way) / c_ClawsWay);
        hand.Tap("m_BtnGet");
        hand.Wait(c_Claw);
        return true;
    }

    [GeneratedRegex(@"\d:\d|\d ?(d|h|m|s|天|时|分|秒|小时)\b")]
    private static partial Regex Clock();

    /// <param name="Id">The time of the run, which distinguishes it from others of the same event.</param>
    private sealed record EventRun(GameFunctionType Kind, int Id, int Begun)
    {
        public HashSet<string> Faces { get; } = [];
        public int Gifts { get; set; }
    }
}
