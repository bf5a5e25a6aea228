using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Opens every form with sample data. What a form needs to be told comes from a [Sample] method in tools/Workbench/Gallery.</summary>
public sealed class AllFormsTest : PlayTest
{
    private const int c_Level = 30;
    private const int c_Looks = 3;

    private readonly List<string> m_Faults = [];
    private readonly SnapshotFile m_Album = new("Forms")
    {
        // Drawn by lot, or moved by time.
        Varied =
        [
            "FindDiffMiniGameForm",
            "CookingMiniGameForm",
            "WeatherSummonAnimForm",
            "FriendsForm 1",
            "FriendTreeFriendForm",
            "FriendTreeForm",
            "MiniGameStartForm",
            "CollectionGatherForm",
        ],
    };

    protected override bool HasSamples => true;

    [Fact]
    public void Every_form_opens_whole_and_closes_without_a_trace()
    {
        EnterIsland();
        Hand.Wait(2);
        var before = ShownBesides(UIFormId.MergeMainForm);
        foreach (var form in Gallery.OpenableForms)
        {
            int errors = Errors.Count;
            var node = Hand.Open(form);
            Hand.Wait(1.2f);
            CloseWhatCame(form);
            if (node.Active)
            {
                Check(form, node);
                LookAt(form, node);
            }

            GameEntry.UI.CloseUIForm(form);
            Hand.Wait(0.5f);
            CloseWhatCame();
            m_Faults.AddRange(Errors.Skip(errors).Select(error => $"{form}: {error.Split('\n')[0]}"));
            m_Faults.AddRange(ShownBesides(UIFormId.MergeMainForm).Except(before).Select(left => $"{form}: {left} is still there"));
        }

        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
        m_Album.AssertSame();
    }

