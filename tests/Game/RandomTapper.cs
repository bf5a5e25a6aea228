using System.Numerics;
using System.Text.RegularExpressions;
using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>
/// Taps one button of each kind in every form that it comes to, and leaves each form as a player does. It needs no list of forms, because it remembers
/// where each button has led.
/// </summary>
internal sealed partial class RandomTapper(Hand hand)
{
    private const int c_Patience = 600;
    private const int c_MaxReturns = 20;
    private const int c_MaxTries = 24;
    private const int c_MaxSteps = 60;

    // Longer than a double click, after which other things answer at the same place.
    private const float c_Moment = 0.45f;

    private static readonly Vector2 s_Beside = new(4, 4);

    private readonly GuideFollower m_Guide = new(hand);
    private readonly HashSet<Way> m_Tapped = [];
    private readonly HashSet<(Way Way, string To)> m_Leads = [];

    // How many buttons of a form haven't been tapped, and how often it was looked for because of them.
    private readonly Dictionary<string, int> m_Left = [];
    private readonly Dictionary<string, int> m_Returns = [];

    // How often it has tried to leave a form since it last did anything else.
    private readonly Dictionary<string, int> m_Tries = [];

    /// <summary>Where a player can't go on.</summary>
    public List<string> Faults { get; } = [];

    /// <summary>The last button that it has tapped.</summary>
    public string LastTap { get; private set; } = "nothing";

    /// <summary>The forms that it has seen.</summary>
    public IReadOnlyCollection<string> Forms => m_Left.Keys;

    /// <summary>The form around the map.</summary>
    public static string MapFormName => MapMgr.Instance.isFriendMap ? nameof(FriendMapForm) : MapMgr.Instance.MapDef!.MainForm.ToString();

    /// <summary>The forms over the map that wait for the player, the topmost last.</summary>
    public static IEnumerable<UGuiForm> FormsOverMap =>
        new[] { UIGroupId.Default, UIGroupId.Dialog }
            .SelectMany(static id => GameEntry.UI.GetUIGroup(id).Forms)
            .OfType<UGuiForm>()
            .Where(static form => form.Name != MapFormName && form.ActiveSelf);

    private static UINode? TopForm => FormsOverMap.LastOrDefault() ?? Hand.Find(MapFormName);

    public static List<Button> ButtonsOf(UINode node)
    {
        List<Button> buttons = [];
        node.GetAllInChildren(buttons);
        return buttons;
    }

    /// <summary>Does the next step. Returns false when everything has been tapped.</summary>
    public bool DoNextStep()
    {
        if (TopForm is not { } top)
        {
            Faults.Add($"after {LastTap} there is nothing around the map");
            return false;
        }

        var ways = WaysFrom(top);
        m_Left[top.Name] = ways.Count(each => !m_Tapped.Contains(each.Way));
        var (way, button) = m_Left[top.Name] > 0 ? ways.Find(each => !m_Tapped.Contains(each.Way)) : FindWayBack(top.Name, ways);
        if (button == null && MapMgr.Instance.isFriendMap && top.Name == MapFormName)
        {
            // What is left may be at home.
            (way, button) = ways.Find(static each => each.Button.Name == nameof(MapMgr.BackSelfMap));
        }

        if (button != null)
        {
            Tap(way, button);
        }
        else if (top.Name != MapFormName)
        {
            LeaveForm((UGuiForm)top, ways);
        }

        return button != null || top.Name != MapFormName;
    }

    // The shortest way to a form in which something is left. It has no button if it begins with leaving this form. Since some ways have led elsewhere before,
    // one could go in circles, so after a while forms are only left.
    private (Way Way, Button Button) FindWayBack(string from, List<(Way Way, Button Button)> ways)
    {
        Dictionary<string, Way> first = [];
        Queue<string> next = new([from]);
        while (next.TryDequeue(out string? form))
        {
            if (form != from && m_Left.GetValueOrDefault(form) > 0)
            {
                int returns = m_Returns[form] = m_Returns.GetValueOrDefault(form) + 1;
                if (returns <= c_MaxReturns)
                {
                    return returns > c_MaxReturns / 2 && from != MapFormName ? default : ways.Find(each => each.Way == first[form]);
                }

                // It doesn't open any more.
                m_Left[form] = 0;
            }

            foreach (
                var (way, to) in m_Leads.Where(each =>
                    each.Way.Form == form && (form != from || each.Way.Button == "" || ways.Exists(known => known.Way == each.Way))
                )
            )
            {
                if (to != from && first.TryAdd(to, form == from ? way : first[form]))
                {
                    next.Enqueue(to);
                }
            }
        }

        return default;
    }

