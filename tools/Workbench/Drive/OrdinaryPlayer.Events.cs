using System.Text.RegularExpressions;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// Records the course of events from beginning to end.
public sealed partial class OrdinaryPlayer
{
    private const int c_FieldsPerRow = 3;
    private const int c_ClawCoins = 6;
    private const float c_ClawSpeed = 120;

    private static readonly GameFunctionType[] s_Events =
    [
        .. Server.World.Rows<CalendarFile>()[0].Runs.Select(static run => run.Kind).Distinct(),
    ];

    private readonly List<EventRun> m_Runs = [];
    private readonly HashSet<string> m_Letters = [];
    private int m_Lent;

    // The start or end time of the current run of an event; 0 if there is none.
    private static int RunIdOf(GameFunctionType kind) =>
        kind == GameFunctionType.DailyLottery
            ? RegularSignInMgr.Instance.m_FunctionIsUnlocked
                ? RegularSignInMgr.Instance.SignInOverTime
                : 0
            : ActivityMgr.Instance.GetActivity(kind)?.Info?.StartTime ?? 0;

    private void CheckEvents()
    {
        foreach (var over in m_Runs.FindAll(static run => RunIdOf(run.Kind) != run.Id))
        {
            PrintEvent(over);
            m_Runs.Remove(over);
        }

        m_Runs.AddRange(
            s_Events
                .Where(kind => RunIdOf(kind) != 0 && !m_Runs.Exists(run => run.Kind == kind))
                .Select(kind => new EventRun(kind, RunIdOf(kind), m_Day))
        );
        string[] letters =
        [
            .. MailManager.Instance.mailList.Where(letter => m_Letters.Add(letter.MailId)).Select(static letter => letter.Title),
        ];
        if (letters.Length > 0)
        {
            Console.WriteLine($"   letters: {string.Join(", ", letters)}");
        }
    }

    // Notes the texts on an event's page, except for clocks, because they tell its progress.
    private EventRun? RecordEventPage(string place)
    {
        var run = m_Runs.Find(run => $"{run.Kind}" == place);
        if (TopForm is { } page)
        {
            run?.SeenTexts.Add(
                string.Join(
                    '\n',
                    DescendantsOf(page).OfType<Text>().Select(static text => text.Value).Where(static text => !Clock().IsMatch(text))
                )
            );
        }

        return run;
    }

    private void PrintEvent(EventRun run) =>
        Console.WriteLine(
            $"   EVENT {run.Kind}: begun on day {run.Begun}, {run.SeenTexts.Count} faces, {run.Gifts} gifts, {(RunIdOf(run.Kind) == run.Id ? "goes on" : $"over on day {m_Day}")}"
        );

    // A card takes days of merging, and coins for the claw are rare, so the missing ones are added overnight. Both events can then be finished.
    private void GiveMissingCoins(Server.Player player)
    {
        if (player.PeriodOf<Server.ClawMachineData>() is { } weekend && weekend.Start != m_Lent)
        {
            m_Lent = weekend.Start;
            player[CurrencyType.EggCoin] += c_ClawCoins;
        }

        if (
            player.PeriodOf<Server.BingoCardsData>() != null
            && Server.Calendar.RunOf(GameFunctionType.BingoOrder) is { IsOn: true, RowId: var cards }
        )
        {
            var data = player.Get<Server.BingoCardsData>();
            foreach (
                var order in Server
                    .World.Tables.DTBingoOrder.DataList.Where(row =>
                        row.BingoID == cards && row.Layer == data.FullCards + 1 && !data.Orders.Contains(row.OrderID)
                    )
                    .Take(c_FieldsPerRow)
            )
            {
                if (Server.World.Tables.GetConfigIdType(order.ItemID) == ConfigIdType.CurrencyId)
                {
                    player[(CurrencyType)order.ItemID] += order.ItemCount;
                    continue;
                }

                player
                    .Get<Server.BagData>()
                    .Things.AddRange(
                        Enumerable
                            .Range(0, order.ItemCount)
                            .Select(_ => new Server.PackedData
                            {
                                Item = new CommonMap.ITEM { ItemId = player.NewId(), ConfigId = (uint)order.ItemID },
                            })
                    );
            }
        }
    }

    // Inserts a coin, and moves the claw above the highest ball.
    private bool PlayClaw(UGuiForm page)
    {
        if (
            DescendantsOf(page).OfType<ClawMachineView>().FirstOrDefault() is not { } machine
            || UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.EggCoin) == 0
            || DescendantsOf(machine).OfType<ClawMachineViewBall>().MaxBy(static ball => ball.AnchoredPosition.Y) is not { } highest
        )
        {
            return false;
        }

        hand.Tap("m_BtnInsertCoin");
        hand.Wait(c_LookSeconds);
        float way = highest.AnchoredPosition.X - DescendantsOf(machine).First(static node => node.Name == "Rope").AnchoredPosition.X;
        var button = Hand.ScreenPointOf(hand.WaitForNode(way < 0 ? "BtnLeft" : "BtnRight"));
        hand.Drag(button, button, Math.Abs(way) / c_ClawSpeed);
        hand.Tap("m_BtnGet");
        hand.Wait(c_ClawSeconds);
        return true;
    }

    [GeneratedRegex(@"\d:\d|\d ?(d|h|m|s|天|时|分|秒|小时)\b")]
    private static partial Regex Clock();

    /// <param name="Id">The time of the run, which distinguishes it from others of the same event.</param>
    private sealed record EventRun(GameFunctionType Kind, int Id, int Begun)
    {
        public HashSet<string> SeenTexts { get; } = [];
        public int Gifts { get; set; }
    }
}
