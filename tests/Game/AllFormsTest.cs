using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Opens every form with sample data. What a form needs to be told comes from a [Sample] method in tools/Workbench/Gallery.</summary>
public sealed class AllFormsTest : PlayTest
{
    private readonly List<string> m_Faults = [];
    private readonly Album m_Album = new("Forms")
    {
        // Drawn by lot, or moved by time.
        Varied = ["FindDiffMiniGameForm", "CookingMiniGameForm", "WeatherSummonAnimForm", "FriendsForm 1", "FriendTreeFriendForm", "FriendTreeForm", "MiniGameStartForm", "CollectionGatherForm"]
    };

    protected override bool HasSamples => true;

    [Fact]
    public void Every_form_opens_whole_and_closes_without_a_trace()
    {
        Enter();
        Hand.Wait(2);
        var before = ShownBesides(UIFormId.MergeMainForm);
        foreach (var form in Gallery.Openable)
        {
            int errors = Errors.Count;
            var node = Hand.Open(form);
            Hand.Wait(1.2f);
            EndCelebrations(form);
            if (node.Active)
            {
                Check(form, node);
                LookAt(form, node);
            }
            GameEntry.UI.CloseUIForm(form);
            Hand.Wait(0.5f);
            EndCelebrations(form);
            m_Faults.AddRange(Errors.Skip(errors).Select(error => $"{form}: {error.Split('\n')[0]}"));
            m_Faults.AddRange(ShownBesides(UIFormId.MergeMainForm).Except(before).Select(left => $"{form}: {left} is still there"));
        }
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
        m_Album.AssertSame();
    }

    // With all its tabs.
    private void LookAt(UIFormId form, UINode node)
    {
        Look($"{form}", node);
        var tabs = Hand.TabsOf(node);
        for (int i = 0; i < tabs.Count; i++)
        {
            tabs[i].IsOn = true;
            Hand.Wait(0.5f);
            Look($"{form} {i + 1}", node);
        }
        if (tabs.Count > 0)
        {
            // Some lead further, or ask first.
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        }
    }

    private void Look(string title, UINode node)
    {
        if (!m_Album.Has(title, Seen.In(node)))
        {
            // Something may still be coming.
            Hand.Wait(1);
        }
        m_Album.Add(title, Seen.In(node));
    }

    // Samples raise levels, and each is celebrated as soon as nothing is in the way.
    private void EndCelebrations(UIFormId besides)
    {
        while (besides != UIFormId.UserPrivilegeVipLevelUpgradeForm && GameEntry.UI.HasUIForm(UIFormId.UserPrivilegeVipLevelUpgradeForm))
        {
            GameEntry.UI.CloseUIForm(UIFormId.UserPrivilegeVipLevelUpgradeForm);
            Hand.Wait(0.5f);
        }
    }

    private void Check(UIFormId form, UINode node)
    {
        m_Faults.AddRange(Unreadable(node).Select(fault => $"{form}: {fault}"));
        List<Button> buttons = [];
        node.GetAllBelow(buttons);
        foreach (var button in buttons.Where(static button => button.IsTarget && button.HandlesClick))
        {
            var middle = Screen.FromUI(button.ToWorld((new System.Numerics.Vector2(0.5f) - button.Pivot) * button.Size));
            var found = Framework.Get<Pointers>().Pick(middle);
            // What lies in a list or on a map may be out of sight.
            if (button.GetAbove<ScrollView>() == null && button.GetAbove<TravelMapWindow>() == null && Pointers.ClickHandlerOf(found) != button)
            {
                m_Faults.Add($"{form}: nobody can press {button.Name} at {middle}, for there is {found?.FullPath}");
            }
        }
    }

    // What tells of tasks comes and goes by itself, and so does the server's word about a house that is only a sample.
    private static HashSet<string> ShownBesides(UIFormId form) =>
        [.. GameEntry.UI.UIGroups.SelectMany(static group => group.Node.Children)
            .Where(child => child.ActiveSelf && child.Name != form.ToString() && child.Name is not (nameof(TaskTipForm) or "Toast")).Select(static child => child.FullPath)];
}