    private void Tap(Way way, Button button)
    {
        bool isFirst = m_Tapped.Add(way);
        m_Tries.Clear();
        if (!hand.TryTap(button))
        {
            // Something may have opened by itself, perhaps the same form with other buttons.
            if (isFirst && button.Active && TopForm is { } top && top.Name == way.Form && ButtonsOf(top).Contains(button))
            {
                Faults.Add(
                    $"nobody can reach {way.Button} in {way.Form}, before which lies {Framework.Get<Pointers>().Pick(Hand.ScreenPointOf(button))?.FullPath ?? "the map"}"
                );
            }

            return;
        }

        LastTap = $"{way.Button} in {way.Form}";
        if (isFirst)
        {
            m_Returns.Remove(way.Form);
        }

        WaitUntilTappable();
        if (TopForm?.Name is { } now && now != way.Form)
        {
            m_Leads.Add((way, now));
        }
    }

    // By its cross or by a tap beside it, and every other time by one button after the other: the cross of a pause goes on with the game, whose own leads to the pause.
    private void LeaveForm(UGuiForm form, List<(Way Way, Button Button)> ways)
    {
        int tries = m_Tries.GetValueOrDefault(form.Name);
        if (tries > c_MaxTries)
        {
            Faults.Add($"nobody can leave {form.Name}, to which {LastTap} led");
            hand.CloseForms();
            m_Tries.Clear();
            return;
        }

        m_Tries[form.Name] = tries + 1;
        string before = DescribeScreen();
        List<CloseButton> crosses = [];
        form.GetAllInChildren(crosses);
        if (tries % 2 == 0 && crosses.FindLast(Hand.IsTappable) is { } cross)
        {
            hand.TryTap(cross);
        }
        else if (tries % 2 == 0 && !form.DRUIForm.MaskCloseUnble)
        {
            hand.TapAt(s_Beside);
        }
        else if (ways.Count > 0)
        {
            hand.TryTap(ways[tries / 2 % ways.Count].Button);
        }

        WaitUntilTappable();
        for (int frame = 0; frame < c_Patience / 4 && TopForm == form && before == DescribeScreen(); frame++)
        {
            hand.RunFrame();
        }

        if (TopForm is { } beneath && beneath != form)
        {
            m_Leads.Add((new Way(form.Name, ""), beneath.Name));
        }
    }

    // Follows guides, and waits until something can be tapped.
    private void WaitUntilTappable()
    {
        hand.Wait(c_Moment);
        if (MapMgr.Instance.MapDef == null)
        {
            // The game has started again, in the language that was chosen.
            hand.WaitForMap();
        }

        for (int step = 0; step < c_MaxSteps && m_Guide.Follow(); step++)
        {
            hand.Wait(c_Moment);
        }

        for (int frame = 0; frame < c_Patience; frame++)
        {
            if (
                !Request.IsAnyPending
                && Hand.Find("m_ClickMask") == null
                && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
                && TopForm is { } top
                && IsTouchable(top)
            )
            {
                return;
            }

            hand.RunFrame();
        }

        Faults.Add($"after {LastTap} nobody can touch anything in {TopForm?.Name ?? "sight"}");
        FormsOverMap.LastOrDefault()?.Close();
    }

    private static bool IsTouchable(UINode form) =>
        ButtonsOf(form).Exists(Hand.IsTappable) || Framework.Get<Pointers>().Pick(s_Beside) is MaskInstance;

    // Tabs come last, since they replace other buttons. The page for testers isn't for players.
    private static List<(Way Way, Button Button)> WaysFrom(UINode form)
    {
        LayoutBox.Refresh(Roots.UI);
        return form is GMForm
            ? []
            :
            [
                .. ButtonsOf(form)
                    .Where(static button =>
                        button is { Active: true, IsPressTarget: true, HandlesClick: true } and not CloseButton
                        && (Hand.IsTappable(button) || IsBeyond(button))
                    )
                    .Select(button => (Way: WayOf(form, button), button))
                    .DistinctBy(static each => each.Way)
                    .OrderBy(static each => each.button is Toggle),
            ];
    }

    // Whether it is in a list that has to be scrolled.
    private static bool IsBeyond(Button button) =>
        button.GetInParent<ScrollView>() is { } list
        && list.ToLocal(button.ToWorld((new Vector2(0.5f) - button.Pivot) * button.Size)) is var place
        && !list.Rect.Contains(place.X, -place.Y);

    // Buttons in rows of a list differ only by numbers.
    private static Way WayOf(UINode form, Button button)
    {
        string path = button.FullPath[(form.FullPath.Length + 1)..];
        return new Way(form.Name, button is Toggle ? path + button.SiblingIndex : Numbers().Replace(path, "#"));
    }

    private static string DescribeScreen() => FormText.Of(Roots.UI, isWhole: false);

    [GeneratedRegex(@"\d+")]
    private static partial Regex Numbers();

    private readonly record struct Way(string Form, string Button);
}
