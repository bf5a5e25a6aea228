/*
 * Opens each form of a table, chooses or types something, opens it again and compares what it
 * shows. Open closes all forms before it opens one, so the second Open is the moment at which the
 * choice has to be forgotten. Look turns a form into a sorted list of its texts and field values,
 * and three such lists per form decide the result. Faults are gathered over the whole table, so
 * one run names every form that fails that way.
 */
using CommonMap;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>What somebody has only chosen or written, and not confirmed, is forgotten when the form closes.</summary>
public sealed class UnconfirmedChoicesTest : PlayTest
{
    private const int c_Friend = 900001;
    private const int c_ShellFrame = 802002;

    private static readonly USER_DETAIL_INFO s_Friend = new()
    {
        UserId = c_Friend,
        IsFriend = true,
        IntimacyLevel = 1,
    };

    // What is tapped there: a button, and which of those with this name. Words are typed.
    private static readonly (UIFormId Form, object? With, (string Button, int Place)[] Taps, string Words)[] s_Choices =
    [
        (UIFormId.PersonalitySettingForm, UserPersonalityType.Head, [("PersonalitySettingFormCell", 1)], ""),
        (UIFormId.PersonalitySettingForm, UserPersonalityType.HeadFrame, [("PersonalitySettingFormCell", 1)], ""),
        (UIFormId.ModifyNickNameForm, true, [("m_InputField", 0)], "Pip"),
        (UIFormId.ExchangeCodeForm, null, [("m_InputField", 0)], "TEA"),
        (UIFormId.FriendGiftForm, new FriendGiftFormParam(s_Friend), [("Gift", 0)], ""),
        (UIFormId.ReportForm, new ReportFormParam(c_Friend, "Peachy", null), [("reason2", 0), ("reportInputField", 0)], "Corn"),
        (UIFormId.LanternForm, 1, [("Paper", 0)], "A second chair"),
        (UIFormId.ItemHelpForm, new ItemHelpParam(ChatType.Friend, c_Friend), [("Slot", 1)], ""),
    ];

    [Fact]
    public void What_was_not_confirmed_is_forgotten()
    {
        // One player serves the whole table, so everything the forms need is given here, before
        // the first of them opens.
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 10);
            player.Data.Level = 30;
            player.Data.NickName = "Ada";
            player.Data.NickNameChanges = 1;
            Friends.TieOf(player, c_Friend).Since = 1;
            player.Get<LanternsData>().Made.Add(World.Tables.DTGlobalConstant.Data.DefaultLantern);
            PlayerMarks.Add(player.Data, c_ShellFrame);
            player
                .Get<BagData>()
                .Things.Add(
                    new PackedData
                    {
                        Item = new ITEM { ItemId = player.NewId(), ConfigId = ThingId.SmallThanks },
                    }
                );
        });
        List<string> faults = [];
        foreach (var (form, with, taps, words) in s_Choices)
        {
            // What the form shows untouched is the measure for both later looks.
            string[] before = Open(form, with);
            foreach (var (button, place) in taps)
            {
                // Place counts from 0, so place 1 needs two nodes with this name. Waiting for more
                // than that many also keeps the index below in range.
                Hand.WaitFor(button, () => Named(form, button).Count > place);
                Assert.True(Hand.TryTap(Named(form, button)[place]), $"{form}: nobody can tap {button}");
            }

            // The words follow the taps because a field has to be tapped first; in the table it is
            // the last tap of its row. Rows without words type an empty string.
            Hand.Type(words);
            Hand.Wait(0.5f);
            // Must be read before the next Open, which closes the form.
            string[] chosen = Look(form);
            string[] again = Open(form, with);
            // Without this check a tap that changed nothing would pass, as the form would
            // naturally look the same when opened again.
            if (chosen.SequenceEqual(before))
            {
                faults.Add($"{form} doesn't show what was chosen: {string.Join(FormText.Gap, before)}");
            }
            else if (!again.SequenceEqual(before))
            {
                // Only the differences are told. With "Ada", "OK" before and "OK", "Pip"
                // afterwards it names "Pip" in place of "Ada". Except compares sets, so texts that
                // differ only in how often they appear leave the quotes empty.
                faults.Add(
                    $"{form} shows \"{string.Join(FormText.Gap, again.Except(before))}\" in place of \"{string.Join(FormText.Gap, before.Except(again))}\""
                );
            }
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Finds active nodes at any depth below the form. While the form isn't there the list is
    /// empty, so a caller can go on polling.
    /// </summary>
    private static List<UINode> Named(UIFormId form, string name)
    {
        List<UINode> nodes = [];
        Hand.Find($"{form}")?.GetAllInChildren(nodes);
        return nodes.FindAll(node => node.Active && node.Name == name);
    }

    private string[] Open(UIFormId form, object? with)
    {
        Hand.CloseForms();
        GameEntry.UI.OpenUIForm(form, with);
        Hand.WaitForNode($"{form}");
        Hand.Wait(1.5f);
        return Look(form);
    }

    // What sways may pass what stands beside it.
    private static string[] Look(UIFormId form)
    {
        // The values of input fields are collected on their own and added to the texts, so that
        // typed words count as something shown.
        var shown = Hand.Find($"{form}");
        List<InputField> fields = [];
        shown?.GetAllInChildren(fields);
        return
        [
            .. FormText
                .Of(shown, isWhole: false)
                .Split(FormText.Gap)
                .Concat(fields.Select(static field => field.Value))
                .Order(StringComparer.Ordinal),
        ];
    }
}
