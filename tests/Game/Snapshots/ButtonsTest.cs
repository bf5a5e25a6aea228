/*
 * Reads pairs of button and target from Buttons.txt and tries each in the running game. A line
 * names a form and then its ways, as in "A: b > C | d > E". Faults are gathered over the whole
 * list, so that one run names them all.
 */
using System.Runtime.CompilerServices;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Buttons.txt tells which button of a form opens which other form. All of them do.</summary>
public sealed class ButtonsTest : PlayTest
{
    private const int c_Level = 30;
    private const int c_Attempts = 3;
    /// <summary>
    /// Counted in frames, once for the button to appear and once more for the target to open.
    /// </summary>
    private const int c_Patience = 180;

    protected override bool HasSamples => true;

    [Fact]
    public void Every_button_leads_where_it_led()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 2);
            player.Data.Level = c_Level;
            player.Data.Setting.IsAutoHarvest = 0;
            player.Get<OrdersData>().Sum = World.Tables.DTVIPConfig[2].TotalCharge;
        });
        List<string> faults = [];
        foreach (string line in File.ReadAllLines(Path.Combine(Here(), "Buttons.txt")))
        {
            string[] page = line.Split(": ");
            foreach (string[] way in page[1].Split(FormText.Gap).Select(static way => way.Split(" > ")))
            {
                // Something else may come in between, but hardly each time.
                if (!Enumerable.Range(0, c_Attempts).Any(_ => Leads(Enum.Parse<UIFormId>(page[0]), way[0], Enum.Parse<UIFormId>(way[1]))))
                {
                    faults.Add($"{page[0]}: {way[0]} doesn't open {way[1]}");
                }
            }
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>
    /// Starts from closed forms, so that a target left open by an earlier way doesn't count.
    /// </summary>
    private bool Leads(UIFormId form, string name, UIFormId target)
    {
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
        Hand.Wait(0.2f);
        List<Button> buttons = [];
        Hand.Open(form).GetAllInChildren(buttons);
        for (int frame = 0; frame < c_Patience && !buttons.Exists(IsMeant); frame++)
        {
            Hand.RunFrame();
            // Buttons may be made or enabled only after the form has opened, so they are gathered
            // afresh each frame.
            buttons.Clear();
            Hand.Find($"{form}")?.GetAllInChildren(buttons);
        }

        // If the button never came, nothing is clicked and the attempt fails, unless the target
        // opens by itself.
        buttons.Find(IsMeant)?.OnClick(new PointerEvent());
        for (int frame = 0; frame < c_Patience && !GameEntry.UI.HasUIForm(target); frame++)
        {
            Hand.RunFrame();
        }

        return GameEntry.UI.HasUIForm(target);

        bool IsMeant(Button button) => button.Name == name && button is { IsPressTarget: true, IsEnabled: true };
    }

    /// <summary>
    /// The compiler fills in this source file's path, so Buttons.txt is read from beside it and not
    /// from the output folder.
    /// </summary>
    private static string Here([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;
}
