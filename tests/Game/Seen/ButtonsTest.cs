using Vantry.Config;
using Vantry.Game;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Taps every button of every form, and looks at what comes of it: what the form shows, what opens, and what the player is told.</summary>
public sealed class ButtonsTest : PlayTest
{
    private const int c_Most = 40, c_Level = 30, c_Quiet = 24, c_Looks = 3;

    // Frames of other maps, and what would change later tests.
    private static readonly UIFormId[] s_Elsewhere = [UIFormId.SettingForm, UIFormId.RenovateMainForm, UIFormId.FriendMapForm, UIFormId.StageMainForm, UIFormId.OperateMapEditorForm];

    // They draw by lot, leave the island or wait for an advert.
    private static readonly string[] s_Others = ["BtnAd", "m_BtnAd", "BtnAds", "m_BtnAds", "btnSingleDraw", "btnTenDraw", "m_VisitBtn", "Visit", "BtnRooms"];

    private readonly Album m_Album = new("Buttons") { Varied = ["MiniGameStartForm", "SpeedUpTimeUsageForm", "StarUpForm", "ModifyNickNameForm", "AntiAddictionForm", "DrawCardRewardForm"] };

    protected override bool HasSamples => true;

    [Fact]
    public void Every_button_does_what_it_did()
    {
        EnterAfter(static player =>
        {
            Furnished.Street(player, 2);
            player.Data.Level = c_Level;
            player.Data.Setting.IsAutoHarvest = 0;
        });
        foreach (var form in Gallery.Openable.Except(s_Elsewhere))
        {
            string outcomes = TapAll(form);
            // Something else may have happened just then, but hardly each time.
            for (int looks = 1; looks < c_Looks && !m_Album.Has($"{form}", outcomes); looks++)
            {
                outcomes = TapAll(form);
            }
            m_Album.Add($"{form}", outcomes);
        }
        m_Album.AssertSame();
    }

    private string TapAll(UIFormId form)
    {
        Clear();
        List<string> tapped = [.. s_Others], outcomes = [];
        while (outcomes.Count < c_Most && Next(form, tapped) is { } button)
        {
            tapped.Add(button.Name);
            outcomes.Add($"[{button.Name}] {Tap(form, button)}");
        }
        return string.Join(Seen.Gap, outcomes);
    }

    private Button? Next(UIFormId form, List<string> tapped)
    {
        if (!GameEntry.UI.HasUIForm(form) || Open().Any(each => each.Name != $"{form}"))
        {
            Clear();
            Hand.Open(form);
            Settle();
        }
        List<Button> buttons = [];
        Vantry.Workbench.Hand.Find($"{form}")?.GetAllBelow(buttons);
        return buttons.Find(button => button is { IsTarget: true, IsEnabled: true } && !tapped.Contains(button.Name));
    }

    private string Tap(UIFormId form, Button button)
    {
        string before = Look(form);
        var open = GameEntry.UI.UIGroups.SelectMany(static group => group.Node.Children).Where(static node => node.ActiveSelf).ToHashSet();
        try
        {
            button.OnClick(new PointerEvent());
        }
        catch (Exception error) when (error is NullReferenceException or KeyNotFoundException or InvalidOperationException or ArgumentException)
        {
            return "wants more than a sample";
        }
        Settle();
        string[] come = [.. GameEntry.UI.UIGroups.SelectMany(static group => group.Node.Children).OfType<UINode>().Where(node => node.ActiveSelf && !open.Contains(node) && node is not (ChatTipForm or AdvertForm))
            .Select(static node => node is UGuiForm ? $"opens {node.Name}" : $"says \"{Seen.In(node)}\"")];
        return !GameEntry.UI.HasUIForm(form) ? string.Join(", ", come.Prepend("closes it")) : come.Length > 0 ? string.Join(", ", come)
            : Look(form) != before ? "changes it" : "does nothing";
    }

    // One answer may lead to the next question, and a form that closes to another.
    private void Settle()
    {
        int quiet = 0;
        Hand.Wait(0.4f);
        Hand.WaitFor("all answers", () => (quiet = Request.AreAsked || MapMgr.Instance.IsLoading || GameEntry.UI.IsOpenOrLoading(UIFormId.ChangeTransitionForm) ? 0 : quiet + 1) > c_Quiet);
    }

    private void Clear()
    {
        // Some lead to other maps.
        if (!MapMgr.Instance.IsInGardenMap)
        {
            Hand.GoTo(MapMgr.MergeMapId);
        }
        for (int quiet = 0; quiet < 2; quiet++)
        {
            if (Open().Any())
            {
                               GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
                quiet = 0;
            }
            Hand.Wait(0.2f);
        }
    }

    private static IEnumerable<UIForm> Open() =>
        GameEntry.UI.UIGroups.Where(static group => group.Name is nameof(UIGroupId.Default) or nameof(UIGroupId.Dialog)).SelectMany(static group => group.Forms);

    private static string Look(UIFormId form) => Seen.In(Vantry.Workbench.Hand.Find($"{form}"), false);
}