    /// <summary>Whatever was chosen there before.</summary>
    [Fact]
    public void The_same_tabs_show_the_same_when_a_form_opens_again()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 2);
            player.Data.Level = c_Level;
            player.Data.Setting.IsAutoHarvest = 0;
        });
        // The market counts what the player really has after a while.
        foreach (var form in Gallery.OpenableForms.Except([UIFormId.SocialTradeForm]))
        {
            Dictionary<string, string> pages = [];
            object? with = Gallery.SampleFor(form);
            for (int time = 0; time < 2; time++)
            {
                GameEntry.UI.OpenUIForm(form, with);
                var node = Hand.WaitForNode($"{form}");
                var tabs = Hand.TabsOf(node);
                if (tabs.Count > 0)
                {
                    Hand.Wait(1);
                    TurnAll(form, node, tabs, pages);
                }

                GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
                Hand.Wait(0.3f);
                if (tabs.Count == 0)
                {
                    break;
                }
            }
        }

        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
    }

    // Afterwards also those that stand on the pages themselves.
    private void TurnAll(UIFormId form, UINode node, List<Toggle> tabs, Dictionary<string, string> pages)
    {
        List<(Toggle Tab, Toggle Within)> within = [];
        Compare(form, node, pages);
        foreach (var tab in tabs)
        {
            tab.IsOn = true;
            Hand.Wait(0.5f);
            Compare(form, node, pages);
            within.AddRange(Hand.TabsOf(node).Except(tabs).Select(inner => (tab, inner)));
        }

        foreach (var (tab, inner) in within)
        {
            tab.IsOn = true;
            inner.IsOn = true;
            Hand.Wait(0.2f);
        }
    }

    private void Compare(UIFormId form, UINode node, Dictionary<string, string> pages)
    {
        CheckPrices(form, node);
        List<Toggle> tabs = [];
        node.GetAllInChildren(tabs);
        string chosen = string.Join(
            ", ",
            tabs.Index()
                .Where(static each => each.Item is { Group: not null, IsOn: true })
                .Select(static each => $"{each.Index}")
                .Prepend($"{tabs.Count} tabs")
        );
        // Something may still be coming.
        for (int look = 0; look < c_Looks && pages.TryGetValue(chosen, out string? before) && before != Words(); look++)
        {
            Hand.Wait(1);
        }

        string now = Words();
        if (!pages.TryAdd(chosen, now) && pages[chosen] != now)
        {
            string[] old = pages[chosen].Split(FormText.Gap);
            string[] shown = now.Split(FormText.Gap);
            m_Faults.Add(
                $"{form} ({chosen}) shows \"{string.Join(FormText.Gap, shown.Except(old))}\" in place of \"{string.Join(FormText.Gap, old.Except(shown))}\""
            );
        }

        string Words() => string.Join(FormText.Gap, FormText.Of(node, isWhole: false).Split(FormText.Gap).Order());
    }

    // With all its tabs.
    private void LookAt(UIFormId form, UINode node)
    {
        HashSet<string> seen = [];
        Look($"{form}", node, seen);
        var tabs = Hand.TabsOf(node);
        for (int i = 0; i < tabs.Count; i++)
        {
            tabs[i].IsOn = true;
            Hand.Wait(0.5f);
            Look($"{form} {i + 1}", node, seen);
        }

        if (tabs.Count > 0)
        {
            // Some lead further, or ask first.
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        }
    }

    // Tabs that show the same are recorded once.
    private void Look(string title, UINode node, HashSet<string> seen)
    {
        if (!m_Album.Has(title, FormText.Of(node)))
        {
            // Something may still be coming.
            Hand.Wait(1);
        }

        string text = FormText.Of(node);
        if (seen.Add(string.Join(FormText.Gap, text.Split(FormText.Gap).Order())))
        {
            m_Album.Add(title, text);
        }
    }

    // Samples raise levels, and each is celebrated as soon as nothing is in the way.
    // New levels of the guest book are celebrated at once, and the samples bring a new board.
    private void CloseWhatCame(UIFormId besides = default)
    {
        while (
            Array.Find(
                [UIFormId.UserPrivilegeVipLevelUpgradeForm, UIFormId.PopUpEventForm],
                form => form != besides && GameEntry.UI.HasUIForm(form)
            )
                is var came
                    and not default(UIFormId)
        )
        {
            GameEntry.UI.CloseUIForm(came);
            Hand.Wait(0.5f);
        }
    }

    private void Check(UIFormId form, UINode node)
    {
        m_Faults.AddRange(FindUnreadableTexts(node).Select(fault => $"{form}: {fault}"));
        CheckPrices(form, node);
        List<Button> buttons = [];
        node.GetAllInChildren(buttons);
        foreach (var button in buttons.Where(static button => button.IsPressTarget && button.HandlesClick))
        {
            var middle = Screen.FromUI(button.ToWorld((new System.Numerics.Vector2(0.5f) - button.Pivot) * button.Size));
            var found = Framework.Get<Pointers>().Pick(middle);
            // What lies in a list or on a map may be out of sight.
            if (
                button.GetInParent<ScrollView>() == null
                && button.GetInParent<TravelMapWindow>() == null
                && Pointers.ClickHandlerOf(found) != button
            )
            {
                m_Faults.Add($"{form}: nobody can press {button.Name} at {middle}, for there is {found?.FullPath}");
            }
        }
    }

    // Wherever a coin is shown with an amount, its colour tells whether that can be paid. Only the market pays.
    private void CheckPrices(UIFormId form, UINode node)
    {
        if (form == UIFormId.SocialTradeForm)
        {
            return;
        }

        List<TextButton> buttons = [];
        node.GetAllInChildren(buttons);
        m_Faults.AddRange(
            buttons
                .Where(static button => button is { HasPrice: true, IsPriced: null, IsTooDear: null } && button.Label.Any(char.IsDigit))
                .Select(button => $"{form}: {button.Name} says \"{button.Label}\", and nobody sees whether he can pay it")
        );
    }

    // What tells of tasks comes and goes by itself, and so does the server's word about a house that is only a sample.
    private static HashSet<string> ShownBesides(UIFormId form) =>
        [
            .. GameEntry
                .UI.UIGroups.SelectMany(static group => group.Node.Children)
                .Where(child => child.ActiveSelf && child.Name != form.ToString() && child.Name is not (nameof(TaskTipForm) or "Toast"))
                .Select(static child => child.FullPath),
        ];
}
